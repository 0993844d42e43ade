// Functions for texts, dates in words, account codes and NITs.
#include "common/textos.h"

#include "app/conexiones.h"
#include "common/fechas_en_letras.h"
#include "common/mascaras.h"
#include "common/nit.h"
#include "common/periodos.h"
#include "tests/driver/oficina.h"

namespace {

// Checks functions by comparing what they return with the values written beside them. A table
// holds pairs: the result of a call, made while the table is built, and the value that it must
// equal. comprobar() then walks through the pairs and names a failing one by its place in the
// table. Where a function answers yes or no, the tests compare directly. Tests whose functions
// show messages or depend on the company's country create an Oficina before the first such call.
struct Caso {
  Value resultado, esperado;
};

// Null and an empty text count as different.
void comprobar(const std::vector<Caso>& casos) {
  // Counting starts at 1, so the third line of a table is reported as "case 3". EXPECT_TRUE
  // doesn't stop the loop, so one run reports every failing case.
  int numero = 0;
  for (const auto& [resultado, esperado] : casos) {
    ++numero;
    EXPECT_TRUE(resultado.same_as(esperado))
        << "case " << numero << " gives \"" << resultado.text().toStdString() << "\", not \""
        << esperado.text().toStdString() << '"';
  }
}

}  // namespace

TEST(Textos, se_cambian_y_se_limpian) {
  // The search goes from left to right and continues behind the inserted text: "aaa" with "aa" to
  // "b" gives "ba", and replacing "b" with "bb" comes to an end. A null replacement makes the
  // result null if something is found; otherwise the text stays as it is.
  comprobar({
      {f_global_replace("a~b~~c", "~", ""), "abc"},
      {f_global_replace("abcabc", "b", "bb"), "abbcabbc"},
      {f_global_replace("aaa", "aa", "b"), "ba"},
      {f_global_replace("ABC", "b", "x"), "ABC"},
      {f_global_replace("abc", "", "x"), "abc"},
      {f_global_replace("abc", null, "x"), "abc"},
      {f_global_replace("abc", "x", null), "abc"},
      {f_global_replace("abc", "b", null), null},
      {f_global_replace(null, "b", "x"), null},
      {f_eliminar_caracter("1234567-8", "-"), "12345678"},
      {f_eliminar_caracter("abc", "bc"), "abc"},
      {f_eliminar_caracter(null, "-"), ""},
      {f_elimina_caracter("a-b-c", "-"), "abc"},
      {f_elimina_caracter("aabb", "ab"), "bb"},
      {f_elimina_caracter("abc", ""), "abc"},
  });
}

TEST(Textos, tienen_cinco_formas_hexadecimales) {
  // f_uchar_to_hex() writes the low byte first: the euro sign, U+20AC, becomes "ac20".
  // f_string_a_hex() keeps the low byte alone, "ac". The byte array is given its length, 3,
  // because a zero byte would otherwise end it.
  comprobar({
      {f_uchar_to_hex(" "), "2000"},
      {f_uchar_to_hex("€"), "ac20"},
      {f_uchar_to_hex(null), null},
      {f_tohex(QByteArray("\x41\x00\x42", 3)), "4100"},
      {f_tohex(QByteArray()), ""},
      {f_string_a_hex("Az"), "417a"},
      {f_string_a_hex("€"), "ac"},
  });
  // Four digits make one character, and an incomplete group at the end is dropped: "0041004" gives
  // "A". The euro sign comes back as the byte 0x80, its place in Windows-1252.
  EXPECT_EQ(f_fromhex("00410042"), "AB");
  EXPECT_EQ(f_fromhex("0041004"), "A");
  EXPECT_EQ(f_fromhex("20ac"), "\x80");

  // Answers the messages of f_hex_a_string(), which shows each letter that it has decoded.
  Oficina oficina;
  struct {
    const char *digitos, *texto;
    std::vector<const char*> mensajes;
  } const casos[] = {{"414A", "AJ", {"A", "J"}}, {"41g1", "", {"A"}}, {"414", "A", {"A"}}};
  // A character that is no hexadecimal digit empties the result, although "A" has already been
  // shown. A single digit left over at the end, as in "414", is ignored and the "A" is kept.
  for (const auto& [digitos, texto, mensajes] : casos) {
    EXPECT_EQ(f_hex_a_string(digitos).text(), texto);
    for (const char* mensaje : mensajes) EXPECT_EQ(oficina.mensaje(), mensaje);
  }
}

