// What the sheet knows of its document.
#include "journal/w_base_documento.h"

#include "common/codigos_de_documentos.h"

// Decides from the header row in dw_1 whether the document may be changed, and from both dw_1 and
// dw_2 whether there is unsaved work.
bool w_base_documento::wf_estado_del_documento_es(const char* as_estado) const {
  return dw_1.get(1, "estado_del_documento") == as_estado;
}

bool w_base_documento::wf_es_reversion() const {
  return dw_1.row_count() > 0 && !dw_1.get(1, "idf_documento_anulacion").is_null();
}

// A normal state isn't enough: a filled idf_documento_anulacion also blocks changes.
bool w_base_documento::wf_se_puede_cambiar() const {
  return wf_estado_del_documento_es(estado::Normal) && !wf_es_reversion();
}

// The company check comes first, so its failure doesn't also bring the message below.
bool w_base_documento::wf_exigir_que_se_pueda_cambiar() const {
  if (!empresa.exigir_que_sea_la_actual()) return false;
  if (wf_se_puede_cambiar()) return true;
  messagebox("Restricción del sistema", "Este documento ya no se puede cambiar");
  return false;
}

// Unfinished typing counts too, and so does a deletion alone.
bool w_base_documento::wf_hay_cambios() const {
  return dw_1.is_typing() || dw_2.is_typing() ||
         dw_1.modified_count() + dw_2.modified_count() + dw_1.deleted_count() + dw_2.deleted_count() > 0;
}
