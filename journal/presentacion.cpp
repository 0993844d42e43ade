// The look of the journal editor: its fields open as the type of the document says, and close up over those
// that aren't used; names and descriptions take the width that the sheet has, and the lines the height that
// the header leaves.
#include <algorithm>
#include <map>

#include "app/conexiones.h"
#include "common/codigos_de_documentos.h"
#include "journal/w_base_documento.h"
#include "runtime/values/functions.h"

namespace {

constexpr int blanco = 16777215;
constexpr int celeste = 16776960;  // F2 finds or divides what stands there

// The fields that a type opens or locks, with `usa_` and `requiere_` before their names, and what stands in
// an empty one.
constexpr struct {
  const char *campo, *vacio = "''";
} campos[] = {{"fecha"},
              {"nit"},
              {"serie"},
              {"numero"},
              {"referencia"},
              {"librado"},
              {"descripcion"},
              {"valor", "0"},
              {"comentario"},
              {"retencion_isr", "0"},
              {"tasa_de_cambio", "1"},
              {"nombre"},
              {"sucursal"}};
// What only matters where there is VAT.
constexpr const char* campos_de_iva[] = {"bienes",        "servicios",     "combustibles",
                                         "importaciones", "exportaciones", "otros_impuestos"};

constexpr struct {
  const char* campo;
  int abierto;  // its colour while one may type there
} campos_de_lineas[] = {{"descripcion", blanco}, {"debe", 11862015}, {"haber", blanco}};

constexpr int margen = 24, entre_objetos = 36;
constexpr int borde = 2098;         // of the fields; right of it stand the amounts for the VAT books
constexpr int ancho_minimo = 3067;  // for what is designed and a scroll bar
constexpr const char* elasticos[] = {"compute_estado", "compute_nit", "librado",
                                     "descripcion",    "comentario",  "nombre"};

const std::vector<DrawingObject>& diseno(const DataStore& dw) {
  return Definition::named(dw.definition().name)->objects;
}

// What stands side by side, as designed, and these rows by their designed height.
using Fila = std::vector<const DrawingObject*>;
using Filas = std::map<int, Fila>;

// Empty when no field is left.
Fila visibles(DataStore& forma, const Fila& fila) {
  Fila visibles;
  bool hay_campo = false;
  for (const DrawingObject* objeto : fila)
    if (forma.object(objeto->name)->visible.of(forma.context(forma.row())).is_true()) {
      visibles.push_back(objeto);
      hay_campo |= objeto->kind == DrawingObject::Kind::Column;
    }
  return hay_campo ? visibles : Fila();
}

// Where rows may stand: how much further right than designed, up to where, and how far below each other.
struct Espacio {
  int corrimiento, limite, paso;
};

// The elastic object takes what the others leave.
void juntar(DataStore& forma, const Fila& fila, const Fila& visibles, int y, const Espacio& espacio) {
  // The first label and the first field stand below those of the other rows.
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
    forma.object(objeto.name).set_place({x, y, ancho, objeto.height});
    fin = x + ancho;
  }
}

// Rows without a field leave no gap. Gives the height of all.
int apilar(DataStore& forma, const Filas& filas, const Espacio& espacio) {
  int y = margen;
  for (const auto& [disenada, fila] : filas)
    if (const Fila vistos = visibles(forma, fila); !vistos.empty()) {
      juntar(forma, fila, vistos, y, espacio);
      y += espacio.paso;
    }
  return y;
}

int acomodar_encabezado(DataStore& forma, int extra) {
  Filas campos, montos;
  for (const DrawingObject& objeto : diseno(forma)) {
    if (objeto.x > 0) (objeto.x < borde ? campos : montos)[objeto.y].push_back(&objeto);
    // One that isn't seen would stay as wide as the sheet has been, and bring a scroll bar.
    forma.object(objeto.name).set_place({objeto.x, objeto.y, objeto.width, objeto.height});
  }
  const int alto = std::max(apilar(forma, campos, {0, borde + extra, 88}),
                            apilar(forma, montos, {extra, ancho_minimo + extra, 64}));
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
    lineas.object(objeto.name).set_place({x, objeto.y, corrido(objeto.x + objeto.width) - x, objeto.height});
  }
}

}  // namespace

