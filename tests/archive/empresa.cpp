// Exports a company, and imports it into another database or the same one.
#include <QApplication>
#include <QClipboard>

#include "archive/exportar.h"
#include "archive/w_importar_una_empresa.h"
#include "catalogs/companies/w_empresas.h"
#include "tests/archive/archivos.h"
#include "tests/support/failing_statement.h"

namespace {

// Exports a company to an archive, opens the import window on that file and checks the copy that
// arrives next to the original or in changed books. Between the two steps a test alters the
// database through the other workstation's connection, which must commit first, or it unpacks the
// archive, edits its tables and packs them again. The copy usually gets the ID NUEVOID because the
// original still holds its own. The main check compares the journal lines of both companies as
// text without keys, and others read the closing message, which tells the user what the import had
// to change.
const char* const la_empresa = "0000000001";

// exportar and importar take care of the dialogs, and libros reduces a company to lines that can
// be compared although the import gives its rows new keys.
class Empresa : public Archivos {
 protected:
  // The company is chosen first and the file second. The closing message is consumed here, so that
  // a test's next message is the one from the import.
  QString exportar() {
    oficina.elegir("Comercial El Roble").elegir(ruta("empresa.KC2"));
    EXPECT_EQ(f_exportar_datos_empresa(), 1);
    EXPECT_TRUE(oficina.mensaje().texto.endsWith("con la información de [0000000001]"));
    return ruta("empresa.KC2");
  }
  // Imports the company, and returns the message at the end.
  auto importar(const QString& archivo) {
    Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(archivo));
    // Queued after the window has opened, so that it answers the question asked by the import
    // button.
    oficina.elegir("Si");
    ventana.pulsar("pb_1");
    return oficina.mensaje();
  }
  // Returns the company's journal lines as reports show them: in order, without keys.
  QStringList libros(const char* empresa) {
    QStringList lineas;
    Text linea;
    // The document type and the account must belong to the same company as the year. A copied line
    // that still pointed to the original's account would therefore drop out and show up as a
    // difference. COALESCE is needed because joining text with null gives null in SQL. The loop
    // has no step: its condition fetches the next row.
    for (auto c = oficina.otra_estacion().cursor(R"(
           SELECT m.correlativo || '/' || td.abreviatura || '/' || COALESCE(dc.numero, '-') || '/' ||
                  COALESCE(dc.idf_nit, '-') || '/' || c.cuenta || '/' || d.cantidad || '/' || COALESCE(d.descripcion, '-')
             FROM periodos_anuales a
             JOIN periodos_mensuales m    ON m.idf_periodo_anual = a.id_periodo_anual
             JOIN documentos_contables dc ON dc.idf_periodo_mensual = m.id_periodo_mensual
             JOIN documentos td           ON td.id_documento = dc.idf_documento AND td.idf_empresa = a.idf_empresa
             JOIN detalles_de_diario d    ON d.idf_documento_contable = dc.id_documento_contable
             JOIN cuentas_contables c     ON c.id_cuenta_contable = d.idf_cuenta_contable AND c.idf_empresa = a.idf_empresa
            WHERE a.idf_empresa = :empresa
            ORDER BY m.correlativo, dc.secuencia_mes_fiscal, d.id_detalle_de_diario)",
                                                 empresa);
         c.fetch(linea);)
      lineas += linea.text();
    return lineas;
  }
};

}  // namespace

