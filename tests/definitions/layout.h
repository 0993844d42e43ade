// Looks for what nobody could read: things below their band, over each other or off the paper.
#pragma once

#include "runtime/datawindow/definition.h"

// "name:line:column: message", or nothing.
QString fault_in_layout(const Definition& definition);
