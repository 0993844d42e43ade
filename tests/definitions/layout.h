// Finds objects that nobody could read: below their band, over each other or off the paper.
#pragma once

#include "runtime/datawindow/definition.h"

// Returns "name:line:column: message", or "" if there is none.
QString fault_in_layout(const Definition& definition);
