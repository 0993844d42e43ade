// Asks the questions of a report.
#include "reports/framework/wp_basica.h"

#include <limits>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/clientes_y_proveedores.h"
#include "common/cuentas.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/si_no_hay.h"
#include "ui/select/ws_clientes_y_proveedores.h"
#include "ui/select/ws_cuentas_contables.h"
#include "ui/select/ws_fecha.h"
#include "ui/select/ws_periodos_mensuales.h"

namespace {

// Whether the user has typed a date as "15/1", or a month as "ene" or "1". If he types only "15", he accepts
// the month and year that the field shows: in `fecha_inicio`, these are only proposed.
bool falta_el_ano(const Name& campo, const QString& escrito) {
  static const QRegularExpression un_mes("^(\\D+|\\d{1,2}\\s*)$");
  if (campo == "fecha_inicio") return escrito.count(u'/') < 2;
  if (campo == "fecha_final") return escrito.count(u'/') == 1;
  return un_mes.match(escrito).hasMatch();
}

}  // namespace

wp_basica::wp_basica() : Window(Kind::Response, "Datos para generar su reporte", 2476, 2072) {
  pb_aceptar.set_default();
  pb_cancelar.set_cancel();
}

void wp_basica::dw_1_constructor() {
  if (const auto* parametros = message().as<n_parametros_de_reportes>()) i_parametros = *parametros;
  dw_1.set_colour(gl_fondo);
  dw_1.set_transaction(conexionbd.of_bd());
  for (const char* campo : {"cuentabancaria", "ano", "sucursal", "grupo1", "nivel", "documento", "categoria",
                            "grupo_de_empresas"})
    dw_1.column(campo).set_background(gl_color_dropdown);

  const bool pide_fechas = i_parametros.of_pide("fecha_inicio") || i_parametros.of_pide("fecha_final");
  // A date typed without its year means a past date. But if the report has a certificate, the user types the
  // day on which he signs it, which may still be ahead.
  if (pide_fechas && !i_parametros.of_pide("certificar")) {
    // Balances are also asked in a month that has no documents yet. In books that have had none for more than
    // two months, the user still means the time up to the latest ones.
    const DatesMeant con_documentos = f_fechas_pasadas(gs_id_empresa),
                     este_mes = DatesMeant::up_to(today().date());
    i_fechas_pasadas = con_documentos.last.daysTo(este_mes.last) > 31 ? con_documentos : este_mes;
  }
  llenar_listas({"ano"}, false, si_no_hay::meses);
  llenar_listas({"sucursal"}, true, si_no_hay::sucursales);
  llenar_listas({"grupo1"}, false);
  llenar_listas({"periodo_inicio", "periodo_final"}, true, si_no_hay::meses);
  llenar_listas({"documento"}, true, si_no_hay::documentos);
  llenar_listas({"cuentabancaria"}, true, si_no_hay::cuentas_bancarias);
  llenar_listas({"grupo_de_empresas"}, true, si_no_hay::grupos);
  if (i_parametros.of_es_de_cada_mes()) preferir_meses_terminados(dw_1.child("periodo_inicio"));
  // Proposes the month of the user's last report in this company; at first, the latest month with documents.
  const char* primer_mes = i_parametros.of_pide("periodo_inicio") ? "periodo_inicio" : "periodo_final";
  const DataStore& meses = dw_1.child(primer_mes);
  for (const Value& mes :
       {meses.get(1, "ultimo_con_documentos"), Value(gs_mes_pedido.value(gs_id_empresa.text()))})
    if (meses.find("id_periodo_mensual", mes) > 0) dw_1.column(primer_mes).set_initial(mes);

  dw_1.column("empresa").set_initial(gs_id_empresa);
  const auto ofrecer = [this](const char* campo, auto cuenta) {
    if (!i_parametros.of_pide(campo)) return;
    const Text ofrecida = cuenta(gs_id_empresa);
    if (ofrecida == "" && !conexionbd.of_bd().fault()) is_lo_que_falta = si_no_hay::cuentas;
    dw_1.column(campo).set_mask(gs_mascara_empresa).set_initial(ofrecida);
  };
  ofrecer("cuenta_inicial", f_primera_cuenta);
  ofrecer("cuenta_final", f_ultima_cuenta);
  CodeTable niveles;
  for (int nivel = gi_niveles_nomenclatura; nivel >= 2; --nivel)
    niveles.push_back({("Nivel " + Value(nivel)).text(), nivel});
  dw_1.column("nivel").set_codes(niveles).set_initial(gi_niveles_nomenclatura);
}

