// The questions that a report asks the user before it is retrieved, and then his answers in the same order.
// Each question is a column of the form dp_basica, with a proposed answer.
#pragma once

#include <vector>

#include "runtime/datawindow/store.h"

class n_parametros_de_reportes {
 public:
  explicit n_parametros_de_reportes(const Text& titulo, bool es_de_cada_mes = false)
      : is_titulo(titulo), ib_es_de_cada_mes(es_de_cada_mes) {}

  // Adds a question. If `respuesta_ofrecida` is empty or null, the dialog proposes the form's default.
  // `titulo` replaces the field's title if the field means something else in this report.
  void of_agregar_parametro(const char* campo, const Value& respuesta_ofrecida, const char* titulo = nullptr);
  const Text& of_titulo_del_reporte() const { return is_titulo; }
  void of_titulo_del_reporte(const Text& as_titulo) { is_titulo = as_titulo; }
  // The answer to question `indice`, counted from 1; null if there is none.
  Value of_valor_de_campo(int indice) const;
  // All answers as the user reads them: "Central, Mayo de 2024, Folio inicial 1".
  const Text& of_respuestas_en_palabras() const { return is_respuestas; }
  bool of_pide(const Name& campo) const;
  bool of_ofrece(const Name& campo) const;  // whether the report proposes an answer, such as its last one
  bool of_es_de_cada_mes() const { return ib_es_de_cada_mes; }
  void of_cancelar() { ib_cancelo = true; }
  bool of_usuario_cancelo() const { return ib_cancelo; }

  // Prepares the dialog's form: hides the fields that the report doesn't ask for, leaving their titles in
  // grey, and fills in the proposed answers.
  void of_ajustar_parametros(DataStore& forma) const;
  void of_extraer_datos(const DataStore& forma);

 private:
  struct Parametro {
    const char* campo;
    Value ofrecido;
    const char* titulo;
    Value respuesta;
  };
  static QString en_palabras(const DataStore& forma, const Parametro& parametro);

  Text is_titulo, is_respuestas;
  bool ib_es_de_cada_mes;
  std::vector<Parametro> parametros_;
  bool ib_cancelo = false;
};
