// Settings, the desktop's dialogs for files and printers, and the pictures of buttons.
#include "runtime/window/services.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QFileIconProvider>
#include <QFileInfo>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QPrintDialog>
#include <QPushButton>
#include <QRadioButton>
#include <QTest>
#include <QTimer>
#include <QTreeView>

#include "runtime/database/faults.h"
#include "runtime/drawing/pictures.h"
#include "runtime/files/files.h"
#include "runtime/files/settings.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/front.h"
#include "runtime/window/inputs.h"
#include "runtime/window/unattended.h"
#include "runtime/window/window.h"
#include "tests/support/drawn_texts.h"
#include "tests/support/file.h"

// Runs the services against files in temporary folders and against Qt's own dialogs. A dialog
// blocks its caller, so a test first queues a zero-delay timer whose function runs inside the
// dialog's event loop. That function fetches the dialog with asking_window, fills it in and
// accepts or rejects it, and only then does the call under test return a path to compare. Messages
// to the user are caught through set_fault_reporter, a hook shared by the whole process, so a test
// that sets it clears it at its end.
TEST(Profiles, give_the_whole_text_after_the_sign_without_blanks_around_it) {
  const TemporaryFolder folder;
  const Text file = folder.file("Perfiles.INI");
  // write_file gives a fault, so false means it was written. The text uses the one-byte codes \xf1
  // and \xed for ñ and í. The literal is split after \xed because a hexadecimal escape takes in
  // every hex digit that follows, and the next letter is an "a".
  ASSERT_FALSE(write_file(file,
                          "; comentario\r\n[Perfiles]\r\nListado=central;respaldo,2\r\n\r\n"
                          "[ Central ]\r\nNombre = Compa\xf1\xed"
                          "a = 1 \r\nUsuario=\r\n[otro]\r\nNombre=x"));
  // Only the first sign divides key from value, so "Nombre = Compañía = 1" keeps its second one. A
  // key with nothing after the sign gives "", while a missing key or section gives the default
  // "falta". Blanks are ignored both in the file's "[ Central ]" and in the " OTRO " asked for.
  const struct {
    const char *section, *key, *value;
  } cases[] = {{"perfiles", "LISTADO", "central;respaldo,2"},
               {"central", "nombre", "Compañía = 1"},
               {"central", "Usuario", ""},
               {"central", "Contrasena", "falta"},
               {"nadie", "Nombre", "falta"},
               {" OTRO ", "Nombre", "x"}};
  // The file is named "Perfiles.INI": capitals don't matter.
  const Text written = folder.file("perfiles.ini");
  for (const auto& [section, key, value] : cases)
    EXPECT_EQ(profile_value(written, section, key, "falta"), value) << section << ' ' << key;
  EXPECT_EQ(profile_value(folder.file("no.ini"), "a", "b", "falta"), "falta");
}

TEST(Profiles, may_be_written_with_any_editor) {
  const TemporaryFolder folder;
  // The same line as UTF-8, as UTF-8 with a byte order mark, and with ñ as one byte. The mark
  // stands before "[a]" and must not hide the section.
  for (const char* text : {"[a]\nNombre=Año", "\xef\xbb\xbf[a]\nNombre=Año", "[a]\nNombre=A\xf1o"}) {
    ASSERT_FALSE(write_file(folder.file("a.ini"), text));
    EXPECT_EQ(profile_value(folder.file("a.ini"), "a", "Nombre", ""), "Año") << text;
  }
}

TEST(Settings, keep_what_was_written_and_show_it_to_nobody_else) {
  const Text key = "HKEY_CURRENT_USER\\Software\\Perfiles\\PerfilDefault";
  // Holds only if the settings start without this value, and the test doesn't remove what it
  // writes next.
  EXPECT_FALSE(user_value(key, "usuario"));
  // Semicolon, quotes and percent sign may have a meaning in a settings file, so they must come
  // back unchanged.
  EXPECT_FALSE(set_user_value(key, "usuario", "josé; \"el\" 100%"));
  EXPECT_EQ(user_value(key, "USUARIO").value(), "josé; \"el\" 100%");

  EXPECT_FALSE(set_installation_value("ContrasenaInicialAdmin", "á9,;=#"));
  EXPECT_FALSE(set_installation_value("UsuarioBDPorDefecto", "SYSDBA"));
  EXPECT_EQ(installation_value("ContrasenaInicialAdmin").value(), "á9,;=#");
  // Looks at files and folders directly inside the data folder, after the values above were
  // written. None may be readable or writable by the group or by others.
  for (const QFileInfo& file :
       QDir(data_folder().text()).entryInfoList(QDir::Files | QDir::Dirs | QDir::NoDotDot))
    EXPECT_FALSE(file.permissions() &
                 (QFile::ReadGroup | QFile::ReadOther | QFile::WriteGroup | QFile::WriteOther))
        << file.filePath().toStdString();
}

