// Asks the questions of a report.
#include "reports/framework/wp_basica.h"

#include <limits>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/clientes_y_proveedores.h"
#include "common/cuentas.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/si_no_hay.h"
#include "ui/select/ws_clientes_y_proveedores.h"
#include "ui/select/ws_cuentas_contables.h"
#include "ui/select/ws_fecha.h"
#include "ui/select/ws_periodos_mensuales.h"

// Shows the questions of one report as a single row of dw_1 and returns the answers to the report.
// dw_1_constructor() comes first: it copies the parameters from the message, fills the lists and
// sets the proposals, and notes in is_lo_que_falta what the company lacks. on_open() then either
// reports that and closes, or inserts the row and starts the two ranges, i_meses and i_fechas,
// which interpret months and dates. Typed answers pass through dw_1_itemchanged(), and those
// picked with F2 through elegir_con_ventana(). pb_aceptar_clicked() closes with the parameters
// only when no question is left open.
wp_basica::wp_basica() : Window(Kind::Response, "Datos para generar su reporte", 2476, 2072) {
  pb_aceptar.set_default();
  pb_cancelar.set_cancel();
}

// Works before the row exists, so it sets initial values instead of answers. is_lo_que_falta holds
// one text, and a later problem replaces an earlier one: if both branches and months are missing,
// the user reads about the months.
void wp_basica::dw_1_constructor() {
  if (const auto* parametros = message().as<n_parametros_de_reportes>()) i_parametros = *parametros;
  dw_1.set_colour(gl_fondo);
  dw_1.set_transaction(conexionbd.of_bd());
  for (const char* campo : {"cuentabancaria", "ano", "sucursal", "grupo1", "nivel", "documento", "categoria",
                            "grupo_de_empresas"})
    dw_1.column(campo).set_background(gl_color_dropdown);

  llenar_listas({"ano"}, false, si_no_hay::meses);
  llenar_listas({"sucursal"}, true, si_no_hay::sucursales);
  llenar_listas({"grupo1"}, false);
  llenar_listas({"periodo_inicio", "periodo_final"}, true, si_no_hay::meses);
  llenar_listas({"documento"}, true, si_no_hay::documentos);
  llenar_listas({"cuentabancaria"}, true, si_no_hay::cuentas_bancarias);
  llenar_listas({"grupo_de_empresas"}, true, si_no_hay::grupos);
  // Proposes the month of the user's last report in this company; at first, the latest month with documents.
  const char* primer_mes = i_parametros.of_pide("periodo_inicio") ? "periodo_inicio" : "periodo_final";
  // If the report asks for dates but not for months, this list hasn't been filled, and the latest
  // month is looked up by company instead.
  const DataStore& meses = dw_1.child(primer_mes);
  if (meses.row_count() > 0)
    i_ultimo = f_ultimo_mes_con_documentos(meses);
  else if (i_parametros.of_pide("fecha_inicio") || i_parametros.of_pide("fecha_final"))
    i_ultimo = f_ultimo_mes_con_documentos(gs_id_empresa);
  // The second month overrides the first, but only if it is in the list. So a remembered month
  // that is no longer listed leaves the latest month with documents as the proposal.
  for (const Text& mes : {i_ultimo.id, gs_mes_pedido.value(gs_id_empresa.text())})
    if (meses.find("id_periodo_mensual", mes) > 0) dw_1.column(primer_mes).set_initial(mes);

  dw_1.column("empresa").set_initial(gs_id_empresa);
  const auto ofrecer = [this](const char* campo, auto cuenta) {
    if (!i_parametros.of_pide(campo)) return;
    const Text ofrecida = cuenta(gs_id_empresa);
    // After a database error, an empty account doesn't prove that the company has no accounts, so
    // that message is withheld.
    if (ofrecida == "" && !conexionbd.of_bd().fault()) is_lo_que_falta = si_no_hay::cuentas;
    dw_1.column(campo).set_mask(gs_mascara_empresa).set_initial(ofrecida);
  };
  ofrecer("cuenta_inicial", f_primera_cuenta);
  ofrecer("cuenta_final", f_ultima_cuenta);
  CodeTable niveles;
  // With 5 levels, for example, the list offers 5, 4, 3 and 2, and proposes 5. Level 1 isn't
  // offered.
  for (int nivel = gi_niveles_nomenclatura; nivel >= 2; --nivel)
    niveles.push_back({("Nivel " + Value(nivel)).text(), nivel});
  dw_1.column("nivel").set_codes(niveles).set_initial(gi_niveles_nomenclatura);
}

