// The query window: all rows, the form for search criteria, and the rows found.
#include "app/globales.h"
#include "tests/driver/oficina.h"
#include "ui/base/w_base_consultas.h"

namespace {

// Tests a window that switches between three states: all rows, a form for criteria, and the rows
// found. The title of its first tab tells the state, and estado() reads it after each step. The
// tests follow the way through the buttons, through the menu and through a change of company. The
// criteria must never reach beyond the rows of the selected company.
class w_consulta : public w_base_consultas {
  Q_OBJECT

 public:
  w_consulta() : w_base_consultas("Consulta", "dw_documentos") {}
};

QString estado(const Ventana& ventana) { return ventana->findChild<QTabWidget*>()->tabText(0); }

}  // namespace

TEST(Consultas, se_escribe_lo_que_se_busca_y_se_vuelve_a_todo) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_consulta>();
  const int todas = ventana.filas();
  EXPECT_EQ(estado(ventana), "Todos los datos");

  ventana.pulsar("Consulta");
  EXPECT_EQ(estado(ventana), "Ingresando consulta");
  open_window(ventana->class_name());  // chosen in the menu, the open window stays as it was
  esperar();
  // Capitals don't matter: "ven" finds the type whose abbreviation is "VEN".
  ventana.teclear("ven").pulsar("Ejecutar consulta");  // the cursor stands in the first field
  EXPECT_EQ(estado(ventana), "Consulta aplicada: Abreviatura = ven");
  EXPECT_EQ(ventana.filas(), 1);
  EXPECT_EQ(ventana.celda("nombre"), "Factura de venta con IVA");

  // "Recuperar" also leads out of the form, and drops the criterion that was applied before.
  ventana.pulsar("Ingresar consulta").pulsar("Recuperar");
  EXPECT_EQ(estado(ventana), "Todos los datos");
  EXPECT_EQ(ventana.filas(), todas);
  ventana.pulsar("Consulta");
  EXPECT_EQ(estado(ventana), "Ingresando consulta");
}

TEST(Consultas, desde_el_menu_viene_con_lo_que_se_encontro_y_en_otra_empresa_con_todo) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_consulta>();
  const int todas = ventana.filas();
  ventana.pulsar("Consulta").escribir("abreviatura", "ven").pulsar("Ejecutar consulta");
  const auto elegir_en_el_menu = [&] {
    open_window(ventana->class_name());
    esperar();
  };
  // Choosing the window again keeps the one row found, so the user doesn't lose his query.
  elegir_en_el_menu();
  EXPECT_EQ(ventana.filas(), 1);

  oficina.elegir_empresa("OTRA");
  elegir_en_el_menu();
  EXPECT_EQ(ventana.filas(), 0);
  EXPECT_EQ(estado(ventana), "Todos los datos");
  // The query was dropped with the change of company, so on return all rows are there and not the
  // single one.
  oficina.elegir_empresa("0000000001");
  elegir_en_el_menu();
  EXPECT_EQ(ventana.filas(), todas);
}

TEST(Consultas, ningun_criterio_alcanza_a_otra_empresa) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  insert(otra, "empresas", {{"id_empresa", "OTRA"}});
  // This row would show up if a criterion reached too far: "%" would then find one row more than
  // `propias`.
  insert(otra, "documentos", {{"id_documento", "AJENO"}, {"idf_empresa", "OTRA"}, {"nombre", "Ajeno"}});
  otra.commit();

  auto ventana = oficina.abrir<w_consulta>();
  const int propias = ventana.filas();
  // Quotes, parentheses and OR are part of the text that is looked for. No name contains such a
  // text, so those cases find nothing.
  const struct {
    const char* criterio;
    int encuentra;
  } casos[] = {{"%", propias}, {"<>x", propias}, {"Ajeno", 0}, {"x' OR 'a'='a", 0}, {"x') OR (1=1", 0}};
  for (const auto& [criterio, encuentra] : casos) {
    // The same button opens the form and, when pressed again, runs the query.
    ventana.pulsar("pb_2").escribir("nombre", criterio).pulsar("pb_2");
    EXPECT_EQ(ventana.filas(), encuentra) << criterio;
  }
}

#include "base_consultas.moc"
