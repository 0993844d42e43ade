// Files and folders. Paths may be written with "\" or "/".
#pragma once

#include <QByteArray>
#include <QFileDevice>
#include <QTemporaryDir>
#include <functional>

#include "runtime/values/fault.h"

// With the separators of this system; of a file that exists under the name in other letter case, that one.
Text real_path(const Text& path);
Text file_name(const Text& path);  // without its folders

bool file_exists(const Text& path);
bool folder_exists(const Text& path);
Value file_time(const Text& path);  // when it was last written; null without one
Fault remove_file(const Text& path);
qint64 file_size(const Text& path);     // 0 without one
qint64 free_space(const Text& folder);  // in bytes
Text current_folder();
Fault set_current_folder(const Text& path);

Fault read_file(const Text& path, QByteArray& content);
Fault check_readable(const Text& path);  // for who hands the file to a library, which tells no reason

// Where the content of a file goes that is being written. A failure is told when it is complete.
class Output {
 public:
  explicit Output(QFileDevice& device) : device_(device) {}
  void operator()(const QByteArray& bytes) const;
  QFileDevice& device() const { return device_; }

 private:
  QFileDevice& device_;
};

// Who may read a file. Network folders and memory sticks often have the same permissions for all files, and
// refuse others: there `OwnerOnly` isn't written, and `OwnerWherePossible` is.
enum class Readers { Everybody, OwnerWherePossible, OwnerOnly };
bool others_can_read(const Text& path);

// Replaces a file at once when all is written: whatever fails, a full disk or `write` itself, leaves the
// former one.
Fault write_file(const Text& path, const std::function<Fault(const Output&)>& write,
                 Readers readers = Readers::Everybody);
Fault write_file(const Text& path, const QByteArray& content, Readers readers = Readers::Everybody);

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
// A program that was killed, or lost its power, leaves such folders with the books of all companies. To be
// called at the start.
void remove_abandoned_folders();
