// Does the accountant's tasks with keys and clicks.
#include "tests/office/contador.h"

#include "common/periodos.h"
#include "runtime/values/functions.h"
#include "start/instalacion.h"
#include "tests/support/page_text.h"

namespace {

void escribir(Ventana& ventana, const Contador::Campos& campos) {
  for (const auto& [campo, texto] : campos) ventana.escribir(campo, texto);
}

}  // namespace

// The books begin two years back, so the year after the first one is also over: in 2030 they would
// begin in 2028. An empty text means that the installation was prepared without an error.
Contador::Contador() : ano((year(today()) - 2).text()) { EXPECT_EQ(preparar_instalacion().text(), ""); }

void Contador::entrar(const QString& usuario, const QString& contrasena, const QString& empresa) {
  marco = oficina.entrar(empresa, usuario, contrasena);
}

// Answers are prepared before the step that asks for them, here and in the methods below, because
// the question comes up while that step runs.
void Contador::salir() {
  oficina.elegir("Si");
  marco.cerrar();
}

void Contador::cambiar_a(const QString& empresa) {
  oficina.elegir(empresa);
  oficina.menu("Operación > Cambiar empresa");
}

void Contador::eliminar_empresa(const QString& empresa, const QString& nit) {
  // The company is chosen first, and then the dialog opens. Its two confirmations are prepared
  // inside it, before the button that asks for them is pressed.
  oficina.elegir(empresa).en_el_dialogo([&](Ventana& ventana) {
    oficina.elegir("Si").elegir("Si");
    ventana.teclear(nit).pulsar("Eliminar la empresa");
  });
  oficina.menu("Archivo > Eliminar los datos de una empresa");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se han eliminado completamente los datos"));
}

void Contador::agregar(const QString& catalogo, const std::vector<Campos>& filas) {
  Ventana ventana = oficina.menu("Configuración > " + catalogo);
  // F4 adds a row and gives back the window, so the fields are written in the new row. A single
  // F11 after the loop saves all of them.
  for (const Campos& fila : filas) escribir(ventana.tecla(Key::F4), fila);
  ventana.tecla(Key::F11).cerrar();
}

void Contador::agregar_cuentas(const std::vector<QStringList>& cuentas) {
  Ventana catalogo = oficina.menu("Configuración > Catálogo de cuentas contables");
  // These values are filled in by position, not by field name, so their order must be that of the
  // columns.
  for (const QStringList& cuenta : cuentas) catalogo.tecla(Key::F4).llenar(cuenta);
  catalogo.tecla(Key::F11).cerrar();
}

void Contador::copiar_cuentas_de(const QString& empresa) {
  Ventana catalogo = oficina.menu("Configuración > Catálogo de cuentas contables");
  // The order counts: first the kind of source is chosen, then the company to copy from.
  oficina.elegir("Catálogo de cuentas de empresa definida en el sistema").elegir(empresa);
  catalogo.pulsar("Importar").tecla(Key::F11).cerrar();
}

void Contador::copiar_tipos(const std::vector<std::pair<QString, Campos>>& tipos) {
  Ventana ventana = oficina.menu("Configuración > Tipos de documentos");
  for (const auto& [tipo, cuentas] : tipos) {
    oficina.elegir(tipo);
    ventana.pulsar("Importar");
    // The fields are written after the import, over the row it brought in, and saved together at
    // the end.
    escribir(ventana, cuentas);
  }
  ventana.tecla(Key::F11).cerrar();
}

void Contador::abrir_primer_ano() {
  // Only the first year is asked for in a dialog, so its answer is prepared here and abrir_ano can
  // serve for the later years unchanged.
  oficina.en_el_dialogo([this](Ventana& primero) { primero.escribir("ano", ano).pulsar("Aceptar"); });
  abrir_ano();
}

void Contador::abrir_ano() {
  oficina.menu("Configuración > Períodos contables anuales y mensuales").tecla(Key::F4).cerrar();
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
  // The dialog opens after this method has returned, so the key is captured by value. Call this
  // before the step that opens the report.
  oficina.en_el_dialogo([tecla](Ventana& opciones) { opciones.tecla(tecla).tecla(Key::Enter); });
}

