// Financial statements must agree with the journal and with each other, whether months and accounts are
// closed or not. Also compares the pages that are printed for signing.
#include <deque>

#include "app/globales.h"
#include "common/cierres.h"
#include "periods/cierre_mensual.h"
#include "reports/lists/listados_de_documentos.h"
#include "reports/statements/wr_balance_de_saldos.h"
#include "reports/statements/wr_balance_de_saldos_grupo_de_empresas.h"
#include "reports/statements/wr_balance_general.h"
#include "reports/statements/wr_estado_de_resultados.h"
#include "reports/statements/wr_estado_de_resultados_acumulado.h"
#include "reports/statements/wr_flujos.h"
#include "runtime/datawindow/files/exported.h"
#include "runtime/values/functions.h"
#include "tests/reports/reportes.h"

namespace {

class Estados : public Reportes {
 protected:
  static Text mes(int numero) { return "2024-" + string(Value(numero), "00"); }

  // Returns the profit of some months, without the closing entries. `sucursal` is the key of a branch, "" for
  // the accounts without a branch, or null for all accounts.
  Value utilidad(int desde, int hasta, const Value& sucursal = null) {
    return oficina.valor(R"(
        SELECT -COALESCE(SUM(d.cantidad), 0)
          FROM detalles_de_diario d
          JOIN documentos_contables dc ON dc.id_documento_contable = d.idf_documento_contable
          JOIN cuentas_contables c     ON c.id_cuenta_contable = d.idf_cuenta_contable
         WHERE dc.idf_periodo_mensual BETWEEN :desde AND :hasta AND c.cuenta >= '4'
           AND dc.idf_documento <> 'CIE'
           AND (CAST(:sucursal AS VARCHAR(32)) IS NULL OR COALESCE(c.idf_sucursal, '') = :sucursal))",
                         mes(desde), mes(hasta), sucursal);
  }
  // Returns the lines of an entry that closes the accounts from `desde` to `hasta` at the end of a month.
  std::vector<Line> cerrar_cuentas(int numero, const Text& desde = "1", const Text& hasta = "7") {
    std::vector<Line> lineas;
    const Saldos saldos = saldos_al_fin_del_mes(mes(numero));
    for (const SaldoDeCuenta& s : *saldos)
      if (s.cuenta >= desde && s.cuenta <= hasta && s.saldo != 0)
        lineas.push_back(
            {codigos_.emplace_back(s.id_cuenta_contable.text().toLatin1()).constData(), -s.saldo});
    return lineas;
  }

  void sucursales() {
    Connection& bd = oficina.otra_estacion();
    for (const char* sucursal : {"Centro", "Norte"})
      insert(bd, "sucursales",
             {{"id_sucursal", sucursal},
              {"idf_empresa", gs_id_empresa},
              {"sucursal", left(Text(sucursal), 1)},
              {"nombre", sucursal},
              {"activa", "S"}});
    bd.execute("UPDATE cuentas_contables SET idf_sucursal = 'Centro' WHERE cuenta IN ('401001', '601001')");
    bd.execute("UPDATE cuentas_contables SET idf_sucursal = 'Norte' WHERE cuenta = '601002'");
    ASSERT_FALSE(bd.commit());
  }

  void comparar(int numero, int nivel) {
    SCOPED_TRACE(QString("month %1, level %2").arg(numero).arg(nivel).toStdString());
    const std::vector<Field> respuestas{{"periodo_final", mes(numero)}, {"nivel", nivel}};
    const DataWindow& balance = pedir<wr_balance_general>(respuestas);
    EXPECT_EQ(balance.get(1, "compute_2"), balance.get(1, "compute_3"));
    EXPECT_GT(balance.get(1, "compute_2"), 0);
    if (nivel == 3) {
      EXPECT_EQ(balance.get(balance.find("cuenta", "301003"), "compute_pasivoycapital"), utilidad(1, numero));
    }

    const DataWindow& resultados = pedir<wr_estado_de_resultados>(respuestas);
    EXPECT_EQ(resultados.get(1, "compute_netames"), utilidad(numero, numero));
    EXPECT_EQ(resultados.get(1, "compute_netatotal"), utilidad(1, numero));
    const DataWindow& por_mes = pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}, {"nivel", nivel}});
    EXPECT_EQ(por_mes.get(1, numero == 1 ? "compute_1" : "un_" + string(Value(numero), "00").text()),
              utilidad(numero, numero));
    EXPECT_EQ(por_mes.get(1, "un_ano"), utilidad(1, 12));
    const DataWindow& flujo =
        pedir<wr_estado_de_flujo_de_efectivo>({{"periodo_inicio", mes(1)}, {"periodo_final", mes(numero)}});
    EXPECT_EQ(-flujo.get(1, "resultado"), utilidad(1, numero));

    for (const char* sucursal : {"Centro", "Norte"})
      EXPECT_EQ(pedir<wr_estado_de_resultados_sucursal>(
                    {{"periodo_final", mes(numero)}, {"nivel", nivel}, {"sucursal", sucursal}})
                    .get(1, "compute_netatotal"),
                utilidad(1, numero, sucursal));
  }

 private:
  std::deque<QByteArray> codigos_;  // `cerrar_cuentas()` returns pointers to these keys
};

}  // namespace

