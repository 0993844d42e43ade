// What the program remembers outside of the database, and the profiles that the office writes by hand.
#pragma once

#include <QStringList>
#include <optional>

#include "runtime/values/fault.h"

// One value of a profile file:
//
//   [section]
//   key=the whole text up to the end of the line
//
// Blanks around each of them don't count, nor does the letter case of section and key. `missing` when there
// is no such key.
Text profile_value(const Text& file, const Text& section, const Text& key, const Text& missing);

// Values of the user of this machine, by the path of their key and their name; and what was chosen when the
// program was installed: the first passwords. Each kind stands in a file of its own in the data folder, a
// line `name=the whole text up to its end` for each value.
//
// While such a file exists but can't be read, its values count as missing and none can be set. check_...()
// tells why.
std::optional<Text> user_value(const Text& key, const Text& name);
QStringList user_keys(const Text& key);  // those right below it, the last one written at the end
Fault set_user_value(const Text& key, const Text& name, const Text& value);
Fault check_user_values();
std::optional<Text> installation_value(const Text& name);
Fault set_installation_value(const Text& name, const Text& value);
Fault check_installation_values();
Text installation_file();  // its path, for who must look into it

// The folder of the program's own database, readable by its owner only, like all that stands in it.
Text data_folder();
