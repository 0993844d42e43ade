// Shows the user the progress of long work:
//
//   Progress progress("Eliminando la empresa...", tables.size());
//   for (const Table& table : tables) {
//     progress.step(table.name);
//     ...
//   }
//
// A window with a bar appears after a second, and closes with this object. While the object exists, keys,
// clicks and posted events wait, so that nothing else runs in the middle of the work.
#pragma once

#include <QElapsedTimer>
#include <QLabel>
#include <QProgressBar>
#include <atomic>
#include <memory>

#include "runtime/window/window.h"

class ProgressBox : public QWidget {
 public:
  explicit ProgressBox(const Text& title);
  ~ProgressBox() override { --count_; }
  static bool is_any() { return count_ > 0; }  // safe in any thread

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

  // Begins the next step. `size` is this step's share of the constructor's `size`.
  void step(const Text& what, qint64 size = 1);
  void reach(qint64 done, qint64 of_all);  // shows how much of the current step is done
  static bool is_any() { return count_ > 0; }

 private:
  void show(double part);

  static inline int count_ = 0;
  const Text title_;
  const qint64 size_;
  Text what_;
  qint64 done_ = 0, step_ = 0;  // the size of all earlier steps, and of the current one
  QElapsedTimer time_;
  qint64 shown_at_ = 0;
  std::unique_ptr<ProgressBox> box_;
  HeldEvents held_;
};
