// Windows in which the user chooses one row of a list, mostly by typing.
#include <QContextMenuEvent>
#include <QCoreApplication>
#include <QLineEdit>
#include <QTableView>
#include <QTest>

#include "app/conexiones.h"
#include "app/globales.h"
#include "app/opciones.h"
#include "common/periodos.h"
#include "common/ventanas.h"
#include "journal/w_documentos_contables.h"
#include "runtime/files/files.h"
#include "runtime/values/functions.h"
#include "runtime/window/editing/typedline.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"
#include "tests/support/file.h"
#include "ui/select/ws_campos_vorove_vivov.h"

namespace {

// An office with more to choose from: two other companies, a bank account, a year of documents.
struct Seleccion : testing::Test {
  Seleccion() {
    // The data is written over a second connection, as another workstation would do it. The
    // program sees it only after the commit at the end.
    Connection& bd = oficina.otra_estacion();
    write_year_of_business(bd);
    insert(bd, "empresas",
           {{"id_empresa", "MARTILLO"}, {"nombre", "Ferretería El Martillo"}, {"empresa_activa", "S"}});
    insert(bd, "empresas",
           {{"id_empresa", "VIEJA"}, {"nombre", "Agropecuaria Vieja"}, {"empresa_activa", "N"}});
    // Belongs to another company, so it may appear only in the list that covers the document types
    // of several companies.
    insert(bd, "documentos",
           {{"id_documento", "M1"},
            {"idf_empresa", "MARTILLO"},
            {"abreviatura", "FM"},
            {"nombre", "Factura ajena"}});
    insert(bd, "documentos",
           {{"id_documento", "SER"},
            {"idf_empresa", "0000000001"},
            {"abreviatura", "SER"},
            {"nombre", "Servicios de computación"},
            {"activo", "S"}});
    insert(bd, "cuentasbancarias",
           {{"id_cuentabancaria", "B1"}, {"idf_empresa", "0000000001"}, {"cuentabancaria", "BA-1"}});
    // "PDA" gets the bank account, so it is the type that the list of documents with an account
    // offers, while "VEN" isn't found there.
    bd.execute("UPDATE documentos SET idf_cuentabancaria = 'B1' WHERE id_documento = 'PDA'");
    // Closes January to March 2024. Tests that need the first open month therefore expect April,
    // unless they change these flags themselves.
    bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE correlativo <= 3");
    bd.commit();
  }

  Text elegir(const char* clase, const Message& mensaje, std::function<void(Ventana&)> hacer) {
    // The user's actions are registered first, because open_window() returns only after the dialog
    // has closed. The result is the key of the chosen row, or an empty text if the user chose
    // none.
    oficina.en_el_dialogo(std::move(hacer));
    return open_window(clase, mensaje).text;
  }

  // Opens the list of months after the bank statement of `conciliado`.
  static Message tras(const QDate& conciliado, const Text& marcado = "") {
    // The text of the message carries the month already marked, and its object carries the month
    // of the last statement. A null date stands for no statement yet.
    Message meses = marcado;
    meses.object = conciliado;
    return meses;
  }

  // Types a month into a list, and returns the one chosen. If the list asks for its year, the question must
  // name `mes`.
  Text elegir_mes(const char* clase, const Message& mensaje, const char* tecleado, const Text& mes) {
    return elegir(clase, mensaje, [&](Ventana& lista) {
      lista.teclear(tecleado).tecla(Key::Enter);
      // A closed list means that the text was clear enough and no question came.
      if (!lista.abierta()) return;
      // For 2024-12 this gives a name such as "Diciembre de 2024". Its last word, the year, is
      // what is typed below, because the list still remembers the month.
      const QString suyo = f_nombre_periodo_mensual(mes).text();
      EXPECT_TRUE(oficina.mensaje().texto.startsWith("Puede ser " + suyo + " o de ")) << tecleado;
      lista.teclear(suyo.section(u' ', -1)).tecla(Key::Enter);  // only the year
    });
  }

  Oficina oficina;
};

}  // namespace

TEST_F(Seleccion, lo_tecleado_encuentra_la_fila_y_enter_la_devuelve) {
  const struct {
    // An empty `tecleado` takes the row that the list proposes. Hyphens, capitals and accents
    // needn't match: "34821576" finds "3482157-6", and "1-01-002" finds account "101002". For
    // entries, `parametro` may join the month and the type with a dot.
    const char *clase, *parametro, *tecleado, *respuesta;
  } casos[] = {
      {"ws_clientes_y_proveedores", "", "", "CF"},
      {"ws_clientes_y_proveedores", "", "ceiba", "576937-K"},
      {"ws_clientes_y_proveedores", "", "PÉREZ mar", "3482157-6"},
      {"ws_clientes_y_proveedores", "", "34821576", "3482157-6"},
      {"ws_clientes_y_proveedores", "", "c-f", "CF"},
      {"ws_clientes_y_proveedores_eliminar", "CF", "", "576937-K"},
      {"ws_clientes_y_proveedores_eliminar", "CF", "576937k", "576937-K"},
      {"ws_cuentas_contables", "A", "", "101001"},
      {"ws_cuentas_contables", "descendente", "", "601003"},
      {"ws_cuentas_contables", "", "1-01-002", "101002"},
      {"ws_documentos", "", "venta", "VEN"},
      {"ws_documentos", "", "com", "COM"},  // the code, not "Servicios de computación"
      {"ws_documentos_con_cuentabancaria", "", "", "PDA"},
      {"ws_documentos_contables", "2024-05.PDA", "sueldos", "PDA-507"},
      {"ws_documentos_contables", "2024-05", "", ""},
      {"ws_documentos_contables_1tipo", "PDA", "sueldos de agosto", "PDA-807"},
      {"ws_empresas_para_copiar_nomenclatura", "0000000001", "", "MARTILLO"},
      {"ws_periodos_mensuales", "", "", "2024-12"},
      {"ws_periodos_mensuales", "", "2024 may", "2024-05"},
      {"ws_periodos_mensuales_abier_y_cerrados", "", "", "2024-12"},
      {"ws_periodos_mensuales_abiertos_cerrados", "", "feb", "2024-02"},
      {"ws_plantillas_tipos_documentos", "", "", "BLANCO"},
      {"ws_plantillas_tipos_documentos", "", "compra crédito", "FCCRED"},
      {"ws_tipos_documentos_todas_empresas", "", "ajena", "MARTILLO$$$$$$$$$$M1"},
  };
  for (const auto& [clase, parametro, tecleado, respuesta] : casos)
    EXPECT_EQ(
        elegir(clase, parametro, [&](Ventana& lista) { lista.teclear(tecleado).tecla(Key::Enter); }).text(),
        respuesta)
        << clase << " " << tecleado;
}

// The user has the document on paper, so its number comes first.
TEST_F(Seleccion, un_documento_se_encuentra_por_su_numero_antes_que_por_otras_cifras) {
  Connection& bd = oficina.otra_estacion();
  const struct {
    const char* llave;
    // Serves as the day in May and as the entry's number within the month. The expected "SER-1"
    // comes from `llave`, so SER-1 is entry 2 of the month.
    int asiento;
    // The same figures stand in different columns on purpose. 4 is the number of SER-1, the entry
    // of SER-2 and the reference of SER-3; typing "4" must give SER-1.
    const char *serie, *numero, *referencia, *descripcion;
  } documentos[] = {{"1", 2, "Z", "000004", "7", "Pago de planilla"},
                    {"2", 4, "Z", "000007", "", "Pago No. 9, Z-4"},
                    {"3", 7, "A", "000012", "000004", "Reintegro de pago"},
                    {"4", 12, "B", "4-12", "", "Pago No. 274"}};
  for (const auto& [llave, asiento, serie, numero, referencia, descripcion] : documentos)
    write_entry(bd, "SER", llave, QDate(2024, 5, asiento), {{"601001", 100}, {"101001", -100}},
                {{"secuencia_mes_fiscal", asiento},
                 {"serie", serie},
                 {"numero", numero},
                 {"referencia", referencia},
                 {"descripcion", descripcion}});
  bd.commit();
  // The user may type several words in the order of the list's columns: type, "#", reference, series, number.
  const std::pair<const char*, const char*> casos[] = {
      {"4", "SER-1"},     {"000004", "SER-1"},        {"z-4", "SER-1"},         {"Z 7", "SER-2"},
      {"7", "SER-2"},     {"0012", "SER-3"},          {"412", "SER-4"},         {"274", "SER-4"},
      {"2", "SER-1"},     {"ser a 12", "SER-3"},      {"ser 2 7 z 4", "SER-1"}, {"4 z 7", "SER-2"},
      {"7 4 a", "SER-3"}, {"12 b 412 pago", "SER-4"}, {"pago", "SER-4"}};  // the latest payment
  // Both lists must find the same documents, though only the first is limited to May. "2" gives
  // SER-1 through its entry number, as no document has the number 2. "ser 2 7 z 4" follows the
  // columns: type, entry 2, reference 7, series Z, number 4. "412" finds "4-12" without its
  // hyphen.
  for (const auto& [lista, de] :
       {std::pair("ws_documentos_contables", "2024-05.SER"), {"ws_documentos_contables_1tipo", "SER"}})
    for (const auto& [tecleado, documento] : casos)
      EXPECT_EQ(elegir(lista, de, [&](Ventana& lista) { lista.teclear(tecleado).tecla(Key::Enter); }),
                documento)
          << tecleado;
}

