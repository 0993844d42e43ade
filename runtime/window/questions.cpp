// Finds the question that was opened last, and the windows that it blocks.
#include "runtime/window/questions.h"

#include <QWidget>
#include <QWindow>
#include <algorithm>

void Questions::open(QWidget& window, QWidget* opener, bool asks) {
  std::erase_if(opened_, [](const Opened& each) { return !each.window; });
  const auto known =
      std::ranges::find_if(opened_, [&](const Opened& each) { return each.window == &window; });
  if (known == opened_.end())
    opened_.push_back({&window, opener, asks});
  else
    std::rotate(known, known + 1, opened_.end());
}

QWidget* Questions::close(const QWidget& window) {
  const auto known =
      std::ranges::find_if(opened_, [&](const Opened& each) { return each.window == &window; });
  if (known == opened_.end()) return nullptr;
  QWidget* opener = known->asks ? known->opener.data() : nullptr;
  opened_.erase(known);
  return opener;
}

// Returns the question opened last, or end() if none is open. Questions that are minimised or on another
// virtual desktop count as open.
std::vector<Questions::Opened>::const_iterator Questions::question() const {
  const auto last = std::find_if(opened_.rbegin(), opened_.rend(), [](const Opened& each) {
    return each.asks && each.window && each.window->isVisible();
  });
  return last == opened_.rend() ? opened_.end() : std::prev(last.base());
}

QWidget* Questions::topmost() const {
  const auto question = this->question();
  return question == opened_.end() ? nullptr : question->window.data();
}

bool Questions::is_blocked(const QWindow& window) const {
  const auto question = this->question();
  const auto holds = [&](const Opened& each) {
    const QWindow* own = each.window && each.window->isVisible() ? each.window->windowHandle() : nullptr;
    return own && (own == &window || own->isAncestorOf(&window, QWindow::IncludeTransients));
  };
  return question != opened_.end() && std::none_of(question, opened_.end(), holds);
}
