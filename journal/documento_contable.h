// The document in the journal editor: what its header and its type say of it.
#pragma once

#include "runtime/datawindow/store.h"

// What is left to whom a stored document doesn't take a correction.
inline constexpr const char* como_se_corrige =
    "\r\n\r\nPara corregir lo que está bloqueado, elimine el documento e ingréselo de nuevo, o reviértalo en "
    "Operación > Consulta y reversión de documentos.";

// Reads a type as it is by now, after d_tipo_de_documento: with the rates of a month and a party, and where
// he stood last, if they are asked for. False after a message when that can't be read, or the type is gone.
bool leer_tipo(DataStore& tipo, const Text& id, const Text& mes = null, const Text& nit = null,
               bool con_columna = false);

struct DocumentoContable {
  DataStore& encabezado;  // after dw_documentos_contables
  DataStore& tipo;        // one row, after d_tipo_de_documento

  Value get(const Name& campo) const { return encabezado.get(1, campo); }
  Value original(const Name& campo) const { return encabezado.original(1, campo); }  // as it is stored
  Number cantidad(const Name& campo) const;                                          // 0 where there is none
  void set(const Name& campo, const Value& valor) { encabezado.set(1, campo, valor); }
  Value del_tipo(const Name& campo) const { return tipo.get(1, campo); }

  // ---- what has become of it
  bool existe() const { return encabezado.row_count() > 0; }
  bool esta_guardado() const { return existe() && !is_new(encabezado.status(1)); }
  bool sigue_igual(const Name& campo) const { return get(campo).same_as(original(campo)); }
  bool fue_revertido() const;
  bool se_puede_cambiar() const;  // neither annulled nor reversed, nor a reversal

  // ---- in the VAT books
  Text forma() const { return del_tipo("forma_que_afecta_iva"); }
  bool lleva_iva() const;
  bool en_libros_de_iva() const;  // some that were imported have VAT, and stand in none
  bool es_de_ventas() const;
  bool es_de_compras() const;
  bool es_nota_de_credito() const;
};
