// The lines of the journal editor: accounts and amounts, typed without leaving the keyboard.
#include <map>

#include "app/conexiones.h"
#include "common/cuentas.h"
#include "common/mascaras.h"
#include "journal/fallo_la_consulta.h"
#include "journal/w_ingreso_de_documento.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "ui/select/ws_cuentas_contables.h"

namespace {

// The account of a stored line can't be changed, and the user is told so: if the account were just ignored,
// the amount typed after it would replace that of the line. A line without an account, which an archive may
// contain, still takes one.
bool exigir_linea_nueva(const DataStore& lineas, int fila) {
  if (is_new(lineas.status(fila)) || lineas.original(fila, "cuenta_contable").is_null()) return true;
  messagebox("Cuenta contable",
             "Para cambiar la cuenta de una línea ya salvada, elimínela e ingrésela de nuevo");
  return false;
}

bool aceptar_cuenta(DataStore& lineas, int fila, const Text& cuenta, const EmpresaDeVentana& empresa) {
  const Text anterior = lineas.get(fila, "cuenta");
  if (cuenta == anterior) return true;
  if (!exigir_linea_nueva(lineas, fila)) {
    lineas.set(fila, "cuenta", anterior);
    return false;
  }
  Text nombre;
  const Text id = f_id_por_cuenta(empresa.id(), cuenta, &nombre);
  if (fallo_la_consulta()) return false;
  if (id == "") {
    messagebox("Cuenta contable",
               "No encuentro la cuenta " + f_cuenta_con_guiones(cuenta, empresa.mascara()) +
                   ". F2 muestra las que hay; una nueva se crea en Configuración > Catálogo de cuentas "
                   "contables.");
    return false;
  }
  poner_cuenta(lineas, fila, {id, cuenta, nombre});
  return true;
}

// A new line begins with the description of the line before it. But the empty line at the end is added before
// the user types this description, so the empty line gets it here. If the user has already typed another text
// into the empty line, this text stays.
void repetir_en_la_linea_libre(DataStore& lineas, int fila, const Text& descripcion) {
  const int libre = fila + 1;
  const auto texto = [&](int linea) { return coalesce(lineas.get(linea, "descripcion"), ""); };
  if (!espera_cuenta(lineas, libre) || texto(libre) != texto(fila)) return;
  const RowStatus estado = lineas.status(libre);
  lineas.set(libre, "descripcion", descripcion);
  lineas.set_status(libre, estado);
}

// For example "6-01-002 Alquileres, 100.00 en el debe".
Text en_palabras(const DataStore& lineas, int fila, const Text& mascara) {
  const Value cuenta =
      f_cuenta_con_guiones(lineas.get(fila, "cuenta"), mascara) + " " + lineas.get(fila, "nombre_de_cuenta");
  const Number cantidad = coalesce(lineas.get(fila, "cantidad"), 0);
  return coalesce(cuenta, "Sin cuenta") + ", " + string(abs(cantidad), "#,##0.00") +
         (cantidad < 0 ? " en el haber" : " en el debe");
}

// Enters the missing amount into the current line. With a total of 100, debits of 60 and no credits, this is
// a debit of 40. Once the debits or the credits reach the total, it is the amount that balances the entry.
void aplicar_pendiente(DataWindow& lineas, const Number& total) {
  const int fila = lineas.row();
  const auto suma = [&](const char* lado) {
    return coalesce(lineas.get(1, Text("suma_") + lado), 0) - coalesce(lineas.get(fila, lado), 0);
  };
  const Number debe = suma("debe"), haber = suma("haber");
  const bool falta_el_total = debe < total && haber < total;
  const bool en_el_debe = falta_el_total ? debe >= haber : debe < haber;
  const Number pendiente = falta_el_total ? total - (en_el_debe ? debe : haber) : abs(debe - haber);
  if (pendiente == 0) return;
  lineas.set_column(en_el_debe ? "debe" : "haber");
  lineas.set_edit_text(string(pendiente));
  lineas.accept();
}

}  // namespace

LineaNueva w_ingreso_de_documento::wf_linea_nueva() const {
  const int ultima = dw_2.row_count();
  return {
      .idf_documento_contable = dw_1.get(1, "id_documento_contable"),
      .descripcion = coalesce(ultima > 0 ? dw_2.get(ultima, "descripcion") : dw_1.get(1, "descripcion"), ""),
      .marca_de_tiempo = is_marca_de_tiempo};
}

