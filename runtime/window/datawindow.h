// The DataWindow control: shows the rows of a store through its definition, lets the user type into them, and
// previews reports page by page. Its events reach the window as <name>_<event>:
//
//   constructor                          once, before the window opens
//   getfocus, losefocus
//   rowfocuschanged(int row)             0 when the last row is gone
//   itemfocuschanged(int row, Text column)
//   itemchanged(int row, Text column, Text data)   0 accepts, 1 refuses, 2 keeps what the handler set
//   itemerror(int row, Text column, Text data)     0 the layer's own message, 1 silent
//   clicked(int row, Text object), doubleclicked(...), buttonclicked(int row, Text button)
//   scrollvertical(int position)
//   ue_tecla(int key, int flags)         every key first; 1 consumes it
#pragma once

#include <QAbstractScrollArea>
#include <memory>

#include "runtime/datawindow/printing.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/window.h"

class DataWindow : public QAbstractScrollArea, public DataStore {
  Q_OBJECT

 public:
  // `owner`, a window or a group of controls, receives the events; `parent`, when it is another widget, holds the control.
  DataWindow(QWidget& owner, const char* name, const QString& definition, const Place& place,
             QWidget* parent = nullptr);
  ~DataWindow() override;

  // Both bases have these; here the DataWindow's are meant.
  using DataStore::find;
  using DataStore::update;

  const QString& name() const;
  Place place() const;
  void set_place(const Place& place);

  // ---- typing
  int accept();  // 1 accepted or nothing pending, -1 refused
  bool next_field();
  bool set_row(int row) override;
  bool set_column(const Name& column);
  bool set_column(int number);  // 1 = the first of the definition
  Text column_name() const;     // "" when there is none
  Text edit_text() const;       // numbers as plain digits, masked texts without the mask's characters
  void set_edit_text(const Text& text);
  void select_text(int start, int length);
  void copy_to_clipboard();
  void paste_from_clipboard();
  void take_focus();
  int update() override;  // refuses while a typed value is refused
  int update_accepted();  // without accepting first

  // ---- looking
  int content_height() const;  // that all rows need, wrapped texts in full
  void scroll_to_row(int row);
  int first_row_on_page() const;
  int last_row_on_page() const;
  void set_preview(bool preview);
  void set_zoom(int percent);
  int zoom() const;
  void set_rulers(bool rulers);
  int page() const;
  int page_count() const;
  void go_to_page(int page);
  struct Spot {
    int row = 0;
    Text object;
  };
  Spot object_under_pointer() const;

  // ---- query mode: one empty row takes criteria, which the next retrieval joins to the query's own condition
  void set_query_mode(bool on);
  bool is_query_mode() const;

  // ---- paper
  PrintProperties& print_properties();
  bool print_report(Text* error);

  void set_definition(const QString& name) override;
  void set_definition(std::shared_ptr<const Definition> definition) override;
  void set(int row, const Name& column, const Value& value) override;

 protected:
  void definition_changed() override;
  void rows_changed() override;
  void value_changed(int row, int column) override;
  void row_focus_changed(int row) override;

  bool viewportEvent(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void scrollContentsBy(int dx, int dy) override;
  void keyPressEvent(QKeyEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  struct State;  // the open editor, the scroll position, the preview
  std::unique_ptr<State> state_;
};