TEST_F(Estados, concuerdan_con_el_diario_y_entre_si) {
  write_entry(oficina.otra_estacion(), "CIE", "1", {2024, 12, 31}, {{"401001", 350000}, {"301003", -350000}});
  sucursales();
  const auto recorrer = [this] {
    for (const int numero : {1, 4, 12})
      for (const int nivel : {3, 2}) comparar(numero, nivel);
  };
  recorrer();
  for (int numero = 1; numero <= 4; ++numero) ASSERT_EQ(cerrar_mes(mes(numero)), 1);
  recorrer();
  ASSERT_EQ(abrir_mes(mes(2)), 1);
  recorrer();
}

TEST_F(Estados, se_imprimen_para_firmarlos) {
  const Field final{"periodo_final", mes(5)}, inicio{"periodo_inicio", mes(2)};
  const Field folio{"folio", 7}, fecha{"fecha_final", QDate(2024, 6, 15)};
  EXPECT_PAGE(pagina(pedir<wr_balance_general>({final, {"nivel", 2}, folio})), "balance_general.txt");
  EXPECT_PAGE(pagina(pedir<wr_libro_inventarios>({final, {"certificar", "N"}})), "libro_inventarios.txt");
  EXPECT_PAGE(pagina(pedir<wr_estado_de_resultados>({final, folio})), "estado_de_resultados.txt");
  EXPECT_PAGE(pagina(pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}, {"nivel", 2}})),
              "resultados_por_mes.txt");
  EXPECT_PAGE(pagina(pedir<wr_estado_de_flujo_de_efectivo>({inicio, final, folio, fecha})), "flujo.txt");
  EXPECT_PAGE(pagina(pedir<wr_estado_de_origen_y_aplicacion>({inicio, final})), "origen_y_aplicacion.txt");
}

TEST_F(Estados, los_origenes_llevan_la_actividad_de_cada_cuenta_a_la_hoja_electronica) {
  QStringList titulos;
  for (const ExportedField& campo : drawn_fields(
           pedir<wr_estado_de_origen_y_aplicacion>({{"periodo_inicio", mes(2)}, {"periodo_final", mes(5)}})))
    titulos << campo.heading;
  EXPECT_EQ(titulos.join(", "),
            "Cuenta, Nombre de la Cuenta, Variación, Origen, Aplicación, Actividad, Código de la actividad");
}

// New users often give all title accounts the same type, so a title is classified by the accounts below it.
TEST_F(Estados, un_titulo_es_de_la_clase_de_sus_cuentas) {
  Connection& bd = oficina.otra_estacion();
  const Field final{"periodo_final", mes(5)}, folio{"folio", 7};
  for (const char* tipo : {"0004", "0009", "0011"}) {
    SCOPED_TRACE(tipo);
    bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = :tipo WHERE uso_de_la_cuenta = 'T'", tipo);
    ASSERT_FALSE(bd.commit());
    EXPECT_PAGE(pagina(pedir<wr_balance_general>({final, {"nivel", 2}, folio})), "balance_general.txt");
    EXPECT_PAGE(pagina(pedir<wr_libro_inventarios>({final, {"certificar", "N"}})), "libro_inventarios.txt");
    EXPECT_PAGE(pagina(pedir<wr_estado_de_resultados>({final, folio})), "estado_de_resultados.txt");
    EXPECT_PAGE(pagina(pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}, {"nivel", 2}})),
                "resultados_por_mes.txt");
  }
  // Title accounts that have entries of their own must also get the class of the accounts below them.
  sucursales();
  write_entry(bd, "PDA", "T", {2024, 2, 1}, {{"201000", -30}, {"401000", -50}, {"101000", 80}});
  for (const Value& tipo : {Value("0004"), Value("0011"), null}) {
    bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = :tipo WHERE uso_de_la_cuenta = 'T'", tipo);
    ASSERT_FALSE(bd.commit());
    for (const int nivel : {3, 2}) comparar(4, nivel);
  }
}

TEST_F(Estados, sin_cuenta_para_la_utilidad_no_va_a_ninguna_otra) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0007' WHERE idf_tipo_de_cuenta = '0006'");
  for (const char* cuenta : {"900000", "999000", "999999"})
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", cuenta},
            {"idf_empresa", gs_id_empresa},
            {"idf_tipo_de_cuenta", "0018"},
            {"cuenta", cuenta},
            {"nombre", "Cuentas de orden"},
            {"uso_de_la_cuenta", QString(cuenta) == "999999" ? "O" : "T"},
            {"nivel_de_la_cuenta", QString(cuenta) == "999999"   ? 3
                                   : QString(cuenta) == "999000" ? 2
                                                                 : 1}});
  ASSERT_FALSE(bd.commit());
  for (const int nivel : {1, 2, 3}) {
    const DataWindow& balance = pedir<wr_balance_general>({{"periodo_final", mes(5)}, {"nivel", nivel}});
    EXPECT_EQ(balance.get(1, "compute_2"), balance.get(1, "compute_3"));
    for (int fila = 1; fila <= balance.row_count(); ++fila) {
      const Text nombre = balance.get(fila, "nombre_de_cuenta");
      const Value saldo = balance.get(fila, "saldo_anterior") + balance.get(fila, "cantidad");
      if (nombre == "Cuentas de orden" || nombre == utilidad_sin_cuenta) {
        EXPECT_EQ(saldo, nombre == utilidad_sin_cuenta ? -utilidad(1, 5) : Value(0));
      }
    }
    EXPECT_GT(balance.find("nombre_de_cuenta", utilidad_sin_cuenta), 0);
  }
}