w_base_documento::w_base_documento() : w_ruzavoz_basesheet("Operación del mes", 3255, 2616) {
  ii_help_topic_id = 17;
  for (DataStore* lista : {static_cast<DataStore*>(&dw_1), static_cast<DataStore*>(&dw_2), &tipo})
    lista->set_transaction(conexionbd.of_bd());
  dw_1.set_colour(gl_color_master_documentos);
  dw_2.set_colour(gl_color_detalle_documentos);
  dw_2.column("cuenta").set_mask(gs_mascara_empresa);
  dw_2.column("cuenta").set_background(
      QString("if(isrownew(),%1,%2)").arg(celeste).arg(gl_color_detalle_documentos));
  st_teclas.set_background(gl_color_detalle_documentos);
  st_teclas.set_text(
      "[F4] Agregar registro    [F5] Asignar valor por aplicar    [F7] Aplicar plantilla    "
      "[F9] Cambiar tipo de documento    [F11] Grabar");
}

// Fields that the type leaves out are seen only where a document has something there. The others open for
// what it lets one change, as long as the document is neither annulled nor reversed.
bool w_base_documento::wf_ajustar_documento(const Text& as_id_documento) {
  DataStore elegido("d_tipo_de_documento");  // the former one stays when this one can't be read
  elegido.set_transaction(conexionbd.of_bd());
  const int leidos = elegido.retrieve(as_id_documento, null, null);
  if (leidos == 0) messagebox("Error", "El tipo de documento ya no existe.");
  if (leidos < 1) return false;
  tipo.reset();
  elegido.copy_rows(1, 1, tipo, 0);
  is_documento = as_id_documento;
  const int fondo = gl_color_master_documentos;
  const bool hay_iva = tipo.get(1, "forma_que_afecta_iva") != forma::SinIva;
  for (const auto& [nombre, vacio] : campos) {
    const QString campo = nombre;
    const Text modo = tipo.get(1, "usa_" + campo);
    const bool con_busqueda = campo == "nit" || (campo == "valor" && hay_iva);
    const QString abierto = modo == "0" ? "0"
                                        : "estado_del_documento = '1' and isnull(idf_documento_anulacion)" +
                                              QString(modo == "1" ? " and isrownew()" : "");
    const QString visible = modo == "0" ? QString("if(isnull(%1) or %1 = %2,0,1)").arg(campo, vacio) : "1";
    dw_1.column(campo)
        .set_protect("if(" + abierto + ",0,1)")
        .set_background(QString("if(%1,%2,%3)").arg(abierto).arg(con_busqueda ? celeste : blanco).arg(fondo))
        .set_required(tipo.get(1, "requiere_" + campo) == "S")
        .set_visible(visible);
    dw_1.object("t_" + campo).set_visible(visible);
  }
  for (const QString campo : campos_de_iva) {
    dw_1.column(campo).set_visible(int(hay_iva));
    dw_1.object("t_" + campo).set_visible(int(hay_iva));
  }
  dw_1.object("r_color_del_documento_izq").set_background(tipo.get(1, "color_rgb"));
  st_color_documento.set_background(tipo.get(1, "color_rgb"));
  st_nombre_documento.set_text(tipo.get(1, "nombre"));
  wf_titular();
  wf_mostrar_documento();
  return true;
}

void w_base_documento::wf_acomodar() {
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

// Locked fields look like the paper that they stand on.
void w_base_documento::wf_mostrar_documento() {
  const bool se_puede = wf_se_puede_cambiar();
  for (const auto& [campo, abierto] : campos_de_lineas)
    dw_2.column(campo)
        .set_protect(int(!se_puede))
        .set_background(se_puede ? abierto : gl_color_detalle_documentos);
  dw_2.column("cuenta").set_protect(int(!se_puede));
  wf_acomodar();
}

void w_base_documento::ue_cambio_de_empresa() {
  empresa.actualizar();
  dw_2.column("cuenta").set_mask(empresa.mascara());
  wf_titular();
}

// While it can't be changed, the sheet tells whose documents it shows.
void w_base_documento::wf_titular() {
  const Value titulo = tipo.get(1, "abreviatura") + " " + string(idate_periodo_mes, "mm/yyyy") + " (" +
                       is_periodo_nombre + ")";
  set_title(empresa.es_la_actual() ? titulo : titulo + " " + empresa.nombre());
}
