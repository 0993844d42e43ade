// The two small arrows beside a number that can be stepped.
#pragma once

#include <QWidget>
#include <functional>

class Arrows : public QWidget {
 public:
  explicit Arrows(QWidget* parent);

  // 1 for up, -1 for down.
  std::function<void(int direction)> on_pressed;

  // Widens an editor that fills its cell and adds the arrows at its right, so that the number doesn't move.
  void place(QWidget& editor);

 protected:
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
};
