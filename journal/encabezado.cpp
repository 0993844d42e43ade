// The header of the journal editor: its keys, and the checks of what is typed into it.
#include <algorithm>

#include "common/clientes_y_proveedores.h"
#include "common/cuentas.h"
#include "common/empresas.h"
#include "common/mascaras.h"
#include "common/nit.h"
#include "journal/descripcion.h"
#include "journal/fallo_la_consulta.h"
#include "journal/w_ingreso_de_documento.h"
#include "runtime/database/faults.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/dialogs/w_mas_o_menos.h"
#include "ui/select/ws_clientes_y_proveedores.h"

namespace {

// Whether the cursor is in this field and the field takes text: it may have been locked since the cursor came
// there.
bool escribe_en(DataWindow& dw, const char* campo) {
  return dw.row() > 0 && dw.column_name() == campo && !dw.is_protected(dw.row(), campo);
}

Value cantidad_de(const Text& texto) { return texto == "" ? Value() : round(Number(texto), 2); }

bool aceptar_sucursal(DataStore& documento, const Text& id_empresa, const Text& escrito) {
  Text codigo = null;
  const Text id = escrito == "" ? Text(null) : f_existe_sucursal_activa(id_empresa, escrito, &codigo);
  if (escrito != "" && id.is_null()) {
    if (fallo_la_consulta()) return false;
    messagebox("Error", "No encuentro la sucursal '" + escrito +
                            "'. Se crean y se activan en Configuración > Sucursales.");
    return false;
  }
  documento.set(1, "idf_sucursal", id);
  documento.set(1, "sucursal", codigo);
  return true;
}

}  // namespace

// ---- keys

int w_ingreso_de_documento::dw_1_ue_tecla(int key, int flags) {
  switch (key) {
    case Key::F2: post(*this, "ue_ayuda_en_linea"); return 1;
    case Key::F6: wf_a_los_botones(dw_1); return 1;
    case Key::Multiply:
      if (!escribe_en(dw_1, "numero")) return 0;
      ue_numerar();
      return 1;
    default: return on_key(key, flags);
  }
}

void w_ingreso_de_documento::ue_ayuda_en_linea() {
  if (!empresa.exigir_que_sea_la_actual()) return;
  if (escribe_en(dw_1, "nit")) {
    const Text nit = open_window<ws_clientes_y_proveedores>().text;
    if (nit != "") wf_aceptar_nit(nit);
  }
  if (escribe_en(dw_1, "valor") && documento.lleva_iva()) {
    const bool sigue = campos_del_total.distribuir() && !documento.esta_guardado();
    wf_acomodar();                 // the field of the withheld tax may have appeared or disappeared
    if (sigue) dw_1.next_field();  // moves the cursor on, as Enter does after a total
  }
}

void w_ingreso_de_documento::ue_numerar() {
  const Text numero = numeracion.siguiente();
  if (fallo_la_consulta()) return;
  if (!numero.is_null()) return poner_texto(dw_1, dw_2, "numero", numero);
  const Text serie = coalesce(documento.get("serie"), "");
  messagebox({.titulo = "Número",
              .mensaje = "Este tipo de documento todavía no tiene ningún número de solo dígitos" +
                         (serie == "" ? "" : " en la serie " + serie) +
                         ". Escriba uno: desde el documento siguiente, * pone el que sigue.",
              .es_previsible = false});
}

// ---- what is typed

// Removes blanks around numbers, NITs and texts of the description: nobody sees them, but a number with a
// blank would be another number. Other fields keep them.
int w_ingreso_de_documento::dw_1_itemchanged(int, Text campo, Text escrito) {
  const Text texto = trim(escrito);
  if (!wf_no_es_cuenta(dw_1, texto) || !wf_aceptar_campo(campo, texto)) return refused_and_told;
  if (campo == "valor") wf_acomodar();  // the field of the withheld tax may have appeared or disappeared
  const bool es_una_parte = es_parte_de_la_descripcion(campo);
  if (es_una_parte) poner_texto(dw_1, dw_2, campo, texto == "" ? null : texto);
  // 2 keeps what was set above in place of what was typed: the NIT and the branch's code as they are
  // registered, the total as it was divided.
  return es_una_parte || campo == "nit" || campo == "sucursal" || campo == "valor" ? 2 : 0;
}

bool w_ingreso_de_documento::wf_aceptar_campo(const Text& campo, const Text& texto) {
  if (campo == "sucursal") return aceptar_sucursal(dw_1, empresa.id(), texto);
  if (campo == "numero") return wf_aceptar_numero(texto);
  if (campo == "fecha") return wf_aceptar_fecha(texto);
  if (campo == "nit") return wf_aceptar_nit(texto);
  if (campo == "valor") return campos_del_total.aceptar_valor(cantidad_de(texto));
  if (campo == "retencion_isr") return campos_del_total.aceptar_retencion(cantidad_de(texto));
  return true;
}

int w_ingreso_de_documento::dw_1_textrefused() {
  if (!empresa.exigir_que_sea_la_actual()) return 1;
  if (!documento.existe()) return no_se_ingresa("F4 comienza un documento nuevo.");
  if (!documento.se_puede_cambiar())
    return no_se_ingresa(wf_hay_cambios() ? "F11 salva la anulación. Después, F4 comienza un documento nuevo."
                                          : "Este documento ya no se puede cambiar. F4 comienza uno nuevo.");
  if (documento.esta_guardado())
    return no_se_ingresa(Text("Este documento ya está salvado, y ahí no se cambia. F4 comienza uno nuevo.") +
                         como_se_corrige);
  return no_se_ingresa(documento.lleva_iva() ? "Eso lo escribe el programa. F2, en el valor, lo distribuye."
                                             : "Eso lo escribe el programa. Enter pasa a lo que sigue.");
}

