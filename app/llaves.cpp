// Makes keys from UUIDs and from random characters.
#include "app/llaves.h"

#include <QDateTime>
#include <QUuid>
#include <QtEndian>

#include "runtime/window/services.h"

// A key consists of the time in milliseconds, a counter of twelve bits and random bytes. If the counter is
// full or the clock goes back, the key gets a later time than the clock's, so that it still sorts last.
Text f_crea_llave(const Text& despues_de) {
  static quint64 ultimo = 0;
  ultimo = std::max(quint64(QDateTime::currentMSecsSinceEpoch()) << 12, ultimo + 1);
  const quint64 otra = despues_de.text().left(16).toULongLong(nullptr, 16);
  const quint64 momento = std::max(ultimo, (otra >> 16 << 12 | (otra & 0xFFF)) + 1);
  constexpr int version = 7 << 12;
  const QByteArray azar = QUuid::createUuid().toRfc4122();
  QByteArray bytes(8, 0);
  qToBigEndian(momento >> 12 << 16 | version | (momento & 0xFFF), bytes.data());
  return llave_de(QUuid::fromRfc4122(bytes + azar.last(8)));
}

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
