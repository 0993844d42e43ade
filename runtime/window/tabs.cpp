// Sets the size of a tab control's pages.
#include "runtime/window/tabs.h"

#include <QStyleOptionTabWidgetFrame>

TabControl::TabControl(QWidget& owner, const char* name, const Place& place, QWidget* parent)
    : Control(owner, name, place, parent) {
  connect(this, &QTabWidget::currentChanged, this, [this](int index) {
    if (isVisible()) tell("selectionchanged", index + 1);
  });
}

void TabControl::resizeEvent(QResizeEvent* event) {
  QTabWidget::resizeEvent(event);
  size_pages();
}

void TabControl::tabInserted(int index) {
  QTabWidget::tabInserted(index);
  size_pages();
}

QSize TabControl::page_size() const {
  QStyleOptionTabWidgetFrame option;
  initStyleOption(&option);
  return style()->subElementRect(QStyle::SE_TabWidgetTabContents, &option, this).size();
}

// Qt sets a page's size only when the page is first shown, but windows arrange their controls before that.
void TabControl::size_pages() {
  for (int i = 0; i < count(); ++i) widget(i)->resize(page_size());
}

TabPage::TabPage(TabControl& tabs, const char* name, const Text& text) : tabs_(tabs) {
  setObjectName(name);
  tabs.addTab(this, text.text());
}

void TabPage::set_text(const Text& text) { tabs_.setTabText(index(), text.text()); }
void TabPage::set_tip(const Text& tip) { tabs_.setTabToolTip(index(), tip.text()); }
void TabPage::set_shown(bool shown) { tabs_.setTabVisible(index(), shown); }
void TabPage::set_enabled(bool enabled) { tabs_.setTabEnabled(index(), enabled); }