// Imports the same file twice into the database it came from. Neither copy may disturb the
// original, and leftovers in the database must not attach themselves to a new company.
TEST_F(Empresa, vive_al_lado_de_las_demas) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas_cyp",
         {{"idf_empresa", la_empresa}, {"idf_nit", "CF"}, {"idf_documento_contable", "VEN-105"}});
  // Access to an ID that no company has yet. If the import left this row, a user would get into
  // the new company without being admitted, so the count of accesses is expected to be 0
  // afterwards.
  insert(bd, "usuarios_empresas",
         {{"idf_usuario", "admin"}, {"idf_empresa", "NUEVOID"}, {"nivel_de_acceso", "1"}});
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = 'Más nuevo' WHERE nit = 'CF'");
  // No document of the company names this party. It is deleted here after the export, so it would
  // come back if the archive had carried it along.
  insert(bd, "clientes_y_proveedores", {{"nit", "DE OTRA"}});
  // A line of text without an account. The inner join in libros leaves such lines out, which is
  // why they are counted separately: one in the original and one in each of two copies make 3.
  insert(bd, "detalles_de_diario",
         {{"id_detalle_de_diario", "TEXTO"},
          {"idf_documento_contable", "VEN-105"},
          {"descripcion", "Según acta 12"}});
  ASSERT_FALSE(bd.commit());
  const QString archivo = exportar();
  // An ordinary new file in the same directory shows which permissions are usual here. The export
  // must have the same ones, unlike a backup, which others can't read.
  QFile cualquiera(ruta("cualquiera"));
  ASSERT_TRUE(cualquiera.open(QFile::WriteOnly));
  EXPECT_EQ(QFile::permissions(archivo), cualquiera.permissions()) << "it is made to be handed over";
  bd.execute("DELETE FROM clientes_y_proveedores WHERE nit = 'DE OTRA'");
  ASSERT_FALSE(bd.commit());
  const QStringList antes = libros(la_empresa);
  // Comparing two empty lists would prove nothing, so the company must have plenty of lines.
  ASSERT_GT(antes.size(), 200);
  // Opened before the imports and left open. It must show two more rows at the end without being
  // opened again.
  Ventana empresas = oficina.abrir<w_empresas>();
  const int conocidas = empresas.filas();

  // The first import takes NUEVOID. In the second round the window proposes it again, refuses it
  // when the button is pressed, and then imports under 0000000000 on the next press.
  for (const char* id : {"NUEVOID", "0000000000"}) {
    Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(archivo));
    EXPECT_EQ(ventana.celda("nombre_de_la_empresa"), "Comercial El Roble");
    EXPECT_EQ(ventana.celda("id_nuevo"), "NUEVOID");
    ventana.tecla(Key::Enter);
    EXPECT_EQ(QApplication::focusWidget()->objectName(), "pb_1") << "the next Enter imports";
    if (qstrcmp(id, "NUEVOID") != 0) {  // the first import has taken NUEVOID
      oficina.elegir("Si");
      ventana.pulsar("pb_1");
      EXPECT_EQ(oficina.mensaje(),
                "No puedo usar NUEVOID pues ya existe una definición con ese identificador");
    }
    oficina.elegir("Si");
    ventana.pulsar("pb_1");
    EXPECT_EQ(oficina.mensaje(),
              qPrintable(QString("He terminado de insertar los datos que han quedado bajo el ID ") + id));
    EXPECT_FALSE(ventana.abierta());
    // Starts a new transaction on the connection that libros reads with, so that it sees the rows
    // just imported.
    bd.rollback();
    EXPECT_EQ(libros(id), antes);
    EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM usuarios_empresas WHERE idf_empresa = :id", id), 0);
    // The link between company and party must lead to a document that exists. The join would give
    // 0 if its key had been lost on the way.
    EXPECT_EQ(
        oficina.valor("SELECT COUNT(*) FROM empresas_cyp e JOIN documentos_contables dc "
                      "ON dc.id_documento_contable = e.idf_documento_contable WHERE e.idf_empresa = :id",
                      id),
        1);
  }
  EXPECT_EQ(empresas.filas(), conocidas + 2);
  EXPECT_EQ(libros(la_empresa), antes);
  EXPECT_EQ(oficina.filas("detalles_de_diario WHERE idf_cuenta_contable IS NULL"), 3);
  EXPECT_EQ(oficina.valor("SELECT COUNT(*) FROM clientes_y_proveedores WHERE nit = 'DE OTRA'"), 0);
}

// A document keeps its own copy of the party's name. If that copy equals the name registered in
// the exporting office, it must follow the register here; a name typed by hand must stay.
TEST_F(Empresa, sigue_a_los_nombres_del_registro_al_que_llega) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = 'Consumidor' WHERE nit = 'CF'");
  // VEN-105 gets a name that differs from the register, and the other documents get the registered
  // one. After the import the two groups must still be distinct.
  bd.execute(
      "UPDATE documentos_contables SET idf_nit = 'CF', nombre_comercial = "
      "IIF(id_documento_contable = 'VEN-105', 'A mano', 'Consumidor')");
  ASSERT_FALSE(bd.commit());
  const QString archivo = exportar();
  // The register changes after the export, so the archive says "Consumidor" where this database
  // says "Consumidor final".
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = 'Consumidor final' WHERE nit = 'CF'");
  ASSERT_FALSE(bd.commit());
  importar(archivo);
  EXPECT_EQ(
      oficina.valor("SELECT LIST(DISTINCT d.nombre_comercial, '/') FROM documentos_contables d "
                    "JOIN documentos t ON t.id_documento = d.idf_documento WHERE t.idf_empresa = 'NUEVOID'"),
      "A mano/Consumidor final");
}

