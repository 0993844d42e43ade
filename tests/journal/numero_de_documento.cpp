// Tests how a repeated document number is recognised, and how the user allows it.
#include "journal/numero_de_documento.h"

#include "app/conexiones.h"
#include "common/documentos_repetidos.h"
#include "runtime/values/functions.h"
#include "tests/driver/oficina.h"

namespace {

class Numeros : public testing::Test {
 protected:
  Numeros() {
    for (DataStore* lista : {&encabezado, &tipo}) lista->set_transaction(conexionbd.of_bd());
    encabezado.insert();
  }
  void ingresar(const char* id, const char* id_tipo, const char* nit) {
    documento.set("id_documento_contable", id);
    documento.set("idf_documento", id_tipo);
    documento.set("nit", nit);
    ASSERT_TRUE(leer_tipo(tipo, id_tipo));
  }

  Oficina oficina;
  DataStore encabezado{"dw_documentos_contables"}, tipo{"d_tipo_de_documento"};
  DocumentoContable documento{encabezado, tipo};
  NumeroDeDocumento numero{documento};
};

}  // namespace

TEST_F(Numeros, cada_tipo_tiene_los_suyos) {
  Connection& otra = oficina.otra_estacion();
  insert(otra, "cuentasbancarias", {{"id_cuentabancaria", "BI"}, {"idf_empresa", "0000000001"}});
  const QString no_son_del_banco = "Recibo Retención";
  // Each document's number is the name of its type.
  for (const auto& [id, forma, signo] : {std::tuple{"Cheque", "0", -1},
                                         {"Gasto", "6", -1},
                                         {"Débito", "0", -1},
                                         {"Depósito", "0", 1},
                                         {"Compra", "6", -1},
                                         {"Nota", "7", -1},
                                         {"Recibo", "0", 1},
                                         {"Retención", "0", 1}}) {
    const bool es_del_banco = !no_son_del_banco.contains(id);
    insert(otra, "documentos",
           {{"id_documento", id},
            {"idf_empresa", "0000000001"},
            {"forma_que_afecta_iva", forma},
            {"signo_contable", signo},
            {"signo_cxc", QString(id) == "Recibo" ? -1 : 0},
            {"signo_cxp", QString(id) == "Retención" ? -1 : 0},
            {"idf_cuentabancaria", es_del_banco ? Value("BI") : null}});
    if (QString(id) != "Débito")
      write_entry(otra, id, id, {2024, 5, 3}, {{"101001", 100}, {"401001", -100}}, {{"idf_nit", "CF"}});
  }
  write_entry(otra, "VEN", "Revertida", {2024, 5, 3}, {}, {{"idf_documento_anulacion", "VEN-Revertida"}});
  ASSERT_FALSE(otra.commit());
  const struct {
    const char *tipo, *nit, *numero;
    bool se_repite;
  } casos[] = {{"Cheque", "576937-K", "Cheque", true},       // one cheque can't pay two suppliers
               {"Cheque", "576937-K", "Otro", false},        //
               {"Cheque", "CF", "Gasto", false},             // the expense's number comes from its supplier
               {"Débito", "CF", "Cheque", false},            // debits aren't numbered together with cheques
               {"Depósito", "576937-K", "Depósito", false},  // one deposit slip may be for two customers
               {"Depósito", "CF", "Depósito", true},         //
               {"Compra", "576937-K", "Compra", false},      // two suppliers may use the same number
               {"Compra", "CF", "Compra", true},             //
               {"Compra", "CF", "Gasto", true},              //
               {"Compra", "CF", "Nota", false},              // a credit note may have its invoice's number
               {"Compra", "CF", "Cheque", false},            // a cheque may have its invoice's number
               {"Cheque", "CF", "Compra", false},            //
               {"VEN", "CF", "Compra", false},               // sales don't share numbers with purchases
               {"VEN", "CF", "Revertida", false},            // a reversed document may be entered again
               {"Recibo", "CF", "Compra", false},            // a receipt may have its invoice's number
               {"Retención", "CF", "Compra", false},         //
               {"Compra", "CF", "Retención", false},         //
               {"Recibo", "CF", "Recibo", true},             //
               {"Recibo", "CF", "Retención", false},         // both may repeat their invoice's number
               {"Recibo", "CF", "Depósito", false}};         // a deposit may have its receipt's number
  for (const auto& caso : casos) {
    ingresar("nuevo", caso.tipo, caso.nit);
    EXPECT_EQ(numero.se_repite(caso.numero), caso.se_repite)
        << caso.tipo << ' ' << caso.nit << ' ' << caso.numero;
  }
}

