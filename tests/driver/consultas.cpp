// Checks that a query reads only one company's rows. Conditions must connect each table with an argument:
// `m.idf_periodo_anual = a.id_periodo_anual AND a.idf_empresa = :empresa`.
#include "tests/driver/consultas.h"

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/tablas.h"
#include "runtime/window/window.h"

namespace {

// Windows that work with all companies.
const QSet<Name> ventanas_de_todas{"w_clientes_y_proveedores",
                                   "w_empresas",
                                   "ws_tipos_documentos_todas_empresas",
                                   "w_backup_v2_restaurar",
                                   "w_importar_una_empresa_version_1",
                                   "w_importar_una_empresa_version_2",
                                   "wr_balance_de_saldos_grupo_de_empresas",
                                   "wr_estadisticas_todas_las_empresa"};
// Queries that read all companies on purpose: to back up tables, measure the books (`rdb$`), complete old
// years, or subtract other companies' entries from all entries (`PLAN`).
const QRegularExpression consultas_de_todas(
    R"(^SELECT (\*|\w+(,\w+)+) FROM \w+$|rdb\$|)"
    R"(ano_fiscal_legal IS NULL|PLAN \(detalles_de_diario NATURAL\))");

class Consulta {
 public:
  explicit Consulta(const QString& sql) {
    static const QRegularExpression palabra(R"('[^']*'|[:\w$]+(\.\w+)?|[<>!]=|\S)");
    for (const auto& una : palabra.globalMatch(sql)) palabras_ << una.captured().toLower();
    palabras_ << ""
              << "";
    for (int i = 3; i < palabras_.size() - 2; ++i) leer(i);
    for (const auto& [i, parte] : igualdades_) unir(i, parte);
    for (bool sigue = true; std::exchange(sigue, false);)
      for (const auto& [una, otra] : unidas_)
        if (usos_[una].es_dada != usos_[otra].es_dada)
          usos_[una].es_dada = usos_[otra].es_dada = sigue = true;
  }

  // Returns the tables from which any company's rows could be read.
  QStringList abiertas() const {
    QStringList abiertas;
    for (const Uso& uso : usos_)
      if (!uso.es_dada && uso.tabla->es_de("empresas")) abiertas << uso.tabla->nombre;
    return abiertas;
  }

 private:
  // Text in parentheses, or one side of a UNION.
  struct Parte {
    int alrededor;
    bool es_consulta = false;
    bool asigna = false;  // after SET, where "=" assigns a value
    bool elige = false;   // has an OR, so its conditions needn't all hold
  };
  struct Uso {
    int parte;
    QString alias;
    const Tabla* tabla;
    bool es_dada = false;
  };

  int abrir(int alrededor) {
    partes_.push_back({alrededor});
    return int(partes_.size()) - 1;
  }

  void leer(int i) {
    const QString &palabra = palabras_[i], &anterior = palabras_[i - 1];
    if (palabra == "(") abiertas_.push_back(abrir(abiertas_.back()));
    if (palabra == ")" && abiertas_.size() > 1) abiertas_.pop_back();
    if (palabra == "union") abiertas_.back() = abrir(partes_[abiertas_.back()].alrededor);

    const int aqui = abiertas_.back();
    Parte& parte = partes_[aqui];
    if (palabra == "select") parte.es_consulta = true;
    if (palabra == "or") parte.elige = true;
    if (palabra == "set" || palabra == "where") parte.asigna = palabra == "set";
    // `WHERE CURRENT OF` a cursor changes only rows that the cursor's query has found, and this query is
    // checked itself.
    if (palabra == "current")
      for (Uso& uso : usos_) uso.es_dada |= uso.parte == aqui;

    const bool de_ninguna = anterior.endsWith("idf_empresa") && palabra == "is" && palabras_[i + 1] == "null";
    if ((palabra == "=" || palabra == "in" || de_ninguna) && !parte.asigna) igualdades_.emplace_back(i, aqui);

    static const QSet<QString> antes_de_tablas{"from", "join", "update", ","},
        despues{"",      "on",    "where", "set",   "join", "left", "inner",
                "cross", "group", "order", "union", "plan", ")",    ","};
    if (const Tabla* tabla = antes_de_tablas.contains(anterior) ? buscar_tabla(palabra) : nullptr)
      usos_.push_back({aqui, despues.contains(palabras_[i + 1]) ? palabra : palabras_[i + 1], tabla});
  }

  void unir(int i, int aqui) {
    for (int parte = aqui; parte >= 0; parte = partes_[parte].es_consulta ? -1 : partes_[parte].alrededor)
      if (partes_[parte].elige) return;
    int izquierda = i - 1, derecha = i + 1;
    // Skips `|| ''` after a column, as in idf_periodo_mensual || '' = :mes.
    if (palabras_[izquierda] == "''") izquierda -= 3;
    while (palabras_[derecha] == "(") ++derecha;
    for (const int una : de_quien(palabras_[izquierda], aqui))
      for (const int otra : de_quien(palabras_[derecha], aqui)) unidas_.emplace_back(una, otra);
  }

  // Returns the table to which the key column `termino` belongs, in the query `aqui` or around it, as an
  // index in `usos_`. Otherwise returns all tables in subqueries that have this column, or 0 for arguments
  // and other values.
  std::vector<int> de_quien(const QString& termino, int aqui) const {
    const QString alias = termino.section('.', 0, -2), columna = termino.section('.', -1);
    std::vector<int> de_abajo;
    for (int parte = aqui; parte >= 0; parte = partes_[parte].alrededor)
      for (int i = 1; i < int(usos_.size()); ++i) {
        const Uso& uso = usos_[i];
        if (!es_llave(*uso.tabla, columna)) continue;
        if (uso.parte == parte && (alias == "" || alias == uso.alias)) return {i};
        if (parte == aqui && esta_debajo(uso.parte, aqui)) de_abajo.push_back(i);
      }
    return de_abajo.empty() ? std::vector{0} : de_abajo;
  }

  bool esta_debajo(int parte, int de) const {
    do parte = partes_[parte].alrededor;
    while (parte > de);
    return parte == de;
  }

  // Customers, suppliers and account types belong to all companies, so a condition on their keys doesn't
  // limit a query to one company.
  static bool es_llave(const Tabla& tabla, const QString& columna) {
    return columna == tabla.llave || std::ranges::any_of(tabla.referencias, [&](const auto& referencia) {
             return columna == referencia.columna && columna != "idf_nit" && columna != "idf_tipo_de_cuenta";
           });
  }

  QStringList palabras_{"", "", ""};
  std::vector<Parte> partes_{{-1}};
  std::vector<int> abiertas_{0};
  std::vector<Uso> usos_{{-1, "", nullptr, true}};
  std::vector<std::pair<int, int>> igualdades_, unidas_;
};

void revisar(const QString& sql) {
  const std::vector<Window*>& ventanas = Windows::all();
  const auto es_de_todas = [](const Window* una) { return ventanas_de_todas.contains(una->class_name()); };
  if (gs_id_empresa == "" || ventanas.empty() || std::ranges::any_of(ventanas, es_de_todas) ||
      sql.contains(consultas_de_todas))
    return;
  const QStringList abiertas = Consulta(sql).abiertas();
  EXPECT_TRUE(abiertas.isEmpty()) << "Any company's " << qPrintable(abiertas.join(" and "))
                                  << " can be seen by\n"
                                  << qPrintable(sql);
}

}  // namespace

void revisar_las_consultas() {
  for (auto* conexion : {&conexionbd, &conexionalternabd}) conexion->of_bd().listen(revisar);
}
