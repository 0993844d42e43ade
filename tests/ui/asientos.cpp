// Typing into a form and a list, saving, and answering questions.
#include "tests/ui/asientos.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/cuentas.h"
#include "common/messagebox.h"
#include "runtime/window/keys.h"
#include "tests/driver/oficina.h"

// Edits one entry, with its header in dw_1 and its lines in dw_2, and saves both in one
// transaction. Opening the window connects the two and inserts the header with fixed keys. A typed
// debit or credit becomes a signed amount in `cantidad`, Enter leads through the fields and on to
// a new line, and F11 leads to salvar(), which demands a balanced entry and asks before it writes.
// The tests type like a user and then count the rows in the database.
void w_asiento::on_open() {
  dw_1.set_transaction(conexionbd.of_bd());
  dw_2.set_transaction(conexionbd.of_bd());
  dw_2.column("cuenta").set_mask(gs_mascara_empresa);
  dw_1.insert();
  dw_1.set(1, "id_documento_contable", "FAC-1");
  dw_1.set(1, "idf_documento", "FAC");
  dw_1.set(1, "idf_periodo_mensual", "2024-05");
}

// Adds the first line when the cursor enters an empty list. On later visits there are rows
// already, and nothing is added.
void w_asiento::dw_2_getfocus() {
  if (dw_2.row_count() == 0) dw_2.insert();
}

// Debit and credit share one stored field: 1120.00 typed in `debe` is kept as 1120, and 1119.99 in
// `haber` as -1119.99. If both are typed in one line, the later one counts.
int w_asiento::dw_2_itemchanged(int row, Text column, Text data) {
  if (column == "cuenta") {
    dw_2.set(row, "cuenta_contable", data);
    dw_2.set(row, "nombre_de_cuenta", f_nombre_cuenta_contable(data));
  }
  if (column == "debe") dw_2.set(row, "cantidad", Number(data));
  if (column == "haber") dw_2.set(row, "cantidad", -Number(data));
  return 0;
}

// Returns 1 for a key that is handled here and 0 for the others. Saving is posted instead of
// called, so that it runs after the key has been dealt with.
int w_asiento::tecla(DataWindow& dw, int key) {
  if (key == Key::F11) return post(*this, "salvar"), 1;
  if (key != Key::Enter) return 0;
  const bool termina = dw.column_name() == "debe" || dw.column_name() == "haber";
  // accept() is only tried in an amount field. If it refuses the text, no new line is begun.
  if (!termina || dw.accept() != 1) return dw.next_field(), 1;
  dw.set_row(dw.insert());
  dw.set_column("cuenta");
  return 1;
}

void w_asiento::salvar() {
  if (dw_1.accept() != 1 || dw_2.accept() != 1) return;
  // Removes lines without an amount, such as the one that Enter begins after the last amount. It
  // counts down because a removal moves up the rows that follow.
  for (int fila = dw_2.row_count(); fila > 0; --fila)
    if (dw_2.get(fila, "cantidad").is_null()) dw_2.remove(fila);
  if (dw_2.get(1, "por_aplicar_cargos") != 0) {
    messagebox("Error", "El asiento contable no cuadra. No se han salvado los cambios");
    return;
  }
  if (messagebox("Por favor confirme", "¿Salvar?", icon::Question, button::SiNo) != 1) return;
  // The lines are numbered after the empty ones are gone, so the numbers have no gaps. The second
  // key ties them to the header from on_open().
  for (int fila = 1; fila <= dw_2.row_count(); ++fila) {
    dw_2.set(fila, "id_detalle_de_diario", QString::number(fila));
    dw_2.set(fila, "idf_documento_contable", "FAC-1");
  }
  // If the header can't be written, the lines aren't tried. A failure of either one takes back
  // both.
  if (dw_1.update() == 1 && dw_2.update() == 1)
    conexionbd.of_bd().commit();
  else
    conexionbd.of_bd().rollback();
}

TEST(Asientos, uno_descuadrado_no_se_guarda) {
  Oficina oficina;
  auto hoja = oficina.abrir<w_asiento>();
  hoja.escribir("fecha", "03/05/2024").escribir("valor", "1120");
  hoja.linea("1-01-001").debe("1120.00");
  // One cent is missing, the smallest difference that must prevent saving.
  hoja.linea("4-01-001").haber("1119.99");

  hoja.tecla(Key::F11);

  EXPECT_EQ(oficina.mensaje(), "El asiento contable no cuadra. No se han salvado los cambios");
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);
}

TEST(Asientos, uno_cuadrado_se_guarda_cuando_el_usuario_lo_confirma) {
  Oficina oficina;
  auto hoja = oficina.abrir<w_asiento>();
  hoja.escribir("fecha", "03/05/2024").escribir("valor", "1120").escribir("nit", "CF").tecla(Key::Enter);
  hoja.linea("1-01-001").debe("1120.00");
  hoja.linea("4-01-001").escribir("descripcion", "Venta de contado").haber("1120.00");
  EXPECT_EQ(hoja.celda("compute_nit"), "Consumidor final");
  EXPECT_EQ(hoja.celda("suma_haber"), "1,120.00");
  EXPECT_EQ(hoja.celda("compute_1", 2), "Ventas");

  // After "No" the entry is still in the window, and the second F11 saves the same lines without
  // typing them again.
  oficina.elegir("No");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);

  oficina.elegir("Si");
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
  // Only the debits are added, since the sum of all lines would be 0.
  EXPECT_EQ(oficina.valor("SELECT SUM(cantidad) FROM detalles_de_diario WHERE cantidad > 0"), 1120);
}
