// Where the next account goes in an entry. Users type whole months without looking, so this must not depend
// on what they did before.
#include <QApplication>

#include "tests/journal/con_impuestos.h"

namespace {

// Fixture for the keyboard tests. A test drives a Ventana the way a user would, and the
// table-driven ones hold each case as a list of Paso, steps that run in order on the same sheet.
// The static helpers find their way by where the focus is, so they work wherever an earlier step
// left the cursor.
class Seguir : public ConImpuestos {
 protected:
  using Paso = std::function<void(Ventana&)>;

  // Stores two PDA entries, one in April and one in May, both described as "Vieja", which is the
  // text the tests choose in lists. They are written from another station, so a sheet meets them
  // as stored data.
  Seguir() {
    write_entry(oficina.otra_estacion(), "PDA", "7", {2024, 4, 3}, {{"601002", 100}, {"101001", -100}},
                {{"descripcion", "Vieja"}, {"idf_nit", "CF"}, {"valor", null}});
    write_entry(oficina.otra_estacion(), "PDA", "8", {2024, 5, 3}, {{"601002", 100}, {"101001", -100}},
                {{"descripcion", "Vieja"}, {"valor", null}});
    // Ties the tax number CF to document PDA-7, the first entry above. The case "from the
    // template" types CF, presses F7 and expects the lines of that entry.
    insert(oficina.otra_estacion(), "empresas_cyp",
           {{"idf_empresa", "0000000001"}, {"idf_nit", "CF"}, {"idf_documento_contable", "PDA-7"}});
    EXPECT_FALSE(oficina.otra_estacion().commit());
  }

  // Asks the application for the focus, because typing happens in a field inside dw_2. If no
  // widget has the focus, the answer is false.
  static bool esta_en_las_lineas(const Ventana& hoja) {
    return hoja->findChild<DataWindow*>("dw_2")->isAncestorOf(QApplication::focusWidget());
  }
  // Enter is pressed until the focus reaches the lines, so the number of header fields doesn't
  // matter. In the lines already, it presses nothing. The limit of 20 ends the loop if the focus
  // never gets there, and the test then fails on what it expects instead of hanging.
  static void a_las_lineas(Ventana& hoja) {
    for (int veces = 0; veces < 20 && !esta_en_las_lineas(hoja); ++veces) hoja.tecla(Key::Enter);
  }
  static void al_encabezado(Ventana& hoja) {
    for (int veces = 0; veces < 40 && esta_en_las_lineas(hoja); ++veces) hoja.tecla(Key::Tab, Key::Shift);
  }
  // Types a whole debit line. The first Enter leaves the account, the second passes over the
  // description, and the one after the amount goes on to the next line, where another account can
  // be typed at once.
  static void debe(Ventana& hoja, const char* cuenta, const char* cantidad) {
    hoja.teclear(cuenta).tecla(Key::Enter).tecla(Key::Enter).teclear(cantidad).tecla(Key::Enter);
  }
  // F5 fills in the amount that balances the entry: after a debit of 60.00 the line gets -60.00.
  // No Enter follows, so the cursor stays in this line.
  static void lo_que_falta(Ventana& hoja, const char* cuenta) {
    hoja.teclear(cuenta).tecla(Key::Enter).tecla(Key::Enter).tecla(Key::F5);
  }
  // The step keeps only the two pointers, so the texts must outlive it, as string literals do.
  static Paso campo(const char* nombre, const char* texto) {
    return [=](Ventana& hoja) { hoja.escribir(nombre, texto).tecla(Key::Enter); };
  }
  // The choice is given before the button is pressed, because the list that opens has to be
  // answered during the press. The step uses the fixture's oficina, so it must not outlive the
  // test.
  Paso boton(const char* boton, const char* eleccion) {
    return [=, this](Ventana& hoja) {
      oficina.elegir(eleccion);
      hoja.pulsar(boton);
    };
  }
};

}  // namespace