// The archive writes NITs without the hyphen, as another office might. The copy has to use the
// spelling registered here, also inside descriptions, or its VAT books wouldn't find the parties.
TEST_F(Empresa, escribe_los_nits_como_se_registraron_aqui) {
  Connection& bd = oficina.otra_estacion();
  // The two spellings differ only in the case of the last letter. They mean one party, so the copy
  // is expected to have a single row for both.
  for (const char* nit : {"576937-K", "576937-k"})
    insert(bd, "empresas_cyp",
           {{"idf_empresa", la_empresa}, {"idf_nit", nit}, {"idf_documento_contable", "VEN-105"}});
  bd.execute(
      "UPDATE detalles_de_diario SET descripcion = '[576937-K] (A15) Papel' WHERE idf_documento_contable IN "
      "(SELECT id_documento_contable FROM documentos_contables WHERE idf_nit = '576937-K')");
  // The VAT books lack a document whose NIT isn't registered, so the imported ones must lack it, too.
  bd.execute("UPDATE documentos_contables SET idf_nit = '5-76937K' WHERE id_documento_contable = 'VEN-205'");
  ASSERT_FALSE(bd.commit());
  Contenido archivo = contenido(exportar());
  // The replacement is case-sensitive: 576937-K becomes 576937K, while 576937-k stays as it is.
  // The import thus meets two foreign spellings of the same NIT.
  for (auto& [tabla, texto] : archivo) texto.replace("576937-K", "576937K").replace("3482157-6", "34821576");
  de(archivo, "clientes_y_proveedores.csv").replace("Distribuidora La Ceiba", "La Ceiba");
  // The register is shared by the companies. It must be the same after the import, even where the
  // archive has another name.
  const QStringList registrados = filas("clientes_y_proveedores");
  EXPECT_EQ(importar(hacer("otra.KC2", archivo)),
            "He terminado de insertar los datos que han quedado bajo el ID NUEVOID\r\n\r\n"
            "Los libros de IVA muestran a sus clientes y proveedores como están registrados aquí:\r\n"
            "Distribuidora La Ceiba, S. A. (576937-K): antes La Ceiba, S. A.");
  bd.rollback();
  EXPECT_EQ(filas("clientes_y_proveedores"), registrados);
  // The compared lines contain both the NIT and the description, so this also proves that
  // "[576937K]" in the texts went back to "[576937-K]".
  EXPECT_EQ(libros("NUEVOID"), libros(la_empresa));
  EXPECT_EQ(oficina.filas("empresas_cyp WHERE idf_empresa = 'NUEVOID' AND idf_nit = '576937-K'"), 1);
}

// The other office has registered a party under two spellings of its NIT, with two names, and only one of
// them as a small taxpayer.
TEST_F(Empresa, une_a_quien_se_registro_dos_veces) {
  Connection& bd = oficina.otra_estacion();
  // The second spelling is the small taxpayer and has the short name. The first one keeps its
  // entry, so the archive holds contradictory data on one party.
  insert(bd, "clientes_y_proveedores",
         {{"nit", "576937K"}, {"razon_social", "Ceiba"}, {"pequeno_contribuyente", "S"}});
  bd.execute("UPDATE documentos_contables SET nombre_comercial = 'Distribuidora La Ceiba, S. A.'");
  bd.execute(
      "UPDATE documentos_contables SET idf_nit = '576937K', nombre_comercial = 'Ceiba' "
      "WHERE id_documento_contable = 'VEN-105'");
  ASSERT_FALSE(bd.commit());
  const QString archivo = exportar();
  // From here on, this database knows the party once, as 576937-K, with a third name. Both
  // spellings in the archive must end up there.
  bd.execute("UPDATE documentos_contables SET idf_nit = '576937-K' WHERE idf_nit = '576937K'");
  bd.execute("DELETE FROM clientes_y_proveedores WHERE nit = '576937K'");
  bd.execute(
      "UPDATE clientes_y_proveedores SET razon_social = 'La Ceiba', pequeno_contribuyente = 'S' "
      "WHERE nit = '576937-K'");
  ASSERT_FALSE(bd.commit());
  // The changed tax status and the changed name come from different entries of the archive, so
  // each has a line of its own.
  EXPECT_TRUE(importar(archivo).texto.endsWith(
      "\r\nLa Ceiba (576937-K): aquí es pequeño contribuyente\r\nLa Ceiba (576937-K): antes Ceiba"));
  // Both old names must have become the registered one. DISTINCT would list a second name if a
  // document had kept it.
  EXPECT_EQ(
      oficina.valor(
          "SELECT LIST(DISTINCT d.nombre_comercial, '/') FROM documentos_contables d JOIN documentos t "
          "ON t.id_documento = d.idf_documento WHERE t.idf_empresa = 'NUEVOID' AND d.idf_nit = '576937-K'"),
      "La Ceiba");
}