TEST_F(Seleccion, lo_que_no_se_encuentra_se_dice_y_no_cuenta_como_elegido) {
  const struct {
    // `tecleado` has no match in that list, sometimes because the row is left out on purpose: "CF"
    // is the argument of the "eliminar" list, so it can't be chosen there.
    const char *clase, *parametro, *tecleado, *corregido, *respuesta;
  } casos[] = {
      {"ws_documentos", "", "vem", "ven", "VEN"},
      {"ws_documentos", "", "/", "ven", "VEN"},
      {"ws_documentos_con_cuentabancaria", "", "venta", "pda", "PDA"},
      {"ws_clientes_y_proveedores_eliminar", "CF", "c-f", "ceiba", "576937-K"},
      {"ws_cuentas_contables", "", "activo", "ventas", "401001"},  // titles of the chart can't be chosen
      {"ws_empresas", "", "quetzal", "martillo", "MARTILLO"},      // companies aren't found by currency
      {"ws_empresas_activas_e_inactivas", "ESCAPE", "quetzal", "vieja", "VIEJA"},
      {"ws_empresas_para_copiar_nomenclatura", "0000000001", "quetzal", "martillo", "MARTILLO"},
      {"ws_periodos_mensuales_abiertos_cerrados", "", "mallo", "mayo", "2024-05"},
  };
  for (const auto& [clase, parametro, tecleado, corregido, respuesta] : casos)
    EXPECT_EQ(elegir(clase, parametro,
                     [&](Ventana& lista) {
                       lista.teclear(tecleado).tecla(Key::Enter);
                       EXPECT_TRUE(oficina.mensaje().texto.startsWith(
                           QString("No encuentro \"%1\" en la lista.").arg(tecleado)))
                           << clase;
                       // The button "Seleccionar" must refuse the text as Enter did: the list stays open.
                       lista.pulsar("pb_1");
                       // Takes away the message of the second refusal, so that a later check
                       // doesn't read it.
                       oficina.mensaje();
                       EXPECT_TRUE(lista.abierta());
                       // The corrected text replaces the refused one. If it were added, "vemven"
                       // would find nothing either.
                       lista.teclear(corregido).tecla(Key::Enter);
                     })
                  .text(),
              respuesta)
        << clase;
  // Esc leaves the list even while its text matches nothing, and the result is empty.
  EXPECT_EQ(elegir("ws_documentos", "", [](Ventana& lista) { lista.teclear("vem").tecla(Key::Esc); }), "");
}

TEST_F(Seleccion, lo_tecleado_que_se_borra_deja_la_eleccion_como_estaba) {
  const std::pair<const char*, const char*> casos[] = {{"ws_documentos", ""},
                                                       {"ws_empresas", ""},
                                                       {"ws_periodos_mensuales", "2024-05"},
                                                       {"ws_periodos_mensuales_abier_y_cerrados", "2024-03"}};
  for (const auto& [clase, parametro] : casos) {
    // Enter with nothing typed tells which row the list proposes. The same row must come back
    // after a character has been typed and erased.
    const Text propuesto = elegir(clase, parametro, [](Ventana& lista) { lista.tecla(Key::Enter); });
    // A letter, a sign and a digit: they may move the selection or match nothing, but one
    // Backspace must undo either effect.
    for (const char* tecleado : {"a", "?", "1"})
      EXPECT_EQ(
          elegir(clase, parametro,
                 [&](Ventana& lista) { lista.teclear(tecleado).tecla(Key::Backspace).tecla(Key::Enter); }),
          propuesto)
          << clase << tecleado;
  }
}

// Without Num Lock, the digits of the keypad are other keys: 2 would select the next account, and 101 would
// leave the first one selected. Enter would then choose the wrong account.
TEST_F(Seleccion, cifras_sin_bloq_num_no_eligen_otra_fila) {
  elegir("ws_cuentas_contables", "", [&](Ventana& lista) {
    // The keys go straight to the search field with the keypad modifier, which marks Down and End
    // as the 2 and the 1 of a keypad without Num Lock.
    auto* buscar = lista->findChild<QLineEdit*>("sle_buscar");
    // Tried with an empty field and after a word, because the keypad may be used at the start of
    // the text or in the middle of it.
    for (const char* escrito : {"", "caja "})
      for (const auto cifra : {Qt::Key_Down, Qt::Key_End}) {
        lista.teclear(escrito);
        QTest::keyClick(buscar, cifra, Qt::KeypadModifier);
        EXPECT_TRUE(oficina.mensaje().texto.contains("\"Bloq Num\""));
      }
    lista.tecla(Key::Esc);
  });
}

TEST_F(Seleccion, un_mes_sin_su_ano_es_del_ano_de_los_ultimos_documentos) {
  Connection& bd = oficina.otra_estacion();
  // With 2023 and 2025 beside 2024, each month name stands for three months, so the list has to
  // decide on a year.
  for (const int ano : {2023, 2025}) write_months(bd, ano);
  // Adds a thirteenth month, "2024-13". It is later than December by its key, but a d or "2024"
  // must still give December.
  write_closing_month(bd);
  bd.commit();
  // Opens the list without a bank statement or any other date that would point to a year.
  const auto buscar = [&](const char* clase, const char* tecleado) {
    return elegir(clase, "", [&](Ventana& lista) { lista.teclear(tecleado).tecla(Key::Enter); }).text();
  };
  // The latest documents are from December 2024.
  const std::pair<const char*, const char*> casos[] = {
      {"diciembre", "2024-12"}, {"junio", "2024-06"},   {"2023 dic", "2023-12"}, {"dic 2025", "2025-12"},
      {"12", "2024-12"},        {"2024", "2024-12"},    {"2025 1", "2025-01"},   {"1 2025", "2025-01"},
      {"02-2023", "2023-02"},   {"10/2025", "2025-10"}, {"2024/4", "2024-04"},   {"may 25", "2025-05"},
      {"d", "2024-12"}};  // not the closing month
  // Three ways of reading are checked: a month alone takes the year of the latest documents, a
  // year alone takes its December, and a year with a month is exact. "2025 1" is January and "may
  // 25" is May 2025, not the 25th of May.
  for (const char* clase : {"ws_periodos_mensuales", "ws_periodos_mensuales_abier_y_cerrados"})
    for (const auto& [tecleado, mes] : casos)
      EXPECT_EQ(elegir_mes(clase, tras(QDate(2024, 12, 1)), tecleado, mes), mes) << clase << tecleado;

  // The closing month is closed together with December, so that November is the last open month of
  // 2024.
  bd.execute(
      "UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual IN ('2024-12', "
      "'2024-13')");
  bd.commit();
  // The user works in December 2024, which somebody has closed. He mustn't get that of 2025.
  elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
    lista.teclear("diciembre").tecla(Key::Enter);
    EXPECT_EQ(
        oficina.mensaje(),
        "Diciembre de 2024 está cerrado: se abre de nuevo en Procesos > Cierre mensual. Para el de otro "
        "año escriba también el año.");
    // The year alone completes the month typed before. The message no longer suggests typing a
    // year, because the user has given one.
    lista.teclear("24").tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(),
              "Diciembre de 2024 está cerrado: se abre de nuevo en Procesos > Cierre mensual.");
    lista.teclear("2024 1").tecla(Key::Enter);  // means January, not October
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Enero de 2024 está cerrado"));
    lista.tecla(Key::Esc);
  });
  // With its year, the open December of 2025 can still be reached.
  EXPECT_EQ(buscar("ws_periodos_mensuales", "diciembre 2025"), "2025-12");
  // A year alone means its last month that can be chosen. December and the closing month are
  // closed, which leaves November.
  EXPECT_EQ(buscar("ws_periodos_mensuales", "2024"), "2024-11");
}