// The program has booked a purchase on merchandise. The next account typed replaces that of the merchandise,
// and no other.
TEST_F(Seguir, la_cuenta_del_gasto_toma_el_lugar_del_complemento) {
  const struct {
    const char* caso;
    std::vector<Paso> pasos;
    // Holds for each case that names no entry of its own. The total of 1120 contains 12% tax: 1120
    // / 1.12 = 1000 for the expense and 120 for 101004. Where 50 is withheld, the supplier gets
    // 1120 - 50 = 1070 and 201003 the other 50, so the lines still add up to zero.
    const char* asiento = "201001 -1120.00, 101004 120.00, 601002 1000.00";
  } casos[] = {
      {"at once", {}},
      {"back from the header",
       {a_las_lineas, al_encabezado, [](Ventana& hoja) { hoja.teclear("1").tecla(Key::Enter); }}},
      {"up from the first field", {[](Ventana& hoja) { hoja.clic("fecha").tecla(Key::Up); }}},
      {"past another line", {[](Ventana& hoja) {
         // Visits the second line and comes back, then leaves for the header. The expense line
         // must still be the one that waits.
         hoja.clic("descripcion", 1).tecla(Key::Down).tecla(Key::Up).clic("comentario");
       }}},
      {"a tax typed by hand",
       {campo("retencion_isr", "50")},
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 601002 1000.00"},
      {"a small taxpayer, by mistake", {campo("nit", "5-P"), campo("nit", "0-0")}},
      {"a supplier of whom tax is withheld",
       {campo("nit", "5-5")},
       "201001 -1070.00, 101004 120.00, 201003 -50.00, 601002 1000.00"},
      {"exempt, by mistake", {[this](Ventana& hoja) {
         // Moves the whole 1120 out of the goods and then back, so the lines are worked out twice
         // before the user types his account.
         repartir(hoja, {{"otros_impuestos", "1120"}, {"bienes", "0"}});
         repartir(hoja, {{"otros_impuestos", "0"}, {"bienes", "1120"}});
       }}},
  };
  for (const auto& [caso, pasos, asiento] : casos) {
    SCOPED_TRACE(caso);
    Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0").escribir("descripcion", "Papel");
    total(hoja, "1120");
    for (const Paso& paso : pasos) paso(hoja);
    // Some steps end in the header and others in the lines. This does nothing for the latter.
    a_las_lineas(hoja);
    // Only the account is typed. The 1000.00 must come from the line that it replaces; in a new
    // line it would have no amount.
    hoja.teclear("601002").tecla(Key::F11);
    EXPECT_EQ(lineas(hoja).join(", "), asiento);
  }
}

// No expense line waits for the user's own account here, so the next account typed begins a new line.
TEST_F(Seguir, lo_que_se_teclea_despues_no_reemplaza_nada) {
  const Paso sesenta = [](Ventana& hoja) {
    a_las_lineas(hoja);
    debe(hoja, "601002", "60");
  };
  const Paso completo = [](Ventana& hoja) { lo_que_falta(hoja, "101001"); };
  const Paso salvar = [](Ventana& hoja) { hoja.tecla(Key::F11); };
  const struct {
    const char* caso;
    std::vector<Paso> pasos;
    // What the entry holds before the last two lines are typed. It ends with a comma and a space
    // because those lines are appended to it, and it is empty where there were no lines. Each of
    // these entries balances, so F5 later supplies exactly -20.00.
    const char* habia = "601002 60.00, 101001 -60.00, ";
    const char* tipo = "PDA";
  } casos[] = {
      {"the header was corrected", {sesenta, completo, al_encabezado, a_las_lineas}},
      {"saved", {sesenta, completo, salvar}},
      {"saved from the next line",
       {sesenta, completo, [](Ventana& hoja) { hoja.tecla(Key::Enter); }, salvar}},
      {"saved from the header", {sesenta, completo, al_encabezado, salvar, a_las_lineas}},
      {"saved without a line",
       {a_las_lineas,
        [this](Ventana& hoja) {
          // Saving a document without lines raises a question, and "Si" accepts it.
          oficina.elegir("Si");
          hoja.tecla(Key::F11);
        }},
       ""},
      {"stored long ago", {boton("Recuperar", "Vieja"), a_las_lineas}, "601002 100.00, 101001 -100.00, "},
      {"copied",
       {a_las_lineas,
        boton("Copiar el detalle contable de un documento del mismo tipo ya ingresado", "Vieja")},
       "601002 100.00, 101001 -100.00, "},
      {"from the template",
       {campo("nit", "CF"), a_las_lineas, [](Ventana& hoja) { hoja.tecla(Key::F7); }},
       "601002 100.00, 101001 -100.00, "},
      {"another line deleted",
       {sesenta, completo,
        [this](Ventana& hoja) {
          // F5 left the cursor in the second line, so an Enter comes first to begin the third.
          // That line is then deleted, which leaves the default entry.
          debe(hoja.tecla(Key::Enter), "601001", "5");
          oficina.elegir("Si");
          hoja.clic("debe", 3).pulsar("Eliminar detalle contable");
        }}},
      {"a tax that the user doesn't want so",
       {[this](Ventana& hoja) {
         // The total gives three lines: -1120, 120 and 1000. The user changes them to 240 of tax
         // and 880 of expense, which still balance (240 + 880 = 1120) but no longer match the tax
         // in the total. The save therefore asks twice, and after "No" and "Si" the typed amounts
         // stay.
         total(hoja, "1120");
         a_las_lineas(hoja);
         hoja.teclear("601002").clic("debe", 3).teclear("880").clic("debe", 2).teclear("240");
         oficina.elegir("No").elegir("Si");
         hoja.tecla(Key::F11);
       }},
       "201001 -1120.00, 101004 240.00, 601002 880.00, ",
       "CRE"},
  };
  for (const auto& [caso, pasos, habia, tipo] : casos) {
    SCOPED_TRACE(caso);
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir("descripcion", "Ajuste");
    for (const Paso& paso : pasos) paso(hoja);
    debe(hoja, "601003", "20");
    lo_que_falta(hoja, "101002");
    hoja.tecla(Key::F11);
    EXPECT_EQ(lineas(hoja).join(", "), habia + QString("601003 20.00, 101002 -20.00"));
  }
}

// The user has pressed Enter too often, so the account that he meant for the expense line is in the next
// line, without an amount.
TEST_F(Seguir, una_cuenta_sin_cantidad_no_desaparece_sin_una_pregunta) {
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "1120");
  a_las_lineas(hoja);
  // The three Enters pass the account, the description and the amount of the expense line, so
  // 601002 lands in the line below it.
  hoja.tecla(Key::Enter).tecla(Key::Enter).tecla(Key::Enter).teclear("601002");
  // After "No" nothing is saved and the account is still there, so the second F11 asks again.
  // After "Si" the line without an amount is dropped and the merchandise keeps its 1000.00.
  for (const char* respuesta : {"No", "Si"}) {
    oficina.elegir(respuesta);
    hoja.tecla(Key::F11);
    EXPECT_EQ(oficina.pregunta(), "La cuenta 6-01-002 no tiene cantidad. ¿Desea salvar el asiento sin ella?");
  }
  EXPECT_EQ(lineas(hoja).join(", "), "201001 -1120.00, 101004 120.00, 101005 1000.00");
}

