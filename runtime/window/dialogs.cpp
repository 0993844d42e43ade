// Asks for files and for an order.
#include "runtime/window/dialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QRegularExpression>
#include <QStandardPaths>
#include <array>

#include "runtime/datawindow/files/exported.h"
#include "runtime/files/files.h"
#include "runtime/window/controls.h"
#include "runtime/window/front.h"
#include "runtime/window/unattended.h"

namespace {

// "Copias (*.K2B),*.K2B;*k2b" becomes "Copias (*.K2B *.k2b *k2b *K2B)": on some systems a pattern tells
// capitals apart.
QStringList name_filters(const Text& filter) {
  const QStringList pieces = filter.text().split(u',');
  QStringList filters;
  for (int i = 0; i + 1 < pieces.size(); i += 2) {
    QStringList patterns;
    for (const QString& pattern : pieces[i + 1].split(u';'))
      patterns << pattern << pattern.toLower() << pattern.toUpper();
    patterns.removeDuplicates();
    filters << pieces[i].section(u'(', 0, 0).trimmed() + " (" + patterns.join(u' ') + ')';
  }
  return filters;
}

// "" for "Todos los archivos (*.*)".
QString extension_of(const QString& name_filter) {
  const QString extension = name_filter.section("(*.", 1).section(u' ', 0, 0).remove(u')');
  return extension == "*" ? QString() : extension;
}

class SaveDialog : public Asking<QFileDialog> {
 public:
  explicit SaveDialog(QWidget* parent) : Asking(parent) { setAcceptMode(AcceptSave); }

 protected:
  void accept() override {
    const QFileInfo file(selectedFiles().value(0));
    const QStringList chosen = nameFilters().filter(selectedNameFilter());  // which lacks the patterns
    const QString extension = extension_of(chosen.value(0));
    if (!extension.isEmpty() && !file.isDir())
      findChild<QLineEdit*>("fileNameEdit")->setText(with_extension(file.filePath(), extension));
    QFileDialog::accept();
  }

 private:
  // That of another form gives way.
  QString with_extension(QString name, const QString& extension) const {
    if (name.endsWith('.' + extension, Qt::CaseInsensitive)) return name;
    for (const QString& filter : nameFilters())
      if (const QString other = '.' + extension_of(filter);
          other.size() > 1 && name.endsWith(other, Qt::CaseInsensitive))
        name.chop(other.size());
    return name + (name.endsWith(u'.') ? "" : ".") + extension;
  }
};

QString last_folder;  // of the file that the user chose last

QString first_folder() {
  for (const QString& folder :
       {last_folder, QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation)})
    if (!folder.isEmpty() && QFileInfo(folder).isDir()) return folder;
  return QDir::homePath();
}

Text run(QFileDialog& dialog, const Text& title, const Text& proposed, const Text& filter) {
  if (unattended().at_file_dialog) return unattended().at_file_dialog(title, proposed);
  dialog.setDirectory(first_folder());
  if (proposed != "")
    dialog.selectFile(real_path(dialog.directory().absoluteFilePath(proposed.text())).text());
  dialog.setWindowTitle(title.text());
  dialog.setNameFilters(name_filters(filter));
  dialog.setOption(QFileDialog::HideNameFilterDetails);
  if (dialog.exec() != QDialog::Accepted) return "";
  const QString file = dialog.selectedFiles().value(0);
  last_folder = QFileInfo(file).path();
  return file;
}

// ---- order

// Up to four columns, each ascending or descending.
class SortDialog : public Window {
  Q_OBJECT

 public:
  SortDialog() : Window(Kind::Response, "Cambiar el orden", 2000, 860) {
    cb_ok.set_default();
    cb_cancel.set_cancel();
  }

 public slots:
  void on_open() override;
  void cb_ok_clicked();
  void cb_cancel_clicked() { close_window(); }

 private:
  struct Key {
    Key(SortDialog& dialog, const char* text, int y)
        : label(dialog, "", text, {60, y + 16, 340, 60}),
          field(dialog, "", {}, {410, y, 1000, 88}),
          direction(dialog, "", {"Ascendente", "Descendente"}, {1440, y, 480, 88}) {}
    StaticText label;
    DropDownList field, direction;
  };

