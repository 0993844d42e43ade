// Signs in on a copy of the ready database and answers whatever the program asks.
#include "tests/driver/oficina.h"

#include <QMenu>
#include <QMenuBar>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/empresa_actual.h"
#include "common/empresas.h"
#include "common/messagebox.h"
#include "runtime/database/sources.h"
#include "runtime/files/settings.h"
#include "runtime/window/unattended.h"

namespace {

void conectar(n_administrador_de_conexiones& conexion, const QString& contrasena) {
  if (conexion.of_conectar("ConnectString='UXX=Csbwfnjh7;USER=SYSDBA;PASSWORD=" + contrasena + "'") != 1)
    throw std::runtime_error(conexion.of_error().text().toStdString());
}

// Works on a copy, so the item keeps its text. `&Abrir\tCtrl+A` would give `Abrir`.
QString texto_de(const QAction& accion) { return accion.text().remove('&').section('\t', 0, 0).trimmed(); }

bool se_puede_elegir(const QAction& accion) {
  return accion.isVisible() && accion.isEnabled() && !accion.isSeparator();
}

// Returns an item of the frame's current menu, or null if it can't be chosen.
QAction* accion_del_menu(const QString& opcion) {
  // Follows a path such as `Archivo > Abrir` level by level. A hidden or disabled item blocks what
  // stands below it. An item without a submenu leaves an empty list, so a path that goes on from
  // there ends in null. The frame and its menu bar must exist.
  QList<QAction*> acciones = gw_ventanaprincipal->findChild<QMenuBar*>()->actions();
  QAction* elegida = nullptr;
  for (const QString& texto : opcion.split(" > ")) {
    const auto accion = std::ranges::find_if(
        acciones, [&](const QAction* una) { return se_puede_elegir(*una) && texto_de(*una) == texto; });
    if (accion == acciones.end()) return nullptr;
    elegida = *accion;
    acciones = elegida->menu() ? elegida->menu()->actions() : QList<QAction*>();
  }
  return elegida;
}

}  // namespace

// Members are built in the order of their declaration, so copia_ must be declared before
// base_de_datos_, which takes its path.
Oficina::Oficina() : copia_(std::in_place), base_de_datos_(copia_->path()) { comenzar(); }

Oficina::Oficina(const QString& base_de_datos, const QString& contrasena)
    : base_de_datos_(base_de_datos), contrasena_(contrasena) {
  comenzar();
}

void Oficina::comenzar() {
  // Comes before the connections, whose connect strings carry this same name.
  set_own_database("Csbwfnjh7", base_de_datos_);
  conectar(conexionbd, contrasena_);
  conectar(conexionalternabd, contrasena_);
  gs_usuario = "admin";
  gs_dbvendor = "QUARTZEN";
  // Globals outlive an Oficina, so these could still hold what an earlier test left.
  gs_mes_pedido.clear();
  gd_mes_ingresado.clear();
  elegir_empresa("0000000001");
  // Stores the company that elegir_empresa() may just have inserted.
  if (const Fault fallo = conexionbd.of_bd().commit())
    throw std::runtime_error(fallo.text().text().toStdString());
  contestar();
}

// The folder is in memory, so that commits don't wait for a disk.
Oficina::Oficina(MaquinaVacia)
    : maquina_(std::in_place, "/dev/shm/oficina-XXXXXX"), datos_de_antes_(qgetenv("XDG_DATA_HOME")) {
  // Must be set before data_folder() is asked for the path below. The destructor puts the old
  // value back. Nothing is connected here and no company is chosen, unlike in comenzar().
  qputenv("XDG_DATA_HOME", maquina_->path().toLocal8Bit());
  base_de_datos_ = data_folder().text() + "/contabilidad.fdb";
  contestar();
}