// With one Enter too few in the header, the total was typed into another field.
TEST_F(Seguir, una_cuenta_sin_ninguna_cantidad_no_se_salva_sin_una_pregunta) {
  const int habia = oficina.filas("documentos_contables");
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("descripcion", "1120");
  a_las_lineas(hoja);
  oficina.elegir("No");
  hoja.teclear("601002").tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(), "La cuenta 6-01-002 no tiene cantidad. ¿Desea salvar el asiento sin ella?");
  EXPECT_EQ(oficina.filas("documentos_contables"), habia);
}

// A document has no entry if its total was typed into another field, or if F11 was pressed before the lines
// were typed. So the save asks.
TEST_F(Seguir, un_documento_sin_asiento_no_se_salva_sin_una_pregunta) {
  const struct {
    // The last field is where the cursor must be after the refused save. A sale goes to its total
    // even if the description was typed, while a PDA with only a description stays there.
    const char *tipo, *campo, *escrito, *sigue_en;
  } casos[] = {{"VEN", "descripcion", "Venta1120", "docto.valor"},
               {"PDA", "valor", "1120", "docto.valor"},
               {"PDA", "descripcion", "Ajuste", "docto.descripcion"}};
  const int habia = oficina.filas("documentos_contables");
  for (const auto& [tipo, campo, escrito, sigue_en] : casos) {
    Ventana hoja = abrir(tipo).tecla(Key::F4).escribir(campo, escrito);
    oficina.elegir("No");
    hoja.tecla(Key::F11);
    EXPECT_EQ(oficina.pregunta(), "El documento no tiene asiento. ¿Desea salvarlo así?");
    EXPECT_EQ(hoja.texto("st_campo"), sigue_en);
    EXPECT_EQ(oficina.filas("documentos_contables"), habia);
  }
}

