// Which windows wait for an answer, and which can't be used until then.
#pragma once

#include <QPointer>
#include <vector>

class QWidget;
class QWindow;

class Questions {
 public:
  // Call this when a window opens or comes to the front again. `asks`: the windows behind it can't be used
  // until it closes.
  void open(QWidget& window, QWidget* opener, bool asks);
  QWidget* close(const QWidget& window);  // returns the opener if the window was a question, else null
  QWidget* topmost() const;               // null if no window waits
  // Whether a window can't be used until a question is answered. Windows opened after the question can be
  // used, such as its help.
  bool is_blocked(const QWindow& window) const;

 private:
  struct Opened {
    QPointer<QWidget> window, opener;
    bool asks;
  };
  std::vector<Opened>::const_iterator question() const;

  std::vector<Opened> opened_;  // the window opened last is at the end
};
