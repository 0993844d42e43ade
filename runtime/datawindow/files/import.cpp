// Imports rows from files: all rows or, after an error, none.
#include <QFile>
#include <QXmlStreamReader>
#include <algorithm>

#include "runtime/database/faults.h"
#include "runtime/datawindow/files/table_file.h"
#include "runtime/datawindow/store_state.h"
#include "runtime/files/files.h"
#include "runtime/values/functions.h"

// Thrown if a file can't be imported. `what` is the message for the user.
struct Misfit {
  QString what;
};

// Collects the cells of a row, and adds them to the columns only when the row is complete.
class RowIntake {
 public:
  // Rows are numbered from 1, so the first new row gets the number after the last. With 5 rows
  // present, first_ is 6 and count() starts at 5 - 6 + 1 = 0.
  RowIntake(const Definition& definition, RowSet& rows)
      : definition_(definition), rows_(rows), first_(rows.count() + 1) {}

  int columns() const { return rows_.column_count(); }
  const ColumnType& type(int column) const { return rows_.column(column).type(); }
  void take(int column, const QString& text, int line, DateOrder dates = DateOrder::DayFirst) {
    const auto value = field_value(text, type(column), dates);
    if (!value || rows_.column(column).is_too_large(*value))
      throw Misfit{
          QString("Línea %1 de %2, campo %3: \"%4\" %5")
              .arg(line)
              .arg(table())
              .arg(definition_.columns[std::size_t(column)].name, text.left(60), why_not(column, text))};
    cells_[std::size_t(column)] = rows_.column(column).cell(*value);
  }
  // Takes the bytes without checking their length, so the caller must do it. Cuts blanks at the
  // end: for two letters and two blanks it keeps 1 + 1 = 2 bytes. For blanks alone, npos + 1 wraps
  // to 0 and leaves an empty text.
  void take(int column, std::string_view ansi) {
    cells_[std::size_t(column)] = rows_.column(column).cell(ansi.substr(0, ansi.find_last_not_of(' ') + 1));
  }

  void end_row() {
    for (int column = 0; column < columns(); ++column)
      rows_.column(column).append(cells_[std::size_t(column)]);
    rows_.add(0, RowStatus::NewModified);
    // The next row must begin with nulls. The readers don't call take() for a null or absent
    // field, so the value of the row before would stay in it.
    cells_.assign(cells_.size(), Cells::null);
  }
  // Removes the rows from first_ to the last, which are the new ones because rows are added at the
  // end. The cells of an unfinished row never reached a column.
  void undo() {
    std::vector<int> taken;
    for (int row = first_; row <= rows_.count(); ++row) taken.push_back(row);
    rows_.remove(taken);
  }
  int first() const { return first_; }
  int count() const { return rows_.count() - first_ + 1; }
  QString table() const {
    const QString &table = definition_.update_table, title = table_title(table);
    return !title.isEmpty() ? title : !table.isEmpty() ? table : definition_.name;
  }

 private:
  QString why_not(int column, const QString& text) const {
    if (type(column).kind != Value::Kind::Text) return "no es un valor de este campo";
    const int length = type(column).length;
    return QString("tiene %1 caracteres y solo %2 %3")
        .arg(righttrim(text).text().size())
        .arg(length == 1 ? "cabe" : "caben")
        .arg(length);
  }

  const Definition& definition_;
  RowSet& rows_;
  std::vector<Cells::Cell> cells_ = std::vector<Cells::Cell>(std::size_t(rows_.column_count()), Cells::null);
  int first_;
};

