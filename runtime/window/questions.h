// What waits for an answer, and what can't be used until then.
#pragma once

#include <QPointer>
#include <vector>

class QWidget;
class QWindow;

class Questions {
 public:
  void open(QWidget& window, QWidget* opener, bool asks);  // also one that comes forward again
  QWidget* close(const QWidget& window);                   // of one that asks its opener, else null
  QWidget* topmost() const;                                // null when none waits
  // What has been opened since the topmost one, such as its help, can be used.
  bool is_behind(const QWindow& window) const;

 private:
  struct Opened {
    QPointer<QWidget> window, opener;
    bool asks;
  };
  std::vector<Opened>::const_iterator question() const;

  std::vector<Opened> opened_;  // the latest last
};
