// Deleting a company with its books.
#include "app/conexiones.h"
#include "catalogs/companies/w_eliminar_una_empresa.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// The counts in contar() follow this order, so two vectors compare table by table. notas is left
// out because its row outlives the company and would upset the comparison.
constexpr const char* tablas[] = {
    "detalles_de_diario", "documentos_contables", "documentos",       "saldos_mensuales", "cuentasbancarias",
    "cuentas_contables",  "periodos_mensuales",   "periodos_anuales", "sucursales",       "empresas"};

// Writes a company with one row in each table.
void escribir_empresa(Connection& bd) {
  // Parents go in before the rows that name them: each idf_ value below is the id of a row already
  // written.
  insert(bd, "empresas", {{"id_empresa", "9"}, {"nombre", "Imprenta Maya"}, {"nit", "123456-K"}});
  insert(bd, "sucursales", {{"id_sucursal", "s"}, {"idf_empresa", "9"}});
  insert(bd, "periodos_anuales", {{"id_periodo_anual", "a"}, {"idf_empresa", "9"}});
  insert(bd, "periodos_mensuales",
         {{"id_periodo_mensual", "m"}, {"idf_periodo_anual", "a"}, {"periodo_abierto", "N"}});
  insert(bd, "cuentas_contables", {{"id_cuenta_contable", "c"}, {"idf_empresa", "9"}, {"idf_sucursal", "s"}});
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "b"}, {"idf_empresa", "9"}, {"idf_cuenta_contable", "c"}});
  insert(bd, "documentos",
         {{"id_documento", "d"},
          {"idf_empresa", "9"},
          {"idf_cuentabancaria", "b"},
          {"idf_cuenta_contable_docto", "c"}});
  insert(bd, "saldos_mensuales", {{"idf_periodo_mensual", "m"}, {"idf_cuenta_contable", "c"}, {"saldo", 5}});
  // The last argument sets columns of the entry itself, here tying it to month m and branch s of
  // this company.
  write_entry(bd, "d", "1", QDate(2024, 1, 1), {{"c", 5}},
              {{"idf_periodo_mensual", "m"}, {"idf_sucursal", "s"}});
  insert(bd, "notas", {{"id_nota", "n"}, {"idf_empresa", "9"}});
  // The rows are written through another station's connection, so they must be committed before
  // the window's connection can see them.
  bd.commit();
}

}  // namespace

TEST(EliminarEmpresa, se_va_entera_o_se_queda_entera) {
  Oficina oficina;
  std::vector<int> sin_ella;
  const auto contar = [&] {
    std::vector<int> filas;
    for (const char* tabla : tablas) filas.push_back(oficina.filas(tabla));
    return filas;
  };
  // Gives the active company rows of its own, so that sin_ella also proves that the deletion
  // spares them.
  write_entry(oficina.otra_estacion(), "FAC", "1", QDate(2024, 5, 3), {{"101001", 100}, {"401001", -100}});
  sin_ella = contar();
  escribir_empresa(oficina.otra_estacion());
  const std::vector<int> con_ella = contar();

  auto ventana = oficina.abrir<w_eliminar_una_empresa>("Imprenta Maya");
  // The stored nit ends in a capital K; the lower-case one must be accepted too.
  ventana.teclear("123456-k");
  oficina.elegir("Si").elegir("Si");
  // Pass n makes statement n fail, so every point of the deletion is interrupted once. If it ran
  // 12 statements, pass 13 would meet no failure, delete the company and end the loop.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    ventana.pulsar("Eliminar la empresa");
    fallo = falla.has_failed();
    EXPECT_EQ(contar(), fallo ? con_ella : sin_ella) << paso;
    EXPECT_EQ(ventana.abierta(), fallo) << paso;
    const QString texto = oficina.mensaje().texto;
    EXPECT_TRUE(texto.contains(fallo ? "El disco está lleno." : "Se han eliminado completamente")) << paso;
    if (!fallo) break;
    // A failure before the second question uses up one answer, and the other is still waiting.
    // Only when the last question was the confirmation were both used, so a second one is added.
    oficina.elegir("Si");
    if (oficina.pregunta().titulo == "Confirmación") oficina.elegir("Si");
  }
  EXPECT_EQ(oficina.filas("notas"), 1);
}

