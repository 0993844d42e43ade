// Recognises closing and opening entries by their effect on the balances.
#include "archive/version_1.h"

#include <QHash>
#include <QSet>
#include <map>

#include "app/conexiones.h"
#include "common/periodos.h"

namespace {

// The balances of one company, updated entry by entry.
class Libros {
 public:
  void comenzar_asiento() {
    desde_cero_ = con_saldo_ == 0;
    mueve_resultado_ = false;
  }
  void agregar(const Text& cuenta, bool de_resultado, const Number& cantidad) {
    Number& saldo = saldos_[cuenta.text()];
    const int antes = saldo != 0;
    saldo += cantidad;
    const int cambio = int(saldo != 0) - antes;
    con_saldo_ += cambio;
    if (de_resultado) de_resultado_con_saldo_ += cambio;
    mueve_resultado_ |= de_resultado && cantidad != 0;
  }
  // Whether the last entry closes or opens a year. After a closing entry, income, costs and expenses have no
  // balance, and sometimes no account has one. Before an opening entry, no account has a balance.
  bool cierra() const { return con_saldo_ == 0 || (mueve_resultado_ && de_resultado_con_saldo_ == 0); }
  bool abre() const { return desde_cero_ && !mueve_resultado_; }

 private:
  QHash<QString, Number> saldos_;  // the balance of each account
  // How many accounts have a balance: in all, and among income, costs and expenses.
  int con_saldo_ = 0, de_resultado_con_saldo_ = 0;
  bool desde_cero_ = true, mueve_resultado_ = false;
};

// How many entries of a document type close, open, or do neither.
struct Uso {
  int cierran = 0, abren = 0, otros = 0;
};

std::map<Text, Uso> usos_de_los_tipos(const Text& id_empresa) {
  Connection& bd = conexionbd.of_bd();
  QSet<QString> de_resultado;
  Text id;
  for (auto c = bd.cursor(
           "SELECT id_cuenta_contable FROM cuentas_contables "
           "JOIN tipos_de_cuenta ON id_tipo_de_cuenta = idf_tipo_de_cuenta WHERE clasificacion >= 4");
       c.fetch(id);)
    de_resultado.insert(id.text());

  auto lineas = bd.cursor(QString(R"(
      SELECT a.idf_empresa, d.id_documento_contable, d.idf_documento, m.correlativo, l.idf_cuenta_contable,
             COALESCE(l.cantidad, 0)
        FROM periodos_anuales a
        JOIN periodos_mensuales m   ON m.idf_periodo_anual = a.id_periodo_anual
        JOIN documentos_contables d ON d.idf_periodo_mensual = m.id_periodo_mensual
        JOIN detalles_de_diario l   ON l.idf_documento_contable = d.id_documento_contable
       WHERE CAST(:empresa AS VARCHAR(10)) IN ('', a.idf_empresa)
       ORDER BY a.idf_empresa, %1, d.fecha, d.secuencia_mes_fiscal, d.id_documento_contable)")
                              .arg(sql_posicion_del_mes()),
                          id_empresa);
  std::map<Text, Uso> usos;
  Libros libros;
  Text empresa, asiento, tipo, cuenta, anterior = "";
  Number mes, cantidad;
  bool hay = lineas.fetch(empresa, asiento, tipo, mes, cuenta, cantidad);
  while (hay) {
    if (empresa != anterior) libros = {};
    anterior = empresa;
    libros.comenzar_asiento();
    Uso& uso = usos[tipo];
    const bool es_fin_de_ano = mes >= 12;
    for (const Text este = asiento; hay && asiento == este;
         hay = lineas.fetch(empresa, asiento, tipo, mes, cuenta, cantidad))
      libros.agregar(cuenta, de_resultado.contains(cuenta.text()), cantidad);
    ++(es_fin_de_ano && libros.cierra() ? uso.cierran : libros.abre() ? uso.abren : uso.otros);
  }
  return usos;
}

}  // namespace

Fault poner_pais(const Text& id_empresa) {
  const int puestos = conexionbd.of_bd().execute(
      "UPDATE empresas SET iso_pais = 'GT' "
      "WHERE iso_pais IS NULL AND CAST(:empresa AS VARCHAR(10)) IN ('', id_empresa)",
      id_empresa);
  return puestos < 0 ? Fault(conexionbd.of_bd().sqlerrtext()) : Fault();
}

Fault escribir_nits_como_el_registro() {
  const int corregidos = conexionbd.of_bd().execute(R"(
      EXECUTE BLOCK AS
      BEGIN
        FOR SELECT escrito, nit
              FROM (SELECT DISTINCT idf_nit escrito FROM documentos_contables)
              JOIN clientes_y_proveedores ON UPPER(nit) = UPPER(escrito)
             WHERE NOT EXISTS (SELECT 1 FROM clientes_y_proveedores c WHERE c.nit = escrito)
                AS CURSOR otro
        DO UPDATE documentos_contables SET idf_nit = :otro.nit WHERE idf_nit = :otro.escrito;
      END)");
  return corregidos < 0 ? conexionbd.of_bd().fault() : Fault();
}

Text tipos_por_marcar(const Text& id_empresa) {
  const Connection::Snapshot un_momento(conexionbd.of_bd());
  const std::map<Text, Uso> usos = usos_de_los_tipos(id_empresa);
  QStringList tipos;
  bool hay_mezclados = false;
  Text id, empresa, tipo;
  for (auto c = conexionbd.of_bd().cursor("SELECT id_documento, e.nombre, t.nombre FROM documentos t "
                                          "JOIN empresas e ON id_empresa = idf_empresa ORDER BY 2, 3");
       c.fetch(id, empresa, tipo);) {
    const auto uso = usos.find(id);
    if (uso == usos.end() || uso->second.cierran + uso->second.abren == 0) continue;
    const auto& [cierran, abren, otros] = uso->second;
    const bool es_mezclado = otros > 0 || (cierran > 0 && abren > 0);
    hay_mezclados |= es_mezclado;
    tipos += empresa.text() + ", " + tipo.text() + ": asientos de " + (cierran > 0 ? "cierre" : "apertura") +
             (es_mezclado ? ", entre otros" : "");
  }
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  if (tipos.isEmpty()) return "";
  Text aviso =
      "\r\n\r\nLa versión 1 no distinguía los asientos de cierre ni los de apertura, y así el resultado "
      "de un año cerrado sale en 0.00. Marque sus tipos en Configuración > Tipos de documentos, donde dice "
      "\"Este tipo se usará\":\r\n" +
      Value(tipos.join("\r\n"));
  if (hay_mezclados)
    aviso +=
        "\r\n\r\nDonde dice \"entre otros\", márquelo solo si todos sus asientos son de cierre, o todos de "
        "apertura. Si no, ingrese de nuevo esos asientos con un tipo propio.";
  return aviso;
}