// The handlers keep a pointer to this object, so the destructor must remove them before it is
// gone.
void Oficina::contestar() {
  unattended().at_window = [this](Window& dialogo) { return atender(dialogo); };
  unattended().at_file_dialog = [this](const Text& titulo, const Text&) -> Text {
    // Accepts any text, so it takes the first one prepared, even if that was meant for another
    // dialog. Choices must be prepared in the order in which they are needed.
    if (const auto archivo = tomar([](const QString&) { return true; })) return *archivo;
    ADD_FAILURE() << "Nobody expected the file dialog " << titulo.text().toStdString();
    return "";
  };
  unattended().at_menu = [this](QMenu& menu) {
    // Serves twice: tomar() uses it to pick a choice that the menu offers, with null as a no, and
    // then it finds the item to trigger.
    const auto comando = [&](const QString& texto) -> QAction* {
      for (QAction* uno : menu.actions())
        if (uno->text().remove('&') == texto) return uno;
      return nullptr;
    };
    if (const auto texto = tomar(comando))
      comando(*texto)->trigger();
    else
      ADD_FAILURE() << "Nobody expected a pop-up menu";
  };
  unattended().at_printer_dialog = [this] {
    // Having no choice counts as cancelling, like an empty one, and isn't a failure here.
    return tomar([](const QString&) { return true; }).value_or("") != "";
  };
  unattended().at_other_program = [this](const Text& programa) {
    mensajes_.push_back({"", programa.text()});
  };
}

Oficina::~Oficina() {
  esperar();
  // A window that has already been destroyed has left a null pointer here, and deleting null does
  // nothing.
  for (const QPointer<Window>& ventana : ventanas_) delete ventana;
  gw_ventanaprincipal = nullptr;
  unattended() = {};
  conexionbd.of_desconectar();
  conexionalternabd.of_desconectar();
  if (maquina_) {
    cerrar_empresa();
    qputenv("XDG_DATA_HOME", datos_de_antes_);
    // Kept until the test program ends, because the engine has its locks in the first of these folders.
    static std::vector<QTemporaryDir> maquinas;
    maquinas.push_back(*std::move(maquina_));
  }

  // What a test neither read with mensaje() nor used up as a choice makes it fail, so both lists
  // must be empty by now.
  for (const Mensaje& mensaje : mensajes_)
    ADD_FAILURE() << "Nobody expected the message \"" << mensaje.titulo.toStdString()
                  << "\": " << mensaje.texto.toStdString();
  for (const Eleccion& eleccion : elecciones_)
    ADD_FAILURE() << "No dialog asked for the choice " << eleccion.texto.toStdString();
}

void Oficina::elegir_empresa(const Text& id) {
  if (id == "") return cerrar_empresa();
  if (!f_existe_id_empresa(id))
    insert(
        conexionbd.of_bd(), "empresas",
        {{"id_empresa", id}, {"nombre", id}, {"mascara_de_cuenta", gs_mascara_empresa}, {"iso_pais", "GT"}});
  if (const Fault fallo = abrir_empresa(id)) throw std::runtime_error(fallo.text().text().toStdString());
}

Ventana Oficina::mostrar(const Name& clase, const Message& mensaje) {
  if (clase == "w_ruzavoz_frame") cerrar_empresa();  // the program starts without a company
  // A QPointer turns null if the window is destroyed while esperar() runs, so the Ventana returned
  // never gets a dangling pointer.
  const QPointer<Window> ventana = Windows::prepare(clase, mensaje);
  if (ventana) {
    ventanas_.push_back(ventana);
    ventana->show();
    ventana->activateWindow();
  }
  esperar();  // the window may close itself
  return Ventana(ventana);
}

// ---- the program's menu

Ventana Oficina::entrar(const QString& empresa, const QString& usuario, const QString& contrasena) {
  // The answers are prepared before the frame opens, because its dialogs ask for them while
  // abrir() is still running. The function runs later, so it copies the texts.
  en_el_dialogo([=](Ventana& dialogo) {
    dialogo.escribir("usuario", usuario).tecla(Key::Enter).teclear(contrasena).tecla(Key::Enter);
  });
  if (empresa != "") elegir(empresa);
  return abrir("w_ruzavoz_frame");
}

