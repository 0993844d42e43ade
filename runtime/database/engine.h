// Sets up the Firebird engine that runs inside the program, and keeps a full disk from harming its data.
#pragma once

#include <QString>
#include <filesystem>

// Prepares the engine for the database files of `folder`. Call it once, after the application object exists
// and before the first connection. Returns "", or a message that tells the user what to do.
//
// Programs that don't see each other's locks destroy each other's work. So all other programs that open these
// files need the same environment variables FIREBIRD and FIREBIRD_LOCK.
[[nodiscard]] QString set_up_engine(const QString& folder);

// Reserves disk space for the files that the engine's processes share. Call it after each opening of a
// database: otherwise a disk that fills up later would end the program in the middle of its work. Returns
// false if the disk is already full.
[[nodiscard]] bool reserve_shared_space();

// Reserves the disk space that a database file will need next. If a full disk kept the engine from writing a
// page, other programs would go on with the page's old content, and what was saved would be lost.
class RoomToGrow {
 public:
  explicit RoomToGrow(const QString& database = {}) : file_(database.toStdString()) {}
  // Call this before each statement that may write. Returns false if the disk is full.
  [[nodiscard]] bool reserve();

 private:
  std::filesystem::path file_;
  qint64 size_ = 0;  // the file's size when space was last reserved
};
