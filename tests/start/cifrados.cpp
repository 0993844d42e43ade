// Passwords and keys: existing files and databases must stay readable.
#include <gtest/gtest.h>

#include <QRegularExpression>
#include <QSet>
#include <QUuid>

#include "app/contrasenas.h"
#include "app/llaves.h"
#include "app/n_uuid_generador.h"
#include "start/cifrado_de_perfiles.h"
#include "start/n_cryptoapi.h"
#include "tests/driver/ventana.h"

TEST(Cifrados, contrasenas_de_perfiles) {
  const struct {
    const char *clave, *contrasena, *cifrada;
  } casos[] = {
      {"QUARTZEN", "", ""},
      {"QUARTZEN", "abc", "001094165114"},
      {"QUARTZEN", "2ac", "014141119008"},
      {"QUARTZEN", "contabilidad", "016072094206252091191011074084180209212"},
  };
  for (const auto& [clave, contrasena, cifrada] : casos) {
    EXPECT_EQ(f_encriptarstring_codificar(clave, contrasena).text(), cifrada);
    EXPECT_EQ(f_encriptarstring_decodificar(clave, cifrada).text(), contrasena);
  }
}

TEST(Cifrados, toda_contrasena_de_un_perfil_se_lee_de_nuevo) {
  QString contrasena;
  for (int i = 1; i <= 400; ++i) {
    contrasena += QChar(33 + i * 37 % 94);
    if (i % 30 == 0) contrasena = QChar(u"áñÑü€"[i / 30 % 5]);
    const Text cifrada = f_encriptarstring_codificar("QUARTZEN", contrasena);
    EXPECT_EQ(f_encriptarstring_decodificar("QUARTZEN", cifrada).text(), contrasena);
  }
  EXPECT_TRUE(f_encriptarstring_codificar("QUARTZEN", "漢字").is_null());
}

TEST(Cifrados, textos_de_perfiles_que_ya_existen) {
  // Earlier versions wrote the codes of some characters with four digits, but couldn't read such codes. This
  // version can.
  EXPECT_EQ(f_encriptarstring_decodificar("QUARTZEN", "0011248224066216").text(), "CASA");
  // Digits after the last complete code are ignored.
  EXPECT_EQ(f_encriptarstring_decodificar("QUARTZEN", "00109416511407").text(), "abc");
}

TEST(Cifrados, de_bytes_textos_y_archivos) {
  n_cryptoapi cifrador;
  const QByteArray bytes("\0abc\xff", 5);
  EXPECT_EQ(cifrador.of_encrypt(QByteArray("abc"), "QUARTZEN"), "\x5e\xa5\x72");
  EXPECT_EQ(cifrador.of_decrypt(cifrador.of_encrypt(bytes, "clave"), "clave"), bytes);

  EXPECT_EQ(cifrador.of_encrypt(Text("abc"), "QUARTZEN"), "^¥r");
  EXPECT_EQ(cifrador.of_decrypt(Text("^¥r"), "QUARTZEN"), "abc");
  // "Ç" becomes a zero byte. Only `ab_removebad` avoids that the text ends there.
  EXPECT_EQ(cifrador.of_encrypt(Text("aÇc"), "QUARTZEN"), "^");
  EXPECT_EQ(cifrador.of_decrypt(cifrador.of_encrypt(Text("aÇc"), "QUARTZEN", true), "QUARTZEN", true), "aÇc");
  EXPECT_TRUE(cifrador.of_encrypt(Text("漢字"), "QUARTZEN").is_null());
  EXPECT_EQ(cifrador.of_getlasterror().text(), "El signo \"漢\" no se puede cifrar.");

  const TemporaryFolder carpeta;
  QByteArray leidos;
  EXPECT_FALSE(cifrador.of_writefile(carpeta.file("datos"), bytes));
  EXPECT_FALSE(cifrador.of_readfile(carpeta.file("datos"), leidos));
  EXPECT_EQ(leidos, bytes);
  EXPECT_TRUE(cifrador.of_readfile(carpeta.file("otros"), leidos));

  cifrador.of_setprovider("Otro");
  EXPECT_TRUE(cifrador.of_encrypt(Text("abc"), "QUARTZEN", true).is_null());
  EXPECT_EQ(cifrador.of_getlasterror().text(), "No existe el proveedor de cifrado \"Otro\".");
  cifrador.of_setprovider(cifrador.of_getdefaultprovider());
  EXPECT_EQ(cifrador.of_decrypt(Text(""), "QUARTZEN", true), "");
  EXPECT_FALSE(cifrador.of_getlasterror());
}

