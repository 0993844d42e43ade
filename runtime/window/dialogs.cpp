// Asks for files and for a sort order.
#include "runtime/window/dialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QHeaderView>
#include <QLineEdit>
#include <QRegularExpression>
#include <QScreen>
#include <QShortcut>
#include <QStandardPaths>
#include <QStyledItemDelegate>
#include <QTreeView>
#include <array>

#include "runtime/database/faults.h"
#include "runtime/datawindow/titles.h"
#include "runtime/files/files.h"
#include "runtime/window/controls.h"
#include "runtime/window/front.h"
#include "runtime/window/unattended.h"

namespace {

// Turns "Copias (*.K2B),*.K2B;*k2b" into "Copias (. *.K2B *.k2b *k2b *K2B)". Each pattern is there in
// capitals and in small letters, because some systems distinguish them. The first pattern is ".", because Qt
// replaces the extension of the typed name by that of the first pattern when the user chooses a filter. In
// "La Ceiba, S. A., Mayo de 2024" it would replace the month. With "." it replaces nothing.
QStringList name_filters(const Text& filter) {
  const QStringList pieces = filter.text().split(u',');
  QStringList filters;
  for (int i = 0; i + 1 < pieces.size(); i += 2) {
    QStringList patterns{"."};
    for (const QString& pattern : pieces[i + 1].split(u';'))
      patterns << pattern << pattern.toLower() << pattern.toUpper();
    patterns.removeDuplicates();
    filters << pieces[i].section(u'(', 0, 0).trimmed() + " (" + patterns.join(u' ') + ')';
  }
  return filters;
}

// Returns "" for "Todos los archivos (*.*)".
QString extension_of(const QString& name_filter) {
  const QString extension = name_filter.section(" *.", 1).section(u' ', 0, 0).remove(u')');
  return extension == "*" ? QString() : extension;
}

constexpr int longest_name = 255;  // in bytes; Qt would refuse a longer name without a message

class SaveDialog : public Asking<QFileDialog> {
 public:
  explicit SaveDialog(QWidget* parent) : Asking(parent) { setAcceptMode(AcceptSave); }

 protected:
  void accept() override {
    auto* const name = findChild<QLineEdit*>("fileNameEdit");
    // Qt would take only the text in quotes: `Balance "La Ceiba"` would be saved as "La Ceiba".
    if (name) name->setText(name->text().remove('"'));
    // selectedNameFilter() returns only the filter's description. The extension is in its patterns.
    const QStringList chosen = nameFilters().filter(selectedNameFilter());
    const QString extension = extension_of(chosen.value(0));
    if (name && !extension.isEmpty() && !QFileInfo(selectedFiles().value(0)).isDir())
      name->setText(with_extension(name->text(), extension));
    if (QFile::encodeName(QFileInfo(selectedFiles().value(0)).fileName()).size() > longest_name)
      return report_fault("Restricción del sistema", "El nombre del archivo es demasiado largo.");
    QFileDialog::accept();
  }

 private:
  // Adds the chosen filter's extension, in place of another filter's. But if the user hasn't chosen a filter,
  // the typed extension stays: with "balance.xlsx" he wants a spreadsheet.
  QString with_extension(QString name, const QString& extension) const {
    if (name.endsWith('.' + extension, Qt::CaseInsensitive)) return name;
    const bool nobody_chose = extension == extension_of(nameFilters().first());
    for (const QString& filter : nameFilters())
      if (const QString other = '.' + extension_of(filter);
          other.size() > 1 && name.endsWith(other, Qt::CaseInsensitive)) {
        if (nobody_chose) return name;
        name.chop(other.size());
      }
    return name + (name.endsWith(u'.') ? "" : ".") + extension;
  }
};

// Shows when a file was written, with the date as everywhere in the program. On an English desktop the month
// would come first, and the user might restore the backup of another day.
class FileTime : public QStyledItemDelegate {
 public:
  using QStyledItemDelegate::QStyledItemDelegate;
  static constexpr int column = 3;

 protected:
  void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
    QStyledItemDelegate::initStyleOption(option, index);
    if (const auto* files = qobject_cast<const QFileSystemModel*>(index.model()))
      option->text = files->lastModified(index).toString("dd/MM/yyyy HH:mm");
  }
};

