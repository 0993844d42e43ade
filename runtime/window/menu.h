// Menus. A menu is written down once, as a tree of items; every window that shows it has a copy of its own,
// whose items are enabled and disabled on their own.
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

// An item's second face on the toolbar, when it has a picture and is shown.
struct ToolButton {
  Text picture;
  Text text;           // "label,tip"; without a comma both
  int order = 0;       // ascending from the left
  bool space = false;  // a gap before it
  bool shown = true;
  bool drops_down = false;  // the buttons of the items below stand in a list of its own
};

struct MenuItem {
  Text name;
  Text text;  // "&" marks the access letter, a tab parts the key's name; "-" is a line
  Text tag = "";
  Text help = "";  // in the frame's status line while it is pointed at
  int key = 0;     // a key code, + Key::WithCtrl; answered while the item is enabled, shown or not
  bool key_everywhere = false;  // also in the windows beside the frame, and while a dialog waits
  bool visible = true;
  bool enabled = true;
  bool checked = false;
  ToolButton button = {};
  std::function<void()> command = {};
  std::vector<MenuItem> items = {};
  Text opens = "";  // the class of the window behind the command; without it the item stays disabled
};

// The item of that name in a tree, for a variant that changes some of its properties; it must exist.
MenuItem& item_named(std::vector<MenuItem>& items, const Name& name);

// Menus by their names, for the windows that show them without knowing what they open. windows.cpp adds
// them.
using MenuTable = std::vector<MenuItem> (*)();
void add_menu(const Name& name, MenuTable table);
std::vector<MenuItem> menu_named(const Name& name);

class Menu {
 public:
  explicit Menu(const std::vector<MenuItem>& items);
  Menu(const Menu&) = delete;

  // While the whole menu is disabled nothing in it can be chosen; its items keep their own states.
  void set_enabled(bool enabled);
  void set_enabled(const Name& item, bool enabled);
  bool is_enabled(const Name& item) const;
  // Every item, however deep, whose tag contains the text in any letter case.
  void enable_tagged(const Text& tag, bool enabled);
  // What the items right below another one say.
  struct Label {
    Text text, tag;
    bool visible = true;
  };
  std::vector<Label> labels_below(const Name& item) const;
  void set_labels_below(const Name& item, const std::vector<Label>& labels);
  // Runs an item's command as if the user had chosen it; false when he couldn't.
  bool choose(const Name& item);

  // For the window that shows it: the entries of the menu bar, the items with a button by their order, and
  // the keys, which answer while a window is given.
  QList<QAction*> top() const { return root_.actions(); }
  struct Button {
    ToolButton look;
    QAction* action;
    std::vector<Button> below;  // of a button that drops down
  };
  const std::vector<Button>& buttons() const { return buttons_; }
  void listen_in(QWidget* window);
  // The key was pressed in a window beside the frame: false when no item answers it there.
  bool answer_from_elsewhere(int key);

  // Shows the items at the pointer; the chosen one's command has run when it returns.
  void pop_up();

 private:
  struct Entry {
    QString name, tag;
    int key = 0;
    bool key_everywhere = false;
    bool enabled = true;   // an action is never enabled while it is hidden
    bool missing = false;  // its window doesn't exist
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
  QList<QShortcut*> keys_;  // the window's
  std::vector<Button> buttons_;
  bool enabled_ = true;
};