TEST(Cifrados, contrasenas_de_usuarios_como_se_guardaban) {
  const struct {
    const char *password, *usuario, *hacia_abajo, *al_mas_cercano;
  } casos[] = {
      {"abc", "abc", "301230129DDD9DDD", "301230129DDD9DDD"},
      // The old hash divides the code of each character, plus 128, by 16. "x" gives 15.5, which some versions
      // rounded down and others up.
      {"x", "a", "37309E9D", "37309F9D"},
      // The codes of "0", " " and "p" are divisible by 16, and the hash has no digit for the remainder 0.
      {"0 p", "a", "3309A9E9D", "3309A9E9D"},
      // For "ñ" the division by 16 gives 23, for which the hash has no digit.
      {"ñ", "a", "303099D", "303099D"},
      {"", "a", "33099D", "33099D"},
  };
  for (const auto& [password, usuario, hacia_abajo, al_mas_cercano] : casos) {
    EXPECT_EQ(f_hashear(password, usuario).text(), hacia_abajo) << password;
    EXPECT_EQ(f_hashear(password, usuario, Redondeo::AlMasCercano).text(), al_mas_cercano) << password;
    EXPECT_TRUE(es_la_contrasena(hacia_abajo, password, usuario));
    EXPECT_TRUE(es_la_contrasena(al_mas_cercano, password, usuario));
  }
  EXPECT_EQ(f_hashear(null, "a").text(), "");
  EXPECT_FALSE(es_la_contrasena(null, "", "a"));
}

TEST(Cifrados, contrasenas_nuevas_de_usuarios) {
  const Text guardada = contrasena_para_guardar("Ñandú 1");
  EXPECT_TRUE(guardada.text().startsWith("$argon2id$"));
  EXPECT_LE(guardada.text().size(), 256);
  EXPECT_FALSE(contrasena_para_guardar("Ñandú 1").same_as(guardada));  // equal passwords don't look equal
  EXPECT_TRUE(es_la_contrasena(guardada, "Ñandú 1", "ana"));
  EXPECT_FALSE(es_la_contrasena(guardada, "ñandú 1", "ana"));
}

TEST(Llaves, de_filas_y_de_empresas) {
  const QUuid uuid("33221100-5544-7766-8899-AABBCCDDEEFF");
  EXPECT_EQ(n_uuid_generador::escribir(uuid, true, true), "33221100554477669988BBAADDCCFFEE");
  EXPECT_EQ(n_uuid_generador::escribir(uuid, false, false), "33221100-5544-7766-9988-bbaaddccffee");
  EXPECT_EQ(gnvo_uuid.generar(false, true).text().size(), 36);
  EXPECT_EQ(n_uuid_generador::of_hex(0), "0");
  EXPECT_EQ(n_uuid_generador::of_hex(4294967295), "ffffffff");
  EXPECT_TRUE(n_uuid_generador::of_hex(null).is_null());
  // A key contains the time in milliseconds, and there are only 4096 keys for each millisecond. Even if more
  // are made, they must stay in their order.
  QString anterior;
  for (int i = 0; i < 20'000; ++i) {
    const QString llave = f_crea_llave().text();
    ASSERT_TRUE(QRegularExpression("^[0-9A-F]{12}7[0-9A-F]{5}[89AB][0-9A-F]{13}$").match(llave).hasMatch())
        << llave.toStdString();
    ASSERT_LT(anterior, llave);
    anterior = llave;
  }
  for (int i = 0; i < 1000; ++i)
    EXPECT_TRUE(QRegularExpression("^[A-Y0-9]{10}$").match(f_llave_aleatoria().text()).hasMatch());
}
