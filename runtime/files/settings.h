// What the program remembers outside of the database, and the profiles that the office writes by hand.
#pragma once

#include <optional>

#include "runtime/values/fault.h"

// One value of a profile file:
//
//   [section]
//   key=the whole text up to the end of the line
//
// Section and key match without regard to letter case. `missing` when there is no such key.
Text profile_value(const Text& file, const Text& section, const Text& key, const Text& missing);

// Values of the user of this machine, by the path of their key and their name.
std::optional<Text> user_value(const Text& key, const Text& name);
Fault set_user_value(const Text& key, const Text& name, const Text& value);

// The folder of the program's own database, readable by its owner only, like all that stands in it.
Text data_folder();
// What was chosen when the program was installed: the first passwords.
std::optional<Text> installation_value(const Text& name);
Fault set_installation_value(const Text& name, const Text& value);