QString last_folder;  // contains the file that the user chose last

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
  // Shows names and times in full: they distinguish one backup from the next.
  if (auto* const list = dialog.findChild<QTreeView*>()) {
    list->setItemDelegateForColumn(FileTime::column, new FileTime(list));
    list->hideColumn(FileTime::column - 1);  // the column with the kind of file
    list->header()->setStretchLastSection(false);
    list->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    list->header()->setSectionResizeMode(0, QHeaderView::Stretch);
  }
  dialog.resize(QSize(900, 500).boundedTo(dialog.screen()->availableSize()));
  if (dialog.exec() != QDialog::Accepted) return "";
  const QString file = dialog.selectedFiles().value(0);
  last_folder = QFileInfo(file).path();
  return file;
}

// ---- order

bool looks_at(const SortKey& key, const QString& name, const Definition& definition) {
  const std::optional<Reference> column = definition.resolve(Name(name));
  return column && std::ranges::any_of(key.expression.references(), [&](const Reference& reference) {
           return reference.kind == column->kind && reference.index == column->index;
         });
}

// Whether a report's own sort criterion must stay when the user chooses another order. Criteria with the
// field of a group keep the groups together. Criteria without any field put opening balances before the other
// lines.
bool is_firm(const SortKey& key, const Definition& definition) {
  return key.expression.references().empty() ||
         std::ranges::any_of(definition.groups,
                             [&](const QString& group) { return looks_at(key, group, definition); });
}

// Sorts by up to four fields, each ascending or descending.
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

  // Returns the number of a criterion's field in `fields_`, from 1, or 0 if the dialog doesn't offer this
  // field.
  int field_of(const SortKey& key) const;
  // The criteria in `keys` that the dialog can show.
  std::vector<SortKey> offered(const std::vector<SortKey>& keys) const;
  std::vector<SortKey> chosen() const;
  std::vector<SortKey> merged_with_report_order(const std::vector<SortKey>& chosen,
                                                const Definition& report) const;

  std::vector<TitledField> fields_;
  Key first_{*this, "Ordenar por", 60}, second_{*this, "y luego por", 180}, third_{*this, "y luego por", 300},
      fourth_{*this, "y luego por", 420};
  const std::array<Key*, 4> keys_{&first_, &second_, &third_, &fourth_};
  CommandButton cb_ok{*this, "cb_ok", "&Ordenar", {1088, 580, 402, 112}};
  CommandButton cb_cancel{*this, "cb_cancel", "&Cancelar", {1518, 580, 402, 112}};
};

void SortDialog::on_open() {
  DataStore& rows = **message().as<DataStore*>();
  for (TitledField& field : titled_fields(rows))
    if (field.object->band <= Band::Detail) fields_.push_back(std::move(field));
  for (Key* key : keys_) {
    key->field.addItem("");
    for (const TitledField& field : fields_) key->field.addItem(field.title);
    key->direction.select(1);
  }

  std::size_t number = 0;
  for (const SortKey& sorted : offered(parse_sort(rows.sort_text()))) {
    keys_[number]->field.select(field_of(sorted) + 1);
    keys_[number++]->direction.select(sorted.descending ? 2 : 1);
  }
}

int SortDialog::field_of(const SortKey& key) const {
  const auto field = std::ranges::find(fields_, Name(key.expression.source().trimmed()),
                                       [](const TitledField& field) { return Name(field.order); });
  return field == fields_.end() ? 0 : int(field - fields_.begin()) + 1;
}

std::vector<SortKey> SortDialog::offered(const std::vector<SortKey>& keys) const {
  std::vector<SortKey> offered;
  for (const SortKey& key : keys)
    if (field_of(key) > 0 && offered.size() < keys_.size()) offered.push_back(key);
  return offered;
}

std::vector<SortKey> SortDialog::chosen() const {
  std::vector<SortKey> chosen;
  for (const Key* key : keys_)
    if (const int entry = key->field.selected(); entry > 1)
      chosen.push_back(
          {Expression::parse(fields_[std::size_t(entry) - 2].order), key->direction.selected() == 2});
  return chosen;
}

