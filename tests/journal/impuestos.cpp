// The lines that the program writes for the total, for every kind of document.
#include "app/conexiones.h"
#include "tests/journal/con_impuestos.h"
#include "tests/support/failing_statement.h"

namespace {

class Impuestos : public ConImpuestos {};

}  // namespace

TEST_F(Impuestos, cada_documento_se_contabiliza_al_centavo_por_mucho_que_se_corrija) {
  const struct {
    const char *tipo, *nit, *total;
    Campos reparto;
    const char *retencion, *asiento, *tasa_isr = "5";
  } casos[] = {
      // Sales, and their credit and debit notes. With the type ISR, the company also books its own income
      // tax, if a rate is set for it.
      {"VEN", "CF", "112", {}, "0.00", "101003 112.00, 201002 -12.00, 401001 -100.00"},
      {"NCV", "5-5", "112", {}, "0.00", "101003 -112.00, 201002 12.00, 401001 100.00"},
      {"NDV", "5-5", "112", {}, "0.00", "101003 112.00, 201002 -12.00, 401001 -100.00"},
      {"ISR",
       "CF",
       "112",
       {},
       "5.00",
       "101003 112.00, 201002 -12.00, 601002 5.00, 201003 -5.00, 401001 -100.00"},
      {"ISR", "CF", "112", {}, "0.00", "101003 112.00, 201002 -12.00, 401001 -100.00", nullptr},
      {"RET", "CF", "112", {}, "5.00", "101003 107.00, 201002 -12.00, 201003 5.00, 401001 -100.00"},
      // A sale that is exported, and one that contains an export of 100.00 and another tax of 12.00.
      {"VEN",
       "CF",
       "1232",
       {{"exportaciones", "1232"}, {"bienes", "0"}},
       "0.00",
       "101003 1232.00, 401001 -1232.00"},
      {"VEN",
       "CF",
       "1232",
       {{"otros_impuestos", "12"}, {"exportaciones", "100"}, {"bienes", "1120"}},
       "0.00",
       "101003 1232.00, 201002 -120.00, 401001 -1112.00"},

      // Purchases in cash and on credit, from suppliers with and without a rate of withheld tax. "5-P" is a
      // small taxpayer.
      {"CON", "CF", "33.33", {}, "0.00", "101001 -33.33, 101004 3.57, 101005 29.76"},
      // This supplier has a rate of withheld tax, but the type CON has no account for it, so nothing is
      // withheld.
      {"CON", "5-5", "112", {}, "0.00", "101001 -112.00, 101004 12.00, 101005 100.00"},
      {"COI", "5-5", "112", {}, "5.00", "101001 -107.00, 101004 12.00, 201003 -5.00, 101005 100.00"},
      {"CRE", "0-0", "1120", {}, "0.00", "201001 -1120.00, 101004 120.00, 101005 1000.00"},
      {"CRE", "5-5", "112", {}, "5.00", "201001 -107.00, 101004 12.00, 201003 -5.00, 101005 100.00"},
      {"CRE", "5-P", "100", {}, "5.00", "201001 -95.00, 201003 -5.00, 101005 100.00"},
      {"NCC", "5-5", "112", {}, "5.00", "201001 107.00, 101004 -12.00, 201003 5.00, 101005 -100.00"},
      {"NDC", "5-5", "112", {}, "5.00", "201001 -107.00, 101004 12.00, 201003 -5.00, 101005 100.00"},
      // The next three cases are fuel (ten gallons), an import, and a purchase that is partly exempt.
      {"CON",
       "CF",
       "1000",
       {{"galoness", "10"}, {"bienes", "0"}, {"combustibles", "953"}},
       "0.00",
       "101001 -1000.00, 101004 102.11, 101005 897.89"},
      {"CON",
       "CF",
       "112",
       {{"importaciones", "112"}, {"bienes", "0"}},
       "0.00",
       "101001 -112.00, 101004 12.00, 101005 100.00"},
      {"CRE",
       "5-5",
       "612",
       {{"exportaciones", "500"}, {"bienes", "112"}},
       "5.00",
       "201001 -607.00, 101004 12.00, 201003 -5.00, 101005 600.00"},

      // A VAT of 1 cent isn't booked, but a withheld tax of 1 cent is.
      {"CON", "CF", "0.13", {}, "0.00", "101001 -0.13, 101005 0.13"},
      {"CON", "CF", "0.14", {}, "0.00", "101001 -0.14, 101004 0.02, 101005 0.12"},
      {"CRE", "5-5", "0.10", {}, "0.00", "201001 -0.10, 101005 0.10"},
      {"CRE", "5-5", "0.11", {}, "0.01", "201001 -0.10, 201003 -0.01, 101005 0.11"},

      {"CHQ", "5-5", "500", {}, "0.00", "101002 -500.00, 201001 500.00"},
  };
  Connection& otra = oficina.otra_estacion();
  for (const auto& caso : casos) {
    SCOPED_TRACE(std::string(caso.tipo) + ' ' + caso.nit + ' ' + caso.total);
    const Value tasa_isr = caso.tasa_isr ? Value(caso.tasa_isr) : null;
    EXPECT_EQ(otra.execute("UPDATE empresas SET tasa_isr = :tasa", tasa_isr), 1);
    EXPECT_FALSE(otra.commit());
    Ventana hoja = abrir(caso.tipo);
    hoja.tecla(Key::F4).escribir("nit", caso.nit);
    total(hoja, caso.total);
    if (!caso.reparto.empty()) repartir(hoja, caso.reparto);
    EXPECT_STREQ(qPrintable(asiento(hoja)), caso.asiento);
    EXPECT_EQ(hoja.celda("retencion_isr"), QString(caso.retencion));

    Number aparte;
    for (const char* campo : {"otros_impuestos", "importaciones", "exportaciones"})
      aparte += hoja->findChild<DataWindow*>("dw_1")->get(1, campo);
    for (const char* otro : {"98765.43", "0.01", "0", "7", caso.total})
      if (aparte == 0 || (Number(caso.total) != aparte && Number(otro) > aparte))
        total(hoja, otro);
      else
        hoja.escribir("valor", otro).tecla(Key::Enter);  // the user isn't asked for a VAT column
    EXPECT_STREQ(qPrintable(asiento(hoja)), caso.asiento) << "corrected";
    EXPECT_EQ(hoja.celda("retencion_isr"), QString(caso.retencion)) << "corrected";
  }
}