// Old archives contain months without a date, and the program can't date all of them at its start. The income
// statement with a column for each month must show them, too.
TEST_F(Estados, un_mes_sin_fecha_tiene_su_columna) {
  oficina.otra_estacion().execute("UPDATE periodos_mensuales SET mes = NULL WHERE correlativo = 2");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const QString resultados =
      pagina(pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}, {"nivel", 2}}));
  EXPECT_TRUE(resultados.contains("Febrero")) << resultados.toStdString();
}

TEST_F(Estados, los_certificados_declaran_las_normas_de_la_empresa) {
  sucursales();
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE empresas SET normas_contables = 'la legislación guatemalteca'");
  ASSERT_FALSE(bd.commit());
  for (const DataWindow* resultados : {&pedir<wr_estado_de_resultados>({{"periodo_final", mes(5)}}),
                                       &pedir<wr_estado_de_resultados_sucursal>({{"periodo_final", mes(5)}})})
    EXPECT_TRUE(resultados->get(1, "compute_14").text().contains("se aplicó la legislación guatemalteca, y"));
}

TEST_F(Estados, un_grupo_suma_a_sus_empresas) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "grupos_de_empresas",
         {{"id_grupo_de_empresas", "G"}, {"nombre", "Grupo"}, {"nombre_largo", "Grupo El Roble"}});
  for (const char* empresa : {"0000000001", "otra"})
    insert(bd, "miembros_grupo_empresas",
           {{"idf_empresa", empresa}, {"idf_grupo_de_empresas", "G"}, {"es_miembro", "S"}});
  bd.execute("UPDATE empresas SET mascara_de_cuenta = '#-##-###' WHERE id_empresa = 'otra'");
  insert(bd, "cuentas_contables",
         {{"id_cuenta_contable", "su caja"},
          {"idf_empresa", "otra"},
          {"cuenta", "101001"},
          {"nombre", "Caja chica"},
          {"uso_de_la_cuenta", "O"},
          {"nivel_de_la_cuenta", 3}});
  write_entry(bd, "PDA", "de la otra", {2024, 1, 9}, {{"su caja", 250}},
              {{"idf_periodo_mensual", "ajeno-01"}});
  ASSERT_FALSE(bd.commit());

  // The other company has a single entry, in January. The group's balance must include it in January, and
  // also in May, as part of the opening balance.
  for (const int numero : {1, 5}) {
    const Text caja = "101001";
    const DataWindow& propia = pedir<wr_balance_de_saldos>({{"periodo_inicio", mes(numero)}});
    const Value sola = propia.get(propia.find("cuenta", caja), "saldo");
    const DataWindow& grupo =
        pedir<wr_balance_de_saldos_grupo_de_empresas>({{"periodo_inicio", mes(numero)}});
    const int fila = grupo.find("cuenta", caja);
    EXPECT_EQ(grupo.get(fila, "saldo"), sola + 250);
    EXPECT_EQ(grupo.get(fila, "nombre_de_la_cuenta"), "Caja general");
    EXPECT_EQ(grupo.get(1, "razon_social_de_la_empresa"), "Grupo El Roble");
  }

  bd.execute("UPDATE empresas SET mascara_de_cuenta = '#-####'");
  ASSERT_FALSE(bd.commit());
  const DataWindow& vacio = pedir<wr_balance_de_saldos_grupo_de_empresas>({});
  EXPECT_EQ(vacio.row_count(), 0);
  EXPECT_EQ(oficina.mensaje(), "Ninguna empresa del grupo tiene cuentas como las de la empresa actual.");
  EXPECT_FALSE(pagina(vacio).contains("Grupo El Roble")) << "it may be another group";
}

TEST_F(Estados, la_fecha_que_se_firma_no_es_la_del_flujo) {
  oficina.en_el_dialogo([](Ventana& dialogo) {
    EXPECT_EQ(dialogo.celda("t_fecha_final"), "Fecha del certificado:");
    dialogo.escribir("periodo_inicio", "Mayo").tecla(Key::Tab).escribir("fecha_final", "10/06/2024");
    dialogo.pulsar("Ejecutar el reporte");
  });
  const auto flujo = oficina.abrir<wr_estado_de_flujo_de_efectivo>();
  EXPECT_EQ(hoja(flujo).print_properties().document_name, "Estado de Flujo de Efectivo, " +
                                                              gs_nombre_empresa +
                                                              ", Mayo de 2024, Folio inicial 1, Certificar, "
                                                              "Fecha del certificado 10/06/2024");
}

