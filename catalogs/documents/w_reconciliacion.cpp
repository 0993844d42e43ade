// Marks documents as reconciled, and saves a mark only if nobody else has changed its document meanwhile.
#include "catalogs/documents/w_reconciliacion.h"

#include <map>
#include <set>

#include "app/conexiones.h"
#include "app/opciones.h"
#include "common/asientos.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos.h"
#include "common/periodos.h"
#include "common/salvar.h"
#include "runtime/database/retry.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"

static const Text conciliaciones = "Conciliaciones";

// Returns the latest month in whose bank statement documents of this type are marked, or an invalid date.
// Ignores marks more than six months after their document: they are mistakes, because a bank pays no older
// cheques.
//
// For a type that is seldom used, this month may be a year ago. So returns no month more than two months
// before the first later document that still needs a mark. Two, because a charge on the statement of March
// may be entered in April.
static QDate ultima_conciliacion(const Text& documento) {
  Connection& bd = conexionbd.of_bd();
  const Value marcada =
      bd.select(
            "SELECT MAX(m.mes) FROM documentos_contables d "
            "JOIN periodos_mensuales m ON m.id_periodo_mensual = d.idf_periodo_conciliacion "
            "WHERE d.idf_documento = :documento AND d.fecha >= DATEADD(-6 MONTH TO m.mes)",
            documento)
          .value_or(null);
  if (marcada.is_null()) return {};
  const Value pendiente =
      bd.select(QString("SELECT MIN(d.fecha) FROM documentos_contables d WHERE d.idf_documento = :documento "
                        "AND d.idf_periodo_conciliacion IS NULL AND d.fecha >= :despues AND %1")
                    .arg(condicion::sigue_vigente),
                documento, marcada.date().addMonths(1))
          .value_or(null);
  return std::max(marcada.date(), first_of_month(coalesce(pendiente, marcada).date()).addMonths(-2));
}

// A bank statement contains documents of several types, which the user marks one type after the other. So the
// month that he has chosen is proposed again.
static Text pedir_mes(const Text& documento, const Text& empresa) {
  Message meses = f_mes_en_curso(conciliaciones, empresa);
  meses.object = ultima_conciliacion(documento);
  return open_window("ws_periodos_mensuales_abier_y_cerrados", meses).text;
}

w_reconciliacion::w_reconciliacion()
    : w_base_1_entidad("Ingreso de periodos de conciliacion", "d_conciliaciones") {
  ii_help_topic_id = 19;
  lista(dw_1).fija = true;
  lista(dw_1).documento = "id_documento_contable";
  for (int agregar_y_eliminar : {3, 8}) uo_botones.of_deshabilitar(agregar_y_eliminar);
  const int sin_marca = dw_1.column("mes_nombre")->background.fixed;
  dw_1.column("mes_nombre")
      .set_background(QString("if(isnull(idf_periodo_conciliacion),%1,%2)").arg(sin_marca).arg(gl_fondo));
}

// Asks which documents to list next. The present list stays until the user has chosen, unless the current
// company has changed.
void w_reconciliacion::on_reopen() {
  if (!empresa.es_la_actual()) {
    if (on_closequery() != 0) return;
    dw_1.reset();
    is_documento = "";
    wf_tomar_la_empresa_actual();
  }
  dw_1_ue_recuperar();
}

// Asks for a document type and a month. If the user cancels, the list stays.
int w_reconciliacion::dw_1_ue_recuperar() {
  if (!wf_empresa_actual(lista(dw_1))) return -1;
  const Text documento = open_window("ws_documentos_con_cuentabancaria").text;
  const Text mes = documento == "" ? documento : pedir_mes(documento, empresa.id());
  if (mes == "") {
    if (is_documento == "") close_window();
    return -1;
  }
  if (!wf_dejar_marcas()) return -1;
  f_seguir_en_el_mes(conciliaciones, empresa.id(), mes);
  is_documento = documento;
  is_periodo_conciliacion = mes;
  is_mes_conciliacion = f_nombre_periodo_mensual(is_periodo_conciliacion);
  is_tipo = coalesce(f_nombre_documento(is_documento), "");
  wf_poner_titulo("Marcando documentos " + is_tipo + " como conciliados el periodo " + is_mes_conciliacion);
  return dw_1.retrieve(is_documento);
}