TEST_F(Seleccion, sin_los_datos_no_se_propone_ningun_mes) {
  // Each of the first two reads fails once, because a list with only part of its data could
  // propose a wrong month.
  for (const int lectura : {1, 2}) {
    // Acts on the program's own connection and ends with this pass of the loop, so the second pass
    // fails only at its own read.
    const FailingStatement failing(conexionbd.of_bd(), lectura);
    EXPECT_EQ(elegir("ws_periodos_mensuales", "", [](Ventana& lista) { lista.tecla(Key::Enter); }), "");
    // Proves that the read took place. Without this check, an empty answer could have another
    // cause.
    EXPECT_TRUE(failing.has_failed());
    // The error message appears only when pending events run.
    esperar();
    EXPECT_EQ(oficina.mensaje(), "El disco está lleno.");
  }
}

TEST_F(Seleccion, de_un_mes_que_no_esta_en_la_lista_se_dice_por_que) {
  Connection& bd = oficina.otra_estacion();
  write_months(bd, 2023);
  // Closes October in each year written so far. 2022 is added further down, so its October stays
  // open and can be chosen at the end.
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE nombre STARTING 'Octubre'");
  // Under another name, November 2024 can't be found by its own. The list must say so instead of
  // giving that of 2023.
  bd.execute("UPDATE periodos_mensuales SET nombre = 'Mes 11' WHERE id_periodo_mensual = '2024-11'");
  // Months from old archives may lack their date.
  bd.execute("UPDATE periodos_mensuales SET mes = NULL WHERE id_periodo_mensual = '2024-01'");
  write_closing_month(bd);
  // With a date in 2023, the closing month doesn't count as that of 2024, so "cierre" is answered
  // as a month that doesn't exist yet.
  bd.execute("UPDATE periodos_mensuales SET mes = DATE '2023-12-31' WHERE correlativo = 13");
  bd.commit();
  const char* const con_otro_nombre =
      "Noviembre de 2024 se llama \"Mes 11\". Para el de otro año escriba también el año.";
  const std::tuple<const char*, const char*, const char*> casos[] = {
      {"ws_periodos_mensuales", "octubre",
       "Octubre de 2024 está cerrado: se abre de nuevo en Procesos > Cierre mensual."},
      {"ws_periodos_mensuales", "2024 1",
       "Enero de 2024 está cerrado: se abre de nuevo en Procesos > Cierre mensual."},
      {"ws_periodos_mensuales", "noviembre", con_otro_nombre},
      {"ws_periodos_mensuales_abier_y_cerrados", "noviembre", con_otro_nombre},
      {"ws_periodos_mensuales", "cierre",
       "Cierre de 2024 todavía no existe: se crea en Configuración > Períodos contables anuales y mensuales. "
       "Para el de otro año escriba también el año."}};
  // Each case ends with Esc, as only the explanation matters. "2024 1" must still be recognised as
  // January, although that month has lost its date.
  for (const auto& [clase, tecleado, mensaje] : casos)
    elegir(clase, tras(QDate(2024, 12, 1)), [&](Ventana& lista) {
      lista.teclear(tecleado).tecla(Key::Enter);
      EXPECT_EQ(oficina.mensaje(), mensaje);
      lista.tecla(Key::Esc);
    });

  // After the message, the user types only other years of the same month.
  write_months(bd, 2022);
  ASSERT_FALSE(bd.commit());
  // The year may be short, follow a slash, or come after "de" or "del", with capitals or a full
  // stop. Each form must complete the remembered "octubre".
  for (const char* ano : {"2022", "22", "/22", "/2022", "del 2022", "DE 22."}) {
    const Text elegido = elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
      // First the name, then another year: both Octobers are closed, and the list must keep the
      // month through both refusals until the third text names 2022.
      for (const auto& [tecleado, cerrado] :
           {std::pair("octubre", "Octubre de 2024"), {"2023", "Octubre de 2023"}}) {
        lista.teclear(tecleado).tecla(Key::Enter);
        EXPECT_TRUE(oficina.mensaje().texto.startsWith(cerrado + QString(" está cerrado"))) << tecleado;
      }
      lista.teclear(ano).tecla(Key::Enter);
    });
    EXPECT_EQ(elegido, "2022-10") << ano;
  }
}

// In January, an office opens its new year only when it has the first document for it.
TEST_F(Seleccion, un_mes_que_todavia_no_existe_no_es_el_del_ano_anterior) {
  // The test works from today's date, so its months move with the day on which it runs.
  const QDate este_mes = first_of_month(QDate::currentDate());
  // `nombre` is what the user types, and `suyo` is the same name with the capital that the
  // messages use.
  const QString nombre = f_nombre_mes(este_mes.month()).text(), suyo = wordcap(nombre).text();
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {este_mes.year() - 1, este_mes.year()}) write_months(bd, ano);
  // Removes the current month and those after it, while the month of the same name a year ago
  // stays. That older one is the wrong answer this test guards against.
  bd.execute("DELETE FROM periodos_mensuales WHERE mes >= :mes", este_mes);
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'");
  // The latest documents are from last month, so the month that the user means is the next one,
  // which is missing.
  write_entry(bd, "PDA", "1", este_mes.addMonths(-1), {{"601002", 250}, {"101001", -250}});
  ASSERT_FALSE(bd.commit());
  for (const char* clase : {"ws_periodos_mensuales", "ws_periodos_mensuales_abier_y_cerrados"})
    for (const QString& tecleado :
         {nombre, nombre.left(3), este_mes.toString("M"), este_mes.toString("MM")}) {
      const Text elegido = elegir(clase, tras(este_mes.addMonths(-1)), [&](Ventana& lista) {
        // The name, its first three letters, and the number with or without a leading zero must
        // all lead to the same explanation.
        lista.teclear(tecleado).tecla(Key::Enter);
        EXPECT_EQ(oficina.mensaje().texto,
                  suyo + este_mes.toString(" 'de' yyyy ") +
                      "todavía no existe: se crea en Configuración > Períodos contables anuales y "
                      "mensuales. Para el de otro año escriba también el año.")
            << clase << qPrintable(tecleado);
        // With the year typed, the message ends earlier: it no longer advises typing a year.
        lista.teclear(este_mes.toString("MM/yyyy")).tecla(Key::Enter);
        EXPECT_TRUE(oficina.mensaje().texto.endsWith("contables anuales y mensuales."));
        // An existing open month ends the dialog and shows that the list still accepts text after
        // two refusals.
        lista.teclear("abril 2024").tecla(Key::Enter);
      });
      EXPECT_EQ(elegido, "2024-04") << clase << qPrintable(tecleado);
    }
}

TEST_F(Seleccion, un_mes_que_existe_una_vez_se_encuentra_sin_su_ano) {
  // All months are open and only 2024 exists, so "abril" can mean just one month and needs no
  // question.
  oficina.otra_estacion().execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'S'");
  const auto con_la_flecha = [](Ventana& lista) {
    // The arrow mustn't lead away from the only April to the month beside it.
    lista.teclear("abril").tecla(Key::Down).tecla(Key::Enter);
  };
  EXPECT_EQ(elegir("ws_periodos_mensuales", "", con_la_flecha), "2024-04");
  const auto abril = [](Ventana& lista) { lista.teclear("abril").tecla(Key::Enter); };
  EXPECT_EQ(elegir("ws_periodos_mensuales_abiertos_cerrados", "", abril), "2024-04");  // reports look back

  // Without its date, the last month doesn't tell which months come next.
  oficina.otra_estacion().execute_and_commit(
      "UPDATE periodos_mensuales SET mes = NULL WHERE correlativo = 12");
  // The name still finds December, although the missing date keeps the list from knowing what
  // follows it.
  const auto diciembre = [](Ventana& lista) { lista.teclear("diciembre").tecla(Key::Enter); };
  EXPECT_EQ(elegir("ws_periodos_mensuales", "", diciembre), "2024-12");
}

