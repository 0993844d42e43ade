// Stores passwords as Argon2id hashes, and still accepts those of earlier versions.
#include "app/contrasenas.h"

#include <sodium.h>

#include <array>

// Turns passwords into texts for storage and checks entered ones against them. New texts come from
// libsodium and begin with its prefix, which tells the two kinds apart. With the prefix, libsodium
// verifies; without it, f_hashear() encodes the entered password in both roundings, and either
// match is enough.
Text contrasena_para_guardar(const Text& as_password) {
  const QByteArray password = as_password.text().toUtf8();
  std::array<char, crypto_pwhash_STRBYTES> guardada{};
  if (sodium_init() < 0 ||
      crypto_pwhash_str(guardada.data(), password.constData(), password.size(),
                        crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
    return null;
  return guardada.data();
}

bool es_contrasena_descifrable(const Text& as_guardada) {
  const QString guardada = as_guardada.text();
  return !guardada.isEmpty() && !guardada.startsWith(crypto_pwhash_STRPREFIX);
}

bool es_la_contrasena(const Text& as_guardada, const Text& as_password, const Text& as_usuario) {
  const QByteArray guardada = as_guardada.text().toLatin1();
  if (!guardada.startsWith(crypto_pwhash_STRPREFIX))
    return as_guardada == f_hashear(as_password, as_usuario, Redondeo::HaciaAbajo) ||
           as_guardada == f_hashear(as_password, as_usuario, Redondeo::AlMasCercano);
  const QByteArray password = as_password.text().toUtf8();
  // The stored text carries its own salt and cost limits, so raising the limits for new passwords
  // leaves older hashes valid.
  return crypto_pwhash_str_verify(guardada.constData(), password.constData(), password.size()) == 0;
}

Text f_hashear(const Text& as_cadena, const Text& as_aderezo, Redondeo redondeo) {
  if (as_cadena.is_null() || as_aderezo.is_null()) return "";
  QString bajos, altos;
  // Appends the hexadecimal digit at `posicion`: 1 is "0", 16 is "F". For 0 it appends nothing.
  const auto escribir = [](QString& digitos, int posicion) {
    if (posicion >= 1 && posicion <= 16) digitos += u"0123456789ABCDEF"[posicion - 1];
  };
  for (const QChar signo : "$" + as_cadena.text() + "$" + as_aderezo.text()) {
    const auto n = qint16(signo.unicode() + 128);
    // For "o", code 111, n is 239: the high digit is at 14, "D", or rounded to the nearest at 15,
    // "E". The low digit is at 15, "E".
    escribir(altos, (n + (redondeo == Redondeo::AlMasCercano ? 8 : 0)) / 16);
    // A remainder of 0 adds no digit, so both halves can differ in length.
    escribir(bajos, n % 16);
  }
  return bajos + altos;
}