// Asks about unsaved marks before another list replaces this one.
bool w_reconciliacion::wf_dejar_marcas() {
  return dw_1.modified_count() == 0 ||
         dejar_los_cambios({.titulo = "Hay marcas que no se han salvado...",
                            .mensaje = "¿Desea salvar las marcas de la lista actual?\r\n\r\n" + is_tipo +
                                       ", " + is_mes_conciliacion,
                            .simbolo = icon::StopSign},
                           [this] { return dw_1_ue_salvar() == 1; });
}

// ---- marks

bool w_reconciliacion::wf_marcar() {
  const int fila = dw_1.row();
  if (fila == 0) return true;
  if (!dw_1.get(fila, "idf_periodo_conciliacion").is_null()) return false;
  dw_1.set(fila, "idf_periodo_conciliacion", is_periodo_conciliacion);
  dw_1.set(fila, "mes_nombre", is_mes_conciliacion);
  return true;
}

int w_reconciliacion::dw_1_ue_tecla(int key) {
  if (key != Key::Multiply) return wf_tecla(dw_1, key);
  if (!wf_marcar())
    messagebox("Alerta", "Para quitar el periodo de conciliación debe oprimir el botón respectivo");
  return 1;
}

void w_reconciliacion::dw_1_doubleclicked(int fila) {
  if (fila > 0) wf_marcar();
}

void w_reconciliacion::dw_1_buttonclicked(int fila, Text boton) {
  if (boton != "b_quitar" ||
      messagebox(
          "Alerta",
          "Quitar el periodo de conciliación es una operación delicada que siempre tiene repercusiones. "
          "¿Está seguro que desea hacerlo?\r\n\r\n" +
              wf_nombre_de_fila(lista(dw_1), fila) + "\r\nConciliado en " +
              f_nombre_periodo_mensual(dw_1.get(fila, "idf_periodo_conciliacion")),
          icon::Question, button::SiNo, 2) != 1)
    return;
  dw_1.set(fila, "mes_nombre", null);
  dw_1.set(fila, "idf_periodo_conciliacion", null);
  dw_1.set_column("mes_nombre");
}

// Describes a document as the list does: with the payee, and the amount that the bank has paid.
Text w_reconciliacion::wf_nombre_de_fila(const Lista&, int fila) const {
  DatosDeDocumento documento;
  documento.tipo = is_tipo;
  documento.serie = dw_1.get(fila, "serie");
  documento.numero = dw_1.get(fila, "numero");
  documento.fecha = dw_1.get(fila, "fecha");
  documento.nombre = dw_1.get(fila, "librado");
  documento.razon_social = dw_1.get(fila, "nombre_comercial");
  documento.valor = dw_1.get(fila, "valor");
  return documento_en_palabras(documento);
}

// ---- saving

int w_reconciliacion::dw_1_ue_salvar() {
  if (!wf_empresa_actual(lista(dw_1))) return -1;
  const std::vector<Marca> marcas = wf_marcas();
  int ajenas = 0;
  if (salvar_listas({}, [&] { return wf_escribir_marcas(ajenas); }) < 0) return -1;
  dw_1.clear_flags();
  if (ajenas == 0) return 1;
  const Value actual = dw_1.get(dw_1.row(), "id_documento_contable");
  const int leidos = dw_1.retrieve(is_documento);
  if (leidos > 0) ir_a(dw_1.find("id_documento_contable", actual));
  messagebox("Restricción del sistema",
             "Otra estación de trabajo cambió o eliminó mientras tanto " +
                 (ajenas == 1 ? Text("un documento, que no se salvó")
                              : Text(ajenas) + " documentos, que no se salvaron") +
                 ". Los demás se salvaron." +
                 (leidos < 0 ? Text("")
                             : "\r\n\r\n" + wf_sin_salvar(marcas) + "\r\n\r\nLa lista se leyó de nuevo."));
  return 1;
}

