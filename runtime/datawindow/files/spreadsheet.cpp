// Saves the rows in view as a workbook with real numbers and dates.
#include <fcntl.h>
#include <xlsxwriter.h>

#include <QHash>
#include <QTemporaryFile>
#include <cstdio>
#include <map>
#include <optional>
#include <set>

#include "runtime/datawindow/files/exported.h"
#include "runtime/datawindow/painting/rich_text.h"
#include "runtime/files/files.h"

namespace {

constexpr int most_rows = LXW_ROW_MAX - 100;  // 100 rows are left for the titles
constexpr int units_per_character = 32;

void check(lxw_error error) {
  if (error != LXW_NO_ERROR) throw error;
}

QString reason(lxw_error error) {
  if (error == LXW_ERROR_MAX_STRING_LENGTH_EXCEEDED)
    return "una celda no admite textos de más de 32,767 caracteres";
  return "no cabe en el disco o no se puede escribir";
}

class Workbook {
 public:
  Workbook(const QString& folder, const QString& path) : folder_(QFile::encodeName(folder)) {
    // Rows go to the disk one by one, because a million would fill the memory.
    lxw_workbook_options options{};
    options.constant_memory = LXW_TRUE;
    options.tmpdir = folder_.data();
    book_ = workbook_new_opt(QFile::encodeName(path).constData(), &options);
    sheet_ = workbook_add_worksheet(book_, nullptr);
  }
  ~Workbook() {
    if (book_) workbook_close(book_);
  }
  Workbook(const Workbook&) = delete;
  void close() {
    // The library doesn't notice if the disk is full: neither when it writes the rows to a temporary file,
    // nor when it copies them into the workbook. So both are checked here.
    std::FILE* const rows = sheet_->optimize_tmpfile;
    if (std::fflush(rows) != 0 || std::ferror(rows) || !has_room_for(std::ftell(rows)))
      throw LXW_ERROR_CREATING_TMPFILE;
    check(workbook_close(std::exchange(book_, nullptr)));
  }

  void add_column(int row, int column, const ExportedField& field) {
    if (!heading_) {
      heading_ = workbook_add_format(book_);
      format_set_bold(heading_);
    }
    if (field.width > 0)
      check(worksheet_set_column(sheet_, lxw_col_t(column), lxw_col_t(column),
                                 std::max(8.0, double(field.width) / units_per_character), nullptr));
    check(worksheet_write_string(sheet_, lxw_row_t(row), lxw_col_t(column),
                                 field.heading.toUtf8().constData(), heading_));
  }

  // Writes a line of a document. After each tab the text goes on in the next cell.
  void write(int row, const QString& line) {
    int column = 0;
    for (const QString& piece : line.split(u'\t'))
      check(worksheet_write_string(sheet_, lxw_row_t(row), lxw_col_t(column++), piece.toUtf8().constData(),
                                   nullptr));
  }

  void write(int row, int column, const Value& value, const ExportedField& field) {
    const auto line = lxw_row_t(row);
    const auto place = lxw_col_t(column);
    switch (value.kind()) {
      case Value::Kind::Null: return;
      case Value::Kind::Number:
        return check(worksheet_write_number(sheet_, line, place, as_printed(value.number(), field),
                                            format(field, "General")));
      case Value::Kind::Date:
      case Value::Kind::DateTime: {
        const QDate date = value.date();
        const QTime time = value.moment().time();
        lxw_datetime moment{date.year(), date.month(),  date.day(),
                            time.hour(), time.minute(), time.second() + time.msec() / 1000.0};
        const char* plain = value.kind() == Value::Kind::Date ? "dd/mm/yyyy" : "dd/mm/yyyy hh:mm:ss";
        if (date.year() >= 1900)
          return check(worksheet_write_datetime(sheet_, line, place, &moment, format(field, plain)));
        [[fallthrough]];  // a spreadsheet's calendar begins in 1900: earlier dates are written as text
      }
      default:
        return check(worksheet_write_string(sheet_, line, place, value.text().toUtf8().constData(), nullptr));
    }
  }

