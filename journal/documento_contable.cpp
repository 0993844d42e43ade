// Reads a document type, and interprets the codes for the document's state and VAT.
#include "journal/documento_contable.h"

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"

bool leer_tipo(DataStore& tipo, const Text& id, const Text& mes, const Text& nit, bool con_columna) {
  tipo.set_transaction(conexionbd.of_bd());
  const int leidos = tipo.look_up(id, mes, nit, con_columna ? "S" : "N");
  // Only a count of 0 means that the type is gone. Any other count except 1 also makes the
  // function return false, but without this message.
  if (leidos == 0) messagebox("Error", "El tipo de documento ya no existe.");
  return leidos == 1;
}

Number DocumentoContable::cantidad(const Name& campo) const { return coalesce(get(campo), 0); }

// Not the opposite of `se_puede_cambiar()`: in any state but Normal, both return false.
bool DocumentoContable::fue_revertido() const {
  return get("estado_del_documento") == estado::Normal && !get("idf_documento_anulacion").is_null();
}

// Looks at the current values, not the stored ones, so an annulment locks the fields even before
// it is saved.
bool DocumentoContable::se_puede_cambiar() const {
  return get("estado_del_documento") == estado::Normal && get("idf_documento_anulacion").is_null();
}

bool DocumentoContable::lleva_iva() const { return forma() != forma::SinIva; }
bool DocumentoContable::en_libros_de_iva() const { return forma::en_libros_de_iva(forma()); }
bool DocumentoContable::es_de_ventas() const { return forma::es_de_ventas(forma()); }
bool DocumentoContable::es_de_compras() const { return forma::es_de_compras(forma()); }

// True for sales and purchases alike, so a caller that needs to know which must ask separately.
bool DocumentoContable::es_nota_de_credito() const {
  return forma() == forma::VentaNotaDeCredito || forma() == forma::CompraNotaDeCredito;
}
