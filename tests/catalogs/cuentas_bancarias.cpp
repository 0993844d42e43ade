// Bank accounts and their ledger accounts.
#include <thread>

#include "catalogs/accounts/w_cuentas_contables.h"
#include "catalogs/banks/w_cuentasbancarias.h"
#include "tests/driver/oficina.h"

// Checks bank accounts and the ledger account that each is tied to: how it is chosen by name, when
// a bank account can't be deleted, and what a change of ledger account means for document types
// and posted documents. Each test builds its own office, prepares data through the second
// connection and commits it, so that the window can see it. The window is then driven by keys,
// with the dialog answers queued beforehand, and the stored result is read with a query.
TEST(CuentasBancarias, una_nueva_recibe_su_cuenta_contable) {
  Oficina oficina;
  auto ventana = oficina.abrir<w_cuentasbancarias>();
  ventana.tecla(Key::F4).teclear("001").tecla(Key::Enter).teclear("Banco del Altiplano");
  // The name of a ledger account is typed, but its id, "101002", must be stored.
  ventana.escribir("idf_cuenta_contable", "Banco del Altiplano, monetarios").tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT idf_cuenta_contable FROM cuentasbancarias "
                          "WHERE cuentabancaria = '001' AND idf_empresa = '0000000001'"),
            "101002");

  // The drop-down list offers no title accounts, but one that is already stored is shown by its name.
  oficina.otra_estacion().execute("UPDATE cuentasbancarias SET idf_cuenta_contable = '101000'");
  oficina.otra_estacion().commit();
  // The window still shows the values it read before, so the update by the other workstation
  // appears only after this.
  ventana.pulsar("Recuperar");
  EXPECT_EQ(ventana.celda("idf_cuenta_contable"), "Activo corriente");
}

// While the user types the name of a ledger account, another window adds this account, or one that is listed
// before it.
TEST(CuentasBancarias, una_cuenta_contable_que_se_agrega_mientras_tanto_ya_esta_en_la_lista) {
  Oficina oficina;
  // "del sur" matches the account that is being added meanwhile. "caja g" matches one that exists,
  // but its place in the list moves when an account is added before it.
  for (const auto& [escrita, elegida] : {std::pair("del sur", "100001"), {"caja g", "101001"}}) {
    auto bancos = oficina.abrir<w_cuentasbancarias>();
    // The text is left unfinished in the drop-down list, without Enter, so the list changes under
    // an open editor.
    bancos.tecla(Key::F4).llenar({escrita, "Monetarios"}).clic("idf_cuenta_contable").teclear(escrita);
    auto cuentas = oficina.abrir<w_cuentas_contables>();
    // The office is the same in both turns, and "100001" is stored in the first one, so the second
    // needs another code. Both come before "101001".
    const QString codigo = *escrita == 'd' ? "100001" : "100002";
    cuentas.tecla(Key::F4).llenar({codigo, "Banco del Sur", "Activo"}).tecla(Key::F11).cerrar();
    EXPECT_TRUE(bancos->findChild<QLineEdit*>()->isVisible());  // the user can go on typing
    // The save accepts the typed text. It must be looked up in the refreshed list, since a
    // position remembered from the old one would give the neighbouring account.
    bancos.tecla(Key::F11);
    EXPECT_EQ(oficina.valor("SELECT cuenta FROM cuentasbancarias "
                            "JOIN cuentas_contables ON id_cuenta_contable = idf_cuenta_contable "
                            "WHERE cuentabancaria = :escrita",
                            escrita),
              elegida);
  }
}

TEST(CuentasBancarias, la_que_usa_un_tipo_de_documento_no_se_borra) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  for (const char* id : {"usada", "libre"})
    insert(
        otra, "cuentasbancarias",
        {{"id_cuentabancaria", id}, {"idf_empresa", "0000000001"}, {"cuentabancaria", id}, {"nombre", id}});
  otra.execute("UPDATE documentos SET idf_cuentabancaria = 'usada' WHERE id_documento = 'FAC'");
  otra.commit();
  auto ventana = oficina.abrir<w_cuentasbancarias>();
  oficina.elegir("Si").elegir("Si");
  // Both rows are deleted, but one is in use, so the first save is refused and that row returns to
  // the list. The second save then deletes "libre".
  ventana.pulsar("Eliminar").pulsar("Eliminar").tecla(Key::F11);
  EXPECT_EQ(oficina.mensaje(),
            "\"usada\" no se puede eliminar, porque está en uso:\r\n\r\ntipos de documentos: \"Factura\"");
  EXPECT_EQ(ventana.celda("cuentabancaria"), "usada");
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT id_cuentabancaria FROM cuentasbancarias"), "usada");

  // A bank account without a name can't be deleted either while it is in use.
  ASSERT_FALSE(otra.execute_and_commit("UPDATE cuentasbancarias SET nombre = NULL"));
  oficina.elegir("Si");
  ventana.pulsar("Recuperar").pulsar("Eliminar").tecla(Key::F11);
  EXPECT_TRUE(oficina.mensaje().texto.contains("está en uso"));
}

