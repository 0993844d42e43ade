// Tells the user how far a long work is:
//
//   Progress progress("Eliminando la empresa...", tables.size());
//   for (const Table& table : tables) {
//     progress.step(table.name);
//     ...
//   }
//
// It shows itself when the work has lasted a second, and goes with this object. Keys and clicks wait
// meanwhile: nothing else of the program runs until the work is done.
#pragma once

#include <QElapsedTimer>
#include <memory>

#include "runtime/window/window.h"

class Progress {
 public:
  explicit Progress(const Text& title, int steps = 1);
  ~Progress();
  Progress(const Progress&) = delete;

  void step(const Text& what);             // the next one begins
  void reach(qint64 done, qint64 of_all);  // within the step

 private:
  class Box;
  void show(double part);

  const Text title_;
  const int steps_;
  Text what_;
  int step_ = 0;
  QElapsedTimer time_;
  qint64 shown_at_ = 0;
  std::unique_ptr<Box> box_;
  WaitPointer pointer_;
  HeldEvents held_;
};
