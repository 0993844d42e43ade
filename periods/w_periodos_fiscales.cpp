// Creates and deletes whole years, and stores months together with their year.
#include "periods/w_periodos_fiscales.h"

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/empresas.h"
#include "common/periodos.h"
#include "common/salvar.h"
#include "periods/ano_fiscal.h"
#include "periods/w_primer_ano.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"

namespace {

// References to a month that prevent the deletion of its year.
constexpr struct {
  const char *tabla, *columna, *mensaje;
} usos[] = {
    {"documentos_contables", "idf_periodo_mensual", "En el año %1 hay documentos. No se puede borrar."},
    {"saldos_mensuales", "idf_periodo_mensual",
     "En el año %1 hay meses cerrados, con sus saldos. Para borrarlo, abra antes su primer mes."},
    {"documentos_contables", "idf_periodo_conciliacion",
     "En el año %1 hay documentos conciliados. No se puede borrar."}};

Text nombre_del_ano(const Text& id_periodo_anual) {
  return conexionbd.of_bd()
      .select("SELECT nombre_corto FROM periodos_anuales WHERE id_periodo_anual = :ano", id_periodo_anual)
      .value_or("");
}

// Only the last year can be deleted: a new year always follows the last one, so nobody could fill a gap. A
// year that old books contain twice leaves no gap.
Fault revisar_que_sea_el_ultimo(const Text& id_periodo_anual) {
  Connection& bd = conexionbd.of_bd();
  const Text posterior = bd.select(R"(
      SELECT FIRST 1 otro.nombre_corto
        FROM periodos_anuales este
        JOIN periodos_anuales otro ON otro.idf_empresa = este.idf_empresa
                                  AND otro.ano_fiscal_legal > este.ano_fiscal_legal
       WHERE este.id_periodo_anual = :ano
         AND NOT EXISTS (SELECT 1 FROM periodos_anuales doble
                          WHERE doble.idf_empresa = este.idf_empresa
                            AND doble.ano_fiscal_legal = este.ano_fiscal_legal
                            AND doble.id_periodo_anual <> este.id_periodo_anual)
       ORDER BY otro.ano_fiscal_legal DESC)",
                                   id_periodo_anual)
                             .value_or("");
  if (Fault fallo = bd.fault()) return fallo;
  if (posterior == "") return {};
  return "El año " + nombre_del_ano(id_periodo_anual) +
         " no se puede borrar mientras exista uno posterior: " + posterior + ".";
}

Fault eliminar_meses(const Text& id_empresa, const Text& id_periodo_anual) {
  if (Fault fallo = bloquear_empresa(id_empresa)) return fallo;
  Connection& bd = conexionbd.of_bd();
  for (const auto& [tabla, columna, mensaje] : usos) {
    const Number filas = bd.select(QString("SELECT COUNT(*) FROM %1 JOIN periodos_mensuales "
                                           "ON id_periodo_mensual = %2 WHERE idf_periodo_anual = :ano")
                                       .arg(tabla, columna),
                                   id_periodo_anual)
                             .value_or(0);
    if (Fault fallo = bd.fault()) return fallo;
    if (filas > 0) return QString(mensaje).arg(nombre_del_ano(id_periodo_anual).text());
  }
  if (Fault fallo = revisar_que_sea_el_ultimo(id_periodo_anual)) return fallo;
  if (bd.execute("DELETE FROM periodos_mensuales WHERE idf_periodo_anual = :ano", id_periodo_anual) >= 0)
    return {};
  return bd.sqlerrtext();
}

}  // namespace

w_periodos_fiscales::w_periodos_fiscales()
    : w_base_1_entidad("Períodos de contabilidad", "dw_periodos_anuales") {
  ii_help_topic_id = 11;
  wf_registrar_entidad("el año", "nombre_corto");
  wf_campo_llave("id_periodo_anual");
  wf_campos_con_historia({{{"tasa_de_iva"},
                           QString(R"(
      SELECT d.id_documento_contable FROM periodos_mensuales m
        JOIN documentos_contables d ON d.idf_periodo_mensual = m.id_periodo_mensual
        JOIN documentos t           ON t.id_documento = d.idf_documento || ''
       WHERE m.idf_periodo_anual = :id_periodo_anual AND %1
         AND d.valor <> 0 AND d.idf_nit IS NOT NULL)")
                               .arg(Definition::piece("en_libros_de_iva t"))}},
                         "Sus asientos conservan el IVA con que se contabilizaron. Los libros de IVA que se "
                         "impriman de nuevo mostrarán el de la tasa nueva.");
  wf_agregar_lista({.dw = &dw_2, .de_la_fila = true, .fija = true});
  dw_2.mandatory = {"nombre"};  // the legal books show the month's name as their date
  dw_1.before_deletion = [this](const Text& ano) { return eliminar_meses(empresa.id(), ano); };
}

