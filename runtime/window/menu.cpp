// Makes a window's copy of a menu.
#include "runtime/window/menu.h"

#include <QApplication>
#include <QCursor>
#include <QHash>
#include <QKeyEvent>
#include <QMenuBar>
#include <algorithm>

#include "runtime/drawing/pictures.h"
#include "runtime/window/keys.h"
#include "runtime/window/unattended.h"
#include "runtime/window/window.h"

namespace {

// Depth first: an item is compared before the items below it, and these before its next sibling,
// so with duplicate names the first in this order wins. The pointer leads into the caller's own
// vectors and holds only until they change.
MenuItem* find(std::vector<MenuItem>& items, const Name& name) {
  for (MenuItem& item : items) {
    if (Name(item.name) == name) return &item;
    if (MenuItem* below = find(item.items, name)) return below;
  }
  return nullptr;
}

// The table is created at the first call, so add_menu() can also run while static objects of other
// files are being initialised.
QHash<QString, MenuTable>& tables() {
  static QHash<QString, MenuTable> tables;
  return tables;
}

// Handles letters and Esc in an open menu. As in other programs, a letter finds the items that begin with it
// and have no access letter. If there is one such item, it is chosen; if there are several, the next one is
// highlighted. Esc also takes the focus from the menu bar. Otherwise text typed next would open other menus.
class TypedInMenu : public QObject {
 public:
  // A filter sees only the events of its own menu, so the root and each submenu need one. As a
  // child of the menu, it is deleted with it.
  explicit TypedInMenu(QMenu& menu) : QObject(&menu) { menu.installEventFilter(this); }

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override {
    if (event->type() != QEvent::KeyPress) return false;
    // Esc still goes on to the menu, which closes itself: its text is no letter, so the check
    // below returns false.
    if (static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) post(*this, leave_bar);
    const QString letter = static_cast<QKeyEvent*>(event)->text();
    if (letter.size() != 1 || !letter[0].isLetterOrNumber()) return false;

    auto& menu = static_cast<QMenu&>(*watched);
    QList<QAction*> items;
    for (QAction* item : menu.actions()) {
      const QString underlined = QKeySequence::mnemonic(item->text()).toString().right(1);
      if (!item->isVisible() || !item->isEnabled()) continue;
      // One access letter settles it, even if earlier items already matched by their first letter.
      // For "&Print", mnemonic() gives Alt+P, and right(1) leaves "P"; without "&" it is empty.
      if (underlined.compare(letter, Qt::CaseInsensitive) == 0) return false;  // an access letter: Qt's task
      if (underlined.isEmpty() && item->text().startsWith(letter, Qt::CaseInsensitive)) items << item;
    }
    if (items.isEmpty()) return false;
    // If no match is highlighted, indexOf() gives -1, and -1 + 1 = 0 picks the first. With three
    // matches, the last one (2) leads to 3 % 3 = 0, the first again. The loop below makes at most
    // one step per action, so it ends even if the item is never reached.
    const QAction* next = items[(items.indexOf(menu.activeAction()) + 1) % items.size()];
    // Simulated arrow keys highlight the item without opening its submenu, which would get the next letter.
    for (qsizetype i = menu.actions().size(); i > 0 && menu.activeAction() != next; --i)
      press(menu, Qt::Key_Down);
    if (items.size() == 1) press(menu, Qt::Key_Return);
    return true;
  }

 private:
  // After Esc in a submenu, the menu above it is still open, and the bar keeps the focus.
  static void leave_bar() {
    auto* bar = qobject_cast<QMenuBar*>(QApplication::focusWidget());
    if (bar && !QApplication::activePopupWidget()) press(*bar, Qt::Key_Escape);
  }

  // The event has no text, so the filter above lets it through to the menu. sendEvent() returns
  // after the menu has handled it, so activeAction() is already up to date.
  static void press(QWidget& menu, Qt::Key key) {
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
    QCoreApplication::sendEvent(&menu, &event);
  }
};

}  // namespace

