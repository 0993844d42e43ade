// Stores an option as "NAME=value" in the user's row. Can also read rows with several options, "A=1;B=2".
#include "app/opciones.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/database/faults.h"
#include "runtime/database/retry.h"
#include "runtime/files/settings.h"
#include "runtime/values/functions.h"

static Text llave_de_registro(const Text& subllave) { return gs_winregkey_v2 + "\\" + subllave; }

Text f_winreg_getstring_v2(const Text& as_subkey, const Text& as_valuename) {
  return user_value(llave_de_registro(as_subkey), as_valuename).value_or("");
}

int f_winreg_setstring_v2(const Text& as_subkey, const Text& as_valuename, const Text& as_value) {
  return set_user_value(llave_de_registro(as_subkey), as_valuename, as_value) ? -1 : 1;
}

// Each profile has its own months, because companies of two databases may have the same key.
static Text llave_del_mes(const Text& trabajo) { return trabajo + "\\" + gs_perfil; }

// The value is the month and the day of the choice: "2027-01;26/02/2027".
Text f_mes_en_curso(const Text& as_trabajo, const Text& as_id_empresa) {
  const QString elegido = f_winreg_getstring_v2(llave_del_mes(as_trabajo), as_id_empresa).text();
  return today() - date(elegido.section(';', 1)) <= 7 ? elegido.section(';', 0, 0) : "";
}

void f_seguir_en_el_mes(const Text& as_trabajo, const Text& as_id_empresa, const Text& as_mes) {
  static QHash<QString, Text> guardados;  // so that only the first of many documents is slow to save
  const Text llave = llave_del_mes(as_trabajo), valor = as_mes + ";" + string(today());
  if (std::exchange(guardados[(llave + "\\" + as_id_empresa).text()], valor) != valor)
    f_winreg_setstring_v2(llave, as_id_empresa, valor);
}

// Uses the second connection, so that unfinished work of other windows isn't committed.
void f_opcion_usuario_guardar(const Text& as_usuario, const Text& as_opcion, const Text& as_valor) {
  Connection& bd = conexionalternabd.of_bd();
  const Text opciones = as_opcion + "=" + as_valor;
  // Usually there is nothing to write: the user opens the same company as the day before, so the option
  // already has this value.
  if (bd.select("SELECT opciones FROM usuarios WHERE id_usuario = :usuario", as_usuario).value_or("") ==
      opciones)
    return;
  retry_while_locked(bd, [&] {
    (void)bd.execute("UPDATE usuarios SET opciones = :opciones WHERE id_usuario = :usuario", opciones,
                     as_usuario);
  });
  Fault fallo = bd.fault();
  if (!fallo) fallo = bd.commit();
  if (!fallo) return;
  bd.rollback();
  report_fault("Error de base de datos", fallo.text());
}

Text f_opcion_usuario_recuperar(const Text& as_usuario, const Text& as_opcion) {
  constexpr int ultimo_signo = 256;
  const Text opciones = conexionbd.of_bd()
                            .select("SELECT opciones FROM usuarios WHERE id_usuario = :usuario", as_usuario)
                            .value_or("");
  const QString texto = opciones.text(), opcion = as_opcion.text();
  const qsizetype nombre = opcion.isEmpty() ? -1 : texto.indexOf(opcion, 0, Qt::CaseInsensitive);
  if (nombre < 0) return "";
  const qsizetype valor = nombre + opcion.size() + 1;  // the value begins behind the "="
  qsizetype fin = texto.indexOf(u';', valor);
  if (fin < 0) fin = ultimo_signo;
  return texto.mid(valor, std::max<qsizetype>(0, fin - valor));
}