// A user who corrects last spring's books in January mustn't store the correction in next spring.
TEST_F(Seleccion, un_mes_sin_su_ano_ya_empezo_aunque_el_siguiente_ya_exista) {
  const QDate hoy = QDate::currentDate();
  // Gives the key of the month that lies this many months from today; negative numbers lie in the
  // past.
  const auto llave = [&](int en_meses) { return hoy.addMonths(en_meses).toString("yyyy-MM"); };
  const auto nombre = [&](int en_meses) { return f_nombre_periodo_mensual(llave(en_meses)).text(); };
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {hoy.year() - 1, hoy.year()}) write_months(bd, ano);
  // The latest documents are from last month, the usual state of an office that keeps its books up
  // to date.
  write_entry(bd, "PDA", "1", hoy.addMonths(-1), {{"601002", 250}, {"101001", -250}});
  bd.commit();
  // In the second pass the names of coming months exist twice. For example, -10 and 2 are twelve
  // months apart and share a name, and the one that has begun must win.
  for (const bool existe_el_ano_siguiente : {false, true}) {
    if (existe_el_ano_siguiente) write_months(bd, hoy.year() + 1);
    bd.commit();
    for (const int mes : {0, -1, -6, -8, -10, -11}) {  // counted from today
      const auto sin_su_ano = [&](Ventana& lista) {
        // Only the first word of the full name is typed, so the year is left to the list.
        lista.teclear(nombre(mes).section(u' ', 0, 0)).tecla(Key::Enter);
      };
      EXPECT_EQ(elegir("ws_periodos_mensuales", "", sin_su_ano), llave(mes))
          << mes << existe_el_ano_siguiente;
    }
  }
  // Closes the past month that shares its name with the one two months ahead. The list must report
  // it as closed and not move on to the future one.
  bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes",
                        llave(-10));
  EXPECT_EQ(elegir("ws_periodos_mensuales", "",
                   [&](Ventana& lista) {
                     lista.teclear(nombre(2).section(u' ', 0, 0)).tecla(Key::Enter);
                     EXPECT_TRUE(oficina.mensaje().texto.startsWith(nombre(-10) + " está cerrado"));
                     // The future month is chosen when its year is typed as well.
                     lista.teclear(nombre(2)).tecla(Key::Enter);
                   }),
            llave(2));
}

// The list shows the fiscal year, the month's number in that year, and its name.
TEST_F(Seleccion, un_mes_se_encuentra_por_lo_que_la_lista_muestra_aunque_el_ano_empiece_en_julio) {
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {2023, 2025}) write_months(bd, ano);
  // Moves the dates half a year on: the key 2024-01 now stands for July 2024, 2024-07 for January
  // 2025, and 2024-12 for June 2025.
  bd.execute("UPDATE periodos_mensuales SET mes = DATEADD(6 MONTH TO mes), periodo_abierto = 'S'");
  // Builds the names again from the moved dates. The month name comes from the `nombre_corto` of
  // the 2024 row for that calendar month, a column that this statement doesn't change.
  bd.execute(R"(
      UPDATE periodos_mensuales m
         SET nombre = (SELECT otro.nombre_corto FROM periodos_mensuales otro
                        WHERE otro.id_periodo_mensual = '2024-' || LPAD(EXTRACT(MONTH FROM m.mes), 2, '0')) ||
                      ' de ' || EXTRACT(YEAR FROM m.mes))");
  bd.commit();
  // The latest documents are from June 2025, the 12th month of 2024.
  const std::pair<const char*, const char*> casos[] = {
      {"7", "2024-07"},          {"2023 1", "2023-01"},       {"2025 1", "2025-01"},
      {"2024", "2024-12"},       {"2024 1 julio", "2024-01"}, {"7 enero", "2024-07"},
      {"05/2024", "2023-11"},    {"1/2025", "2024-07"},       {"enero", "2024-07"},
      {"enero 2024", "2023-07"}, {"2024-05", "2023-11"},      {"2024/4", "2023-10"},
      {"1-2024", "2023-07"}};
  const std::pair<const char*, Message> listas[] = {
      {"ws_periodos_mensuales", ""},
      {"ws_periodos_mensuales_abiertos_cerrados", DatesMeant::up_to(QDate(2025, 6, 1))}};
  // A number beside a year after a space counts within the fiscal year: "2025 1" is 2025-01. With
  // a slash or hyphen it is a calendar month: "05/2024" is May 2024, which has the key 2023-11. A
  // bare 7 is the seventh fiscal month, and "2024 1 julio" repeats what the list shows.
  for (const auto& [clase, mensaje] : listas)
    for (const auto& [tecleado, mes] : casos)
      EXPECT_EQ(elegir_mes(clase, mensaje, tecleado, mes), mes) << clase << tecleado;
  EXPECT_EQ(elegir_mes("ws_periodos_mensuales", "", "1", "2024-01"), "2024-01");
  // At the end of a range that begins in October 2023, a year still means its latest month.
  const DatesMeant desde_octubre{QDate(2025, 6, 1), QDate(2024, 9, 30)};
  for (const auto& [tecleado, mes] : {std::pair("2024", "2024-12"), {"1", "2024-01"}})
    EXPECT_EQ(elegir_mes("ws_periodos_mensuales_abiertos_cerrados", desde_octubre, tecleado, ""), mes);

  // Closes the first month of each fiscal year, which is now July.
  bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE correlativo = 1");
  elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
    lista.teclear("1").tecla(Key::Enter);  // doesn't mean January, although that is open
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Julio de 2025 está cerrado"));
    lista.tecla(Key::Esc);
  });
}

// The months before the first document stay open and empty.
TEST_F(Seleccion, los_libros_que_empiezan_a_mitad_de_ano_siguen_en_su_mes) {
  // Returns the month that Enter takes when nothing has been typed.
  const auto propuesto = [&] {
    return elegir("ws_periodos_mensuales", "", [](Ventana& lista) { lista.tecla(Key::Enter); }).text();
  };
  Connection& bd = oficina.otra_estacion();
  // Removes the later documents, so that May is the latest month in use.
  bd.execute("DELETE FROM documentos_contables WHERE idf_periodo_mensual > '2024-05'");
  const auto hay_documentos_desde = [&](const char* mes) {
    // Gives the months from `mes` on a count of 7 documents and sets the others to 0, so one call
    // moves the start of the books. Months are compared by key, which sorts them by date.
    bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = IIF(id_periodo_mensual >= :mes, 7, 0)",
               mes);
    bd.commit();
  };
  // April is open, but it is empty and lies before the first documents. The proposal therefore
  // skips it and is May.
  hay_documentos_desde("2024-05");
  EXPECT_EQ(propuesto(), "2024-05");
  hay_documentos_desde("2024-02");  // February is closed, so the first open month is proposed
  EXPECT_EQ(propuesto(), "2024-04");
  bd.execute_and_commit(
      "UPDATE periodos_mensuales SET sq_doctos_en_periodo = 0 WHERE id_periodo_mensual = '2024-04'");
  EXPECT_EQ(propuesto(), "2024-04");  // April is empty, but comes after months with documents
}

// In January, "Enero" of last year looks right to a user who wants this one.
TEST_F(Seleccion, quien_nunca_cierra_sus_meses_no_vuelve_al_enero_pasado) {
  Connection& bd = oficina.otra_estacion();
  const QDate hoy = QDate::currentDate(), este_mes(hoy.year(), hoy.month(), 1);
  for (const int ano : {hoy.year() - 1, hoy.year()}) write_months(bd, ano);
  // The books were last used two months ago. That must weigh more than older months that nobody
  // has closed.
  write_entry(bd, "PDA", "1", este_mes.addMonths(-2), {{"601002", 250}, {"101001", -250}});
  // Old books store the last day of each month instead of the first.
  bd.execute(
      "UPDATE periodos_mensuales SET sq_doctos_en_periodo = 7, mes = DATEADD(-1 DAY TO DATEADD(1 MONTH TO "
      "mes))");
  // Closes the months up to `cerrados` months ago.
  const auto propuesto = [&](int cerrados) {
    // The dates are now the last days of their months. With `cerrados` at 4, the limit is the
    // first day of the month three months ago, so the month before it is closed and that one stays
    // open.
    bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE mes < :mes",
                          este_mes.addMonths(1 - cerrados));
    return elegir("ws_periodos_mensuales", "", [](Ventana& lista) { lista.tecla(Key::Enter); }).text();
  };
  // The first open month would be the one of a year ago, with the same name as the current one.
  // The month of the latest documents is proposed instead.
  EXPECT_EQ(propuesto(13), este_mes.addMonths(-2).toString("yyyy-MM"));
  EXPECT_EQ(propuesto(4), este_mes.addMonths(-3).toString("yyyy-MM"));  // an office that does close them

  // A client comes once a year. All of 2024 has been entered, so "Enero" would be the next one.
  bd.execute("DELETE FROM documentos_contables WHERE id_documento_contable = 'PDA-1'");
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'");
  // 999 months reach back more than 83 years, so this call closes nothing and the proposal depends
  // on the documents alone.
  EXPECT_EQ(propuesto(999), "2024-12");
}

