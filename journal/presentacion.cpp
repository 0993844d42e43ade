// The layout of the journal editor: fields that a document doesn't use leave no gaps, names and descriptions
// grow with the sheet's width, and the lines get the height that the header leaves.
#include <algorithm>
#include <map>

#include "journal/w_ingreso_de_documento.h"
#include "runtime/values/functions.h"

namespace {

constexpr int margen = 24, entre_objetos = 36;
constexpr int borde = 2098;         // where the fields end, and the amounts for the VAT books begin
constexpr int ancho_minimo = 3067;  // the width in the design, with a scroll bar
constexpr const char* elasticos[] = {"compute_estado", "compute_nit", "librado",
                                     "descripcion",    "comentario",  "nombre"};

const std::vector<DrawingObject>& diseno(const DataStore& dw) {
  return Definition::named(dw.definition().name)->objects;
}

// `Fila`: the objects of one row. `Filas`: all rows, by their vertical position in the design.
using Fila = std::vector<const DrawingObject*>;
using Filas = std::map<int, Fila>;

// The visible objects of a row; none if there is no field among them.
Fila visibles(DataStore& encabezado, const Fila& fila) {
  Fila visibles;
  bool hay_campo = false;
  for (const DrawingObject* objeto : fila)
    if (encabezado.object(objeto->name)->visible.of(encabezado.context(encabezado.row())).is_true()) {
      visibles.push_back(objeto);
      hay_campo |= objeto->kind == DrawingObject::Kind::Column;
    }
  return hay_campo ? visibles : Fila();
}

// The space for rows: how far they move to the right of their designed place, where they end, and the
// distance from one row to the next.
struct Espacio {
  int corrimiento, limite, paso;
};

// Places the visible objects of a row. The one that is listed in `elasticos` gets the width that the others
// leave.
void juntar(DataStore& encabezado, const Fila& fila, const Fila& visibles, int y, const Espacio& espacio) {
  // The first label and the first field stay in line with those of the other rows.
  const auto lugar = [&](std::size_t i, int fin) {
    return i < 2 ? fila[i]->x + espacio.corrimiento : fin + entre_objetos;
  };
  int fin = 0;
  for (std::size_t i = 0; i < visibles.size(); ++i) fin = lugar(i, fin) + visibles[i]->width;
  int sobra = espacio.limite - std::exchange(fin, 0);
  for (std::size_t i = 0; i < visibles.size(); ++i) {
    const DrawingObject& objeto = *visibles[i];
    const bool crece = std::ranges::find(elasticos, objeto.name) != std::end(elasticos);
    const int x = lugar(i, fin), ancho = objeto.width + (crece ? std::exchange(sobra, 0) : 0);
    encabezado.object(objeto.name).set_place({x, y, ancho, objeto.height});
    fin = x + ancho;
  }
}

// Places the rows below each other, without gaps for rows that have no visible field. Returns their total
// height.
int apilar(DataStore& encabezado, const Filas& filas, const Espacio& espacio) {
  int y = margen;
  for (const auto& [disenada, fila] : filas)
    if (const Fila vistos = visibles(encabezado, fila); !vistos.empty()) {
      juntar(encabezado, fila, vistos, y, espacio);
      y += espacio.paso;
    }
  return y;
}

int acomodar_encabezado(DataStore& encabezado, int extra) {
  Filas izquierda, derecha;
  for (const DrawingObject& objeto : diseno(encabezado)) {
    if (objeto.x > 0) (objeto.x < borde ? izquierda : derecha)[objeto.y].push_back(&objeto);
    // Hidden objects return to their designed place, too. Otherwise they would stay as wide as the sheet once
    // was, and cause a scroll bar.
    encabezado.object(objeto.name).set_place({objeto.x, objeto.y, objeto.width, objeto.height});
  }
  const int alto = std::max(apilar(encabezado, izquierda, {0, borde + extra, 88}),
                            apilar(encabezado, derecha, {extra, ancho_minimo + extra, 64}));
  encabezado.object("r_color_del_documento_izq").set_place({0, 0, 55, alto});
  encabezado.set_band_height(Band::Detail, alto);
  return alto;
}

// If the sheet is wider than designed, a third of the extra width goes to the account's name, the rest to the
// description.
void acomodar_lineas(DataStore& lineas, int extra) {
  const auto corrido = [extra](int x) {
    constexpr int en_el_nombre = 1200, en_la_descripcion = 2100;
    return x + (x > en_el_nombre ? extra / 3 : 0) + (x > en_la_descripcion ? extra - extra / 3 : 0);
  };
  for (const DrawingObject& objeto : diseno(lineas)) {
    const int x = corrido(objeto.x);
    lineas.object(objeto.name).set_place({x, objeto.y, corrido(objeto.x + objeto.width) - x, objeto.height});
  }
}

}  // namespace

void w_ingreso_de_documento::wf_acomodar() {
  const int lado = dw_1.place().x, pie = st_teclas.place().height;
  const int ancho = inner_width() - 2 * lado;
  const int extra = std::max(0, ancho - ancho_minimo);
  const Place nombre = st_nombre_documento.place();
  st_nombre_documento.resize_to(lado + ancho - nombre.x, nombre.height);
  dw_1.resize_to(ancho, acomodar_encabezado(dw_1, extra) + 16);
  acomodar_lineas(dw_2, extra);
  const int debajo = dw_1.place().y + dw_1.place().height + 8;
  dw_2.set_place({lado, debajo, ancho, inner_height() - debajo - pie - 16});
  st_teclas.set_place({lado, inner_height() - pie - 8, ancho, pie});
}
