// The DataWindow control: shows the rows of a DataStore as its definition describes, lets the user type into
// them, and previews reports page by page.
//
// While the control has the keyboard focus, an editor lies over the current cell. The typed text is accepted
// when the cursor leaves the cell or the program calls accept(), but not when only the focus is lost.
//
// Several DataWindows of a window can share event functions by belonging to one family. If dw_1 belongs to
// the family "lista" and the window has no dw_1_clicked(), a click calls lista_clicked(&dw_1, ...).
#pragma once

#include <QAbstractScrollArea>
#include <memory>

#include "runtime/datawindow/printing.h"
#include "runtime/datawindow/store.h"
#include "runtime/window/control.h"

class CellCursor;
class RowView;
class View;

// itemchanged returns this to refuse a text without a message, because the user already knows why.
inline constexpr int refused_and_told = 3;

// How a list marks its current row. Selected rows are highlighted besides.
enum class RowMark { None, Rectangle, Hand };

class DataWindow : public Control<QAbstractScrollArea>, public DataStore {
  Q_OBJECT

 public:
  // `owner` receives the events; `parent` contains the control (see Control).
  DataWindow(QWidget& owner, const char* name, const QString& definition, const Place& place,
             QWidget* parent = nullptr);
  ~DataWindow() override;

  // Three events report what the user types:
  // - itemchanged, with row, column and text. It returns 0 to accept the text, 1 to refuse it, or 2 to keep a
  //   value that the function itself has set.
  // - itemerror, with the same arguments, after a text was refused. It returns 0 to show the standard
  //   message, or 1 to show none.
  // - textrefused, when the user types where no text is accepted. Its argument is what he should do instead,
  //   or "". It returns 1 if it has told the user.
  std::vector<const char*> events() const override {
    return {"getfocus()",
            "losefocus()",
            "passedon()",             // the user has moved past the last field, or back past the first
            "rowfocuschanging(int)",  // the user is going to this row; if the function returns 1, he stays
            "rowfocuschanged(int)",   // the new current row; 0 if there are no rows left
            "itemfocuschanged(int,Text)",  // the cursor has entered this row and column
            "itemchanged(int,Text,Text)",
            "itemerror(int,Text,Text)",
            "textrefused(Text)",
            "clicked(int,Text)",  // the clicked row and object, as in the next two events
            "doubleclicked(int,Text)",
            "buttonclicked(int,Text)",
            "rowrefused()",  // a row can't be saved or deleted: the cursor goes to it, unless the result is 1
            "scrollvertical(int)",  // the new position of the scroll bar
            "zoomchanged(int)",     // the new zoom, set by the program, by Ctrl and the wheel, or by + and -
            "ue_tecla(int,int)"};   // key and flags; if the function returns 1, the control ignores the key
  }

  // QWidget has a find() and an update(), too: here these names mean the functions of DataStore.
  using DataStore::find;
  using DataStore::RowHandle;
  using DataStore::update;

  QString name() const { return objectName(); }
  void set_family(const char* family) { family_ = QString::fromUtf8(family); }
  const QString& family() const { return family_; }
  // Calls the window's function for an event that the control itself never sends.
  int raise(const char* event) { return tell(event); }
  void set_border(bool lowered);
  void set_scroll_bars(bool when_needed);

  // ---- typing
  int accept();  // accepts the typed text; returns -1 if it is refused, else 1
  // Stores the value after every key, without any event, so that computed figures follow the typing.
  void set_live(bool live) { is_live_ = live; }
  bool is_typing() const;   // whether there is typed text that hasn't been accepted yet
  bool is_refused() const;  // whether this text was refused, and the user hasn't changed it since
  bool next_field();        // after the last field, goes to the next control
  bool first_field();       // goes to the first field of the current row
  // Whether Tab goes from the last field of a row to the next row. If not, it goes to the next control, so
  // that the user reaches that control quickly from every row.
  void set_tab_through_rows(bool through) { tabs_through_rows_ = through; }
  // Goes to the next field. After the last field of the row, or of all rows, returns to the first one.
  enum class Round { Row, AllRows };
  bool next_field_round(Round round);
  bool set_row(int row) override;  // also scrolls to the row
  bool set_column(const Name& column);
  // From now on a row accepts text only after the user has moved to it; set_row() and go_to() count, too.
  // Otherwise he might overwrite the current row by mistake: he has just opened the window, has only
  // scrolled, or has saved a new row and believes that he is typing the next one.
  // A new row in which he has already typed still accepts text. If he leaves it unsaved with a key, the first
  // text that he types in another row is refused, because he probably means the new row.
  void refuse_text_until_moved();
  // Also goes to a protected field, as a click does. Text typed there is refused.
  bool go_to(int row, const Name& column);
  Text column_name() const;  // the current column, or "" if there is none
  Text edit_text() const;    // numbers as plain digits, masked texts without the mask's characters
  // What the user has typed there, such as "15/1" or "ene" for a date or month without its year. If he has
  // chosen an entry from an open list, is_choice() is true, and this is what he typed to find it.
  Text typed_text() const;
  bool is_choice() const;
  void set_edit_text(const Text& text);
  void select_text(int start, int length);
  // These work on the selected text of the current field.
  void cut_to_clipboard();
  void copy_to_clipboard();
  void paste_from_clipboard();
  [[nodiscard]] int update() override;  // also returns -1, and saves nothing, if the typed text is refused
  void set(int row, const Name& column, const Value& value) override;

  // ---- scrolling: the user may scroll away from the cursor. The next key scrolls back to it, and so does a
  // change of the rows or of their order. Pages of a report stay where the user is reading.
  int content_height();  // the height that all rows need in layout units, with wrapped texts in full
  void scroll_to_row(int row);
  int first_row_on_page();
  int last_row_on_page();
  void set_row_mark(RowMark mark);
  struct Spot {
    int row = 0;
    Text object;
  };
  Spot object_under_pointer();
  // Where an object is in the viewport, in pixels; empty while it is out of view.
  QRect place_of(int row, const Name& object);

  // ---- pages: reports, crosstabs and rich texts always show pages, others only in the preview
  void set_preview(bool preview);
  void set_zoom(int percent);
  int zoom() const { return zoom_; }
  void set_rulers(bool rulers);

  // ---- query mode: the user types search criteria into one empty row. The next retrieval adds them to the
  // query's own condition.
  void set_query_mode(bool on) override;

  // ---- printing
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
  bool scroll_by(const QKeyEvent& event);  // scrolls or zooms pages; false if the key does neither
  void show_changes();                     // redraws later, so that many changes are drawn once
  void arrange();
  void show_cursor();
  bool make_current(int row);  // refuse_text_until_moved() doesn't count this as a move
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
  bool has_other_rows_ = false;  // the rows or their order have changed since arrange()
  QPoint pointer_{-1, -1};
  QString pressed_button_, family_;
};
