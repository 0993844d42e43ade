// Saves the rows in view as a workbook with real numbers and dates.
#include <xlsxwriter.h>

#include <QFile>
#include <QHash>
#include <QTemporaryDir>
#include <cstdio>

#include "runtime/datawindow/files/exported.h"
#include "runtime/datawindow/painting/rich_text.h"
#include "runtime/files/files.h"

namespace {

constexpr int most_rows = LXW_ROW_MAX - 1;  // one is the headings'
constexpr int units_per_character = 32;

// Thrown where the library refuses something.
void check(lxw_error error) {
  if (error != LXW_NO_ERROR) throw error;
}

QString reason(lxw_error error) {
  if (error == LXW_ERROR_MAX_STRING_LENGTH_EXCEEDED)
    return "una celda no admite textos de más de 32,767 caracteres";
  return QString("no cabe en el disco o no se puede escribir (%1)").arg(lxw_strerror(error));
}

class Workbook {
 public:
  Workbook(const QString& folder, const QString& path) {
    // Rows go to the disk one by one: a million of them would else fill the memory.
    lxw_workbook_options options{};
    options.constant_memory = LXW_TRUE;
    QByteArray unfinished_parts = QFile::encodeName(folder);
    options.tmpdir = unfinished_parts.data();
    book_ = workbook_new_opt(QFile::encodeName(path).constData(), &options);
    sheet_ = workbook_add_worksheet(book_, nullptr);
  }
  ~Workbook() {
    if (book_) workbook_close(book_);
  }
  Workbook(const Workbook&) = delete;
  void close() {
    // The library itself doesn't look whether the rows reached the disk.
    std::FILE* const rows = sheet_->optimize_tmpfile;
    if (std::fflush(rows) != 0 || std::ferror(rows)) throw LXW_ERROR_CREATING_TMPFILE;
    check(workbook_close(std::exchange(book_, nullptr)));
  }

  void add_column(int column, const ExportedField& field) {
    if (!heading_) {
      heading_ = workbook_add_format(book_);
      format_set_bold(heading_);
    }
    if (field.width > 0)
      check(worksheet_set_column(sheet_, lxw_col_t(column), lxw_col_t(column),
                                 std::max(8.0, double(field.width) / units_per_character), nullptr));
    check(worksheet_write_string(sheet_, 0, lxw_col_t(column), field.heading.toUtf8().constData(), heading_));
  }

  // A document's line, each tab a cell further right.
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
        return check(worksheet_write_number(sheet_, line, place, value.number().approximate(),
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
        [[fallthrough]];  // the sheet's calendar begins in 1900
      }
      default:
        return check(worksheet_write_string(sheet_, line, place, value.text().toUtf8().constData(), nullptr));
    }
  }

 private:
  // The field's own display format, which sheets write alike.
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

  lxw_workbook* book_;
  lxw_worksheet* sheet_;
  lxw_format* heading_ = nullptr;
  QHash<QString, lxw_format*> formats_;
};

void write_rows(Workbook& book, const DataStore& rows) {
  const Definition& definition = rows.definition();
  // Who saves other rows wants to have them back.
  const bool is_report =
      definition.kind == Definition::Kind::Report || definition.kind == Definition::Kind::Crosstab;
  const std::vector<ExportedField> fields =
      is_report ? drawn_fields(rows) : exported_fields(definition, Fields::ColumnsAndComputed);
  int column = 0;
  for (const ExportedField& field : fields) book.add_column(column++, field);
  for (int row = 1; row <= rows.row_count(); ++row) {
    const RowContext& values = rows.context(row);
    column = 0;
    for (const ExportedField& field : fields) {
      Value value = field.value(values);
      if (field.drawn && !field.drawn->visible.of(values).is_true()) value = null;
      if (field.drawn && value.is_text()) value = rows.shown_text(values, *field.drawn);
      book.write(row, column++, value, field);
    }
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
  const auto failed = [&](const QString& reason) -> Fault {
    return QString("No se pudo escribir el archivo %1: %2").arg(path, reason);
  };
  return write_file(path, [&](const Output& output) -> Fault {
    if (row_count() > most_rows)
      return failed(QString("una hoja admite %1 filas y hay %2").arg(most_rows).arg(row_count()));
    const QTemporaryDir folder;
    if (!folder.isValid()) return failed(folder.errorString());
    QFile finished(folder.filePath("hoja.xlsx"));
    try {
      Workbook book(folder.path(), finished.fileName());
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