// Covers the reasons why a VAT book may look different after an import: another name, another tax
// status, or a party that appears now but didn't before.
TEST_F(Empresa, dice_a_quien_muestran_distinto_sus_libros_de_iva) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "clientes_y_proveedores", {{"nit", "9-9"}, {"razon_social", "Nuevo"}});
  bd.execute("UPDATE documentos_contables SET idf_nit = '9-9' WHERE id_documento_contable = 'VEN-105'");
  ASSERT_FALSE(bd.commit());
  Contenido archivo = contenido(exportar());
  // The other office has registered this party, but the document has another spelling of its NIT.
  de(archivo, "clientes_y_proveedores.csv").replace("9-9,", "99,");
  // Turns the status around, so that parties differ from the archive in both directions.
  bd.execute(
      "UPDATE clientes_y_proveedores SET pequeno_contribuyente = IIF(pequeno_contribuyente = 'S', 'N', 'S')");
  bd.execute("UPDATE clientes_y_proveedores SET razon_social = 'C/F' WHERE nit = 'CF'");
  ASSERT_FALSE(bd.commit());

  Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(hacer("otro.KC2", archivo)));
  {
    // The tenth statement of the first attempt fails. The same window then tries again, and its
    // message must list each party once, without lines kept from the failed attempt.
    const FailingStatement falla(conexionbd.of_bd(), 10);
    oficina.elegir("Si");
    ventana.pulsar("pb_1");
    // Without this check the test could pass although nothing had failed and the first press had
    // already imported the company.
    EXPECT_TRUE(falla.has_failed());
    oficina.mensaje();
  }
  oficina.elegir("Si");
  ventana.pulsar("pb_1");
  // "Nuevo" appears because the archive registered it as 99 while its document says 9-9. That
  // document was missing from the other office's VAT books and is shown here.
  EXPECT_EQ(oficina.mensaje(),
            "He terminado de insertar los datos que han quedado bajo el ID NUEVOID\r\n\r\n"
            "Los libros de IVA muestran a sus clientes y proveedores como están registrados aquí:\r\n"
            "Distribuidora La Ceiba, S. A. (576937-K): aquí es pequeño contribuyente\r\n"
            "Nuevo (9-9): no estaba registrado, y sus documentos no salían\r\n"
            "Pérez Tzoc, María (3482157-6): aquí no es pequeño contribuyente\r\n"
            "C/F (CF): antes Consumidor final");
}

// If an imported account has a type that doesn't exist in this database, it loses its type and counts as an
// asset. Without a message, nobody would notice wages among the assets.
TEST_F(Empresa, nombra_las_cuentas_cuyo_tipo_no_existe_aqui) {
  Connection& bd = oficina.otra_estacion();
  // This type exists only while the file is written. It is deleted before the import, so the
  // accounts arrive with a type this database doesn't know.
  insert(bd, "tipos_de_cuenta", {{"id_tipo_de_cuenta", "0019"}, {"clasificacion", 6}});
  ASSERT_EQ(
      bd.execute(
          "UPDATE cuentas_contables SET idf_tipo_de_cuenta = '0019' WHERE cuenta IN ('601001', '601002')"),
      2);
  ASSERT_FALSE(bd.commit());
  const QString archivo = exportar();
  ASSERT_FALSE(bd.execute_and_commit("DELETE FROM tipos_de_cuenta WHERE id_tipo_de_cuenta = '0019'"));
  // The accounts are named with the company's own format, so 601001 is shown as 6-01-001, the way
  // users see it in the catalogue.
  EXPECT_EQ(
      importar(archivo),
      "He terminado de insertar los datos que han quedado bajo el ID NUEVOID\r\n\r\n"
      "El tipo de estas cuentas no existe aquí, y salen entre los activos. Elija otro en Configuración > "
      "Catálogo de cuentas contables:\r\n6-01-001 Sueldos\r\n6-01-002 Alquileres");
  EXPECT_EQ(oficina.valor("SELECT LIST(cuenta) FROM cuentas_contables WHERE idf_empresa = 'NUEVOID' AND "
                          "idf_tipo_de_cuenta IS NULL"),
            "601001,601002");
}

