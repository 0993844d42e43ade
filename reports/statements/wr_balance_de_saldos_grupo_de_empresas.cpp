// The trial balance of a group of companies.
#include "reports/statements/wr_balance_de_saldos_grupo_de_empresas.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/periodos.h"
#include "runtime/datawindow/definition.h"

// Asks for a month, a level and a group, and adds up the trial balances of the member companies
// that use the current company's account mask. The retrieval brings the accounts,
// sumar_saldos_anteriores() adds each company's opening balances, and the result is consolidated
// and cut to the level. A failure in either of the first two steps ends the report with -1.
w_ruzavoz_reporte::Preguntas wr_balance_de_saldos_grupo_de_empresas::preguntas() {
  return {"Balance de Saldos de un Grupo de Empresas",
          {{"periodo_inicio", is_periodo_inicio}, {"nivel", ii_nivel}, {"grupo_de_empresas", is_grupo}},
          "Ninguna empresa del grupo tiene cuentas como las de la empresa actual."};
}

int wr_balance_de_saldos_grupo_de_empresas::dw_1_ue_recuperar() {
  const int filas = dw_1.retrieve(gs_id_empresa, is_periodo_inicio, gs_mascara_empresa,
                                  f_nombre_periodo_mensual(is_periodo_inicio), ii_nivel, 1, is_grupo);
  if (filas < 0 || !sumar_saldos_anteriores()) return -1;
  // All the companies' balances must be in by now, since this step carries them up to the titles;
  // the cut to the level comes last for the same reason.
  wf_consolidar_a_nivel(1, {"debe", "haber", "saldo_anterior"});
  wf_reducir_a_nivel(ii_nivel);
  return filas;
}

// Adds the opening balances. If a company lacks the chosen month (a closing month, perhaps), its last
// balances count.
bool wr_balance_de_saldos_grupo_de_empresas::sumar_saldos_anteriores() {
  // Months are compared by this key and not by their id, because each company has its own rows in
  // periodos_mensuales.
  const Number clave = f_clave_numerica_periodo_mensual(is_periodo_inicio);
  // For each company: the month whose balances count, and whether it is the chosen month.
  std::vector<std::pair<Text, bool>> meses;
  Text empresa, anterior, mes;
  Number su_clave;
  // Within each company, the latest month comes first, and none is later than the chosen one. The
  // same piece of SQL replaces both %1, so the key selected and the key filtered can't differ.
  for (auto c = conexionbd.of_bd().cursor(QString(R"(
         SELECT e.id_empresa, m.id_periodo_mensual, %1
           FROM miembros_grupo_empresas g
           JOIN empresas e           ON e.id_empresa = g.idf_empresa
           JOIN periodos_anuales a   ON a.idf_empresa = e.id_empresa
           JOIN periodos_mensuales m ON m.idf_periodo_anual = a.id_periodo_anual
          WHERE g.idf_grupo_de_empresas = :grupo AND g.es_miembro = 'S' AND e.mascara_de_cuenta = :mascara
            AND %1 <= :clave
          ORDER BY 1, 3 DESC)")
                                              .arg(Definition::piece("clave_del_mes a m")),
                                          is_grupo, gs_mascara_empresa, clave);
       c.fetch(empresa, mes, su_clave);) {
    // Only the first row of each company counts. If March is chosen and a company has January and
    // February, February is taken and January skipped. This relies on the order of the query.
    if (empresa == anterior) continue;
    meses.emplace_back(mes, su_clave == clave);
    anterior = empresa;
  }
  // Stops at the first sum that fails and returns false. With no months at all it returns true,
  // and nothing is added.
  return std::ranges::all_of(meses, [this](const auto& ultimo) {
    const auto& [id, es_el_elegido] = ultimo;
    // The chosen month enters with its opening balances. An earlier month has already ended by
    // then, so its closing balances are what the company brings into the chosen one.
    return wf_sumar("saldo_anterior",
                    es_el_elegido ? saldos_al_inicio_del_mes(id) : saldos_al_fin_del_mes(id));
  });
}