void wp_basica::llenar_listas(std::vector<Name> campos, bool ofrecer_la_primera, const Text& si_no_hay) {
  std::erase_if(campos, [this](const Name& campo) { return !i_parametros.of_pide(campo); });
  if (campos.empty()) return;
  if (dw_1.fill_lists(campos, gs_id_empresa, gs_usuario) == 0 && si_no_hay != "") is_lo_que_falta = si_no_hay;
  for (const Name& campo : campos) {
    DataStore& lista = dw_1.child(campo);
    // All drop-down lists have the same colour, even those of the months, whose fields have another colour.
    lista.set_colour(gl_color_dropdown);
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
  dw_1.insert();
  if (i_parametros.of_es_de_cada_mes()) dejar_el_cierre();
  dw_1.first_field();
  dw_1.take_focus();
}

// Replaces a closing month by the month before it in the list.
void wp_basica::dejar_el_cierre() {
  const DataStore& meses = dw_1.child("periodo_inicio");
  const int fila = meses.find("id_periodo_mensual", dw_1.get(1, "periodo_inicio"));
  if (fila > 1 && meses.get(fila, "correlativo") == 13)
    dw_1.set(1, "periodo_inicio", meses.get(fila - 1, "id_periodo_mensual"));
}

void wp_basica::pb_aceptar_clicked() {
  if (dw_1.accept() == -1) return;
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
  for (const char* mes : {"periodo_inicio", "periodo_final"})
    if (i_parametros.of_pide(mes)) gs_mes_pedido[gs_id_empresa.text()] = dw_1.get(1, mes);
  i_parametros.of_extraer_datos(dw_1);
  close_with(i_parametros);
}

// All questions need an answer: without a month, an account or a date, the report would be empty.
QString wp_basica::campo_sin_contestar() const {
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

// If the user types a date without its year, he may mean the year of the date already in the field. At the
// end of a range, he means the first such date after the range's beginning. But if he hasn't typed the
// beginning's year, the range must have begun to its end: in January, "1/1" to "31/12" is last year.
void wp_basica::dw_1_itemfocuschanged(int row, Text column) {
  if (column == "periodo_final")
    preferir_meses_desde(dw_1.child(column), dw_1.get(row, "periodo_inicio"), ib_inicio_sin_ano);
  if (!i_fechas_pasadas || (column != "fecha_inicio" && column != "fecha_final")) return;
  const Value inicio = column == "fecha_final" ? dw_1.get(row, "fecha_inicio") : null;
  const Value escrita = dw_1.get(row, column);
  DatesMeant fechas = escrita.is_null() ? *i_fechas_pasadas : i_fechas_pasadas->beside(escrita.date());
  if (column == "fecha_final" && !escrita.is_null())
    fechas.last = std::max(fechas.last, DatesMeant::up_to(escrita.date()).last);
  if (!inicio.is_null()) fechas = DatesMeant::since(inicio.date());
  if (!inicio.is_null() && ib_inicio_sin_ano)
    fechas.last = std::min(fechas.last, DatesMeant::up_to(today().date()).last);
  dw_1.set_dates_meant(fechas);
}

// Call this before the answer `valor` is written into the form. If the range would end before it begins, and
// the user has left out both years, its beginning goes back a year.
void wp_basica::ajustar_el_inicio(const Name& campo, const Value& valor, bool sin_ano) {
  if (campo == "periodo_inicio" || campo == "fecha_inicio") ib_inicio_sin_ano = sin_ano;
  if (!sin_ano || !ib_inicio_sin_ano) return;
  if (const Value inicio = dw_1.get(1, "fecha_inicio"); campo == "fecha_final" && date(valor) < inicio)
    dw_1.set(1, "fecha_inicio", inicio.date().addYears(-1));
  if (campo != "periodo_final") return;
  const DataStore& meses = dw_1.child("periodo_inicio");
  const auto hace_meses = [&](const Value& mes) {
    return meses.get(meses.find("id_periodo_mensual", mes), "hace_meses");
  };
  const Value inicio = hace_meses(dw_1.get(1, "periodo_inicio"));
  const int un_ano_antes = inicio < hace_meses(valor) ? meses.find("hace_meses", inicio + 12) : 0;
  if (un_ano_antes > 0) dw_1.set(1, "periodo_inicio", meses.get(un_ano_antes, "id_periodo_mensual"));
}

int wp_basica::dw_1_itemchanged(int row, Text column, Text data) {
  if (column == "periodo_inicio" && dw_1.get(row, "periodo_final").is_null())
    dw_1.set(row, "periodo_final", data);
  ajustar_el_inicio(column, data, falta_el_ano(column, dw_1.typed_text().text()));
  if (Text nit = data; column == "nit" && f_existe_cliente_y_proveedor(nit)) {
    dw_1.set(row, column, nit);
    // Takes the NIT as it is registered, because "cf" instead of "CF" would find no documents.
    return 2;
  }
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
  if (campo == "periodo_inicio" || campo == "periodo_final") {
    const Text inicio = campo == "periodo_final" ? coalesce(dw_1.get(1, "periodo_inicio"), "") : "";
    const Text escrito = coalesce(dw_1.get(1, campo), inicio);
    const bool ya_paso = inicio == "" ? i_parametros.of_es_de_cada_mes() : ib_inicio_sin_ano;
    const Text periodo =
        open_window<ws_periodos_mensuales_abiertos_cerrados>(escrito + ";" + inicio + (ya_paso ? ";S" : ""))
            .text;
    if (periodo == "") return;
    ajustar_el_inicio(campo, periodo, campo == "periodo_final");
    dw_1.set(1, campo, periodo);
  } else if (campo == "cuenta_inicial" || campo == "cuenta_final") {
    const Text cuenta = open_window<ws_cuentas_contables>("A").text;
    if (cuenta != "") dw_1.set(1, campo, cuenta);
  } else if (campo == "nit") {
    const Text nit = open_window<ws_clientes_y_proveedores>("").text;
    if (nit == "") return;
    dw_1.set(1, campo, nit);
    dw_1.next_field();
  } else if (campo == "fecha_inicio" || campo == "fecha_final") {
    const Text titulo =
        campo == "fecha_inicio" ? "Fecha de inicio;" : dw_1.definition().title_of(Name(campo)) + ";";
    const Text ultimo = dw_1.dates_meant() ? Value(dw_1.dates_meant()->last) : "";
    const Text fecha = open_window<ws_fecha>(titulo + dw_1.edit_text() + ";" + ultimo).text;
    if (fecha == "") return;
    ajustar_el_inicio(campo, fecha, false);
    dw_1.set(1, campo, date(fecha));
    dw_1.next_field();
  }
}