// A sale of this October would be stored a year too early, with a date that fits.
TEST_F(Seleccion, un_mes_de_este_ano_o_del_pasado_pide_su_ano) {
  Connection& bd = oficina.otra_estacion();
  const QDate hoy = QDate::currentDate(), este_mes(hoy.year(), hoy.month(), 1);
  const Text nombre = f_nombre_mes(hoy.month());
  // Without documents there is no latest month that could settle which year is meant.
  bd.execute_and_commit("DELETE FROM documentos_contables");
  // The company has only the months of 2024.
  EXPECT_EQ(
      elegir("ws_periodos_mensuales", "", [](Ventana& lista) { lista.teclear("mayo").tecla(Key::Enter); }),
      "2024-05");
  write_months(bd, hoy.year() - 1);
  ASSERT_FALSE(bd.commit());
  // Counts how often the list asks for the year. A correct month alone wouldn't show whether the
  // user had been asked.
  int preguntas = 0;
  const auto elegido = [&](const Text& tecleado) {
    return elegir("ws_periodos_mensuales", "",
                  [&](Ventana& lista) {
                    lista.teclear(tecleado.text()).tecla(Key::Enter);
                    if (!lista.abierta()) return;
                    // Adds 1 only if the message is the request for the year.
                    preguntas += oficina.mensaje().texto.endsWith(". Escriba también el año.");
                    // Answers with month and year together, without a separator, such as "032026".
                    // The result is then the current month whether or not a question came.
                    lista.teclear(este_mes.toString("MMyyyy")).tecla(Key::Enter);
                  })
        .text();
  };
  EXPECT_EQ(elegido(""), "2024-04");  // a new company begins with its first year
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'S'");
  write_months(bd, hoy.year());
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(elegido(""), este_mes.toString("yyyy-01"));  // or with this one
  EXPECT_EQ(preguntas, 0);
  // Last year and this year both have this month and no document decides between them, so the
  // first question comes here.
  EXPECT_EQ(elegido(nombre), este_mes.toString("yyyy-MM"));
  // A document from a year ago doesn't settle it either: the user may go on there or begin the
  // current month. This brings the second question.
  write_entry(bd, "PDA", "1", este_mes.addMonths(-12), {{"601002", 250}, {"101001", -250}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(elegido(nombre), este_mes.toString("yyyy-MM"));
  EXPECT_EQ(preguntas, 2);
  // Closes the months before the current one. Just one open month with this name is left, so the
  // count of questions stays at 2.
  bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE mes < :mes", este_mes);
  EXPECT_EQ(elegido(nombre), este_mes.toString("yyyy-MM"));
  EXPECT_EQ(preguntas, 2);                                           // a closed month isn't meant
  // The program remembers, by company, the month in which documents were last entered. Here it is
  // the closed one, and the list must say so instead of taking the open month without a word.
  gd_mes_ingresado[gs_id_empresa.text()] = este_mes.addMonths(-12);  // unless the user has just worked in it
  elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
    lista.teclear(nombre.text()).tecla(Key::Enter);
    EXPECT_TRUE(
        oficina.mensaje().texto.contains(este_mes.addMonths(-12).toString(" 'de' yyyy 'está cerrado'")));
    lista.tecla(Key::Esc);
  });
}

// A user who enters old documents in their order isn't asked while the company has no newer ones.
TEST_F(Seleccion, lejos_de_los_ultimos_documentos_un_mes_pide_su_ano) {
  const QDate hoy = QDate::currentDate(), este_mes(hoy.year(), hoy.month(), 1);
  // `hace` counts backwards from the current month, so a negative number gives a month in the
  // future. The keys begin with the company's own id.
  const auto llave = [&](int hace) { return "OTRA " + este_mes.addMonths(-hace).toString("yyyy-MM"); };
  Connection& bd = oficina.otra_estacion();
  // A separate company keeps the months and documents of the fixture out of these cases.
  insert(bd, "empresas", {{"id_empresa", "OTRA"}, {"nombre", "Otra"}});
  // The current year and the four before it: the case furthest back is 30 months ago, and each
  // name must exist several times.
  for (int ano = hoy.year() - 4; ano <= hoy.year(); ++ano) write_months(bd, ano, "OTRA");
  ASSERT_FALSE(bd.commit());
  oficina.elegir_empresa("OTRA");
  insert(bd, "documentos",
         {{"id_documento", "O"}, {"idf_empresa", "OTRA"}, {"nombre", "Otro"}, {"activo", "S"}});
  // This is the company's only document. The cases move it from month to month, which changes what
  // the latest documents are.
  const QString documento = write_entry(bd, "PDA", "OTRA", hoy, {}, {{"idf_periodo_mensual", llave(0)}});
  // Both are -1 but are used for different fields: `ninguno` for a month not remembered,
  // `pregunta` for the result that the list asks.
  constexpr int ninguno = -1, pregunta = -1;
  const struct {
    // `elegido` is the month in which the user last entered something. In {14, 14, 1, 13} he was
    // 14 months back and types the name of last month; that name also fits 13 months back, the
    // next in order, so it means that one. In {14, 14, 0, pregunta} the name fits both this month
    // and 12 months back, and the list asks.
    int ultimos_documentos, elegido, tecleado, entendido;  // in months before this one
  } casos[] = {{1, ninguno, 0, 0},
               {2, ninguno, 11, 11},
               {12, ninguno, 0, pregunta},  // the latest documents are of last March, and he types "marzo"
               {13, ninguno, 1, pregunta},  // a single document each year
               {11, 11, 0, pregunta},       // "diciembre" in December 2026, after "enero 2026"
               {30, ninguno, 6, pregunta},
               {14, 14, 1, 13},  // "febrero" in March 2027, after "enero 2026"
               {14, 14, 2, 14},
               {14, 14, 0, pregunta},
               {30, 30, 5, 29},
               {30, 30, 4, pregunta},
               {1, 12, 0, pregunta},  // "enero" in January 2027, after "enero 2026"
               // He has only corrected a document of January 2026, and goes on with the sales of 2027.
               {0, 14, 1, pregunta},
               {0, 14, 2, pregunta}};
  for (const auto& [ultimos, antes, tecleado, entendido] : casos) {
    bd.execute_and_commit(
        "UPDATE documentos_contables SET idf_periodo_mensual = :mes WHERE id_documento_contable = :id",
        llave(ultimos), documento);
    // The remembered month would otherwise pass from one case to the next.
    gd_mes_ingresado.clear();
    if (antes != ninguno) gd_mes_ingresado[gs_id_empresa.text()] = este_mes.addMonths(-antes);
    const Text elegido = elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
      // Only the name is typed. The number of months says where it comes from, not which year the
      // list should take.
      lista.teclear(f_nombre_mes(este_mes.addMonths(-tecleado).month()).text()).tecla(Key::Enter);
      if (!lista.abierta()) return;
      EXPECT_TRUE(oficina.mensaje().texto.endsWith(". Escriba también el año."));
      lista.tecla(Key::Esc);
    });
    // After "diciembre", "enero" may also be the one before: the user begins to enter that year's purchases.
    const bool empieza_otro_ano = antes != ninguno && este_mes.addMonths(-entendido).month() == 1;
    const bool se_pregunta = entendido == pregunta || (empieza_otro_ano && entendido < antes);
    EXPECT_EQ(elegido, se_pregunta ? "" : llave(entendido)) << ultimos << " " << antes << " " << tecleado;
  }
  // Enter chooses the month in which he last entered a document or, once it is closed, the next one.
  const auto propuesto = [&](const Message& mensaje = "") {
    return elegir("ws_periodos_mensuales", mensaje, [](Ventana& lista) { lista.tecla(Key::Enter); });
  };
  const auto para_revertir = [&](int hace) { return DatesMeant::since(este_mes.addMonths(-hace)); };
  // The last case has left 14 months ago as the remembered month, so this check has to come
  // directly after the loop.
  EXPECT_EQ(propuesto(), llave(14));
  bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE id_periodo_mensual = :mes",
                        llave(14));
  EXPECT_EQ(propuesto(), llave(13));
  // A reversal can't be dated before its document. The document's own month is closed, so the next
  // open one is proposed.
  EXPECT_EQ(propuesto(para_revertir(14)), llave(13)) << "to reverse a document of a closed month";
  // The cheques of a bank statement are marked. Then the next statement comes, or the deposits of the same
  // one.
  const struct {
    // `ultimo` is the month of the last statement, `marcado` the one of the marked cheques, and
    // `tecleado` the source of the typed name. With {13, ninguno, 2, 14} the name fits 2 and 14
    // months ago, and 14 is nearer to the statement. With {27, 2, 2, 26} the month after the
    // statement wins over the marked one.
    int ultimo, marcado, tecleado, entendido;
  } conciliaciones[] = {{13, ninguno, 12, 12}, {13, ninguno, 11, 11}, {3, 3, 2, 2},    {3, 3, 5, 5},
                        {13, ninguno, 2, 14},  {15, 3, 14, 14},       {12, 3, 3, 3},   {15, 2, 2, 14},
                        {ninguno, 3, 3, 3},    {ninguno, 3, 2, 14},   {13, 13, 2, 14}, {1, 14, 13, 13},
                        {27, 2, 2, 26}};
  for (const auto& [ultimo, marcado, tecleado, entendido] : conciliaciones) {
    const QDate conciliado = ultimo == ninguno ? QDate() : este_mes.addMonths(-ultimo);
    EXPECT_EQ(
        elegir_mes("ws_periodos_mensuales_abier_y_cerrados",
                   tras(conciliado, marcado == ninguno ? "" : llave(marcado)),
                   f_nombre_mes(este_mes.addMonths(-tecleado).month()).text().toUtf8(), llave(entendido)),
        llave(entendido))
        << ultimo << " " << marcado << " " << tecleado;
  }
  // The office has closed last month, but leaves the month before open.
  gd_mes_ingresado.clear();
  bd.execute("UPDATE documentos_contables SET idf_periodo_mensual = :mes WHERE id_documento_contable = :id",
             llave(1), documento);
  // Leaves two months ago and the months from the current one on open, with a closed month between
  // them.
  bd.execute_and_commit(
      "UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE mes < :antes OR mes = :mes",
      este_mes.addMonths(-2), este_mes.addMonths(-1));
  // The latest documents are in the closed month, so the proposal goes forward to the current
  // month and not back to the older open one.
  EXPECT_EQ(propuesto(), llave(0));
  const QString nombre = f_nombre_mes(este_mes.month()).text();
  EXPECT_EQ(elegir("ws_periodos_mensuales", para_revertir(9),
                   [&](Ventana& lista) { lista.teclear(nombre).tecla(Key::Enter); }),
            llave(0))
      << "to reverse an old document";
  // Opening the months again makes the same name fit this month and the one a year ago.
  bd.execute_and_commit("UPDATE periodos_mensuales SET periodo_abierto = 'S'");

  // Both months are possible dates for reversing a document of twelve months ago, so the list must
  // ask.
  elegir("ws_periodos_mensuales", para_revertir(12), [&](Ventana& lista) {
    lista.teclear(nombre).tecla(Key::Enter);
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Puede ser ")) << "to reverse a document of last year";
    lista.tecla(Key::Esc);
  });

  // A new company that has only this month: the one before isn't next year's.
  bd.execute("DELETE FROM documentos_contables WHERE id_documento_contable = :id", documento);
  // Limited by the start of the key to this company, so the fixture's own months stay.
  bd.execute("DELETE FROM periodos_mensuales WHERE id_periodo_mensual STARTING 'OTRA' AND mes < :mes",
             este_mes);
  // Next year's months bring a second month with the name typed below. It lies eleven months ahead
  // and mustn't be taken for the one just past.
  write_months(bd, hoy.year() + 1, "OTRA");
  ASSERT_FALSE(bd.commit());
  elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
    lista.teclear(f_nombre_mes(este_mes.addMonths(-1).month()).text()).tecla(Key::Enter);
    EXPECT_TRUE(oficina.mensaje().texto.contains(" es anterior a los meses de esta empresa."));
    lista.tecla(Key::Esc);
  });

  // At the end of the month, the user has entered a document of the next one, and then another of this month.
  write_entry(bd, "PDA", "OTRA", hoy, {}, {{"idf_periodo_mensual", llave(0)}});
  ASSERT_FALSE(bd.commit());
  // The order matters: next month first, then this one, so the current month is the last one
  // entered, although the user has already worked in the next.
  for (const int mes : {1, 0}) f_ingresar_en_el_mes(gs_id_empresa, este_mes.addMonths(mes));
  const QString siguiente = f_nombre_mes(este_mes.addMonths(1).month()).text();
  // Checked without a date and for reversing a document of next month. Both must give next month
  // and not the one eleven months ago.
  for (const Message& mensaje : {Message(""), Message(para_revertir(-1))})
    EXPECT_EQ(elegir("ws_periodos_mensuales", mensaje,
                     [&](Ventana& lista) { lista.teclear(siguiente).tecla(Key::Enter); }),
              llave(-1));
}

