// Functions that look up years, months and documents by their key.
#include "common/periodos.h"

#include "common/documentos.h"
#include "common/mascaras.h"
#include "common/notas.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"
#include "tests/common/libros.h"

// Asks for neighbours, names, dates and numbers of periods and documents by key, and compares them
// with the books that Libros builds. Tests add or change rows through bd before asking, and read
// what a function shows to the user from oficina.mensaje(). The fixture commits its books, so a
// rollback returns to them. The first test walks the chain of months, where the closing month
// 2024-13 stands between 2024-12 and 2025-01.
TEST_F(Libros, cada_mes_tiene_el_anterior_y_el_siguiente) {
  // The only month of the other company has no neighbours, so the search must stay within a
  // company. The ends of the chain and an unknown key give null too.
  struct {
    const char* mes;
    Value anterior, siguiente;
  } const casos[] = {{"2024-02", "2024-01", "2024-03"},
                     {"2024-13", "2024-12", "2025-01"},
                     {"2025-01", "2024-13", "2025-02"},
                     {"2025-02", "2025-01", null},
                     {"2024-01", null, "2024-02"},
                     {"otro-01", null, null},
                     {"no", null, null}};
  for (const auto& [mes, anterior, siguiente] : casos) {
    EXPECT_TRUE(f_id_mes_siguiente(mes).same_as(siguiente)) << mes;
    EXPECT_TRUE(f_id_mes_anterior(mes).same_as(anterior)) << mes;
    // f_mes_anterior gives an empty text where f_id_mes_anterior gives null.
    EXPECT_TRUE(f_mes_anterior(mes).same_as(coalesce(anterior, ""))) << mes;
  }
}

TEST_F(Libros, los_periodos_se_conocen_por_su_llave) {
  // Moves the stored dates 30 days on. May must still start on the 1st and the fiscal year on 1
  // January, so the stored day of a month can't be taken as its start.
  bd.execute(
      "UPDATE periodos_mensuales SET mes = mes + 30 WHERE id_periodo_mensual IN ('2024-01', '2024-05')");
  // The functions run while this table is built, so the update has to come first. The closing
  // month starts and ends on 31 December, and its numeric key is 2024 * 100 + 13 = 202413.
  const std::vector<std::pair<Value, Value>> casos{
      {f_nombre_periodo_mensual("2024-05"), "Mayo de 2024"},
      {f_nombre_periodo_mensual("no"), ""},
      {f_nombre_periodo_anual("2025"), "Año fiscal 2025"},
      {f_inicio_periodo_mensual("2024-05"), QDate(2024, 5, 1)},
      {f_inicio_periodo_mensual("2024-13"), QDate(2024, 12, 31)},
      {f_inicio_periodo_mensual("no"), QDate(1900, 1, 1)},
      {f_fin_periodo_mensual("2024-02"), QDate(2024, 2, 29)},
      {f_fin_periodo_mensual("2024-05"), QDate(2024, 5, 31)},
      {f_fin_periodo_mensual("2024-13"), QDate(2024, 12, 31)},
      {f_inicio_ano_fiscal("2024-13"), QDate(2024, 1, 1)},
      {f_inicio_ano_fiscal("no"), today()},
      {f_primer_mes_ano_fiscal("2025"), "2025-01"},
      {f_clave_numerica_periodo_mensual("2024-13"), 202413},
      {f_clave_numerica_periodo_mensual("no"), 0},
      {f_tasa_iva_periodo("2024-05"), 12},
      {f_conteo_documentos_periodo_mensual("2025-01"), 1},
      {f_conteo_documentos_periodo_mensual("2025-02"), 0},
      {f_max_documento_periodo_mensual("2025-02"), null},
      {f_periodos_empresa("0000000001"), 12},
      {f_periodos_empresa("no"), 0},
      {f_mes_fiscal_inicial_empresa("no"), 1},
  };
  // Comparing as text lets dates, numbers and names share one table. Whether a value is really
  // null needs the separate check below.
  for (std::size_t i = 0; i < casos.size(); ++i)
    EXPECT_EQ(casos[i].first.text(), casos[i].second.text()) << "case " << i + 1;
  EXPECT_TRUE(f_max_documento_periodo_mensual("2025-02").is_null());
}

TEST_F(Libros, el_ultimo_numero_de_un_tipo_es_el_mayor) {
  EXPECT_TRUE(f_ultimo_numero_documento("FAC").is_null());
  // The numbers are compared by value: as texts, 9 would come after 12. A number with letters, an
  // empty one and one of twenty digits are passed over.
  for (const char* numero : {"7", "12", "9", "A-99", "", "12345678901234567890"})
    write_entry(bd, "FAC", numero, QDate(2024, 3, 1), {});
  EXPECT_EQ(f_ultimo_numero_documento("FAC"), 12);
  // This is above 2147483647, so the result must not go through a 32-bit integer.
  write_entry(bd, "FAC", "3000000000", QDate(2024, 3, 1), {});
  EXPECT_EQ(f_ultimo_numero_documento("FAC").text(), "3000000000");
  EXPECT_EQ(f_nombre_documento("FAC"), "Factura");
  EXPECT_EQ(f_nombre_documento("no"), "");
}

