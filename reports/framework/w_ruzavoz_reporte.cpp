// The base of every report.
#include "reports/framework/w_ruzavoz_reporte.h"

#include <QScrollBar>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/archivos.h"
#include "common/messagebox.h"
#include "common/periodos.h"
#include "common/ventanas.h"
#include "reports/framework/w_vorovevivov.h"
#include "reports/framework/wp_basica.h"
#include "runtime/database/faults.h"
#include "runtime/values/functions.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "start/basededatos.h"
#include "ui/dialogs/w_dw_print_options.h"
#include "ui/select/si_no_hay.h"

w_ruzavoz_reporte::w_ruzavoz_reporte(const Text& titulo, const char* definicion, const char* menu)
    : w_ruzavoz_basesheet(titulo, 3584, 1884, menu),
      dw_1(*this, "dw_1", definicion, {0, 192, 3474, 576}),
      is_empresa(gs_id_empresa) {
  ii_help_topic_id = 2;
  sle_zoom.set_lowered_border();
  sle_zoom.set_alignment(Qt::AlignHCenter);
  r_marcador.set_fill(255);
  r_marcador.hide();
  for (StaticText* texto : {&st_filtro, &st_orden}) {
    texto->set_one_line();
    texto->set_lowered_border();
    texto->set_background(rgb(246, 245, 178));
    texto->hide();
  }
}

void w_ruzavoz_reporte::dw_1_constructor() {
  dw_1.set_transaction(conexionbd.of_bd());
  dw_1.set_snapshot(true);
  dw_1.set_preview(true);
  dw_1.set_rulers(true);
  dw_1.set_zoom(si_zoom < 50 ? 100 : si_zoom);
}

void w_ruzavoz_reporte::uo_botones_constructor() {
  uo_botones.of_activar_boton(1, "Retrieve!", "", "ue_recuperar",
                              "Recuperar. Recuperar el reporte con otros argumentos");
  uo_botones.of_activar_boton(2, "Custom008!", "", "ue_salvar",
                              "Salvar. Salvar el reporte en diferentes formatos como .TXT o .CSV");
  uo_botones.of_activar_boton(
      3, "EditFuncDeclare!", "", "ue_filtrar",
      "RadeviVizad. Imponer filtros al reporte para mostrar las líneas que cumplen con un criterio");
  uo_botones.of_activar_boton(4, "Sort!", "", "ue_ordenar",
                              "Ordenar. Cambiar la forma en la que el reporte está ordenado");
  uo_botones.of_activar_boton(5, "EditDataGrid!", "", "ue_zoom",
                              "Zoom. Cambiar el tamaño de las letras para visualizar mejor");
  uo_botones.of_activar_boton(6, "Custom072!", "", "ue_marcador",
                              "Marcador.  Poner marcador en líneas seleccionadas");
  uo_botones.of_activar_boton(7, "BorderUnderline!", "", "ue_lineas",
                              "Líneas. Poner líneas de subrayado para hacer más fácil la lectura");
  uo_botones.of_activar_boton(8, "Custom043!", "", "ue_excel", "A Excel. Exportar el reporte a Excel");
  uo_botones.of_activar_boton(9, "Print!", "", "ue_imprimir", "Imprimir. Enviar el reporte a la impresora");
  if (ib_boton_de_ayuda)
    uo_botones.of_activar_boton(10, "Print!", "", "ue_help", "Ayuda. Ayuda sobre este reporte");
}

void w_ruzavoz_reporte::on_open() {
  w_ruzavoz_basesheet::on_open();
  nombrar_impresion();
  fill_frame();
}

void w_ruzavoz_reporte::on_resize(int width, int height) {
  dw_1.set_place({0, 192, width - 18, height - 200});
  sle_zoom.move_to(width - 18 - sle_zoom.place().width, 52);
  r_marcador.move_to(sle_zoom.place().x - r_marcador.place().width - 10, 8);
  for (StaticText* texto : {&st_filtro, &st_orden})
    texto->resize_to(r_marcador.place().x - texto->place().x - 20, texto->place().height);
}

void w_ruzavoz_reporte::on_close() { si_zoom = dw_1.zoom(); }

int w_ruzavoz_reporte::on_key(int key, int) {
  if (key == Key::F12) post(*this, "ue_imprimir");
  return 0;
}

void w_ruzavoz_reporte::on_doubleclicked() { mostrar_clase(*this); }

// ---- retrieving

