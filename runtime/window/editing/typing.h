// The rules by which a field treats typed characters. While the user types, account codes get their dashes,
// amounts their thousands separators and dates their slashes. He needn't type these characters, which are
// called marks here.
//
// No typed character is dropped, such as a letter in an amount or one digit too many. The user sees it, and
// the text is refused when he leaves the field. Otherwise "Repuestos 4x4 1038" would become 441,038.00.
#pragma once

#include <QString>
#include <memory>
#include <optional>

#include "runtime/datawindow/definition.h"
#include "runtime/values/reading.h"

class Typing {
 public:
  // A field's text and cursor. Selected text is erased before a typed character replaces it.
  struct Line {
    QString text;
    int cursor = 0;
  };

  virtual ~Typing() = default;

  // Returns the text after a character was typed at the cursor. A mark that is already there isn't added
  // again.
  virtual Line type(const Line& line, QChar character) = 0;
  // The text without the characters from `from` to before `to`.
  virtual Line erase(const QString& text, int from, int to);
  // Whether the field itself has inserted this character. Then Backspace and Delete skip it.
  virtual bool is_mark(const QString& /*text*/, int /*at*/) const { return false; }
  // Treats a pasted text, already in one line, as if it had been typed.
  virtual Line ordered(const Line& pasted);
  virtual bool is_text() const { return true; }
  // Whether users type the text anew, as they do with amounts, rather than correct it. Then a click selects
  // all of it.
  virtual bool is_typed_anew() const { return !is_text(); }
  // Whether the text is a code. Users also correct codes, so a click only moves the cursor, even if
  // is_typed_anew() is true. A double click selects the whole code.
  virtual bool is_code() const { return false; }
  // Whether the keypad's decimal key always types a point, even on keyboards where it types a comma. True
  // where amounts and dates are typed or searched for.
  virtual bool has_point() const { return !is_text(); }

  // Convert the text of the field to the one that events read, and back. Events read codes and amounts
  // without their marks, and complete dates.
  virtual QString plain(const QString& shown) const { return shown; }
  virtual QString shown(const QString& plain) const { return plain; }
};

// Cleans texts copied from letters, web pages and PDF files of what nobody sees: characters without width,
// accents separated from their letters, non-breaking spaces. With these, a name would never be found again.
QString as_typed(const QString& text);
// Like as_typed(), but also removes line breaks: each cell copied from a spreadsheet ends with one.
QString in_one_line(const QString& text);
Typing::Line in_one_line(const Typing::Line& pasted);  // the cursor stays behind the pasted part

// Returns the rules for a column. They depend on its edit style, its type and whether its format groups
// thousands. `meant` completes dates that are typed only in part.
std::unique_ptr<Typing> typing_for(const EditStyle& edit, const ColumnType& type, const Format& format,
                                   const DatesMeant& meant);

// Returns the value of a text without marks, such as 1120.00 for 1,120.00; null if it is empty. If the column
// can't hold the value, returns nothing, and `fault` tells the user why.
std::optional<Value> typed_value(const QString& plain, const EditStyle& edit, const ColumnType& type,
                                 QString* fault);
