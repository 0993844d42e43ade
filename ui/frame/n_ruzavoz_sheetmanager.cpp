// Registers classes of sheets, and labels the menu items that open them.
#include "ui/frame/n_ruzavoz_sheetmanager.h"

#include <algorithm>

#include "ui/frame/w_ruzavoz_basesheet.h"

// Keeps two records of the registered classes: the list clases_ and the labels of the frame's menu
// items below m_new. Registering writes to both, and the tag of an item tells whether it is still
// free. of_openallsheets works from the list, while of_adjustmenu copies the labels from the
// frame's menu to another one.
static const Name nuevo = "m_new";

int n_ruzavoz_sheetmanager::of_openallsheets() {
  int resultado = 1;
  // A failure doesn't stop the loop: the remaining classes are still opened, and a later error
  // replaces an earlier one.
  for (const Clase& clase : clases_)
    if (const int abierta = of_opensheet(clase.clase); abierta != 1) resultado = abierta;
  return resultado;
}

int n_ruzavoz_sheetmanager::of_classcount(const w_ruzavoz_basesheet& aw_sheet) const {
  return aw_sheet.numero_de_su_clase();
}

// Compares addresses, so a second sheet of the same class still counts. The result is 0 when this
// is the last sheet.
int n_ruzavoz_sheetmanager::of_sheetisclosing(const Sheet& aw_sheet) const {
  return int(std::ranges::count_if(marco_.sheets(), [&](const Sheet* hoja) { return hoja != &aw_sheet; }));
}

// ---- classes

int n_ruzavoz_sheetmanager::of_registersheets(const std::vector<Text>& as_sheets,
                                              const std::vector<Text>& as_displays) {
  clases_.clear();
  of_resetmenu();
  for (std::size_t i = 0; i < as_sheets.size(); ++i) {
    // at() throws if there are fewer display names than classes, which also covers the plain index
    // on the next line.
    clases_.push_back({as_sheets[i], as_displays.at(i)});
    of_addtomenu(as_sheets[i], as_displays[i]);
  }
  return 1;
}

int n_ruzavoz_sheetmanager::of_registersheet(const Text& as_sheet, const Text& as_display) {
  const Name buscada = as_sheet;
  if (std::ranges::any_of(clases_, [&](const Clase& clase) { return clase.clase == buscada; })) return -1;
  clases_.push_back({buscada, as_display});
  return of_addtomenu(as_sheet, as_display);
}

int n_ruzavoz_sheetmanager::of_unregistersheet(const Name& as_sheet) {
  std::erase_if(clases_, [&](const Clase& clase) { return clase.clase == as_sheet; });
  return 1;
}

// ---- the menu

int n_ruzavoz_sheetmanager::of_resetmenu() {
  std::vector<Menu::Label> items = marco_.menu().labels_below(nuevo);
  int numero = 0;
  for (Menu::Label& item : items) {
    // Three items become <sheet1>, <sheet2> and <sheet3>, and their tags mark them as free for
    // of_addtomenu.
    const Text libre = "<sheet" + Text(++numero) + ">";
    item = {.text = libre, .tag = libre, .visible = true};
  }
  marco_.menu().set_labels_below(nuevo, items);
  return 1;
}

// Gives the class the first free item below m_new, and hides the items after it.
int n_ruzavoz_sheetmanager::of_addtomenu(const Text& as_sheet, const Text& as_display) {
  std::vector<Menu::Label> items = marco_.menu().labels_below(nuevo);
  const auto libre =
      std::ranges::find_if(items, [](const Menu::Label& item) { return item.tag.text().startsWith(u'<'); });
  // With no free item left, the class stays registered but gets no menu item, and the result is
  // still 1.
  if (libre == items.end()) return 1;
  *libre = {.text = as_display, .tag = as_sheet, .visible = true};
  // With three items, the first class shows one and hides two; the next class takes the second
  // item and makes it visible again.
  std::for_each(libre + 1, items.end(), [](Menu::Label& item) { item.visible = false; });
  marco_.menu().set_labels_below(nuevo, items);
  return 1;
}

int n_ruzavoz_sheetmanager::of_adjustmenu(Menu& am_menu) const {
  am_menu.set_labels_below(nuevo, marco_.menu().labels_below(nuevo));
  return 1;
}
