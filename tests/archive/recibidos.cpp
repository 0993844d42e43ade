// Archives from older versions and other programs can be read, and damaged ones change nothing.
#include "archive/archivo_de_tablas.h"
#include "archive/exportar.h"
#include "archive/tablas.h"
#include "common/messagebox.h"
#include "tests/archive/archivos.h"

namespace {

class Recibidos : public Archivos {
 protected:
  // The answers must be queued before `abrir_restauracion` runs, because it uses them up as it
  // asks. The first "Si" and the path are always needed. Where a restore succeeds, the tests add
  // one more "Si" for a .K2B and two for a .K1B; an archive that is refused earlier needs fewer.
  void restaurar(const QString& archivo, const std::vector<const char*>& respuestas = {}) {
    oficina.elegir("Si").elegir(archivo);
    for (const char* respuesta : respuestas) oficina.elegir(respuesta);
    abrir_restauracion();
  }
  // Leaves the archive on disk as bueno.K2B, which some tests restore directly, and returns its
  // tables for others to change. The message of the backup is taken here, so that the next one a
  // test reads belongs to its own action.
  Contenido buen_backup() {
    oficina.elegir(ruta("bueno.K2B")).elegir("Si");
    EXPECT_EQ(f_backup_v2(), 1);
    oficina.mensaje();
    return contenido(ruta("bueno.K2B"));
  }
  // Empties one field, counted from 0, of the row that begins with `fila`.
  static void vaciar(QByteArray& filas, const char* fila, int campo) {
    // The first row has no line break before it, so it is checked separately. For other rows the +
    // 1 steps over the line break. The row must exist: a failed search gives -1, and -1 + 1 would
    // select the first row.
    qsizetype desde = filas.startsWith(fila) ? 0 : filas.indexOf(QByteArray("\n") + fila) + 1;
    // Each round moves behind the next comma. For the row "401001,a,b,c" and field 2, two rounds
    // lead to "b", and the row becomes "401001,a,,c". Commas within quoted text count too, so the
    // fields before it mustn't contain them.
    for (int i = 0; i < campo; ++i) desde = filas.indexOf(',', desde) + 1;
    // The field ends at the next comma, so it can't be the last one of its row: the removal would
    // run on into the next row.
    filas.remove(desde, filas.indexOf(',', desde) - desde);
  }
};

}  // namespace

// Each case damages one thing in a good backup. The restore must name that damage, then say that
// it failed, and leave the books as they were.
TEST_F(Recibidos, un_backup_danado_se_rechaza_antes_de_borrar) {
  const Contenido bueno = buen_backup();
  // Some cases lie just beyond a limit: 2147483648 is one more than a signed 32-bit integer holds,
  // and a row of notas has 5 fields, so "de más" is the sixth. Others show what counts as equal:
  // "otra/Notas.CSV" is the table notas again, whatever its folder and case, and "N1 " is the same
  // key as "N1", because trailing blanks don't count.
  const struct {
    std::function<void(Contenido&)> danar;
    const char* dice;
  } casos[] = {
      {[](Contenido& a) { std::erase_if(a, [](auto& e) { return e.first == "usuarios.csv"; }); },
       "le falta la tabla de usuarios."},
      {[](Contenido& a) { std::erase_if(a, [](auto& e) { return e.first == "detalles_de_diario.csv"; }); },
       "le falta la tabla de detalles de diario."},
      {[](Contenido& a) { std::erase_if(a, [](auto& e) { return e.first == "saldos_mensuales.csv"; }); },
       "le falta la tabla de saldos mensuales."},
      {[](Contenido& a) { a.emplace_back("otra/Notas.CSV", ""); }, "contiene dos veces la tabla de notas."},
      {[](Contenido& a) { a.emplace_back("facturas.csv", "x"); }, "no es el nombre de una tabla"},
      {[](Contenido& a) {
         a = {{"foto.png", "x"}};
       },
       "no es el nombre de una tabla"},
      {[](Contenido& a) { de(a, "notas.csv") = "N1,texto,,titulo,N,de más\r\n"; },
       "Línea 1 de notas: tiene 6 campos y debe tener 5"},
      {[](Contenido& a) { de(a, "notas.csv") = "N1,texto,,titulo,No\r\n"; },
       "\"No\" tiene 2 caracteres y solo cabe 1"},
      {[](Contenido& a) { de(a, "usuarios.csv").prepend(QByteArray(21, 'x') + ",,,\r\n"); },
       "campo id_usuario"},
      {[](Contenido& a) { de(a, "saldos_mensuales.csv") = "a,b,mucho\r\n"; }, "campo saldo"},
      {[](Contenido& a) { de(a, "parametros.csv") = "2147483648,1,AAAAAAAAB\r\n"; }, "campo id"},
      {[](Contenido& a) { de(a, "notas.csv") = "N1,\"abierto\r\n"; }, "las comillas de un texto no cierran"},
      {[](Contenido& a) { de(a, "notas.csv") = "N1,,,,\r\nN1 ,,,,\r\n"; },
       "más de una vez los mismos registros en la tabla de notas:\r\n\r\nregistro N1\r\n\r\n"},
      {[](Contenido& a) {
         // Gives the first year another id, but leaves the rest of its row from the first comma
         // on. The months in the archive still name the old id, so their year can't be found.
         QByteArray& anos = de(a, "periodos_anuales.csv");
         anos = "otro" + anos.mid(anos.indexOf(','));
       },
       "faltan períodos anuales que nombran sus períodos mensuales"},
  };
  const auto antes = todo();
  for (const auto& [danar, dice] : casos) {
    // A fresh copy for each case keeps the damages from adding up; otherwise an earlier one could
    // cause the message that a later case expects.
    Contenido malo = bueno;
    danar(malo);
    restaurar(hacer("malo.K2B", malo));
    // Two messages come in a fixed order: first the reason, then the general failure. Reading them
    // also empties the queue for the next case.
    const Mensaje mensaje = oficina.mensaje();
    EXPECT_TRUE(mensaje.texto.contains(dice)) << mensaje.texto.toStdString();
    EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");
    EXPECT_EQ(todo(), antes);
  }
}

