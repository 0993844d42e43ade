// The document in the journal editor, as its header and its type describe it.
#pragma once

#include "runtime/datawindow/store.h"

// Tells the user how to correct a stored document in which the fields are locked.
inline constexpr const char* como_se_corrige =
    "\r\n\r\nPara corregir lo que está bloqueado, elimine el documento e ingréselo de nuevo, o reviértalo en "
    "Operación > Consulta y reversión de documentos.";

// Reads a document type as it is now into `tipo`, which has the definition d_tipo_de_documento. With `mes`
// and `nit` it also reads the tax rates of the month and the party, and with `con_columna` the column of the
// VAT books to propose for the total. Returns false, after a message, if the type can't be read or no longer
// exists.
bool leer_tipo(DataStore& tipo, const Text& id, const Text& mes = null, const Text& nit = null,
               bool con_columna = false);

struct DocumentoContable {
  DataStore& encabezado;  // the document's header: a row of dw_documentos_contables
  DataStore& tipo;        // its document type: a row of d_tipo_de_documento

  Value get(const Name& campo) const { return encabezado.get(1, campo); }
  Value original(const Name& campo) const { return encabezado.original(1, campo); }  // as it is stored
  Number cantidad(const Name& campo) const;                                          // 0 if the field is null
  void set(const Name& campo, const Value& valor) { encabezado.set(1, campo, valor); }
  Value del_tipo(const Name& campo) const { return tipo.get(1, campo); }

  // ---- its state
  bool existe() const { return encabezado.row_count() > 0; }
  bool esta_guardado() const { return existe() && !is_new(encabezado.status(1)); }
  bool sigue_igual(const Name& campo) const { return get(campo).same_as(original(campo)); }
  bool fue_revertido() const;
  bool se_puede_cambiar() const;  // neither annulled nor reversed, nor a reversal

  // ---- in the VAT books
  Text forma() const { return del_tipo("forma_que_afecta_iva"); }
  bool lleva_iva() const;
  bool en_libros_de_iva() const;  // some imported types have VAT but are in no VAT book
  bool es_de_ventas() const;
  bool es_de_compras() const;
  bool es_nota_de_credito() const;
};
