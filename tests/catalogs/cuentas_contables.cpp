// The chart of accounts: typed, copied from another company, exported and imported.
#include <QFile>
#include <QTemporaryDir>

#include "app/conexiones.h"
#include "app/globales.h"
#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/banks/w_cuentasbancarias.h"
#include "tests/driver/oficina.h"
#include "tests/support/failing_statement.h"

namespace {

// Checks the chart of accounts through its window: codes and their format, repeated codes,
// deletions, changes that alter old documents, and whole charts that are copied, exported or
// imported. The button "Importar" works in two ways: with accounts in the list it writes them to a
// file, and with an empty list it asks for a source. Tests that replace a chart therefore delete
// the rows first, and nothing is stored until F11. Another workstation is played by a second
// connection, and failures are injected into the window's own connection.
const char* const desde_empresa = "Catálogo de cuentas de empresa definida en el sistema";
// These texts are the choices offered when a chart is imported. They are passed to elegir, so they
// must be the same as in the dialog.
const char* const desde_archivo = "Catálogo de cuentas en un archivo";

// Creates "ENCINA", a company with two accounts, whose codes have another format.
void crear_encina(Oficina& oficina) {
  // The accounts are written through the second connection, so the window has to read them from
  // the database like those of a real company.
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas",
         {{"id_empresa", "ENCINA"}, {"nombre", "La Encina"}, {"mascara_de_cuenta", "##-####"}});
  // The last digit decides the rest: "110000" is a title of level 1, and "110001" is an account of
  // level 2 that takes entries. With the format ##-#### there are no more levels.
  for (const char* cuenta : {"110000", "110001"})
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", cuenta + QString("E")},
            {"idf_tipo_de_cuenta", "0004"},
            {"idf_empresa", "ENCINA"},
            {"cuenta", cuenta},
            {"nombre", "Caja"},
            {"uso_de_la_cuenta", QString(cuenta).endsWith('1') ? "O" : "T"},
            {"nivel_de_la_cuenta", QString(cuenta).endsWith('1') ? 2 : 1}});
  // ASSERT_FALSE returns from the function when the commit reports a fault, and this works only in
  // a function that returns void.
  ASSERT_FALSE(bd.commit());
}

// Opens a company without accounts, and without a name, as older versions allowed.
void elegir_cedro(Oficina& oficina) {
  // Inserts through the window's own connection, where the row can be chosen before it is
  // committed. The format is the one of the company that is open, so a chart copied from there
  // needs no other format.
  insert(conexionbd.of_bd(), "empresas",
         {{"id_empresa", "CEDRO"}, {"mascara_de_cuenta", gs_mascara_empresa}, {"iso_pais", "GT"}});
  oficina.elegir_empresa("CEDRO");
  ASSERT_FALSE(conexionbd.of_bd().commit());
}

// A file that can't be opened gives an empty array, so a missing export shows up as a failed
// comparison later.
QByteArray leer(const QString& archivo) {
  QFile file(archivo);
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}
// Replaces the file's content. The size is compared because a write can also stop early.
void escribir(const QString& archivo, const QByteArray& contenido) {
  QFile file(archivo);
  ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(contenido) == contenido.size());
}

}  // namespace

TEST(Cuentas, se_ven_con_guiones_o_no_se_ven) {
  Oficina oficina;
  // Fails one statement more in each turn while the window opens, until the window opens without a
  // failure.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    // The optional allows the failure to be removed before the end of the turn, while the window
    // lives on.
    std::optional<FailingStatement> falla(std::in_place, conexionbd.of_bd(), paso);
    Ventana ventana = oficina.abrir<w_cuentas_contables>();
    fallo = falla->has_failed();
    // Everything after this must work normally. Otherwise a later statement could fail and be
    // taken for a fault of the opening.
    falla.reset();
    EXPECT_EQ(oficina.mensaje(), fallo ? "El disco está lleno." : "") << paso;
    // After a failure the list may be empty, and then there is no first row to check.
    if (ventana.filas() > 0) {
      EXPECT_EQ(ventana.celda("cuenta", 1), "1-00-000") << paso;
    }
    // A typed code gets its dashes even if a query has failed while the window opened.
    ventana.tecla(Key::F4).teclear("199999").tecla(Key::Enter);
    EXPECT_EQ(ventana.celda("cuenta"), "1-99-999") << paso;
    // The typed account is never saved, so closing the window asks about it.
    oficina.elegir("No");
    ventana.cerrar();
  }
}

TEST(Cuentas, de_una_empresa_sin_formato_esperan_a_que_lo_tenga) {
  Oficina oficina;
  EXPECT_EQ(oficina.otra_estacion().execute("UPDATE empresas SET mascara_de_cuenta = NULL"), 1);
  ASSERT_FALSE(oficina.otra_estacion().commit());
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The code is complete, but without a format its levels can't be told apart, so it must be
  // refused.
  ventana.tecla(Key::F4).escribir("cuenta", "101009").tecla(Key::Enter);
  EXPECT_EQ(oficina.mensaje(),
            "Falta elegir el formato de las cuentas de esta empresa. Se hace en Configuración > Empresas.");
}