TEST_F(Impuestos, un_total_menor_que_su_parte_exenta_no_lleva_iva_y_conserva_el_reparto) {
  Ventana hoja = abrir("CON").tecla(Key::F4);
  total(hoja, "1000");
  repartir(hoja, {{"galoness", "10"}, {"exportaciones", "100"}, {"bienes", "853"}});
  hoja.escribir("valor", "100").tecla(Key::Enter);
  EXPECT_EQ(asiento(hoja), "101001 -100.00, 101005 100.00");
  total(hoja, "1000");
  EXPECT_EQ(asiento(hoja), "101001 -1000.00, 101004 91.39, 101005 908.61");
  for (const auto& [campo, queda] :
       Campos{{"otros_impuestos", "47.00"}, {"exportaciones", "100.00"}, {"bienes", "853.00"}})
    EXPECT_EQ(hoja.celda(campo), queda) << campo;
}

TEST_F(Impuestos, un_total_menor_que_sus_partes_no_se_guarda) {
  Ventana hoja = abrir("CON").tecla(Key::F4);
  total(hoja, "500");
  repartir(hoja, {{"exportaciones", "440"}, {"bienes", "60"}});
  hoja.escribir("valor", "100");
  hoja.tecla(Key::F11);
  EXPECT_EQ(
      oficina.mensaje(),
      "El total no alcanza para lo que tiene de exento, importaciones y otros impuestos. F2 lo distribuye "
      "de nuevo.");
  hoja.teclear("440");  // the cursor is in the total
  responder(Key::Enter);
  hoja.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
}

// The total of a fuel purchase belongs in two columns of the VAT book: one for the fuel, one for the tax on
// fuel. So the user presses F2 in the total, and divides it in a dialog. The program must not also ask him
// for a single column for the whole total.
TEST_F(Impuestos, f2_en_un_total_recien_tecleado_no_pregunta_la_columna) {
  Ventana hoja = abrir("CON").tecla(Key::F4);
  hoja.clic("valor").teclear("383");
  oficina.en_el_dialogo([](Ventana& iva) {
    EXPECT_EQ(iva.celda("compute_pendiente"), "383.00");
    iva.escribir("galoness", "10").clic("combustibles").tecla(Key::Multiply).tecla(Key::Divide);
  });
  hoja.tecla(Key::F2).teclear("Para el camión").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("comentario"), "Para el camión") << "the entry goes on behind the total";
  EXPECT_EQ(asiento(hoja), "101001 -383.00, 101004 36.00, 101005 347.00");
  EXPECT_EQ(hoja.celda("combustibles"), "336.00");

  // The cursor also moves on if the user only moves an amount to another VAT column.
  oficina.en_el_dialogo([](Ventana& iva) {
    iva.escribir("combustibles", "0").clic("bienes").tecla(Key::Multiply).tecla(Key::Divide);
  });
  hoja.clic("valor").tecla(Key::F2).teclear("Para la planta").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("bienes") + " " + hoja.celda("comentario"), "336.00 Para la planta");

  // If the user cancels the dialog that divides the total, he chooses a single VAT column.
  hoja.escribir("valor", "112");
  oficina.en_el_dialogo([](Ventana& iva) { iva.tecla(Key::Esc); });
  responder(Key::Add);
  hoja.tecla(Key::F2);
  EXPECT_EQ(hoja.celda("servicios"), "65.00");
}

