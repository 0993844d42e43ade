// The two small arrows beside a number that can be stepped.
#pragma once

#include <QWidget>
#include <functional>

class Arrows : public QWidget {
 public:
  explicit Arrows(QWidget* parent);

  // 1 for up, -1 for down.
  std::function<void(int direction)> on_pressed;

  // Puts the arrows beside the cell, and widens the editor to contain them. So the number stays where the
  // cell shows it.
  void place(QWidget& editor);

 protected:
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
};
