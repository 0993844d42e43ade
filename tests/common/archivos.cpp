// The folder for temporary files, and the name of a file to save.
#include "common/archivos.h"

#include "runtime/files/files.h"
#include "runtime/window/unattended.h"
#include "tests/driver/oficina.h"

// The folder is returned as the variable gives it, even if it doesn't exist, and is null if the
// variable is missing.
TEST(Archivos, los_temporales_van_a_la_carpeta_que_dice_el_sistema) {
  const QByteArray antes = qgetenv("TEMP");
  qputenv("TEMP", "/no/hay/");
  EXPECT_EQ(f_directorio_temporal_del_sistema(nullptr), "/no/hay/");
  qunsetenv("TEMP");
  EXPECT_TRUE(f_directorio_temporal_del_sistema(nullptr).is_null());
  // The environment belongs to the whole process, so the old value must be put back for the tests
  // that follow.
  qputenv("TEMP", antes);
}

TEST(Archivos, uno_que_existe_solo_se_reemplaza_si_el_usuario_quiere) {
  Oficina oficina;
  const TemporaryFolder carpeta;
  const Text viejo = carpeta.file("Balance.xlsx"), nuevo = carpeta.file("Otro.xlsx");
  ASSERT_FALSE(write_file(viejo, "x"));
  // One row for each course of the dialog. A name such as "05.2024" still gets ".xlsx", since its
  // dot starts no extension. "BALANCE.xlsx" meets the existing file in spite of the capitals and
  // takes over its spelling. After "No" the dialog opens again and proposes the full path just
  // refused.
  const struct {
    std::vector<std::pair<Text, Text>> elegidos;  // what the dialog proposes, and what the user chooses
    QStringList respuestas;
    int resultado;
    const char* nombre;
  } casos[] = {{{{"Balance", nuevo}}, {}, 1, "Otro.xlsx"},
               {{{"Balance", ""}}, {}, 0, ""},
               {{{"Balance", carpeta.file("05.2024")}}, {}, 1, "05.2024.xlsx"},
               {{{"Balance", viejo}}, {"Si"}, 1, "Balance.xlsx"},
               {{{"Balance", carpeta.file("BALANCE.xlsx")}}, {"Si"}, 1, "Balance.xlsx"},
               {{{"Balance", viejo}, {viejo, nuevo}}, {"No"}, 1, "Otro.xlsx"},
               {{{"Balance", viejo}, {viejo, ""}}, {"No"}, 0, ""}};
  for (const auto& caso : casos) {
    size_t vez = 0;
    // Stands in for the user at the file dialog. If it opens more often than the case expects,
    // at() throws.
    unattended().at_file_dialog = [&](const Text&, const Text& propuesto) {
      EXPECT_EQ(propuesto, caso.elegidos.at(vez).first);
      return caso.elegidos[vez++].second;
    };
    for (const QString& respuesta : caso.respuestas) oficina.elegir(respuesta);
    Text ruta, nombre = "Balance";
    EXPECT_EQ(f_obtenernombreparasalvar("Exportar", "xlsx", "Excel,*.xlsx", ruta, nombre), caso.resultado);
    EXPECT_EQ(nombre, caso.nombre);
    // Catches a dialog that opened too few times.
    EXPECT_EQ(vez, caso.elegidos.size());
    if (caso.resultado == 1) {
      EXPECT_EQ(ruta, carpeta.file(caso.nombre));
    }
  }
  EXPECT_EQ(oficina.pregunta().texto,
            ("El archivo " + viejo + " ya existe\r\n¿Desea sobreescribirlo?").text());
}
