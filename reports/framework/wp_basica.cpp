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

bool es_un_mes(const Text& campo) { return campo == "periodo_inicio" || campo == "periodo_final"; }
bool es_una_fecha(const Text& campo) { return campo == "fecha_inicio" || campo == "fecha_final"; }

RangoPedido::Lado lado_de(const Text& campo) {
  return campo == "periodo_inicio" || campo == "fecha_inicio" ? RangoPedido::Inicio : RangoPedido::Final;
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

  llenar_listas({"ano"}, false, si_no_hay::meses);
  llenar_listas({"sucursal"}, true, si_no_hay::sucursales);
  llenar_listas({"grupo1"}, false);
  llenar_listas({"periodo_inicio", "periodo_final"}, true, si_no_hay::meses);
  llenar_listas({"documento"}, true, si_no_hay::documentos);
  llenar_listas({"cuentabancaria"}, true, si_no_hay::cuentas_bancarias);
  llenar_listas({"grupo_de_empresas"}, true, si_no_hay::grupos);
  // Proposes the month of the user's last report in this company; at first, the latest month with documents.
  const char* primer_mes = i_parametros.of_pide("periodo_inicio") ? "periodo_inicio" : "periodo_final";
  const DataStore& meses = dw_1.child(primer_mes);
  if (meses.row_count() > 0)
    i_ultimo = f_ultimo_mes_con_documentos(meses);
  else if (i_parametros.of_pide("fecha_inicio") || i_parametros.of_pide("fecha_final"))
    i_ultimo = f_ultimo_mes_con_documentos(gs_id_empresa);
  for (const Text& mes : {i_ultimo.id, gs_mes_pedido.value(gs_id_empresa.text())})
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
  preparar_los_rangos();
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

void wp_basica::dw_1_itemfocuschanged(int, Text column) {
  // If the report has a certificate, the date is the day on which the user signs it. That may still be ahead.
  if (es_un_mes(column))
    dw_1.child(column).set_dates_meant(i_meses.entendidas(lado_de(column)));
  else if (es_una_fecha(column) && !i_parametros.of_pide("certificar"))
    dw_1.set_dates_meant(i_fechas.entendidas(lado_de(column)));
}

// Prepares what the user means if he leaves out the year of a month or date.
void wp_basica::preparar_los_rangos() {
  const auto propuesta = [this](const char* campo) {
    const Value fecha = fecha_en(campo, dw_1.get(1, campo));
    return fecha.is_null() ? QDate() : fecha.date();
  };
  const DatesMeant con_documentos = i_ultimo.hacia_atras();
  const QDate hoy = today().date(), mes_pasado = DatesMeant::up_to(hoy.addMonths(-1)).last;

  // Reports that are filed each month also show months without documents, once they have ended.
  const QDate limite =
      i_parametros.of_es_de_cada_mes() ? std::max(con_documentos.last, mes_pasado) : con_documentos.last;
  QDate inicio = propuesta("periodo_inicio"), final = propuesta("periodo_final");
  if (i_parametros.of_pide("periodo_inicio") && i_parametros.of_pide("periodo_final")) {
    if (!final.isValid()) final = inicio;
  } else if (!gs_mes_pedido.contains(gs_id_empresa.text())) {
    // The month of the latest documents, which is proposed at first, doesn't tell which year he means.
    for (QDate* mes : {&inicio, &final})
      if (*mes == i_ultimo.mes) *mes = {};
  }
  i_meses = {i_ultimo, DatesMeant::up_to(limite), inicio, final};

  // Balances are also asked in a month that has no documents yet. But if the books end before last month, the
  // user means the time up to their end.
  i_fechas = {i_ultimo, con_documentos.last < mes_pasado ? con_documentos : DatesMeant::up_to(hoy),
              propuesta("fecha_inicio"), propuesta("fecha_final")};
}

Value wp_basica::fecha_en(const Text& campo, const Value& valor) {
  if (!es_un_mes(campo) || valor.is_null()) return valor.as(Value::Kind::Date);
  const DataStore& meses = dw_1.child(campo);
  return meses.get(meses.find("id_periodo_mensual", valor), "mes");
}

// Takes a month or date that the user has typed or chosen. The other end of the range may follow it to
// another year.
void wp_basica::tomar(const Text& campo, const Value& valor, bool lleva_ano) {
  dw_1.set(1, campo, valor);
  RangoPedido& rango = es_un_mes(campo) ? i_meses : i_fechas;
  const Value fecha = fecha_en(campo, valor);
  if (fecha.is_null()) return rango.quitar(lado_de(campo));  // months from old archives may lack their date
  rango.dar(lado_de(campo), fecha.date(), lleva_ano);
  if (!rango.esta_completo()) return;
  if (!es_un_mes(campo)) {
    dw_1.set(1, "fecha_inicio", rango.inicio());
    dw_1.set(1, "fecha_final", rango.final());
    return;
  }
  // If the books lack the last month, the one that the list has found counts. If they begin later than the
  // range, their first month is taken.
  DataStore& meses = dw_1.child("periodo_inicio");
  if (meses.find("mes", rango.final()) == 0)
    rango.dar(RangoPedido::Final, fecha_en("periodo_final", dw_1.get(1, "periodo_final")).date(), true);
  const int primero = meses.find_where("mes >= date('" + Value(rango.inicio()).text() + "')");
  dw_1.set(1, "periodo_inicio", meses.get(primero, "id_periodo_mensual"));
  dw_1.set(1, "periodo_final", meses.get(meses.find("mes", rango.final()), "id_periodo_mensual"));
}

// Refuses a month that is typed without its year if the company lacks the one that is meant.
bool wp_basica::existe_el_mes(const Text& campo, const Value& parecido) {
  const DataStore& meses = dw_1.child(campo);
  const QDate mes = first_of_month(fecha_en(campo, parecido).date());  // a closing month has its last day
  if (i_meses.acepta(lado_de(campo), mes)) return true;
  messagebox("Restricción del sistema",
             ws_periodos_mensuales::wf_no_existe(meses, meses.dates_meant()->in_its_year(mes)) +
                 " Para el de otro año escriba el mes y el año: " + string(mes, "mm/yyyy") + ".");
  return false;
}

int wp_basica::cambiar_el_rango(const Text& campo, const Text& dato) {
  const QString escrito = dw_1.typed_text().text();
  if (dato == "") return tomar(campo, null, false), 0;
  if (es_un_mes(campo)) {
    const bool lleva_ano = escrito == "" || f_lleva_ano(escrito);  // "" if it was chosen in its list
    if (!lleva_ano && !existe_el_mes(campo, dato)) return refused_and_told;
    if (campo == "periodo_inicio" && dw_1.get(1, "periodo_final").is_null())
      dw_1.set(1, "periodo_final", dato);
    return tomar(campo, dato, lleva_ano), 2;
  }
  if (escrito.contains(u'/')) return tomar(campo, date(dato), escrito.count(u'/') == 2), 2;
  return i_fechas.cambiar_el_dia(lado_de(campo), date(dato).date()), 0;
}

int wp_basica::dw_1_itemchanged(int row, Text column, Text data) {
  if (es_un_mes(column) || es_una_fecha(column)) return cambiar_el_rango(column, data);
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
  if (es_un_mes(campo)) {
    Message pedido = coalesce(coalesce(dw_1.get(1, campo), dw_1.get(1, "periodo_inicio")), "");
    pedido.object = i_meses.entendidas(lado_de(campo));
    const Text periodo = open_window<ws_periodos_mensuales_abiertos_cerrados>(pedido).text;
    if (periodo == "") return;
    tomar(campo, periodo, true);
    dw_1_itemfocuschanged(1, campo);  // the user may type another month without leaving the field
  } else if (campo == "cuenta_inicial" || campo == "cuenta_final") {
    const Text cuenta = open_window<ws_cuentas_contables>("A").text;
    if (cuenta != "") dw_1.set(1, campo, cuenta);
  } else if (campo == "nit") {
    const Text nit = open_window<ws_clientes_y_proveedores>("").text;
    if (nit == "") return;
    dw_1.set(1, campo, nit);
    dw_1.next_field();
  } else if (es_una_fecha(campo)) {
    const Text titulo =
        campo == "fecha_inicio" ? "Fecha de inicio;" : dw_1.definition().title_of(Name(campo)) + ";";
    const Text ultimo = dw_1.dates_meant() ? Value(dw_1.dates_meant()->last) : "";
    const Text fecha = open_window<ws_fecha>(titulo + dw_1.edit_text() + ";" + ultimo).text;
    if (fecha == "") return;
    tomar(campo, date(fecha), true);
    dw_1.next_field();
  }
}