// Drops the fields that the report doesn't ask for, and does nothing if none remains. Only the
// first remaining field gets a proposal: if both months are asked for, that is periodo_inicio, but
// if only periodo_final is, it is that one.
void wp_basica::llenar_listas(std::vector<Name> campos, bool ofrecer_la_primera, const Text& si_no_hay) {
  std::erase_if(campos, [this](const Name& campo) { return !i_parametros.of_pide(campo); });
  if (campos.empty()) return;
  if (dw_1.fill_lists(campos, gs_id_empresa, gs_usuario) == 0 && si_no_hay != "") is_lo_que_falta = si_no_hay;
  for (const Name& campo : campos) {
    DataStore& lista = dw_1.child(campo);
    // All drop-down lists have the same colour, even those of the months, whose fields have another colour.
    lista.set_colour(gl_color_dropdown);
    // The blank row also gives the proposal below a row 1 to read when the query has found
    // nothing.
    if (lista.row_count() == 0) lista.insert();
  }
  DataStore::Item primero = dw_1.column(campos.front());
  const DataStore& lista = dw_1.child(campos.front());
  if (ofrecer_la_primera) primero.set_initial(lista.get(1, primero->edit.data_column));
}

void wp_basica::on_open() {
  if (is_lo_que_falta != "") {
    messagebox("Restricción del sistema", is_lo_que_falta);
    return void(close_window());
  }
  set_title("Reporte '" + i_parametros.of_titulo_del_reporte() + "'");
  i_parametros.of_ajustar_parametros(dw_1);
  // The row takes its initial values here, so the proposals must be complete by now.
  // dejar_el_cierre() reads row 1 and therefore has to come later.
  dw_1.insert();
  if (i_parametros.of_es_de_cada_mes()) dejar_el_cierre();
  preparar_los_rangos();
  dw_1.first_field();
  dw_1.take_focus();
}

// Replaces a closing month by the month before it in the list.
void wp_basica::dejar_el_cierre() {
  const DataStore& meses = dw_1.child("periodo_inicio");
  const int fila = meses.find("id_periodo_mensual", dw_1.get(1, "periodo_inicio"));
  // The test for a row above 1 covers a month that isn't in the list as well as the first month,
  // which has none before it.
  if (fila > 1 && meses.get(fila, "correlativo") == 13)
    dw_1.set(1, "periodo_inicio", meses.get(fila - 1, "id_periodo_mensual"));
}

void wp_basica::pb_aceptar_clicked() {
  if (dw_1.accept() == -1) return;
  // Must come before the check for missing answers, which would otherwise complain about a final
  // month that the user left empty to mean a single month.
  if (i_parametros.of_pide("periodo_inicio") && dw_1.get(1, "periodo_final").is_null())
    dw_1.set(1, "periodo_final", dw_1.get(1, "periodo_inicio"));
  if (const QString falta = campo_sin_contestar(); !falta.isEmpty()) {
    messagebox("Restricción del sistema",
               (dw_1.column(falta)->edit.has_list() ? "Falta elegir \"" : "Falta \"") +
                   dw_1.definition().title_of(falta) + "\".");
    dw_1.set_column(falta);
    dw_1.take_focus();  // the button has the focus, but the missing answer is typed next
    return;
  }
  // The final month is stored last and wins: after a report from January to March, March is
  // remembered for this company and proposed by dw_1_constructor() next time.
  for (const char* mes : {"periodo_inicio", "periodo_final"})
    if (i_parametros.of_pide(mes)) gs_mes_pedido[gs_id_empresa.text()] = dw_1.get(1, mes);
  i_parametros.of_extraer_datos(dw_1);
  close_with(i_parametros);
}

// All questions need an answer: without a month, an account or a date, the report would be empty.
QString wp_basica::campo_sin_contestar() const {
  // Goes by the order of the definition's columns, so the user is sent to the first gap in that
  // order. An empty name means that nothing is missing.
  for (const Definition::Column& columna : dw_1.definition().columns)
    if (i_parametros.of_pide(columna.name) && dw_1.get(1, columna.name).is_null()) return columna.name;
  return {};
}

int wp_basica::dw_1_ue_tecla(int key, int) {
  if (key == Key::F2) elegir_con_ventana();
  if (key != Key::Enter) return 0;
  dw_1.next_field();
  return 1;
}

void wp_basica::dw_1_itemfocuschanged(int, Text column) {
  if (RangoPedido* rango = rango_de(column)) rango->entrar(column);
}