// The next morning, the user goes on where he was. After a late invoice for last year, he goes back to this
// year's documents.
TEST_F(Seleccion, el_mes_en_que_se_ingresa_se_recuerda_una_semana) {
  // Fixed to the turn of the year, where "enero" is most easily taken for the wrong one.
  const QDate enero(QDate::currentDate().year(), 1, 1), diciembre = enero.addMonths(-1);
  Connection& bd = oficina.otra_estacion();
  for (const int ano : {enero.year() - 1, enero.year()}) write_months(bd, ano);
  write_entry(bd, "PDA", "1", enero, {{"601002", 250}, {"101001", -250}});
  ASSERT_FALSE(bd.commit());
  const auto elegido = [&](const char* tecleado) {
    // Empties what is remembered in memory, so the list has to read what was stored outside the
    // program.
    gd_mes_ingresado.clear();  // the program starts again
    return elegir("ws_periodos_mensuales", "", [&](Ventana& lista) {
      lista.teclear(tecleado).tecla(Key::Enter);
      // Still open means that the list asks. Esc then makes the result empty, which the checks
      // below compare with `ninguno`.
      if (!lista.abierta()) return;
      EXPECT_TRUE(oficina.mensaje().texto.startsWith("Puede ser "));
      lista.tecla(Key::Esc);
    });
  };
  const auto ingresar = [](const QDate& mes) { f_ingresar_en_el_mes(gs_id_empresa, mes); };
  const Text este_enero = enero.toString("yyyy-MM"), ninguno = "";
  // January first, then December: the last one entered is what Enter proposes, while "ene" means
  // the January in which he has already worked.
  ingresar(enero);
  ingresar(diciembre);
  EXPECT_EQ(elegido(""), diciembre.toString("yyyy-MM"));
  EXPECT_EQ(elegido("ene"), este_enero);
  ingresar(enero);
  // Thirteen months before this January is a December. The January that follows it is last year's,
  // so "ene" could mean either one.
  ingresar(enero.addMonths(-13));
  EXPECT_EQ(elegido("ene"), ninguno) << "he may go on with last January";

  // Somebody entered last January's sales some weeks ago.
  ingresar(enero.addYears(-1));
  ingresar(diciembre);
  // A document dated in last January but entered 60 days ago. It shows that this month was in use,
  // though not recently.
  write_entry(bd, "PDA", "2", enero.addYears(-1), {},
              {{"fecha_de_operacion", QDate::currentDate().addDays(-60)}});
  ASSERT_FALSE(bd.commit());
  EXPECT_EQ(elegido("ene"), ninguno) << "the purchases may follow";

  const Text llave = "Ingreso de documentos\\" + gs_perfil;
  // The stored value holds the month and, after a semicolon, the day on which it was last used.
  EXPECT_EQ(f_winreg_getstring_v2(llave, gs_id_empresa), diciembre.toString("yyyy-MM-dd;") + string(today()));
  // Writes the same month with a day eight days ago, just past the week. The list must then no
  // longer propose December.
  f_winreg_setstring_v2(llave, gs_id_empresa, diciembre.toString("yyyy-MM-dd;") + string(today() - 8));
  EXPECT_NE(elegido(""), diciembre.toString("yyyy-MM"));
}

TEST_F(Seleccion, el_mes_de_cierre_se_propone_solo_si_no_hay_otro_abierto) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N'");
  // Written after the statement that closes the months, so it is the only one still open.
  write_closing_month(bd);
  const auto propuesto = [&] {
    // Makes the changes of the test's connection visible to the list before it opens.
    bd.commit();
    return elegir("ws_periodos_mensuales", "", [](Ventana& lista) { lista.tecla(Key::Enter); });
  };
  EXPECT_EQ(propuesto(), "2024-13");
  write_months(bd, 2025);
  // January is proposed although the closing month is open too and comes earlier.
  EXPECT_EQ(propuesto(), "2025-01");
  // The closing month, January and February now count as used. The proposal stays at January, the
  // first ordinary month that is open.
  bd.execute("UPDATE periodos_mensuales SET sq_doctos_en_periodo = 7 WHERE id_periodo_mensual <= '2025-02'");
  EXPECT_EQ(propuesto(), "2025-01");
}

