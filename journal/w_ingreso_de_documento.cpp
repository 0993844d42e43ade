// The state of the sheet, and which fields the document's type opens or locks.
#include "journal/w_ingreso_de_documento.h"

#include "app/conexiones.h"
#include "common/documentos.h"
#include "runtime/values/functions.h"
#include "runtime/window/keys.h"

namespace {

constexpr int blanco = 16777215;
constexpr int celeste = 16776960;  // the colour of fields in which F2 opens a list or a dialog

// The fields that a document type opens or locks. Its settings for them are called `usa_...` and
// `requiere_...`. `vacio` is what an empty field holds, besides null.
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
// Fields that are only shown if the type has VAT.
constexpr const char* campos_de_iva[] = {"bienes",        "servicios",     "combustibles",
                                         "importaciones", "exportaciones", "otros_impuestos"};

constexpr struct {
  const char* campo;
  int abierto;  // the field's colour while it can be changed
} campos_de_lineas[] = {{"descripcion", blanco}, {"debe", 11862015}, {"haber", blanco}};

}  // namespace

w_ingreso_de_documento::w_ingreso_de_documento() : w_ruzavoz_basesheet("Operación del mes", 3255, 2616) {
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
      "[F4] Agregar registro    [F5] Llegar al valor, o cuadrar    [F7] Aplicar plantilla    "
      "[F9] Cambiar tipo de documento    [F11] Grabar");
}

// A field that the type doesn't use is only visible if the document has something in it. All other fields can
// be changed as far as the type allows it, unless the document is annulled, reversed or a reversal.
bool w_ingreso_de_documento::wf_ajustar_documento(const Text& as_id_documento) {
  DataStore elegido("d_tipo_de_documento");  // if this type can't be read, the former one stays
  if (!leer_tipo(elegido, as_id_documento)) return false;
  tipo.reset();
  elegido.copy_rows(1, 1, tipo, 0);
  is_documento = as_id_documento;
  const int fondo = gl_color_master_documentos;
  const bool hay_iva = documento.lleva_iva();
  for (const auto& [nombre, vacio] : campos) {
    const QString campo = nombre;
    const Text modo = documento.del_tipo("usa_" + campo);
    const bool con_busqueda = campo == "nit" || (campo == "valor" && hay_iva);
    const QString abierto = modo == "0" ? "0"
                                        : "estado_del_documento = '1' and isnull(idf_documento_anulacion)" +
                                              QString(modo == "1" ? " and isrownew()" : "");
    const QString visible = modo == "0" ? QString("if(isnull(%1) or %1 = %2,0,1)").arg(campo, vacio) : "1";
    dw_1.column(campo)
        .set_protect("if(" + abierto + ",0,1)")
        .set_background(QString("if(%1,%2,%3)").arg(abierto).arg(con_busqueda ? celeste : blanco).arg(fondo))
        .set_visible(visible);
    dw_1.object("t_" + campo).set_visible(visible);
  }
  for (const QString campo : campos_de_iva) {
    dw_1.column(campo).set_visible(int(hay_iva));
    dw_1.object("t_" + campo).set_visible(int(hay_iva));
  }
  dw_1.object("r_color_del_documento_izq").set_background(documento.del_tipo("color_rgb"));
  st_color_documento.set_background(documento.del_tipo("color_rgb"));
  st_nombre_documento.set_text(documento.del_tipo("nombre"));
  wf_titular();
  wf_mostrar_documento();
  return true;
}

// Locked fields get the background colour of the list, so that they don't look like fields for typing.
int w_ingreso_de_documento::wf_proteger_campo(DataWindow& adw, const Name& as_campo) {
  adw.column(as_campo).set_protect(1).set_background(adw.colour());
  return 1;
}

int w_ingreso_de_documento::wf_desproteger_solo_en_nuevos(DataWindow& adw, const Name& as_campo) {
  adw.column(as_campo)
      .set_protect("if(isrownew(),0,1)")
      .set_background(QString("if(isrownew(),%1,%2)").arg(blanco).arg(adw.colour()));
  return 1;
}

void w_ingreso_de_documento::wf_mostrar_documento() {
  const bool se_puede = documento.se_puede_cambiar();
  for (const auto& [campo, abierto] : campos_de_lineas)
    dw_2.column(campo)
        .set_protect(int(!se_puede))
        .set_background(se_puede ? abierto : gl_color_detalle_documentos);
  dw_2.column("cuenta").set_protect(int(!se_puede));
  wf_acomodar();
}

void w_ingreso_de_documento::ue_cambio_de_empresa() {
  empresa.actualizar();
  dw_2.column("cuenta").set_mask(empresa.mascara());
  wf_titular();
}

// If another company is the current one, the documents can't be changed, and the title names the company to
// which they belong.
void w_ingreso_de_documento::wf_titular() {
  const Value titulo =
      documento.del_tipo("abreviatura") + " " + string(mes.inicio, "mm/yyyy") + " (" + mes.nombre + ")";
  set_title(empresa.es_la_actual() ? titulo : titulo + " " + empresa.nombre());
}

// ---- the button bar, without the mouse

// Begins with "Recuperar", the first button that has no key of its own.
void w_ingreso_de_documento::wf_a_los_botones(DataWindow& de) { uo_botones.of_tomar_teclado(de, 2); }

bool w_ingreso_de_documento::wf_de_los_botones(int key) {
  const bool es_texto = key >= '0' && key < Key::F1;
  if ((!es_texto && key != Key::Esc) || !uo_botones.of_devolver_teclado()) return false;
  if (es_texto) no_se_ingresa("El cursor estaba en los botones, y ya está otra vez en el documento.");
  return true;
}

// ---- the document that is shown

bool w_ingreso_de_documento::wf_exigir_documento() const {
  if (documento.existe()) return true;
  messagebox("Mensaje",
             "No hay ningún documento abierto. F4 comienza uno nuevo, y Recuperar abre uno ya salvado.");
  return false;
}

Text w_ingreso_de_documento::wf_en_palabras() const {
  return documento_en_palabras({.tipo = documento.del_tipo("nombre"),
                                .serie = documento.original("serie"),
                                .numero = documento.original("numero"),
                                .asiento = documento.original("secuencia"),
                                .fecha = documento.original("fecha"),
                                .nombre = documento.original("nombre"),
                                .razon_social = documento.original("nit"),
                                .librado = documento.original("librado"),
                                .descripcion = documento.original("descripcion"),
                                .valor = documento.original("valor"),
                                .debe = dw_2.get(1, "suma_debe"),
                                .estado = documento.original("estado_del_documento")});
}

bool w_ingreso_de_documento::wf_exigir_que_se_pueda_cambiar() const {
  if (!empresa.exigir_que_sea_la_actual()) return false;
  if (documento.se_puede_cambiar()) return true;
  messagebox("Restricción del sistema", "Este documento ya no se puede cambiar. F4 comienza uno nuevo.");
  return false;
}

bool w_ingreso_de_documento::wf_hay_cambios() const {
  return dw_1.is_typing() || dw_2.is_typing() ||
         dw_1.modified_count() + dw_2.modified_count() + dw_1.deleted_count() + dw_2.deleted_count() > 0;
}
