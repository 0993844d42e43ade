// The journal editor. Here the user enters, opens, saves, copies, annuls, deletes and prints documents, of
// one open month and one type at a time.
#pragma once

#include "journal/w_ingreso_de_documento.h"

class w_documentos_contables : public w_ingreso_de_documento {
  Q_OBJECT

 public:
  // Runs an event in all sheets except `de`. Before you change a stored document, call this with
  // `ue_por_cambiar` or `ue_por_revertir`: sheets that show the document ask the user about unsaved changes.
  // If it returns false, the document must stay as it is. After the change, call it with `ue_cambiado` or
  // `ue_eliminado`.
  static bool of_avisar(const char* evento, const Text& id_documento_contable, const Window* de = nullptr);

 public slots:
  void on_open() override;
  void ue_postopen() override;  // the user chooses the month and the type
  int on_key(int key, int flags) override;
  int on_closequery() override;

  // ---- commands of the button bar and the keys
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

  // ---- events about a document that changes elsewhere, and may be the one shown here
  // Before the document is reversed, the user may save his changes in this sheet. Before another sheet saves
  // or deletes it, he must agree to lose them. Both functions return -1 if he refuses.
  int ue_por_revertir(Text id_documento_contable);
  int ue_por_cambiar(Text id_documento_contable);
  void ue_cambiado(Text id_documento_contable);
  void ue_eliminado(Text id_documento_contable);
  void ue_documentos_cambiados();  // many documents have changed at once, such as those of a renumbered month

 private:
  void wf_agregar_documento();
  void wf_limpiar();
  void wf_recuperar_documento(const Text& as_id);
  bool wf_muestra(const Text& as_id) const;
  // Describes the document for a question: as it is stored or, if it is new, as far as it is typed.
  Text wf_cual() const;
  int wf_pregunta_salvar(bool ab_es_previsible = true);  // -1 if the document must stay open
  bool wf_numero_libre();
  bool wf_asiento_salvado();
  bool wf_documento_salvado();
  bool wf_documento_eliminado();
  void wf_imprimir(const char* reporte);
};