 private:
  // Whether the disk has room for `rows` bytes, and 1 MB more for the last row, which is still in memory.
  bool has_room_for(long rows) const {
    QTemporaryFile copy(QFile::decodeName(folder_) + "/XXXXXX");
    return copy.open() && ::posix_fallocate(copy.handle(), 0, rows + (1 << 20)) == 0;
  }

  // Rounds to the decimals that the report prints, because a percentage may have endless ones.
  static double as_printed(const Decimal& number, const ExportedField& field) {
    const QString places = field.format.source().section(u';', 0, 0).section(u'.', 1, 1);
    return (field.format.is_plain() ? number : number.rounded(int(places.count(u'0')))).approximate();
  }

  // Uses the field's own display format, if it has one, because spreadsheets understand its notation.
  lxw_format* format(const ExportedField& field, const char* plain) {
    QString form = field.format.is_plain() ? QString(plain) : field.format.source();
    if (field.format.is_plain() && field.type.kind == Value::Kind::Number && field.type.places > 0)
      form = "#,##0." + QString(field.type.places, u'0');
    lxw_format*& known = formats_[form];
    if (!known) {
      known = workbook_add_format(book_);
      format_set_num_format(known, form.toUtf8().constData());
    }
    return known;
  }

  QByteArray folder_;  // for the library's temporary files
  lxw_workbook* book_;
  lxw_worksheet* sheet_;
  lxw_format* heading_ = nullptr;
  QHash<QString, lxw_format*> formats_;
};

// Returns the lines of a report's header, such as company and month, without the columns' headings. If the
// report has only one account, also returns the balances at its beginning.
std::vector<std::map<int, const DrawingObject*>> title_lines(const DataStore& rows) {
  const Definition& definition = rows.definition();
  std::set<int> headings;  // the y of the columns' headings
  for (const DrawingObject& object : definition.objects)
    if (const DrawingObject* heading = definition.heading_of(object)) headings.insert(heading->y);
  std::map<int, std::map<int, const DrawingObject*>> lines;
  for (const DrawingObject& object : definition.objects) {
    const bool has_text = object.kind == DrawingObject::Kind::Text ||
                          object.kind == DrawingObject::Kind::Column ||
                          object.kind == DrawingObject::Kind::Compute;
    const bool is_title = object.band == Band::Header && !headings.contains(object.y),
               is_balance = object.band == Band::Group1Header && rows.is_of_one_block();
    if (!has_text || !(is_title || is_balance) || !definition.draws(object)) continue;
    const int top = object.y + (is_balance ? definition.heights[Band::Header] : 0);
    // Texts at almost the same height share a line, because a label may be a little lower than its text.
    const auto above = lines.lower_bound(top - object.height / 2);
    const bool is_beside = above != lines.end() && above->first <= top + object.height / 2;
    lines[is_beside ? above->first : top][object.x] = &object;
  }
  std::vector<std::map<int, const DrawingObject*>> from_top;
  for (auto& [y, line] : lines) from_top.push_back(std::move(line));
  if (const int note = definition.object_index(Name(Definition::note)); note >= 0)
    from_top.push_back({{0, &definition.objects[std::size_t(note)]}});
  return from_top;
}

// Returns the index of the field whose column stands below a title at `x`, or -1. On the second sheet of a
// wide report, a column may begin left of its title, but not left of `end`, where the previous title ends.
int column_below(const std::vector<ExportedField>& fields, int x, std::optional<int> end) {
  int below = -1;
  for (std::size_t i = 0; i < fields.size(); ++i) {
    const ExportedField& field = fields[i];
    if (!field.drawn || field.width == 0 || field.drawn->x > x) continue;
    if (field.drawn->x == x || (end && field.drawn->x >= *end)) below = int(i);
  }
  return below;
}

// Writes the titles, and returns how many rows they take. A text that stands above no column is appended to
// the cell of the previous text. An amount always gets its own cell.
int write_titles(Workbook& book, const DataStore& rows, const std::vector<ExportedField>& fields) {
  const RowContext& first = rows.context(1);
  int row = 0;
  for (const auto& line : title_lines(rows)) {
    int column = 0, free = 0;  // the column being filled, and the first free one
    std::optional<int> end;    // where the previous text ends
    QStringList texts;
    const auto write_texts = [&] {
      if (texts.isEmpty()) return;
      book.write(row, column, texts.join(u' '), {});
      free = column + 1;
      texts.clear();
    };
    for (const auto& [x, object] : line) {
      const QString text = rows.shown_text(first, *object).trimmed();
      if (text.isEmpty() || !object->visible.of(first).is_true()) continue;
      const int below = column_below(fields, x, end);
      const bool has_column = below >= (texts.isEmpty() ? free : column + 1);
      const Value value = object->expression.evaluate(first);
      const bool is_amount = value.is_number() && (has_column || !object->format.is_plain());
      if (has_column || is_amount) write_texts();
      if (texts.isEmpty()) column = has_column ? below : free;
      end = std::max(end.value_or(0), x + object->width);
      if (!is_amount) {
        texts << text;
        continue;
      }
      ExportedField amount;
      amount.format = object->format;
      book.write(row, column, value, amount);
      free = column + 1;
    }
    write_texts();
    row += free > 0;
  }
  return row;
}

void write_rows(Workbook& book, const DataStore& rows) {
  const Definition& definition = rows.definition();
  // Only reports are saved as they look. Other rows are saved with all their columns, because the user may
  // want to restore them from the file.
  const bool is_report =
      definition.kind == Definition::Kind::Report || definition.kind == Definition::Kind::Crosstab;
  const std::vector<ExportedField> fields =
      is_report ? drawn_fields(rows) : exported_fields(rows, Fields::ColumnsAndComputed);
  const int titles = is_report ? write_titles(book, rows, fields) : 0;
  const int headings = titles > 0 ? titles + 1 : 0;
  int column = 0;
  for (const ExportedField& field : fields) book.add_column(headings, column++, field);
  for (int row = 1; row <= rows.row_count(); ++row) {
    const RowContext& values = rows.context(row);
    column = 0;
    for (const ExportedField& field : fields) {
      Value value = field.value(values);
      const bool is_hidden = field.drawn && !field.drawn->visible.of(values).is_true();
      if (is_hidden || (field.group > 0 && !std::ranges::binary_search(rows.blocks(field.group), row)))
        value = null;
      if (field.drawn && value.is_text()) value = rows.shown_text(values, *field.drawn);
      book.write(headings + row, column++, value, field);
    }
    if (DataStore::on_passing) DataStore::on_passing(DataStore::Passing::RowWritten);
  }
}

void write_document(Workbook& book, const DataStore& document) {
  int line = 0;
  for (const DrawingObject& object : document.definition().objects)
    if (object.kind == DrawingObject::Kind::RichText)
      for (const QString& text : lines_of_rich_text(rich_text_of_row(document, object, 1)))
        book.write(line++, text);
}

}  // namespace

Fault DataStore::save_spreadsheet(const QString& path) {
  if (!definition().is_complete) return "No hay conexión con la base de datos para " + definition().name;
  const auto failed = [&](const QString& reason) -> Fault {
    return QString("No se pudo escribir el archivo %1: %2").arg(path, reason);
  };
  return write_file(path, [&](const Output& output) -> Fault {
    if (row_count() > most_rows)
      return failed(QString("una hoja admite %1 filas y hay %2").arg(most_rows).arg(row_count()));
    const TemporaryFolder folder;
    if (!folder.is_valid()) return failed("no se puede escribir en la carpeta temporal");
    QFile finished(folder.file("hoja.xlsx").text());
    try {
      Workbook book(folder.path().text(), finished.fileName());
      if (definition().kind == Definition::Kind::RichText)
        write_document(book, *this);
      else
        write_rows(book, *this);
      book.close();
    } catch (lxw_error error) {
      return failed(reason(error));
    }
    if (!finished.open(QFile::ReadOnly)) return failed(finished.errorString());
    while (!finished.atEnd()) output(finished.read(1 << 20));
    return {};
  });
}
