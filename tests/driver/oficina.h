// An accounting office for tests that open windows: a copy of the ready database with the company "Comercial
// El Roble" (its chart of accounts, document types and the open months of 2024), "admin" signed in, and a
// simulated user.
//
//   Oficina oficina;
//   auto hoja = oficina.abrir<w_documentos_contables>("FAC", "Mayo de 2024");
//   hoja.escribir("fecha", "03/05/2024").tecla(Key::F11);
//   EXPECT_EQ(oficina.mensaje(), "...");
//
// Tests prepare the answer to a dialog before the step that opens it. A test fails if a dialog opens without
// a prepared answer, if a prepared answer isn't used, or if a message isn't read.
#pragma once

#include <QTemporaryDir>
#include <deque>
#include <optional>

#include "tests/driver/ventana.h"
#include "tests/support/books.h"
#include "tests/support/database.h"

struct Mensaje {
  QString titulo, texto;
  friend bool operator==(const Mensaje& mensaje, const char* texto) { return mensaje.texto == texto; }
  friend void PrintTo(const Mensaje& mensaje, std::ostream* out) { PrintTo(mensaje.texto, out); }
};

class Oficina {
 public:
  Oficina();
  // Uses "Comercial El Roble" in an existing database, such as one on a server.
  Oficina(const QString& base_de_datos, const QString& contrasena);
  // A computer on which the program has never been started: the program itself creates the database, and the
  // user must sign in.
  struct MaquinaVacia {};
  explicit Oficina(MaquinaVacia);
  ~Oficina();
  Oficina(const Oficina&) = delete;

  // Opens a window. `elecciones` answer the dialogs that it begins with.
  template <class W, std::convertible_to<QString>... Eleccion>
  Ventana abrir(const Eleccion&... elecciones) {
    return abrir_con<W>({}, elecciones...);
  }
  // Like abrir(), but opens the window with a message.
  template <class W, std::convertible_to<QString>... Eleccion>
  Ventana abrir_con(const Message& mensaje, const Eleccion&... elecciones) {
    (elegir(elecciones), ...);
    Windows::add<W>();
    return mostrar(type_name(typeid(W)), mensaje);
  }
  Ventana abrir(const char* clase, const Message& mensaje = {}) { return mostrar(clase, mensaje); }
  // Starts the program, signs in and chooses the company `empresa`. If the database has no company, pass "".
  Ventana entrar(const QString& empresa = "Comercial El Roble", const QString& usuario = "admin",
                 const QString& contrasena = "secreto");
  // Triggers an item of the program's menu, such as "Configuración > Empresas", and returns the window that
  // it opens.
  Ventana menu(const QString& opcion);
  QStringList opciones(const QString& menu) const;  // all items below `menu` that can be chosen

  // Prepares a choice: the text of a button, a text in a row, an item of a pop-up menu, or the path of a
  // file. The next dialog that offers this choice gets it. "" cancels a file dialog.
  Oficina& elegir(const QString& eleccion);
  // Prepares a function that answers the next dialog. A message with only an "Ok" button needs no prepared
  // answer.
  Oficina& en_el_dialogo(std::function<void(Ventana& dialogo)> hacer);

  // mensaje() returns the oldest message that the test hasn't read yet, pregunta() the last question that was
  // answered.
  Mensaje mensaje();
  const Mensaje& pregunta() const { return pregunta_; }

  // Opens a company, and creates it if it doesn't exist. "" closes the open one.
  void elegir_empresa(const Text& id);

  // filas() and valor() use a connection of their own, like another workstation, so they only see committed
  // data.
  int filas(const char* tabla);
  template <class... A>
  Value valor(const char* sql, const A&... argumentos) {
    Value valor;
    otra_estacion().select(sql, argumentos...).into(valor);
    return valor;
  }
  Connection& otra_estacion();

 private:
  struct Eleccion {
    QString texto;
    std::function<void(Ventana&)> hacer;  // if set, answers the dialog instead of `texto`
  };

  void comenzar();
  void contestar();  // answers everything that the program asks from now on
  Ventana mostrar(const Name& clase, const Message& mensaje);
  bool atender(Window& dialogo);
  std::optional<QString> tomar(const std::function<bool(const QString&)>& sirve);

  std::optional<TestDatabase> copia_;
  std::optional<QTemporaryDir> maquina_;
  QByteArray datos_de_antes_;  // XDG_DATA_HOME before `maquina_` replaced it
  QString base_de_datos_, contrasena_;
  Connection otra_estacion_;
  std::vector<QPointer<Window>> ventanas_;
  std::deque<Eleccion> elecciones_;
  std::deque<Mensaje> mensajes_;
  Mensaje pregunta_;
};
