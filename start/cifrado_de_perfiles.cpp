// Writes the decimal code of each character of the encrypted password with three digits or, if needed, four.
#include "start/cifrado_de_perfiles.h"

#include "start/n_cryptoapi.h"

Text f_encriptarstring_codificar(const Text& as_key, const Text& as_texto_plano) {
  const Text cifrado = n_cryptoapi().of_encrypt(as_texto_plano, as_key, true);
  if (cifrado.is_null()) return null;
  QString codigos;
  for (const QChar signo : cifrado.text())
    codigos += QString::number(signo.unicode()).rightJustified(3, u'0');
  return codigos;
}

Text f_encriptarstring_decodificar(const Text& as_key, const Text& as_texto_encriptado) {
  const QString codigos = as_texto_encriptado.text();
  QString cifrado;
  for (qsizetype i = 0, largo; i < codigos.size(); i += largo) {
    largo = codigos[i] == u'8' || codigos[i] == u'9' ? 4 : 3;
    if (i + largo <= codigos.size()) cifrado += QChar(codigos.mid(i, largo).toUShort());
  }
  return n_cryptoapi().of_decrypt(cifrado, as_key, true);
}
