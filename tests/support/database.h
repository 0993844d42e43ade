// Databases for tests. Each is a copy of the one that the build has prepared, and is deleted with its
// TestDatabase.
#pragma once

#include <QString>

// Prepares the database engine. Call it once, after creating the application object.
void set_up_test_engine();

class TestDatabase {
 public:
  TestDatabase();
  ~TestDatabase();
  TestDatabase(const TestDatabase&) = delete;

  const QString& path() const { return path_; }

 private:
  QString path_;
};