// Old archives contain documents without a month, which no window shows.
TEST(EliminarEmpresa, se_lleva_los_documentos_sin_mes_y_dice_cual_la_usa_en_otra) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  escribir_empresa(otra);
  write_entry(otra, "d", "2", QDate(2024, 1, 1), {{"c", 5}}, {{"idf_periodo_mensual", null}});
  // This entry of the active company uses account c of company 9, which blocks the deletion. Its
  // empty number and sequence 4 reappear in the message as "(sin número)" and "asiento 4".
  write_entry(otra, "FAC", "", QDate(2024, 5, 3), {{"c", 5}}, {{"secuencia_mes_fiscal", 4}});
  ASSERT_FALSE(otra.commit());
  auto ventana = oficina.abrir<w_eliminar_una_empresa>("Imprenta Maya");
  // One answer is enough, since the run stops at cuentas_contables before the second question.
  oficina.elegir("Si");
  ventana.teclear("123456-K").pulsar("Eliminar la empresa");
  EXPECT_EQ(oficina.mensaje(),
            "Al procesar cuentas_contables. Abortando el proceso completo\r\n\r\n"
            "Lo usa otra empresa, \"Comercial El Roble\", en el asiento 4 de Mayo de 2024, documento (sin "
            "número).");

  // A company without a name is shown by its id.
  ASSERT_FALSE(otra.execute_and_commit("UPDATE empresas SET nombre = NULL WHERE id_empresa = '0000000001'"));
  oficina.elegir("Si");
  ventana.pulsar("Eliminar la empresa");
  EXPECT_TRUE(oficina.mensaje().texto.contains("Lo usa otra empresa, \"0000000001\""));

  // With the blocking entry gone, only the two entries under document d remain, one of them
  // without a month.
  EXPECT_EQ(otra.execute("DELETE FROM documentos_contables WHERE numero = ''"), 1);
  ASSERT_FALSE(otra.commit());

  oficina.elegir("Si").elegir("Si");
  ventana.pulsar("Eliminar la empresa");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Se han eliminado completamente"));
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);
}

TEST(EliminarEmpresa, pide_el_nit_y_dos_veces_el_si) {
  Oficina oficina;
  escribir_empresa(oficina.otra_estacion());
  auto ventana = oficina.abrir<w_eliminar_una_empresa>("Imprenta Maya");
  // Without its hyphen the nit doesn't match, so the window warns and stops.
  ventana.teclear("123456K").pulsar("Eliminar la empresa");
  EXPECT_EQ(oficina.mensaje().titulo, "Alerta");

  // The rows are already deleted when the second question appears, so "No" has to roll them back.
  oficina.elegir("Si").elegir("No");
  ventana.escribir("validacion", "123456-K").pulsar("Eliminar la empresa");
  EXPECT_EQ(oficina.pregunta(),
            "Se han eliminado los datos  de [9] \"Imprenta Maya\". ¿Desea confirmar el proceso?");
  EXPECT_EQ(oficina.mensaje(), "Proceso abortado por el usuario");
  EXPECT_FALSE(conexionbd.of_bd().commit());  // the next save mustn't commit the deletion
  // Both companies remain; a deletion still pending would have been committed just above and left
  // one.
  EXPECT_EQ(oficina.filas("empresas"), 2);
  EXPECT_TRUE(ventana.abierta());

  // The active company is refused on opening, before any nit is typed.
  EXPECT_FALSE(oficina.abrir<w_eliminar_una_empresa>("Comercial El Roble").abierta());
  EXPECT_TRUE(oficina.mensaje().texto.startsWith(
      "El sistema no permite borrar la empresa activa, que es [0000000001]. Elija antes otra"));
}