// If the user changes the total in the dialog that divides it, the journal lines are calculated again, even
// if the taxed part of the total stays the same.
TEST_F(Impuestos, un_total_escrito_en_la_distribucion_se_contabiliza) {
  const struct {
    Campos reparto;
    const char* asiento;
  } casos[] = {
      {{{"valor", "100"}, {"exportaciones", "100"}}, "101001 -100.00, 101005 100.00"},
      {{{"valor", "212"}, {"combustibles", "112"}}, "101001 -212.00, 101004 12.00, 101005 200.00"},
      {{{"valor", "222"}, {"otros_impuestos", "10"}}, "101001 -222.00, 101004 12.00, 101005 210.00"},
  };
  Ventana hoja = abrir("CON").tecla(Key::F4);
  for (const auto& [reparto, asiento] : casos) {
    repartir(hoja, reparto);
    EXPECT_STREQ(qPrintable(this->asiento(hoja)), asiento);
  }
}

TEST_F(Impuestos, una_exportacion_distribuida_con_f2_no_lleva_linea_de_iva) {
  Ventana hoja = abrir("VEN").tecla(Key::F4);
  hoja.clic("valor").teclear("100");
  oficina.en_el_dialogo([](Ventana& iva) { iva.escribir("exportaciones", "100").tecla(Key::Divide); });
  hoja.tecla(Key::F2);
  EXPECT_EQ(lineas(hoja).join(", "), "101003 100.00, 401001 -100.00");
  Ventana nota = abrir("NCV").tecla(Key::F4);
  total(nota, "100");
  repartir(nota, {{"exportaciones", "100"}, {"bienes", "0"}});
  EXPECT_EQ(nota.celda("t_exportaciones"), "Exportac:");
  nota.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("detalles_de_diario"), 2) << "none without an amount";
}

// If the user corrects the total of an export, the whole new total is an export. Otherwise there would be VAT
// on the difference.
TEST_F(Impuestos, lo_que_no_lleva_iva_tampoco_lo_lleva_corregido) {
  const auto corregir = [](Ventana& hoja, const char* valor) {
    hoja.escribir("valor", valor).tecla(Key::Enter);  // the user isn't asked for a VAT column
  };
  Ventana hoja = abrir("VEN").tecla(Key::F4).escribir("nit", "CF");
  total(hoja, "50000");
  repartir(hoja, {{"exportaciones", "50000"}, {"bienes", "0"}});
  for (const char* valor : {"5", "0", "52000"}) corregir(hoja, valor);
  EXPECT_EQ(asiento(hoja), "101003 52000.00, 401001 -52000.00");
  EXPECT_EQ(hoja.celda("exportaciones"), "52,000.00");
  hoja.clic("valor").teclear("53000");
  oficina.en_el_dialogo([](Ventana& iva) { iva.tecla(Key::Esc); });
  hoja.tecla(Key::F2);
  EXPECT_EQ(hoja.celda("exportaciones"), "53,000.00");

  // If the total has several parts, the user says which one changes, or cancels the correction.
  repartir(hoja, {{"exportaciones", "52000"}, {"otros_impuestos", "1000"}});
  oficina.en_el_dialogo([](Ventana& iva) { iva.tecla(Key::Esc); });
  corregir(hoja, "54000");
  hoja.tecla(Key::Esc);
  EXPECT_EQ(hoja.celda("valor"), "53,000.00");
  oficina.en_el_dialogo([](Ventana& iva) {
    EXPECT_EQ(iva.celda("compute_pendiente"), "1,000.00");
    iva.escribir("exportaciones", "53000").tecla(Key::Divide);
  });
  corregir(hoja, "54000");
  EXPECT_EQ(hoja.tecla(Key::F11).celda("valor"), "54,000.00");
  EXPECT_EQ(asiento(hoja), "101003 54000.00, 401001 -54000.00");
  EXPECT_EQ(oficina.filas("documentos_contables"), 1);
}

TEST_F(Impuestos, una_nota_de_credito_no_lleva_signo_menos) {
  for (const char* tipo : {"NCV", "NCC"}) {
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("nit", "CF").escribir("numero", "7");
    hoja.escribir("valor", "-112").tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(), "Una nota de crédito ya resta: su valor se escribe sin el signo menos.");
    EXPECT_EQ(asiento(hoja), "");
    responder(Key::Enter);
    hoja.teclear("112").tecla(Key::F11);
  }
  EXPECT_EQ(oficina.filas("documentos_contables WHERE valor = 112"), 2);
}