// Cheques for suppliers and for wages may come from one chequebook. Then both document types share their
// numbers, and the user is asked about a repeated number. Transfers from the same bank account have their own
// numbers, which may repeat those of cheques. The program recognises this by the two numbers before the new
// one: if each of them was used by several types, it doesn't ask.
TEST_F(Numeros, un_cheque_de_otro_tipo_se_pregunta_si_los_dos_anteriores_no_son_de_varios) {
  Connection& otra = oficina.otra_estacion();
  insert(otra, "cuentasbancarias", {{"id_cuentabancaria", "BI"}, {"idf_empresa", "0000000001"}});
  const struct {
    QString suyos, ajenos, transferencias;
    const char* numero;
    bool se_repite;
    Value siguiente;
  } casos[] = {{"", "41 42", "", "42", true, ""},
               {"43", "41 42 44", "", "44", true, "44"},
               {"43", "41 42 44", "", "45", false, "44"},
               {"1 2", "1 2 3", "", "3", false, "3"},
               // Only one type has used 41, so the types share a chequebook, and the user is asked about a
               // second 42.
               {"40 41", "40 42 43", "", "42", true, "42"},
               {"40", "40 41", "", "41", true, "41"},
               // Two types have used 40, and two have used 41. So each type has its own numbers, and the user
               // isn't asked about a second 42.
               {"41", "40", "40 41 42", "42", false, "42"},
               {"7000123", "41 42", "", "7000124", false, "7000124"},
               {"S/N 0 41", "S/N 0 42", "", "42", true, "42"},
               {"0", "0", "", "1", false, ""}};
  for (const char* tipo : {"Suyo", "Ajeno", "Transferencia"})
    insert(otra, "documentos",
           {{"id_documento", tipo},
            {"idf_empresa", "0000000001"},
            {"forma_que_afecta_iva", "0"},
            {"signo_contable", -1},
            {"usa_librado", "1"},
            {"idf_cuentabancaria", "BI"}});
  for (const auto& caso : casos) {
    EXPECT_FALSE(otra.execute("DELETE FROM documentos_contables") < 0);
    for (const auto& [tipo, numeros] :
         {std::pair("Suyo", caso.suyos), {"Ajeno", caso.ajenos}, {"Transferencia", caso.transferencias}})
      for (const QString& uno : numeros.split(' ', Qt::SkipEmptyParts))
        write_entry(otra, tipo, uno.toUtf8(), {2024, 5, 3}, {}, {{"idf_nit", "CF"}});
    ASSERT_FALSE(otra.commit());
    ingresar("nuevo", "Suyo", "576937-K");
    SCOPED_TRACE(qPrintable(caso.suyos + " / " + caso.ajenos + " / " + caso.transferencias));
    EXPECT_EQ(numero.se_repite(caso.numero), caso.se_repite) << caso.numero;
    EXPECT_EQ(coalesce(numero.siguiente(), ""), caso.siguiente);
  }
}

// Some users copy 000045 from the paper, others type only 45. Both must be recognised as the same number.
TEST_F(Numeros, un_numero_es_el_mismo_como_se_escriba) {
  Connection& otra = oficina.otra_estacion();
  write_entry(otra, "VEN", "000045", {2024, 5, 3}, {}, {{"serie", "FACE"}});
  write_entry(otra, "VEN", "A-0045", {2024, 5, 3}, {});
  write_entry(otra, "VEN", "8000", {2024, 5, 3}, {}, {{"serie", "E-2"}});
  write_entry(otra, "VEN", "115", {2024, 5, 3}, {});
  for (const char* ninguno : {"", "0", "S/N"}) write_entry(otra, "VEN", ninguno, {2024, 5, 3}, {});
  ASSERT_FALSE(otra.commit());
  const struct {
    const char *serie, *numero;
    bool se_repite;
  } casos[] = {{"face", "45", true},   {"FA-CE", "00045", true}, {" Face ", "4-5", true},
               {"FACE", "450", false}, {"FAC", "E45", false},    {"", "45", false},
               {"", "a 45", true},     {"A", "45", true},        {"FACE", "405", false},
               {"", "face-45", true},  {"", "E2-08000", true},   {"", "2-8000", false},
               {"", "0", false},       {"", "s/n", false},       {"1", "15", false}};
  for (const auto& [serie, otro, se_repite] : casos) {
    ingresar("nuevo", "VEN", "CF");
    documento.set("serie", serie);
    EXPECT_EQ(numero.se_repite(otro), se_repite) << serie << ' ' << otro;
  }
  write_entry(otra, "VEN", "44", {2024, 5, 3}, {}, {{"serie", "A"}});
  ASSERT_FALSE(otra.commit());
  documento.set("serie", "A");
  numero.seguir_a("44");
  EXPECT_EQ(numero.siguiente(), "46") << "nor does * give it once more";
  // This query names the index `documentos_por_tipo_y_numero`, and fails if the database can't use it.
  // Without this index, the program would read all documents of a type for each number that the user types.
  otra.select("SELECT COUNT(*) FROM documentos_contables d WHERE " + condicion::tipo_y_numero("d") +
              " = 'VEN A/1' PLAN (d INDEX (documentos_por_tipo_y_numero))");
  EXPECT_FALSE(otra.fault()) << qPrintable(otra.sqlerrtext().text());
}

TEST_F(Numeros, uno_permitido_lo_es_para_su_documento) {
  write_entry(oficina.otra_estacion(), "VEN", "7", {2024, 5, 3}, {{"101001", 100}, {"401001", -100}});
  ASSERT_FALSE(oficina.otra_estacion().commit());
  ingresar("uno", "VEN", "CF");
  EXPECT_TRUE(numero.se_repite("7"));
  numero.permitir();
  EXPECT_FALSE(numero.se_repite("8"));
  EXPECT_FALSE(numero.se_repite("7"));
  ingresar("otro", "VEN", "CF");
  EXPECT_TRUE(numero.se_repite("7"));
}