TEST(Cuentas, una_nueva_sabe_por_su_codigo_que_uso_y_nivel_tiene) {
  Oficina oficina;
  elegir_cedro(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // With the format #-##-### the level is the last group that isn't all zeros: 1-01-001 gives 3,
  // 1-01-000 gives 2 and 1-00-000 gives 1. In 1-10-000 the middle group is "10", so a zero at its
  // end doesn't lower the level. Only the deepest level takes entries.
  struct {
    const char *cuenta, *uso;
    int nivel;
  } const casos[] = {{"101001", "Operar", 3},
                     {"101000", "Consolidar", 2},
                     {"110000", "Consolidar", 2},
                     {"100000", "Consolidar", 1}};
  for (const auto& [cuenta, uso, nivel] : casos) {
    ventana.tecla(Key::F4).teclear(cuenta).tecla(Key::Enter).teclear("Caja").tecla(Key::Enter);
    // The code alone gives use and level, so they are neither typed nor chosen here.
    ventana.teclear("Caja").tecla(Key::F11);
    EXPECT_EQ(ventana.celda("uso"), uso) << cuenta;
    EXPECT_EQ(oficina.valor("SELECT nivel_de_la_cuenta FROM cuentas_contables WHERE idf_empresa = 'CEDRO' "
                            "AND cuenta = :cuenta",
                            cuenta),
              nivel);
  }
}

TEST(Cuentas, un_codigo_a_medias_no_pasa_y_sin_codigo_o_clasificacion_no_se_guarda) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  const int antes = oficina.filas("cuentas_contables");
  // The first code is one digit short. The second has all six, but zeros alone name no account.
  for (const char* codigo : {"10100", "000000"}) {
    ventana.tecla(Key::F4).teclear(codigo).tecla(Key::Enter);
    EXPECT_EQ(oficina.mensaje(), "Zerozez uvirurur requiere que ingrese todos los dígitos en la cuenta");
    ventana.tecla(Key::Esc);
  }
  // The classification is missing as well, but the fields are reported one at a time, and the code
  // comes first.
  ventana.escribir("nombre", "Bancos").tecla(Key::F11);
  const Mensaje falta = oficina.mensaje();
  EXPECT_EQ(falta, "Falta \"Cuenta\". Este dato no puede quedar vacío.");
  EXPECT_EQ(falta.titulo, "Restricción del sistema");
  // Typing without choosing a field works because the message left the cursor in the empty one.
  ventana.teclear("101009").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Falta \"Clasificación\". Este dato no puede quedar vacío.");
  ventana.escribir("idf_tipo_de_cuenta", "Caja").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("cuentas_contables"), antes + 1);
}

