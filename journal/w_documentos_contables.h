// The journal editor: documents of one open month and of one type at a time, each with its lines.
//
// The header (dw_1) and the lines (dw_2) hold at most one document. What its type says of it stands in the
// one row of `tipo`, after d_tipo_de_documento.
#pragma once

#include "journal/numero_de_documento.h"
#include "journal/total_de_documento.h"
#include "runtime/window/datawindow.h"
#include "runtime/window/texts.h"
#include "ui/base/empresa_de_ventana.h"
#include "ui/base/vo_botones.h"
#include "ui/frame/w_ruzavoz_basesheet.h"

class w_documentos_contables : public w_ruzavoz_basesheet {
  Q_OBJECT

 public:
  w_documentos_contables();

  // Whoever changes a stored document tells all sheets but `de` that show it: before, so that they ask about
  // what was typed there (false: the document stays as it is), and after, so that they read it again.
  static bool of_avisar(const char* evento, const Text& id_documento_contable, const Window* de = nullptr);

 public slots:
  void on_open() override;
  void ue_postopen() override;  // the user chooses the month and the type
  void on_resize(int, int) override { wf_acomodar(); }
  int on_key(int key, int flags) override;
  int on_closequery() override;
  void ue_cambio_de_empresa();  // another company was chosen, or this one has got another chart
  // What becomes elsewhere of a document that may be the one here. Before it is reversed, what was typed into
  // it is saved; before another sheet saves or deletes it, the user gives that up. -1 when he doesn't.
  int ue_por_revertir(Text id_documento_contable);
  int ue_por_cambiar(Text id_documento_contable);
  void ue_cambiado(Text id_documento_contable);
  void ue_eliminado(Text id_documento_contable);
  void ue_documentos_cambiados();  // many at once, such as those of a renumbered month

  // ---- of the button bar and the keys
  void uo_botones_constructor();
  void ue_nuevo();
  void ue_seleccionar_documento();
  void ue_salvar() { wf_documento_salvado(); }
  void ue_limpiar();
  void ue_abrir();
  void ue_eliminar();
  void ue_anular();
  void ue_eliminar_detalle();
  void ue_copiar();
  void ue_plantilla_aplicar();
  void ue_plantilla_guardar();
  void ue_imprimir() { wf_imprimir("wr_documento_contable"); }
  void ue_imprimir2() { wf_imprimir("wr_documento_contable_formato2"); }

  // ---- the header
  void ue_enfocar();  // back to its first field
  void ue_ayuda_en_linea();
  void ue_numerar();  // * gives the next number
  int dw_1_ue_tecla(int key, int flags);
  int dw_1_itemchanged(int fila, Text campo, Text escrito);
  int dw_1_itemerror();
  int dw_1_textrefused();
  void dw_1_itemfocuschanged(int, Text campo) { st_campo.set_text("docto." + campo); }
  void dw_1_losefocus();
  void dw_1_passedon();
  void dw_1_rowfocuschanged(int) { wf_mostrar_documento(); }

  // ---- the lines
  void ue_buscar_cuenta();
  int dw_2_ue_tecla(int key, int flags);
  int dw_2_itemchanged(int fila, Text campo, Text texto);
  int dw_2_itemerror() { return dw_1_itemerror(); }
  int dw_2_textrefused() { return dw_1_textrefused(); }
  void dw_2_itemfocuschanged(int, Text campo) { st_campo.set_text("det." + campo); }
  void dw_2_getfocus();
  void dw_2_losefocus() { dw_2.accept(); }

 private:
  // ---- the document (w_documentos_contables.cpp, salvar.cpp)
  // Take on a month or a type; false after a message when it can't be read.
  bool wf_ajustar_al_periodo(const Text& as_id_periodo_mensual);
  bool wf_ajustar_documento(const Text& as_id_documento);
  void wf_agregar_documento();
  void wf_recuperar_documento(const Text& as_id);
  void wf_imprimir(const char* reporte);
  bool wf_estado_del_documento_es(const char* as_estado) const;
  bool wf_es_reversion() const;  // whether it is a reversal or has one
  bool wf_muestra(const Text& as_id) const {
    return dw_1.row_count() > 0 && dw_1.get(1, "id_documento_contable") == as_id;
  }
  bool wf_esta_grabado() const { return dw_1.row_count() > 0 && !is_new(dw_1.status(1)); }
  bool wf_se_puede_cambiar() const { return wf_estado_del_documento_es("1") && !wf_es_reversion(); }
  bool wf_exigir_que_se_pueda_cambiar() const;