TEST_F(Seguir, un_clic_llega_a_la_linea_que_se_ve) {
  // The parentheses make 60 equal lines of 1.00; braces would make a list of two elements. So many
  // lines make the list long enough to scroll, and the third line seen must still be row 3.
  write_entry(oficina.otra_estacion(), "PDA", "9", {2024, 5, 3}, std::vector<Line>(60, {"601002", 1}),
              {{"descripcion", "Larga"}});
  EXPECT_FALSE(oficina.otra_estacion().commit());
  Ventana hoja = abrir("PDA");
  oficina.elegir("Larga");
  hoja.pulsar("Recuperar").clic("debe", 3);
  EXPECT_EQ(hoja->findChild<DataWindow*>("dw_2")->row(), 3);
}

TEST_F(Seguir, lo_que_otra_hoja_salva_no_lleva_el_cursor_a_otra_cantidad) {
  Ventana una = abrir("PDA"), otra = abrir("PDA");
  for (Ventana* hoja : {&una, &otra}) boton("Recuperar", "Vieja")(*hoja);
  // The cursor waits on an amount of the second line while the other sheet saves the same
  // document. The account typed next must begin a third line and leave the -100.00 alone.
  una.clic("haber", 2);
  otra.escribir("descripcion", "Nueva").tecla(Key::F11);
  debe(una, "601003", "70");
  EXPECT_EQ(lineas(una).join(", "), "601002 100.00, 101001 -100.00, 601003 70.00");
}

// After one Enter too few or too many, an account gets into another field. The document's number isn't
// checked: a cheque may have such a number.
TEST_F(Seguir, una_cuenta_no_es_un_texto_ni_una_cantidad) {
  const struct {
    // A null question marks a text that must be accepted as it is. That holds for an amount with
    // decimals, for codes such as 401000 and 601099, and for the document's number.
    const char *campo, *habia, *escrito, *pregunta;
  } casos[] = {
      {"comentario", "Papel", "601002", "6-01-002 es una cuenta. ¿Desea ingresarla en \"Comentario\"?"},
      {"referencia", "R-1", "601002", "6-01-002 es una cuenta. ¿Desea ingresarla en \"Referencia\"?"},
      {"valor", "1120", "401001", "4-01-001 es una cuenta. ¿Desea ingresarla en \"Valor\"?"},
      {"valor", "1120", "401001.00", nullptr},
      {"valor", "1120", "401000", nullptr},
      {"comentario", "Papel", "601099", nullptr},
      {"numero", "7", "601002", nullptr}};
  for (const auto& [campo, habia, escrito, pregunta] : casos) {
    SCOPED_TRACE(std::string(campo) + ' ' + escrito);
    Ventana hoja = abrir("PDA").tecla(Key::F4).escribir(campo, habia).tecla(Key::Enter);
    // Read after Enter, when the field shows its value in its own format, so that the comparison
    // after "No" is with the same format.
    const QString antes = hoja.celda(campo);
    if (pregunta) oficina.elegir("No");
    hoja.escribir(campo, escrito).tecla(Key::Enter);
    if (!pregunta) continue;
    EXPECT_EQ(oficina.pregunta(), pregunta);
    EXPECT_EQ(hoja.celda(campo), antes);
    oficina.elegir("Si");
    // Types without choosing the field again: after "No" the cursor must still be in it.
    hoja.teclear(escrito).tecla(Key::Enter);
    // An amount is shown with separators and decimals. 401001 appears as 401,001.00, and without
    // the comma it is 401001.00.
    EXPECT_EQ(hoja.celda(campo).remove(u','), QString(escrito) + (QString(campo) == "valor" ? ".00" : ""));
    // The user has confirmed this code, so it is now accepted without a question.
    hoja.escribir(campo, "1").escribir(campo, escrito).tecla(Key::Enter);
  }
}

TEST_F(Seguir, una_cuenta_no_es_la_descripcion_de_una_linea_ni_su_cantidad) {
  Ventana hoja = abrir("CRE").tecla(Key::F4).escribir("nit", "0-0");
  total(hoja, "1120");
  a_las_lineas(hoja);
  oficina.elegir("No").elegir("No");
  // The first Enter goes from the account to the description. There 601002 is refused, and "Papel
  // 4" takes its place. The next account, typed as the amount, is refused too, so the 1000.00
  // stays. These are the two answers "No" given above.
  hoja.tecla(Key::Enter).teclear("601002").tecla(Key::Enter).teclear("Papel 4").tecla(Key::Enter);
  hoja.teclear("601003").tecla(Key::Enter).tecla(Key::F11);
  EXPECT_EQ(lineas(hoja).join(", "), "201001 -1120.00, 101004 120.00, 101005 1000.00");
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM detalles_de_diario WHERE descripcion = 'Papel 4'"), 1);
}
