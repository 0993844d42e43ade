// Saves rows as comma-separated text, tab-separated text and XML, without the rows that a filter hides. Also
// saves the result of a query as comma-separated text, for archives.
#include <QXmlStreamWriter>
#include <string_view>

#include "runtime/datawindow/files/exported.h"
#include "runtime/datawindow/files/table_file.h"
#include "runtime/datawindow/store_state.h"
#include "runtime/files/files.h"
#include "runtime/values/ansi.h"

namespace {

constexpr qsizetype full_buffer = 1 << 20;

// Writes lines of fields in Windows-1252. In files for spreadsheets, puts a ' before texts that a spreadsheet
// would take for formulas.
class TableWriter {
 public:
  TableWriter(const Output& output, char separator, bool for_spreadsheets = false)
      : output_(output), separator_(separator), for_spreadsheets_(for_spreadsheets) {}

  // A text that isn't foreign is copied from its stored bytes. Only foreign texts and other types
  // are converted and encoded.
  void add(const Cells& cells, Cells::Cell cell) {
    const bool is_text = cells.type().kind == Value::Kind::Text;
    if (cell == Cells::null)
      add_bytes({}, false);
    else if (is_text && !cells.is_foreign(cell))
      add_bytes(cells.bytes(cell), true);
    else
      add(cells.value(cell), cells.type());
  }
  void add(const Value& value, const ColumnType& type = {}) {
    // lost_ is passed only until it holds a character, so the message names the first one that
    // couldn't be encoded.
    const QByteArray bytes = ansi::encode(exported_text(value, type), lost_.isNull() ? &lost_ : nullptr);
    add_bytes({bytes.constData(), std::size_t(bytes.size())}, value.is_text());
  }
  void add(const Query& row, int column) {
    const ColumnType& type = row.columns()[std::size_t(column)].type;
    if (row.is_null(column))
      add_bytes({}, false);
    else if (type.kind == Value::Kind::Text)
      add_bytes(row.text(column), true);
    else
      add(row.value(column), type);
  }
  void end_line() {
    buffer_ += "\r\n";
    fields_ = 0;
    // The buffer is handed over only at the end of a line, once it has 1 MB. A smaller rest stays
    // in it, so flush() must be called after the last line.
    if (buffer_.size() >= full_buffer) flush();
  }
  void flush() {
    output_(buffer_);
    buffer_.clear();
  }
  const QString& lost() const { return lost_; }

 private:
  // A null comes with is_text false and leaves its place empty, while an empty text is written as
  // two quotes. So the file keeps them apart.
  void add_bytes(std::string_view text, bool is_text) {
    if (fields_++ > 0) buffer_ += separator_;
    const bool quoted = is_text && needs_quotes(text);
    if (quoted) buffer_ += '"';
    if (is_text && for_spreadsheets_ && is_formula(text)) buffer_ += '\'';
    // Doubles the quotes inside a quoted text. For a"b, the loop writes a" and one more quote, and
    // the rest, b, follows after the loop: a""b.
    for (std::size_t quote; quoted && (quote = text.find('"')) != text.npos; text.remove_prefix(quote + 1)) {
      buffer_.append(text.data(), qsizetype(quote + 1));
      buffer_ += '"';
    }
    buffer_.append(text.data(), qsizetype(text.size()));
    if (quoted) buffer_ += '"';
  }
  // In files for spreadsheets, a text with ";" needs quotes, because many spreadsheets take ";" for a
  // separator.
  bool needs_quotes(std::string_view text) const {
    return text.empty() || text.front() == ' ' || text.back() == ' ' ||
           text.find_first_of(for_spreadsheets_ ? ",;\"\r\n\t" : ",\"\r\n\t") != text.npos ||
           text.starts_with("\xEF\xBB\xBF");  // at the start of a file, these bytes would mark it as UTF-8
  }
  // A sign at the start isn't enough: -5.00 has only signs, digits and separators, so it is left
  // alone, while -A1 and =B2 count as formulas.
  static bool is_formula(std::string_view text) {
    return !text.empty() && std::string_view("=+-@").find(text.front()) != text.npos &&
           text.find_first_not_of("+-.,0123456789") != text.npos;
  }

