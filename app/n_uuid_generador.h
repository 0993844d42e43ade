// Makes UUIDs, for the keys of new rows.
#pragma once

#include "runtime/values/value.h"

class QUuid;

class n_uuid_generador {
 public:
  // Returns a new UUID: 32 hexadecimal digits with `ab_forma_canonica`, otherwise also dashes. It sorts after
  // all earlier ones, and after the key `despues_de`: see f_crea_llave().
  Text generar(bool ab_forma_canonica, bool ab_en_mayusculas, const Text& despues_de = "");
  // Writes a UUID in the same forms. From the ninth byte on, each pair of bytes is swapped: 9 and 10, 11 and
  // 12.
  static Text escribir(const QUuid& uuid, bool ab_forma_canonica, bool ab_en_mayusculas);
  static Text of_hex(const Value& aul_decimal);  // 255 gives "ff"

 private:
  quint64 ultimo_ = 0;  // the time and the counter of the last UUID
};

inline n_uuid_generador gnvo_uuid;