// Adds an empty line for the next account, if there is none yet. Doesn't move the cursor to this line,
// because the user may be clicking on another one.
void w_ingreso_de_documento::dw_2_getfocus() {
  if (documento.se_puede_cambiar()) linea_libre(dw_2, wf_linea_nueva());
}

// Moves the cursor to where the next account is typed: to the expense line if the user hasn't changed it yet,
// else to the empty line at the end. There he can type without looking, and overwrites nothing of his own.
void w_ingreso_de_documento::wf_seguir() {
  if (!documento.se_puede_cambiar()) return;
  const int gasto = total.fila_del_gasto_propuesto();
  dw_2.go_to(gasto > 0 ? gasto : linea_libre(dw_2, wf_linea_nueva()), "cuenta");
}

void w_ingreso_de_documento::wf_a_las_lineas() {
  dw_2.take_focus();
  wf_seguir();
}

// When the cursor leaves the header at either end, it goes to the lines and not to a button, which the next
// Enter would press. Only Shift+Tab leads to a button, but to the harmless one that opens the help.
void w_ingreso_de_documento::dw_1_passedon() {
  if (uo_botones.tiene_el_teclado() && is_key_down(Key::ShiftKey)) return wf_a_los_botones(dw_1);
  wf_a_las_lineas();
}

// A click on the headings or below the last line moves the cursor to where the next account is typed.
// Otherwise the next text would replace something in the current line.
void w_ingreso_de_documento::dw_2_clicked(int fila) {
  if (fila == 0) wf_seguir();
}

// Shows accounts with their new codes and names. What is being typed stays, and the lines count as unchanged.
void w_ingreso_de_documento::ue_catalogos_cambiados() {
  if (dw_2.row_count() == 0) return;
  std::map<Text, std::pair<Text, Text>> cuentas;
  Text id, cuenta, nombre;
  for (auto leidas = conexionbd.of_bd().cursor(
           "SELECT id_cuenta_contable, cuenta, nombre FROM cuentas_contables WHERE idf_empresa = :empresa",
           empresa.id());
       leidas.fetch(id, cuenta, nombre);)
    cuentas[id] = {cuenta, nombre};
  for (int fila = 1; fila <= dw_2.row_count(); ++fila) {
    const auto leida = cuentas.find(dw_2.get(fila, "cuenta_contable"));
    if (leida == cuentas.end()) continue;
    const auto& [codigo, llamada] = leida->second;
    const RowStatus estado = dw_2.status(fila);
    if (!dw_2.get(fila, "nombre_de_cuenta").same_as(llamada)) dw_2.set(fila, "nombre_de_cuenta", llamada);
    if (!dw_2.is_typing() && !dw_2.get(fila, "cuenta").same_as(codigo)) dw_2.set(fila, "cuenta", codigo);
    dw_2.set_status(fila, estado);
  }
}

// ---- keys

int w_ingreso_de_documento::dw_2_ue_tecla(int key, int flags) {
  const Text campo = dw_2.column_name();
  const bool es_cantidad = campo == "debe" || campo == "haber";
  // In a stored document, Enter doesn't leave an empty account field. A user who has forgotten F4 (new
  // document) passes the fields with Enter, and would add the amounts of his next document to this one.
  const bool espera =
      campo == "cuenta" && documento.esta_guardado() && !dw_2.is_typing() && espera_cuenta(dw_2, dw_2.row());
  switch (key) {
    case Key::Tab:
      if (flags != 0) return 0;
      [[fallthrough]];
    case Key::Enter:
      if (es_cantidad)
        wf_cantidad_terminada();
      else if (!espera)
        dw_2.next_field_round(DataWindow::Round::AllRows);
      return 1;
    case Key::F2:
      if (campo == "cuenta") post(*this, "ue_buscar_cuenta");
      return 1;
    case Key::F4:
      if (!wf_aceptar()) return 1;
      if (!wf_hay_cambios()) return on_key(key, flags);
      messagebox("Error", "Por favor grabe o elimine para poder agregar una fila");
      return 1;
    case Key::F5:
      if (es_cantidad && dw_2.accept() > 0 && documento.se_puede_cambiar())
        aplicar_pendiente(dw_2, documento.cantidad("valor"));
      return 1;
    case Key::F6: wf_a_los_botones(dw_2); return 1;
    default: return on_key(key, flags);
  }
}

