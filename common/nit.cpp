// Checks tax identification numbers.
#include "common/nit.h"

#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/messagebox.h"
#include "common/textos.h"
#include "runtime/values/functions.h"

// Judges a tax number by its form and check character, under the rules of the country of the
// company in gs_id_empresa. A number that fails can still be registered if the user agrees in
// confirmar_nit().
bool f_validar_nit(const Text& as_nit) {
  const Value pais = conexionbd.of_bd()
                         .select("SELECT iso_pais FROM empresas WHERE id_empresa = :empresa", gs_id_empresa)
                         .value_or("");
  static const QRegularExpression de_dpi("^(\\d *){13}$");  // an identity card's number
  return pais == "GT" ? as_nit.text().contains(de_dpi) || f_validar_nit_gt(as_nit) : true;
}

bool f_validar_nit_gt(const Text& as_nit) {
  const Value limpio = upper(trim(as_nit));
  if (limpio == "CF" || limpio == "C/F") return true;

  QString cuerpo = f_eliminar_caracter(limpio, "-").text();
  const QString verificador = cuerpo.right(1);
  cuerpo.chop(1);
  Number suma = 0;
  // The weights fall from left to right and end at 2. For 123-6 the sum is 1*4 + 2*3 + 3*2 = 16;
  // 16 mod 11 is 5, and position 5 of the string below is "6".
  for (qsizetype i = 0; i < cuerpo.size(); ++i)
    suma += Number(QString(cuerpo[i])) * Number(cuerpo.size() + 1 - i);
  return !verificador.isEmpty() && verificador == QString("0K987654321")[int(mod(suma, 11))];
}

bool confirmar_nit(const Text& nit) {
  return messagebox("Alerta", "El NIT parece no ser válido. ¿Desea registrar el NIT " + nit + "?",
                    icon::Question, button::SiNo, 2) == 1;
}
