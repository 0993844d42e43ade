// Whether somebody looks at a window that only tells or asks something.
//
// Who types on without looking would close it unread, and go on into fields that the rest wasn't meant for.
// So one that he couldn't foresee takes no key before it can have been read, and none that follows such a key
// without a pause. And who types text into one looks elsewhere: from then on only Esc and the mouse count
// there, and it says so. That Esc leaves a question as it was before the text.
#pragma once

#include <QDeadlineTimer>
#include <QLabel>

class Window;

class Unread : public QLabel {
 public:
  explicit Unread(Window& window);
  void surprise();  // somebody who couldn't foresee it
  void appeared();  // the window has got the keyboard
  bool takes(const QKeyEvent& key);
  void typed(const QKeyEvent& key);  // which means nothing to the window

  int room() const { return 2 * fontMetrics().height(); }  // in pixels, below the window's own

 private:
  void leave();
  void make_room(int height);

  QDeadlineTimer until_read_, until_pause_;
  std::pair<int, quint64> last_key_;  // and its time, by another clock when it was typed ahead
  bool goes_on_ = false;              // it came without a pause
  bool is_to_appear_ = false, is_question_ = false;
};

// Whether the control must not see it, since its window is such a one.
bool is_unread(const QObject& control, QKeyEvent& key);
