// The small arrows beside a field: one that drops a list down, or two that step a number.
#pragma once

#include <QWidget>
#include <functional>

class Arrows : public QWidget {
 public:
  enum class Kind { List, Spin };
  static constexpr int width = 15;

  Arrows(QWidget* parent, Kind kind);

  // 1 for up, -1 for down.
  std::function<void(int direction)> on_pressed;

  // Widens an editor that fills its cell: the arrows stand at the end of a text that begins at the left,
  // where there is room as a rule, and beside any other.
  void place(QWidget& editor, Qt::Alignment alignment);

 protected:
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;

 private:
  Kind kind_;
};
