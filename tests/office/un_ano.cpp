// A year in one office, through the windows: from the first start of the program to the year that follows.
#include "tests/office/un_ano.h"

// Each step goes on with the books that the steps before it left, and most begin in El Roble, so a
// step that changes the company ends by changing back. Ana works up to the closing; the
// administrator then deletes El Roble twice and brings it back, once from a backup and once from
// an exported file.
TEST_F(UnAno, en_la_oficina) {
  abren_la_oficina();
  preparan_el_roble();
  copian_para_las_demas();
  anotan_el_ano_del_roble();
  anotan_lo_que_solo_hay_en_junio();
  anotan_el_de_las_demas();
  corrigen_un_mes_cerrado();
  concilian_el_banco();
  cierran_el_ano();
  salir();

  entrar("admin", clave, roble);
  // Printed after the last change to the books and before the first deletion. Both ways of
  // recovery are compared with these same pages.
  const Paginas antes = reportes(respuestas);
  borran_y_recuperan_el_roble();
  imprimen_lo_mismo(antes);
  llevan_el_roble_a_otra_oficina();
  imprimen_lo_mismo(antes);
  salir();
}

// El Roble must be open, since the answers name its customer and its bank's account. A report that
// wasn't in the menu before makes at() throw, which fails the test.
void UnAno::imprimen_lo_mismo(const Paginas& antes) {
  // As std::string: then a failure shows only the lines that differ.
  for (const auto& [opcion, pagina] : reportes(respuestas))
    EXPECT_EQ(pagina.toStdString(), antes.at(opcion).toStdString()) << opcion.toStdString();
}

void UnAno::anotan_el_ano_del_roble() {
  Ventana diario = abrir_diario(mes(1), "APE");
  // The type adds the line of 45,000 for the bank, so debits and credits are both 100,000.
  anotar(diario, {{"Fecha", fecha(1, 1)}, {"Descripción", "Asiento de apertura"}, {"Valor", "45000"}},
         {{"101001", "5000", ""}, {"101005", "50000", ""}, {"301001", "", "100000"}});
  diario.cerrar();

  // Each month adds nine documents, and later steps count on their amounts. The bank gains 10,000
  // and pays 5,000, the cost is 8,000, and rent and wages are 5,000. Over the year this gives the
  // 96,000 and 60,000 in cierran_el_ano.
  for (int m = 1; m <= 12; ++m) {
    diario = abrir_diario(mes(m), "VEN");
    for (const char* sucursal : {"1", "10"}) {
      reportar_en(Key::Subtract);
      // Both branches use the same number, and the series tells them apart. The amount grows by
      // 112 a month: January has 11,312, or 10,100 without VAT. Two branches sell 255,600 in the
      // year, and twelve returns of 100 leave 254,400.
      anotar(diario, {{"Fecha", fecha(10, m)},
                      {"NIT", "576937-K"},
                      {"Serie", sucursal},
                      {"Numero", QString::number(100 + m)},
                      {"Descripción", "Ventas"},
                      {"Valor", QString::number(11200 + 112 * m)},
                      {"Sucursal", sucursal}});
    }
    cambiar_tipo(diario, "COM");
    for (const char* nit : {"576937-K", "998877-7"}) {
      reportar_en(Key::Subtract);
      anotar(diario, {{"Fecha", fecha(12, m)},
                      {"NIT", nit},
                      {"Serie", "C"},
                      {"Numero", QString::number(m)},
                      {"Descripción", "Mercaderías"},
                      {"Valor", "5600"},
                      {"Sucursal", "1"}});
    }
    cambiar_tipo(diario, "CHE");
    // The first element names the type std::tuple, so the second can be written in plain braces. A
    // cheque's type has no complement, so the account that it pays is passed as a line of its own.
    for (const auto& [librado, valor, cuenta] :
         {std::tuple("Inmobiliaria Zona 1", "2000", "601002"), {"Pedro Tzoc", "3000", "601001"}})
      anotar(diario,
             {{"Fecha", fecha(15, m)}, {"Librado", librado}, {"Descripción", "Pago"}, {"Valor", valor}},
             {{cuenta, valor, ""}});
    cambiar_tipo(diario, "DEP");
    anotar(diario,
           {{"Fecha", fecha(20, m)}, {"NIT", "576937-K"}, {"Descripción", "Abono"}, {"Valor", "10000"}});
    cambiar_tipo(diario, "NCV");
    reportar_en(Key::Subtract);
    anotar(diario, {{"Fecha", fecha(25, m)},
                    {"NIT", "576937-K"},
                    {"Numero", QString::number(m)},
                    {"Descripción", "Devolución"},
                    {"Valor", "112"},
                    {"Sucursal", "1"}});
    cambiar_tipo(diario, "PDA");
    anotar(diario, {{"Fecha", fecha(31, m)}, {"Descripción", "Costo de lo vendido"}, {"Valor", "8000"}},
           {{"501001", "8000", ""}, {"101005", "", "8000"}});
    diario.cerrar();
  }
}