// Combines the user's criteria with the report's own, in this order:
// 1. The report's criteria up to the last one that must stay (is_firm()). If the user sorts by a field in the
//    header of a group, such as the account's name, his criterion comes before that of the group: the
//    accounts change their order, but the lines of each account stay together.
// 2. The user's other criteria.
// 3. The report's criteria that the dialog doesn't offer. They sort lines that are still equal.
std::vector<SortKey> SortDialog::merged_with_report_order(const std::vector<SortKey>& chosen,
                                                          const Definition& report) const {
  std::vector<SortKey> keys;
  const auto name = [](const SortKey& key) { return Name(key.expression.source().trimmed()); };
  const auto add = [&](const SortKey& key) {
    if (std::ranges::find(keys, name(key), name) == keys.end()) keys.push_back(key);
  };
  const auto add_those_of = [&](Band::Kind title) {
    for (const SortKey& key : chosen)
      if (fields_[std::size_t(field_of(key)) - 1].object->band == title) add(key);
  };
  const auto first = report.sort.begin();
  const auto last = std::find_if(report.sort.rbegin(), report.sort.rend(), [&](const SortKey& key) {
                      return is_firm(key, report);
                    }).base();
  const auto outer =
      std::find_if(first, last, [&](const SortKey& key) { return looks_at(key, report.groups[0], report); });
  const auto inner = outer == last ? first : outer + 1;
  for (auto key = first; key != last; ++key) {
    if (key == first) add_those_of(Band::Group1Header);
    if (key == inner) add_those_of(Band::Group2Header);
    const auto turned = std::ranges::find(chosen, name(*key), name);
    add(turned == chosen.end() ? *key : *turned);
  }
  for (const SortKey& key : chosen) add(key);
  for (const SortKey& key : report.sort)
    if (field_of(key) == 0) add(key);
  return keys;
}

void SortDialog::cb_ok_clicked() {
  DataStore& rows = **message().as<DataStore*>();
  const std::vector<SortKey> chosen = this->chosen(), &own = rows.definition().sort;
  const bool is_its_own = chosen.empty() || sort_criteria(chosen) == sort_criteria(offered(own));
  rows.set_sort(sort_criteria(is_its_own ? own : merged_with_report_order(chosen, rows.definition())));
  close_with("1");
}

}  // namespace

void only_choose(QFileDialog& dialog) {
  static const QRegularExpression changes("qt_(rename|delete)_action");
  for (QAction* change : dialog.findChildren<QAction*>(changes)) change->setVisible(false);
  for (auto* list : dialog.findChildren<QAbstractItemView*>()) {
    list->setDragDropMode(QAbstractItemView::NoDragDrop);
    list->setEditTriggers(QAbstractItemView::NoEditTriggers);
    qDeleteAll(list->findChildren<QShortcut*>());  // removes the Delete key's shortcut, which deletes files
  }
}

Text choose_file_to_open(const Text& title, const Text& filter, const Text& proposed) {
  Asking<QFileDialog> dialog(front_window());
  dialog.setFileMode(QFileDialog::ExistingFile);
  return run(dialog, title, proposed, filter);
}

Text choose_file_to_save(const Text& title, const Text& proposed, const Text& filter,
                         Overwriting overwriting) {
  SaveDialog dialog(front_window());
  dialog.setOption(QFileDialog::DontConfirmOverwrite, overwriting == Overwriting::AskedByCaller);
  const Text path = run(dialog, title, proposed, filter);
  return overwriting == Overwriting::AskedByCaller ? real_path(path) : path;
}

Text choose_report_file(const Text& title, const Text& report, const Text& filter) {
  return choose_file_to_save(title, report_file_name(report), filter);
}

Text report_file_name(const Text& report) {
  static const QRegularExpression in_no_file_name(R"([\\/:*?"<>|])");
  return report.text().replace(in_no_file_name, "-");
}

bool choose_sort(DataStore& rows) { return open_window<SortDialog>(&rows).text == "1"; }

Fault save_as(DataStore& rows, const Text& report) {
  const Text path =
      choose_report_file("Guardar como", report,
                         "Valores separados por comas,*.csv,Texto separado por tabuladores,*.txt,"
                         "Hoja de cálculo,*.xlsx,XML,*.xml");
  if (path == "") return {};
  const QString file = path.text(), form = file.section(u'.', -1).toLower();
  if (form == "txt") return rows.save_text(file);
  if (form == "xlsx") return rows.save_spreadsheet(file);
  if (form == "xml") return rows.save_xml(file);
  return rows.save_csv(file, true);
}

#include "dialogs.moc"
