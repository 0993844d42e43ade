// The look of the journal editor: fields close up over those that a document doesn't use, names and
// descriptions take the width that the sheet has, and the lines the height that the header leaves.
#include <map>

#include "journal/w_documentos_contables.h"

namespace {

// From left to right, as designed.
using Fila = std::vector<const DrawingObject*>;

constexpr int margen = 24, entre_campos = 88, entre_montos = 64;
constexpr int borde = 2098;         // of the fields; right of it stand the amounts for the VAT books
constexpr int ancho_minimo = 2967;  // of what is designed
constexpr int barra_de_scroll = 100;
constexpr const char* elasticos[] = {"compute_estado", "compute_nit", "librado",
                                     "descripcion",    "comentario",  "nombre"};

const std::vector<DrawingObject>& diseno(const DataStore& dw) {
  return Definition::named(dw.definition().name)->objects;
}

int derecha(const DrawingObject& objeto) { return objeto.x + objeto.width; }

// The visible objects of a row side by side; the elastic one takes what is left up to `limite`.
void juntar(DataStore& forma, const Fila& fila, const Fila& visibles, int y, int limite) {
  std::vector<QRect> lugares;
  int x = 0;
  for (std::size_t i = 0; i < visibles.size(); ++i) {
    const DrawingObject& objeto = *visibles[i];
    const auto anterior = std::ranges::find(fila, &objeto) - 1;
    // The first label and the first field stand below those of the other rows.
    x = i < 2 ? fila[i]->x : x + objeto.x - derecha(**anterior);
    lugares.emplace_back(x, y, objeto.width, objeto.height);
    x += objeto.width;
  }
  int sobra = limite - x, corrimiento = 0;
  for (std::size_t i = 0; i < visibles.size(); ++i) {
    QRect& lugar = lugares[i];
    lugar.translate(corrimiento, 0);
    if (std::ranges::any_of(elasticos, [&](const char* campo) { return visibles[i]->name == campo; })) {
      lugar.setWidth(lugar.width() + sobra);
      corrimiento += std::exchange(sobra, 0);
    }
    forma.object(visibles[i]->name).set_place(lugar);
  }
}

// The height that the header then needs.
int acomodar_encabezado(DataStore& forma, int extra) {
  std::map<int, Fila> campos, montos;
  for (const DrawingObject& objeto : diseno(forma))
    if (objeto.x > 0) (objeto.x < borde ? campos : montos)[objeto.y].push_back(&objeto);

  const auto visibles = [&](const Fila& fila) {
    Fila visibles;
    for (const DrawingObject* objeto : fila)
      if (forma.object(objeto->name)->visible.of(forma.context(forma.row())).is_true())
        visibles.push_back(objeto);
    const bool hay_campo = std::ranges::any_of(
        visibles, [](const DrawingObject* objeto) { return objeto->kind == DrawingObject::Kind::Column; });
    return hay_campo ? visibles : Fila();
  };
  int debajo = margen, debajo_de_montos = margen;
  for (const auto& [y, fila] : campos)
    if (const Fila vistos = visibles(fila); !vistos.empty()) {
      juntar(forma, fila, vistos, debajo, borde + extra);
      debajo += entre_campos;
    }
  for (const auto& [y, fila] : montos)
    if (const Fila vistos = visibles(fila); !vistos.empty()) {
      for (const DrawingObject* objeto : vistos)
        forma.object(objeto->name)
            .set_place({objeto->x + extra, debajo_de_montos, objeto->width, objeto->height});
      debajo_de_montos += entre_montos;
    }
  const int alto = std::max(debajo, debajo_de_montos);
  forma.object("r_color_del_documento_izq").set_place({0, 0, 55, alto});
  forma.set_band_height(Band::Detail, alto);
  return alto;
}

// A third of the extra width goes to the account's name, the rest to the description.
void acomodar_lineas(DataStore& lineas, int extra) {
  const auto corrido = [extra](int x) {
    constexpr int en_el_nombre = 1200, en_la_descripcion = 2100;
    return x + (x > en_el_nombre ? extra / 3 : 0) + (x > en_la_descripcion ? extra - extra / 3 : 0);
  };
  for (const DrawingObject& objeto : diseno(lineas)) {
    const int x = corrido(objeto.x);
    lineas.object(objeto.name).set_place({x, objeto.y, corrido(derecha(objeto)) - x, objeto.height});
  }
}

}  // namespace

void w_documentos_contables::wf_acomodar() {
  const int lado = dw_1.place().x, pie = st_teclas.place().height;
  const int ancho = inner_width() - 2 * lado;
  const int extra = std::max(0, ancho - barra_de_scroll - ancho_minimo);
  dw_1.resize_to(ancho, acomodar_encabezado(dw_1, extra) + 16);
  acomodar_lineas(dw_2, extra);
  const int debajo = dw_1.place().y + dw_1.place().height + 8;
  dw_2.set_place({lado, debajo, ancho, inner_height() - debajo - pie - 16});
  st_teclas.set_place({lado, inner_height() - pie - 8, ancho, pie});
}

void w_documentos_contables::wf_mostrar_documento() {
  wf_proteger_detalles();
  wf_acomodar();
}