// Income statements leave out documents of a type for closing entries. If the company has also booked
// adjustments with such a type, the import must tell the user. Reversed adjustments don't count.
TEST_F(Empresa, nombra_los_tipos_de_cierre_que_llevan_ajustes) {
  Connection& bd = oficina.otra_estacion();
  // Makes APE a closing type with a name of its own. The message can then be seen to choose by
  // this setting and to use the type's current name.
  bd.execute(
      "UPDATE documentos SET solo_cierre_y_apertura = 'C', nombre = 'Ajustes' WHERE id_documento = 'APE'");
  const QDate fin(2024, 12, 31);
  write_entry(bd, "APE", "depreciación", fin, {{"601002", 90}, {"101005", -90}});
  write_entry(bd, "CIE", "resultados", fin, {{"401001", 700}, {"301002", -700}});
  write_entry(bd, "CIE", "inventario", fin, {{"301001", 300}, {"101005", -300}});
  write_entry(bd, "CIE", "todas", fin, {{"601001", -50}, {"101005", -20}, {"101001", 70}});
  // This entry names CIE-todas as its reversal, so it doesn't count. The backup tests have the
  // same amounts without a reversal, and there the type is reported.
  write_entry(bd, "CIE", "revertido", fin, {{"101005", 90}, {"501001", -90}},
              {{"idf_documento_anulacion", "CIE-todas"}});
  // The same adjustment under a type that isn't for closing. Income statements include it, so
  // nothing needs to be said.
  write_entry(bd, "PDA", "ajuste", fin, {{"101005", 90}, {"501001", -90}});
  ASSERT_FALSE(bd.commit());
  // Only APE is named. If the reversed entry counted, the other closing type would be listed too.
  EXPECT_EQ(
      importar(exportar()),
      "He terminado de insertar los datos que han quedado bajo el ID NUEVOID\r\n\r\n"
      "Los estados de resultados no cuentan los asientos de cierre. Con estos tipos se han ingresado también "
      "ajustes, como el inventario final o las depreciaciones:\r\nComercial El Roble, Ajustes\r\n\r\n"
      "Si un tipo no cierra los años, elija para él \"Todos los meses\" en Configuración > Tipos de "
      "documentos. Si también los cierra, elimine esos ajustes e ingréselos con otro tipo.");
}

// A reversed document refers to its reversal. Without this reference it could be reversed twice. Two
// documents may refer to each other, so one of them is imported before the other exists.
TEST_F(Empresa, recuerda_que_documentos_se_revirtieron) {
  Connection& bd = oficina.otra_estacion();
  // The first two documents refer to each other, so whichever is inserted first points to a key
  // that isn't there yet. The third refers to a document that doesn't exist at all.
  for (const auto& [documento, otro] :
       {std::pair{"VEN-105", "VEN-205"}, {"VEN-205", "VEN-105"}, {"VEN-305", "BORRADO"}})
    ASSERT_EQ(bd.execute("UPDATE documentos_contables SET idf_documento_anulacion = :otro "
                         "WHERE id_documento_contable = :documento",
                         otro, documento),
              1);
  ASSERT_FALSE(bd.commit());
  importar(exportar());
  // The pair must be linked to the copies. VEN-305 loses its reference; had it kept one that leads
  // nowhere, the list would also contain "305>".
  EXPECT_EQ(
      oficina.valor(
          "SELECT LIST(d.numero || '>' || COALESCE(o.numero, '')) FROM (SELECT * FROM documentos_contables "
          "ORDER BY numero) d JOIN documentos t ON t.id_documento = d.idf_documento "
          "LEFT JOIN documentos_contables o ON o.id_documento_contable = d.idf_documento_anulacion "
          "WHERE t.idf_empresa = 'NUEVOID' AND d.idf_documento_anulacion IS NOT NULL"),
      "105>205,205>105");
}