// After an amount, the cursor goes to the account of the next line. Enter in the credit field of a line
// without an amount means that the entry is complete: the cursor returns to the header. In a stored document
// it stays in this line, because the next text would overwrite a stored field of the header.
void w_ingreso_de_documento::wf_cantidad_terminada() {
  const Text campo = dw_2.column_name();
  if (dw_2.accept() < 0) return;
  const int fila = dw_2.row();
  const bool sin_debe = dw_2.get(fila, "debe").is_null(), sin_haber = dw_2.get(fila, "haber").is_null();
  const bool sigue_el_haber = campo == "debe" && sin_debe;
  const bool esta_completo = campo == "haber" && sin_debe && sin_haber;
  if (esta_completo && !documento.esta_guardado())
    post(*this, "ue_enfocar");
  else if (esta_completo)
    dw_2.go_to(fila, "cuenta");
  else if (!sigue_el_haber && fila < dw_2.row_count())
    dw_2.go_to(fila + 1, "cuenta");
  else if (!sigue_el_haber && documento.se_puede_cambiar())
    dw_2.go_to(linea_libre(dw_2, wf_linea_nueva()), "cuenta");
  else
    dw_2.next_field_round(DataWindow::Round::AllRows);
}

void w_ingreso_de_documento::ue_buscar_cuenta() {
  if (!wf_exigir_que_se_pueda_cambiar() || !exigir_linea_nueva(dw_2, dw_2.row())) return;
  const Message elegida = open_window<ws_cuentas_contables>();
  if (elegida.text == "") return;
  dw_2.set_edit_text(elegida.text);
  if (dw_2.accept() < 0) return;
  // `accept()` has looked up the account by its code. If several accounts have this code, it has taken the
  // first one, but the user may have chosen another.
  const int fila = dw_2.row();
  if (const Text* id = elegida.as<Text>(); id && dw_2.get(fila, "cuenta_contable") != *id)
    poner_cuenta(dw_2, fila, {*id, elegida.text, f_nombre_cuenta_contable(*id)});
}

// ---- what is typed

int w_ingreso_de_documento::dw_2_itemchanged(int fila, Text campo, Text texto) {
  if (!wf_no_es_cuenta(dw_2, texto)) return refused_and_told;
  if (campo == "cuenta" && !aceptar_cuenta(dw_2, fila, trim(texto), empresa)) return refused_and_told;
  if (campo == "descripcion") repetir_en_la_linea_libre(dw_2, fila, texto);
  if (campo == "debe" || campo == "haber") {
    const Value cantidad = texto == "" ? Value() : Number(texto);
    const char* el_otro = campo == "debe" ? "haber" : "debe";
    // A line has a debit or a credit: clearing one field must not clear the amount in the other.
    if (cantidad.is_null() && !dw_2.get(fila, el_otro).is_null()) return 0;
    dw_2.set(fila, "cantidad", campo == "debe" ? cantidad : -cantidad);
    dw_2.set(fila, el_otro, null);
  }
  return 0;
}

// If the cursor is in the empty line at the end, nothing is deleted: the user has probably come from the
// header, and may mean another line.
void w_ingreso_de_documento::ue_eliminar_detalle() {
  if (!wf_exigir_documento() || !wf_exigir_que_se_pueda_cambiar()) return;
  const int fila = dw_2.row();
  if (fila == 0 || espera_cuenta(dw_2, fila))
    return void(messagebox("Borrar el detalle", "Vaya antes a la línea que desea borrar."));
  const Text cual = "\r\n\r\n" + en_palabras(dw_2, fila, empresa.mascara());
  const Text marca = coalesce(dw_2.get(fila, "marca_de_tiempo"), "");
  const bool es_de_ahora = marca == is_marca_de_tiempo;
  if (messagebox(es_de_ahora ? Text("Borrar el detalle") : "Advertencia de " + gs_nombre_programa,
                 (es_de_ahora ? "¿Está seguro que desea borrar el detalle contable?"
                              : "Este detalle contable fue ingresado en una sesión previa.  ¿Está seguro que "
                                "desea borrarlo?") +
                     cual,
                 icon::Question, button::SiNo, 2) != 1)
    return;
  if (total.eliminar_linea(fila)) wf_a_las_lineas();
}