  bool wf_aceptar() { return dw_1.accept() > 0 && dw_2.accept() > 0; }
  bool wf_hay_cambios() const;
  int wf_pregunta_salvar(bool ab_salvar_forzoso);  // -1: it stays, or had to be saved and wasn't
  bool wf_encabezado_completo();                   // encabezado.cpp
  bool wf_lineas_completas();
  bool wf_hay_asiento();             // or the user wants it so
  bool wf_sobra(int fila);           // whether a line without an amount may go
  bool wf_concuerda_con_el_total();  // or the user wants it so
  bool wf_asiento_salvado();
  bool wf_documento_salvado();
  bool wf_documento_eliminado();

  // ---- its look (presentacion.cpp)
  void wf_mostrar_documento();  // with the fields that it uses, open for what may be changed
  void wf_acomodar();
  void wf_titular();

  // ---- the header (encabezado.cpp)
  bool wf_aceptar_sucursal(const Text& codigo);
  bool wf_aceptar_numero(const Text& numero);
  bool wf_repetir_numero();  // that others have, when the user wants it so
  bool wf_aceptar_fecha(const Text& texto);
  bool wf_aceptar_nit(const Text& as_nit);
  bool wf_tomar_nombre(const Text& nit);  // as the register has it
  bool wf_poner_nombre_de_ahora();
  void wf_leer_cliente_guardado();
  bool wf_no_es_cuenta(DataWindow& dw, const Text& escrito);  // or the user wants it there

  // ---- the total (total.cpp)
  bool wf_aceptar_valor(const Value& valor);
  bool wf_se_puede_retener(const Value& retencion) const;
  bool wf_aceptar_retencion(const Value& retencion);
  void wf_distribuir_valor();
  void wf_elegir_columna();
  void wf_contabilizar_total();

  // ---- the lines (detalles.cpp)
  LineaNueva wf_linea_nueva() const;
  bool wf_exigir_linea_nueva(int fila) const;
  bool wf_aceptar_cuenta(int fila, const Text& cuenta);
  void wf_proteger_detalles();
  void wf_seguir();
  void wf_cantidad_terminada();
  void wf_aplicar_pendiente();

  EmpresaDeVentana empresa;
  DataStore tipo{"d_tipo_de_documento"};
  Text is_documento;  // the type's key
  Text is_id_periodo_mensual, is_periodo_nombre;
  Date idate_periodo_mes;
  Date idate_fecha;                  // of the next new document
  Text is_nombre_registrado = null;  // that came with the NIT
  Text is_no_es_cuenta;              // the document, and what was typed there though it is an account
  Text is_marca_de_tiempo;           // of the lines that are entered now
  bool ib_distribuyendo = false;     // F2 books the total that was just typed
  bool ib_procesaritemerror = true;  // false when the user knows already why his entry is refused

  vo_botones_documentos_contables uo_botones{*this, "uo_botones", {9, 8, 1957, 168}};
  StaticText st_color_documento{*this, "st_color_documento", "", {2039, 8, 82, 152}};
  StaticText st_nombre_documento{*this, "st_nombre_documento", "(Sin seleccionar)", {2135, 8, 996, 76}};
  StaticText st_campo{*this, "st_campo", "", {2135, 92, 996, 68}};
  DataWindow dw_1{*this, "dw_1", "dw_documentos_contables", {9, 180, 3127, 832}};
  DataWindow dw_2{*this, "dw_2", "dw_detalle_de_diario", {9, 1020, 3127, 1240}};
  TotalDeDocumento total{dw_1, dw_2, tipo, is_marca_de_tiempo};
  NumeroDeDocumento numeracion{dw_1, tipo};
  StaticText st_teclas{*this, "st_teclas", "", {9, 2268, 3127, 76}};
};
