// The keys that the buttons' tooltips name.
#include <QTextBrowser>
#include <map>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/window/buttons.h"
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// Function keys are counted from F1, so their codes must be consecutive: "F4" gives F1 - 1 + 4.
// Any other key has to be in the table, since text without a number after its first letter counts
// as 0.
int codigo_de(const QString& tecla) {
  static const std::map<QString, int> codigos{{"Enter", Key::Enter}, {"Esc", Key::Esc}, {"/", Key::Divide}};
  const auto codigo = codigos.find(tecla);
  return codigo == codigos.end() ? Key::F1 - 1 + tecla.mid(1).toInt() : codigo->second;
}

// Returns the buttons with a tooltip like "Agregar (F4)", by their key.
std::map<QString, QString> botones_con_tecla(const Ventana& ventana) {
  std::map<QString, QString> botones;
  // The last " (" divides the tooltip, so a name may have parentheses of its own: "Agregar (F4)"
  // gives the key "F4" and the name "Agregar". If two visible buttons name one key, the later one
  // stays.
  for (const auto* boton : ventana->findChildren<PictureButton*>())
    if (const QString tip = boton->toolTip(); boton->isVisible() && tip.endsWith(u')'))
      botones[tip.section(" (", -1).chopped(1)] = tip.section(" (", 0, -2);
  return botones;
}

// All that a user sees of the open windows.
QStringList lo_que_se_ve() {
  QStringList todo;
  for (Window* ventana : Windows::all()) {
    todo << ventana->title().text();
    for (const auto* pagina : ventana->findChildren<QTextBrowser*>()) todo << pagina->source().path();
    for (const auto* dw : ventana->findChildren<DataWindow*>())
      todo << QString("%1 rows, %2 changed").arg(dw->row_count()).arg(dw->modified_count());
  }
  return todo;
}

class Teclas : public testing::Test {
 protected:
  Teclas() {
    write_entry(oficina.otra_estacion(), "FAC", "7", {2024, 5, 1}, {{"101001", 50}, {"401001", -50}});
    EXPECT_FALSE(oficina.otra_estacion().commit());
    oficina.entrar();
    unattended().at_window = [this](Window& dialogo) {  // closes dialogs without an answer
      const auto* caja = dialogo.message().as<str_parametros_mb>();
      // A message of another type gives a null pointer; the empty text then keeps two entries for
      // each dialog.
      preguntas_ << dialogo.title().text() << (caja ? caja->mensaje.text() : "");
      return false;
    };
    unattended().at_printer_dialog = [this] { return preguntas_ << "printer", false; };
  }

  // Opens a window, marks its first row as changed and does something there. Returns what was asked, and what
  // the user sees then.
  QString al(const QByteArray& clase, const std::function<void(Ventana&)>& hacer) {
    // A copy of the list, to tell at the end which windows were opened here.
    const std::vector<Window*> abiertas = Windows::all();
    Ventana ventana = oficina.abrir(clase);
    if (!ventana.abierta()) return "";  // this window can't open without a message
    // Rows count from 1, so an empty DataWindow has no first row to mark.
    for (auto* dw : ventana->findChildren<DataWindow*>())
      if (dw->row_count() > 0) dw->set_status(1, RowStatus::StoredModified);
    if (!ventana->isActiveWindow()) ventana->activateWindow();
    esperar();
    // Drops what was asked while the window opened, so that only the effect of hacer is compared.
    preguntas_.clear();
    // As no change gets stored, the run with the key leaves the same data for the run with the
    // button.
    conexionbd.of_bd().disturb([] { return Fault("El disco está lleno."); });  // nothing can be saved
    hacer(ventana);
    esperar();
    conexionbd.of_bd().disturb({});
    // This must be read before the windows are closed below, as it describes those still open.
    const QStringList todo = preguntas_ + lo_que_se_ve();
    // Both loops go over copies, because closing or deleting a window changes the list it is in.
    for (Sheet* hoja : std::vector(dynamic_cast<Frame&>(*gw_ventanaprincipal).sheets())) hoja->close_window();
    for (Window* ventana : std::vector(Windows::all()))
      if (std::ranges::find(abiertas, ventana) == abiertas.end()) delete ventana;
    return todo.join("\n");
  }

  Oficina oficina;

 private:
  QStringList preguntas_;
};

}  // namespace

TEST_F(Teclas, la_que_nombra_un_boton_hace_lo_que_el) {
  int teclas = 0;
  for (const Name& nombre : Windows::known().keys()) {
    if (nombre == "w_ruzavoz_frame") continue;
    const QByteArray clase = nombre.folded().toUtf8();
    std::map<QString, QString> botones;
    // This first run only collects the buttons. A window that didn't open leaves the map empty, so
    // no key of it is tried.
    al(clase, [&](Ventana& ventana) { botones = botones_con_tecla(ventana); });
    for (const auto& [tecla, boton] : botones) {
      const auto con_tecla = [&](Ventana& ventana) { ventana.tecla(codigo_de(tecla)); };
      const auto con_boton = [&](Ventana& ventana) { ventana.pulsar(boton); };
      // Each call opens the window anew, so the button doesn't start from what the key left
      // behind.
      EXPECT_EQ(al(clase, con_tecla), al(clase, con_boton))
          << clase.toStdString() << " " << tecla.toStdString();
      ++teclas;
    }
  }
  EXPECT_GT(teclas, 50);
}