TEST_F(Recibidos, ni_un_bit_distinto_ni_un_archivo_que_estalla_pasan) {
  buen_backup();
  const auto antes = todo();
  QFile bueno(ruta("bueno.K2B"));
  ASSERT_TRUE(bueno.open(QFile::ReadOnly));
  const QByteArray bytes = bueno.readAll();
  // Writes the bytes as they are, since `hacer` would pack them into a valid zip file. Opening
  // with WriteOnly cuts off what the previous call left, so a short archive doesn't keep the end
  // of a longer one.
  const auto probar = [&](QByteArray malo) {
    QFile archivo(ruta("malo.K2B"));
    ASSERT_TRUE(archivo.open(QFile::WriteOnly) && archivo.write(malo) == malo.size());
    archivo.close();
    restaurar(ruta("malo.K2B"));
    EXPECT_FALSE(oficina.mensaje().texto.isEmpty());
    // How many messages come before the last one depends on the damage, so they are read until the
    // general failure appears. Only the first is checked, and only for having a text.
    while (oficina.mensaje() != "No pude restaurar la información") {
    }
    EXPECT_EQ(todo(), antes);
  };
  QByteArray un_bit = bytes;
  // The exclusive or with 4 flips a single bit in the middle byte and keeps the length, so the
  // size of the file can't give the damage away.
  un_bit[bytes.size() / 2] = char(un_bit[bytes.size() / 2] ^ 4);
  probar(un_bit);
  // A zip file has its directory at the end, so half a file has lost it. "PK" below is even
  // shorter than one zip signature.
  probar(bytes.left(bytes.size() / 2));
  probar("PK");

  n_ziplib zip;
  const unsigned bomba = zip.of_zipopen(ruta("bomba.K2B"));
  ASSERT_EQ(zip.of_zipopennewfileinzip(bomba, ruta("malo.K2B")), 0);
  // Writes 220 blocks of 1 MiB, which makes 230,686,720 bytes of zeros. They pack into a tiny
  // file, so its size on disk says nothing about how much it would unpack to.
  for (int i = 0; i < 220; ++i) ASSERT_EQ(zip.of_zipwriteinfileinzip(bomba, QByteArray(1 << 20, '\0')), 0);
  ASSERT_EQ(zip.of_zipclosefileinzip(bomba), 0);
  ASSERT_EQ(zip.of_zipclose(bomba, ""), 0);
  restaurar(ruta("bomba.K2B"));
  EXPECT_TRUE(oficina.mensaje().texto.contains("muchísimo más"));
  EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");
}

