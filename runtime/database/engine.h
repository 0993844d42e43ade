// The Firebird engine that runs inside the program, and where it finds its parts.
#pragma once

#include <QString>
#include <filesystem>

// Prepares the engine for the database files of one folder. To be called once, after the application object
// exists and before the first connection. Empty when all is well, else what the user must do.
//
// Every process that opens a file must come through the folder in which it lies, other programs too (they
// need the same FIREBIRD and FIREBIRD_LOCK): with different lock folders two processes destroy each other's
// work.
[[nodiscard]] QString set_up_engine(const QString& folder);

// To be called after each opening of a file: what the processes share gets its place on the disk at once. A
// disk that fills up later would else end the program in the middle of its work. False when it is full
// already.
[[nodiscard]] bool reserve_shared_space();

// Of a database file: the place on the disk that it will need next. Where the disk refuses a page to the
// engine, other programs go on with the old one, and what was saved into it is lost.
class RoomToGrow {
 public:
  explicit RoomToGrow(const QString& database = {}) : file_(database.toStdString()) {}
  // To be called before each change. False when the disk is full.
  [[nodiscard]] bool reserve();

 private:
  std::filesystem::path file_;
  qint64 size_ = 0;  // of the file, when its room was reserved
};