// A second table under the same folded name replaces the first.
void add_menu(const Name& name, MenuTable table) { tables().insert(name.folded(), table); }

// Runs the table's function at each call, so callers can change their items without affecting
// other windows. An unknown name gives no items.
std::vector<MenuItem> menu_named(const Name& name) {
  const MenuTable table = tables().value(name.folded());
  return table ? table() : std::vector<MenuItem>{};
}

// Ends the program if the item is missing, so callers needn't check the result.
MenuItem& item_named(std::vector<MenuItem>& items, const Name& name) {
  MenuItem* item = find(items, name);
  if (!item) qFatal("The menu has no item %s", qUtf8Printable(name.folded()));
  return *item;
}

Menu::Menu(const std::vector<MenuItem>& items) {
  new TypedInMenu(root_);
  for (const MenuItem& item : items) add(item, root_, buttons_);
}

// Adds the item to `cascade` and, through recursion, everything below it. Its toolbar button goes
// into `buttons`. A separator gets no entry, so the methods that work on entries pass over it.
void Menu::add(const MenuItem& item, QMenu& cascade, std::vector<Button>& buttons) {
  if (item.text == "-") {
    cascade.addSeparator()->setVisible(item.visible);
    return;
  }
  QMenu* below = item.items.empty() ? nullptr : cascade.addMenu(item.text.text());
  if (below) new TypedInMenu(*below);
  QAction* action = below ? below->menuAction() : cascade.addAction(item.text.text());
  action->setObjectName(item.name.text());
  action->setStatusTip(item.help.text());
  // Only an item that starts with a check mark can have one at all.
  action->setCheckable(item.checked);
  action->setChecked(item.checked);
  action->setVisible(item.visible);

  const bool missing = item.opens != "" && !Windows::has(item.opens);
  // Each entry has its own allocation, because the connections keep its address while entries_
  // grows.
  entries_.push_back(
      std::make_unique<Entry>(Entry{Name(item.name).folded(), item.tag.text(), item.key, item.key_everywhere,
                                    item.enabled, missing, item.command, action}));
  enable(*entries_.back(), item.enabled);
  QObject::connect(action, &QAction::triggered, &root_,
                   [this, entry = entries_.back().get()] { run(*entry); });

  std::vector<Button> own;
  const bool has_button = item.button.picture != "" && item.button.shown;
  const bool drops_down = has_button && item.button.drops_down;
  // The buttons of the items below go into this item's drop-down list if it has one, otherwise
  // beside it. `below` isn't null here, because the loop runs only if there are items.
  for (const MenuItem& child : item.items) add(child, *below, drops_down ? own : buttons);
  if (!has_button) return;
  const QString text = item.button.text.text();
  // An entry of the menu bar would show the icon instead of its text.
  if (&cascade != &root_) action->setIcon(picture_named(item.button.picture));
  // "Print,Print the list" gives the label "Print" and the tip "Print the list". Without a comma,
  // both are the whole text.
  action->setIconText(text.section(u',', 0, 0));
  action->setToolTip(text.section(u',', -1));
  // Keeps the list sorted by order; equal orders stay as they were added. Into 10, 20, 20, a new
  // 20 goes last and a new 10 second.
  const auto place =
      std::upper_bound(buttons.begin(), buttons.end(), item.button.order,
                       [](int order, const Button& button) { return order < button.look.order; });
  buttons.insert(place, Button{item.button, action, std::move(own)});
}

Menu::Entry* Menu::find(const Name& name) const {
  for (const auto& entry : entries_)
    if (entry->name == name.folded()) return entry.get();
  return nullptr;
}

// Only the direct children, in the menu's order and without separators. Empty if the item is
// unknown or has no submenu.
std::vector<Menu::Entry*> Menu::below(const Name& item) const {
  const Entry* above = find(item);
  const QMenu* cascade = above ? above->action->menu() : nullptr;
  std::vector<Entry*> items;
  for (const auto& entry : entries_)
    if (cascade && cascade->actions().contains(entry->action)) items.push_back(entry.get());
  return items;
}

