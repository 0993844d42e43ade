// What takes the typing in one cell. The control lays it exactly over the painted cell, gives it the keyboard
// and asks it for the text; of when a value is accepted it knows nothing.
#pragma once

#include <QKeyEvent>
#include <QWidget>
#include <functional>

#include "runtime/datawindow/band_painter.h"

class CellEditor : public QWidget {
 public:
  // The editor that a column's style asks for. `edit` is the column's own, or a plain one for criteria.
  static CellEditor* make(QWidget* parent, DataStore& store, const DrawingObject& object,
                          const EditStyle& edit, const ColumnType& type, const Value& value);

  // Over the cell, in the cell's own letters and colours.
  virtual void take_look(const BandPainter::Look& look);

  // As events read it: numbers as plain digits, masked texts without the mask's characters, of a list what it
  // stores.
  virtual QString text() const = 0;
  virtual void set_text(const QString& text) = 0;
  // What would be stored; nothing, with the fault told in the user's words, when the column can't hold it.
  virtual std::optional<Value> value(QString* fault) const = 0;
  // Another value of the cell: what was typed is gone.
  virtual void show_value(const Value& value) = 0;
  bool is_typed() const { return is_typed_; }

  virtual void list_changed() {}  // the drop-down list was read anew: what is typed stays

  virtual void select(int /*start*/, int /*length*/) {}  // from 0
  virtual void select_all() {}
  virtual void cut() {}
  virtual void copy() const {}
  virtual void paste() {}

  virtual QWidget* input() { return this; }  // what has the keyboard
  // A key that means something here, and so moves no cursor to another cell.
  virtual bool wants(const QKeyEvent& /*event*/) const { return false; }
  virtual bool has_open_list() const { return false; }  // whose keys are its own until it closes
  virtual void close_list() {}
  void close() = delete;                   // Qt's would hide the editor, which goes on taking keys
  virtual void click(QPoint /*point*/) {}  // counted from the text's corner

  std::function<void()> on_chosen;  // a choice was made, to be accepted at once
  std::function<void()> on_typed;   // at every change

 protected:
  using QWidget::QWidget;
  void set_typed(bool typed) {
    is_typed_ = typed;
    if (typed && on_typed) on_typed();
  }
  void keyPressEvent(QKeyEvent* event) override { event->accept(); }  // the control has seen it already

 private:
  bool is_typed_ = false;
};
