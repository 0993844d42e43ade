// The DataWindow control: shows the rows of a store through its definition, lets the user type into them, and
// previews reports page by page.
//
// Typing goes into an editor that lies over the current cell while the control has the keyboard. What was
// typed is accepted when the cursor leaves the cell or the program asks for it, never by the loss of the
// keyboard alone.
//
// What several controls of a window have in common is written once: of a family "lista", an event for which
// the window has no function of the control's own goes to `lista_<event>(DataWindow* lista, ...)`.
#pragma once

#include <QAbstractScrollArea>
#include <memory>

#include "runtime/datawindow/printing.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/control.h"

class CellCursor;
class RowView;
class View;

// What itemchanged answers when it refuses a text and its user knows why.
inline constexpr int refused_and_told = 3;

// How a list shows its current row, apart from the highlight of selected ones.
enum class RowMark { None, Rectangle, Hand };

class DataWindow : public Control<QAbstractScrollArea>, public DataStore {
  Q_OBJECT

 public:
  // `owner`, a window or a group of controls, receives the events; `parent`, when it is another widget, holds
  // the control.
  DataWindow(QWidget& owner, const char* name, const QString& definition, const Place& place,
             QWidget* parent = nullptr);
  ~DataWindow() override;

  std::vector<const char*> events() const override {
    return {"getfocus()",
            "losefocus()",
            "passedon()",                  // behind the last field, where Tab leads to the next control
            "rowfocuschanging(int)",       // before the user goes to that row: 1 stays
            "rowfocuschanged(int)",        // 0 when the last row is gone
            "itemfocuschanged(int,Text)",  // row and column
            "itemchanged(int,Text,Text)",  // and what was typed: 0 accepts, 1 refuses, 2 keeps what was set
            "itemerror(int,Text,Text)",    // the same, refused: 0 the layer's own message, 1 silent
            "textrefused(Text)",           // typed where nothing takes it, and what helps: 1 when he knows
            "clicked(int,Text)",
            "doubleclicked(int,Text)",
            "buttonclicked(int,Text)",  // row and object
            "rowrefused()",             // while saving; then the cursor goes to its field
            "scrollvertical(int)",      // to that position
            "zoomchanged(int)",         // by the program, the wheel with Ctrl, or the keys + and -
            "ue_tecla(int,int)"};       // every key and its flags first; 1 consumes it
  }

  // Both bases have these; here the DataWindow's are meant.
  using DataStore::find;
  using DataStore::RowHandle;
  using DataStore::update;

  QString name() const { return objectName(); }
  void set_family(const char* family) { family_ = QString::fromUtf8(family); }
  const QString& family() const { return family_; }
  // Runs an event of the window's for this control, one that the control itself never tells.
  int raise(const char* event) { return tell(event); }
  void set_border(bool lowered);
  void set_scroll_bars(bool when_needed);

  // ---- typing
  int accept();  // 1 accepted or nothing pending, -1 refused
  // Each key counts at once, for figures that are computed while one types; no event tells of it.
  void set_live(bool live) { is_live_ = live; }
  bool is_typing() const;  // something that isn't accepted yet
  bool next_field();       // behind the last one of all rows the keyboard goes to the next control
  bool first_field();      // of the current row
  // Or behind the last one of each row, so that the next control is near.
  void set_tab_through_rows(bool through) { tabs_through_rows_ = through; }
  // The next one of the row, or of all rows, and behind the last one the first again.
  enum class Round { Row, AllRows };
  bool next_field_round(Round round);
  bool set_row(int row) override;  // and shows it
  bool set_column(const Name& column);
  // From now on a row takes no text before its user has gone there, but for a new one that he has begun.
  // Until then he has just opened the window, has only scrolled, or stored that row as a new one and goes on
  // with the next: it is a refused text. So is what is typed into a new row after next_field_round() has led
  // back to a field that is filled, and what is typed first where an arrow has led out of a new row.
  void wait_for_move();
  // Also into a locked field, as a click does: what is typed there does nothing.
  bool go_to(int row, const Name& column);
  Text column_name() const;  // "" when there is none
  Text edit_text() const;    // numbers as plain digits, masked texts without the mask's characters
  void set_edit_text(const Text& text);
  void select_text(int start, int length);
  // The selected text of the field that has the cursor.
  void cut_to_clipboard();
  void copy_to_clipboard();
  void paste_from_clipboard();
  [[nodiscard]] int update() override;  // refuses while a typed value is refused
  void set(int row, const Name& column, const Value& value) override;

  // ---- looking: one may scroll away from the cursor. The next key brings it back into view, and so do other
  // rows or another order. Pages stay where one reads.
  int content_height();  // that all rows need, wrapped texts in full
  void scroll_to_row(int row);
  int first_row_on_page();
  int last_row_on_page();
  void set_row_mark(RowMark mark);
  struct Spot {
    int row = 0;
    Text object;
  };
  Spot object_under_pointer();
  // The opposite: where an object stands in the viewport, in pixels; empty while it is out of view.
  QRect place_of(int row, const Name& object);

  // ---- pages: reports and crosstabs always show them
  void set_preview(bool preview);
  void set_zoom(int percent);
  int zoom() const { return zoom_; }
  void set_rulers(bool rulers);

  // ---- query mode: one empty row takes criteria, which the next retrieval joins to the query's own
  // condition
  void set_query_mode(bool on) override;

  // ---- paper
  const PrintProperties& print_properties() const { return print_properties_; }
  void set_print_properties(const PrintProperties& properties);
  Fault print_report();

 protected:
  bool is_looked_at() const override { return true; }
  void definition_changed() override;
  void rows_changed() override;
  void look_changed() override { show_changes(); }
  void value_changed(int row, int column) override;
  void list_changed() override;
  void row_focus_changed(int row) override;
  void row_returned(int row) override { row_refused(row, ""); }
  void row_refused(int row, const Name& column) override;

  bool event(QEvent* event) override;
  bool eventFilter(QObject* part, QEvent* event) override;
  bool viewportEvent(QEvent* event) override;
  void showEvent(QShowEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void scrollContentsBy(int dx, int dy) override;
  void keyPressEvent(QKeyEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;

 private:
  friend class CellCursor;

  template <class... A>
  int tell(const char* event, const A&... arguments) {
    if (family_.isEmpty() || events::exists(owner_, name() + u'_' + QString::fromUtf8(event)))
      return Control::tell(event, arguments...);
    const Window* window = Window::holding(&owner_);
    if (window && window->is_closed()) return 0;
    return trigger(owner_, family_ + u'_' + QString::fromUtf8(event), this, arguments...);
  }

  bool press_window_button(int key);

  bool shows_pages() const;
  bool shows_records() const;
  View& view();
  RowView& rows();
  QColor paper() const;
  bool scroll_by(const QKeyEvent& event);  // through pages; false when the key is for something else
  void show_changes();                     // soon: many changes cost one drawing
  void arrange();
  void show_cursor();
  bool look_at(int row);  // makes it current, but its user may only have scrolled there
  Spot at(QPoint point);
  void show_fields(QPainter& painter);
  void mark_current_row(QPainter& painter);

  std::unique_ptr<View> view_;
  std::unique_ptr<CellCursor> cursor_;
  PrintProperties print_properties_;
  RowMark row_mark_ = RowMark::None;
  int zoom_ = 100;
  bool preview_ = false, rulers_ = true, is_live_ = false, tabs_through_rows_ = true;
  bool is_arranged_ = false, is_arranging_ = false;
  bool has_other_rows_ = false;  // since it was arranged
  QPoint pointer_{-1, -1};
  QString pressed_button_, family_;
};
