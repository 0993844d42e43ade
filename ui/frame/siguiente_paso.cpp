// Tells new users in the status line what to do next, until their company has its first document.
#include "app/conexiones.h"
#include "app/globales.h"
#include "runtime/datawindow/definition.h"
#include "runtime/window/menu.h"
#include "ui/frame/w_ruzavoz_frame.h"

namespace {

// What a company needs before its books can be kept, in this order. Steps that the menu doesn't offer are
// skipped.
constexpr struct {
  const char *opcion, *hay, *paso;
} pasos[] = {
    {"m_nomenclatura", "cuentas_contables WHERE idf_empresa = :id",
     "Escriba sus cuentas en Configuración > Catálogo de cuentas contables"},
    {"m_períodoscontables", "periodos_anuales WHERE idf_empresa = :id",
     "Abra el primer año en Configuración > Períodos contables anuales y mensuales"},
    {"m_documentosquemanejalaempresa", "documentos WHERE idf_empresa = :id",
     "Diga qué documentos usa en Configuración > Tipos de documentos"},
    {"m_ingresodedocumentos",
     "documentos_contables JOIN documentos ON id_documento = idf_documento WHERE idf_empresa = :id",
     "Ingrese el primer documento en Operación > Ingreso de documentos"},
};

// Whether a query finds nothing. An error isn't reported here, because the user's next action will report it.
template <class... A>
bool falta(const QString& consulta, const A&... argumentos) {
  Connection& bd = conexionbd.of_bd();
  int alguno = 0;
  return !bd.select("SELECT FIRST 1 1 FROM " + consulta, argumentos...).into(alguno) && !bd.fault();
}

}  // namespace

void w_ruzavoz_frame::ue_siguiente_paso() {
  const bool en_el_marco = gs_usuario != "" && Windows::all().size() == 1;
  set_hint(en_el_marco ? wf_siguiente_paso() : "");
}

bool w_ruzavoz_frame::wf_sin_acceso() {
  return gs_usuario != "admin" &&
         falta("(" + Definition::named("dws_empresas")->select + ") ofrecidas", gs_usuario);
}

Text w_ruzavoz_frame::wf_siguiente_paso() {
  if (gs_id_empresa == "")
    return falta("empresas") ? "Cree su empresa en Configuración > Empresas. "
                               "Alt lleva al menú y F1 muestra la ayuda"
           : wf_sin_acceso() ? "Todavía no tiene acceso a ninguna empresa activa. "
                               "Se lo da \"admin\" en Configuración > Usuarios"
                             : "Elija su empresa en Operación > Cambiar empresa";
  // A company that has documents has taken all steps.
  if (!falta(std::rbegin(pasos)->hay, gs_id_empresa)) return "";
  for (const auto& [opcion, hay, paso] : pasos)
    if (menu().is_enabled(opcion) && falta(hay, gs_id_empresa)) return paso;
  return "";
}
