// Makes UUIDs of the time in milliseconds, a counter of twelve bits and random bytes.
#include "app/n_uuid_generador.h"

#include <QDateTime>
#include <QUuid>
#include <QtEndian>

// If the counter is full or the clock goes back, the UUID gets a later time than the clock's, so that it
// still sorts last.
Text n_uuid_generador::generar(bool ab_forma_canonica, bool ab_en_mayusculas, const Text& despues_de) {
  ultimo_ = std::max(quint64(QDateTime::currentMSecsSinceEpoch()) << 12, ultimo_ + 1);
  const quint64 otra = despues_de.text().left(16).toULongLong(nullptr, 16);
  const quint64 momento = std::max(ultimo_, (otra >> 16 << 12 | (otra & 0xFFF)) + 1);
  constexpr int version = 7 << 12;
  const QByteArray azar = QUuid::createUuid().toRfc4122();
  QByteArray bytes(8, 0);
  qToBigEndian(momento >> 12 << 16 | version | (momento & 0xFFF), bytes.data());
  return escribir(QUuid::fromRfc4122(bytes + azar.last(8)), ab_forma_canonica, ab_en_mayusculas);
}

Text n_uuid_generador::escribir(const QUuid& uuid, bool ab_forma_canonica, bool ab_en_mayusculas) {
  QByteArray bytes = uuid.toRfc4122();
  for (int i = 8; i < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
  const QString texto =
      QUuid::fromRfc4122(bytes).toString(ab_forma_canonica ? QUuid::Id128 : QUuid::WithoutBraces);
  return ab_en_mayusculas ? texto.toUpper() : texto;
}

Text n_uuid_generador::of_hex(const Value& aul_decimal) {
  return aul_decimal.is_null() ? null : Text(QString::number(qint64(aul_decimal), 16));
}
