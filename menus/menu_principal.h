// The main menu of the frame, and its variants for the active sheet.
#pragma once

#include <vector>

#include "runtime/window/menu.h"

std::vector<MenuItem> m_ruzavoz_frame();
std::vector<MenuItem> m_ruzavoz_sheet();    // the menu of sheets in which data are entered
std::vector<MenuItem> m_ruzavoz_reporte();  // the menu of reports