TEST(Files, are_found_whatever_the_letter_case_and_the_separator) {
  Text path;
  {
    // The folder lives only in this block. Its path is copied out so that its removal can be
    // checked after the block.
    const TemporaryFolder folder;
    path = folder.path();
    EXPECT_FALSE(write_file(folder.file("Copia.K2B"), "datos"));
    EXPECT_TRUE(file_exists(path + "\\COPIA.k2b"));
    EXPECT_EQ(content_of(folder.file("copia.k2b")), "datos");
    EXPECT_EQ(file_name("C:\\libros\\Copia.K2B"), "Copia.K2B");
    // The folder "no/hay" doesn't exist. Writing reports a fault instead of creating it.
    EXPECT_TRUE(write_file(folder.file("no/hay/x.txt"), "x"));
  }
  EXPECT_FALSE(folder_exists(path));
}

TEST(Reports, are_saved_in_the_form_that_was_chosen) {
  const TemporaryFolder folder;
  const struct {
    const char *typed, *form, *saved;
  } cases[] = {{"Balance 05.2024", "Hoja", "Balance 05.2024.xlsx"},
               {"Saldos G&T S.A.", "Texto", "Saldos G&T S.A.txt"},
               {"balance.txt", "Hoja", "balance.xlsx"},
               {"balance.TXT", "Texto", "balance.TXT"},
               {"balance.xlsx", "Texto", "balance.xlsx"},  // ".xlsx" was typed, "Texto" only preselected
               {"balance \"3\"", "Impresora", "balance 3.prn"},
               {"balance", "Todos", "balance"}};
  for (const auto& [typed, form, saved] : cases) {
    // The names from the loop are copied by name because C++17 lets no lambda capture structured
    // bindings directly.
    QTimer::singleShot(0, [&, typed = typed, form = form] {
      auto* dialog = qobject_cast<QFileDialog*>(asking_window());
      ASSERT_TRUE(dialog);
      // Compares pointers, which is enough to recognise the first row. From the second row on, the
      // dialog must open in the folder where the last report was saved.
      if (typed != cases[0].typed) {
        EXPECT_EQ(dialog->directory(), QDir(folder.path().text()));
      }
      auto* name = dialog->findChild<QLineEdit*>();
      // The slash of "05/2024" would separate folders, so it is proposed as a hyphen.
      EXPECT_EQ(name->text().toStdString(), "Saldos al 05-2024");
      for (const QString& filter : dialog->nameFilters())
        if (filter.startsWith(form)) dialog->selectNameFilter(filter);
      // The name goes in after the form is chosen, so it replaces whatever that choice did to the
      // field.
      name->setText(folder.file(typed).text());
      // QFileDialog makes accept protected, but QDialog has it public. The call is virtual, so the
      // file dialog's own checks still run.
      static_cast<QDialog*>(dialog)->accept();
    });
    const Text path =
        choose_report_file("Guardar", "Saldos al 05/2024",
                           "Texto,*.txt,Hoja de cálculo,*.xlsx,Impresora,*.prn,Todos los archivos,*.*");
    EXPECT_EQ(file_name(path).text().toStdString(), saved);
  }
}

// If the proposed name were cut, two months could get the same one.
TEST(Reports, keep_the_whole_name_that_is_proposed) {
  const TemporaryFolder folder;
  for (const char* proposed : {"Balance, La Ceiba, S. A., Mayo de 2024", "Saldos al 31.05.2024",
                               "Diario, S.A", "Diario... de mayo, Nivel 3"}) {
    for (const auto& [form, extension] :
         {std::pair{"Texto", ".txt"}, {"Hoja", ".xlsx"}, {"Todos los archivos", ""}}) {
      QTimer::singleShot(0, [&, form = form] {
        auto* dialog = static_cast<QFileDialog*>(asking_window());
        dialog->setDirectory(folder.path().text());
        // Changing the form twice must leave the proposal whole. If the text after the last point
        // counted as an extension, "Saldos al 31.05.2024" would lose its year.
        for (const char* chosen : {"Hoja", form})
          dialog->selectNameFilter(dialog->nameFilters().filter(chosen).value(0));
        EXPECT_EQ(dialog->findChild<QLineEdit*>()->text(), proposed);
        static_cast<QDialog*>(dialog)->accept();
      });
      EXPECT_EQ(file_name(choose_report_file("Guardar", proposed,
                                             "Texto,*.txt,Hoja de cálculo,*.xlsx,Todos los archivos,*.*")),
                Text(proposed) + extension);
    }
  }
}