void wp_basica::preparar_los_rangos() {
  // VAT books are due each month, even without documents. So "enero" is the latest January that has ended or
  // has documents, whatever month the user has chosen for another report.
  const bool es_de_cada_mes = i_parametros.of_es_de_cada_mes();
  i_meses.empezar(i_ultimo, es_de_cada_mes ? i_ultimo.mes_cumplido() : i_ultimo.hacia_atras().last,
                  !es_de_cada_mes || i_parametros.of_ofrece("periodo_inicio"));
  // If the report has a certificate, the date is the day on which the user signs it. That may still be ahead.
  const bool se_firma = i_parametros.of_pide("certificar");
  // On 15 March, the limit is 15 April for a signed report and 15 March for others.
  // QDate::addMonths() shortens the day where needed, so 31 January leads to the last day of
  // February.
  i_fechas.empezar(i_ultimo, DatesMeant::up_to(today().date().addMonths(se_firma ? 1 : 0)).last, !se_firma);
}

// Null means that the field belongs to neither range and is treated as a plain value.
RangoPedido* wp_basica::rango_de(const Text& campo) {
  return i_meses.contiene(campo) ? &i_meses : i_fechas.contiene(campo) ? &i_fechas : nullptr;
}

// Returns 2 when the code has already stored the value itself, so that the raw text doesn't
// replace it. A 1 refuses the value and leads to dw_1_itemerror(), which explains the limit of the
// folio.
int wp_basica::dw_1_itemchanged(int row, Text column, Text data) {
  if (RangoPedido* rango = rango_de(column)) {
    if (!rango->tomar(column, data == "" ? Value(null) : data, dw_1.typed_text(), dw_1.is_choice()))
      return refused_and_told;
    if (column == "periodo_inicio" && dw_1.get(1, "periodo_final").is_null())
      dw_1.set(1, "periodo_final", dw_1.get(1, "periodo_inicio"));
    return 2;
  }
  // A NIT that isn't found is not refused: it falls through to the last line, which returns 0 for
  // it.
  if (Text nit = data; column == "nit" && f_existe_cliente_y_proveedor(nit)) {
    dw_1.set(row, column, nit);
    // Takes the NIT as it is registered, because "cf" instead of "CF" would find no documents.
    return 2;
  }
  // The limit applies with either sign: 2147483647 passes, 2147483648 does not.
  return column == "folio" && abs(data.as(Value::Kind::Number)) > std::numeric_limits<int>::max() ? 1 : 0;
}

int wp_basica::dw_1_itemerror(int, Text column, Text) {
  if (column != "folio") return 0;
  messagebox("Restricción del sistema", "El folio inicial es un número entero de hasta 2,147,483,647.");
  return 1;
}

void wp_basica::elegir_con_ventana() {
  const Text campo = dw_1.column_name();
  if (dw_1.row() == 0) return;
  if (i_meses.contiene(campo)) {
    // The window starts from the month in the field, or else from the initial month. So F2 in an
    // empty periodo_final begins at periodo_inicio.
    Message pedido = coalesce(coalesce(dw_1.get(1, campo), dw_1.get(1, "periodo_inicio")), "");
    pedido.object = i_meses.sin_ano(campo);
    const Message elegido = open_window<ws_periodos_mensuales_abiertos_cerrados>(pedido);
    if (elegido.text != "") i_meses.tomar(campo, elegido.text, *elegido.as<Text>(), true);
  } else if (campo == "cuenta_inicial" || campo == "cuenta_final") {
    const Text cuenta = open_window<ws_cuentas_contables>("A").text;
    if (cuenta != "") dw_1.set(1, campo, cuenta);
  } else if (campo == "nit") {
    const Text nit = open_window<ws_clientes_y_proveedores>("").text;
    if (nit == "") return;
    dw_1.set(1, campo, nit);
    dw_1.next_field();
  } else if (i_fechas.contiene(campo)) {
    const Text titulo =
        campo == "fecha_inicio" ? "Fecha de inicio;" : dw_1.definition().title_of(Name(campo)) + ";";
    const Text ultima = Value(i_fechas.sin_ano(campo).last);
    // The request is one text with three parts separated by semicolons: the title, what the field
    // shows now, and the latest date meant when the year is left out.
    const Message elegida = open_window<ws_fecha>(titulo + dw_1.edit_text() + ";" + ultima);
    if (elegida.text == "") return;
    const bool falta_el_ano = elegida.number == 1;
    // If the year was left out, the first five characters stand in for the typed text, as "31/12"
    // does for "31/12/2024". The range can then tell such a date from one given in full.
    i_fechas.tomar(campo, elegida.text, falta_el_ano ? left(elegida.text, 5) : "", true);
    dw_1.next_field();
  }
}
