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

// Whether the user has left out the year of a date, as in "15/1", or of a month, as in "ene" or "1". A day
// alone belongs to the month that the field shows. At the beginning of a range, this month is only proposed,
// so its year counts as left out.
bool falta_el_ano(const Name& campo, const QString& escrito) {
  static const QRegularExpression un_ano("\\d{3}|[2-9]\\d|1[4-9]");  // 2027 or 27; up to 13 it is a month
  if (campo == "fecha_final") return escrito.count(u'/') == 1;
  if (campo == "fecha_inicio") return escrito.count(u'/') < 2;
  return escrito != "" && !un_ano.match(escrito).hasMatch();
}

// How many months ago a date was: 1 for last month, -1 for the next one.
int hace_meses(const QDate& fecha) {
  const QDate hoy = today().date();
  return 12 * (hoy.year() - fecha.year()) + hoy.month() - fecha.month();
}

// Whether less than a quarter of a range has passed. `inicio` and `final` tell how many months ago the range
// begins and ends.
bool apenas_empezo(int inicio, int final) { return 4 * std::max(inicio, 0) < inicio - final; }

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

// If the user types a date without its year, he may mean the year of the date already in the field; that of a
// balance may be later than the books. At the end of a range, he means the first such date from its
// beginning.
void wp_basica::dw_1_itemfocuschanged(int row, Text column) {
  if (column == "periodo_final") preferir_meses_desde(dw_1.child(column), dw_1.get(row, "periodo_inicio"));
  if (!i_fechas_pasadas || (column != "fecha_inicio" && column != "fecha_final")) return;
  const Value inicio = column == "fecha_final" ? dw_1.get(row, "fecha_inicio") : null;
  const Value mostrada = dw_1.get(row, column);
  DatesMeant fechas = mostrada.is_null() ? *i_fechas_pasadas : i_fechas_pasadas->beside(mostrada.date());
  if (column == "fecha_final" && !mostrada.is_null())
    fechas.last = std::max(fechas.last, DatesMeant::up_to(mostrada.date()).last);
  dw_1.set_dates_meant(inicio.is_null() ? fechas : DatesMeant::since(inicio.date()));
}

// Call this before the end of a range is written into the form, unless the user has typed its year. If he
// hasn't typed the year of the beginning either, and less than a quarter of the range has passed, he means
// the range of the year before: from January to March, "ene" to "dic" is last year; from April on, this one.
// Then the function writes that range into the form, and returns true.
bool wp_basica::retroceder_un_ano(const Text& campo, const Value& final) {
  const bool retrocede = ib_inicio_sin_ano && ((campo == "fecha_final" && retroceder_fechas(date(final))) ||
                                               (campo == "periodo_final" && retroceder_meses(final)));
  if (retrocede) dw_1_itemfocuschanged(1, campo);  // the user may type another end before he leaves the field
  return retrocede;
}

bool wp_basica::retroceder_fechas(const Date& final) {
  const Value inicio = dw_1.get(1, "fecha_inicio");
  if (inicio.is_null() || !apenas_empezo(hace_meses(inicio.date()), hace_meses(final.date()))) return false;
  dw_1.set(1, "fecha_inicio", inicio.date().addYears(-1));
  dw_1.set(1, "fecha_final", final.date().addYears(-1));
  return true;
}

bool wp_basica::retroceder_meses(const Value& final) {
  const DataStore& meses = dw_1.child("periodo_final");
  const int inicio = meses.find("id_periodo_mensual", dw_1.get(1, "periodo_inicio")),
            fin = meses.find("id_periodo_mensual", final);
  const int desde = meses.get(inicio, "hace_meses"), numero = meses.get(fin, "correlativo");
  int hasta = meses.get(fin, "hace_meses");
  // If the first December from the beginning doesn't exist yet, the list has chosen the one before. In
  // January, this happens in a fiscal year that ends in June.
  if (hasta > desde) hasta -= 12;
  if (inicio == 0 || !apenas_empezo(desde, hasta)) return false;
  // If the books begin later than the range, their first month is taken.
  const int primero = meses.find_where(QString("hace_meses <= %1").arg(desde + 12)),
            ultimo =
                meses.find_where(QString("hace_meses = %1 and correlativo = %2").arg(hasta + 12).arg(numero));
  if (ultimo == 0) return false;
  dw_1.set(1, "periodo_inicio", meses.get(primero, "id_periodo_mensual"));
  dw_1.set(1, "periodo_final", meses.get(ultimo, "id_periodo_mensual"));
  return true;
}

int wp_basica::dw_1_itemchanged(int row, Text column, Text data) {
  if (column == "periodo_inicio" && dw_1.get(row, "periodo_final").is_null())
    dw_1.set(row, "periodo_final", data);
  const bool sin_ano = falta_el_ano(column, dw_1.typed_text().text());
  if (column == "periodo_inicio" || column == "fecha_inicio") ib_inicio_sin_ano = sin_ano;
  if (sin_ano && retroceder_un_ano(column, data)) return 2;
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
    const Text de_cada_mes = i_parametros.of_es_de_cada_mes() ? "S" : "";
    const Text periodo =
        open_window<ws_periodos_mensuales_abiertos_cerrados>(escrito + ";" + inicio + ";" + de_cada_mes).text;
    if (periodo == "") return;
    if (campo == "periodo_inicio") ib_inicio_sin_ano = false;
    if (!retroceder_un_ano(campo, periodo)) dw_1.set(1, campo, periodo);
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
    if (campo == "fecha_inicio") ib_inicio_sin_ano = false;
    if (!retroceder_un_ano(campo, fecha)) dw_1.set(1, campo, date(fecha));
    dw_1.next_field();
  }
}
