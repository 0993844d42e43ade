// Keeps the windows in the order of their last use.
#include "runtime/window/used.h"

#include <QWidget>
#include <algorithm>

// Keeps one list of windows, the latest first. Its pointers turn null when a widget is destroyed,
// so readers must expect null entries until use_window() erases them.
static std::vector<QPointer<QWidget>>& used() {
  static std::vector<QPointer<QWidget>> used;
  return used;
}

const std::vector<QPointer<QWidget>>& used_windows() { return used(); }

QWidget* last_used_window() {
  QWidget* icon = nullptr;
  for (const QWidget* each : used()) {
    QWidget* window = each ? each->window() : nullptr;
    if (!window || !window->isVisible()) continue;
    if (!window->isMinimized()) return window;
    if (!icon) icon = window;
  }
  return icon;
}

void use_window(QWidget& window) {
  std::erase(used(), nullptr);
  // Finds the window itself or, for a frame, the first sheet in it, which is the one used last.
  const auto part = std::ranges::find_if(
      used(), [&](const QWidget* each) { return each == &window || each->window() == &window; });
  // A new window goes to the front. A known one moves there and the others keep their order: using
  // C turns A, B, C into C, A, B.
  if (part == used().end())
    used().emplace(used().begin(), &window);
  else
    std::rotate(used().begin(), part, part + 1);
}

void forget_window(const QWidget& window) { std::erase(used(), &window); }
