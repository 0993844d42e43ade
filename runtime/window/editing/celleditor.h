// The editor of one cell. The control lays it exactly over the painted cell, gives it the keyboard, asks it
// for the text, and decides when a value is accepted.
#pragma once

#include <QKeyEvent>
#include <QWidget>
#include <functional>

#include "runtime/datawindow/band_painter.h"

class CellEditor : public QWidget {
 public:
  // Creates the editor for a column. `edit` is the column's own style, or a plain one for search criteria.
  static CellEditor* make(QWidget* parent, DataStore& store, const DrawingObject& object,
                          const EditStyle& edit, const ColumnType& type, const Value& value);

  // Takes the cell's place, font and colours.
  virtual void take_look(const BandPainter::Look& look);

  // Returns the text for events: numbers as plain digits, masked texts without the mask's characters, and for
  // a list the stored value.
  virtual QString text() const = 0;
  // Returns what the user has typed, without what text() adds, such as the year of a date. After a choice
  // from an open list, this is what he typed to find the entry.
  virtual QString typed() const { return text(); }
  virtual bool is_choice() const { return false; }  // whether the value was chosen from an open list
  virtual void set_text(const QString& text) = 0;
  // Returns the value to store. If the column can't hold it, returns nothing, and `fault` tells the user why.
  virtual std::optional<Value> value(QString* fault) const = 0;
  // Shows another value of the cell and drops what was typed.
  virtual void show_value(const Value& value) = 0;
  bool is_typed() const { return is_typed_; }
  bool is_refused = false;  // whether the text was refused, and hasn't changed since

  virtual void list_changed() {}  // the drop-down list was read anew: what is typed stays

  virtual void select(int /*start*/, int /*length*/) {}  // from 0
  virtual void select_all() {}
  virtual void cut() {}
  virtual void copy() const {}
  virtual void paste() {}

  virtual QWidget* input() { return this; }  // the widget that has the keyboard
  // Whether the editor handles this key itself, so that it doesn't move the cursor to another cell.
  virtual bool wants(const QKeyEvent& /*event*/) const { return false; }
  virtual bool has_open_list() const { return false; }  // an open list gets the keys first
  virtual void close_list() {}
  void close() = delete;  // QWidget::close() would hide the editor, but leave it the keyboard
  virtual void click(QPoint /*point*/) {}  // from the editor's top left corner

  std::function<void()> on_chosen;  // called after a choice, which is accepted at once
  std::function<void()> on_typed;   // called at every change

 protected:
  using QWidget::QWidget;
  void set_typed(bool typed) {
    is_typed_ = typed;
    is_refused = false;
    if (typed && on_typed) on_typed();
  }
  void keyPressEvent(QKeyEvent* event) override { event->accept(); }  // the control has seen it already

 private:
  bool is_typed_ = false;
};
