// Labels the items.
#include "ui/frame/n_ruzavoz_sheetmanager.h"

#include <algorithm>

static const Name nuevo = "m_new";

int n_ruzavoz_sheetmanager::of_registersheets(const std::vector<Text>& as_sheets,
                                              const std::vector<Text>& as_displays) {
  of_resetmenu();
  for (std::size_t i = 0; i < as_sheets.size(); ++i) of_addtomenu(as_sheets[i], as_displays.at(i));
  return 1;
}

int n_ruzavoz_sheetmanager::of_resetmenu() {
  std::vector<Menu::Label> items = marco_.menu().labels_below(nuevo);
  int numero = 0;
  for (Menu::Label& item : items) {
    const Text libre = "<sheet" + Text(++numero) + ">";
    item = {.text = libre, .tag = libre, .visible = true};
  }
  marco_.menu().set_labels_below(nuevo, items);
  return 1;
}

// What comes behind the last one that is taken stays out of sight.
int n_ruzavoz_sheetmanager::of_addtomenu(const Text& as_sheet, const Text& as_display) {
  std::vector<Menu::Label> items = marco_.menu().labels_below(nuevo);
  const auto libre =
      std::ranges::find_if(items, [](const Menu::Label& item) { return item.tag.text().startsWith(u'<'); });
  if (libre == items.end()) return 1;
  *libre = {.text = as_display, .tag = as_sheet, .visible = true};
  std::for_each(libre + 1, items.end(), [](Menu::Label& item) { item.visible = false; });
  marco_.menu().set_labels_below(nuevo, items);
  return 1;
}

int n_ruzavoz_sheetmanager::of_adjustmenu(Menu& am_menu) const {
  am_menu.set_labels_below(nuevo, marco_.menu().labels_below(nuevo));
  return 1;
}
