// Enter alone leads through every field of every catalogue.
#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/banks/w_cuentasbancarias.h"
#include "catalogs/companies/w_empresas.h"
#include "catalogs/companies/w_grupos_de_empresas.h"
#include "catalogs/companies/w_notas.h"
#include "catalogs/companies/w_origenes_de_documentos.h"
#include "catalogs/companies/w_sucursales.h"
#include "catalogs/companies/w_usuarios.h"
#include "catalogs/documents/w_documentos.h"
#include "catalogs/parties/w_clientes_y_proveedores.h"
#include "runtime/window/editing/tab_order.h"
#include "tests/driver/oficina.h"

namespace {

// Opens ten catalogue windows side by side, adds a row in each, and compares the fields the cursor
// visits with those that can take it.
template <class... W>
std::vector<Ventana> abrir_todos(Oficina& oficina) {
  return {oficina.abrir<W>()...};
}

}  // namespace

TEST(Catalogos, enter_pasa_por_todos_los_campos_y_vuelve_al_primero) {
  Oficina oficina;
  for (Ventana& ventana : abrir_todos<w_clientes_y_proveedores, w_cuentas_contables, w_cuentasbancarias,
                                      w_documentos, w_empresas, w_grupos_de_empresas, w_notas,
                                      w_origenes_de_documentos, w_sucursales, w_usuarios>(oficina)) {
    DataWindow& dw = *ventana->findChild<DataWindow*>("dw_1");
    ventana.tecla(Key::F4);
    QStringList campos, recorridos;
    for (const DrawingObject& objeto : dw.definition().objects)
      if (Fields(dw).takes_cursor({dw.row(), objeto.name})) campos << objeto.name;
    const Text primero = dw.column_name();
    // A cursor that never returns to the first field must not loop forever. With 5 fields the loop
    // stops after 6 steps, and the extra entry makes the comparison fail.
    do {
      recorridos << dw.column_name().text();
      // In a field of several lines Enter starts a new line, so Tab has to leave it.
      const bool es_de_varias_lineas = dw.object(dw.column_name())->edit.multiline;
      ventana.tecla(es_de_varias_lineas ? Key::Tab : Key::Enter);
    } while (dw.column_name() != primero && recorridos.size() <= campos.size());
    campos.sort();
    recorridos.sort();
    EXPECT_EQ(recorridos, campos) << qPrintable(ventana.titulo());
    // From the last field, Enter must return within the new row, not leave it or add another.
    EXPECT_EQ(dw.row(), dw.row_count());
  }
}
