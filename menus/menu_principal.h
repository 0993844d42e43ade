// The main menu of the frame, and what it becomes while a sheet is active.
#pragma once

#include <vector>

#include "runtime/window/menu.h"

std::vector<MenuItem> m_ruzavoz_frame();
std::vector<MenuItem> m_ruzavoz_sheet();    // of the sheets in which data are entered
std::vector<MenuItem> m_ruzavoz_reporte();  // of the reports
