// Menus. A menu is defined once, as a tree of items. Each window that shows it makes its own copy, and
// enables and disables the items there.
//
//   const std::vector<MenuItem> archivo{
//       {.name = "m_open", .text = "&Abrir...\tF3", .help = "Abrir un documento", .key = Key::F3, .command =
//       abrir},
//       {.name = "m_dash1", .text = "-"},
//       {.name = "m_exit", .text = "S&alir", .button = {"exit!", "Terminar,Terminar la aplicación", 1000}}};
#pragma once

#include <QAction>
#include <QMenu>
#include <QShortcut>
#include <functional>
#include <memory>
#include <vector>

#include "runtime/values/name.h"

// An item's button on the toolbar. There is none if `picture` is empty or `shown` is false.
struct ToolButton {
  Text picture;
  Text text;           // "label,tip"; a text without a comma is both
  int order = 0;       // buttons with lower numbers stand further left
  bool space = false;  // leaves a gap at the left of this button
  bool shown = true;
  bool drops_down = false;  // the button opens a list of the buttons of the items below this item
};

struct MenuItem {
  Text name;
  Text text;  // "&" precedes the access letter, a tab the key's name; "-" is a separator
  Text tag = "";
  Text help = "";  // shown in the frame's status line while the mouse points at the item
  int key = 0;  // a Key::Code, + Key::WithCtrl; works even if the item is hidden, but not if it is disabled
  bool key_everywhere = false;  // the key also works in dialogs and other windows outside the frame
  bool visible = true;
  bool enabled = true;
  bool checked = false;
  ToolButton button = {};
  std::function<void()> command = {};
  std::vector<MenuItem> items = {};
  Text opens = "";  // the window class that `command` opens; if it doesn't exist, the item stays disabled
};

// Finds an item anywhere in the tree, so that a variant of a menu can change its properties. The item must
// exist.
MenuItem& item_named(std::vector<MenuItem>& items, const Name& name);

// Windows get a menu by its name, so that they needn't know what the menu opens. windows.cpp adds the menus.
using MenuTable = std::vector<MenuItem> (*)();
void add_menu(const Name& name, MenuTable table);
std::vector<MenuItem> menu_named(const Name& name);

class Menu {
 public:
  explicit Menu(const std::vector<MenuItem>& items);
  Menu(const Menu&) = delete;

  // While the whole menu is disabled, no item can be chosen. The items remember whether they are enabled.
  void set_enabled(bool enabled);
  void set_enabled(const Name& item, bool enabled);
  bool is_enabled(const Name& item) const;
  void set_text(const Name& item, const Text& text);
  // Enables or disables all items whose tag contains the text, in upper or lower case.
  void enable_tagged(const Text& tag, bool enabled);
  // What an item shows. labels_below() and set_labels_below() read and replace this for all items directly
  // below `item`.
  struct Label {
    Text text, tag;
    bool visible = true;
  };
  std::vector<Label> labels_below(const Name& item) const;
  void set_labels_below(const Name& item, const std::vector<Label>& labels);
  // Runs an item's command as if the user had chosen it. Returns false if he couldn't choose it now.
  bool choose(const Name& item);

  QList<QAction*> top() const { return root_.actions(); }  // the entries of the menu bar
  struct Button {
    ToolButton look;
    QAction* action;
    std::vector<Button> below;  // the buttons in this button's list, if it drops down
  };
  const std::vector<Button>& buttons() const { return buttons_; }  // sorted by ToolButton::order
  // Makes the menu's keys work in this window. Null switches them off.
  void enable_keys_in(QWidget* window);
  // Handles a key that was pressed outside the frame. Returns false if no item has it as `key_everywhere`.
  bool handle_key_from_other_window(int key);

  // Shows the items as a pop-up menu at the mouse pointer. Returns when the chosen item's command has run.
  void pop_up();

 private:
  struct Entry {
    QString name, tag;
    int key = 0;
    bool key_everywhere = false;
    bool enabled = true;   // kept here because a hidden QAction always counts as disabled
    bool missing = false;  // the window that the item opens doesn't exist
    std::function<void()> command;
    QAction* action = nullptr;
  };
  void add(const MenuItem& item, QMenu& cascade, std::vector<Button>& buttons);
  Entry* find(const Name& name) const;
  std::vector<Entry*> below(const Name& item) const;
  void enable(Entry& entry, bool enabled);
  bool can_choose(const Entry& entry) const { return enabled_ && entry.enabled; }
  bool run(const Entry& entry);

  QMenu root_;
  std::vector<std::unique_ptr<Entry>> entries_;
  QList<QShortcut*> keys_;
  std::vector<Button> buttons_;
  bool enabled_ = true;
};
