// Files and folders. Paths may be written with "\" or "/". What fails says why in `fault`, in the user's
// words.
#pragma once

#include <QByteArray>
#include <QTemporaryDir>
#include <optional>

#include "runtime/values/value.h"

// With the separators of this system; of a file that exists under the name in other letter case, that one.
Text real_path(const Text& path);
Text file_name(const Text& path);  // without its folders

bool file_exists(const Text& path);
bool folder_exists(const Text& path);
bool create_folder(const Text& path);
bool remove_folder(const Text& path);  // only an empty one
bool remove_file(const Text& path);
Text current_folder();
bool set_current_folder(const Text& path);

std::optional<QByteArray> read_file(const Text& path, Text* fault = nullptr);
// Replaces the file at once when all is written: a full disk leaves the former one.
bool write_file(const Text& path, const QByteArray& content, Text* fault = nullptr);

// A new folder below the system's temporary one, which only its owner can read; gone with this object.
class TemporaryFolder {
 public:
  TemporaryFolder();
  bool is_valid() const { return folder_.isValid(); }
  Text path() const;
  Text file(const Text& name) const { return folder_.filePath(name.text()); }

 private:
  QTemporaryDir folder_;
};