void w_periodos_fiscales::wf_acomodar_tamanos() {
  constexpr int alto_de_anos = 620, separacion = 12;
  w_base_1_entidad::wf_acomodar_tamanos();
  const Place pagina = dw_1.place();
  dw_1.resize_to(pagina.width, alto_de_anos);
  const int y = pagina.y + alto_de_anos + separacion;
  dw_2.set_place({pagina.x, y, pagina.width, pagina.y + pagina.height - y});
}

// ---- years

Text w_periodos_fiscales::ano_propuesto() {
  if (dw_1.row_count() == 0) return open_window<w_primer_ano>().text;
  const Value actual = dw_1.get(dw_1.row(), "nombre_corto");
  return Number(is_number(actual) ? actual : year(today())) + 1;
}

void w_periodos_fiscales::dw_1_ue_insertar() {
  if (lista_rowfocuschanging(&dw_1) == 1) return;
  if (deshacer_si_fallo(wf_revisar())) return;
  if (!wf_confirmar_otra_historia()) return;
  const Text ano = ano_propuesto();
  if (ano == "") return;
  // Saves deletions first, so that the number of a deleted year is free again.
  if (salvar_listas({&dw_1}) < 0 ||
      salvar_listas({}, [&] { return crear_ano_fiscal(empresa.id(), Number(ano)); }) < 0)
    return;
  dw_1_ue_recuperar();
  dw_1.take_focus();
  ir_a(dw_1.row_count());
  dw_1.first_field();
}

int w_periodos_fiscales::dw_1_itemchanged(int fila, Text campo, Text texto) {
  const Number tasa = texto;
  if (campo != "tasa_de_iva" || !(tasa > 0 && tasa < 1)) return 0;
  const bool es_esa = confirmar_lo_inusual(
      "Confirmación", "La tasa de IVA de " + dw_1.get(fila, "nombre_corto") + " sería de " + texto +
                          " %, menos del uno por ciento. La del doce por ciento se escribe 12.\r\n\r\n"
                          "¿Desea dejarla así?");
  return es_esa ? 0 : refused_and_told;
}

// ---- months

int w_periodos_fiscales::dw_2_ue_recuperar() {
  if (dw_1.row() == 0) {
    dw_2.reset();
    return 0;
  }
  const QDate primero(dw_1.get(dw_1.row(), "ano_fiscal_legal"), dw_1.get(dw_1.row(), "mes_inicial"), 1);
  // A date typed without its year is in this fiscal year, which may begin in July.
  dw_2.set_dates_meant(DatesMeant::since(primero));
  return dw_2.retrieve(dw_1.get(dw_1.row(), "id_periodo_anual"));
}

// The months in view change with the current row, so changed months are saved first.
bool w_periodos_fiscales::wf_dejar_fila() {
  if (!wf_empresa_actual(lista(dw_2))) return false;
  return salvar_listas(
             {&dw_2}, [this] { return wf_antes_de_salvar(); }, [this] { return wf_despues_de_salvar(); }) ==
         1;
}

// If a year without VAT gets a rate, its sales need a VAT account.
Fault w_periodos_fiscales::wf_revisar() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (coalesce(dw_1.original(fila, "tasa_de_iva"), 0) == 0 && dw_1.get(fila, "tasa_de_iva") > 0)
      return revisar_cuentas_de_iva(empresa.id());
  return {};
}

// Locks the changed months, so that no document is added until the save has ended: only a month without
// documents may get an unusual date.
Fault w_periodos_fiscales::wf_antes_de_salvar() {
  for (int fila = 1; fila <= dw_2.row_count(); ++fila)
    if (dw_2.status(fila) == RowStatus::StoredModified)
      if (Fault fallo = bloquear_mes(dw_2.get(fila, "id_periodo_mensual"))) return fallo;
  return {};
}

// Checks the dates after all months are written: while two months swap dates, both have the same date.
Fault w_periodos_fiscales::wf_despues_de_salvar() {
  for (int fila = 1; fila <= dw_2.row_count(); ++fila)
    if (!dw_2.get(fila, "mes").same_as(dw_2.original(fila, "mes")))
      if (Fault fallo = revisar_inicio_del_mes(dw_2.get(fila, "id_periodo_mensual"))) return fallo;
  return {};
}

// Changes a typed date to the first day of its month or, for the closing month (the 13th), to the last day. A
// month from an old archive may have no number: the last day then tells that it is the closing month.
int w_periodos_fiscales::dw_2_itemchanged(int fila, Text campo, Text texto) {
  if (campo != "mes") return 0;
  if (!is_date(texto)) return wf_mensaje_error(dw_2, "Escriba la fecha en que inicia el período.");
  const Date escrita = date(texto), primero = date(year(escrita), month(escrita), 1),
             ultimo = f_ultimo_del_mes(primero);
  const int correlativo = coalesce(dw_2.get(fila, "correlativo"), 0);
  const bool es_el_de_cierre = correlativo == 13 || (correlativo == 0 && escrita == ultimo);
  dw_2.set(fila, "mes", es_el_de_cierre ? ultimo : primero);
  return 2;
}