std::vector<w_reconciliacion::Marca> w_reconciliacion::wf_marcas() {
  std::vector<Marca> marcas;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (dw_1.status(fila) == RowStatus::StoredModified)
      marcas.push_back({dw_1.get(fila, "id_documento_contable"), dw_1.get(fila, "idf_periodo_conciliacion"),
                        wf_nombre_de_fila(lista(dw_1), fila)});
  return marcas;
}

// Names the marks that weren't saved: the list, read again, doesn't show them.
Text w_reconciliacion::wf_sin_salvar(const std::vector<Marca>& marcas) {
  constexpr int caben = 10;
  QStringList nombres;
  for (const auto& [documento, mes, nombre] : marcas) {
    const int fila = dw_1.find("id_documento_contable", documento);
    if (fila == 0 || !dw_1.get(fila, "idf_periodo_conciliacion").same_as(mes)) nombres << nombre.text();
  }
  const auto demas = nombres.size() - caben;
  return nombres.mid(0, caben).join("\r\n") + (demas > 0 ? QString("\r\ny %1 más").arg(demas) : QString());
}

// Saves the reconciliation marks. Skips documents that another workstation has changed since the list was
// read, unless it has set the same mark.
Fault w_reconciliacion::wf_escribir_marcas(int& ajenas) {
  if (Fault fallo = wf_bloquear_meses()) return fallo;
  std::vector<Value> marcas;
  int cambiadas = 0, escritas = 0;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    if (dw_1.status(fila) != RowStatus::StoredModified) continue;
    ++cambiadas;
    for (const char* campo : {"idf_periodo_conciliacion", "id_documento_contable"})
      marcas.push_back(dw_1.get(fila, campo));
    for (const char* campo : {"idf_periodo_conciliacion", "numero", "fecha", "total", "retencion_isr"})
      marcas.push_back(dw_1.original(fila, campo));
  }
  Connection& bd = conexionbd.of_bd();
  retry_while_locked(bd, [&] {
    escritas = bd.execute_all(
        "UPDATE documentos_contables SET idf_periodo_conciliacion = :nueva WHERE id_documento_contable = "
        ":documento AND (idf_periodo_conciliacion IS NOT DISTINCT FROM :nueva "
        "OR (idf_periodo_conciliacion IS NOT DISTINCT FROM :leida AND numero IS NOT DISTINCT FROM :numero "
        "AND fecha IS NOT DISTINCT FROM :fecha AND valor IS NOT DISTINCT FROM :total "
        "AND retencion_isr IS NOT DISTINCT FROM :isr))",
        marcas);
  });
  if (escritas < 0) return bd.sqlerrtext();
  ajenas = cambiadas - escritas;
  return {};
}

// Locks the months of the documents, and the month that the new marks name, by date. The monthly closing
// locks in the same order, or the two could wait for each other.
Fault w_reconciliacion::wf_bloquear_meses() {
  std::map<Value, std::set<Value>> meses;
  Value marca;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    if (dw_1.status(fila) != RowStatus::StoredModified) continue;
    meses[dw_1.get(fila, "mes")].insert(dw_1.get(fila, "idf_periodo_mensual"));
    marca = coalesce(dw_1.get(fila, "idf_periodo_conciliacion"), marca);
  }
  if (!marca.is_null()) {
    Connection& bd = conexionbd.of_bd();
    const char* const su_fecha = "SELECT mes FROM periodos_mensuales WHERE id_periodo_mensual = :mes";
    meses[bd.select(su_fecha, marca).value_or(null)].insert(marca);
    if (Fault fallo = bd.fault()) return fallo;
  }
  for (const auto& [_, ids] : meses)
    for (const Value& id : ids)
      if (Fault fallo = bloquear_mes(id)) return fallo;
  return {};
}