// Another workstation deletes a customer while the company is being imported. The import must add him again,
// because otherwise the VAT books would leave out his documents.
TEST_F(Empresa, trae_a_un_cliente_que_alguien_borra_mientras_tanto) {
  const QString archivo = exportar();
  Connection& otra = oficina.otra_estacion();
  // After this, no document here names the customer, and the other workstation has a plausible
  // reason to delete him.
  ASSERT_FALSE(otra.execute_and_commit("DELETE FROM documentos_contables"));
  Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(archivo));
  bool borrado = false;
  // The listener sees the SQL text of the import's connection, which lets the test act at a known
  // point instead of relying on time.
  conexionbd.of_bd().listen([&](const QString& sql) {
    // exchange is reached only by the statement that inserts a year. It sets the flag and returns
    // the old value, so the deletion happens once even if more years follow.
    if (!sql.startsWith("INSERT INTO periodos_anuales") || std::exchange(borrado, true)) return;
    EXPECT_FALSE(otra.execute_and_commit("DELETE FROM clientes_y_proveedores WHERE nit = '576937-K'"));
  });
  oficina.elegir("Si");
  ventana.pulsar("pb_1");
  // The listener refers to local variables of this test and must not outlive them.
  conexionbd.of_bd().listen({});
  EXPECT_EQ(oficina.mensaje(), "He terminado de insertar los datos que han quedado bajo el ID NUEVOID");
  // Shows that the deletion really took place. Otherwise the customer could be found simply
  // because nobody had touched him.
  EXPECT_TRUE(borrado);
  EXPECT_EQ(oficina.filas("clientes_y_proveedores WHERE nit = '576937-K'"), 1);
}

// Lets the first statement fail, then the second, and so on, pressing the button of one window
// again and again. A failed attempt must leave the database unchanged and the window usable.
TEST_F(Empresa, que_no_se_puede_guardar_no_deja_nada_y_se_guarda_despues) {
  const QString archivo = exportar();
  const auto antes = todo();
  Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(archivo));
  int paso = 0;
  // The loop ends with the attempt that changes the database. This may happen although a statement
  // fails, if the company has already been saved by then.
  while (todo() == antes) {
    const FailingStatement falla(conexionbd.of_bd(), ++paso);
    oficina.elegir("Si");
    ventana.pulsar("pb_1");
    // The user has to be told about each failure. Reading the message also clears the way for the
    // next attempt's.
    EXPECT_FALSE(oficina.mensaje().texto.isEmpty());
  }
  EXPECT_GT(paso, 10);
  // The last attempt gives two messages. The loop has read the one about the failure, and this one
  // confirms that the company was imported.
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("He terminado")) << "what failed is a repair behind it";
  EXPECT_EQ(libros("NUEVOID"), libros(la_empresa));
}

// An error of the database while the window reads the archive must not be blamed on the file, or
// the user would throw away a good one.
TEST_F(Empresa, que_no_se_pudo_leer_no_es_un_archivo_malo) {
  const Text archivo = exportar();
  // fallo starts at 1 to enter the loop, which then goes on until the window opens without
  // reaching the failing statement.
  for (int paso = 1, fallo = 1; fallo; ++paso) {
    const FailingStatement falla(conexionbd.of_bd(), paso);
    oficina.abrir_con<w_importar_una_empresa_version_2>(archivo).cerrar();
    fallo = falla.has_failed();
    const QString dice = oficina.mensaje().texto;
    // Two outcomes are accepted: no message, if the window can do without the failed statement, or
    // the database's own error. A complaint about the archive would fail here.
    EXPECT_TRUE(dice == "" || dice == "El disco está lleno.") << paso << dice.toStdString();
  }
}

TEST_F(Empresa, que_alguien_elimina_mientras_se_elige_no_se_exporta) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas", {{"id_empresa", "ALFA"}, {"nombre", "Alfa"}, {"empresa_activa", "S"}});
  ASSERT_FALSE(bd.commit());
  // The deletion is committed while the list is open, so the list still offers a company that no
  // longer exists. The export must look it up again after the choice.
  oficina.en_el_dialogo([&](Ventana& lista) {
    bd.execute("DELETE FROM empresas WHERE id_empresa = 'ALFA'");
    EXPECT_FALSE(bd.commit());
    lista.elegir("Alfa");
  });
  EXPECT_EQ(f_exportar_datos_empresa(), -1);
  EXPECT_EQ(oficina.mensaje(), "No existe una empresa con el ID ALFA.");
  // The other export function gets the ID directly, without a list, and must make the same check.
  EXPECT_EQ(f_exportar_backup_completo("ALFA"), -1);
  EXPECT_EQ(oficina.mensaje(), "No existe una empresa con el ID ALFA.");
}