// June also has fuel, goods returned to the supplier, and an invoice that was never handed out.
void UnAno::anotan_lo_que_solo_hay_en_junio() {
  // All three documents carry the series "J", which sets them apart from the monthly ones, and no
  // branch.
  const auto documento = [this](const char* numero, const char* descripcion, const char* valor) {
    return Campos{{"Fecha", fecha(30, 6)}, {"NIT", "576937-K"},          {"Serie", "J"},
                  {"Numero", numero},      {"Descripción", descripcion}, {"Valor", valor}};
  };
  Ventana diario = abrir_diario(mes(6), "COM");
  reportar_en(Key::Multiply);
  anotar(diario, documento("1", "Gasolina", "560"));
  cambiar_tipo(diario, "NCC");
  reportar_en(Key::Subtract);
  anotar(diario, documento("2", "Mercaderías devueltas", "1120"));
  cambiar_tipo(diario, "VEN");
  reportar_en(Key::Subtract);
  anotar(diario, documento("3", "Venta que no se hizo", "2240"));
  // The answer is laid ready before the button that asks for it. The voided invoice adds nothing
  // to the year's sales, so the profit in cierran_el_ano leaves it out.
  oficina.elegir("Si");
  diario.pulsar("Anulación por reducción cero").tecla(Key::F11);
  EXPECT_EQ(diario.celda("compute_estado"), "ANULADO   Reducción a cero");
  diario.cerrar();
}

void UnAno::anotan_el_de_las_demas() {
  // El Cedro's fiscal year runs from July, mes(7), to next June, mes(18); La Esquina's is the
  // calendar year.
  for (const auto& [empresa, primer_mes] : {std::pair(cedro, 7), {esquina, 1}}) {
    cambiar_a(empresa);
    for (int m = primer_mes; m < primer_mes + 12; ++m) {
      Ventana diario = abrir_diario(mes(m), "VEN");
      // Sales of La Esquina have no relation to VAT, so there is no column to choose.
      if (empresa == cedro) reportar_en(Key::Subtract);
      anotar(diario, {{"Fecha", fecha(31, m)},
                      {"NIT", "CF"},
                      {"Numero", QString::number(m)},
                      {"Descripción", "Ventas del mes"},
                      {"Valor", "2240"}});
      cambiar_tipo(diario, "PDA");
      anotar(diario, {{"Fecha", fecha(31, m)}, {"Descripción", "Sueldos"}, {"Valor", "900"}},
             {{"601001", "900", ""}, {"101001", "", "900"}});
      diario.cerrar();
    }
  }
  cambiar_a(roble);
}

// In May they learn that the cheque of March paid the landlord's work, not his rent.
void UnAno::corrigen_un_mes_cerrado() {
  // With April closed, reopening March opens both months. The correction is made in March, and
  // both are closed again below.
  cerrar_hasta(mes(4));
  reabrir(mes(3));
  Ventana diario = abrir_diario(mes(3), "CHE");
  oficina.elegir("Inmobiliaria Zona 1").elegir("Si");
  // The second line is the rent, which goes away; the bank's line stays. The new line for wages
  // has the same 2,000, so the cheque still balances.
  diario.pulsar("Recuperar").clic("debe", 2).pulsar("Eliminar detalle contable");
  diario.linea("601001").debe("2000");
  diario.tecla(Key::F11).cerrar();
  cerrar_hasta(mes(4));
  // 11,000 is what wages come to before April: three months of 3,000 and the 2,000 moved from the
  // rent. Without the correction it would be 9,000.
  const QString sueldos = reporte("Reportes > Balance de saldos", {{"Período de inicio", mes(4)}});
  EXPECT_TRUE(sueldos.contains("11,000.00")) << sueldos.toStdString();
}

