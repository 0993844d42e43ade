// How the accountant's words become keys and clicks.
#include "tests/office/contador.h"

#include "runtime/values/functions.h"
#include "start/instalacion.h"

Contador::Contador() : ano((year(today()) - 1).text()) { EXPECT_EQ(preparar_instalacion().text(), ""); }

void Contador::entrar(const QString& usuario, const QString& contrasena, const QString& empresa) {
  oficina.en_el_dialogo([=](Ventana& dialogo) {
    dialogo.escribir("usuario", usuario).tecla(Key::Enter).teclear(contrasena).tecla(Key::Enter);
  });
  if (empresa != "") oficina.elegir(empresa);
  marco = oficina.abrir("w_ruzavoz_frame");
}

void Contador::salir() {
  oficina.elegir("Si");
  marco.cerrar();
}

void Contador::cambiar_a(const QString& empresa) {
  oficina.elegir(empresa);
  oficina.menu("Operación > Cambiar empresa");
}

void Contador::agregar(const QString& catalogo, const std::vector<Campos>& filas) {
  Ventana ventana = oficina.menu("Configuración > " + catalogo);
  for (const Campos& fila : filas) {
    ventana.tecla(Key::F4);
    for (const auto& [campo, texto] : fila) ventana.escribir(campo, texto);
  }
  ventana.tecla(Key::F11).cerrar();
}

void Contador::agregar_cuentas(const std::vector<QStringList>& cuentas) {
  Ventana catalogo = oficina.menu("Configuración > Catálogo de cuentas contables");
  for (const QStringList& cuenta : cuentas) catalogo.tecla(Key::F4).llenar(cuenta);
  catalogo.tecla(Key::F11).cerrar();
}

Ventana Contador::abrir_diario(const QString& mes, const QString& tipo) {
  oficina.elegir(mes).elegir(tipo);
  return oficina.menu("Operación > Ingreso de documentos");
}

void Contador::cambiar_tipo(Ventana& diario, const QString& tipo) {
  oficina.elegir(tipo);
  diario.tecla(Key::F9);
}

void Contador::reportar_en(int tecla) {
  oficina.en_el_dialogo([tecla](Ventana& opciones) { opciones.tecla(tecla).tecla(Key::Enter); });
}

void Contador::anotar(Ventana& diario, const Campos& encabezado, const std::vector<Partida>& partidas) {
  diario.tecla(Key::F4);
  for (const auto& [campo, texto] : encabezado) diario.escribir(campo, texto);
  diario.tecla(Key::Enter);
  for (const auto& [cuenta, debe, haber] : partidas)
    if (debe != "")
      diario.linea(cuenta).debe(debe);
    else
      diario.linea(cuenta).haber(haber);
  diario.tecla(Key::F11);
  EXPECT_NE(diario.celda("secuencia"), "") << "not saved";
}

void Contador::cerrar_hasta(const QString& mes) {
  Ventana meses = oficina.menu("Procesos > Cierre mensual. Abrir o cerrar un período mensual");
  for (bool es_el_ultimo = false; !es_el_ultimo && !HasFailure(); meses.tecla(Key::Down)) {
    es_el_ultimo = meses.celda("nombre") == mes;
    oficina.elegir("Si");
    EXPECT_EQ(meses.tecla(Key::Enter).celda("periodo_abierto"), "Cerrado");
  }
  meses.cerrar();
}