TEST(Cuentas, otra_con_un_codigo_que_ya_existe_se_pregunta) {
  Oficina oficina;
  // Lists the names in alphabetical order, so two accounts with the same code give one predictable
  // text.
  const auto con_ese_codigo = [&](const char* cuenta) {
    return oficina.valor(
        "SELECT LIST(nombre, '/') FROM (SELECT nombre FROM cuentas_contables "
        "WHERE cuenta = :cuenta ORDER BY nombre)",
        cuenta);
  };
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // Fills in a new account without saving it. The code gets no Enter, because moving to the next
  // field accepts it.
  const auto agregar = [&](const char* cuenta, const char* nombre) {
    ventana.tecla(Key::F4).teclear(cuenta).escribir("nombre", nombre).escribir("idf_tipo_de_cuenta", "Caja");
  };
  insert(oficina.otra_estacion(), "cuentas_contables",
         {{"id_cuenta_contable", "DE-OTRA"},
          {"idf_empresa", "0000000001"},
          {"idf_tipo_de_cuenta", "0004"},
          {"cuenta", "101009"},
          {"nombre", "Caja de la otra"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  agregar("101009", "");
  ventana.tecla(Key::F11);  // a missing name is reported before a repeated code
  EXPECT_EQ(oficina.mensaje(), "Falta \"Nombre\". Este dato no puede quedar vacío.");
  ventana.teclear("Caja de la tarde");
  oficina.elegir("No");
  // The other account was added after this window read its list, so the repetition can only be
  // found in the database.
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(),
            "Esta empresa ya tiene una cuenta con ese código:\r\n\r\n1-01-009 Caja de la otra\r\n\r\n"
            "¿Desea guardar otra con el mismo?");
  EXPECT_EQ(con_ese_codigo("101009"), "Caja de la otra");
  oficina.elegir("Si");
  ventana.tecla(Key::F11);
  // No answer is queued here: the code was accepted before, and a change of name must not raise
  // the question again.
  ventana.escribir("nombre", "Caja chica").tecla(Key::F11);
  EXPECT_EQ(con_ese_codigo("101009"), "Caja chica/Caja de la otra");

  // A new account can take the code of one that is deleted in the same save.
  oficina.elegir("Si");
  // The deletion is pending while the new account takes its code. The check must leave out rows
  // that are deleted in the same save, or it would ask for no reason.
  ventana.elegir("Caja general").pulsar("Eliminar");
  agregar("101001", "Caja");
  ventana.tecla(Key::F11);
  EXPECT_EQ(con_ese_codigo("101001"), "Caja");
}

TEST(Cuentas, la_que_otra_estacion_agrega_en_el_mismo_momento_tambien_se_ve) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  ventana.tecla(Key::F4).llenar({"101009", "Caja de la tarde", "Caja"});
  // The function runs before each statement of the window's connection. An empty fault lets the
  // statement go on, and the counter belongs to the lambda, which must therefore be mutable.
  conexionbd.of_bd().disturb([&, lecturas = 0]() mutable -> Fault {
    // The window's first query looks for repeated codes. Before the second, the other workstation adds one.
    if (++lecturas != 2) return {};
    insert(oficina.otra_estacion(), "cuentas_contables",
           {{"id_cuenta_contable", "DE-OTRA"},
            {"idf_empresa", "0000000001"},
            {"cuenta", "101009"},
            {"nombre", "Caja de la otra"}});
    return oficina.otra_estacion().commit();
  });
  ventana.tecla(Key::F11);
  // Removes the function, so that the second save isn't disturbed. It also refers to variables of
  // this test.
  conexionbd.of_bd().disturb({});
  EXPECT_EQ(oficina.mensaje(),
            "Otra estación de trabajo guardó mientras tanto una cuenta con el mismo código:\r\n\r\n"
            "1-01-009 Caja de la otra\r\n\r\nSi aun así desea guardar la suya, salve otra vez.");
  // Only the account of the other workstation is there: the save noticed it in a later check and
  // stored nothing of its own.
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE cuenta = '101009'"), 1);
  oficina.elegir("Si");
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE cuenta = '101009'"), 2);
}

TEST(Cuentas, una_con_asientos_no_se_borra) {
  Oficina oficina;
  write_entry(oficina.otra_estacion(), "FAC", "1", QDate(2024, 5, 3), {{"101001", 10}, {"401001", -10}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  auto ventana = oficina.abrir<w_cuentas_contables>();
  const int antes = ventana.filas();
  // Row 3 is "1-01-001", which has an entry. The refusal comes at once, before any confirmation,
  // so no answer is queued.
  ventana.clic("nombre", 3).pulsar("Eliminar");
  EXPECT_EQ(oficina.mensaje(),
            "\"1-01-001 Caja general\" no se puede borrar.\r\n\r\n"
            "Hay asientos de diario que hacen referencia a la cuenta.");
  oficina.elegir("Si");
  // Row 1 is "1-00-000", a title without entries, so this deletion is confirmed and saved.
  ventana.clic("nombre", 1).pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.pregunta(), " '1-00-000 Activo'\r\n\r\n¿Está seguro que desea hacerlo?");
  EXPECT_EQ(oficina.filas("cuentas_contables"), antes - 1);
}

TEST(Cuentas, una_que_usan_los_tipos_de_documento_no_se_borra_pero_se_cambia_con_todo_el_catalogo) {
  Oficina oficina;
  // The id is part of the result. An account that was replaced by another of the same name would
  // look unchanged by its name alone.
  const auto suya = [&] {
    return oficina.valor(
        "SELECT c.nombre || c.id_cuenta_contable FROM documentos t JOIN cuentas_contables c "
        "ON c.id_cuenta_contable = t.idf_cuenta_contable_iva WHERE t.id_documento = 'VEN'");
  };
  const QTemporaryDir carpeta;
  const QString archivo = carpeta.filePath("roble.k2n.xml");
  const Value antes = suya();
  const QString iva = oficina
                          .valor(
                              "SELECT c.nombre FROM documentos JOIN cuentas_contables c "
                              "ON id_cuenta_contable = idf_cuenta_contable_iva WHERE id_documento = 'VEN'")
                          .text();
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The list isn't empty, so this exports the chart. The file serves further down as the new
  // chart.
  oficina.elegir("Si").elegir(archivo);
  ventana.pulsar("Importar");
  oficina.mensaje();

  oficina.elegir("Si");
  // The deletion is accepted in the window, and only the save finds that a document type uses the
  // account.
  ventana.elegir(iva).pulsar("Eliminar").tecla(Key::F11);
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("\"" + iva + "\" no se puede eliminar, porque está en uso:"));
  EXPECT_EQ(ventana.celda("nombre"), iva);

  // Deletes the current row as many times as there are rows, each with its own confirmation. The
  // count is taken before, because filas() falls with each deletion.
  for (int cuentas = ventana.filas(); cuentas > 0; --cuentas) {
    oficina.elegir("Si");
    ventana.pulsar("Eliminar");
  }
  // The new chart lacks the account on which a document type books VAT. The user declines to save the chart
  // like that, and adds the account.
  oficina.elegir(desde_archivo).elegir(archivo).elegir("Si").elegir("No");
  // The account is removed from the imported chart before anything is saved, so the new chart has
  // no successor for it.
  ventana.pulsar("Importar").elegir(iva).pulsar("Eliminar").tecla(Key::F11);
  // Takes the confirmation of the deletion out of the way. The next call returns the question
  // about the chart.
  oficina.pregunta();
  EXPECT_TRUE(oficina.pregunta().texto.contains("2-01-002 " + iva + ": \"Factura de venta con IVA\""));
  EXPECT_EQ(suya(), antes);
  ventana.tecla(Key::F4).llenar({"201002", iva, "Deudas a corto plazo"}).tecla(Key::F11);
  // The name is the same as before but the id isn't, so the document type now points to the
  // account of the new chart.
  EXPECT_TRUE(Text(suya()).text().startsWith(iva));
  EXPECT_NE(suya(), antes);
}

// A new chart may give the VAT account's code to another account. The user is asked before VAT is booked
// there.
TEST(Cuentas, un_catalogo_que_reemplaza_a_otro_no_lleva_el_iva_a_otra_cuenta) {
  const struct {
    // In the new chart, the VAT account's code belongs to the account `nombre`. After the user's answer, VAT
    // is booked on `queda`.
    const char *nombre, *respuesta, *queda;
  } casos[] = {{"I.V.A. por  pagar", nullptr, "I.V.A. por  pagar"},
               {"Sueldos por pagar", "Si", "Sueldos por pagar"},
               {"Sueldos por pagar", "No", ""},
               {"Sueldos por pagar", "Cancelar", "IVA por pagar"}};
  for (const auto& [nombre, respuesta, queda] : casos) {
    Oficina oficina;
    const QTemporaryDir carpeta;
    const QString archivo = carpeta.filePath("roble.k2n.xml");
    // The bank account depends on the chart too. Its ledger account has the same code and name in
    // the new chart, so it must be found again in all cases.
    insert(oficina.otra_estacion(), "cuentasbancarias",
           {{"id_cuentabancaria", "B"},
            {"idf_empresa", "0000000001"},
            {"nombre", "Altiplano"},
            {"idf_cuenta_contable", "101002"}});
    ASSERT_FALSE(oficina.otra_estacion().commit());
    auto ventana = oficina.abrir<w_cuentas_contables>();
    oficina.elegir("Si").elegir(archivo);
    ventana.pulsar("Importar");
    oficina.mensaje();
    // Only the name changes in the file, and the code 2-01-002 stays. The first case differs just
    // in dots and blanks, so it counts as the same account and raises no question.
    escribir(archivo, leer(archivo).replace(">IVA por pagar<", QByteArray(">") + nombre + "<"));
    for (int cuentas = ventana.filas(); cuentas > 0; --cuentas) {
      oficina.elegir("Si");
      ventana.pulsar("Eliminar");
    }
    oficina.elegir(desde_archivo).elegir(archivo);
    ventana.pulsar("Importar");
    const int importadas = ventana.filas();
    // Without an expected question nothing is queued.
    if (respuesta) oficina.elegir(respuesta);
    ventana.tecla(Key::F11);
    if (respuesta) {
      EXPECT_TRUE(oficina.pregunta().texto.contains(
          "2-01-002 IVA por pagar, ahora \"Sueldos por pagar\": \"Factura de venta con IVA\"\r\n\r\n"));
    }
    EXPECT_EQ(oficina.mensaje(), "");
    // The LEFT JOIN keeps the document type when its account has been emptied, as after the No.
    // COALESCE turns that into "".
    EXPECT_EQ(oficina.valor("SELECT COALESCE(c.nombre, '') FROM documentos LEFT JOIN cuentas_contables c "
                            "ON id_cuenta_contable = idf_cuenta_contable_iva WHERE id_documento = 'VEN'"),
              queda);
    EXPECT_EQ(oficina.valor("SELECT c.nombre FROM cuentasbancarias JOIN cuentas_contables c "
                            "ON id_cuenta_contable = idf_cuenta_contable"),
              "Banco del Altiplano, monetarios");
    // The imported accounts stay in the list after "Cancelar" too, so the user can still correct
    // them and save.
    EXPECT_EQ(ventana.filas(), importadas);
  }
}

TEST(Cuentas, un_catalogo_de_otro_formato_deja_vacio_lo_que_usaba_el_anterior) {
  Oficina oficina;
  crear_encina(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  for (int cuentas = ventana.filas(); cuentas > 0; --cuentas) {
    oficina.elegir("Si");
    ventana.pulsar("Eliminar");
  }
  // The last Si accepts that the company takes the format ##-#### along with the accounts.
  oficina.elegir(desde_empresa).elegir("La Encina").elegir("Si");
  ventana.pulsar("Importar");
  const char* const con_iva = "documentos WHERE idf_cuenta_contable_iva IS NOT NULL";
  // The count at the start of the second turn proves that the No left both document types as they
  // were. After the Si both are empty, because no code of the old format has a successor.
  for (const char* respuesta : {"No", "Si"}) {
    EXPECT_EQ(oficina.filas(con_iva), 2);
    oficina.elegir(respuesta);
    ventana.tecla(Key::F11);
  }
  EXPECT_EQ(oficina.filas(con_iva), 0);
  EXPECT_EQ(oficina.valor("SELECT mascara_de_cuenta FROM empresas WHERE id_empresa = '0000000001'"),
            "##-####");
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE idf_empresa = '0000000001'"), 2);
}

TEST(Cuentas, una_que_recibe_un_asiento_mientras_tanto_no_se_mezcla_con_el_catalogo_nuevo) {
  Oficina oficina;
  crear_encina(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  const int antes = ventana.filas();
  for (int cuentas = antes; cuentas > 0; --cuentas) {
    oficina.elegir("Si");
    ventana.pulsar("Eliminar");
  }
  // The entry arrives when the deletions are already pending, so the window can't know about it.
  write_entry(oficina.otra_estacion(), "FAC", "1", QDate(2024, 5, 3), {{"101001", 10}, {"101001", -10}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  oficina.elegir(desde_empresa).elegir("La Encina").elegir("Si");
  ventana.pulsar("Importar");
  // The first save fails because the journal uses the account. The second one tells the user to
  // read the chart again. In both cases the old accounts stay complete, and none of the new ones
  // is added.
  for (const char* dice : {"lo usan detalles de diario", "Recupere el catálogo"}) {
    oficina.elegir("Si");
    ventana.tecla(Key::F11);
    EXPECT_TRUE(oficina.mensaje().texto.contains(dice)) << dice;
    EXPECT_EQ(oficina.filas("cuentas_contables WHERE idf_empresa = '0000000001'"), antes);
  }
}

TEST(Cuentas, lo_que_cambia_documentos_de_antes_se_pregunta) {
  Oficina oficina;
  Connection& bd = oficina.otra_estacion();
  insert(bd, "sucursales",
         {{"id_sucursal", "Z4"}, {"idf_empresa", "0000000001"}, {"sucursal", "4"}, {"activa", "S"}});
  // Two lines of one document use "601001". The question must count documents, so it says 1 and
  // not 2.
  write_entry(bd, "FAC", "1", QDate(2024, 5, 3), {{"601001", 4}, {"601001", 6}, {"101001", -10}});
  ASSERT_FALSE(bd.commit());
  const struct {
    const char *cuenta, *campo, *valor;
    bool pregunta;
  } casos[] = {{"Caja general", "es_cuenta_de_isr", "Operación", false},  // an empty field means the same
               {"Caja general", "es_cuenta_de_isr", "Efectivo", true},
               {"Sueldos", "idf_tipo_de_cuenta", "Costo de ventas", true},
               {"Sueldos", "idf_sucursal", "4", true},
               {"Caja general", "idf_tipo_de_cuenta", "Inventario", false},  // both types are assets
               {"Alquileres", "idf_tipo_de_cuenta", "Costo de ventas", false},
               // The profit is shown in the first account of the type "Utilidades del período".
               {"Utilidad del período", "idf_tipo_de_cuenta", "Capital", true},
               {"Utilidad del período", "idf_tipo_de_cuenta", "Utilidades del período", true}};
  auto ventana = oficina.abrir<w_cuentas_contables>();
  for (const auto& [cuenta, campo, valor, pregunta] : casos) {
    ventana.elegir(cuenta).escribir(campo, valor);
    // The cases without a question queue no answer, so a question that shouldn't be there has
    // nothing to answer it.
    if (pregunta) oficina.elegir("Si");
    ventana.tecla(Key::F11);
    // Zero pending changes means that the save was completed. A refused one would have left the
    // row modified.
    EXPECT_EQ(ventana->findChild<DataWindow*>("dw_1")->modified_count(), 0) << cuenta << campo;
    EXPECT_TRUE(!pregunta || oficina.pregunta().texto.contains(": 1, también")) << cuenta << campo;
  }
  // The user is also asked if a new account would show the profit instead of "Utilidad del período", or if he
  // deletes "Utilidad del período".
  oficina.elegir("No").elegir("Si").elegir("No");
  // "300001" comes before the account that shows the profit now, so it would become the first of
  // that type and take over its role.
  ventana.tecla(Key::F4).teclear("300001").tecla(Key::Enter).teclear("Ganancia").tecla(Key::Enter);
  ventana.teclear("Utilidades del período").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.contains("\"Utilidad del período\": 1, también"));
  EXPECT_TRUE(oficina.pregunta().texto.contains("mostraría las utilidades del período en \"Ganancia\"."));
  ventana.pulsar("Recuperar").elegir("Utilidad del período").pulsar("Eliminar").tecla(Key::F11);
  // Skips the confirmation of the deletion. The question of the save comes after it.
  oficina.pregunta();
  EXPECT_TRUE(oficina.pregunta().texto.contains("\"Utilidad del período\": 1, también"));
}

// Without a branch to choose, the field of a stored account is locked.
TEST(Cuentas, la_sucursal_que_no_se_puede_elegir_no_parece_una_lista) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  auto& cuentas = *ventana->findChild<DataWindow*>("dw_1");
  // The colour depends on the row, so it is worked out again for the current row at each call.
  const auto color = [&] {
    return cuentas.column("idf_sucursal")->background.of(cuentas.context(cuentas.row()));
  };
  EXPECT_EQ(color(), gl_fondo);
  // In a new account the field is open even without branches, so it has the colour of a list.
  ventana.tecla(Key::F4);
  EXPECT_EQ(color(), gl_color_dropdown);

  insert(oficina.otra_estacion(), "sucursales",
         {{"id_sucursal", "Z4"}, {"idf_empresa", "0000000001"}, {"sucursal", "4"}, {"activa", "S"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The branches are read again together with the accounts, and the stored account can now choose
  // one.
  ventana.pulsar("Recuperar");
  EXPECT_EQ(color(), gl_color_dropdown);
}

TEST(Cuentas, una_nueva_de_otra_clase_que_las_de_su_titulo_se_pregunta) {
  Oficina oficina;
  // A new account is compared with those below the same title. Cash among the expenses of 6-01 is
  // questioned, while cost of sales may stand there. "deudores" is only part of a name, which the
  // list completes to a liability, and that doesn't fit among the assets of 1-01.
  const struct {
    const char *cuenta, *tipo, *pregunta;
  } casos[] = {{"601004", "Caja", "6-01-004 Nueva: Caja\r\n"},
               {"601004", "Costo de ventas", nullptr},
               {"101006", "deudores", "1-01-006 Nueva: Otras deudores corrientes (pasivo)\r\n"},
               {"102002", "Depreciación acumulada", nullptr},
               {"602001", "Ingresos", nullptr}};  // the only account below 6-02, so no question
  auto ventana = oficina.abrir<w_cuentas_contables>();
  for (const auto& [cuenta, tipo, pregunta] : casos) {
    if (pregunta) oficina.elegir("No");
    ventana.tecla(Key::F4).llenar({cuenta, "Nueva", tipo}).tecla(Key::F11);
    EXPECT_EQ(oficina.filas("cuentas_contables WHERE nombre = 'Nueva'"), pregunta ? 0 : 1) << cuenta;
    if (pregunta) {
      EXPECT_TRUE(oficina.pregunta().texto.contains(pregunta)) << qPrintable(oficina.pregunta().texto);
      // Drops the refused account, which would otherwise be saved in the next turn.
      ventana.pulsar("Recuperar");
    }
    // Removes what the cases without a question have stored, so that a later case isn't compared
    // with it.
    ASSERT_FALSE(
        oficina.otra_estacion().execute_and_commit("DELETE FROM cuentas_contables WHERE nombre = 'Nueva'"));
    ventana.pulsar("Recuperar");
  }
}

TEST(Cuentas, la_segunda_para_las_utilidades_del_periodo_se_pregunta) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The profit goes to the first account of its type. "300001" comes before the present one and
  // would take it over, and "301004" comes after it and would stay empty. The question must name
  // the account that would really show the profit.
  for (const auto& [cuenta, muestra] :
       {std::pair("300001", "Utilidades retenidas"), {"301004", "Utilidad del período"}}) {
    ventana.tecla(Key::F4).llenar({cuenta, "Utilidades retenidas", "util"});
    oficina.elegir("No");
    ventana.tecla(Key::F11);
    EXPECT_TRUE(oficina.pregunta().texto.contains(QString("esas utilidades en \"%1\".").arg(muestra)));
    ventana.pulsar("Recuperar");
  }
  // The old account leaves the type in the same save, so only one is left and nothing has to be
  // asked.
  ventana.elegir("Utilidad del período").escribir("idf_tipo_de_cuenta", "Patrimonio");
  ventana.tecla(Key::F4).llenar({"301004", "Utilidad del ejercicio", "util"}).tecla(Key::F11);
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE nombre = 'Utilidad del ejercicio'"), 1);
}

TEST(Cuentas, la_tecla_supr_quita_la_categoria_del_flujo) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The first turn shows that the category is stored as 'E'. The second sets it again and presses
  // Delete before saving, which must give 'R' and not null.
  for (const bool la_quita : {false, true}) {
    ventana.elegir("Caja general").escribir("es_cuenta_de_isr", "Efectivo");
    if (la_quita) ventana.tecla(Key::Delete);
    ventana.tecla(Key::F11);
    EXPECT_EQ(oficina.valor("SELECT es_cuenta_de_isr FROM cuentas_contables WHERE nombre = 'Caja general'"),
              la_quita ? "R" : "E");
  }
}

TEST(Cuentas, las_copiadas_y_su_formato_se_guardan_juntos_o_nada) {
  Oficina oficina;
  crear_encina(oficina);
  elegir_cedro(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  oficina.elegir(desde_empresa).elegir("La Encina").elegir("Si");
  ventana.pulsar("Importar");
  // The company has no name, so the question uses its id.
  EXPECT_TRUE(oficina.pregunta().texto.endsWith("de \"CEDRO\" y se dejará con ##-####"));
  EXPECT_EQ(ventana.filas(), 2);
  EXPECT_EQ(ventana.celda("cuenta", 2), "11-0001");
  // Joins the format and the number of accounts in one text: "#-##-###0" before the save and
  // "##-####2" after it. A half save would give "##-####0" or "#-##-###2".
  const char* const guardado =
      "SELECT mascara_de_cuenta || (SELECT COUNT(*) FROM cuentas_contables WHERE idf_empresa = 'CEDRO') "
      "FROM empresas WHERE id_empresa = 'CEDRO'";

  int pasos = 0;
  // The loop ends with the first save in which no statement fails. The `continue` below goes
  // through the condition as well, so a failure after the commit leads to one more turn.
  for (bool ha_fallado = true; ha_fallado;) {
    const FailingStatement falla(conexionbd.of_bd(), ++pasos);
    ventana.tecla(Key::F11);
    ha_fallado = falla.has_failed();
    if (oficina.valor(guardado) == "##-####2") {
      // The accounts are stored, so only a statement after the commit can have failed.
      EXPECT_EQ(oficina.mensaje(), ha_fallado ? "El disco está lleno." : "") << pasos;
      continue;
    }
    EXPECT_EQ(oficina.mensaje(), "El disco está lleno.") << pasos;
    EXPECT_EQ(oficina.valor(guardado), "#-##-###0") << pasos;
    // The copied accounts must survive the failed save in the window, since the next turn saves
    // them again.
    EXPECT_EQ(ventana.filas(), 2) << pasos;
  }
  // Makes sure that the failures reached several steps of the save. A loop that ended at once
  // would prove nothing.
  EXPECT_GT(pasos, 5);
  EXPECT_EQ(oficina.valor(guardado), "##-####2");
  // The format is also kept in global variables, which must follow the stored one.
  EXPECT_EQ(gs_mascara_empresa, "##-####");
  EXPECT_EQ(gi_niveles_nomenclatura, 2);
  // The copied rows must count as stored after the save, so that a change updates them and closing
  // asks nothing.
  ventana.escribir("nombre", "Caja chica").tecla(Key::F11).cerrar();
  EXPECT_FALSE(ventana.abierta());
}

TEST(Cuentas, las_ventanas_abiertas_conocen_el_formato_copiado) {
  Oficina oficina;
  crear_encina(oficina);
  elegir_cedro(oficina);
  // Opened before the copy, so this window has started with the old format of the company.
  auto bancos = oficina.abrir<w_cuentasbancarias>();
  auto ventana = oficina.abrir<w_cuentas_contables>();
  oficina.elegir(desde_empresa).elegir("La Encina").elegir("Si");
  // The save changes the format of CEDRO while the other window is open.
  ventana.pulsar("Importar").tecla(Key::F11);
  // The open windows still belong to CEDRO, whose accounts have other levels.
  oficina.elegir_empresa("0000000001");
  bancos.pulsar("Recuperar");
  // The list must show row 2 as "11-0001", with the format of its own company, although another
  // company is the current one.
  const DataStore& ofrecidas = bancos->findChild<DataWindow*>("dw_1")->child("idf_cuenta_contable");
  EXPECT_EQ(ofrecidas.get(2, "cuenta_con_mascara"), "11-0001");
}

TEST(Cuentas, guardar_sin_cambios_no_vuelve_a_la_empresa_de_antes) {
  Oficina oficina;
  crear_encina(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The window was opened for the first company, while the program now works in ENCINA.
  oficina.elegir_empresa("ENCINA");
  ventana.tecla(Key::F11);
  // A save without changes must leave the current company alone.
  EXPECT_EQ(gs_id_empresa, "ENCINA");
}

TEST(Cuentas, las_de_una_empresa_eliminada_no_se_guardan) {
  Oficina oficina;
  elegir_cedro(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  ventana.tecla(Key::F4).teclear("101001").escribir("nombre", "Caja").escribir("idf_tipo_de_cuenta", "Caja");
  // The new account is still unsaved when its company disappears. The save has to check that the
  // company exists, and tell the user why it can't go on.
  oficina.otra_estacion().execute("DELETE FROM empresas WHERE id_empresa = 'CEDRO'");
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(), "Esta empresa ya no existe: alguien la eliminó mientras tanto.");
}

TEST(Cuentas, dos_estaciones_no_llenan_el_mismo_catalogo) {
  Oficina oficina;
  elegir_cedro(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // Both companies have the same format, so there is no third question about changing it.
  oficina.elegir(desde_empresa).elegir("Comercial El Roble");
  ventana.pulsar("Importar");
  // The catalogue was empty when the copy began. One account from another workstation is enough to
  // refuse it, since two charts would be mixed otherwise.
  insert(oficina.otra_estacion(), "cuentas_contables",
         {{"id_cuenta_contable", "X"}, {"idf_empresa", "CEDRO"}, {"cuenta", "101001"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ventana.tecla(Key::F11);
  EXPECT_EQ(
      oficina.mensaje(),
      "Otra estación de trabajo ya guardó cuentas de esta empresa.\r\n\r\nRecupere el catálogo para verlas.");
  // The account "X" alone is stored, so none of the copied ones got in.
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM cuentas_contables WHERE idf_empresa = 'CEDRO'"), 1);
  ventana.pulsar("Recuperar");
  EXPECT_EQ(ventana.filas(), 1);
}

TEST(Cuentas, un_archivo_lleva_el_mismo_catalogo_a_otra_empresa) {
  Oficina oficina;
  const QTemporaryDir carpeta;
  const QString archivo = carpeta.filePath("roble.k2n.xml"), danado = carpeta.filePath("otro.k2n.xml");
  auto ventana = oficina.abrir<w_cuentas_contables>();
  const int cuentas = ventana.filas();
  // Exports the chart to the file that the other company imports below.
  oficina.elegir("Si").elegir(archivo);
  ventana.pulsar("Importar").cerrar();
  EXPECT_EQ(oficina.mensaje(),
            qUtf8Printable(QString("Se han guardado %1 cuentas en el archivo %2").arg(cuentas).arg(archivo)));

  elegir_cedro(oficina);
  auto otra = oficina.abrir<w_cuentas_contables>();
  // The good file is the base of the damaged ones, which differ from it in one point, so each
  // error has a known cause.
  const QByteArray bueno = leer(archivo);
  // The first two files end too early, the second right after the six characters of "<fila>". Then
  // come a letter O in place of a zero, a format that isn't the company's, a level that isn't a
  // number, a file of another kind and an empty one.
  struct {
    QByteArray contenido;
    const char* motivo;
  } const danados[] = {
      {bueno.left(bueno.size() / 2), "Línea "},
      {bueno.left(bueno.indexOf("<fila>") + 6), "Línea 3: "},
      {QByteArray(bueno).replace("<cuenta>101001<", "<cuenta>1O1001<"),
       "La cuenta '1O1001' (3ª del archivo) no tiene el formato #-##-###"},
      {QByteArray(bueno).replace("#-##-###", "##-####"),
       "La carta de cuentas importada (##-####) tiene formato diferente del formato definido para esta "
       "empresa (#-##-###)"},
      {QByteArray(bueno).replace("<nivel_de_la_cuenta>1<", "<nivel_de_la_cuenta>uno<"),
       " de cuentas contables, campo "},
      {"<html><p><b>Hola</b></p></html>", "Línea 1: "},
      {"", "Línea "},
  };
  for (const auto& [contenido, motivo] : danados) {
    escribir(danado, contenido);
    oficina.elegir(desde_archivo).elegir(danado);
    otra.pulsar("Importar");
    const QString mensaje = oficina.mensaje().texto;
    EXPECT_TRUE(mensaje.contains(motivo)) << mensaje.toStdString();
    // The list must stay empty after each refusal, also when the error comes after good rows. It
    // must be empty for the next import too, as the button would export otherwise.
    EXPECT_EQ(otra.filas(), 0);
  }

  oficina.elegir(desde_archivo).elegir(archivo);
  otra.pulsar("Importar").tecla(Key::F11);
  // Counts the accounts that have an equal one in the other company. IS NOT DISTINCT FROM is
  // needed for the description, because two nulls aren't equal with "=" and such accounts would be
  // missed.
  const char* const iguales =
      "SELECT COUNT(*) FROM cuentas_contables a JOIN cuentas_contables b ON b.cuenta = a.cuenta AND b.nombre "
      "= a.nombre "
      "AND b.idf_tipo_de_cuenta = a.idf_tipo_de_cuenta AND b.uso_de_la_cuenta = a.uso_de_la_cuenta "
      "AND b.nivel_de_la_cuenta = a.nivel_de_la_cuenta AND b.descripcion IS NOT DISTINCT FROM a.descripcion "
      "WHERE a.idf_empresa = '0000000001' AND b.idf_empresa = 'CEDRO'";
  EXPECT_EQ(oficina.valor(iguales), cuentas);
  EXPECT_EQ(otra.filas(), cuentas);
}

TEST(Cuentas, las_copiadas_son_las_mismas) {
  Oficina oficina;
  crear_encina(oficina);
  // Gives the accounts a category that a new account wouldn't have by itself, so it can only have
  // come from the copy.
  ASSERT_FALSE(
      oficina.otra_estacion().execute_and_commit("UPDATE cuentas_contables SET es_cuenta_de_isr = 'E', "
                                                 "descripcion = 'De todos' WHERE idf_empresa = 'ENCINA'"));
  elegir_cedro(oficina);
  auto ventana = oficina.abrir<w_cuentas_contables>();
  oficina.elegir(desde_empresa).elegir("La Encina").elegir("Si");
  ventana.pulsar("Importar").tecla(Key::F11);
  EXPECT_EQ(oficina.filas("cuentas_contables WHERE idf_empresa = 'CEDRO' AND es_cuenta_de_isr = 'E'"), 2);
}

TEST(Cuentas, con_otro_formato_se_recuperan_antes) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentas_contables>();
  // The window has read the accounts with the old format. Saving with it could store codes and
  // levels that no longer fit, so the save must ask to read them again.
  ASSERT_FALSE(
      oficina.otra_estacion().execute_and_commit("UPDATE empresas SET mascara_de_cuenta = '##-####'"));
  ventana.escribir("nombre", "Otro").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.contains("cambió en otra estación"));
}
