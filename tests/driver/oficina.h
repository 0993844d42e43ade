// An accounting office to test in: a copy of the ready database, "admin" signed in, the company "Comercial El
// Roble" with its chart, document types and the open months of 2024, and somebody who uses the program.
//
//   Oficina oficina;
//   auto hoja = oficina.abrir<w_documentos_contables>("FAC", "Mayo de 2024");
//   hoja.escribir("fecha", "03/05/2024").tecla(Key::F11);
//   EXPECT_EQ(oficina.mensaje(), "...");
//
// What the user chooses in a dialog is said before he does what opens it. A dialog that nobody expected fails
// the test, and so do a message that the test didn't read and a choice that nobody asked for.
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
  // The same company in a database that is there already, as on a server.
  Oficina(const QString& base_de_datos, const QString& contrasena);
  // A machine on which the program has never been started: the database is made and everybody signs in as it
  // happens there.
  struct MaquinaVacia {};
  explicit Oficina(MaquinaVacia);
  ~Oficina();
  Oficina(const Oficina&) = delete;

  // Opens a window, choosing in the dialogs that it begins with.
  template <class W, std::convertible_to<QString>... Eleccion>
  Ventana abrir(const Eleccion&... elecciones) {
    return abrir_con<W>({}, elecciones...);
  }
  // The same for a window that is opened with a message.
  template <class W, std::convertible_to<QString>... Eleccion>
  Ventana abrir_con(const Message& mensaje, const Eleccion&... elecciones) {
    (elegir(elecciones), ...);
    Windows::add<W>();
    return mostrar(type_name(typeid(W)), mensaje);
  }
  Ventana abrir(const char* clase, const Message& mensaje = {}) { return mostrar(clase, mensaje); }
  // Starts the program and signs in; a company is chosen where there are any.
  Ventana entrar(const QString& empresa = "Comercial El Roble", const QString& usuario = "admin",
                 const QString& contrasena = "secreto");
  // What an entry of the program's menu opens: "Configuración > Empresas".
  Ventana menu(const QString& opcion);
  QStringList opciones(const QString& menu) const;  // all that can be chosen below an entry

  // In one of the next dialogs, the first that offers it: a button by what it says, a row by a text that it
  // shows, an entry of a pop-up menu, the path of a file; "" cancels a file dialog.
  Oficina& elegir(const QString& eleccion);
  // Whatever it takes to answer the next dialog that is no mere message.
  Oficina& en_el_dialogo(std::function<void(Ventana& dialogo)> hacer);

  // The oldest message that wasn't read yet, and the last question that was answered.
  Mensaje mensaje();
  const Mensaje& pregunta() const { return pregunta_; }

  // The current company: another one is made when there is none of that id; "" works without one.
  void elegir_empresa(const Text& id);

  // What is stored, as another workstation sees it.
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
    std::function<void(Ventana&)> hacer;  // instead of a text
  };

  void comenzar();
  void contestar();  // whatever the program asks from now on
  Ventana mostrar(const Name& clase, const Message& mensaje);
  bool atender(Window& dialogo);
  std::optional<QString> tomar(const std::function<bool(const QString&)>& sirve);

  std::optional<TestDatabase> copia_;
  std::optional<QTemporaryDir> maquina_;
  QByteArray datos_de_antes_;  // the folder of the other machine
  QString base_de_datos_, contrasena_;
  Connection otra_estacion_;
  std::vector<QPointer<Window>> ventanas_;
  std::deque<Eleccion> elecciones_;
  std::deque<Mensaje> mensajes_;
  Mensaje pregunta_;
};
