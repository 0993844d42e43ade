// A tab control and its pages:
//
//   TabControl tab_1{*this, "tab_1", {18, 188, 2587, 1172}};
//   TabPage tabpage_1{tab_1, "tabpage_1", "Cuentas"};
//   DataWindow dw_1{*this, "dw_1", "dw_cuentas_contables", {18, 20, 2469, 992}, &tabpage_1};
//
// Pages are numbered from 1.
#pragma once

#include <QTabWidget>

#include "runtime/window/control.h"

class TabControl : public Control<QTabWidget> {
 public:
  TabControl(QWidget& owner, const char* name, const Place& place, QWidget* parent = nullptr);
  std::vector<const char*> events() const override { return {"selectionchanged(int)"}; }  // with the new page
  void select(int page) { setCurrentIndex(page - 1); }
  int selected() const { return currentIndex() + 1; }
  QSize page_size() const;  // in pixels; correct even before the window is shown

 protected:
  void resizeEvent(QResizeEvent* event) override;
  void tabInserted(int index) override;

 private:
  void size_pages();
};

class TabPage : public QWidget {
 public:
  TabPage(TabControl& tabs, const char* name, const Text& text);
  // A page is destroyed with its window, which must not get a `selectionchanged` then.
  ~TabPage() override { tabs_.blockSignals(true); }
  void set_text(const Text& text);
  void set_tip(const Text& tip);
  void set_shown(bool shown);
  void set_enabled(bool enabled);
  // The page's size in layout units; correct even before the window is shown.
  int inner_width() const { return units_across(tabs_.page_size().width()); }
  int inner_height() const { return units_down(tabs_.page_size().height()); }

 private:
  int index() const { return tabs_.indexOf(this); }
  TabControl& tabs_;
};