TEST_F(Seleccion, la_fila_marcada_es_la_que_se_devuelve) {
  const struct {
    // Names the case in the failure message, since functions can't be printed.
    const char* que;
    // The list has three rows: CF, 576937-K and 3482157-6. "abajo" goes from row 1 to 2, 3 and
    // back to 2. Arrows stop at both ends, and PageDown leaves the selection where it was. Text
    // typed after a click wins over the clicked row.
    std::function<void(Ventana&)> hacer;
    const char* respuesta;
  } casos[] = {
      {"abajo", [](Ventana& v) { v.tecla(Key::Down).tecla(Key::Down).tecla(Key::Up).tecla(Key::Enter); },
       "576937-K"},
      {"más arriba de la primera", [](Ventana& v) { v.tecla(Key::Up).tecla(Key::Enter); }, "CF"},
      {"más abajo de la última",
       [](Ventana& v) { v.tecla(Key::Down).tecla(Key::Down).tecla(Key::Down).tecla(Key::Enter); },
       "3482157-6"},
      {"otra página", [](Ventana& v) { v.tecla(Key::PageDown).tecla(Key::Enter); }, "CF"},
      {"de varias, la primera", [](Ventana& v) { v.teclear("r").tecla(Key::Enter); }, "CF"},
      {"clic y botón", [](Ventana& v) { v.clic("nit", 2).pulsar("pb_1"); }, "576937-K"},
      {"clic y seguir tecleando", [](Ventana& v) { v.clic("nit", 2).teclear("cf").tecla(Key::Enter); }, "CF"},
      {"doble clic", [](Ventana& v) { v.doble_clic("nit", 3); }, "3482157-6"},
      {"doble clic debajo de las filas, y seguir tecleando",
       [](Ventana& v) {
         const QWidget& lista = *v->findChild<DataWindow*>("dw_1")->viewport();
         // A point in the empty area, 5 pixels above the lower edge. It is converted to the
         // window's coordinates because the click is sent to the window and not to the list.
         const QPoint abajo = lista.mapTo(lista.window(), lista.rect().bottomLeft() + QPoint(50, -5));
         QTest::mouseDClick(v->windowHandle(), Qt::LeftButton, {}, abajo);
         // The double click chose nothing, and typing must still reach the search field.
         v.teclear("576").tecla(Key::Enter);
       },
       "576937-K"},
      {"en la lista", [](Ventana& v) { v.tecla(Key::Tab).tecla(Key::Down).tecla(Key::Enter); }, "576937-K"},
      {"escape", [](Ventana& v) { v.clic("nit", 2).tecla(Key::Esc); }, ""},
      {"cerrar", [](Ventana& v) { v.clic("nit", 2).cerrar(); }, ""},
  };
  for (const auto& [que, hacer, respuesta] : casos)
    EXPECT_EQ(elegir("ws_clientes_y_proveedores", {}, hacer).text(), respuesta) << que;
}

TEST_F(Seleccion, la_empresa_la_decide_el_usuario_y_no_un_enter_de_antes) {
  oficina.elegir_empresa("");
  // Stored as the company that this user chose last, which the list selects when it opens.
  f_opcion_usuario_guardar("admin", "EMPRESA", "MARTILLO");
  const Text elegida = elegir("ws_empresas", {}, [](Ventana& lista) {
    EXPECT_EQ(lista.titulo(), "Empresas a las que tiene acceso el usuario admin");
    EXPECT_EQ(lista.celda("nombre", 1), "*** SIN EMPRESA ***");
    // The row without a company and the two active companies. "Agropecuaria Vieja" is inactive and
    // isn't shown.
    EXPECT_EQ(lista.filas(), 3);
    // The last argument marks the key as repeated: Enter is still held down from the window
    // before. Such an Enter must not choose a company.
    QKeyEvent sigue_apretado(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
    QCoreApplication::sendEvent(lista->focusWidget(), &sigue_apretado);
    // Without the argument "ESCAPE" the user must decide, so Esc doesn't close the list.
    EXPECT_TRUE(lista.tecla(Key::Esc).abierta());
    lista.tecla(Key::Enter);
  });
  EXPECT_EQ(elegida, "MARTILLO");  // the company that the user chose last

  // With the argument "ESCAPE", the list has no row "SIN EMPRESA". The company that the user chose last is
  // selected, and the button returns it.
  const auto aceptar = [](Ventana& lista) { lista.pulsar("pb_1"); };
  for (const char* ultima : {"MARTILLO", "0000000001"}) {
    f_opcion_usuario_guardar("admin", "EMPRESA", ultima);
    EXPECT_EQ(elegir("ws_empresas", "ESCAPE", aceptar), ultima);
  }
  // The company that is open here is selected, although the user last chose another one at another
  // workstation.
  oficina.elegir_empresa("MARTILLO");
  EXPECT_EQ(elegir("ws_empresas", "ESCAPE", aceptar), "MARTILLO");
  oficina.elegir_empresa("");
  f_opcion_usuario_guardar("admin", "EMPRESA", "YA NO EXISTE");
  // The stored company doesn't exist, so the first company is selected. In the mode below, the
  // first row is the one without a company.
  EXPECT_EQ(elegir("ws_empresas", "ESCAPE", aceptar), "0000000001");
  EXPECT_EQ(elegir("ws_empresas", "", aceptar), "(NULL!ID)");
  // Leaves one active company. The row without a company stays selected, because the stored choice
  // still names a company that isn't there.
  oficina.otra_estacion().execute("UPDATE empresas SET empresa_activa = 'N' WHERE id_empresa <> 'MARTILLO'");
  oficina.otra_estacion().commit();
  EXPECT_EQ(elegir("ws_empresas", "", aceptar), "(NULL!ID)");
  // Now the user has no stored choice at all. In that case the only active company is selected in
  // both modes.
  oficina.otra_estacion().execute("UPDATE usuarios SET opciones = NULL");
  oficina.otra_estacion().commit();
  for (const char* modo : {"ESCAPE", ""}) EXPECT_EQ(elegir("ws_empresas", modo, aceptar), "MARTILLO");

  // A double click takes the row under the mouse, whichever one was selected when the list opened.
  const auto primera = [](Ventana& lista) { lista.doble_clic("nombre", 1); };
  EXPECT_EQ(elegir("ws_empresas", {}, primera), "(NULL!ID)");
  EXPECT_EQ(elegir("ws_empresas_activas_e_inactivas", "ESCAPE", primera), "0000000001");
  EXPECT_EQ(elegir("ws_empresas", "ESCAPE", [](Ventana& lista) { lista.tecla(Key::Esc); }), "");
}

TEST_F(Seleccion, un_usuario_ve_solo_sus_empresas) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "usuarios", {{"id_usuario", "ana"}});
  // "ana" has access to the inactive company, and level 0 for the active one, which counts as no
  // access. Each list thus shows which of the two conditions it applies.
  insert(bd, "usuarios_empresas",
         {{"idf_usuario", "ana"}, {"idf_empresa", "VIEJA"}, {"nivel_de_acceso", "1"}});
  insert(bd, "usuarios_empresas",
         {{"idf_usuario", "ana"}, {"idf_empresa", "MARTILLO"}, {"nivel_de_acceso", "0"}});
  bd.commit();
  // The lists read the user from this global, so it is changed before they open.
  gs_usuario = "ana";
  const struct {
    const char* clase;
    // The lists with one row are those that include inactive companies. The last list stays empty
    // because VIEJA has no document types.
    int filas;
  } casos[] = {{"ws_empresas", 0},
               {"ws_empresas_activas_e_inactivas", 1},
               {"ws_empresas_para_copiar_nomenclatura", 1},
               {"ws_tipos_documentos_todas_empresas", 0}};
  for (const auto& [clase, filas] : casos)
    elegir(clase, "ESCAPE", [&](Ventana& lista) {
      EXPECT_EQ(lista.filas(), filas) << clase;
      lista.cerrar();
    });
}

TEST_F(Seleccion, una_de_varias_opciones) {
  // The answer is the position of the chosen option, counted from 1, or 0 when the window is
  // closed without a choice.
  const auto preguntar = [&](const char* opciones, std::function<void(Ventana&)> hacer) {
    oficina.en_el_dialogo(std::move(hacer));
    return f_seleccion_opciones("Importar", opciones);
  };
  // The semicolon at the end doesn't add a third, empty option.
  EXPECT_EQ(preguntar("Otra empresa;Un archivo;",
                      [](Ventana& lista) {
                        EXPECT_EQ(lista.titulo(), "Importar");
                        EXPECT_EQ(lista.filas(), 2);
                        lista.tecla(Key::Down).tecla(Key::Enter);
                      }),
            2);
  // The empty option still counts as a position, so "Tres" gives 3.
  EXPECT_EQ(preguntar("Una;;Tres", [](Ventana& lista) { lista.elegir("Tres"); }), 3);
  EXPECT_EQ(preguntar("Una;Dos",
                      [](Ventana& lista) {
                        lista.tecla(Key::Tab).clic("texto", 1).tecla(Key::Down).tecla(Key::Enter);
                      }),
            2);
  EXPECT_EQ(preguntar("Una;Dos",
                      [](Ventana& lista) {
                        // Esc doesn't leave this list; it has to be closed.
                        EXPECT_TRUE(lista.tecla(Key::Esc).abierta());
                        lista.cerrar();
                      }),
            0);
}