TEST_F(Estados, unos_meses_o_unas_fechas_al_reves_se_dicen) {
  EXPECT_EQ(pedir<wr_estado_de_flujo_de_efectivo>({{"periodo_inicio", mes(5)}, {"periodo_final", mes(4)}})
                .row_count(),
            0);
  EXPECT_EQ(oficina.mensaje(), "El período final es anterior al período de inicio.");
  pedir<wr_listado_de_documentos>(
      {{"fecha_inicio", QDate(2024, 12, 31)}, {"fecha_final", QDate(2024, 1, 1)}});
  EXPECT_EQ(oficina.mensaje(), "La fecha final (01/01/2024) es anterior a la fecha inicial (31/12/2024).");
}

// An archive may contain an account type with an unknown class. The accounts of this type must count as
// expenses.
TEST_F(Estados, un_tipo_de_cuenta_de_otra_clase_es_de_gastos) {
  sucursales();
  Connection& bd = oficina.otra_estacion();
  bd.execute(
      "UPDATE tipos_de_cuenta SET clasificacion = 9 WHERE id_tipo_de_cuenta = "
      "(SELECT idf_tipo_de_cuenta FROM cuentas_contables WHERE id_cuenta_contable = '601001')");
  ASSERT_FALSE(bd.commit());
  for (const int nivel : {3, 2}) comparar(5, nivel);
}

// Two accounts may have the same code, here a bank and an expense. The bank's entries must not count as
// expenses.
TEST_F(Estados, un_banco_con_el_codigo_de_un_gasto_no_es_gasto) {
  oficina.otra_estacion().execute("UPDATE cuentas_contables SET cuenta = '601001' WHERE cuenta = '101002'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const DataWindow& resultados = pedir<wr_estado_de_resultados>({{"periodo_final", mes(5)}});
  const DataWindow& por_mes = pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}});
  EXPECT_EQ(resultados.get(1, "compute_netames"), por_mes.get(1, "un_05"));
}

TEST_F(Estados, cuentas_de_un_mismo_codigo_no_se_mezclan) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE cuentas_contables SET cuenta = '601001' WHERE cuenta = '601002'");
  bd.execute("UPDATE cuentas_contables SET cuenta = '101001' WHERE cuenta IN ('101002', '301003')");
  ASSERT_FALSE(bd.commit());
  const auto del_diario = [&](const char* desde, const char* hasta) {
    return oficina.valor(
        "SELECT SUM(cantidad) FROM detalles_de_diario JOIN documentos_contables "
        "ON id_documento_contable = idf_documento_contable "
        "WHERE idf_cuenta_contable BETWEEN :desde AND :hasta AND idf_periodo_mensual <= '2024-05'",
        desde, hasta);
  };
  const auto saldo = [](const DataWindow& estado, const char* cuenta, const char* del_mes) {
    const int fila = estado.find("id_cuenta_contable", cuenta);
    return estado.get(fila, "saldo_anterior") + estado.get(fila, del_mes);
  };
  const std::vector<Field> respuestas{{"periodo_final", mes(5)}, {"nivel", 3}};
  EXPECT_EQ(saldo(pedir<wr_estado_de_resultados>(respuestas), "601002", "cantidad"),
            del_diario("601002", "601002"));
  const DataWindow& balance = pedir<wr_balance_general>(respuestas);
  EXPECT_EQ(saldo(balance, "101002", "cantidad"), del_diario("101002", "101002"));
  EXPECT_EQ(saldo(balance, "301003", "cantidad"), del_diario("4", "7")) << "the profit isn't an asset";
  const DataWindow& saldos = pedir<wr_balance_de_saldos>({{"periodo_inicio", mes(5)}, {"nivel", 3}});
  EXPECT_EQ(saldos.get(saldos.find("id_cuenta_contable", "101002"), "saldo"), del_diario("101002", "101002"));
}

