// The pointer as the user has it before him.
#pragma once

#include <string>

std::string pointer_name();  // "left_ptr", "watch"; its theme may know others
