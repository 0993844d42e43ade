// The editor of fields whose value comes from a list. Typing finds the entry. Alt+Down, F4 and a click on the
// arrow open the list. In the current field, a click on the text opens it, too, unless the field also takes
// texts that aren't in the list.
#pragma once

#include <QLineEdit>

#include "runtime/window/editing/celleditor.h"
#include "runtime/window/editing/choices.h"
#include "runtime/window/editing/droplist.h"

class ListEditor : public CellEditor {
 public:
  ListEditor(QWidget* parent, DataStore& store, const DrawingObject& object, const ColumnType& type,
             const Value& value);

  void take_look(const BandPainter::Look& look) override;
  QString text() const override { return chosen().text(); }
  QString typed() const override { return typed_; }
  bool is_choice() const override { return is_choice_; }
  void set_text(const QString& text) override;
  std::optional<Value> value(QString* fault) const override;
  void show_value(const Value& value) override;
  void list_changed() override;
  void select(int start, int length) override { line_.setSelection(start, length); }
  void select_all() override;
  void cut() override;
  void copy() const override { line_.copy(); }
  void paste() override;
  QWidget* input() override { return &line_; }
  void click(QPoint point) override;
  bool wants(const QKeyEvent& event) const override;
  bool has_open_list() const override { return list_ && list_->isVisible(); }
  void close_list() override;

 protected:
  void paintEvent(QPaintEvent* event) override;
  void mousePressEvent(QMouseEvent*) override { open_anew(); }
  void hideEvent(QHideEvent*) override { close_list(); }

 private:
  // The text field that shows the chosen entry. It passes each key to the ListEditor first.
  class Line : public QLineEdit {
   public:
    explicit Line(ListEditor& editor) : QLineEdit(&editor), editor_(editor) { setFrame(false); }

   protected:
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

   private:
    ListEditor& editor_;
  };

  Value chosen() const;
  void open();
  void open_anew();
  void open_soon();
  void choose(int row);
  void show_row(int row);
  void search(const QString& typed);
  void type(const QString& typed);
  void undo();
  bool take(const QKeyEvent& event);  // returns false if QLineEdit must handle the key

  EditStyle edit_;
  ColumnType type_;
  Choices choices_;
  Value present_;
  int row_ = 0;               // the entry that is shown; 0 = a value or text that isn't in the list
  Value entry_;               // the value stored for the entry that is shown
  QString typed_;             // what the user has typed to find an entry
  bool begins_anew_ = false;  // the next letter begins a new search
  bool is_choice_ = false;    // see is_choice(); false if a typed text was refused, although it is selected
  Line line_;
  QRect arrow_;
  std::unique_ptr<DropList> list_;
};