  const Output& output_;
  char separator_;
  bool for_spreadsheets_;
  QByteArray buffer_;
  int fields_ = 0;
  QString lost_;  // the first character that the file can't hold
};

// Writes carriage returns as references (&#13;), because programs that read XML would turn them into line
// feeds.
void write_element(QXmlStreamWriter& xml, const QString& name, const QString& text) {
  xml.writeStartElement(name);
  const QStringList parts = text.split(u'\r');
  // If a carriage return and a line feed stand between a and b, the parts are a, and the line feed
  // with b. Only the carriage return becomes a reference.
  for (qsizetype i = 0; i < parts.size(); ++i) {
    if (i > 0) xml.writeEntityReference("#13");
    xml.writeCharacters(parts[i]);
  }
  xml.writeEndElement();
}

}  // namespace

Fault DataStore::save_table(const QString& path, char separator, bool headings) {
  const auto fields = exported_fields(*this, headings ? Fields::ColumnsAndComputed : Fields::Columns);
  return write_file(path, [&](const Output& output) -> Fault {
    // Headings also mean that the file is for spreadsheets. Without them, only the columns are
    // written, and no ' is added, which TableReader would read back as part of the text.
    TableWriter writer(output, separator, headings);
    if (headings) {
      for (const ExportedField& field : fields) writer.add(field.heading);
      writer.end_line();
    }
    const RowSet& rows = *state_->rows;
    for (int row = 1; row <= rows.count(); ++row) {
      const RowContext& values = context(row);
      for (const ExportedField& field : fields) {
        // A field with a column takes its cell directly. A computed one has no cell, and is
        // evaluated in the context of the row.
        if (field.column >= 0)
          writer.add(rows.column(field.column), rows.cell(row, field.column));
        else
          writer.add(field.value(values), field.type);
      }
      writer.end_line();
      if (on_passing) on_passing(Passing::RowWritten);
    }
    writer.flush();
    // This is known only when all rows have been encoded, so the fault is returned after the
    // output was written.
    if (writer.lost().isNull()) return {};
    return QString("No se pudo escribir el archivo %1: el carácter \"%2\" no cabe en este formato")
        .arg(path)
        .arg(writer.lost());
  });
}

Fault save_query(Connection& connection, const QString& sql, const QString& path, const HowFar& how_far) {
  Query query(connection, sql);
  return write_file(path, [&](const Output& output) -> Fault {
    TableWriter writer(output, ',');
    qint64 rows = 0;
    for (query.open({}); query.fetch(); writer.end_line()) {
      for (int column = 0; column < int(query.columns().size()); ++column) writer.add(query, column);
      // Only the rows written so far are reported; the total is passed as 0.
      if (how_far && ++rows % 4096 == 0) how_far(rows, 0);
    }
    writer.flush();
    // The loop ends as soon as fetch() gives no further row, so the connection's fault decides
    // whether the save succeeded.
    return connection.fault();
  });
}

Fault DataStore::save_csv(const QString& path, bool headings) { return save_table(path, ',', headings); }
Fault DataStore::save_text(const QString& path) { return save_table(path, '\t', true); }

Fault DataStore::save_xml(const QString& path) {
  const auto fields = exported_fields(*this, Fields::ColumnsAndComputed);
  return write_file(path, [&](const Output& output) -> Fault {
    QByteArray content;
    QXmlStreamWriter xml(&content);
    xml.setAutoFormatting(true);
    xml.writeStartDocument();
    xml.writeStartElement("datos");
    for (int row = 1; row <= row_count(); ++row) {
      const RowContext& values = context(row);
      xml.writeStartElement("fila");
      // A null gets no element. read_xml() takes only the elements that it finds, so such a column
      // is null again after an import.
      for (const ExportedField& field : fields)
        if (const Value value = field.value(values); !value.is_null())
          write_element(xml, field.name, exported_text(value, field.type));
      xml.writeEndElement();
      if (on_passing) on_passing(Passing::RowWritten);
    }
    xml.writeEndDocument();
    output(content);
    // The writer keeps an error once it has occurred, so one test at the end covers all rows.
    if (!xml.hasError()) return {};
    return "No se pudo escribir el archivo " + path +
           ": un texto tiene caracteres que no caben en este formato";
  });
}