namespace {

QByteArray content_of(const QString& path) {
  QByteArray content;
  if (const Fault fault = read_file(path, content)) throw Misfit{fault.text().text()};
  return content;
}

// Returns the index of the field to skip, or the number of fields if none is skipped. Throws a Misfit if the
// line has a wrong number of fields.
int skipped_field(const TableReader& reader, const TableFile& form, const RowIntake& intake) {
  const int count = int(reader.fields().size());
  if (!form.lengths.empty() && std::ranges::find(form.lengths, count) == form.lengths.end()) {
    QStringList allowed;
    for (const int length : form.lengths) allowed += QString::number(length);
    throw Misfit{QString("Línea %1 de %2: tiene %3 y debe tener %4")
                     .arg(reader.line())
                     .arg(intake.table())
                     .arg(count == 1 ? "un campo" : QString("%1 campos").arg(count))
                     .arg(allowed.join(" o "))};
  }
  // form.skipped counts from 1, and only lines with the last of the listed lengths have the field
  // to skip. With lengths 5 and 6 and skipped 3, a line of 6 fields returns 2; a line of 5 returns
  // 5, which skips nothing.
  return form.skipped > 0 && count == form.lengths.back() ? form.skipped - 1 : count;
}

void read_table(TableReader& reader, const TableFile& form, RowIntake& intake) {
  while (reader.next()) {
    const auto& fields = reader.fields();
    if (form.how_far && intake.count() % 1024 == 0) form.how_far(reader.place(), reader.size());
    const int skipped = skipped_field(reader, form, intake);
    for (int column = 0; column < intake.columns(); ++column) {
      // From the skipped field on, columns read one field further: if it is 2, column 1 reads
      // field 1 and column 2 reads field 3. Columns beyond the end of a line stay null.
      const std::size_t place = std::size_t(column + (column >= skipped));
      if (place >= fields.size()) break;
      const TableReader::Field& field = fields[place];
      const ColumnType& type = intake.type(column);
      // Windows-1252 has one byte for each character, so the size can be compared without
      // decoding. A longer text goes through field_value(), which still accepts it if only blanks
      // at its end exceed the length.
      const bool fits_as_it_is = type.kind == Value::Kind::Text && !reader.is_utf8() &&
                                 (type.length == 0 || int(field.text.size()) <= type.length);
      if (field.is_null()) continue;
      if (fits_as_it_is)
        intake.take(column, field.text);
      else
        intake.take(column, reader.decoded(field), reader.line(), form.dates);
    }
    intake.end_row();
  }
  // next() returns false for a broken line as well as at the end of the file, so the two are told
  // apart here.
  if (reader.is_broken())
    throw Misfit{QString("Línea %1 de %2: las comillas de un texto no cierran")
                     .arg(reader.line())
                     .arg(intake.table())};
}

// The root contains an element for each row, which contains one for each column that isn't null.
void read_xml(const QByteArray& content, const Definition& definition, RowIntake& intake) {
  QXmlStreamReader xml(content);
  // Enters the root. Later calls return false at the end of the element they are in: the inner
  // loop ends with its row, the outer one with the root. The names of root and rows aren't
  // compared.
  xml.readNextStartElement();
  while (xml.readNextStartElement()) {
    bool is_known = false;
    while (xml.readNextStartElement()) {
      const int column = definition.column_index(xml.name().toString());
      // Read even if no column has this name, because this moves past the end of the element.
      // Otherwise the next call would stop there and end the row too early.
      const QString text = xml.readElementText(QXmlStreamReader::SkipChildElements);
      if (column < 0) continue;
      is_known = true;
      intake.take(column, text, int(xml.lineNumber()));
    }
    if (xml.hasError()) break;
    if (!is_known)
      throw Misfit{QString("Línea %1: no tiene los campos de %2").arg(xml.lineNumber()).arg(intake.table())};
    intake.end_row();
  }
  if (xml.hasError()) throw Misfit{QString("Línea %1: %2").arg(xml.lineNumber()).arg(xml.errorString())};
}

}  // namespace

Fault DataStore::import_rows(const std::function<void(RowIntake&)>& read) {
  if (!definition().is_complete) return "No hay conexión con la base de datos para " + definition().name;
  RowIntake intake(definition(), *state_->rows);
  try {
    // The rows go into the store while they are being read, but rows_added() waits until all have
    // succeeded. So rows that undo() removes are never announced.
    read(intake);
  } catch (const Misfit& misfit) {
    intake.undo();
    return misfit.what;
  }
  if (intake.count() > 0) rows_added(intake.first(), intake.count());
  return {};
}

Fault DataStore::import_csv(const QString& path, const TableFile& form) {
  return import_rows([&](RowIntake& intake) {
    TableReader reader(content_of(path));
    read_table(reader, form, intake);
  });
}

Fault DataStore::import_text(const QString& tab_separated) {
  return import_rows([&](RowIntake& intake) {
    // The mark at the start makes the reader decode the fields as UTF-8 instead of Windows-1252.
    TableReader reader("\xEF\xBB\xBF" + tab_separated.toUtf8(), '\t');
    read_table(reader, TableFile(), intake);
  });
}

Fault DataStore::import_xml(const QString& path) {
  return import_rows([&](RowIntake& intake) {
    read_xml(content_of(path), definition(), intake);
    if (intake.count() == 0) throw Misfit{"El archivo no tiene registros de " + intake.table()};
  });
}