// Accepts the last typed text as soon as the user leaves the header. Does nothing while the sheet is being
// minimised or maximised, because the user wouldn't see the document about which a question asks. In the
// button bar the user may open another document, so a refused text isn't checked again when he goes there.
//
// Accepting a total may insert lines, so the user's click may reach another line than he meant. Then the
// cursor moves to where the next account is typed, or his next text would overwrite something in the wrong
// line.
void w_ingreso_de_documento::dw_1_losefocus() {
  if (!isVisible() || Windows::active() != window() || !dw_1.is_typing()) return;
  if (dw_1.is_refused() && uo_botones.tiene_el_teclado()) return;
  const auto linea_en = [this](int fila) {
    return dw_2.get(fila, "cuenta_contable").is_null() ? "" : dw_2.get(fila, "id_detalle_de_diario").text();
  };
  QStringList antes;
  for (int fila = 1; fila <= dw_2.row_count(); ++fila) antes << linea_en(fila);
  dw_1.accept();
  post(*this, [=, this] {
    if (linea_en(dw_2.row()) != antes.value(dw_2.row() - 1, "-")) wf_seguir();
  });
}

void w_ingreso_de_documento::ue_enfocar() {
  dw_1.take_focus();
  dw_1.set_column("fecha");
}

// Asks about an account code in a field for a text or an amount: if the user has pressed Enter once too
// often, his next amount would be booked on the account that the program has proposed. Only codes of accounts
// that take entries are recognised, because most amounts are shorter or end in more zeros. Fields that
// normally hold numbers aren't checked.
bool w_ingreso_de_documento::wf_no_es_cuenta(DataWindow& dw, const Text& escrito) {
  static constexpr const char* con_numero[] = {"nit", "serie", "numero", "sucursal", "cuenta"};
  const Text campo = dw.column_name(), aqui = dw_1.get(1, "id_documento_contable") + escrito;
  if (std::ranges::any_of(con_numero, [&](const char* otro) { return campo == otro; }) ||
      aqui == is_no_es_cuenta || !f_cuenta_contable_correcta(escrito, empresa.mascara()) ||
      left(f_clasificar_uso_de_cuenta(escrito, empresa.mascara()), 1) != "O")
    return true;
  if (f_id_por_cuenta(empresa.id(), escrito) == "") return !fallo_la_consulta();
  if (confirmar_lo_inusual("Cuenta contable", f_cuenta_con_guiones(escrito, empresa.mascara()) +
                                                  " es una cuenta. ¿Desea ingresarla en \"" +
                                                  dw.definition().title_of(campo.text()) + "\"?")) {
    is_no_es_cuenta = aqui;
    return true;
  }
  dw.set_edit_text(coalesce(dw.get(dw.row(), campo), ""));
  return false;
}

bool w_ingreso_de_documento::wf_aceptar_numero(const Text& numero) {
  if (numeracion.es_ninguno(numero)) return true;
  return numeracion.se_repite(numero) ? wf_repetir_numero() : !fallo_la_consulta();
}

// The user can't foresee this question, and may already be typing the next fields. So `es_previsible` is
// false: otherwise these keys would choose "Cancelar", and the description would be typed into the number.
bool w_ingreso_de_documento::wf_repetir_numero() {
  const structdef_parametros_mas_menos pregunta{.titulo = "El documento ya existe",
                                                .opcion1 = "Ingresarlo",
                                                .opcion2 = "Cancelar",
                                                .predeterminado = 2,
                                                .es_previsible = false,
                                                .nota = numeracion.cuales()};
  if (open_window<w_mas_o_menos>(pregunta).text != "1") return false;
  numeracion.permitir();
  return true;
}

// The next new document begins with the same date, if it is within the open month.
bool w_ingreso_de_documento::wf_aceptar_fecha(const Text& texto) {
  if (texto == "") {
    messagebox("Restricción del sistema", "Falta la fecha del documento.");
    return false;
  }
  const Date fecha = texto;
  if (!mes.acepta(fecha, is_documento)) return false;
  if (mes.tiene(fecha)) idate_fecha = fecha;
  return true;
}

// Asks whether to register an unknown NIT. If the user has mistyped it, he may already be typing the next
// fields. `es_previsible` is false, or these keys would answer the question and go into the register.
bool w_ingreso_de_documento::wf_aceptar_nit(const Text& as_nit) {
  Text nit = as_nit;
  while (nit != "" && !f_existe_cliente_y_proveedor(nit)) {
    if (fallo_la_consulta()) return false;
    if (const Fault fallo = revisar_que_nadie_lo_registre(nit)) {
      report_fault("Mensaje del sistema", fallo.text());
      return false;
    }
    const bool es_valido = f_validar_nit(nit);
    if (messagebox({.titulo = "Mensaje del sistema",
                    .mensaje = "NIT " + nit + " no encontrado en la base de datos" +
                               (es_valido ? "" : ", y parece no ser válido") + ". ¿Desea agregarlo?",
                    .simbolo = icon::Question,
                    .botones = button::SiNo,
                    .predeterminado = es_valido ? 1 : 2,
                    .es_previsible = false}) != 1)
      return false;
    open_window("w_clientes_y_proveedores_response", nit);
  }
  const auto poner = [&] {
    if (!nombre_de_cliente.seguir_a(nit)) return false;
    poner_texto(dw_1, dw_2, "nit", nit == "" ? null : nit);
    return true;
  };
  if (!total.cambiar_de_nit(nit, poner)) return false;
  wf_acomodar();  // the fields of the name and the withheld tax may have appeared or disappeared
  return true;
}
