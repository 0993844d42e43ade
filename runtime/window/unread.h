// Protects messages and questions from users who type on without looking at the screen.
//
// Their keys would close the window unread, and the rest of their text would go into the wrong fields. So a
// window that the user couldn't foresee ignores keys until he can have read it, and then until he pauses. If
// he types text into a message or question, he is looking elsewhere: from then on only Esc and the mouse work
// there, and a line below the window says so. In a question this Esc only removes that line.
#pragma once

#include <QDeadlineTimer>
#include <QLabel>

class Window;

class Unread : public QLabel {
 public:
  explicit Unread(Window& window);
  void surprise();                   // call it if the user couldn't foresee the window
  void appeared();                   // call it when the window gets the keyboard
  bool takes(const QKeyEvent& key);  // whether the window may handle this key
  void typed(const QKeyEvent& key);  // call it with a key that the window hasn't handled

  int room() const { return 2 * fontMetrics().height(); }  // the height of the line, in pixels

 private:
  void leave();
  void make_room(int height);

  QDeadlineTimer until_read_, until_pause_;
  // The last key and its timestamp, to recognise further events of the same press. The timestamp can't
  // measure time, because keys typed ahead have timestamps of another clock.
  std::pair<int, quint64> last_key_;
  bool goes_on_ = false;  // there was no pause before the last key
  bool is_to_appear_ = false, is_question_ = false;
};

// Whether a key must not reach the control, because the user hasn't read its window.
bool is_unread(const QObject& control, QKeyEvent& key);