TEST(Fechas, se_escriben_en_letras) {
  const char* error = "Error en la funcion f_numero_a_string";
  // Failures come back as text inside the sentence. For 1920 the words for the century are
  // replaced by an error but "veinte" still follows; for 1998 the second part fails as well,
  // because f_numero_a_string() has no word for 98. The double blanks belong to the expected
  // texts.
  comprobar({
      {f_fecha_en_string(2024, 3, 15), "quince del mes de marzo del año dos mil veinticuatro"},
      {f_fecha_en_string(2031, 12, 31), "treintiuno del mes de diciembre del año dos mil treintiuno"},
      {f_fecha_en_string(2016, 9, 16), "dieciséis del mes de septiembre del año dos mil dieciséis"},
      {f_fecha_en_string(2000, 1, 1), "uno del mes de enero del año dos mil"},
      {f_fecha_en_string(2032, 2, 29), "veintinueve del mes de febrero del año dos mil treinta y dos"},
      {f_fecha_en_string(2040, 6, 5), "cinco del mes de junio del año dos mil cuarenta"},
      {f_fecha_en_string(2099, 6, 5), "cinco del mes de junio del año dos mil noventa y nueve"},
      {f_fecha_en_string(1920, 6, 5),
       "cinco del mes de junio del año error en siglo (Siglo XIX no soportado)  veinte"},
      {f_fecha_en_string(1998, 6, 5),
       QString("cinco del mes de junio del año error en siglo (Siglo XIX no soportado)  ") + error},
      {f_fecha_en_string(2105, 6, 5),
       "cinco del mes de junio del año  ERROR en choose del siglo f_fecha_en_string cinco"},
      {f_fecha_en_string(null, 6, 5),
       "Numero NULL del mes de mesnull del año  ERROR en choose del siglo f_fecha_en_string Numero NULL"},
      {f_numero_a_string(22), "veintidos"},
      {f_numero_a_string(0), error},
      {f_numero_a_string(32), error},
      {f_fecha_en_texto(QDate(2024, 3, 5)), "5 de marzo de 2,024"},
      {f_fecha_en_texto(QDate(999, 12, 31)), "31 de diciembre de 999"},
      {f_fecha_en_texto(null), null},
  });
}

TEST(Fechas, el_calendario_conoce_los_meses) {
  // Any day from the 25th of January on yields the end of February. These results equal the end of
  // the month in which the date seven days later falls: January 24 gives January 31, January 25
  // gives February 1 and so February 28.
  comprobar({
      {f_nombre_mes(9), "septiembre"},
      {f_nombre_mes(13), "Cierre"},
      {f_nombre_mes(0), "Cierre"},
      {f_nombre_mes(null), "mesnull"},
      {f_ultimo_del_mes(QDate(2023, 1, 1)), QDate(2023, 1, 31)},
      {f_ultimo_del_mes(QDate(2024, 2, 1)), QDate(2024, 2, 29)},
      {f_ultimo_del_mes(QDate(2023, 1, 24)), QDate(2023, 1, 31)},
      {f_ultimo_del_mes(QDate(2023, 1, 25)), QDate(2023, 2, 28)},
      {f_ultimo_del_mes(QDate(2023, 12, 31)), QDate(2024, 1, 31)},
  });
}

TEST(Cuentas, su_codigo_sigue_la_mascara) {
  // The hyphens of the mask divide a code into levels. With "#-##-###", 101000 is 1-01-000: its
  // last level is zero and the second is the last one filled, hence "T2". 101001 fills the third,
  // hence "O3". An account of zeros alone is classified "O3" too, although
  // f_cuenta_contable_correcta() rejects it.
  comprobar({
      {f_mascara_para_string("#-##-###"), "@-@@-@@@"},
      {f_mascara_para_string(null), ""},
      {f_cuenta_con_guiones("101001", "#-##-###"), "1-01-001"},
      {f_cuenta_con_guiones("0", "@-@@-@@@"), "0"},
      {f_cuenta_con_guiones("101", "#-##-###"), "1-01"},
      {f_calcular_niveles("##-####"), 2},
      {f_calcular_niveles("#-##-##-##-###"), 5},
      {int(f_cuenta_contable_correcta("101001", "#-##-###")), 1},
      {int(f_cuenta_contable_correcta("1010", "#-##-###")), 0},
      {int(f_cuenta_contable_correcta("000000", "#-##-###")), 0},
      {int(f_cuenta_contable_correcta("10100A", "#-##-###")), 0},
      {int(f_cuenta_contable_correcta("1020304056", "#-##-##-##-###")), 1},
      {int(f_cuenta_contable_correcta(null, "#-##-###")), 0},
      {f_clasificar_uso_de_cuenta("101001", "#-##-###"), "O3"},
      {f_clasificar_uso_de_cuenta("101000", "#-##-###"), "T2"},
      {f_clasificar_uso_de_cuenta("110000", "#-##-###"), "T2"},
      {f_clasificar_uso_de_cuenta("100000", "#-##-###"), "T1"},
      {f_clasificar_uso_de_cuenta("120001", "##-####"), "O2"},
      {f_clasificar_uso_de_cuenta("120000", "##-####"), "T1"},
      {f_clasificar_uso_de_cuenta("1020304000", "#-##-##-##-###"), "T4"},
      {f_clasificar_uso_de_cuenta("000000", "#-##-###"), "O3"},
  });
}

