// The editor of plain and masked fields: one line, with arrows where the number can be stepped.
#pragma once

#include "runtime/window/editing/arrows.h"
#include "runtime/window/editing/celleditor.h"
#include "runtime/window/editing/typedline.h"

// Keeps the cell's content as text in one line and converts it only when a value is asked for.
// Showing a value renews the typing rules, writes the text and clears the typed mark. User edits
// and arrow steps set that mark, while a text set by code is compared with the value last shown.
class LineEditor : public CellEditor {
 public:
  LineEditor(QWidget* parent, const DataStore& store, const DrawingObject& object, const EditStyle& edit,
             const ColumnType& type, const Value& value);

  void take_look(const BandPainter::Look& look) override;
  QString text() const override { return line_.plain(); }
  QString typed() const override { return line_.text(); }
  void set_text(const QString& text) override;
  std::optional<Value> value(QString* fault) const override {
    return typed_value(text(), edit_, type_, fault);
  }
  void show_value(const Value& value) override;
  void select(int start, int length) override { line_.setSelection(start, length); }
  void select_all() override { line_.selectAll(); }
  void cut() override { line_.cut(); }
  void copy() const override { line_.copy(); }
  void paste() override { line_.paste(); }
  QWidget* input() override { return &line_; }
  bool wants(const QKeyEvent& event) const override;

 protected:
  void keyPressEvent(QKeyEvent* event) override;

 private:
  // Steps from the whole part and clamps the result: with step 5 and limits 0 to 100, 98 goes up
  // to 100.
  void step(int direction);
  DatesMeant dates_beside(const Value& value) const;

  EditStyle edit_;
  ColumnType type_;
  QString format_;
  std::optional<DatesMeant> dates_meant_;
  // Set only by show_value, so set_text with the same content leaves the field untyped.
  Value present_;
  TypedLine line_;
  // Null unless spin_step is nonzero; wants() then leaves Up and Down alone.
  std::unique_ptr<Arrows> arrows_;
};
