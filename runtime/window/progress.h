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
#include <QLabel>
#include <QProgressBar>
#include <atomic>
#include <memory>

#include "runtime/window/window.h"

// What the user sees of it.
class ProgressBox : public QWidget {
 public:
  explicit ProgressBox(const Text& title);
  ~ProgressBox() override { --count_; }
  static bool is_any() { return count_ > 0; }  // for any thread

  QLabel what;
  QProgressBar bar;

 private:
  static inline std::atomic<int> count_ = 0;
};

class Progress {
 public:
  explicit Progress(const Text& title, qint64 size = 1);
  ~Progress();
  Progress(const Progress&) = delete;

  void step(const Text& what, qint64 size = 1);  // the next one begins, and takes so much of the whole
  void reach(qint64 done, qint64 of_all);        // within the step
  static bool is_any() { return count_ > 0; }

 private:
  void show(double part);

  static inline int count_ = 0;
  const Text title_;
  const qint64 size_;
  Text what_;
  qint64 done_ = 0, step_ = 0;  // before this step, and its own size
  QElapsedTimer time_;
  qint64 shown_at_ = 0;
  std::unique_ptr<ProgressBox> box_;
  HeldEvents held_;
};
