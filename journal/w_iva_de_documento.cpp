// Reads the amounts from the document's row, and writes their distribution back.
#include "journal/w_iva_de_documento.h"

#include <algorithm>
#include <span>

#include "app/globales.h"
#include "common/messagebox.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"

namespace {

using Campos = std::span<const char* const>;

// The columns that the document and this form have in common.
constexpr const char* todos[] = {"valor",         "bienes",
                                 "servicios",     "importaciones",
                                 "exportaciones", "otros_impuestos",
                                 "combustibles",  "importacion_o_exportacion",
                                 "galoness",      "galonesr",
                                 "galonesd",      "galoneso",
                                 "idps",          "idpr",
                                 "idpd",          "idpo"};
constexpr Campos de_combustibles = Campos(todos).last(8);
constexpr Campos galones = de_combustibles.first(4), tasas = de_combustibles.last(4);

bool es_uno_de(Campos campos, const Text& campo) {
  return std::ranges::any_of(campos, [&](const char* otro) { return campo == otro; });
}

}  // namespace

bool hay_impuesto_de_combustibles() {
  const Text pais = coalesce(gs_iso_pais, "");
  return pais == "" || pais == "GT";
}

w_iva_de_documento::w_iva_de_documento()
    : Window(Kind::Response, "Distribución para libro del IVA", 2862, 1500, TitleBar | Centred) {
  pb_cerrar.set_cancel();
}

void w_iva_de_documento::on_open() {
  const auto* parametros = message().as<structdef_parametros_iva>();
  if (!parametros) return void(close_window());
  idw = parametros->interna_dw;

  dw_1.set_colour(gl_fondo);
  if (!hay_impuesto_de_combustibles()) wf_sin_impuesto_de_combustibles();
  dw_1.insert();
  for (const char* campo : todos) {
    const Value valor = idw->get(idw->row(), campo);
    // Older documents have neither gallons nor rates: there the initial values of the form stay.
    if (!valor.is_null() || !es_uno_de(de_combustibles, campo)) dw_1.set(1, campo, valor);
  }
  if (parametros->interna_forma_del_iva < 0) dw_1.set(1, "importacion_o_exportacion", "E");
}

void w_iva_de_documento::wf_sin_impuesto_de_combustibles() {
  for (const char* campo : galones) dw_1.column(campo).set_protect(1).set_background(dw_1.colour());
  for (const char* campo : tasas) dw_1.column(campo).set_initial(null);
}

// Calculates the tax at once, because the key that ends the typing may also close the dialog.
int w_iva_de_documento::dw_1_itemchanged(int fila, Text campo, Text dato) {
  if (!es_uno_de(galones, campo)) return 0;
  dw_1.set(fila, campo, dato);
  dw_1.set(fila, "otros_impuestos", round(dw_1.get(fila, "idp_total"), 2));
  return 2;
}

// The key / must also work on a button, because the cursor goes there after the last amount.
int w_iva_de_documento::on_key(int tecla, int) {
  if (tecla == Key::Divide) post(*this, "pb_ok_clicked");
  return tecla == Key::Divide;
}

int w_iva_de_documento::dw_1_ue_tecla(int tecla) {
  if (tecla == Key::Multiply) wf_asignar_lo_pendiente();
  return tecla == Key::Multiply || on_key(tecla, 0);
}

void w_iva_de_documento::wf_asignar_lo_pendiente() {
  static constexpr const char* con_credito[] = {"bienes", "servicios", "importaciones", "combustibles"};
  const Text campo = dw_1.column_name();
  const Number pendiente = dw_1.get(1, "compute_pendiente");
  if (pendiente == 0 || !es_uno_de(con_credito, campo)) return;
  const Value queda = coalesce(dw_1.get(1, campo), 0) + pendiente;
  // The amount must keep the sign of the total, which is negative for a reduction.
  if (queda == 0 || queda * dw_1.get(1, "valor") > 0) dw_1.set(1, campo, queda);
}

void w_iva_de_documento::pb_ok_clicked() {
  if (dw_1.accept() == -1) return;
  if (dw_1.get(1, "compute_pendiente") != 0) {
    messagebox(
        "Error al ingresar datos",
        "No puedo aceptar los datos porque aún queda pendiente un valor por asignar. La tecla * lo pone "
        "en Bienes, Servicios, Importaciones o Combustibles, donde esté el cursor.",
        icon::StopSign);
    return;
  }
  for (const char* campo : todos) idw->set(idw->row(), campo, dw_1.get(1, campo));
  close_with("1");
}
