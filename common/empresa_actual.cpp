// Opens and closes the company on which the user works.
#include "common/empresa_actual.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/mascaras.h"
#include "common/ventanas.h"
#include "runtime/database/faults.h"
#include "runtime/values/functions.h"

namespace {

// Older versions stored the number of a fiscal year only in its name. This function copies it into its own
// column, on the second connection, because other windows may have unfinished work on the first.
Fault completar_anos_fiscales() {
  Connection& bd = conexionalternabd.of_bd();
  const QString sin_numero = " WHERE ano_fiscal_legal IS NULL AND nombre_corto SIMILAR TO '[0-9]{1,9}'";
  const bool hay = bd.select("SELECT FIRST 1 1 FROM periodos_anuales" + sin_numero).value_or(0) == 1;
  return hay ? bd.execute_and_commit(
                   "UPDATE periodos_anuales SET ano_fiscal_legal = CAST(nombre_corto AS INTEGER)" +
                   sin_numero)
             : bd.fault();
}

}  // namespace

Fault abrir_empresa(const Text& id_empresa) {
  if (const Fault fallo = completar_anos_fiscales()) report_fault("Error de base de datos", fallo.text());
  Text moneda;
  // An imported copy of a company has the same name. Then the id is added to the name, so that titles and
  // files tell the two apart.
  if (!conexionbd.of_bd()
           .select("SELECT e.nombre_corto, COALESCE(e.nombre, e.id_empresa) "
                   "|| IIF(EXISTS (SELECT 1 FROM empresas o WHERE o.nombre = e.nombre "
                   "AND o.id_empresa <> e.id_empresa), ' (' || e.id_empresa || ')', ''), "
                   "e.nombre_largo, e.nit, e.mascara_de_cuenta, e.iso_pais "
                   "FROM empresas e WHERE e.id_empresa = :id",
                   id_empresa)
           .into(moneda, gs_nombre_empresa, gs_nombre_largo_empresa, gs_nit_empresa, gs_mascara_empresa,
                 gs_iso_pais))
    return "No puedo recuperar los datos de la empresa";
  gs_id_empresa = id_empresa;
  gs_nombre_corto_empresa = coalesce(moneda, "");
  gi_niveles_nomenclatura = f_calcular_niveles(gs_mascara_empresa);
  gs_mascara_para_dddw = f_mascara_para_string(gs_mascara_empresa);
  avisar_a_las_ventanas("ue_cambio_de_empresa");
  return {};
}

void cerrar_empresa() {
  gs_id_empresa = gs_nombre_empresa = gs_nombre_corto_empresa = gs_nombre_largo_empresa = gs_nit_empresa = "";
  gs_mascara_empresa = gs_mascara_para_dddw = "";
  gs_iso_pais = "GT";
  gi_niveles_nomenclatura = 0;
  avisar_a_las_ventanas("ue_cambio_de_empresa");
}
