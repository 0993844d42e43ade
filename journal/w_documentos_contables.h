// The journal editor: documents of one open month and of one type at a time, which one begins, opens, saves,
// copies, annuls, deletes and prints.
#pragma once

#include "journal/w_ingreso_de_documento.h"

class w_documentos_contables : public w_ingreso_de_documento {
  Q_OBJECT

 public:
  // Whoever changes a stored document tells all sheets but `de` that show it: before, so that they ask about
  // what was typed there (false: the document stays as it is), and after, so that they read it again.
  static bool of_avisar(const char* evento, const Text& id_documento_contable, const Window* de = nullptr);

 public slots:
  void on_open() override;
  void ue_postopen() override;  // the user chooses the month and the type
  int on_key(int key, int flags) override;
  int on_closequery() override;

  // ---- of the button bar and the keys
  void uo_botones_constructor();
  void ue_nuevo();
  void ue_seleccionar_documento();
  void ue_salvar() { wf_documento_salvado(); }
  void ue_limpiar();
  void ue_abrir();
  void ue_eliminar();
  void ue_anular();
  void ue_copiar();
  void ue_plantilla_aplicar();
  void ue_plantilla_guardar();
  void ue_imprimir() { wf_imprimir("wr_documento_contable"); }
  void ue_imprimir2() { wf_imprimir("wr_documento_contable_formato2"); }

  // ---- what becomes elsewhere of a document that may be the one here
  // Before it is reversed, what was typed into it is saved; before another sheet saves or deletes it, the
  // user gives that up. -1 when he doesn't.
  int ue_por_revertir(Text id_documento_contable);
  int ue_por_cambiar(Text id_documento_contable);
  void ue_cambiado(Text id_documento_contable);
  void ue_eliminado(Text id_documento_contable);
  void ue_documentos_cambiados();  // many at once, such as those of a renumbered month

 private:
  void wf_agregar_documento();
  void wf_limpiar();
  void wf_recuperar_documento(const Text& as_id);
  bool wf_muestra(const Text& as_id) const;
  Text wf_cual() const;                                  // as it is stored, or as far as it is typed
  int wf_pregunta_salvar(bool ab_es_previsible = true);  // -1: it stays
  bool wf_numero_libre();
  bool wf_asiento_salvado();
  bool wf_documento_salvado();
  bool wf_documento_eliminado();
  void wf_imprimir(const char* reporte);
};
