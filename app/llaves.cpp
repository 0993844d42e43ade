// Makes keys from UUIDs and from random signs.
#include "app/llaves.h"

#include <QUuid>

#include "runtime/window/services.h"

Text f_crea_llave() { return llave_de(QUuid::createUuid()); }

Text llave_de(const QUuid& uuid) {
  QByteArray bytes = uuid.toRfc4122();
  for (int i = 8; i < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
  return QString::fromLatin1(bytes.toHex().toUpper());
}

Text f_llave_aleatoria() {
  QString llave;
  while (llave.size() < 10) {
    const bool es_letra = random_number(2) == 1;
    llave += es_letra ? QChar('A' + random_number(25) - 1) : QChar('0' + random_number(10) - 1);
  }
  return llave;
}