TEST_F(Libros, un_documento_dice_donde_fue_operado) {
  const QString documento =
      write_entry(bd, "FAC", "1", QDate(2024, 3, 1), {}, {{"secuencia_mes_fiscal", 15}});
  f_mostrar_datos_documento(documento);
  EXPECT_EQ(oficina.mensaje(),
            "El documento fue operado en el mes de marzo de 2024 con el número de secuencia 15");
  // The message must not depend on the short name of the month, which may be null.
  bd.execute("UPDATE periodos_mensuales SET nombre_corto = NULL");
  f_mostrar_datos_documento(documento);
  EXPECT_EQ(oficina.mensaje(),
            "El documento fue operado en el mes de marzo de 2024 con el número de secuencia 15");
  f_mostrar_datos_documento("no");
  EXPECT_EQ(oficina.mensaje(), "No encuentro los datos del documento relacionado");
}

TEST_F(Libros, un_documento_se_nombra_por_lo_que_tiene) {
  const QDate dia(2024, 3, 1);
  // The cases show what stands in for what is absent. The second invoice has its own trade name,
  // which replaces the customer's. The journal entry has no number, customer or value, so it shows
  // its sequence #4, its description and the 40 of its debits. The last invoice is void and says
  // so in place of an amount.
  const std::pair<QString, const char*> casos[] = {
      {write_entry(bd, "VEN", "15", dia, {}, {{"serie", "A"}, {"idf_nit", "576937-K"}, {"valor", 1120}}),
       "Factura de venta con IVA A 15 del 01/03/2024, Distribuidora La Ceiba, S. A., 1,120.00"},
      {write_entry(bd, "VEN", "16", dia, {}, {{"idf_nit", "CF"}, {"nombre_comercial", "Ana"}, {"valor", 5}}),
       "Factura de venta con IVA 16 del 01/03/2024, Ana, 5.00"},
      {write_entry(bd, "PDA", "", dia, {{"601003", 40}, {"101001", -40}},
                   {{"valor", null}, {"secuencia_mes_fiscal", 4}, {"descripcion", "Planilla"}}),
       "Partida de diario #4 del 01/03/2024, Planilla, 40.00"},
      {write_entry(bd, "VEN", "17", dia, {},
                   {{"idf_nit", "CF"}, {"valor", 0}, {"estado_del_documento", "2"}}),
       "Factura de venta con IVA 17 del 01/03/2024, Consumidor final, anulado"},
      {"no", ""}};
  for (const auto& [id, nombre] : casos) EXPECT_EQ(documento_en_palabras(id), nombre);
}

TEST_F(Libros, las_notas_de_aviso_se_muestran) {
  EXPECT_EQ(f_mostrar_notas_globales(), 0);
  // Company and title are of type Value so that they can be null. A note without a company is a
  // global one.
  const auto escribir = [&](const char* id, const Value& empresa, const Value& titulo, const char* es_aviso) {
    insert(bd, "notas",
           {{"id_nota", id},
            {"idf_empresa", empresa},
            {"titulo", titulo},
            {"texto", "Texto"},
            {"es_aviso", es_aviso}});
  };
  escribir("1", null, "Para todos", "S");
  escribir("2", null, "Guardada", "N");
  escribir("3", "0000000001", null, "S");

  // Only the first note counts: the second isn't a notice and the third belongs to a company.
  EXPECT_EQ(f_mostrar_notas_globales(), 1);
  const Mensaje global = oficina.mensaje();
  EXPECT_EQ(global.titulo, "Nota Global");
  EXPECT_EQ(global, "Para todos\r\n\r\nTexto");

  EXPECT_EQ(f_mostrar_notas_empresa("0000000001", "El Roble"), 1);
  const Mensaje propia = oficina.mensaje();
  EXPECT_EQ(propia.titulo, "Nota de El Roble");
  // A null title leaves its place empty, and the separating line breaks stay.
  EXPECT_EQ(propia, "\r\n\r\nTexto");
  // Given a company, the function shows that company's note and doesn't count the global one.
  EXPECT_EQ(f_mostrar_notas_globales("0000000001", "El Roble"), 1);
  EXPECT_EQ(oficina.mensaje().titulo, "Nota de El Roble");
  // An empty company key doesn't match the global note, whose company is null.
  EXPECT_EQ(f_mostrar_notas_empresa("", ""), 0);
}

TEST_F(Libros, la_mascara_se_ofrece_y_se_cambia) {
  DataStore lista("dd_mascaras_para_cuentas");
  f_cargar_formatos_de_cuentas(lista);
  EXPECT_EQ(lista.row_count(), 7);
  // The description counts the groups of the mask: #, ## and ### are three levels.
  EXPECT_EQ(lista.get(2, "descripcion_completa"), "#-##-### (3 niveles)");

  f_mascara_cuenta_empresa_cambiar("0000000001", "##-####");
  EXPECT_EQ(f_mascara_cuenta_empresa("0000000001"), "##-####");
  // The change can be rolled back, so f_mascara_cuenta_empresa_cambiar leaves the commit to its
  // caller.
  bd.rollback();
  EXPECT_EQ(f_mascara_cuenta_empresa("0000000001"), "#-##-###");
}
