// Files and folders. Paths may be written with "\" or "/".
#pragma once

#include <QByteArray>
#include <QFileDevice>
#include <QTemporaryDir>
#include <functional>

#include "runtime/values/fault.h"

// Returns the path with "/" instead of "\". If the file exists only under a name with other upper and lower
// case, returns the path with that name.
Text real_path(const Text& path);
Text file_name(const Text& path);  // without its folders

bool file_exists(const Text& path);
bool folder_exists(const Text& path);
Value file_time(const Text& path);  // when it was last written; null if it doesn't exist
Fault remove_file(const Text& path);
qint64 file_size(const Text& path);     // 0 if it doesn't exist
qint64 free_space(const Text& folder);  // in bytes
Text current_folder();
Fault set_current_folder(const Text& path);
Text temporary_folder();  // the value of the environment variable TEMP, or null

Fault read_file(const Text& path, QByteArray& content);
// Returns why a file can't be read. Call it before a library reads the file, because the library wouldn't
// tell the reason.
Fault check_readable(const Text& path);

// Takes the content of a file while write_file() writes it. After an error, write_file() returns the reason.
class Output {
 public:
  explicit Output(QFileDevice& device) : device_(device) {}
  void operator()(const QByteArray& bytes) const;
  QFileDevice& device() const { return device_; }

 private:
  QFileDevice& device_;
};

// Who may read a file. On many network folders and memory sticks all files have the same permissions, which
// can't be changed. If others can read the files there, writing fails with `OwnerOnly`, but not with
// `OwnerWherePossible`.
enum class Readers { Everybody, OwnerWherePossible, OwnerOnly };
bool others_can_read(const Text& path);

// Replaces a file only when its new content is complete. If `write` fails or the disk is full, the old file
// stays.
Fault write_file(const Text& path, const std::function<Fault(const Output&)>& write,
                 Readers readers = Readers::Everybody);
Fault write_file(const Text& path, const QByteArray& content, Readers readers = Readers::Everybody);

// A new folder inside `parent`. Only its owner can read it. It is deleted with this object.
class TemporaryFolder {
 public:
  explicit TemporaryFolder(const Text& parent = temporary_folder());
  bool is_valid() const { return folder_.isValid(); }
  Text path() const;
  Text file(const Text& name) const { return folder_.filePath(name.text()); }

 private:
  QTemporaryDir folder_;
};
// Deletes the temporary folders of programs that were killed or lost their power. They may hold the books of
// all companies. Call it at the program's start.
void remove_abandoned_folders();
