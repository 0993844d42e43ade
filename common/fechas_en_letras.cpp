// Writes dates in words.
#include "common/fechas_en_letras.h"

#include <array>

#include "common/periodos.h"
#include "runtime/values/functions.h"

// Writes numbers and dates in Spanish. f_fecha_en_string() builds a date from its three parts and
// then words its day, month and year; the day and the end of the year share one table of 31 words.
// A number outside that table gives an error text that becomes part of the result.
Text f_numero_a_string(const Number& ai_numero) {
  static const std::array<Text, 31> palabras{
      "uno",         "dos",        "tres",         "cuatro",      "cinco",      "seis",        "siete",
      "ocho",        "nueve",      "diez",         "once",        "doce",       "trece",       "catorce",
      "quince",      "dieciséis",  "diecisiete",   "dieciocho",   "diecinueve", "veinte",      "veintiuno",
      "veintidos",   "veintitres", "veinticuatro", "veinticinco", "veintiseis", "veintisiete", "veintiocho",
      "veintinueve", "treinta",    "treintiuno"};
  if (ai_numero.is_null()) return "Numero NULL";
  if (ai_numero < 1 || ai_numero > 31) return "Error en la funcion f_numero_a_string";
  return palabras[int(ai_numero) - 1];
}

// The last two digits of a year of this century, in words.
static Text ano_del_siglo(int resto) {
  static const std::array<Text, 7> decenas{"treinta", "cuarenta", "cincuenta", "sesenta",
                                           "setenta", "ochenta",  "noventa"};
  // Up to 31 the table has the whole word. Above that, tens and units are joined: 45 takes
  // decenas[45 / 10 - 3], which is "cuarenta", and adds " y cinco".
  if (resto <= 31) return f_numero_a_string(resto);
  const Text& decena = decenas[resto / 10 - 3];
  if (resto % 10 == 0) return decena;
  return decena + " y " + f_numero_a_string(resto % 10);
}

static Text ano_en_letras(const Value& ano) {
  // 2024 gives siglo 20 and resto 24. A resto of 0, as in 2000, is handled apart because the table
  // of words has no zero.
  const Value siglo = integer(ano / 100), resto = mod(ano, 100);
  if (siglo == 20) return resto == 0 ? "dos mil" : "dos mil " + ano_del_siglo(resto);
  return (siglo == 19 ? "error en siglo (Siglo XIX no soportado) "
                      : " ERROR en choose del siglo f_fecha_en_string") +
         (" " + f_numero_a_string(resto));
}

Text f_fecha_en_string(const Number& ai_ano, const Number& ai_mes, const Number& ai_dia) {
  const bool completa = !ai_ano.is_null() && !ai_mes.is_null() && !ai_dia.is_null();
  // One null part makes the whole date null, so a partly known date is not written with the parts
  // that are known.
  const Date fecha = completa ? date(ai_ano, ai_mes, ai_dia) : null;
  return f_numero_a_string(day(fecha)) + " del mes de " + f_nombre_mes(month(fecha)) + " del año " +
         ano_en_letras(year(fecha));
}

Text f_fecha_en_texto(const Date& d) {
  return day(d) + " de " + f_nombre_mes(month(d)) + " de " + string(year(d), "#,###");
}

Text del_al(const Date& desde, const Date& hasta) {
  return "Del " + f_fecha_en_texto(desde) + " al " + f_fecha_en_texto(hasta);
}