TEST_F(Impuestos, lo_retenido_se_ve_en_cuanto_lo_hay) {
  Connection& otra = oficina.otra_estacion();
  EXPECT_EQ(otra.execute("UPDATE documentos SET usa_isr = '0' WHERE id_documento = 'CRE'"), 1);
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "5-5").tecla(Key::Enter);
  const auto tasa = [&] { return hoja->findChild<DataWindow*>("dw_1")->place_of(1, "tasa_de_cambio").x(); };
  const int sola = tasa();
  total(hoja, "112");
  EXPECT_GT(tasa(), sola) << "its neighbour makes room";
}

// The VAT column of the party's last document of this type is proposed. A new party gets the column of the
// type's last document, but never fuel.
TEST_F(Impuestos, la_columna_que_se_propone_es_la_del_ultimo_documento) {
  const struct {
    const char *tipo, *nit;
    int tecla;
    const char* columna;
  } pasos[] = {{"CON", "0-0", Key::Subtract, "bienes"},    {"CON", "5-5", Key::Multiply, "combustibles"},
               {"CON", "CF", Key::Enter, "bienes"},        {"CON", "0-0", Key::Add, "servicios"},
               {"NCC", "0-0", Key::Subtract, "bienes"},    {"CON", "5-P", Key::Enter, "servicios"},
               {"CON", "5-5", Key::Enter, "combustibles"}, {"CON", "CF", Key::Enter, "bienes"},
               {"NDC", "0-0", Key::Enter, "servicios"}};
  // These documents were stored before the program started, so the proposed column must come from the
  // database.
  write_entry(oficina.otra_estacion(), "NDC", "1", {2024, 5, 3}, {}, {{"idf_nit", "CF"}, {"servicios", 100}});
  write_entry(
      oficina.otra_estacion(), "CON", "1", {2024, 5, 3}, {},
      {{"idf_nit", "5-5"}, {"valor", 0}, {"estado_del_documento", "2"}, {"fecha_de_operacion", now()}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  int numero = 2;
  for (const auto& [tipo, nit, tecla, columna] : pasos) {
    SCOPED_TRACE(std::string(tipo) + ' ' + nit);
    Ventana hoja =
        abrir(tipo).tecla(Key::F4).escribir("nit", nit).escribir("numero", QString::number(++numero));
    responder(tecla);
    hoja.escribir("valor", "112").tecla(Key::Enter).tecla(Key::F11);
    EXPECT_EQ(hoja.celda(columna), "112.00");
    EXPECT_EQ(oficina.filas("documentos_contables"), numero);
  }
}

TEST_F(Impuestos, y_donde_esta_el_documento_que_se_corrige) {
  Ventana hoja = abrir("CON").tecla(Key::F4);
  responder(Key::Multiply);
  hoja.escribir("valor", "112").tecla(Key::Enter);
  Ventana otra = abrir("CON").tecla(Key::F4);
  total(otra, "50");
  responder(Key::Enter);
  hoja.escribir("valor", "224").tecla(Key::Enter);
  EXPECT_EQ(hoja.celda("combustibles"), "224.00");
}

// If the tax rates can't be read, the total is refused: otherwise a purchase would be booked without taxes.
TEST_F(Impuestos, sin_las_tasas_no_se_acepta_el_total) {
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "5-5").tecla(Key::Enter);
  hoja.clic("valor").teclear("1120");
  {
    const FailingStatement falla(conexionbd.of_bd(), 1);
    hoja.tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
    EXPECT_EQ(asiento(hoja), "");
    EXPECT_EQ(hoja.celda("bienes"), "0.00");
  }
  responder(Key::Subtract);
  hoja.tecla(Key::Enter);
  EXPECT_EQ(asiento(hoja), "201001 -1070.00, 101004 120.00, 201003 -50.00, 101005 1000.00");
}

TEST_F(Impuestos, un_ano_sin_tasa_no_lleva_iva) {
  Connection& otra = oficina.otra_estacion();
  EXPECT_EQ(otra.execute("UPDATE periodos_anuales SET tasa_de_iva = NULL"), 1);
  EXPECT_FALSE(otra.commit());
  Ventana hoja = abrir("CON").tecla(Key::F4);
  total(hoja, "1120");
  EXPECT_EQ(asiento(hoja), "101001 -1120.00, 101005 1120.00");
}

TEST_F(Impuestos, una_linea_con_cuenta_y_sin_cantidad_es_del_usuario) {
  Ventana hoja = abrir("CON").tecla(Key::F4);
  hoja.linea("601001");
  total(hoja, "112");
  EXPECT_EQ(hoja.celda("cuenta", 1), "6-01-001");
  EXPECT_EQ(asiento(hoja), "101001 -112.00, 101004 12.00, 101005 100.00");
}