void w_ruzavoz_reporte::ue_recuperar() {
  const Preguntas preguntas = this->preguntas();
  if (preguntar(preguntas)) {
    estadisticas_antes_de_un_reporte();
    const Text motivo = recuperar(preguntas);
    // After a database error, the report may have read empty names while it was drawn, and would go on
    // showing them. So the names are read again.
    if (conexionbd.of_bd().fault()) forget_database_results();
    if (motivo != "") messagebox(title(), motivo);
  }
  mostrar_filtro_y_orden();
  dw_1.take_focus();  // so that keys turn the pages
}

bool w_ruzavoz_reporte::preguntar(const Preguntas& preguntas) {
  if (gs_id_empresa == "" && wf_es_de_la_empresa()) {
    messagebox("Restricción del sistema", si_no_hay::empresa);
    return false;
  }
  if (preguntas.campos.empty()) return true;
  n_parametros_de_reportes parametros(preguntas.titulo, preguntas.es_de_cada_mes);
  for (const Pregunta& pregunta : preguntas.campos)
    parametros.of_agregar_parametro(pregunta.campo, por_ofrecer(pregunta), pregunta.titulo);
  const Message respuesta = open_window<wp_basica>(parametros);
  const auto* contestados = respuesta.as<n_parametros_de_reportes>();
  if (!contestados) return false;

  is_empresa = gs_id_empresa;
  is_detalle_del_nombre = gs_nombre_empresa + ", " + contestados->of_respuestas_en_palabras();
  int indice = 0;
  for (const Pregunta& pregunta : preguntas.campos)
    pregunta.guardar(contestados->of_valor_de_campo(++indice));
  return true;
}

// Returns the answer that the dialog proposes: the last one. After a change of company, a month is replaced
// by that company's month of the same date. Folios, accounts and balances aren't proposed then, because each
// company has its own.
Value w_ruzavoz_reporte::por_ofrecer(const Pregunta& pregunta) const {
  if (is_empresa == gs_id_empresa) return pregunta.respuesta();
  const QString campo = pregunta.campo;
  if (campo.startsWith("periodo")) return f_mes_en_la_empresa(pregunta.respuesta());
  const bool es_de_la_otra = campo == "folio" || campo == "saldo_inicial" || campo.startsWith("cuenta");
  return es_de_la_otra ? null : pregunta.respuesta();
}

// Sets the name of the next print. If a print has failed or was cancelled, its page range and its file are
// forgotten, because they were meant for the former content.
void w_ruzavoz_reporte::nombrar_impresion() {
  PrintProperties impresion = dw_1.print_properties();
  impresion.begin_anew();
  impresion.document_name = nombre_de_archivo();
  dw_1.set_print_properties(impresion);
}

Value w_ruzavoz_reporte::Preguntas::contestado(const char* campo) const {
  const auto pregunta = std::ranges::find(campos, std::string_view(campo), &Pregunta::campo);
  return pregunta == campos.end() ? Value(null) : pregunta->respuesta();
}

Text w_ruzavoz_reporte::por_que_falta_algo(const Preguntas& preguntas) const {
  const Value desde = preguntas.contestado("fecha_inicio"), hasta = preguntas.contestado("fecha_final");
  if (hasta < desde)
    return "La fecha final (" + string(hasta) + ") es anterior a la fecha inicial (" + string(desde) + ").";
  const Text inicio = preguntas.contestado("periodo_inicio"), final = preguntas.contestado("periodo_final");
  const bool hay_dos = !inicio.is_null() && !final.is_null();
  const Number ultimo = hay_dos ? f_clave_numerica_periodo_mensual(final) : Number();
  if (ultimo > 0 && ultimo < f_clave_numerica_periodo_mensual(inicio))
    return "El período final es anterior al período de inicio.";

  if (const Text falta = wf_aviso_de_datos_omitidos(); falta != "") return falta;
  if (dw_1.row_count() + dw_1.filtered_count() > 0) return "";
  const Value cuenta = preguntas.contestado("cuenta_inicial"),
              ultima = coalesce(preguntas.contestado("cuenta_final"), cuenta);
  const Text motivo = cuenta.is_null() ? "" : por_que_no_hay_movimientos(cuenta, ultima);
  if (motivo != "") return motivo;
  if (preguntas.si_no_hay_nada != "" || desde.is_null() || hasta.is_null()) return preguntas.si_no_hay_nada;
  return "Entre el " + string(desde) + " y el " + string(hasta) + " no hay nada que mostrar.";
}

Text w_ruzavoz_reporte::recuperar(const Preguntas& preguntas) {
  const Connection::Snapshot un_momento(conexionbd.of_bd());
  if (!leer()) return "";
  dw_1.verticalScrollBar()->setValue(0);  // new content begins on its first page
  return por_que_falta_algo(preguntas);
}