  QStringList chosen() const;

  std::vector<ExportedField> fields_;  // that the user knows by a heading
  QStringList offered_;                // the choice at first
  QStringList unseen_;  // what else the rows are sorted by; it goes on deciding between equal ones
  Key first_{*this, "Ordenar por", 60}, second_{*this, "y luego por", 180}, third_{*this, "y luego por", 300},
      fourth_{*this, "y luego por", 420};
  const std::array<Key*, 4> keys_{&first_, &second_, &third_, &fourth_};
  CommandButton cb_ok{*this, "cb_ok", "&Ordenar", {1050, 580, 402, 112}};
  CommandButton cb_cancel{*this, "cb_cancel", "&Cancelar", {1480, 580, 402, 112}};
};

void SortDialog::on_open() {
  DataStore& rows = **message().as<DataStore*>();
  for (ExportedField& field : exported_fields(rows.definition(), Fields::ColumnsAndComputed)) {
    if (field.heading == field.name && field.column >= 0)
      field.heading = rows.definition().title_of(field.column);
    if (field.heading != field.name) fields_.push_back(std::move(field));
  }
  for (Key* key : keys_) {
    key->field.addItem("");
    for (const ExportedField& field : fields_) key->field.addItem(field.heading);
    key->direction.select(1);
  }

  std::size_t number = 0;
  for (const QString& piece : rows.sort_text().split(u',')) {
    const QString criterion = piece.trimmed(),
                  name = criterion.chopped(std::min<qsizetype>(2, criterion.size()));
    const auto field = std::ranges::find_if(
        fields_, [&](const ExportedField& field) { return Name(field.name) == Name(name); });
    if (field == fields_.end() || number == keys_.size()) {
      unseen_ << criterion;
      continue;
    }
    keys_[number]->field.select(int(field - fields_.begin()) + 2);
    keys_[number++]->direction.select(criterion.endsWith(" D", Qt::CaseInsensitive) ? 2 : 1);
  }
  offered_ = chosen();
}

QStringList SortDialog::chosen() const {
  QStringList criteria;
  for (const Key* key : keys_)
    if (key->field.selected() > 1)
      criteria << fields_[size_t(key->field.selected()) - 2].name +
                      (key->direction.selected() == 2 ? " D" : " A");
  return criteria;
}

void SortDialog::cb_ok_clicked() {
  if (const QStringList criteria = chosen(); criteria != offered_)
    (*message().as<DataStore*>())->set_sort((criteria + unseen_).join(", "));
  close_with("1");
}

}  // namespace

Text choose_file_to_open(const Text& title, const Text& filter, const Text& proposed) {
  Asking<QFileDialog> dialog(front_window());
  dialog.setFileMode(QFileDialog::ExistingFile);
  return run(dialog, title, proposed, filter);
}

Text choose_file_to_save(const Text& title, const Text& proposed, const Text& filter,
                         Overwriting overwriting) {
  SaveDialog dialog(front_window());
  dialog.setOption(QFileDialog::DontConfirmOverwrite, overwriting == Overwriting::AskedByCaller);
  return run(dialog, title, proposed, filter);
}

Text choose_report_file(const Text& title, const Text& report, const Text& filter) {
  static const QRegularExpression in_no_file_name(R"([\\/:*?"<>|])");
  return choose_file_to_save(title, report.text().replace(in_no_file_name, "-"), filter);
}

bool choose_sort(DataStore& rows) { return open_window<SortDialog>(&rows).text == "1"; }

Fault save_as(DataStore& rows, const Text& report) {
  const Text path =
      choose_report_file("Guardar como", report,
                         "Valores separados por comas,*.csv,Texto separado por tabuladores,*.txt,"
                         "Hoja de cálculo,*.xlsx,XML,*.xml");
  if (path == "") return {};
  const WaitPointer waiting;
  const QString file = path.text(), form = file.section(u'.', -1).toLower();
  if (form == "txt") return rows.save_text(file);
  if (form == "xlsx") return rows.save_spreadsheet(file);
  if (form == "xml") return rows.save_xml(file);
  return rows.save_csv(file, true);
}

#include "dialogs.moc"
