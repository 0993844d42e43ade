// Draws a bar while the program is busy.
#include "runtime/window/progress.h"

#include <QApplication>
#include <QLabel>
#include <QProgressBar>
#include <QVBoxLayout>
#include <algorithm>

#include "runtime/drawing/fonts.h"
#include "runtime/window/front.h"

namespace {

constexpr int patience = 1000;  // milliseconds before it is worth a word
constexpr int rest = 100;       // between two drawings

}  // namespace

class Progress::Box : public QWidget {
 public:
  Box(const Text& title, QWidget* above)
      : QWidget(above, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint |
                           Qt::WindowDoesNotAcceptFocus) {  // what is typed meanwhile is for what comes then
    setWindowTitle(title.text());
    setWindowModality(Qt::ApplicationModal);
    setFont(text_font(8));
    what.setMinimumWidth(360);
    bar.setRange(0, 1000);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(16, 12, 16, 16);
    column->addWidget(&what);
    column->addWidget(&bar);
  }

  QLabel what;
  QProgressBar bar;
};

Progress::Progress(const Text& title, int steps) : title_(title), steps_(std::max(1, steps)) {
  time_.start();
}
Progress::~Progress() = default;

void Progress::step(const Text& what) {
  what_ = what;
  show(double(step_++) / steps_);
}

void Progress::reach(qint64 done, qint64 of_all) {
  show((std::max(0, step_ - 1) + double(done) / double(std::max<qint64>(1, of_all))) / steps_);
}

void Progress::show(double part) {
  const qint64 now = time_.elapsed();
  if (now < patience || now - shown_at_ < rest) return;
  shown_at_ = now;
  if (!box_) {
    box_ = std::make_unique<Box>(title_, front_window());
    box_->show();
  }
  box_->what.setText(what_.text());
  box_->bar.setValue(int(part * 1000));
  // Draws, and lets the desktop know that the program lives; whatever the user does waits.
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}