// Marks the documents month by month, in a window that stays open. The newest documents come first.
void UnAno::concilian_el_banco() {
  Ventana documentos{nullptr};
  // The type and the month must be chosen before each call, because opening the menu asks for
  // them. `documentos` is declared outside, so the window outlives the call.
  const auto marcar = [&](int primera, int cuantos) {
    documentos = oficina.menu("Operación > Conciliaciones");
    for (int fila = primera; fila < primera + cuantos; ++fila) documentos.doble_clic("fecha", fila);
    documentos.tecla(Key::F11);
  };
  oficina.elegir("Asiento de apertura").elegir(mes(1));
  marcar(1, 1);  // marks the opening entry
  for (int m = 1; m <= 12; ++m) {
    oficina.elegir("Cheque").elegir(mes(m));
    // The list holds the cheques of all months, two for each. January's are in rows 23 and 24,
    // December's in 1 and 2. Deposits come once a month, so below January is row 12.
    marcar(2 * (12 - m) + 1, 2);
    // The month isn't chosen by name here: Enter accepts the one that the dialog offers.
    oficina.elegir("Depósito").en_el_dialogo([](Ventana& meses) { meses.tecla(Key::Enter); });
    marcar(12 - m + 1, 1);
  }
  documentos.cerrar();
  // The bank's balance is 45,000 from the opening entry and 12 times 10,000 - 5,000, which makes
  // 105,000. As every cheque and deposit is marked, none may be left in circulation.
  const QString conciliacion = reporte("Reportes > Bancos > Conciliación",
                                       {{"Período de inicio", mes(12)}, {"Saldo final del banco", "105000"}});
  EXPECT_TRUE(conciliacion.contains("Sin documentos en circulación"));
  EXPECT_FALSE(conciliacion.contains("(No conciliado)")) << conciliacion.toStdString();
}

// Two of the companies have a separate month for the closing entry.
void UnAno::cierran_el_ano() {
  // `ultimo` is the last month closed before the entry, so that `del_cierre` is the first open
  // one, where asentar_el_cierre books it. El Cedro's closing month takes its year from mes(18),
  // the year after `ano`. El Roble comes last because the steps below go on in it.
  const struct {
    QString empresa, ultimo, del_cierre;
  } anos[] = {{cedro, mes(18), "Cierre de " + mes(18).right(4)},
              {esquina, mes(12), "Cierre de " + ano},
              {roble, mes(11), mes(12)}};
  for (const auto& [empresa, ultimo, del_cierre] : anos) {
    cambiar_a(empresa);
    cerrar_hasta(ultimo);
    asentar_el_cierre();
    cerrar_hasta(del_cierre);
    abrir_ano();
  }
  // Profit: 254,400 sold, less 96,000 for goods and 60,000 for rent and wages. 5% go to the reserve.
  const QString balance = reporte("Reportes > Balance general", {{"Período final", mes(12)}});
  EXPECT_TRUE(balance.contains("4,920.00") && balance.contains("93,480.00")) << balance.toStdString();

  // mes(13) is January of the year that abrir_ano has just opened. The numbering of sales must
  // begin again at 1 there.
  Ventana diario = abrir_diario(mes(13), "VEN");
  reportar_en(Key::Subtract);
  anotar(diario, {{"Fecha", fecha(2, 13)},
                  {"NIT", "CF"},
                  {"Numero", "1"},
                  {"Descripción", "La primera venta del año"},
                  {"Valor", "112"}});
  EXPECT_EQ(diario.celda("secuencia"), "1");
  diario.cerrar();
}

void UnAno::borran_y_recuperan_el_roble() {
  const QString copia = memoria.filePath("diciembre.K2B");
  oficina.elegir(copia).elegir("Si");
  oficina.menu("Archivo > Backup interno");
  EXPECT_TRUE(oficina.mensaje().texto.endsWith("con un backup completo de la base de datos"));

  // Another company is opened first, so that El Roble isn't the open one when it is deleted.
  cambiar_a(cedro);
  eliminar_empresa(roble, "1234567-9");
  cambiar_a("*** SIN EMPRESA ***");
  EXPECT_EQ(oficina.mensaje(), "No se ha seleccionado empresa");
  // The answers for the restoration, in the order in which they are needed. It runs with no
  // company open.
  oficina.elegir("Si").elegir("No").elegir("Si").elegir(copia).elegir("Si");
  oficina.menu("Archivo > Restaurar backup interno");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  cambiar_a(roble);
}

void UnAno::llevan_el_roble_a_otra_oficina() {
  const QString archivo = memoria.filePath("roble.KC2");
  oficina.elegir(roble).elegir(archivo);
  oficina.menu("Archivo > Exportar los datos de una empresa");
  EXPECT_TRUE(oficina.mensaje().texto.endsWith("con la información de [ROBLE]"));

  cambiar_a(cedro);
  eliminar_empresa(roble, "1234567-9");
  // The outer answers are the file and what to do in the import's dialog. Inside it, "Si" is laid
  // ready before the button is pressed. The ID is the old one, which is free again after the
  // deletion.
  oficina.elegir(archivo).en_el_dialogo([this](Ventana& ventana) {
    oficina.elegir("Si");
    ventana.escribir("id_nuevo", "ROBLE").pulsar("pb_1");
  });
  oficina.menu("Archivo > Importar los datos de una empresa");
  EXPECT_EQ(oficina.mensaje(), "He terminado de insertar los datos que han quedado bajo el ID ROBLE");
  cambiar_a(roble);
}