void Contador::anotar(Ventana& diario, const Campos& encabezado, const std::vector<Partida>& partidas) {
  diario.tecla(Key::F4);
  escribir(diario, encabezado);
  diario.tecla(Key::Enter);
  // An entry's line has one amount: an empty debe means that haber is used, so {"101001", "50",
  // ""} writes a debit of 50.
  for (const auto& [cuenta, debe, haber] : partidas)
    if (debe != "")
      diario.linea(cuenta).debe(debe);
    else
      diario.linea(cuenta).haber(haber);
  diario.tecla(Key::F11);
  // The number is given on saving, so an empty cell shows that F11 was refused.
  EXPECT_NE(diario.celda("secuencia"), "") << diario.titulo().toStdString() << " isn't saved";
}

void Contador::cerrar_hasta(const QString& mes) {
  Ventana meses = oficina.menu("Procesos > Cierre mensual. Abrir o cerrar un período mensual");
  // The name is compared before the month is closed, so the named month is closed too. If the name
  // is never found, a failed check ends the loop; a failure from earlier in the test keeps it from
  // starting.
  for (bool es_el_ultimo = false; !es_el_ultimo && !HasFailure(); meses.tecla(Key::Down)) {
    es_el_ultimo = meses.celda("nombre") == mes;
    oficina.elegir("Si");
    EXPECT_EQ(meses.tecla(Key::Enter).celda("periodo_abierto"), "Cerrado");
  }
  meses.cerrar();
}

void Contador::asentar_el_cierre() {
  oficina.en_el_dialogo([](Ventana& cierre) {
    cierre.escribir("cuenta_reserva_legal", "Reserva legal").tecla(Key::Tab);
    cierre.escribir("cuenta_utilidad_x_distribuir", "Utilidades por distribuir").tecla(Key::Tab);
    cierre.escribir("id_documento", "Asiento de cierre").tecla(Key::Tab);
    cierre.pulsar("Ejecutar ahora el proceso de generación del asiento contable de cierre anual").cerrar();
  });
  oficina.menu("Procesos > Cierre anual. Generación de asiento contable de cierre");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se ha generado el asiento contable"));
}

void Contador::reabrir(const QString& mes) {
  Ventana meses = oficina.menu("Procesos > Cierre mensual. Abrir o cerrar un período mensual");
  oficina.elegir("Si");
  meses.elegir(mes);
  EXPECT_EQ(meses.celda("periodo_abierto"), "Abierto");
  meses.cerrar();
}

// ha_preguntado_ tells whether the last prepared answer was used. It is cleared when a new answer
// is prepared and set again when a dialog takes it. After a report that asks nothing it stays
// false, so the next call prepares no second answer.
QString Contador::reporte(const QString& opcion, const Campos& respuestas) {
  // Some reports ask nothing: then the next report gets the prepared answer.
  if (std::exchange(ha_preguntado_, false))
    oficina.en_el_dialogo([&](Ventana& dialogo) {
      ha_preguntado_ = true;
      // One set of answers serves all the reports: fields that this dialog doesn't have are passed
      // over.
      for (const auto& [campo, texto] : respuestas)
        if (dialogo.pide(campo)) dialogo.escribir(campo, texto).tecla(Key::Tab);
      dialogo.pulsar("Ejecutar el reporte");
    });
  Ventana reporte = oficina.menu(opcion);
  // The report of NITs in two spellings is empty: only old books have any.
  EXPECT_EQ(reporte.filas() > 0, !opcion.contains("NITs")) << opcion.toStdString();
  if (opcion.contains("IVA compras (Versión")) {
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Documentos del mes de pequeños contribuyentes"));
  }
  // The page is copied as text before the window that holds it is closed.
  const QString pagina = undated_page(*reporte->findChild<DataWindow*>("dw_1"));
  reporte.cerrar();
  return pagina;
}

Contador::Paginas Contador::reportes(const Campos& respuestas) {
  Paginas paginas;
  for (const QString& opcion : oficina.opciones("Reportes")) paginas[opcion] = reporte(opcion, respuestas);
  return paginas;
}

QString Contador::mes(int numero) const {
  // Months past 12 run on into the next year: with 2028 as the first year, 13 gives "Enero de
  // 2029". The quotes in the format keep the d of "de" from being read as the day.
  const QDate primero = QDate(ano.toInt(), 1, 1).addMonths(numero - 1);
  return wordcap(f_nombre_mes(primero.month())).text() + primero.toString(" 'de' yyyy");
}

QString Contador::fecha(int dia, int mes) const {
  const QDate primero = QDate(ano.toInt(), 1, 1).addMonths(mes - 1);
  // A day past the end of the month becomes its last day, so 31 can stand for the end of any
  // month: day 31 of month 2 in 2028 gives 29/02/2028.
  return primero.addDays(std::min(dia, primero.daysInMonth()) - 1).toString("dd/MM/yyyy");
}