std::vector<Menu::Label> Menu::labels_below(const Name& item) const {
  std::vector<Label> labels;
  for (const Entry* entry : below(item))
    labels.push_back({entry->action->text(), entry->tag, entry->action->isVisible()});
  return labels;
}

// Matches labels to items by position, counting hidden items but no separators, as labels_below()
// lists them. Surplus labels are ignored, and surplus items stay unchanged.
void Menu::set_labels_below(const Name& item, const std::vector<Label>& labels) {
  auto label = labels.begin();
  for (Entry* entry : below(item)) {
    if (label == labels.end()) return;
    entry->action->setText(label->text.text());
    entry->action->setVisible(label->visible);
    enable(*entry, entry->enabled);
    entry->tag = label++->tag.text();
  }
}

// An item whose window doesn't exist stays disabled, whatever the caller asks.
void Menu::enable(Entry& entry, bool enabled) {
  entry.enabled = enabled && !entry.missing;
  entry.action->setEnabled(can_choose(entry));
}

// Passes each entry its own stored state, so that turning the whole menu off and on doesn't forget
// which items were disabled singly.
void Menu::set_enabled(bool enabled) {
  enabled_ = enabled;
  for (const auto& entry : entries_) enable(*entry, entry->enabled);
}

void Menu::set_enabled(const Name& item, bool enabled) {
  if (Entry* entry = find(item)) enable(*entry, enabled);
}

bool Menu::is_enabled(const Name& item) const {
  const Entry* entry = find(item);
  return entry && can_choose(*entry);
}

void Menu::set_text(const Name& item, const Text& text) {
  if (Entry* entry = find(item)) entry->action->setText(text.text());
}

// Part of a tag is enough: "edit" also finds "ReadEdit".
void Menu::enable_tagged(const Text& tag, bool enabled) {
  for (const auto& entry : entries_)
    if (entry->tag.contains(tag.text(), Qt::CaseInsensitive)) enable(*entry, enabled);
}

bool Menu::choose(const Name& item) {
  const Entry* entry = find(item);
  return entry && entry->action->isVisible() && run(*entry);
}

// Clicks, shortcuts, choose() and keys from other windows all come through here. Returns whether a
// command ran. After command(), neither the entry nor the menu may be used.
bool Menu::run(const Entry& entry) {
  if (!can_choose(entry) || !entry.command) return false;
  const auto command = entry.command;  // a copy, because it may close the window and destroy this menu
  command();
  return true;
}

// The first call with a window creates the shortcuts there; later calls only switch them on, or
// off if `window` is null.
void Menu::enable_keys_in(QWidget* window) {
  // Disables the shortcuts instead of deleting them: a shortcut's own command may switch to another menu, and
  // the shortcut is still in use then.
  for (QShortcut* key : keys_) key->setEnabled(window);
  if (!keys_.isEmpty() || !window) return;
  for (const auto& entry : entries_) {
    const QKeySequence sequence = key_sequence(entry->key);
    if (sequence.isEmpty()) continue;
    auto* key = new QShortcut(sequence, window);
    QObject::connect(key, &QShortcut::activated, &root_, [this, entry = entry.get()] { run(*entry); });
    // The shortcuts belong to the window, which may outlive this menu. Without this they would go
    // on occupying their keys.
    QObject::connect(&root_, &QObject::destroyed, key, &QObject::deleteLater);
    keys_ << key;
  }
}

// Stops at the first entry whose command ran, so a key runs at most one. If an entry can't be
// chosen, the next one with the same key gets its turn.
bool Menu::handle_key_from_other_window(int key) {
  return std::ranges::any_of(
      entries_, [&](const auto& entry) { return entry->key_everywhere && entry->key == key && run(*entry); });
}

void Menu::pop_up() {
  // exec() waits until the user closes the menu, so at_menu, if set, gets the menu instead.
  if (unattended().at_menu)
    unattended().at_menu(root_);
  else
    root_.exec(QCursor::pos());
}
