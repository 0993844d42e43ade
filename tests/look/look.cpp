// Implements ./look: writes a picture of one window in the example office, and prints its path.
#include <QApplication>
#include <QCommandLineParser>
#include <QDir>
#include <QPainter>
#include <QTemporaryDir>

#include "runtime/datawindow/pages.h"
#include "runtime/files/settings.h"
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"
#include "windows.h"

namespace {

// Ends the process at once, without unwinding, so it can also be called from deep inside a
// dialog's handler. The caller sees exit code 1.
[[noreturn]] void stop(const QString& why) {
  std::fprintf(stderr, "%s\n", qUtf8Printable(why));
  std::_Exit(1);
}

// Types "field=value" into the fields, one after the other.
void fill_in(Ventana& window, const QStringList& answers) {
  // Splits at the first "=" only, so a value may contain others: "nombre=a=b" types "a=b". Tab
  // leaves the field, which makes the window take the text.
  for (const QString& answer : answers)
    window.escribir(answer.section(u'=', 0, 0), answer.section(u'=', 1)).tecla(Key::Tab);
}

// Answers the report's parameter dialog, if there is one.
void answer_its_questions(const QStringList& answers) {
  // Puts itself before the handler that is already installed, and keeps a copy of that one for the
  // other windows. The flag lives in the handler itself, hence `mutable`: only the first parameter
  // dialog gets the answers.
  unattended().at_window = [answers, others = unattended().at_window,
                            is_done = false](Window& window) mutable {
    if (is_done || window.class_name() != "wp_basica") return others(window);
    is_done = true;
    Ventana questions(&window);
    fill_in(questions, answers);
    questions.pulsar("Ejecutar el reporte");
    return true;
  };
}

using Use = std::function<void(Ventana&)>;

// A window that only another window (`opener`) opens, and what the user does there.
struct Door {
  Name window;
  const char* opener;
  // Makes the opener show the window. It runs when the handler for that window is already in
  // place.
  std::function<void(Oficina&, Ventana& opener)> open;
  QStringList choices = {};  // what the user chooses in the lists that the opener shows first
};
// An opener may itself stand in this list: ws_campos_vorove_vivov needs w_vorovevivov, which needs
// wr_libro_diario. open() follows this chain by calling itself.
const std::vector<Door>& doors() {
  static const std::vector<Door> all = {
      {"w_a_ruzavoz_toolbars", "w_ruzavoz_frame",
       [](Oficina& office, Ventana&) { office.menu("Archivo > Barras de botones..."); }},
      {"w_dw_print_options", "wr_libro_diario",
       [](Oficina&, Ventana& report) { trigger(*report.operator->(), "ue_imprimir"); }},
      {"w_vorovevivov", "wr_libro_diario",
       [](Oficina&, Ventana& report) { trigger(*report.operator->(), "ue_filtrar"); }},
      {"ws_campos_vorove_vivov", "w_vorovevivov",
       [](Oficina&, Ventana& filter) { filter.escribir("campo", "cuenta").tecla(Key::Tab).clic("b_1"); }},
      {"w_iva_de_documento",
       "w_documentos_contables",
       [](Oficina&, Ventana& document) { document.tecla(Key::F4).clic("valor").tecla(Key::F2); },
       {"Mayo de 2024", "COM"}},
      {"w_mas_o_menos",
       "w_documentos_contables",
       [](Oficina&, Ventana& document) {
         document.tecla(Key::F4).escribir("valor", "500").tecla(Key::Enter);
       },
       {"Mayo de 2024", "COM"}},
  };
  return all;
}

// Opens a window as a user would, and passes it to `use`. A dialog is closed afterwards.
void open(Oficina& office, const QString& name, const QStringList& answers, const Message& message,
          const Use& use) {
  const auto door = std::ranges::find(doors(), Name(name), &Door::window);
  if (door != doors().end()) {
    // The opener shows its lists while it opens, so the choices are given beforehand.
    for (const QString& choice : door->choices) office.elegir(choice);
    // The opener gets no answers and no message. Those of the command line belong to the window
    // behind it, and reach it through `use`.
    return open(office, door->opener, {}, {}, [&](Ventana& opener) {
      // The handler is set before the window is opened, because a dialog doesn't return until it
      // is closed. It closes the window itself, so that the opener can go on.
      office.en_el_dialogo([&](Ventana& window) {
        use(window);
        window.cerrar();
      });
      door->open(office, opener);
    });
  }
  const bool is_frame = name == "w_ruzavoz_frame", is_report = name.startsWith("wr");
  // A result other than zero means that the setting could not be written.
  if (is_frame && set_installation_value("UsuarioBDPorDefecto", "SYSDBA")) stop("No settings");
  // With a message the parameter dialog isn't answered here. Without one, the answers must be
  // ready before the report opens.
  if (is_report && message.text == "") answer_its_questions(answers);
  Ventana window = is_frame ? office.entrar() : office.abrir(qUtf8Printable(name), message);
  if (!window.abierta()) stop(name + " closed itself");
  use(window);
}

// Draws a page with its margins, as it is printed.
QImage printed(const DataWindow& report, int page, double scale) {
  Pages pages(report, report.print_properties());
  // Pages count from 1. A page that isn't a number is read as 0 and refused here too.
  if (page < 1 || page > pages.count()) stop(QString("The report's last page is %1").arg(pages.count()));
  // At scale 1 an inch has 96 dots, at scale 2 it has 192.
  const Scale dots = Scale::of(96 * scale);
  QImage paper(dots.across(pages.size().width()), dots.down(pages.size().height()), QImage::Format_RGB32);
  paper.fill(Qt::white);
  QPainter painter(&paper);
  pages.draw(painter, dots, page);
  return paper;
}

}  // namespace

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);  // the driver reports failures through GoogleTest
  // Qt reads this variable when the application is created, but the parser below runs only after
  // that. So the option is looked up by hand first. The loop stops before the last argument, as
  // the factor follows the option.
  for (int i = 1; i + 1 < argc; ++i)
    if (qstrcmp(argv[i], "--scale") == 0) qputenv("QT_SCALE_FACTOR", argv[i + 1]);
  qputenv("QT_QPA_PLATFORM", "offscreen");
  // The program's data goes to a temporary directory, not to that of the user who runs this. It is
  // set before the application exists, and the directory is removed when main() returns.
  const QTemporaryDir user;
  qputenv("XDG_DATA_HOME", user.path().toLocal8Bit());
  QApplication application(argc, argv);

  QCommandLineParser command;
  command.setApplicationDescription("Writes a picture of a window in the example office.");
  command.addHelpOption();
  command.addPositionalArgument("window", "Its class, for example wr_libro_diario.");
  command.addPositionalArgument("field=value", "What is typed: a report's parameters, else its fields.",
                                "...");
  const QCommandLineOption scale("scale", "Of the screen: 2 shows twice as many dots.", "factor", "1");
  const QCommandLineOption size("size", "The window's, in pixels.", "WxH");
  const QCommandLineOption page("page", "A report's page as it is printed.", "number");
  const QCommandLineOption message("message", "What the window is opened with.", "text");
  const QCommandLineOption choose("choose", "A row of a list that it begins with; once for each list.",
                                  "text");
  const QCommandLineOption fresh("new", "An empty record, open for typing.");
  command.addOptions({scale, size, page, message, choose, fresh});
  command.process(application);
  QStringList answers = command.positionalArguments();
  // Prints the help and ends the program with code 1.
  if (answers.isEmpty()) command.showHelp(1);
  const QString name = answers.takeFirst();

  set_up_test_engine();
  prepare_windows();
  if (!Windows::known().contains(name)) stop("There is no window " + name);

  Oficina office;
  write_year_of_business(office.otra_estacion());
  for (const QString& choice : command.values(choose)) office.elegir(choice);
  const QString file = QDir::current().absoluteFilePath("build/look/" + name + ".png");
  QDir().mkpath("build/look");
  // An older picture would hide a failure: the check at the end takes the file as proof that the
  // window opened.
  QFile::remove(file);
  open(office, name, answers, Message(command.value(message)), [&](Ventana& window) {
    const bool is_report = name.startsWith("wr");
    // "800x600" gives two parts. Without the option there is one empty part, so a report gets its
    // default size and other windows keep their own.
    if (const QStringList sides = command.value(size).split(u'x'); sides.size() == 2)
      window->resize(sides[0].toInt(), sides[1].toInt());
    else if (is_report)
      window->resize(1130, 980);
    esperar();
    // The new record comes first, because the answers are typed into it. A report got its answers
    // in its dialog.
    if (command.isSet(fresh)) window.tecla(Key::F4);
    if (!is_report) fill_in(window, answers);
    if (!command.isSet(page)) return void(window.foto(file));
    const auto* report = window->findChild<DataWindow*>("dw_1");
    if (!report || !printed(*report, command.value(page).toInt(), command.value(scale).toDouble()).save(file))
      stop("There is no such page of " + name);
  });
  // A window behind another one is drawn in a handler. If its opener never shows it, the handler
  // doesn't run and no file is written.
  if (!QFile::exists(file)) stop(name + " didn't open");
  std::printf("%s\n", qUtf8Printable(file));
  return 0;
}