TEST_F(Empresa, que_usa_una_cuenta_de_otra_no_se_exporta_a_medias) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "empresas", {{"id_empresa", "OTRA"}});
  // The company's journal lines still use this account, but it now belongs to another company and
  // would be missing from the archive.
  EXPECT_EQ(bd.execute("UPDATE cuentas_contables SET idf_empresa = 'OTRA' WHERE cuenta = '601001'"), 1);
  ASSERT_FALSE(bd.commit());
  oficina.elegir("Comercial El Roble").elegir(ruta("empresa.KC2"));
  EXPECT_EQ(f_exportar_datos_empresa(), -1);
  const QStringList dice = oficina.mensaje().texto.split("\r\n\r\n");
  // The parts are separated by blank lines. Index 1 says what is missing, index 2 is the first
  // place that needs it, and index 7 counts the places not listed.
  ASSERT_EQ(dice.size(), 9);
  EXPECT_EQ(dice[0], "El archivo no se podría importar.");
  EXPECT_EQ(dice[1], "Al archivo le faltan cuentas contables que nombran sus detalles de diario:");
  EXPECT_TRUE(dice[2].startsWith("Comercial El Roble, Año fiscal 2024, "));
  EXPECT_EQ(dice[7], "(y otros 7)");
  // A refused export must not leave a file that looks complete.
  EXPECT_FALSE(QFile::exists(ruta("empresa.KC2")));
}

// If one bit of a table's file name is wrong, the import doesn't recognise the file and skips it. So it must
// refuse an archive that lacks a table: otherwise the company would lose the rows of this table.
TEST_F(Empresa, sin_una_de_sus_tablas_no_entra) {
  const Contenido bueno = contenido(exportar());
  // Each damaged name differs from the right one by a single bit: "s" (0x73) becomes "3" (0x33),
  // "y" (0x79) becomes "i" (0x69), and "_" (0x5F) becomes 0x7F. The last name is written as two
  // literals because a hexadecimal escape would otherwise take the following "c" as another digit.
  const struct {
    const char *tabla, *danada, *dice;
  } casos[] = {{"detalles_de_diario.csv", "detalles_de_diario.c3v",
                "El archivo está incompleto: le falta la tabla de detalles de diario."},
               {"clientes_y_proveedores.csv", "clientes_i_proveedores.csv",
                "El archivo está incompleto: le falta la tabla de clientes y proveedores."},
               {"empresas_cyp.csv",
                "empresas\x7F"
                "cyp.csv",
                "El archivo no es confiable: uno de sus nombres tiene caracteres que no se pueden leer."}};
  for (const auto& [tabla, danada, dice] : casos) {
    Contenido malo = bueno;
    // Changes the name alone and leaves the table's contents in the archive, so the import can
    // notice the loss only by the missing name.
    std::ranges::find(malo, QString(tabla), &Contenido::value_type::first)->first = danada;
    Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_2>(Text(hacer("malo.KC2", malo)));
    EXPECT_EQ(oficina.mensaje(), dice);
    // A refused archive must not show counts as if it could be imported.
    EXPECT_EQ(ventana.celda("registros_documentos_contables"), "0");
  }
}

// The import must refuse entries without a type or a month. The balances would count an entry without a type,
// but the journal wouldn't show it. No window would show an entry without a month.
TEST_F(Empresa, con_un_asiento_sin_tipo_o_sin_mes_no_entra) {
  const Contenido bueno = contenido(exportar());
  // The type is emptied without quotes and the month with them. The archive can tell null from an
  // empty text, and here both must count as missing.
  for (const auto& [sin_el, falta] :
       {std::pair{"VEN-105,,2024-01,", "tipos de documentos"}, {"VEN-105,VEN,\"\",", "períodos mensuales"}}) {
    Contenido malo = bueno;
    // The replaced text covers the document's key, type and month, so just this entry changes. If
    // it weren't found, the archive would stay good and the expected message would be missing.
    de(malo, "documentos_contables.csv").replace("VEN-105,VEN,2024-01,", sin_el);
    oficina.abrir_con<w_importar_una_empresa_version_2>(Text(hacer("malo.KC2", malo)));
    const QString dice = oficina.mensaje().texto;
    EXPECT_TRUE(dice.startsWith(QString("Al archivo le faltan ") + falta) &&
                dice.contains("VEN-105, no dice cuál"))
        << dice.toStdString();
  }
}