TEST(Reports, have_a_name_that_the_disk_takes) {
  const TemporaryFolder folder;
  Text told;
  set_fault_reporter([&](const Text&, const Text& text) { told = text; });
  QTimer::singleShot(0, [&] {
    auto* dialog = static_cast<QFileDialog*>(asking_window());
    // 150 times "ñ" is 300 bytes in UTF-8, above the usual limit of 255 for a file name, though
    // only 150 letters. 150 times "b" with ".txt" is 154 and fits. The first accept must leave the
    // dialog open, since the second name is typed into the same one.
    for (const char* name : {"ñ", "b"}) {
      dialog->findChild<QLineEdit*>()->setText(folder.file(QString(name).repeated(150)).text());
      static_cast<QDialog*>(dialog)->accept();
    }
  });
  EXPECT_EQ(file_name(choose_report_file("Guardar", "", "Texto,*.txt")), Text(QString(150, 'b') + ".txt"));
  EXPECT_EQ(told, "El nombre del archivo es demasiado largo.");
  // The reporter refers to a local variable, so it must not outlive the test.
  set_fault_reporter({});
}

TEST(Calculator, says_that_there_is_none) {
  const QByteArray path = qgetenv("PATH");
  // With this path no program can be found. The old value is put back below because the
  // environment belongs to the whole process.
  qputenv("PATH", "/nowhere");
  Text told;
  set_fault_reporter([&](const Text&, const Text& text) { told = text; });
  start_calculator();
  EXPECT_TRUE(told.text().startsWith("No hay ninguna calculadora instalada"));
  set_fault_reporter({});
  qputenv("PATH", path);
}

TEST(Fields, change_nothing_by_digits_without_num_lock) {
  int told = 0;
  set_fault_reporter([&](const Text&, const Text&) { ++told; });
  Window window(Window::Kind::Response, "Imprimir", 2000, 1000);
  NumberField copies(window, "", 1, 99, {0, 0, 800, 88});
  DropDownList pages(window, "", {"Todas", "Pares"}, {0, 200, 800, 88});
  copies.set_value(5);
  pages.select(1);
  // An arrow with the keypad modifier is what the keypad sends while Num Lock is off. The user
  // meant a digit, so neither field may move, and each reports it once.
  for (QWidget* field : {static_cast<QWidget*>(&copies), static_cast<QWidget*>(&pages)})
    QTest::keyClick(field, Qt::Key_Down, Qt::KeypadModifier);
  EXPECT_EQ(copies.value(), 5);
  EXPECT_EQ(pages.selected(), 1);
  EXPECT_EQ(told, 2);
  set_fault_reporter({});
}

// In the colour picker, a bar may set the number while its field has the keyboard.
TEST(Fields, without_a_number_return_the_one_that_was_set_last) {
  Window window(Window::Kind::Response, "Colores", 2000, 1000);
  NumberField red(window, "", 0, 255, {0, 0, 800, 88});
  // Two rounds show that the last number set comes back, not the first. An empty field must not
  // count as 0, which is a valid number here and would pass unnoticed.
  for (const int set : {120, 50}) {
    red.set_value(set);
    red.selectAll();
    QTest::keyClick(&red, Qt::Key_Delete);
    EXPECT_EQ(red.text(), "");
    EXPECT_EQ(red.value(), set);
  }
}

TEST(Archives, end_in_their_extension) {
  const TemporaryFolder folder;
  // The year after the last point is no extension, so ".K2B" is added. An extension typed in small
  // letters counts and stays as typed.
  for (const auto& [typed, saved] : {std::pair{"Respaldo 24.12.2024", "Respaldo 24.12.2024.K2B"},
                                     {"copia.k2b", "copia.k2b"},
                                     {"copia", "copia.K2B"}}) {
    QTimer::singleShot(0, [&, typed = typed] {
      auto* dialog = qobject_cast<QFileDialog*>(asking_window());
      ASSERT_TRUE(dialog);
      dialog->findChild<QLineEdit*>()->setText(folder.file(typed).text());
      static_cast<QDialog*>(dialog)->accept();
    });
    EXPECT_EQ(file_name(choose_file_to_save("Backup", "", "Backups(*.K2B),*.K2B")), saved);
  }
}

