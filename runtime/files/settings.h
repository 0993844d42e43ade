// Settings that are stored outside of the database, and profile files, which the office writes by hand.
#pragma once

#include <QStringList>
#include <optional>

#include "runtime/values/fault.h"

// Returns one value of a profile file:
//
//   [section]
//   key=the whole text up to the end of the line
//
// Spaces around section, key and value are ignored, and so is upper or lower case in section and key. Returns
// `missing` if there is no such key.
Text profile_value(const Text& file, const Text& section, const Text& key, const Text& missing);

// User values belong to the user of this computer, and are found by a key, which may be a path (`a\b`), and a
// name. Installation values were chosen when the program was installed, such as the first passwords.
//
// Both kinds are stored in the data folder, each in its own file, with a line `name=text` for each value. If
// the file exists but can't be read, its values count as missing, and none can be set. The check functions
// return the reason.
std::optional<Text> user_value(const Text& key, const Text& name);
// Returns the keys directly below `key`. The key of the value written last comes last.
QStringList user_keys(const Text& key);
Fault set_user_value(const Text& key, const Text& name, const Text& value);
Fault check_user_values();
std::optional<Text> installation_value(const Text& name);
Fault set_installation_value(const Text& name, const Text& value);
Fault check_installation_values();
Text installation_file();  // the path of the file with the installation values, for messages

// The folder with the program's own database. Only its owner can read the folder and what is in it.
Text data_folder();
