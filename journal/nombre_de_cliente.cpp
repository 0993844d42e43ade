// Looks up the name, and takes over corrections made in the register.
#include "journal/nombre_de_cliente.h"

#include "app/conexiones.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/salvar.h"
#include "journal/fallo_la_consulta.h"
#include "runtime/values/functions.h"

bool NombreDeCliente::seguir_a(const Text& nit) {
  const bool es_a_mano = nit == documento_.get("nit") && documento_.get("nombre") != registrado_;
  if (es_a_mano) return true;
  olvidar();
  // Only documents of the sales book need the customer's name. But if a sale outside this book already has a
  // name, the name must change with the customer.
  const bool lo_lleva = forma::en_libro_de_ventas(documento_.forma()) ||
                        (documento_.es_de_ventas() && coalesce(documento_.get("nombre"), "") != "");
  return nit == "" || !lo_lleva || !deshacer_si_fallo(tomar(nit));
}

Fault NombreDeCliente::tomar(const Text& nit) {
  const Text nombre = f_razon_social_proveedor(nit);
  if (Fault fallo = conexionbd.of_bd().fault()) return fallo;
  documento_.set("nombre", nombre);
  registrado_ = nombre;
  return {};
}

// The user may have seen here that the name is misspelt, and corrected it in the register. Saving the
// register only updates stored documents, not this one.
Fault NombreDeCliente::poner_al_dia() {
  const bool esta_guardado = documento_.esta_guardado() && documento_.sigue_igual("nit");
  const bool es_el_registrado = documento_.get("nombre") == registrado_;
  return !esta_guardado && es_el_registrado ? tomar(documento_.get("nit")) : Fault();
}

void NombreDeCliente::leer_guardado() {
  if (!documento_.esta_guardado()) return;
  Value nit, nombre;
  const bool existe = conexionbd.of_bd()
                          .select(
                              "SELECT idf_nit, nombre_comercial FROM documentos_contables "
                              "WHERE id_documento_contable = :documento",
                              documento_.get("id_documento_contable"))
                          .into(nit, nombre);
  if (fallo_la_consulta() || !existe) return;
  documento_.encabezado.set_stored(1, "nit", nit);
  documento_.encabezado.set_stored(1, "nombre", nombre);
}
