// The editor of check boxes and radio buttons. The cell itself shows them; this only takes their keys and
// clicks.
#pragma once

#include "runtime/window/editing/celleditor.h"

class TickEditor : public CellEditor {
 public:
  TickEditor(QWidget* parent, const DataStore& store, const DrawingObject& object, const ColumnType& type,
             const Value& value);

  QString text() const override { return value_.text(); }
  void set_text(const QString& text) override;
  std::optional<Value> value(QString*) const override { return value_.as(type_.kind); }
  void show_value(const Value& value) override;
  bool wants(const QKeyEvent& event) const override;
  void click(QPoint point) override;

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;

 private:
  int chosen() const;  // the index of the value in the code table; -1 if it isn't there
  void choose(int index);

  BandPainter painter_;
  DrawingObject object_;
  ColumnType type_;
  Value value_;
};