TEST(CuentasBancarias, otra_cuenta_contable_se_pregunta_cuando_ya_tiene_documentos) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  insert(otra, "cuentasbancarias",
         {{"id_cuentabancaria", "B"}, {"idf_empresa", "0000000001"}, {"nombre", "Altiplano"}});
  // The type "FAC" isn't tied to the bank account yet, so this document doesn't count for the
  // first change, which passes without a question.
  write_entry(otra, "FAC", "1", QDate(2024, 5, 3), {});
  otra.commit();
  auto ventana = oficina.abrir<w_cuentasbancarias>();
  ventana.escribir("idf_cuenta_contable", "Caja general").tecla(Key::F11);
  // Now the document belongs to the bank account through its type, and the same kind of change
  // must be confirmed.
  otra.execute("UPDATE documentos SET idf_cuentabancaria = 'B' WHERE id_documento = 'FAC'");
  otra.commit();
  oficina.elegir("No");
  ventana.escribir("idf_cuenta_contable", "Banco del Altiplano, monetarios").tecla(Key::F11);
  EXPECT_TRUE(oficina.pregunta().texto.contains("el cambio de \"Altiplano\": 1,"));
  EXPECT_EQ(oficina.valor("SELECT idf_cuenta_contable FROM cuentasbancarias"), "101001");
  oficina.elegir("Si");
  // The refused change is still pending, so this F11 asks again without any new typing.
  ventana.tecla(Key::F11);
  EXPECT_EQ(oficina.valor("SELECT idf_cuenta_contable FROM cuentasbancarias"), "101002");
}

// A bank's document types must use its new ledger account, or cheques would still be booked on the old one.
TEST(CuentasBancarias, sus_tipos_de_documentos_la_siguen_a_otra_cuenta_contable) {
  Oficina oficina;
  Connection& otra = oficina.otra_estacion();
  for (const auto& [banco, cuenta] : {std::pair("Altiplano", "101002"), {"Costa", "101001"}})
    insert(otra, "cuentasbancarias",
           {{"id_cuentabancaria", banco},
            {"idf_empresa", "0000000001"},
            {"nombre", banco},
            {"idf_cuenta_contable", cuenta}});
  // "FAC" uses the bank's ledger account and must follow it. "PDA" uses "101003" and must keep it.
  // DECODE has no value for "APE", which gives null, and LIST leaves it out.
  otra.execute(
      "UPDATE documentos SET idf_cuentabancaria = 'Altiplano', idf_cuenta_contable_docto = "
      "DECODE(id_documento, 'FAC', '101002', 'PDA', '101003') WHERE id_documento IN ('FAC', 'PDA', 'APE')");
  ASSERT_FALSE(otra.commit());
  auto ventana = oficina.abrir<w_cuentasbancarias>();
  const struct {
    const char *cuenta, *respuesta, *total, *pregunta;
  } casos[] = {{"Mobiliario y equipo", "No", "101002",
                "El total de estos tipos de documentos pasa con \"Altiplano\" a su nueva cuenta contable: "
                "\"Factura\"."},
               {"Caja general", "Si", "101001",
                "\"Costa\" ya tiene la cuenta contable de \"Altiplano\": sus conciliaciones no cuadrarían."}};
  // After the No the types still have "101002,101003". After the Si the first becomes "101001",
  // although the bank "Costa" has this account too.
  for (const auto& [cuenta, respuesta, total, pregunta] : casos) {
    oficina.elegir(respuesta);
    ventana.escribir("idf_cuenta_contable", cuenta).tecla(Key::F11);
    EXPECT_TRUE(oficina.pregunta().texto.startsWith(pregunta)) << oficina.pregunta().texto.toStdString();
    EXPECT_EQ(oficina.valor("SELECT LIST(idf_cuenta_contable_docto) FROM documentos "
                            "WHERE idf_cuentabancaria = 'Altiplano'"),
              QString(total) + ",101003");
  }

  // Another workstation is saving the document types, so the save waits for it.
  ASSERT_GT(otra.execute("UPDATE documentos SET nombre_corto = 'Otro'"), 0);
  // The update has locked the document types, and F11 blocks until they are free, so the commit
  // must come from a thread.
  std::thread despues([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    EXPECT_FALSE(otra.commit());
  });
  oficina.elegir("Si");
  ventana.escribir("idf_cuenta_contable", "Mobiliario y equipo").tecla(Key::F11);
  despues.join();
  // One row must have both changes. A save that wrote back what it had read before waiting would
  // lose the short name.
  EXPECT_EQ(oficina.filas("documentos WHERE nombre_corto = 'Otro' AND idf_cuenta_contable_docto = '102001'"),
            1);
}