TEST_F(Seleccion, los_valores_que_una_columna_del_reporte_muestra) {
  Window ventana(Window::Kind::Main, "Reporte", 3000, 2000);
  DataWindow reporte(ventana, "dw_1", "dws_documentos_contables_1_tipo", {0, 0, 2900, 900});
  DataWindow filtro(ventana, "dw_filtro", "", {0, 900, 2900, 900});
  QString falla;
  // A minimal definition with the one column that the dialog needs: the name of the report's
  // column whose values are wanted.
  filtro.set_definition(Definition::parse("filtro", "list\ncolumns\n  campo text 40\n", &falla));
  reporte.set_transaction(oficina.otra_estacion());
  EXPECT_GE(reporte.retrieve("PDA"), 0);
  // The apostrophe and the tilde have a meaning of their own in DataWindow expressions, so such a
  // value shows whether the text is handled literally. Two rows get it, and it must be offered
  // once.
  reporte.set(1, "descripcion", "Ana's ~ café");
  reporte.set(2, "descripcion", "Ana's ~ café");
  reporte.set(3, "descripcion", null);
  // Gives one row the negative of another amount, so that typing "8250" has two possible matches.
  reporte.set(reporte.find("valor", 3500), "valor", -8250);
  // Only rows that pass the filter count: the dialog must offer the values that the report shows
  // at the moment.
  reporte.set_filter("month(mes) = 1");
  reporte.filter();

  const str_parametros_vorovevivov_ws parametros{&reporte, &filtro};
  // The window doesn't open while the filter has no condition.
  EXPECT_EQ(open_window("ws_campos_vorove_vivov", parametros).text, "");
  // Adds the condition that was missing. Its column is set for each case below.
  filtro.insert();
  const struct {
    // `valores` joins the offered texts with a bar. The bar at the start of "|Ana's ~ café" is an
    // empty first entry for the row without a description. Amounts and months appear as the report
    // formats them, and "8250" finds 8,250.00, not -8,250.00.
    const char *campo, *titulo, *valores, *tecleado, *respuesta;
  } casos[] = {
      {"descripcion", "Descripcion", "|Ana's ~ café", "a's ~", "Ana's ~ café"},
      {"descripcion", "Descripcion", "|Ana's ~ café", "'", "Ana's ~ café"},
      {"mes", "Periodo", "01/2024", "2024", "01/2024"},
      {"valor", "Valor", "-8,250.00|8,250.00|8,910.00", "8250", "8,250.00"},
  };
  for (const auto& [campo, titulo, valores, tecleado, respuesta] : casos) {
    filtro.set(1, "campo", campo);
    const Text elegido = elegir("ws_campos_vorove_vivov", parametros, [&](Ventana& lista) {
      QStringList ofrecidos;
      for (int fila = 1; fila <= lista.filas(); ++fila) ofrecidos << lista.celda("texto", fila);
      EXPECT_EQ(lista.titulo(), QString("Valores de \"%1\"").arg(titulo));
      EXPECT_EQ(ofrecidos.join('|'), valores);
      lista.teclear(tecleado).tecla(Key::Enter);
    });
    EXPECT_EQ(elegido, respuesta) << campo;
  }
}

TEST_F(Seleccion, un_perfil_solo_se_pregunta_cuando_hay_varios) {
  const TemporaryFolder carpeta;
  const Text archivo = carpeta.file("perfiles.ini");
  // The file doesn't exist yet. There is no profile to choose, so the call returns at once without
  // a dialog.
  EXPECT_EQ(open_window("ws_perfiles_de_conexion", archivo).text, "");
  EXPECT_FALSE(write_file(archivo, "[Perfiles]\r\nListado=uno\r\n"));
  // A single profile is returned without asking. No user action is registered here, so a dialog
  // would have nobody to answer it.
  EXPECT_EQ(open_window("ws_perfiles_de_conexion", archivo).text, "uno");
  EXPECT_FALSE(write_file(archivo, "[Perfiles]\r\nListado=uno;dos\r\n[dos]\r\nNombre=Oficina central\r\n"));
  EXPECT_EQ(
      elegir("ws_perfiles_de_conexion", archivo, [](Ventana& lista) { lista.elegir("Oficina central"); }),
      "dos");
}

TEST_F(Seleccion, una_fecha_del_calendario) {
  const struct {
    // Title and date, separated by a semicolon. The first case also shows that a short date such
    // as 3/5/24 is understood and returned in full.
    const char* parametro;
    int tecla;
    const char* respuesta;
  } casos[] = {{"Fecha de inicio;3/5/24", Key::Enter, "03/05/2024"},
               {"Fecha de inicio;03/05/2024", Key::Esc, ""}};
  for (const auto& [parametro, tecla, respuesta] : casos)
    EXPECT_EQ(elegir("ws_fecha", parametro,
                     [&](Ventana& calendario) {
                       EXPECT_EQ(calendario.titulo(), "Fecha de inicio");
                       calendario.tecla(tecla);
                     }),
              respuesta);
  // The whole date, the date without slashes, and the day alone. The missing month and year come
  // from the date with which the calendar opened.
  for (const char* tecleada : {"20/05/2024", "200524", "20"})
    EXPECT_EQ(elegir("ws_fecha", "Fecha;01/05/2024",
                     [&](Ventana& calendario) { calendario.teclear(tecleada).tecla(Key::Enter); }),
              "20/05/2024");
  EXPECT_EQ(elegir("ws_fecha", "Fecha;01/05/2024",
                   [](Ventana& calendario) {
                     // June has 30 days, so Enter refuses the text and leaves it there. Backspace
                     // removes just the 6, and the 5 completes 31/05.
                     calendario.teclear("31/06").tecla(Key::Enter);
                     EXPECT_TRUE(calendario.abierta());
                     calendario.tecla(Key::Backspace).teclear("5").tecla(Key::Enter);
                   }),
            "31/05/2024");
  EXPECT_EQ(elegir("ws_fecha", "Fecha;01/05/2024",
                   [](Ventana& calendario) {  // Spanish keyboards need Shift for the slash
                     // Shift arrives as a key of its own between the two parts. It mustn't end the
                     // text, or "/06" would lose the 20 before it.
                     calendario.teclear("20").tecla(Key::ShiftKey).teclear("/06").tecla(Key::Enter);
                   }),
            "20/06/2024");
  EXPECT_EQ(elegir("ws_fecha", "Fecha;01/05/2024",
                   [](Ventana& calendario) {  // right click on the typed text
                     auto* escrito = calendario.teclear("20")->findChild<TypedLine*>();
                     QContextMenuEvent asked(QContextMenuEvent::Mouse, {}, {});
                     // Asking for the context menu mustn't discard what was typed, so Enter still
                     // takes day 20.
                     QCoreApplication::sendEvent(escrito, &asked);
                     calendario.tecla(Key::Enter);
                   }),
            "20/05/2024");
  EXPECT_EQ(elegir("ws_fecha", "Fecha;20/05/2024",
                   [](Ventana& calendario) {  // replaces the year above the days
                     calendario.pulsar("2024").teclear("2023").tecla(Key::Enter);
                   }),
            "20/05/2023");
  EXPECT_EQ(elegir("ws_fecha", "Fecha;01/05/2024",
                   [](Ventana& calendario) {  // the first day shown is grey: a click on it turns to April
                     const auto* dias = calendario->findChild<QTableView*>();
                     // Row 0 of the table holds the names of the weekdays, so the days begin at
                     // row 1. May 2024 begins on a Wednesday, and the week that starts on Sunday
                     // shows 28 April first.
                     const QPoint primero = dias->visualRect(dias->model()->index(1, 0)).center();
                     QTest::mouseDClick(calendario->windowHandle(), Qt::LeftButton, {},
                                        dias->viewport()->mapTo(calendario.operator->(), primero));
                   }),
            "28/04/2024");
  // The arrow moves on by one day, here into the next month and year.
  EXPECT_EQ(elegir("ws_fecha", "Fecha;31/12/2023", [](Ventana& c) { c.tecla(Key::Right).pulsar("pb_1"); }),
            "01/01/2024");
  // Without a date in the argument, the calendar starts at today.
  EXPECT_EQ(elegir("ws_fecha", "Fecha;", [](Ventana& c) { c.pulsar("pb_1"); }), Text(today()));
}

TEST_F(Seleccion, aparece_cuando_ya_sabe_todo_lo_que_muestra) {
  // Builds the window without showing it, so whatever it reads here happens before the counting
  // starts.
  const std::unique_ptr<Window> meses(Windows::prepare("ws_periodos_mensuales"));
  meses->show();
  int preguntas = 0;
  // Called when the database is asked something. It only counts: the empty Fault lets the
  // statement go on as usual.
  conexionbd.of_bd().disturb([&] { return ++preguntas, Fault(); });
  esperar();  // draws the window
  // Removes the callback while `preguntas` still exists. The window is destroyed after that
  // variable, and a query at that point would otherwise use it.
  conexionbd.of_bd().disturb({});
  EXPECT_EQ(preguntas, 0);
}