// Keys are compared without trailing blanks.
TEST_F(Empresa, con_llaves_rellenas_queda_igual) {
  Contenido archivo = contenido(exportar());
  for (const char* tabla :
       {"clientes_y_proveedores.csv", "cuentas_contables.csv", "documentos_contables.csv"})
    rellenar(de(archivo, tabla));
  // A message without a list of parties shows that the padded NITs were recognised as the
  // registered ones.
  EXPECT_EQ(importar(hacer("otro.KC2", archivo)),
            "He terminado de insertar los datos que han quedado bajo el ID NUEVOID");
  EXPECT_EQ(libros("NUEVOID"), libros(la_empresa));
}

// An archive of the first version, written by hand, goes through its own window. Its NITs have
// small letters and trailing blanks, which the import must put right in parties, documents and
// descriptions alike.
TEST_F(Empresa, de_la_primera_version_entra_con_sus_nits_corregidos) {
  // Both spellings are the same NIT without the hyphen. The archive's 89k must become 89K, the
  // registered spelling that is closer to it, and not 8-9K.
  for (const char* nit : {"8-9K", "89K"})
    insert(oficina.otra_estacion(), "clientes_y_proveedores", {{"nit", nit}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  // The QByteArray calls fill up a row with empty columns. One table has its name in capitals and
  // must still be found, two tables are empty, and the text file isn't a table and must not get in
  // the way.
  const QString archivo =
      hacer("vieja.kcz",
            {{"empresas.csv", "E1,Quetzales,La Encina,La Encina S.A.,1-9,12,#-##-###,0,1,1,12,S,3,5.00\r\n"},
             {"periodos_anuales.csv", "A,E1,0001,2004,Año 2004,,2004,12.00\r\n"},
             {"periodos_mensuales.csv", "M,A,Ene,Enero,,1,2004-01-01,S,1,1\r\n"},
             {"documentos.csv", "D,E1,G,,,,,1,1,1,FAC,Fac,Factura" + QByteArray(37, ',') + "\r\n"},
             {"documentos_contables.csv", "X,D,M,1234567-k ,Y,,,7,112.00,2004-01-05" + QByteArray(16, ',') +
                                              "\r\n" + "Z,D,M,89k,Y,,,8,112.00,2004-01-05" +
                                              QByteArray(16, ',') + "\r\n"},
             {"clientes_y_proveedores.csv", "1234567-k ,Viejo,,0.00,0.00000000\r\n89k,,,0.00,0.00000000\r\n"},
             {"CUENTAS_CONTABLES.CSV", ""},
             {"saldos_mensuales.csv", ""},
             {"detalles_de_diario.csv", "L,,X,[1234567-k] (7) Papel,,0.00,\r\n"},
             {"leame.txt", "x"}});
  Ventana ventana = oficina.abrir_con<w_importar_una_empresa_version_1>(Text(archivo));
  // E1 is free in this database, so the company can keep its own ID and no new one is proposed.
  EXPECT_EQ(ventana.celda("id_nuevo"), "E1");
  EXPECT_EQ(ventana.celda("registros_documentos_contables"), "2");
  // The path must be selectable and copyable with the keyboard.
  ventana.clic("archivo").teclear("a", Qt::ControlModifier).teclear("c", Qt::ControlModifier);
  EXPECT_EQ(QApplication::clipboard()->text(), archivo);
  // This version asks two questions after the button is pressed, and the second one is declined
  // here.
  oficina.elegir("Si").elegir("No");
  ventana.pulsar("pb_1");
  EXPECT_TRUE(
      oficina.mensaje().texto.startsWith("He terminado de insertar los datos que han quedado bajo el ID E1"));
  EXPECT_EQ(oficina.filas("documentos_contables WHERE idf_nit IN ('1234567-K', '89K')"), 2);
  EXPECT_EQ(oficina.valor("SELECT razon_social FROM clientes_y_proveedores WHERE nit = '1234567-K'"),
            "Viejo");
  // The NIT inside the description was corrected as well, while the rest of the text stayed the
  // same.
  EXPECT_EQ(oficina.filas("detalles_de_diario WHERE descripcion = '[1234567-K] (7) Papel'"), 1);
  // The archive's company row has no country code, so the import must supply this one.
  EXPECT_EQ(oficina.valor("SELECT iso_pais FROM empresas WHERE id_empresa = 'E1'"), "GT");
}
