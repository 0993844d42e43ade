// Shows a progress bar while the program is busy.
#include "runtime/window/progress.h"

#include <QApplication>
#include <QVBoxLayout>
#include <algorithm>

#include "runtime/drawing/fonts.h"
#include "runtime/window/front.h"
#include "runtime/window/waiting.h"

namespace {

constexpr int patience = 1000;  // milliseconds until the window appears
constexpr int rest = 100;       // milliseconds between two updates

}  // namespace

ProgressBox::ProgressBox(const Text& title)
    // This window takes no keyboard: keys typed meanwhile are for the window that comes next.
    : QWidget(front_window(),
              Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowDoesNotAcceptFocus) {
  ++count_;
  setWindowTitle(title.text());
  setFont(text_font(8));
  what.setMinimumWidth(360);
  bar.setRange(0, 1000);
  auto* column = new QVBoxLayout(this);
  column->setContentsMargins(16, 12, 16, 16);
  column->addWidget(&what);
  column->addWidget(&bar);
}

Progress::Progress(const Text& title, qint64 size) : title_(title), size_(std::max<qint64>(1, size)) {
  time_.start();
  ++count_;
}
Progress::~Progress() { --count_; }

void Progress::step(const Text& what, qint64 size) {
  what_ = what;
  done_ += std::exchange(step_, size);
  show(double(done_) / double(size_));
}

void Progress::reach(qint64 done, qint64 of_all) {
  show((double(done_) + double(step_) * double(done) / double(std::max<qint64>(1, of_all))) / double(size_));
}

void Progress::show(double part) {
  const qint64 now = time_.elapsed();
  if (now < patience || now - shown_at_ < rest) return;
  shown_at_ = now;
  const bool is_new = !box_;
  if (is_new) box_ = std::make_unique<ProgressBox>(title_);
  box_->what.setText(what_.text());
  box_->bar.setValue(int(part * 1000));
  if (is_new) {
    box_->setWindowModality(Qt::ApplicationModal);
    box_->show();
    wait_until_drawn(*box_);
  }
  // Draws, and shows the desktop that the program still works. Keys and clicks wait.
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}
