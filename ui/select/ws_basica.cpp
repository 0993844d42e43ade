// Lets the user choose a row by text, keys or mouse.
#include "ui/select/ws_basica.h"

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/messagebox.h"
#include "common/ventanas.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"
#include "runtime/window/services.h"
#include "ui/select/si_no_hay.h"

namespace {

constexpr int margen = 32, margen_vertical = 28;

}  // namespace

ws_basica::ws_basica(const Text& titulo, const char* lista, const std::vector<Name>& busca_en,
                     const char* responde, int ancho, int alto)
    : Window(Kind::Response, titulo, ancho, alto),
      sle_buscar(*this, "sle_buscar", {margen, 192, inner_width() - 2 * margen, 72}),
      dw_1(*this, "dw_1", lista,
           {margen, 272, inner_width() - 2 * margen, inner_height() - 272 - margen_vertical}),
      busca_en_(busca_en),
      responde_(responde) {
  sle_buscar.setEnabled(!busca_en.empty());
  if (!busca_en.empty()) dw_1.setFocusPolicy(Qt::TabFocus);  // a click leaves the focus in the search field
}

void ws_basica::uo_1_constructor() {
  uo_1.of_activar_boton(1, "Custom038!", "", "ue_seleccionar", "Seleccionar,Seleccionar el actual");
}

void ws_basica::dw_1_constructor() { dw_1.set_transaction(conexionbd.of_bd()); }

void ws_basica::on_open() {
  const bool esta_vacia = wf_recuperar(message().text) == 0;
  if (const Text falta = wf_si_no_hay(); esta_vacia && falta != "") {
    messagebox("Restricción del sistema", gs_id_empresa == "" ? Text(si_no_hay::empresa) : falta);
    return void(close_window());
  }
  propuesta_ = wf_primera_eleccion();
  wf_seleccionar(propuesta_);
  if (busca_en_.empty())
    dw_1.take_focus();
  else
    sle_buscar.take_focus();
}

int ws_basica::wf_recuperar(const Text&) { return dw_1.retrieve(gs_id_empresa); }

// ---- the choice

// Marks only the chosen row and shows it, so that the user sees which one will be returned.
void ws_basica::wf_seleccionar(int fila) {
  dw_1.select(0, false);
  if (fila > 0) {
    dw_1.select(fila, true);
    dw_1.set_row(fila);
  }
  wf_cambiar_retorno(fila);
}

Message ws_basica::wf_respuesta() const { return coalesce(stringretorno, ""); }

// If the typed text finds no row, the window says so and stays open. Otherwise the user would believe that a
// row was chosen, but the caller would keep its former value.
void ws_basica::ue_seleccionar() {
  const Text buscado = sle_buscar.text();
  if (dw_1.first_selected() > 0 || buscado == "") return void(close_with(wf_respuesta()));
  messagebox("Restricción del sistema", wf_por_que_no(buscado));
  sle_buscar.take_focus();
  sle_buscar.selectAll();  // so the next text replaces it
}

void ws_basica::wf_desplazar(int registros) {
  const int fila = dw_1.first_selected() + registros;
  if (fila >= 1 && fila <= dw_1.row_count()) wf_seleccionar(fila);
}

void ws_basica::sle_buscar_changed() {
  const Text buscado = sle_buscar.text();
  const int fila = wf_buscar(buscado);
  wf_seleccionar(trim(buscado) == "" ? propuesta_ : fila);
}

Text ws_basica::wf_por_que_no(const Text& buscado) {
  return "No encuentro \"" + buscado + "\" en la lista." +
         (ib_escapeactivado ? " Con Esc se sale sin elegir nada." : "");
}

// ---- keys and pointer

int ws_basica::sle_buscar_key(int key) {
  if (key == Key::Home || key == Key::End) return 0;  // these keys move the cursor in the typed text
  if (key != Key::Esc) return wf_tecla(key);
  if (ib_escapeactivado) post(*this, "ue_cerrar");
  return 1;
}

// Scrolling by pages doesn't change the chosen row.
int ws_basica::wf_tecla(int key) {
  const int primera = dw_1.first_row_on_page(), ultima = dw_1.last_row_on_page();
  switch (key) {
    case Key::Up: wf_desplazar(-1); return 1;
    case Key::Down: wf_desplazar(1); return 1;
    case Key::PageUp: dw_1.scroll_to_row(std::max(1, 2 * primera - ultima)); return 1;
    case Key::PageDown: dw_1.scroll_to_row(std::min(dw_1.row_count(), 2 * ultima - primera)); return 1;
    case Key::Home: dw_1.scroll_to_row(1); return 1;
    case Key::End: dw_1.scroll_to_row(dw_1.row_count()); return 1;
    case Key::Enter: post(*this, "ue_seleccionar"); return 1;
    default: return 0;
  }
}

void ws_basica::dw_1_clicked(int fila) {
  if (fila > 0) wf_seleccionar(fila);
  sle_buscar.take_focus();  // so that the user can go on typing
}

void ws_basica::dw_1_doubleclicked(int fila) {
  if (is_key_down(Key::ShiftKey)) return mostrar_definicion();
  if (fila == 0) return;
  wf_seleccionar(fila);
  ue_seleccionar();
}

// ---- for developers

void ws_basica::on_doubleclicked() { mostrar_clase(*this); }

void ws_basica::mostrar_definicion() {
  const Definition& definicion = dw_1.definition();
  if (!is_key_down(Key::CtrlKey)) {
    messagebox("Reporte ", "[" + Text(definicion.name) + "]");
    copy_to_clipboard(definicion.name);
  } else if (!definicion.select.isEmpty() &&
             messagebox("Sentencia SQL", "¿Desea guardarla en el portapapeles?", icon::Question,
                        button::SiNo) == 1) {
    copy_to_clipboard(definicion.select);
  }
}
