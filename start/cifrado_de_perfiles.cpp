// Encrypts a password with RC4 and writes the decimal code of each character with three digits or, if needed,
// four. The first code tells which variant of the key was used.
#include "start/cifrado_de_perfiles.h"

#include <QCryptographicHash>
#include <array>
#include <numeric>

#include "runtime/values/ansi.h"

namespace {

constexpr int sin_variante = 1, primera_variante = 14, ultima_variante = 255;

QByteArray llave(const Text& clave, int variante) {
  const QString texto = variante == sin_variante ? clave.text() : clave.text() + QString::number(variante);
  const QByteArray huella = QCryptographicHash::hash(ansi::encode(texto), QCryptographicHash::Md5);
  return huella.first(5) + QByteArray(11, '\0');
}

// Encrypts or decrypts with RC4. A zero byte ends the result. If this cuts an encrypted password, the caller
// tries another key.
QString cifrar(const QByteArray& datos, const QByteArray& llave) {
  std::array<quint8, 256> estado;
  std::iota(estado.begin(), estado.end(), quint8(0));
  quint8 j = 0;
  for (int i = 0; i < 256; ++i) {
    j += estado[i] + quint8(llave[i % llave.size()]);
    std::swap(estado[i], estado[j]);
  }
  std::string cifrado;
  quint8 i = j = 0;
  for (const char dato : datos) {
    j += estado[++i];
    std::swap(estado[i], estado[j]);
    cifrado += char(quint8(dato) ^ estado[quint8(estado[i] + estado[j])]);
  }
  return ansi::decode(std::string_view(cifrado).substr(0, cifrado.find('\0')));
}

}  // namespace

Text f_encriptarstring_codificar(const Text& as_key, const Text& as_texto_plano) {
  QString perdido;
  const QByteArray plano = ansi::encode(as_texto_plano.text(), &perdido);
  if (!perdido.isNull()) return null;
  if (plano.isEmpty()) return "";

  Text menos_bueno = null;
  for (int variante = sin_variante; variante <= ultima_variante;
       variante = variante == sin_variante ? primera_variante : variante + 1) {
    const QString cifrado = cifrar(plano, llave(as_key, variante));
    if (cifrado.size() != plano.size() || cifrado.contains(u'\n') || cifrado.contains(u'\r') ||
        cifrado.contains(u'\t'))
      continue;
    QString codigos;
    for (const QChar signo : QChar(variante) + cifrado)
      codigos += QString::number(signo.unicode()).rightJustified(3, u'0');
    // Takes the first variant of the key that gives only codes of three digits, because earlier versions
    // can't read longer ones.
    if (codigos.size() == 3 * (plano.size() + 1)) return codigos;
    if (menos_bueno.is_null()) menos_bueno = codigos;
  }
  return menos_bueno;
}

Text f_encriptarstring_decodificar(const Text& as_key, const Text& as_texto_encriptado) {
  const QString codigos = as_texto_encriptado.text();
  QString cifrado;
  for (qsizetype i = 0, largo; i < codigos.size(); i += largo) {
    largo = codigos[i] == u'8' || codigos[i] == u'9' ? 4 : 3;
    if (i + largo <= codigos.size()) cifrado += QChar(codigos.mid(i, largo).toUShort());
  }
  if (cifrado.isEmpty()) return "";
  const int variante = cifrado[0].unicode();
  return cifrar(ansi::encode(cifrado.mid(1)), llave(as_key, variante));
}