TEST(Cuentas, cada_una_se_consolida_en_la_de_arriba) {
  // The third argument names the level from which digits become zero: for 1-01-001, level 3 gives
  // 101000 and level 2 gives 100000. Levels outside the mask have results of their own, which the
  // cases with 4, 5 and 0 pin down.
  comprobar({
      {f_cuenta_consolidadora("#-##-###", 3, 3, "101001"), "101000"},
      {f_cuenta_consolidadora("#-##-###", 3, 2, "101001"), "100000"},
      {f_cuenta_consolidadora("#-##-###", 3, 4, "101001"), "101001"},
      {f_cuenta_consolidadora("#-##-###", 3, 5, "101001"), "101000"},
      {f_cuenta_consolidadora("#-##-###", 3, 0, "111111"), "110000"},
      {f_cuenta_consolidadora("#-##-##-##-###", 5, 5, "1020304056"), "1020304000"},
      {f_cuenta_consolidadora("#-##-##-##-###", 5, 3, "1020304056"), "1020000000"},
      {f_cuenta_consolidadora("##-####", 2, 2, "123456"), "120000"},
      {f_cuenta_consolidadora("##-####", 2, 1, "123456"), "100000"},
      {f_cuenta_consolidadora("#-##-###", 3, 2, "101"), "00000"},
  });
}

TEST(Nit, el_verificador_decide) {
  // The digits are weighted 2, 3, 4 and so on from the right. 1234567 sums to 112, which leaves 2
  // when divided by 11, and 11 - 2 = 9. A result of 10 is written K, as for 1234561, and 11 is
  // written 0, as for 1234566.
  for (const char* nit : {"1234567-9", "12345679", " 1234567-9 ", "1234561-K", "1234561-k", "1234566-0", "CF",
                          "c/f", " cf ", "0"})
    EXPECT_TRUE(f_validar_nit_gt(nit)) << nit;
  for (const char* nit : {"1234567-8", "1234567 9", "1234566-11", "C-F", "K", "", "1234567-X", "12345B7-9"})
    EXPECT_FALSE(f_validar_nit_gt(nit)) << nit;
  EXPECT_FALSE(f_validar_nit_gt(null));
}

TEST(Nit, solo_guatemala_lo_revisa) {
  Oficina oficina;
  EXPECT_FALSE(f_validar_nit("1234567-8"));
  // A company without a country is treated like a foreign one. The update must take effect in the
  // very next call, since the Oficina stays the same.
  for (const Value& pais : {Value("HN"), Value("SV"), null}) {
    conexionbd.of_bd().execute("UPDATE empresas SET iso_pais = :pais", pais);
    EXPECT_TRUE(f_validar_nit("1234567-8"));
    EXPECT_TRUE(f_validar_nit(""));
  }
}

TEST(Textos, un_nombre_escrito_de_otra_manera_es_el_mismo) {
  // Case, accents, full stops and blanks don't count, not even a blank missing between two words.
  // Other signs do, so "Caja $" is a different name.
  const struct {
    const char *uno, *otro;
    bool es_el_mismo;
  } casos[] = {{"IVA por pagar", "I.V.A.  POR PAGAR ", true},
               {"IVA debito fiscal", "IVA Débito Fiscal", true},
               {"Cuentas porcobrar", "Cuentas por cobrar", true},
               {"Planilla junio", "Planilla julio", false},
               {"Caja", "Caja $", false},
               {"", "Caja", false}};
  for (const auto& [uno, otro, es_el_mismo] : casos)
    EXPECT_EQ(es_el_mismo_nombre(uno, otro), es_el_mismo) << uno << " / " << otro;
}