Ventana Oficina::menu(const QString& opcion) {
  if (QAction* accion = accion_del_menu(opcion))
    accion->trigger();
  else
    ADD_FAILURE() << "The menu doesn't offer " << opcion.toStdString();
  esperar();
  // Returns the last window in the list, whether or not the item opened a new one. The list
  // mustn't be empty.
  return Ventana(Windows::all().back());
}

// Calls itself for each submenu and returns full paths of the items at the ends, in a form that
// menu() accepts. An item that can't be chosen adds nothing.
QStringList Oficina::opciones(const QString& menu) const {
  const QAction* accion = accion_del_menu(menu);
  if (!accion || !accion->menu()) return accion ? QStringList(menu) : QStringList();
  QStringList opciones;
  for (const QAction* una : accion->menu()->actions())
    if (se_puede_elegir(*una)) opciones += this->opciones(menu + " > " + texto_de(*una));
  return opciones;
}

// ---- what the user answers

Oficina& Oficina::elegir(const QString& eleccion) {
  elecciones_.push_back({eleccion, {}});
  return *this;
}

Oficina& Oficina::en_el_dialogo(std::function<void(Ventana&)> hacer) {
  elecciones_.push_back({"", std::move(hacer)});
  return *this;
}

// Removes and returns the first prepared choice that `sirve` accepts.
std::optional<QString> Oficina::tomar(const std::function<bool(const QString&)>& sirve) {
  // Passes over functions and texts that don't fit, so a later text can be taken before an earlier
  // one.
  const auto eleccion =
      std::ranges::find_if(elecciones_, [&](const Eleccion& e) { return !e.hacer && sirve(e.texto); });
  if (eleccion == elecciones_.end()) return std::nullopt;
  const QString texto = eleccion->texto;
  elecciones_.erase(eleccion);
  return texto;
}

bool Oficina::atender(Window& dialogo) {
  Ventana ventana(&dialogo);
  const auto* caja = dialogo.message().as<str_parametros_mb>();
  // A box with nothing but Ok is noted and closed without using up a choice.
  if (caja && caja->botones == button::Ok) {
    mensajes_.push_back({caja->titulo.text(), caja->mensaje.text()});
    ventana.pulsar("Ok");
    return true;
  }
  if (caja) pregunta_ = {caja->titulo.text(), caja->mensaje.text()};

  // A function runs only when it is first in the queue; a text prepared before it has to be taken
  // first.
  if (!elecciones_.empty() && elecciones_.front().hacer) {
    // Removed before it runs, because the function may open another dialog, which calls atender()
    // again and must find the next choice.
    const auto hacer = std::move(elecciones_.front().hacer);
    elecciones_.pop_front();
    hacer(ventana);
    return true;
  }
  if (const auto texto = tomar([&](const QString& t) { return ventana.ofrece(t); })) {
    ventana.elegir(*texto);
    return true;
  }
  ADD_FAILURE() << "Nobody expected " << dialogo.class_name().text().toStdString() << " \""
                << dialogo.title().text().toStdString() << "\" "
                << (caja ? pregunta_.texto.toStdString() : std::string());
  return false;
}

Mensaje Oficina::mensaje() {
  if (mensajes_.empty()) return {};
  const Mensaje mensaje = mensajes_.front();
  mensajes_.pop_front();
  return mensaje;
}

// ---- what is stored

Connection& Oficina::otra_estacion() {
  // Opened at the first call and kept for later ones.
  if (!otra_estacion_.is_connected() && !otra_estacion_.open(base_de_datos_, "SYSDBA", contrasena_))
    throw std::runtime_error(otra_estacion_.sqlerrtext().text().toStdString());
  return otra_estacion_;
}

// The argument is pasted into the query, so a condition may follow the table's name: `empresas
// WHERE iso_pais = 'GT'` counts just those rows.
int Oficina::filas(const char* tabla) {
  return valor(("SELECT COUNT(*) FROM " + std::string(tabla)).c_str());
}
