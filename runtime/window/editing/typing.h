// What a field does with the characters typed into it. Account codes get their dashes, amounts their
// thousands marks and dates their slashes while one types; nobody has to type them.
//
// Nothing that is typed is dropped, be it a letter in an amount or one digit too many: it stays to be seen,
// and to be refused when the text is accepted. Without it "Repuestos 4x4 1038" would be 441,038.00.
#pragma once

#include <QString>
#include <memory>
#include <optional>

#include "runtime/datawindow/definition.h"
#include "runtime/values/reading.h"

class Typing {
 public:
  // A field's text with the cursor in it. Selected text is erased before a character takes its place.
  struct Line {
    QString text;
    int cursor = 0;
  };

  virtual ~Typing() = default;

  // What a character typed at the cursor makes of the text. A mark that is there already changes nothing.
  virtual Line type(const Line& line, QChar character) = 0;
  // The text without the characters from `from` to before `to`.
  virtual Line erase(const QString& text, int from, int to);
  // Whether the field itself put this character in: erasing goes past it.
  virtual bool is_mark(const QString& /*text*/, int /*at*/) const { return false; }
  // A pasted text, already in one line, as if it had been typed.
  virtual Line ordered(const Line& pasted);
  virtual bool is_text() const { return true; }
  // What is typed anew rather than corrected, and therefore selected by a click.
  virtual bool is_figure() const { return !is_text(); }
  // What is corrected as well: one click leads to its letter, and only two select it.
  virtual bool is_code() const { return false; }
  // Where amounts and dates are typed or searched for, the keypad's decimal key is the point, also on
  // keyboards that make a comma of it.
  virtual bool has_point() const { return !is_text(); }

  // From what stands in the field to what events read and back: codes and amounts without their marks, dates
  // in full.
  virtual QString plain(const QString& shown) const { return shown; }
  virtual QString shown(const QString& plain) const { return plain; }
};

// What comes from letters, web pages and PDF files holds what nobody sees: marks without width, accents apart
// from their letters, blanks that keep words together. The name would never be found again.
QString as_typed(const QString& text);
// And without the ends of lines, of which one comes with every cell of a spreadsheet.
QString in_one_line(const QString& text);
Typing::Line in_one_line(const Typing::Line& pasted);  // the pasted text ends at the cursor

// The rules for a column: by its edit style, its type and whether its format groups thousands. A date typed
// in part is one of those `meant`.
std::unique_ptr<Typing> typing_for(const EditStyle& edit, const ColumnType& type, const Format& format,
                                   const DatesMeant& meant);

// The value of a text as events read it, null for an empty one; nothing when the column can't hold it, and
// `fault` tells the user why.
std::optional<Value> typed_value(const QString& plain, const EditStyle& edit, const ColumnType& type,
                                 QString* fault);
