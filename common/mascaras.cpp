// Applies masks to account codes, and reads and stores each company's mask.
#include "common/mascaras.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/datawindow/store.h"
#include "runtime/values/functions.h"
#include "runtime/values/mask.h"

// Converts account codes between bare digits and their form with dashes, and derives levels and
// titles from the position of the dashes in the mask. These steps work on texts alone and don't
// check that code and mask belong together. The functions at the end read or change the mask that
// a company has in the database.
Text f_mascara_para_string(const Text& as_mascara) { return as_mascara.text().replace(u'#', u'@'); }

Text f_cuenta_con_guiones(const Text& as_cuenta, const Text& as_mascara) {
  if (as_cuenta.is_null()) return null;
  return TextMask(as_mascara.text().replace(u'@', u'#')).shown(as_cuenta.text());
}

// There is one level more than there are dashes, so an empty mask also counts as one level.
int f_calcular_niveles(const Text& as_mascara) { return int(as_mascara.text().count(u'-')) + 1; }

bool f_cuenta_contable_correcta(const Text& as_cuenta, const Text& as_mascara) {
  // Leading zeros are allowed, but one digit must be 1 to 9: with #-##-###, 001000 is correct and
  // 000000 is not. \z also rejects a line break at the end, which $ would accept.
  static const QRegularExpression digitos_no_todos_cero("\\A0*[1-9][0-9]*\\z");
  return !as_mascara.is_null() && len(as_cuenta) == TextMask(as_mascara.text()).capacity() &&
         digitos_no_todos_cero.match(as_cuenta.text()).hasMatch();
}

Text f_clasificar_uso_de_cuenta(const Text& as_cuenta, const Text& as_mascara) {
  const QString mascara = as_mascara.text(), cuenta = TextMask(mascara).shown(as_cuenta.text());
  // `fin` ends up behind the last character that is neither a zero nor a dash. With #-##-###,
  // 101000 is shown as 1-01-000 and fin is 4; the rest of the mask, "-###", has one dash, so one
  // level is zero and the result is "T2". For 110000 fin is 3, but the rest "#-###" still has one
  // dash: a zero inside a used level doesn't count.
  qsizetype fin = cuenta.size();
  while (fin > 0 && (cuenta[fin - 1] == u'0' || cuenta[fin - 1] == u'-')) --fin;
  const int niveles = f_calcular_niveles(as_mascara);
  const int niveles_en_cero = fin == 0 ? 0 : int(mascara.mid(fin).count(u'-'));
  return niveles_en_cero == 0 ? "O" + Text(niveles) : "T" + Text(niveles - niveles_en_cero);
}

Text f_cuenta_consolidadora(const Text& as_mascara, int ai_total_de_niveles, int ai_nivel,
                            const Text& as_cuenta) {
  const QString mascara = as_mascara.text();
  // With #-##-### and level 3 of 3, one level becomes zero. The loop walks back past one dash and
  // leaves resto at 4, so ceros is 8 - 4 - 1 = 3, and 101001 becomes 101000. Dashes are subtracted
  // because the code has none.
  const int niveles_en_cero = ai_total_de_niveles - ai_nivel + 1;
  qsizetype resto = mascara.size();
  for (int guiones = 0; resto > 0 && guiones < niveles_en_cero; --resto)
    if (mascara[resto - 1] == u'-') ++guiones;
  const qsizetype ceros = std::max<qsizetype>(mascara.size() - resto - niveles_en_cero, 0);
  return left(as_cuenta, len(as_cuenta) - ceros) + fill("0", ceros);
}

int f_cargar_formatos_de_cuentas(DataStore& adwc) {
  for (const Text& mascara : gs_formatosdecuentas) {
    const int fila = adwc.insert();
    adwc.set(fila, "mascara", mascara);
    adwc.set(fila, "niveles", "(" + Text(f_calcular_niveles(mascara)) + " niveles)");
  }
  return 1;
}

Text f_mascara_cuenta_empresa(const Text& as_id_empresa) {
  return conexionbd.of_bd()
      .select("SELECT mascara_de_cuenta FROM empresas WHERE id_empresa = :empresa", as_id_empresa)
      .value_or("");
}

Text mascara_de_un_documento(const Text& id_documento_contable) {
  return conexionbd.of_bd()
      .select(
          "SELECT e.mascara_de_cuenta FROM documentos_contables d "
          "JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_mensual "
          "JOIN periodos_anuales a ON a.id_periodo_anual = m.idf_periodo_anual "
          "JOIN empresas e ON e.id_empresa = a.idf_empresa WHERE d.id_documento_contable = :documento",
          id_documento_contable)
      .value_or("");
}

int f_mascara_cuenta_empresa_cambiar(const Text& as_id_empresa, const Text& as_nueva_mascara) {
  // An unknown company changes no rows, which also counts as success.
  const int filas = conexionbd.of_bd().execute(
      "UPDATE empresas SET mascara_de_cuenta = :mascara WHERE id_empresa = :empresa", as_nueva_mascara,
      as_id_empresa);
  return filas < 0 ? -1 : 1;
}
