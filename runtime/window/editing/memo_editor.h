// The editor of texts of several lines.
#pragma once

#include <QMimeData>
#include <QScrollBar>

#include "runtime/window/editing/celleditor.h"
#include "runtime/window/editing/typing.h"
#include "runtime/window/undragged.h"

class MemoEditor : public CellEditor {
 public:
  MemoEditor(QWidget* parent, const EditStyle& edit, const ColumnType& type, const Value& value);

  void take_look(const BandPainter::Look& look) override;
  QString text() const override { return as_typed(text_.toPlainText()); }
  void set_text(const QString& text) override { put(text); }
  std::optional<Value> value(QString* fault) const override;
  void show_value(const Value& value) override;
  void select(int start, int length) override;
  // Selects only a text that can't be changed, for copying. In others, the next letter would replace
  // everything that somebody has written.
  void select_all() override {
    if (edit_.read_only) text_.selectAll();
  }
  void cut() override { text_.cut(); }
  void copy() const override { const_cast<Lines&>(text_).copy(); }
  void paste() override { text_.paste(); }
  QWidget* input() override { return &text_; }
  void click(QPoint point) override {
    if (edit_.read_only) return;  // the whole text stays selected, to be copied
    // The user has clicked the painted cell, which shows the beginning of the text. The editor has opened at
    // its end.
    text_.verticalScrollBar()->setValue(0);
    text_.setTextCursor(text_.cursorForPosition(point));
  }
  bool wants(const QKeyEvent& event) const override;

 private:
  class Lines : public Undragged<QTextEdit> {
   public:
    using Undragged::Undragged;

   protected:
    void keyPressEvent(QKeyEvent* event) override;
    // Qt would crash with an empty clipboard, and give pasted lines a different height.
    void insertFromMimeData(const QMimeData* source) override {
      if (isReadOnly() || !source->hasText()) return;
      textCursor().insertText(source->text());
      ensureCursorVisible();
    }
  };

  void put(const QString& text);

  EditStyle edit_;
  ColumnType type_;
  QString present_;
  Lines text_{this};
};
