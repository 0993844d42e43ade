// Takes search criteria, and shows the rows that meet them.
#include "ui/base/w_base_consultas.h"

#include "common/periodos.h"
#include "common/salvar.h"

w_base_consultas::w_base_consultas(const Text& titulo, const char* definicion)
    : w_base_lista(titulo, definicion, Filas::DeLaEmpresa, Kind::Popup) {
  tabpage_1.set_text("Todos los datos");
  tabpage_1.set_tip("");
  // Replaces the usual advice about F4, which lista_textrefused() gives when this text is empty.
  lista(dw_1).que_ayuda = "Con el botón \"Consulta\" se escribe lo que se busca.";
}

void w_base_consultas::uo_botones_constructor() {
  uo_botones.of_activar_boton(1, "Retrieve!", "", "ue_recuperar", "Recuperar");
  uo_botones.of_activar_boton(2, "Custom079!", "", "ue_consulta", "Consulta");
  uo_botones.of_activar_boton(4, "", "", "ue_relacionado", "Consultar relacionados");
  uo_botones.of_activar_boton(6, "", "", "ue_ayuda", "Ayuda");
}

void w_base_consultas::wf_olvidar_lo_buscado() {
  // Setting the definition again by its own name clears the criteria. After that, wf_preparar()
  // has to set the connection and the colours once more.
  dw_1.set_definition(dw_1.definition().name);
  wf_preparar(dw_1);
  uo_botones.of_activar_boton(2, "Custom079!", "", "ue_consulta", "Consulta");
  tabpage_1.set_text("Todos los datos");
}

// After a change of company, drops the search criteria, which were meant for the former company's books.
void w_base_consultas::on_reopen() {
  // This test must come before the inherited function, which assigns the window to the current
  // company; after that, the change could no longer be noticed.
  if (!empresa.es_la_actual()) wf_olvidar_lo_buscado();
  w_base_lista::on_reopen();
}

void w_base_consultas::ue_recuperar() {
  wf_olvidar_lo_buscado();
  dw_1_ue_recuperar();
}

void w_base_consultas::ue_consulta() {
  // Text that isn't accepted leaves the mode as it is. Otherwise each call switches between the
  // form for criteria and the rows found.
  if (dw_1.accept() < 0) return;
  const bool pregunta = !dw_1.is_query_mode();
  if (pregunta) dw_1.set_dates_meant(f_ultimo_mes_con_documentos(empresa.id()).hacia_atras());
  dw_1.set_query_mode(pregunta);
  uo_botones.of_activar_boton(2, "Custom079!", "", "ue_consulta",
                              pregunta ? "Ejecutar consulta" : "Ingresar consulta");
  const QString pedido = dw_1.criteria().replace("&", "&&");  // "&" would mark an access key
  // Criteria such as "A & B" give the title "Consulta aplicada: A && B"; empty criteria give
  // "Consulta aplicada" alone.
  tabpage_1.set_text(pregunta       ? "Ingresando consulta"
                     : pedido == "" ? "Consulta aplicada"
                                    : "Consulta aplicada: " + pedido);
  dw_1.take_focus();
  post(*this, "dw_1_ue_recuperar");
}

// Search criteria aren't saved.
int w_base_consultas::dw_1_ue_salvar() {
  if (dw_1.is_query_mode()) return 1;
  // Accepts the text still being typed, so that the save includes it, and refuses rows of a
  // company that isn't the current one.
  if (dw_1.accept() < 0 || !wf_empresa_actual(lista(dw_1))) return -1;
  return salvar_listas({&dw_1});
}