// Users rename files. An archive of the wrong kind would replace all books with something unusable.
TEST_F(Recibidos, un_archivo_con_la_extension_de_otro_se_reconoce) {
  const Contenido backup = buen_backup(), viejo{{"parametros.csv", "1,1,AAAAAAAAB\r\n"}};
  // The export asks for the company first and then for the file, so the answers are queued in that
  // order.
  oficina.elegir("Comercial El Roble").elegir(ruta("empresa.KC2"));
  ASSERT_EQ(f_exportar_datos_empresa(), 1);
  oficina.mensaje();
  const Contenido empresa = contenido(ruta("empresa.KC2"));
  const auto antes = todo();
  const struct {
    const char* nombre;
    // A reference is enough here. The named archives outlive the array, and the temporary ones
    // written in its braces live as long as the array does.
    const Contenido& contenido;
    const char* dice;
  } casos[] = {{"a.K1B", backup, "es un backup de la versión actual. Cambie a .K2B"},
               {"a.K2B", viejo, "es un backup de versión 1. Cambie a .K1B"},
               {"a.K2B", empresa, "tiene los datos de una sola empresa. Cambie a .KC2"},
               {"a.K1B", {{"empresas.csv", ""}}, "tiene los datos de una sola empresa. Cambie a .KCZ"},
               {"a.K1B", {{"documentos.csv", ""}}, "le falta la tabla de parámetros."}};
  for (const auto& [nombre, contenido, dice] : casos) {
    const QString archivo = hacer(nombre, contenido);
    // Restoring a .K1B asks for one more confirmation before it reports what the archive contains,
    // so these cases need an extra "Si". The .K2B cases are refused without one.
    if (archivo.endsWith("K1B"))
      restaurar(archivo, {"Si"});
    else
      restaurar(archivo);
    const Mensaje mensaje = oficina.mensaje();
    EXPECT_TRUE(mensaje.texto.contains(dice)) << mensaje.texto.toStdString();
    // Only the beginning is compared, because for a .K1B the message goes on with "de un backup de
    // versión 1".
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("No pude restaurar la información"));
  }
  EXPECT_EQ(todo(), antes);
}

// Needs neither the fixture nor its database. An unknown table name still gives a query for all
// its columns, and a null name gives null instead of a query.
TEST(Consultas, de_una_tabla_que_no_es_de_los_libros) {
  EXPECT_EQ(f_query_backup_version2("facturas"), "SELECT * FROM facturas");
  EXPECT_TRUE(f_query_backup_version2(null).is_null());
}

