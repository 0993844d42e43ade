// Which numbers others have already, and for how long one of them is allowed.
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
  // Begins a document.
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
  // The number of each is its type's name.
  const QString no_son_del_banco = "Recibo Retención";
  for (const auto& [id, forma, signo] : {std::tuple{"Cheque", "0", -1},
                                         {"Antes", "0", -1},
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
            {"activo", QString(id) == "Antes" || QString(id) == "Gasto" ? "N" : "S"},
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
  } casos[] = {{"Cheque", "576937-K", "Cheque", true},  // paid twice
               {"Cheque", "576937-K", "Otro", false},   //
               {"Cheque", "576937-K", "Antes", true},
               {"Cheque", "576937-K", "Gasto", false},       // a supplier's number
               {"Débito", "576937-K", "Cheque", false},      //
               {"Débito", "CF", "Cheque", true},             //
               {"Depósito", "576937-K", "Depósito", false},  // one slip for two customers
               {"Depósito", "CF", "Depósito", true},         //
               {"Compra", "576937-K", "Compra", false},      // of two suppliers
               {"Compra", "CF", "Compra", true},             //
               {"Compra", "CF", "Gasto", true},              //
               {"Compra", "CF", "Nota", false},              // a note about that invoice
               {"Compra", "CF", "Cheque", false},            // which pays it
               {"Cheque", "CF", "Compra", false},            //
               {"VEN", "CF", "Compra", false},               // the company's own
               {"VEN", "CF", "Revertida", false},            // entered anew
               {"Recibo", "CF", "Compra", false},            // which it pays
               {"Retención", "CF", "Compra", false},         //
               {"Compra", "CF", "Retención", false},         //
               {"Recibo", "CF", "Recibo", true},             //
               {"Recibo", "CF", "Retención", false},         // of the same invoice
               {"Recibo", "CF", "Depósito", true},           //
               {"FAC", "CF", "Compra", true},                //
               {"FAC", "576937-K", "Compra", false}};
  for (const auto& caso : casos) {
    ingresar("nuevo", caso.tipo, caso.nit);
    EXPECT_EQ(numero.se_repite(caso.numero), caso.se_repite)
        << caso.tipo << ' ' << caso.nit << ' ' << caso.numero;
  }
}

// Two types write from one chequebook, and a third one is the bank's transfers, which name who is paid, too.
TEST_F(Numeros, los_cheques_de_un_banco_comparten_los_suyos) {
  Connection& otra = oficina.otra_estacion();
  insert(otra, "cuentasbancarias", {{"id_cuentabancaria", "BI"}, {"idf_empresa", "0000000001"}});
  for (const char* id : {"Cheque", "Gastos", "Transferencia"})
    insert(otra, "documentos",
           {{"id_documento", id},
            {"idf_empresa", "0000000001"},
            {"forma_que_afecta_iva", "0"},
            {"signo_contable", -1},
            {"usa_librado", "1"},
            {"idf_cuentabancaria", "BI"}});
  insert(otra, "empresas", {{"id_empresa", "0000000002"}});
  insert(otra, "documentos",
         {{"id_documento", "Copiado"},  // to another company, with its bank
          {"idf_empresa", "0000000002"},
          {"forma_que_afecta_iva", "0"},
          {"signo_contable", -1},
          {"usa_librado", "1"},
          {"idf_cuentabancaria", "BI"}});
  const struct {
    std::vector<int> cheques, gastos, transferencias;
    const char* tipo;
    Value siguiente;
    int numero;
    bool se_repite;
  } casos[] = {{{41, 42}, {}, {}, "Gastos", "43", 42, true},  // its first one
               {{41, 42, 44}, {43}, {}, "Gastos", "45", 44, true},
               {{41, 42, 44}, {43}, {}, "Cheque", "45", 43, true},
               {{41, 42, 5001}, {43, 44}, {}, "Gastos", "5002", 5001, true},  // from the new chequebook
               {{41}, {42, 43, 5001}, {}, "Cheque", "5002", 42, true},
               {{1, 2, 3}, {}, {1}, "Transferencia", "2", 2, false},
               {{1, 2, 3}, {}, {1, 2, 3, 4}, "Cheque", "4", 4, false},
               {{5001, 5002}, {}, {1, 2}, "Transferencia", "3", 3, false},
               {{1, 2, 5001}, {}, {1, 2, 3}, "Transferencia", "4", 4, false},
               {{41, 42}, {}, {7000123}, "Cheque", "43", 43, false},
               {{41, 42}, {}, {7000123}, "Gastos", "", 42, true},            // from which one?
               {{41, 42, 44}, {}, {43, 7000123}, "Cheque", "45", 44, true},  // 43 by mistake
               {{41, 42, 5001}, {}, {50, 51, 52, 53, 54}, "Transferencia", "55", 60, false},
               {{10, 12, 14, 15}, {11, 13}, {10, 11, 12, 13}, "Transferencia", "14", 14, false},
               {{41, 42, 45, 46, 47}, {43, 44, 46}, {}, "Gastos", "48", 47, true}};  // 46 paid twice
  for (const auto& caso : casos) {
    const auto escribir = [&](const char* tipo, const std::vector<int>& numeros) {
      for (const int suyo : numeros)
        write_entry(otra, tipo, QByteArray::number(suyo), {2024, 5, 3}, {}, {{"idf_nit", "CF"}});
    };
    EXPECT_FALSE(otra.execute_and_commit("DELETE FROM documentos_contables"));
    escribir("Cheque", caso.cheques);
    escribir("Gastos", caso.gastos);
    escribir("Transferencia", caso.transferencias);
    escribir("Copiado", {43, 44});
    ASSERT_FALSE(otra.commit());
    for (const char* nit : {"576937-K", "CF"}) {
      ingresar("nuevo", caso.tipo, nit);
      SCOPED_TRACE(std::string(nit) + " in case " + std::to_string(&caso - casos + 1));
      EXPECT_EQ(numero.se_repite(caso.numero), caso.se_repite);
      EXPECT_EQ(coalesce(numero.siguiente(), ""), caso.siguiente);
      EXPECT_FALSE(numero.se_repite(caso.siguiente)) << "nobody is asked about what * gives";
    }
  }
}

// Some copy it from the paper, others type what tells it apart.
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
  // Without its index each number that is typed would read the whole journal.
  otra.select("SELECT COUNT(*) FROM documentos_contables d WHERE " + condicion::numero_comparable("d") +
              " = 'A/1' PLAN (d INDEX (documentos_por_serie_y_numero))");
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
