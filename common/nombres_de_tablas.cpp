// Every table that names rows of another one.
#include "common/nombres_de_tablas.h"

// Maps table names to the plural words that a message shows to the user. The map is built anew at
// each call, and a table that isn't listed here has no entry in it.
std::map<QString, QString> nombres_de_tablas() {
  return {{"cuentas_contables", "cuentas contables"},
          {"cuentasbancarias", "cuentas bancarias"},
          {"detalles_de_diario", "partidas de diario"},
          {"documentos", "tipos de documentos"},
          {"documentos_contables", "documentos contables"},
          {"periodos_anuales", "períodos anuales"},
          {"periodos_mensuales", "períodos mensuales"},
          {"saldos_mensuales", "saldos mensuales"},
          {"sucursales", "sucursales"},
          {"usuarios_empresas", "permisos de usuarios"}};
}
