// The button bar of a menu, and how all button bars look.
#pragma once

#include <QToolBar>

#include "runtime/window/menu.h"

class ButtonBar : public QToolBar {
  Q_OBJECT

 public:
  explicit ButtonBar(const Menu& menu);

  // These apply to all button bars, also to later ones.
  static void show_texts(bool on);
  static void show_tips(bool on);
  static bool shows_texts();
  static bool shows_tips();

 protected:
  bool eventFilter(QObject* button, QEvent* event) override;

 private:
  // Adds an entry for `button` to the drop-down list of another button.
  static void add_below(const Menu::Button& button, QMenu& list);
  void line_up();
};