// The end of the name and the date tell one backup from the next.
TEST(Archives, are_listed_with_their_whole_name_and_the_day_before_the_month) {
  const TemporaryFolder folder;
  const QString name = "Comercializadora La Ceiba y Compañía Limitada, enero de 2024.K2B";
  QFile file(folder.file(name).text());
  ASSERT_TRUE(file.open(QFile::WriteOnly));
  // The file must be open for its time to be set. The 3rd of April shows a swapped order, which
  // would read 04/03/2024.
  file.setFileTime(QDateTime(QDate(2024, 4, 3), QTime(14, 5)), QFile::FileModificationTime);
  QTimer::singleShot(0, [&] {
    auto* dialog = qobject_cast<QFileDialog*>(asking_window());
    ASSERT_TRUE(dialog);
    dialog->setDirectory(folder.path().text());
    const auto* list = dialog->findChild<QTreeView*>();
    const auto in_column = [&](int column) { return list->model()->index(0, column, list->rootIndex()); };
    // Qt reads the folder in the background, so the first row may appear only after a while.
    EXPECT_TRUE(QTest::qWaitFor([&] { return in_column(0).isValid(); }));
    DrawnTexts page(dialog->size());
    QPainter painter(&page);
    // Columns 0 and 3 hold the name and the date of change. They are painted at their real width
    // because a long name is shortened only while it is drawn, which the model's data wouldn't
    // show.
    for (const int column : {0, 3}) {
      QStyleOptionViewItem place;
      place.rect = list->visualRect(in_column(column));
      list->itemDelegateForIndex(in_column(column))->paint(&painter, place, in_column(column));
    }
    ASSERT_EQ(page.all().size(), 2);
    EXPECT_EQ(page.all()[0].text, name);
    EXPECT_EQ(page.all()[1].text, "03/04/2024 14:05");
    // Rejecting the dialog makes the call below return an empty path.
    dialog->reject();
  });
  EXPECT_EQ(choose_file_to_open("Restaurar", "Backups(*.K2B),*.K2B", ""), "");
}

TEST(Printers, are_chosen_in_spanish) {
  const QPrintDialog dialog;
  for (const auto* button : dialog.findChildren<QRadioButton*>())
    EXPECT_FALSE(QStringList({"Pages", "Off", "Long side binding"}).contains(button->text()));
}

// If the user only chooses a printer, the dialog has no button "Imprimir".
TEST(Printers, are_chosen_without_printing) {
  QStringList buttons;
  unattended().at_printer_dialog = [&] {
    // The hook is given no dialog, so it looks for one among the open windows. It keeps the
    // buttons that aren't hidden, and its false makes choose_printer fail.
    for (const QWidget* dialog : QApplication::topLevelWidgets())
      if (qobject_cast<const QPrintDialog*>(dialog))
        for (const auto* button : dialog->findChildren<QPushButton*>())
          if (!button->isHidden()) buttons << button->text();
    return false;
  };
  Text printer;
  EXPECT_FALSE(choose_printer(printer));
  unattended() = {};
  EXPECT_EQ(buttons.join(' ').toStdString(), "P&ropiedades &Aceptar Cancelar");
}

TEST(Folders, are_listed_in_spanish) {
  const TemporaryFolder folder;
  EXPECT_EQ(QFileIconProvider().type(QFileInfo(folder.path().text())), "Carpeta");
}

TEST(Files, are_called_as_in_the_rest_of_the_program) {
  const QFileDialog dialog;
  // Any letter case and any place in the text count, so "Ficheros:" would be found too.
  for (const auto* text : dialog.findChildren<QLabel*>())
    EXPECT_FALSE(text->text().contains("fichero", Qt::CaseInsensitive)) << text->text().toStdString();
}

TEST(Pictures, are_found_by_their_names) {
  // A name may come without an extension, in other letter case, or with folders and either
  // separator.
  for (const char* name : {"Retrieve!", "RETRIEVE.jpg", "Graficas/JPG/Accept.jpg", "Graficas\\PNG\\Help.png"})
    EXPECT_FALSE(picture_named(name).pixmap(24).isNull()) << name;
  EXPECT_TRUE(picture_named("nadie.jpg").isNull());
}