bool w_ruzavoz_reporte::leer() {
  if (dw_1.filter_text().contains("IsSelected()")) {
    dw_1.set_filter(i_filtro.sin_marcas.expresion.text());
    i_filtro.en_palabras = i_filtro.sin_marcas.en_palabras;
  }
  const DataStore::SuspendedUserOrder suspendido(dw_1);
  if (dw_1.column("cuenta").exists()) dw_1.column("cuenta").set_mask(gs_mascara_empresa);

  const bool se_leyo = dw_1_ue_recuperar() >= 0;
  nombrar_impresion();
  mostrar_marcador_y_lineas();  // a report that changes its definition loses marker and lines
  // After an error, many functions return empty values, which a report must not print.
  const Fault fallo = conexionbd.of_bd().fault();
  if (se_leyo && fallo) report_fault("Error de base de datos", fallo.text());
  if (!se_leyo || fallo) {
    dw_1.reset();
    return false;
  }
  if (dw_1.row_count() == 0) f_poner_encabezados(dw_1);
  if (dw_1.modified_count() > 0) dw_1.sort();
  return true;
}

Text w_ruzavoz_reporte::wf_periodo_anterior(const Text& as_periodo_actual) {
  return f_id_mes_anterior(as_periodo_actual);
}

Text w_ruzavoz_reporte::wf_periodo_siguiente(const Text& as_periodo_actual) {
  return f_id_mes_siguiente(as_periodo_actual);
}

// ---- files and paper

// If the name is too long for a disk, a printer or a spreadsheet program, its middle is left out: the
// report's name is at the beginning, and the answers are at the end.
Text w_ruzavoz_reporte::nombre_de_archivo() const {
  constexpr int bytes = 180;
  QString nombre =
      (wf_nombre() + (is_detalle_del_nombre == "" ? "" : ", ") + is_detalle_del_nombre).text().simplified();
  if (const auto sobran = nombre.toUtf8().size() - bytes; sobran > 0)
    nombre.replace((nombre.size() - sobran) / 2, sobran + 3, "...");
  return nombre;
}

void w_ruzavoz_reporte::ue_salvar() {
  if (const Fault fallo = save_as(dw_1, nombre_de_archivo()))
    messagebox("Error", fallo.text(), icon::StopSign);
}

void w_ruzavoz_reporte::ue_excel() {
  Text ruta, nombre = report_file_name(nombre_de_archivo());
  if (f_obtenernombreparasalvar("Exportar los datos del reporte a Excel", "xlsx",
                                "Archivos de Excel (*.xlsx),*.xlsx,Todos los archivos(*.*),*.*", ruta,
                                nombre) != 1)
    return;
  if (const Fault fallo = dw_1.save_spreadsheet(ruta.text()))
    messagebox("Error", fallo.text(), icon::StopSign);
}

void w_ruzavoz_reporte::ue_imprimir() {
  if (open_window<w_dw_print_options>(&dw_1).number != 1) return;
  if (const Fault fallo = dw_1.print_report()) messagebox("Error", fallo.text(), icon::StopSign);
}

// ---- looking

void w_ruzavoz_reporte::ue_ordenar() {
  if (choose_sort(dw_1)) dw_1.sort();
  mostrar_filtro_y_orden();
}

// A date typed without its year means the latest one up to the end of the report's period.
void w_ruzavoz_reporte::ue_filtrar() {
  const Preguntas preguntas = this->preguntas();
  const Text mes = coalesce(preguntas.contestado("periodo_final"), preguntas.contestado("periodo_inicio"));
  Value hasta = preguntas.contestado("fecha_final");
  if (mes != "") hasta = f_fin_periodo_mensual(mes);
  dw_1.set_dates_meant(hasta.is_null() ? f_ultimo_mes_con_documentos(is_empresa).hacia_atras()
                                       : DatesMeant::up_to(hasta.date()));
  const Message respuesta = open_window<w_vorovevivov>(static_cast<DataWindow*>(&dw_1));
  if (const auto* nuevo = respuesta.as<FiltroPuesto>(); nuevo && nuevo->en_palabras != "") i_filtro = *nuevo;
  mostrar_filtro_y_orden();
}

void w_ruzavoz_reporte::mostrar_filtro_y_orden() {
  const bool filtra = dw_1.has_own_filter(), ordena = dw_1.has_own_sort();
  const Text filtro =
      "Filtro: " + i_filtro.en_palabras +
      (dw_1.definition().has_balances ? " (los saldos y totales son de todas las líneas)" : "");
  dw_1.set_note(filtra ? filtro : "");
  st_filtro.set_text(filtro);
  st_filtro.setVisible(filtra);
  uo_botones.boton(3).set_pressed(filtra);
  st_filtro.move_to(st_filtro.place().x, ordena ? 8 : 48);
  st_orden.move_to(st_orden.place().x, filtra ? 88 : 48);
  st_orden.set_text("Orden: " + f_orden_en_palabras(dw_1));
  st_orden.setVisible(ordena);
  uo_botones.boton(4).set_pressed(ordena);
}

