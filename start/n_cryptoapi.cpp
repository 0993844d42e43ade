// Encrypts with RC4. The key consists of the first 5 bytes of the password's MD5 hash and 11 zero bytes.
#include "start/n_cryptoapi.h"

#include <QCryptographicHash>
#include <array>
#include <numeric>

#include "runtime/values/ansi.h"

namespace {

// The variant is also the first character of the encrypted text. The jump from 1 to 14 keeps tab
// (9), line feed (10) and carriage return (13) out of that place.
constexpr int sin_variante = 1, primera_variante = 14, ultima_variante = 255;

Text con_variante(const Text& clave, int variante) {
  return variante == sin_variante ? clave : Text(clave + Text(variante));
}

}  // namespace

QByteArray n_cryptoapi::of_encryptdecrypt(const QByteArray& ablob_data, const Text& as_password, bool) {
  fallo_ = {};
  if (is_cryptoservice != of_getdefaultprovider()) {
    fallo_ = "No existe el proveedor de cifrado \"" + is_cryptoservice + "\".";
    return {};
  }
  const QByteArray huella =
      QCryptographicHash::hash(ansi::encode(as_password.text()), QCryptographicHash::Md5);
  const QByteArray llave = huella.first(5) + QByteArray(11, '\0');

  std::array<quint8, 256> estado;
  std::iota(estado.begin(), estado.end(), quint8(0));
  quint8 j = 0;
  for (int i = 0; i < 256; ++i) {
    // `j` is a quint8, so the sum wraps at 256: 250 + 10 gives 4. The counter `i` must be an int
    // here, since a quint8 would never reach 256.
    j += estado[i] + quint8(llave[i % llave.size()]);
    std::swap(estado[i], estado[j]);
  }
  QByteArray datos = ablob_data;
  // Both indexes restart at 0, while `estado` stays as the key has mixed it. `++i` comes before
  // the first use, so the first byte starts from estado[1].
  quint8 i = j = 0;
  for (char& dato : datos) {
    j += estado[++i];
    std::swap(estado[i], estado[j]);
    dato = char(quint8(dato) ^ estado[quint8(estado[i] + estado[j])]);
  }
  return datos;
}

Text n_cryptoapi::texto(const QByteArray& bytes) const {
  return fallo_ ? null : Text(ansi::decode(bytes.constData()));  // up to the first zero byte
}

Text n_cryptoapi::of_encrypt(const Text& as_data, const Text& as_password, bool ab_removebad) {
  QString perdido;
  const QByteArray plano = ansi::encode(as_data.text(), &perdido);
  if (!perdido.isNull()) {
    fallo_ = "El signo \"" + perdido + "\" no se puede cifrar.";
    return null;
  }
  // An empty text stays empty, without a variant in front. of_decrypt() makes the same exception.
  if (!ab_removebad || plano.isEmpty()) return texto(of_encrypt(plano, as_password));

  Text menos_bueno = null;
  for (int variante = sin_variante; variante <= ultima_variante;
       variante = variante == sin_variante ? primera_variante : variante + 1) {
    // texto() stops at the first zero byte, so a shorter result means that this variant loses
    // data: 8 bytes with a zero as the third give 2 characters. After a fault the text is empty
    // and is rejected by the same test.
    const QString cifrado = texto(of_encrypt(plano, con_variante(as_password, variante))).text();
    if (cifrado.size() != plano.size() || cifrado.contains(u'\n') || cifrado.contains(u'\r') ||
        cifrado.contains(u'\t'))
      continue;
    // Prefers a variant that gives only characters with codes below 1000. Profile files contain these codes,
    // and earlier versions can't read longer ones.
    if (std::ranges::all_of(cifrado, [](QChar signo) { return signo.unicode() < 1000; }))
      return QChar(variante) + cifrado;
    // Only the first usable variant is kept in reserve, for example one that gives "€" with code
    // 8364, while the search for shorter codes goes on.
    if (menos_bueno.is_null()) menos_bueno = QChar(variante) + cifrado;
  }
  // A fault that of_encryptdecrypt() has set, such as an unknown provider, is more precise and
  // stays.
  if (menos_bueno.is_null() && !fallo_) fallo_ = "Este texto no se puede cifrar con esta contraseña.";
  return menos_bueno;
}

Text n_cryptoapi::of_decrypt(const Text& as_data, const Text& as_password, bool ab_removebad) {
  const QString cifrado = as_data.text();
  if (!ab_removebad || cifrado.isEmpty()) return texto(of_decrypt(ansi::encode(cifrado), as_password));
  // The variant is read as a plain character code and must not pass through ansi::encode(),
  // because of_encrypt() put it there as QChar(variante).
  return texto(of_decrypt(ansi::encode(cifrado.mid(1)), con_variante(as_password, cifrado[0].unicode())));
}
