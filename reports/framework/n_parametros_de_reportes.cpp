// The questions and answers of a report.
#include "reports/framework/n_parametros_de_reportes.h"

namespace {

// Whether the dialog can propose this answer. An answer from another company may be missing in this company's
// drop-down list: a month, or a level that its chart lacks.
bool se_ofrece(DataStore& forma, const Name& campo, const Value& valor) {
  if (valor.is_null() || valor == "") return false;
  const DataStore::Item columna = forma.column(campo);
  if (!columna.exists()) return true;
  const EditStyle& edicion = columna->edit;
  if (edicion.kind == EditStyle::Kind::DropDown)
    return forma.child(campo).find(edicion.data_column, valor) > 0;
  if (edicion.kind != EditStyle::Kind::List) return true;
  return std::ranges::any_of(*edicion.codes, [&](const Code& entrada) { return entrada.stored == valor; });
}

}  // namespace

void n_parametros_de_reportes::of_agregar_parametro(const char* campo, const Value& respuesta_ofrecida,
                                                    const char* titulo) {
  parametros_.push_back({campo, respuesta_ofrecida, titulo, null});
}

Value n_parametros_de_reportes::of_valor_de_campo(int indice) const {
  return indice < 1 || indice > int(parametros_.size()) ? null
                                                        : parametros_[std::size_t(indice - 1)].respuesta;
}

bool n_parametros_de_reportes::of_pide(const Name& campo) const {
  return std::ranges::any_of(parametros_,
                             [&](const Parametro& parametro) { return Name(parametro.campo) == campo; });
}

bool n_parametros_de_reportes::of_ofrece(const Name& campo) const {
  return std::ranges::any_of(parametros_, [&](const Parametro& parametro) {
    return Name(parametro.campo) == campo && !parametro.ofrecido.is_null() && parametro.ofrecido != "";
  });
}

void n_parametros_de_reportes::of_ajustar_parametros(DataStore& forma) const {
  const auto se_pide = [this](const Definition::Column& columna) { return of_pide(columna.name); };
  const Definition definicion = forma.definition();
  for (const Definition::Column& columna : definicion.columns)
    if (forma.column(columna.name).exists() && !se_pide(columna))
      forma.column(columna.name).set_protect(1).set_visible(0);
  // A name beside a code is hidden together with the code.
  for (const DrawingObject& objeto : definicion.objects)
    if (objeto.kind == DrawingObject::Kind::Compute &&
        std::ranges::none_of(definicion.columns_behind(objeto.expression),
                             [&](int columna) { return se_pide(definicion.columns[std::size_t(columna)]); }))
      forma.object(objeto.name).set_visible(0);

  for (const Parametro& parametro : parametros_) {
    if (DataStore::Item titulo = forma.object(Text("t_") + parametro.campo); titulo.exists()) {
      titulo.set_weight(700).set_colour(0);
      if (parametro.titulo) titulo.set_text(parametro.titulo);
    }
    if (se_ofrece(forma, parametro.campo, parametro.ofrecido))
      forma.column(parametro.campo).set_initial(parametro.ofrecido);
  }
}

// Returns an answer in words. Most answers are clear without the field's title, such as "Mayo de 2024". The
// title is added to numbers ("Folio inicial 1"), and to fields that have another title in this report.
QString n_parametros_de_reportes::en_palabras(const DataStore& forma, const Parametro& parametro) {
  const Definition& definicion = forma.definition();
  const int lugar = definicion.object_index(parametro.campo);
  if (lugar < 0) return "";  // the form lacks this field
  const DrawingObject& campo = definicion.objects[std::size_t(lugar)];
  const QString titulo = definicion.title_of(parametro.campo);
  if (campo.edit.kind == EditStyle::Kind::CheckBox) return parametro.respuesta == "S" ? titulo : "";
  const QString leido = forma.shown_text(1, campo);
  const bool es_cifra = parametro.respuesta.is_number() && !campo.edit.has_list();
  return es_cifra || parametro.titulo ? titulo + " " + leido : leido;
}

void n_parametros_de_reportes::of_extraer_datos(const DataStore& forma) {
  QStringList partes;
  QString anterior;
  for (Parametro& parametro : parametros_) {
    parametro.respuesta = forma.get(1, parametro.campo);
    const QString dicho = en_palabras(forma, parametro);
    // Both ends of a range, such as "cuenta_inicial" and "cuenta_final", become one part: "1101 a 1203".
    const QString tema = QString(parametro.campo).section(u'_', 0, 0);
    if (tema != std::exchange(anterior, tema))
      partes << dicho;
    else if (partes.last() != dicho)
      partes.last() += " a " + dicho;
  }
  partes.removeAll(QString());
  is_respuestas = partes.join(", ");
}