// The office has added the column `zona`, and a later version of the program a column after it.
TEST_F(Recibidos, una_columna_propia_no_cambia_los_archivos) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "notas", {{"id_nota", "N"}, {"titulo", "Uno"}, {"es_aviso", "S"}});
  // `commit` and `execute_and_commit` return an error if there is one, so false means success.
  // `execute` returns the number of rows instead, which is why other tests compare it with a
  // count.
  ASSERT_FALSE(bd.commit());
  // Made before the column exists. The archive made after it must be equal to this one, which
  // shows that `zona` leaves no trace in the file.
  const Contenido de_cualquiera = buen_backup();
  // notas has five columns, so moving `zona` to position 5 pushes `es_aviso` to 6. A program that
  // went by position would now take one for the other. Each statement is committed separately,
  // because the UPDATE can use the column only after the change of the table is committed.
  for (const char* sql : {"ALTER TABLE notas ADD zona VARCHAR(9)", "ALTER TABLE notas ALTER zona POSITION 5",
                          "UPDATE notas SET zona = 'Norte'"})
    ASSERT_FALSE(bd.execute_and_commit(sql));

  oficina.elegir(ruta("suyo.K2B")).elegir("Si");
  EXPECT_EQ(f_backup_v2(), 1);
  EXPECT_TRUE(oficina.mensaje().texto.contains(
      "No lleva las columnas que esta oficina agregó a sus tablas: notas.zona."));
  Contenido suyo = contenido(ruta("suyo.K2B"));
  EXPECT_TRUE(suyo == de_cualquiera);

  // Joining a null to a text gives null, so COALESCE shows an empty `zona` as "-". The value
  // "Uno-S" thus proves that the title and `es_aviso` came back to their own columns and that
  // `zona` wasn't filled.
  const char* const nota = "SELECT titulo || COALESCE(zona, '-') || es_aviso FROM notas";
  restaurar(ruta("suyo.K2B"), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(oficina.valor(nota), "Uno-S");

  // Older versions also wrote the office's own column `zona` into their archives.
  de(suyo, "notas.csv") = "N,,,Uno,Sur,S\r\n";
  restaurar(hacer("viejo.K2B", suyo), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  // Ends the other station's transaction, so that a snapshot begun by an earlier query can't hide
  // the rows of the second restore.
  oficina.otra_estacion().rollback();
  EXPECT_EQ(oficina.valor(nota), "UnoSurS");
}

// After an upgrade a new column may be missing for a while, because only the database's owner can add it.
TEST_F(Recibidos, mientras_falta_una_columna_nueva_hay_backups) {
  ASSERT_FALSE(oficina.otra_estacion().execute_and_commit("ALTER TABLE usuarios DROP opciones"));
  // Taken after the column is dropped, so the comparison at the end covers the books as they are
  // without it.
  const auto antes = todo();
  buen_backup();
  restaurar(ruta("bueno.K2B"), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(todo(), antes);
}

// A backup may lack this table, unlike those of users or entry lines, whose absence makes the
// restore refuse. The row that existed before must still go, since a restore replaces the books
// and doesn't merge them.
TEST_F(Recibidos, una_tabla_que_es_mas_nueva_que_el_backup_queda_vacia) {
  insert(oficina.otra_estacion(), "notas", {{"id_nota", "N"}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  Contenido viejo = buen_backup();
  std::erase_if(viejo, [](const auto& entrada) { return entrada.first == "notas.csv"; });
  restaurar(hacer("viejo.K2B", viejo), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(oficina.filas("notas"), 0);
}

// Some programs add blanks to every field when they save a table, and write null references as empty texts.
TEST_F(Recibidos, un_backup_que_paso_por_otro_programa_devuelve_lo_mismo) {
  Contenido otro = buen_backup();
  const auto antes = todo();
  for (auto& [tabla, lineas] : otro) rellenar(lineas);
  de(otro, "cuentas_contables.csv").replace(",\r\n", ",\"\"\r\n");  // writes null branches as ""
  restaurar(hacer("otro.K2B", otro), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(todo(), antes);
}

// In version 1, rows have fewer fields or one that is no longer used, and two companies can have the same id.
TEST_F(Recibidos, un_backup_de_la_primera_version_se_migra) {
  // Must be read before the restore, which replaces the users.
  const Value admin = oficina.valor("SELECT id_usuario || password FROM usuarios");
  // Begins with the comma after the id, so that the same row can be used with "E1" twice and with
  // "E1 " once. These count as the same id, yet all three companies must arrive, and just one can
  // keep it.
  const QByteArray empresa = ",Quetzales,Uno,Uno S.A.,1-9,12,x,#-##-###,0,1,1,12,S,3,5.00\r\n";
  restaurar(hacer("viejo.K1B", {{"parametros.csv", "1,nada,1,AAAAAAAAB\r\n"},
                                {"empresas.csv", "E1" + empresa + "E1" + empresa + "E1 " + empresa},
                                {"periodos_anuales.csv",
                                 "S,,0001,2004,Sin empresa,,2004,12.00\r\n"
                                 "A,E1,0001,2004,Año 2004,,2004,12.00\r\n"
                                 "B,E1 ,0001,2004,Año 2004,,2004,12.00\r\n"},
                                {"periodos_mensuales.csv", "M,A,Ene,Enero,,1,1/1/2004,S,1,0\r\n"},
                                {"documentos.csv", "D,E1" + QByteArray(48, ',') + "\r\n"},
                                {"clientes_y_proveedores.csv",
                                 "CF,Consumidor final,,0.00,0.00000000\r\n"
                                 "CF ,Repetido,,0.00,0.00000000\r\n"
                                 ",Sin NIT,,0.00,0.00000000\r\n"}}),
            {"Si", "Si"});
  EXPECT_TRUE(oficina.mensaje().texto.contains("no se van a restaurar: (sin empresa)."));
  EXPECT_EQ(oficina.mensaje(), "Información restaurada completamente");
  EXPECT_EQ(oficina.filas("empresas"), 3);
  // The rows of the archive contain no country, so the "GT" after the mask was added by the
  // migration.
  EXPECT_EQ(oficina.valor("SELECT mascara_de_cuenta || iso_pais FROM empresas WHERE id_empresa = 'E1'"),
            "#-##-###GT");
  EXPECT_EQ(oficina.valor("SELECT mes FROM periodos_mensuales"), QDate(2004, 1, 1));
  // Of the three companies, one is still E1. Two other ids among the years mean that both renamed
  // companies have a year of their own.
  EXPECT_EQ(
      oficina.valor("SELECT COUNT(DISTINCT idf_empresa) FROM periodos_anuales WHERE idf_empresa <> 'E1'"), 2);
  // "CF" and "CF " are one key, and the later row wins, so "Consumidor final" is gone. The client
  // without a tax number stays, with an empty text as his key.
  EXPECT_EQ(oficina.valor("SELECT LIST(nit || '=' || razon_social) FROM clientes_y_proveedores"),
            "CF=Repetido,=Sin NIT");
  EXPECT_EQ(oficina.filas("documentos_contables"), 0);
  // The archive has neither users nor account types. "admin" keeps his password, and the program adds the
  // types that reports need.
  EXPECT_EQ(oficina.valor("SELECT LIST(id_usuario || password) FROM usuarios"), admin);
  EXPECT_EQ(oficina.valor("SELECT solo_cierre_y_apertura FROM documentos"), "N");
  EXPECT_EQ(oficina.filas("tipos_de_cuenta"), 18);
}

TEST_F(Recibidos, de_la_primera_version_un_cliente_sin_nit_puede_recibir_uno) {
  DataStore clientes, documentos;
  // Writes null as a word, because a null and an empty text would look the same in the joined
  // list. Rows are counted from 1.
  const auto nits_de = [](const DataStore& filas, const char* campo) {
    QStringList nits;
    for (int fila = 1; fila <= filas.row_count(); ++fila)
      nits << (filas.get(fila, campo).is_null() ? "null" : filas.get(fila, campo).text());
    return nits.join(' ');
  };
  // Builds the columns from the query for version 1, as a real archive would need them, and adds
  // three rows: a normal tax number, an empty one and a null.
  const auto llenar = [](DataStore& filas, const char* tabla, const char* campo) {
    QString fallo;
    filas.set_definition(
        Definition::from_query(conexionbd.of_bd(), f_query_backup_version1(tabla).text(), &fallo));
    for (const Value& nit : {Value("CF"), Value(""), Value()}) filas.set(filas.insert(), campo, nit);
  };
  llenar(clientes, "clientes_y_proveedores", "nit");
  llenar(documentos, "documentos_contables", "idf_nit");
  // Called directly on the two stores, without an archive. Clients with an empty and with a null
  // number become a single row with a substitute, so three rows turn into two. In the documents
  // only the empty text gets the substitute, which keeps it tied to that client.
  w_backup_v2_restaurar::wf_correcciones_v1(clientes, documentos);
  EXPECT_EQ(nits_de(clientes, "nit"), "CF (@^!%|+)");
  EXPECT_EQ(nits_de(documentos, "idf_nit"), "CF (@^!%|+) null");  // a document without a NIT has no party
}

// Archives of version 1 may lack the balances, and their documents may contain tax numbers in lower case.
TEST_F(Recibidos, de_la_primera_version_llega_lo_cerrado_con_saldos_y_cada_nit_como_se_registro) {
  Connection& bd = oficina.otra_estacion();
  // Counts the documents whose number has letters and matches a client exactly. For a number made
  // only of digits UPPER and LOWER are equal, so it is left out: changing its case would prove
  // nothing.
  const char* const con_cliente =
      "documentos_contables JOIN clientes_y_proveedores ON nit = idf_nit WHERE UPPER(nit) <> LOWER(nit)";
  const int antes = oficina.filas(con_cliente);
  ASSERT_GT(antes, 0);
  ASSERT_GT(bd.execute("UPDATE documentos_contables SET idf_nit = LOWER(idf_nit)"), antes);
  // Closes the months with `correlativo` 1 and 2. The restore must work out their balances itself,
  // because the archive won't contain any.
  ASSERT_GT(bd.execute("UPDATE periodos_mensuales SET periodo_abierto = 'N' WHERE correlativo < 3"), 1);
  ASSERT_FALSE(bd.commit());
  ArchivoDeTablas viejo(ArchivoDeTablas::Clase::BackupDeVersion1);
  ASSERT_FALSE(viejo.escribir(ruta("viejo.K1B"), f_query_backup_version1));
  Contenido sin_saldos = contenido(ruta("viejo.K1B"));
  std::erase_if(sin_saldos, [](const auto& tabla) { return tabla.first == "saldos_mensuales.csv"; });
  restaurar(hacer("sin saldos.K1B", sin_saldos), {"Si", "Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(oficina.filas(con_cliente), antes);
  // A balance includes everything up to the end of its month. Period ids compare as text, so
  // "2024-01" and "2024-02" both come before "2024-03" and are part of the sum for February.
  EXPECT_EQ(oficina.valor("SELECT saldo FROM saldos_mensuales WHERE idf_periodo_mensual = '2024-02' "
                          "AND idf_cuenta_contable = '101001'"),
            oficina.valor("SELECT SUM(cantidad) FROM detalles_de_diario "
                          "JOIN documentos_contables ON id_documento_contable = idf_documento_contable "
                          "WHERE idf_periodo_mensual < '2024-03' AND idf_cuenta_contable = '101001'"));
}

// Archives of version 1 don't mark document types for closing entries, so closed years would show a profit of
// 0.00. The restore recognises these types by their documents' lines, not by their names.
TEST_F(Recibidos, de_la_primera_version_dice_que_tipos_son_de_cierre_y_de_apertura) {
  Connection& bd = oficina.otra_estacion();
  bd.execute("DELETE FROM documentos_contables WHERE idf_periodo_mensual = 'ajeno-01'");
  write_months(bd, 2025);
  // Writes an entry that brings each account from `desde_la_cuenta` on to 0, by adding the
  // negative of its sum so far: lines of 70 and 30 get one of -100. Accounts compare as text, so
  // "4" takes in 401001 and 601001, but not 301003. Every call sums all the lines written before
  // it, so the order of the calls matters.
  const auto vaciar = [&](const char* tipo, QDate dia, const char* desde_la_cuenta, const char* contra) {
    // The last days of December give 97, 98 and 99, so these entries are numbered in the order of
    // their dates.
    const QString asiento = write_entry(bd, tipo, qPrintable(dia.toString("yyMMdd")), dia, {},
                                        {{"secuencia_mes_fiscal", 68 + dia.day()}});
    ASSERT_GT(bd.execute("INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, "
                         "idf_cuenta_contable, cantidad) "
                         "SELECT :asiento || cuenta, :asiento, cuenta, -cantidad FROM "
                         "(SELECT IIF(idf_cuenta_contable >= :desde, idf_cuenta_contable, :contra) cuenta, "
                         "SUM(IIF(idf_cuenta_contable >= :desde, cantidad, 0)) cantidad "
                         "FROM detalles_de_diario GROUP BY 1)",
                         asiento, desde_la_cuenta, contra),
              2);
  };
  vaciar("FAC", {2024, 12, 29}, "601002", "101001");  // no closing entry: it empties only two accounts
  vaciar("CIE", {2024, 12, 30}, "4", "301003");
  vaciar("CIE", {2024, 12, 31}, "1", "");  // closes all accounts; the next entry opens them again
  write_entry(bd, "APE", "250101", {2025, 1, 1}, {});
  // Repeats the lines of the last closing entry with the opposite sign, so each account gets back
  // the balance it had before. The "A" in front makes new ids for the lines.
  ASSERT_GT(bd.execute("INSERT INTO detalles_de_diario (id_detalle_de_diario, idf_documento_contable, "
                       "idf_cuenta_contable, cantidad) "
                       "SELECT 'A' || idf_cuenta_contable, 'APE-250101', idf_cuenta_contable, -cantidad "
                       "FROM detalles_de_diario WHERE idf_documento_contable = 'CIE-241231'"),
            2);
  // Gives 2025 something to close, since the entries of 2024 left the accounts of results at 0.
  // The amounts balance: 50 - 20 - 30 = 0. It has the same type as the closing entry that follows,
  // so the restore must report that type with "entre otros".
  write_entry(bd, "PDA", "gasto", {2025, 12, 30}, {{"601001", 50}, {"601002", -20}, {"101001", -30}});
  vaciar("PDA", {2025, 12, 31}, "4", "301003");
  ASSERT_FALSE(bd.commit());
  ArchivoDeTablas viejo(ArchivoDeTablas::Clase::BackupDeVersion1);
  ASSERT_FALSE(viejo.escribir(ruta("viejo.K1B"), f_query_backup_version1));
  // Removes the empty tables from the archive, such as the balances: no month is closed.
  Contenido sin_vacias = contenido(ruta("viejo.K1B"));
  EXPECT_GT(std::erase_if(sin_vacias, [](const auto& tabla) { return tabla.second.isEmpty(); }), 0);
  restaurar(hacer("sin vacias.K1B", sin_vacias), {"Si", "Si"});
  const QString mensaje = oficina.mensaje().texto;
  EXPECT_TRUE(mensaje.endsWith(
      "\"Este tipo se usará\":\r\n"
      "Comercial El Roble, Asiento de apertura: asientos de apertura\r\n"
      "Comercial El Roble, Asiento de cierre: asientos de cierre\r\n"
      "Comercial El Roble, Partida de diario: asientos de cierre, entre otros\r\n\r\n"
      "Donde dice \"entre otros\", márquelo solo si todos sus asientos son de cierre, o todos "
      "de apertura. Si no, ingrese de nuevo esos asientos con un tipo propio."))
      << mensaje.toStdString();
}

// Older versions deleted a user, an account or a document, but left the rows that refer to it.
TEST_F(Recibidos, lo_que_queda_de_lo_borrado_entra_como_lo_habria_dejado_el_borrado) {
  Connection& bd = oficina.otra_estacion();
  insert(bd, "usuarios", {{"id_usuario", "ana"}});
  insert(bd, "usuarios_empresas", {{"idf_usuario", "ana"}, {"idf_empresa", "0000000001"}});
  insert(bd, "cuentas_contables", {{"id_cuenta_contable", "borrada"}, {"idf_empresa", "0000000001"}});
  insert(bd, "cuentasbancarias",
         {{"id_cuentabancaria", "b"}, {"idf_empresa", "0000000001"}, {"idf_cuenta_contable", "borrada"}});
  insert(bd, "documentos",
         {{"id_documento", "d"},
          {"idf_empresa", "0000000001"},
          {"idf_cuenta_contable_isr", "borrada"},
          {"solo_cierre_y_apertura", "N"}});
  ASSERT_FALSE(bd.commit());
  // The backup is made while everything still exists. Then the same three rows are removed twice:
  // here from the text of the archive, where what refers to them stays, and below in the database,
  // which deals with those references itself. The restore must arrive at the state that the
  // database reached.
  Contenido viejo = buen_backup();
  for (const auto& [tabla, fila] : {std::pair{"usuarios.csv", "ana,"},
                                    {"cuentas_contables.csv", "borrada,"},
                                    {"documentos_contables.csv", "VEN-105,"}}) {
    QByteArray& filas = de(viejo, tabla);
    const qsizetype principio = filas.indexOf(fila);
    // Removes the row together with its line break, hence the + 1; without it an empty line would
    // stay in the table.
    filas.remove(principio, filas.indexOf('\n', principio) + 1 - principio);
  }
  for (const char* sql : {"DELETE FROM usuarios WHERE id_usuario = 'ana'",
                          "DELETE FROM cuentas_contables WHERE id_cuenta_contable = 'borrada'",
                          "DELETE FROM documentos_contables WHERE id_documento_contable = 'VEN-105'"})
    ASSERT_EQ(bd.execute(sql), 1);
  ASSERT_FALSE(bd.commit());
  const auto borrado = todo();

  restaurar(hacer("viejo.K2B", viejo), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(todo(), borrado);
}

// Older versions also left rows of deleted branches, years and companies. Rows without a company are treated
// the same.
TEST_F(Recibidos, los_restos_de_empresas_anos_y_sucursales_no_detienen_a_las_demas) {
  Contenido viejo = buen_backup();
  const auto antes = todo();
  // These accounts refer to a branch that was deleted.
  de(viejo, "cuentas_contables.csv").replace(",\r\n", ",borrada\r\n");
  de(viejo, "periodos_anuales.csv") +=
      "A,BORRADA,0001,2004,,,2004,12.00\r\nB,\"\",0001,2004,,,2004,12.00\r\n";
  // M and N belong to years whose company is missing or empty, VACIO names a year that doesn't
  // exist, and SUELTO names none. No document belongs to the last two, so they can be dropped
  // without a loss.
  for (const char* mes : {"M,A", "VACIO,borrado", "N,B", "SUELTO,"})
    de(viejo, "periodos_mensuales.csv") += QByteArray(mes) + ",Ene,Enero,,1,2004-01-01,S,1,1,,,,,\r\n";
  de(viejo, "cuentas_contables.csv") += "C,0001,BORRADA" + QByteArray(9, ',') + "\r\n";
  de(viejo, "saldos_mensuales.csv") += "M,C,1.00\r\nVACIO,401001,1.00\r\n";
  de(viejo, "documentos.csv") += "T,BORRADA" + QByteArray(54, ',') + "\r\n";
  // D and D2 have a type of the deleted company. D3 has a valid type but no month, so nothing
  // places it in a year. These are the three documents that the message counts.
  for (const char* documento : {"D,T,M", "D2,T,N", "D3,VEN,"})
    de(viejo, "documentos_contables.csv") += documento + QByteArray(35, ',') + "\r\n";
  // L1 and L3 belong to dropped documents and L2 to none. L4 belongs to a valid document, but has
  // neither an account nor an amount, so it can go without changing the entry.
  de(viejo, "detalles_de_diario.csv") +=
      "L1,C,D,,,1.00,\r\nL2,401001,,,,1.00,\r\nL3,401001,D3,,,1.00,\r\nL4,,VEN-105,,,,\r\n";

  restaurar(hacer("viejo.K2B", viejo), {"Si"});
  EXPECT_EQ(oficina.mensaje(),
            "El archivo tiene restos de empresas que ya no existen, y no se van a restaurar: (sin empresa), "
            "BORRADA.\r\n\r\n"
            "Documentos contables entre ellos: 3");
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(todo(), antes);
}

TEST_F(Recibidos, lo_que_falta_de_otra_forma_se_dice_con_su_documento) {
  Contenido malo = buen_backup();
  const auto antes = todo();
  // Here the line still has its document, and it names an account that isn't in the archive. That
  // isn't a leftover of something deleted, so the restore refuses and tells the user where to find
  // it.
  de(malo, "detalles_de_diario.csv").replace("VEN-105/02,401001", "VEN-105/02,perdida");
  restaurar(hacer("malo.K2B", malo));
  EXPECT_EQ(
      oficina.mensaje(),
      "Al archivo le faltan cuentas contables que nombran sus detalles de diario:\r\n\r\n"
      "Comercial El Roble, Año fiscal 2024, Enero de 2024, asiento 5, documento 105, registro VEN-105/02, "
      "falta perdida\r\n\r\n"
      "Corríjalo en los libros de donde salió el archivo y hágalo de nuevo, o use uno anterior.");
  EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");

  // Nobody deletes all documents: an archive without them is incomplete.
  std::erase_if(malo, [](auto& e) { return e.first == "documentos_contables.csv"; });
  // The archive still has the lost account too. The missing table is reported instead, so
  // completeness is checked before references.
  restaurar(hacer("malo.K2B", malo));
  EXPECT_EQ(oficina.mensaje(), "El archivo está incompleto: le falta la tabla de documentos contables.");
  EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");
  EXPECT_EQ(todo(), antes);
}

// After a loss the user needs his books, and he can't correct an archive. So the restore fills in what is
// missing.
TEST_F(Recibidos, lo_que_llego_sin_tipo_sin_cuenta_o_sin_empresa_se_completa) {
  Contenido viejo = buen_backup();
  const auto antes = todo();
  // Only the company is emptied, in a type and in an account that documents use. The restore can
  // find it again through them, so the books must come back unchanged.
  vaciar(de(viejo, "documentos.csv"), "VEN,", 1);
  vaciar(de(viejo, "cuentas_contables.csv"), "401001,", 2);
  restaurar(hacer("viejo.K2B", viejo), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  EXPECT_EQ(todo(), antes);

  // Now the document loses its type and the line its account, and nothing else in the archive
  // tells what they were. The line has an amount and can't be dropped, so both get a general
  // substitute within the right company.
  vaciar(de(viejo, "documentos_contables.csv"), "VEN-105,", 1);
  vaciar(de(viejo, "detalles_de_diario.csv"), "VEN-105/02,", 1);
  restaurar(hacer("viejo.K2B", viejo), {"Si"});
  EXPECT_TRUE(oficina.mensaje().texto.startsWith("Información restaurada completamente"));
  oficina.otra_estacion().rollback();
  EXPECT_EQ(
      oficina.valor("SELECT t.idf_empresa || ' ' || t.nombre || ', ' || c.idf_empresa || ' ' || c.cuenta "
                    "|| ' ' || c.nombre || ' ' || c.uso_de_la_cuenta || c.nivel_de_la_cuenta "
                    "FROM detalles_de_diario l "
                    "JOIN documentos_contables d ON d.id_documento_contable = l.idf_documento_contable "
                    "JOIN documentos t ON t.id_documento = d.idf_documento "
                    "JOIN cuentas_contables c ON c.id_cuenta_contable = l.idf_cuenta_contable "
                    "WHERE l.id_detalle_de_diario = 'VEN-105/02'"),
      "0000000001 Sin tipo de documento, 0000000001 999999 Sin cuenta O3");
}

// A restore refuses months without a year. The backup reports them while the books can still be corrected.
TEST_F(Recibidos, un_backup_que_no_se_podria_restaurar_lo_dice_al_hacerlo) {
  Connection& bd = oficina.otra_estacion();
  ASSERT_EQ(
      bd.execute("UPDATE periodos_mensuales SET idf_periodo_anual = NULL WHERE nombre = 'Enero de 2024'"), 1);
  ASSERT_FALSE(bd.commit());
  const char* const dice =
      "Al archivo le faltan períodos anuales que nombran sus períodos mensuales:\r\n\r\nEnero de 2024, "
      "registro "
      "2024-01, no dice cuál\r\n";
  oficina.elegir(ruta("malo.K2B")).elegir("Si");
  // The backup still succeeds, since an archive with a known gap is better than none. The warning
  // begins the explanation with the same words that the restore uses later, so both are compared
  // with `dice`.
  EXPECT_EQ(f_backup_v2(), 1);
  const QString mensaje = oficina.mensaje().texto;
  EXPECT_TRUE(mensaje.contains("Así como está no se podría restaurar.\r\n\r\n" + QString(dice)))
      << mensaje.toStdString();
  const auto antes = todo();
  restaurar(ruta("malo.K2B"));
  EXPECT_TRUE(oficina.mensaje().texto.startsWith(dice));
  EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información");
  EXPECT_EQ(todo(), antes);
}

TEST_F(Recibidos, de_un_backup_viejo_que_no_se_puede_guardar_se_ofrece_una_copia) {
  const auto antes = todo();
  const QString malo = hacer(
      "malo.K1B", {{"parametros.csv", "1,1,AAAAAAAAB\r\n"}, {"tipos_de_cuenta.csv", ",Caja,Caja,,1,1\r\n"}});
  // The case without a copy has to come first: once the other one has written copia.csv, the file
  // would exist in both.
  for (const bool con_copia : {false, true}) {
    if (con_copia)
      restaurar(malo, {"Si", "Si", "Si", qPrintable(ruta("copia.csv"))});
    else
      restaurar(malo, {"Si", "Si", "No"});
    EXPECT_TRUE(oficina.mensaje().texto.startsWith("Fallando al salvar la tabla tipos_de_cuenta"));
    EXPECT_EQ(oficina.pregunta(), "Guardar los datos ha fallado. ¿Desea escribir una copia para revisar?");
    EXPECT_EQ(oficina.mensaje(), "No pude restaurar la información de un backup de versión 1");
    EXPECT_EQ(QFile::exists(ruta("copia.csv")), con_copia);
    EXPECT_EQ(todo(), antes);
  }
}

// An archive can only be read by the user who wrote it. The tests may run as root, so this one uses a file
// that not even root can read.
TEST_F(Recibidos, un_archivo_de_otro_usuario_no_parece_danado) {
  const Text ajeno = "/proc/sys/vm/compact_memory";
  if (!file_exists(ajeno)) GTEST_SKIP() << "This system hasn't got it";
  ArchivoDeTablas archivo(ArchivoDeTablas::Clase::Empresa);
  // Opening must fail with the system's reason. A message about damage would make the user give up
  // a good archive.
  EXPECT_FALSE(archivo.abrir(ajeno));
  EXPECT_EQ(oficina.mensaje(), "No se pudo leer el archivo /proc/sys/vm/compact_memory: Permiso denegado");
}