// Some offices close all accounts and open them again. No money moves then, so the statement of sources and
// uses of funds must not change.
TEST_F(Estados, los_saldos_que_se_abren_de_nuevo_no_son_origen_ni_aplicacion) {
  const auto del_banco = [&](int inicio, int final) {
    const DataWindow& estado = pedir<wr_estado_de_origen_y_aplicacion>(
        {{"periodo_inicio", mes(inicio)}, {"periodo_final", mes(final)}});
    return estado.get(estado.find("cuenta", "101002"), "variacion");
  };
  const Value de_marzo = del_banco(3, 3), de_dos_meses = del_banco(3, 4);
  Connection& bd = oficina.otra_estacion();
  std::vector<Line> lineas = cerrar_cuentas(3);
  write_entry(bd, "CIE", "1", {2024, 3, 31}, lineas, {{"secuencia_mes_fiscal", 1000}});
  for (Line& linea : lineas) linea.amount = -linea.amount;
  write_entry(bd, "APE", "1", {2024, 4, 1}, lineas, {{"secuencia_mes_fiscal", 1001}});
  // Another company's opening entry in March must change nothing.
  insert(bd, "documentos",
         {{"id_documento", "ajeno"}, {"idf_empresa", "otra"}, {"solo_cierre_y_apertura", "A"}});
  insert(bd, "periodos_mensuales",
         {{"id_periodo_mensual", "ajeno-03"}, {"idf_periodo_anual", "ajeno"}, {"correlativo", 3}});
  write_entry(bd, "ajeno", "1", {2024, 3, 31}, {}, {{"idf_periodo_mensual", "ajeno-03"}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(del_banco(3, 4), de_dos_meses);
  EXPECT_EQ(del_banco(3, 3), de_marzo);
  bd.execute("UPDATE documentos_contables SET idf_periodo_mensual = '2024-03' WHERE idf_documento = 'APE'");
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(del_banco(3, 3), de_marzo);
  bd.execute(
      "UPDATE documentos_contables SET idf_documento = 'CIE', estado_del_documento = '3', "
      "idf_documento_anulacion = 'CIE-1', idf_periodo_mensual = '2024-04' WHERE idf_documento = 'APE'");
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(del_banco(3, 4), de_dos_meses) << "opened with the reversal of what closed them";
}

// An entry that closes all accounts would leave only zeros in the statements, so they don't count it. They
// still include the distribution of the profit, and corrections that were entered after the closing.
TEST_F(Estados, el_cierre_de_todas_las_cuentas_no_deja_en_cero_el_balance) {
  const Field nivel{"nivel", 3}, final{"periodo_final", mes(12)}, inicio{"periodo_inicio", mes(1)};
  const auto estados = [&] {
    return pagina(pedir<wr_balance_general>({final, nivel})) + pagina(pedir<wr_libro_inventarios>({final})) +
           pagina(pedir<wr_estado_de_resultados>({final})) +
           pagina(pedir<wr_estado_de_origen_y_aplicacion>({inicio, final}));
  };
  Connection& bd = oficina.otra_estacion();
  int numero = 0;
  // Books an entry that closes the accounts from `desde` to `hasta`. If there is an account `contra`, the sum
  // of the closed balances is booked on it. If `desde` is "4", the entry distributes the profit, and also
  // settles a prepaid tax.
  const auto cerrar = [&](const Text& desde, const Text& hasta, const char* contra) {
    std::vector<Line> lineas = cerrar_cuentas(12, desde, hasta);
    Number suma;
    for (const Line& linea : lineas) suma -= linea.amount;
    if (contra) lineas.push_back({contra, suma});
    if (desde == "4") lineas.insert(lineas.end(), {{"101004", -10}, {"201003", 10}});
    lineas.push_back({"101003", null});  // a line without an amount, as in old books
    ++numero;
    write_entry(bd, "CIE", QByteArray::number(numero).constData(), {2024, 12, 31}, lineas,
                {{"secuencia_mes_fiscal", 1000 + numero}});
    ASSERT_FALSE(bd.commit());
  };
  const auto corregir = [&](const char* cual) {
    write_entry(bd, "PDA", cual, {2024, 12, 30}, {{"601001", 400}, {"101001", -400}},
                {{"secuencia_mes_fiscal", 1000 + ++numero}});
    ASSERT_FALSE(bd.commit());
  };
  corregir("antes");
  cerrar("4", "7", "301002");
  const QString antes = estados();
  EXPECT_FALSE(antes.isEmpty());
  cerrar("1", "4", nullptr);
  EXPECT_EQ(estados(), antes);

  // After the closing, the user enters a correction, distributes its loss, and closes all accounts once more.
  corregir("después");
  cerrar("4", "7", "301002");
  const QString corregido = estados();
  EXPECT_NE(corregido, antes);
  cerrar("1", "4", nullptr);
  EXPECT_EQ(estados(), corregido);
  const auto abrir = [&] {
    bd.execute("DELETE FROM documentos_contables WHERE idf_documento = 'CIE' AND numero NOT IN ('2', '5')");
    ASSERT_FALSE(bd.commit());
  };
  abrir();
  EXPECT_EQ(estados(), corregido);

  // An office may also close all accounts in several entries, for example first the assets and then the
  // others. Each entry is balanced on the same equity account. So already the first entry has lines on both
  // cash and equity, and the program takes it for the beginning of the closing.
  const std::vector<std::pair<Text, Text>> ordenes[] = {{{"1", "2"}, {"2", "4"}},
                                                        {{"101", "102"}, {"102", "2"}, {"2", "4"}},
                                                        {{"101", "102"}, {"2", "4"}, {"102", "2"}}};
  for (const auto& orden : ordenes) {
    SCOPED_TRACE(&orden - ordenes);
    for (const auto& [desde, hasta] : orden) cerrar(desde, hasta, "301003");
    EXPECT_EQ(estados(), corregido);
    abrir();
  }

  // The office closes all accounts before it distributes the profit, and then enters a large correction. The
  // statements must look as if no account were closed.
  EXPECT_FALSE(bd.execute_and_commit("DELETE FROM documentos_contables WHERE idf_documento = 'CIE'"));
  cerrar("1", "7", nullptr);
  write_entry(bd, "PDA", "mucho", {2024, 12, 30}, {{"401001", -90000}, {"101001", 90000}},
              {{"secuencia_mes_fiscal", 1000 + ++numero}});
  ASSERT_FALSE(bd.commit());
  const QString cerrado = estados();
  bd.execute("DELETE FROM documentos_contables WHERE idf_documento = 'CIE'");
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(cerrado, estados());
}

TEST_F(Estados, el_asiento_que_cierra_todas_las_cuentas_con_sus_resultados_se_abre_con_su_reversion) {
  const Field inicio{"periodo_inicio", mes(4)}, final{"periodo_final", mes(4)};
  const auto estados = [&] {
    return pagina(pedir<wr_balance_general>({final})) +
           pagina(pedir<wr_estado_de_origen_y_aplicacion>({inicio, final}));
  };
  const QString antes = estados();
  const std::vector<Line> cierre = cerrar_cuentas(3);
  std::vector<Line> apertura = cierre;
  for (Line& linea : apertura) linea.amount = -linea.amount;
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "CIE", "1", {2024, 3, 31}, cierre);
  write_entry(bd, "CIE", "2", {2024, 4, 1}, apertura,
              {{"estado_del_documento", "3"}, {"idf_documento_anulacion", "CIE-1"}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(estados(), antes);
}

// Some offices close all accounts in December, so that the closing month (the 13th) begins with balances of
// zero. Its balance sheet must still show what the company has.
TEST_F(Estados, el_mes_de_cierre_sigue_al_cierre_de_todas_las_cuentas) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "periodos_mensuales",
         {{"id_periodo_mensual", "cierre"},
          {"idf_periodo_anual", "2024"},
          {"correlativo", 13},
          {"nombre", "Cierre"},
          {"mes", QDate(2024, 12, 31)},
          {"periodo_abierto", "S"}});
  write_entry(bd, "PDA", "i", {2024, 12, 31}, {{"601001", 400}, {"101001", -400}},
              {{"idf_periodo_mensual", "cierre"}});
  bd.execute("UPDATE cuentas_contables SET es_cuenta_de_isr = 'E' WHERE cuenta = '101001'");
  ASSERT_FALSE(bd.commit());
  const auto activo = [&] {
    return pedir<wr_balance_general>({{"periodo_final", "cierre"}}).get(1, "compute_2");
  };
  const auto efectivo = [] { return f_saldo_inicial_efectivo(gs_id_empresa, "cierre", "cierre"); };
  const Value antes = activo(), con = efectivo();
  EXPECT_NE(antes, 0);
  std::vector<Line> lineas = cerrar_cuentas(12);
  write_entry(bd, "CIE", "1", {2024, 12, 31}, lineas);
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(activo(), antes);
  EXPECT_EQ(efectivo(), con);

  for (Line& linea : lineas) linea.amount = -linea.amount;
  write_entry(bd, "APE", "2", {2024, 12, 31}, lineas, {{"idf_periodo_mensual", "cierre"}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(activo(), antes) << "opened again in the closing month itself";
}

// The office closes all accounts, opens them again to move an amount to the right account, and closes them
// once more. The balance sheet must count each amount only once.
TEST_F(Estados, lo_que_se_abrio_para_corregirlo_no_cuenta_dos_veces) {
  Connection& bd = oficina.otra_estacion();
  int numero = 100;
  const auto anotar = [&](const char* tipo, std::vector<Line> lineas, int veces = 1,
                          const std::vector<Field>& mas = {}) {
    for (Line& linea : lineas) linea.amount = linea.amount * veces;
    std::vector<Field> campos{{"secuencia_mes_fiscal", ++numero}};
    campos.insert(campos.end(), mas.begin(), mas.end());
    const QString id =
        write_entry(bd, tipo, QByteArray::number(numero).constData(), {2024, 12, 31}, lineas, campos);
    EXPECT_FALSE(bd.commit());
    return id;
  };
  const std::vector<Line> saldos{{"101001", 500}, {"102001", 900}, {"301001", -1400}},
      corregidos{{"101001", 500}, {"101003", 900}, {"301001", -1400}};
  for (const bool con_apertura : {true, false}) {
    bd.execute("DELETE FROM documentos_contables");
    anotar("PDA", saldos);
    const QString cierre = anotar("CIE", saldos, -1);
    if (con_apertura) {
      anotar("APE", saldos);
    } else {
      const QString reversion =
          anotar("CIE", saldos, 1, {{"estado_del_documento", "3"}, {"idf_documento_anulacion", cierre}});
      bd.execute(
          "UPDATE documentos_contables SET idf_documento_anulacion = :reversion "
          "WHERE id_documento_contable = :cierre",
          Text(reversion), Text(cierre));
    }
    anotar("PDA", {{"101003", 900}, {"102001", -900}});
    anotar("CIE", corregidos, -1);
    EXPECT_EQ(pedir<wr_balance_general>({{"periodo_final", mes(12)}}).get(1, "compute_2"), 1400)
        << con_apertura;
  }
}

// A shop owns little but its inventory. At the end of the year, one entry books the whole inventory as costs,
// and another one books the goods that were counted. Neither may be taken for the closing of all accounts.
TEST_F(Estados, el_inventario_que_pasa_al_costo_no_es_un_cierre_de_todas_las_cuentas) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  const auto anotar = [&](const char* tipo, int numero, const std::vector<Line>& lineas) {
    write_entry(bd, tipo, QByteArray::number(numero).constData(), {2024, 12, 31}, lineas,
                {{"secuencia_mes_fiscal", 1000 + numero}});
  };
  anotar("PDA", 1, {{"101001", 10}, {"101005", 990}, {"301001", -1000}});
  anotar("CIE", 2, {{"501001", 990}, {"101005", -990}});
  anotar("CIE", 3, {{"101005", 800}, {"501001", -800}});
  ASSERT_FALSE(bd.commit());
  EXPECT_TRUE(cierre_total(mes(12)).empty());
}

// This company has only cash and capital. After both accounts have been closed, the user enters a correction.
// The program must still recognise the closing.
TEST_F(Estados, con_pocas_cuentas_tambien_se_corrige_despues_de_cerrarlas) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  write_entry(bd, "PDA", "1", {2024, 12, 1}, {{"101001", 900}, {"301001", -900}},
              {{"secuencia_mes_fiscal", 1}});
  write_entry(bd, "CIE", "2", {2024, 12, 31}, {{"101001", -900}, {"301001", 900}},
              {{"secuencia_mes_fiscal", 2}});
  write_entry(bd, "PDA", "3", {2024, 12, 31}, {{"101001", -40}, {"601001", 40}},
              {{"secuencia_mes_fiscal", 3}});
  ASSERT_FALSE(bd.commit());
  const std::vector<AsientoDeCierre> cierre = cierre_total(mes(12));
  ASSERT_EQ(cierre.size(), 1u);
  EXPECT_EQ(cierre[0].id_documento_contable, "CIE-2");

  // The user also closes the balances that the correction has left. The program must add this entry to the
  // closing.
  write_entry(bd, "CIE", "4", {2024, 12, 31}, {{"101001", 40}, {"601001", -40}},
              {{"secuencia_mes_fiscal", 4}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(cierre_total(mes(12)).size(), 2u);
}

// One entry closes cash, customers and suppliers, the other furniture, goods and old profits. The program
// must recognise both as the closing of all accounts.
TEST_F(Estados, todas_las_cuentas_se_cierran_tambien_en_dos_asientos_de_varias_cada_uno) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM detalles_de_diario");
  write_entry(bd, "PDA", "1", {2024, 12, 1},
              {{"101001", 500},
               {"101003", 200},
               {"102001", 900},
               {"101005", 100},
               {"201001", -300},
               {"301001", -1000},
               {"301002", -400}},
              {{"secuencia_mes_fiscal", 1}});
  write_entry(bd, "CIE", "2", {2024, 12, 31},
              {{"101001", -500}, {"101003", -200}, {"201001", 300}, {"301001", 400}},
              {{"secuencia_mes_fiscal", 2}});
  write_entry(bd, "CIE", "3", {2024, 12, 31},
              {{"102001", -900}, {"101005", -100}, {"301001", 600}, {"301002", 400}},
              {{"secuencia_mes_fiscal", 3}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(cierre_total(mes(12)).size(), 2u);
}

// Only the document type makes an entry a closing entry. So income statements leave out even a final
// inventory that was booked with this type, and the user is asked before he saves such an entry.
TEST_F(Estados, ningun_estado_de_resultados_cuenta_los_asientos_de_cierre) {
  Connection& bd = oficina.otra_estacion();
  const Field final{"periodo_final", mes(12)}, inicio{"periodo_inicio", mes(1)};
  const auto estados = [&] {
    return pagina(pedir<wr_estado_de_resultados>({final})) +
           pagina(pedir<wr_estado_de_resultados_acumulado>({{"ano", "2024"}})) +
           pagina(pedir<wr_estado_de_flujo_de_efectivo>({inicio, final}));
  };
  const QString sin_inventario = estados();
  write_entry(bd, "CIE", "inventario", {2024, 12, 31}, {{"101005", 900}, {"501001", -900}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(estados(), sin_inventario);
  bd.execute("UPDATE documentos_contables SET idf_documento = 'PDA' WHERE numero = 'inventario'");
  ASSERT_FALSE(bd.commit());
  EXPECT_NE(estados(), sin_inventario);
}

// The user distributes the profit in one or two entries, and then closes all accounts. The balance sheet must
// leave out only the last entry, even if the chart marks sales as cash by mistake.
TEST_F(Estados, la_utilidad_queda_repartida_aunque_despues_se_cierren_todas_las_cuentas) {
  const std::vector<std::vector<Line>> repartos[] = {
      // One entry distributes the profit and settles a prepaid tax, so only cash and equity keep a balance.
      {{{"401001", 3000}, {"101004", -500}, {"301002", -2500}}},
      // First the profit moves to its own account, then to taxes and to the profits of earlier years.
      {{{"401001", 3000}, {"301003", -3000}},
       {{"301003", 3000}, {"101004", -500}, {"201003", -200}, {"301002", -2300}}},
      // The second entry makes the whole profit a debt to the owners.
      {{{"401001", 3000}, {"301003", -3000}}, {{"301003", 3000}, {"201003", -3000}}}};
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE cuentas_contables SET es_cuenta_de_isr = 'E' WHERE cuenta = '401001'");
  const auto balance = [&] {
    return pagina(pedir<wr_balance_general>({{"periodo_final", mes(12)}, {"nivel", 3}}));
  };
  int numero = 0;
  const auto anotar = [&](const char* tipo, const std::vector<Line>& lineas) {
    write_entry(bd, tipo, QByteArray::number(++numero).constData(), {2024, 12, 31}, lineas,
                {{"secuencia_mes_fiscal", numero}});
    ASSERT_FALSE(bd.commit());
  };
  for (const auto& reparto : repartos) {
    bd.execute("DELETE FROM documentos_contables");
    anotar("PDA", {{"101001", 2600}, {"101004", 500}, {"301002", -100}, {"401001", -3000}});
    for (const std::vector<Line>& lineas : reparto) anotar("CIE", lineas);
    EXPECT_TRUE(cierre_total(mes(12)).empty());
    const QString repartida = balance();
    anotar("CIE", cerrar_cuentas(12));
    EXPECT_EQ(balance(), repartida);
  }
}

// An account without a type counts as an asset. The profit of a year can be booked to such an account,
// because some charts have old losses among the assets. The income statement must leave out this closing
// entry, too.
TEST_F(Estados, un_ano_tambien_se_cierra_contra_una_cuenta_sin_tipo) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE cuentas_contables SET idf_tipo_de_cuenta = NULL WHERE cuenta = '301002'");
  write_entry(bd, "CIE", "1", {2024, 12, 31}, {{"401001", 350000}, {"301002", -350000}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& resultados = pedir<wr_estado_de_resultados>({{"periodo_final", mes(12)}});
  EXPECT_EQ(resultados.get(1, "compute_netatotal"), utilidad(1, 12));
}

// The user reverses the entry that distributed the profit, and enters another one. If the program took the
// reversal for an opening entry, the statement would leave it out, and show too large a change.
TEST_F(Estados, un_cierre_anual_revertido_no_abre_las_cuentas) {
  Connection& bd = oficina.otra_estacion();
  write_entry(bd, "CIE", "1", {2024, 3, 31}, {{"401001", 5000}, {"101004", -500}, {"301002", -4500}});
  write_entry(bd, "CIE", "2", {2024, 4, 1}, {{"401001", -5000}, {"101004", 500}, {"301002", 4500}},
              {{"estado_del_documento", "3"}, {"idf_documento_anulacion", "CIE-1"}});
  write_entry(bd, "CIE", "3", {2024, 5, 31}, {{"401001", 7000}, {"301002", -7000}});
  ASSERT_FALSE(bd.commit());
  const DataWindow& estado =
      pedir<wr_estado_de_origen_y_aplicacion>({{"periodo_inicio", mes(4)}, {"periodo_final", mes(5)}});
  EXPECT_EQ(estado.get(estado.find("cuenta", "301002"), "variacion"), -2500);
}

TEST_F(Estados, sin_movimiento_lo_dicen) {
  oficina.otra_estacion().execute("DELETE FROM detalles_de_diario");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  EXPECT_EQ(pedir<wr_estado_de_flujo_de_efectivo>({}).row_count(), 0);
  EXPECT_EQ(oficina.mensaje(),
            "Fuera del efectivo, ninguna cuenta del balance tuvo movimiento en esos meses.");
  EXPECT_EQ(pedir<wr_balance_general>({{"periodo_final", mes(5)}}).get(1, "compute_2"), 0);

  oficina.otra_estacion().execute("DELETE FROM cuentas_contables WHERE cuenta >= '4'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  EXPECT_EQ(pedir<wr_estado_de_resultados>({{"periodo_final", mes(5)}}).row_count(), 0);
  EXPECT_EQ(oficina.mensaje(), "La empresa no tiene cuentas de ingresos, costos ni gastos.");
}

TEST_F(Estados, un_error_se_dice_una_sola_vez) {
  oficina.otra_estacion().execute("DROP TABLE saldos_mensuales");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  const std::vector<Field> meses{{"periodo_inicio", mes(2)}, {"periodo_final", mes(5)}};
  EXPECT_EQ(pedir<wr_estado_de_flujo_de_efectivo>(meses).row_count(), 0);
  EXPECT_EQ(oficina.mensaje().titulo, "Error de base de datos");
}