void w_ruzavoz_reporte::ue_zoom() {
  std::vector<MenuItem> niveles;
  for (const int zoom : {80, 90, 0, 100, 0, 110, 120, 130, 140, 150}) {
    if (zoom == 0)
      niveles.push_back({.name = "", .text = "-"});
    else
      niveles.push_back({.name = Text("m_") + zoom,
                         .text = Value(zoom) + "%",
                         .checked = zoom == dw_1.zoom(),
                         .command = [this, zoom] { dw_1.set_zoom(zoom); }});
  }
  Menu(niveles).pop_up();
}

void w_ruzavoz_reporte::ue_marcador() {
  ib_seleccionar = !ib_seleccionar;
  r_marcador.setVisible(ib_seleccionar);
  mostrar_marcador_y_lineas();
}

void w_ruzavoz_reporte::ue_lineas() {
  ib_lineas = !ib_lineas;
  mostrar_marcador_y_lineas();
}

void w_ruzavoz_reporte::mostrar_marcador_y_lineas() {
  const int alto = dw_1.definition().heights[Band::Detail];
  dw_1.remove_object("rr_marcador");
  dw_1.remove_object("l_linea_indicadora");
  if (ib_seleccionar) wf_poner_marcador(0, 0, alto, ancho_de_las_filas() + 6, 255);
  // The line lies at the row's lower edge, so that it moves down when a long description needs more lines.
  // If it began above the end of the first line, it would stay there.
  if (ib_lineas) wf_poner_lineas(0, ancho_de_las_filas(), alto - 5, 8437888, 2);
}

// Returns the width of the rows, for the frames and lines that the user can switch on. It is the width in the
// definition's file, not the one on the screen. On the screen a crosstab is wider, because it repeats a
// column, for example for each month. The DataWindow itself then lengthens frames and lines. If they already
// had the width on the screen, they would become too long.
int w_ruzavoz_reporte::ancho_de_las_filas() const {
  const auto definicion = Definition::named(dw_1.definition().name);
  int ancho = 0;
  for (const DrawingObject& objeto : definicion->objects)
    if (objeto.band != Band::Header && objeto.band != Band::Footer && definicion->draws(objeto))
      ancho = std::max(ancho, objeto.x + objeto.width);
  return ancho;
}

void w_ruzavoz_reporte::wf_poner_marcador(int ai_x, int ai_y, int ai_height, int ai_width, int al_color) {
  DrawingObject marco;
  marco.kind = DrawingObject::Kind::RoundRectangle;
  marco.name = "rr_marcador";
  marco.x = ai_x;
  marco.y = ai_y;  // not lower, because the texts of a VAT book fill their rows
  marco.width = ai_width;
  marco.height = ai_height;
  marco.corner_x = 41;
  marco.corner_y = 36;
  marco.pen = 5;
  marco.colour = al_color;
  marco.visible = Setting(1, "if(IsSelected(),1,0)");
  dw_1.add_object(marco);
}

void w_ruzavoz_reporte::dw_1_clicked(int row, Text) {
  if (ib_seleccionar && row > 0) dw_1.select(row, !dw_1.is_selected(row));
}

void w_ruzavoz_reporte::wf_poner_lineas(int ai_x1, int ai_x2, int ai_y, int al_color, int ai_repetir) {
  DrawingObject linea;
  linea.kind = DrawingObject::Kind::Line;
  linea.name = "l_linea_indicadora";
  linea.x = ai_x1;
  linea.y = ai_y;
  linea.width = ai_x2 - ai_x1;
  linea.pen = 5;
  linea.colour = al_color;
  linea.visible =
      Setting(1, QString("if( GetRow()<>RowCount() and  Mod(GetRow(),%1) = 0 ,1,0)").arg(ai_repetir));
  dw_1.add_object(linea);
}

void w_ruzavoz_reporte::wf_eliminar_objetos_a_la_derecha(DataWindow& adw, int al_x_maximo) {
  const std::vector<DrawingObject> objetos = adw.definition().objects;
  for (const DrawingObject& objeto : objetos)
    if (!objeto.name.isEmpty() && objeto.x >= al_x_maximo) adw.object(objeto.name).set_visible(0).set_x(0);
}
