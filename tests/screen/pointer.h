// Tells which mouse pointer the screen shows.
#pragma once

#include <string>

std::string pointer_name();  // such as "left_ptr" or "watch"; a theme may have other names
