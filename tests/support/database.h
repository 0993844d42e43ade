// The databases that tests work with. Each is a copy of one that the build has made ready, and goes with its
// owner.
#pragma once

#include <QString>

// Prepares the engine for them; once, after the application object.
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
