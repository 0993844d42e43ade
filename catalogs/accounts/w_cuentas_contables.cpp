// The rules of an account, and the checks before a chart is saved.
#include "catalogs/accounts/w_cuentas_contables.h"

#include <algorithm>
#include <map>
#include <set>

#include "app/conexiones.h"
#include "app/globales.h"
#include "common/cuentas.h"
#include "common/empresa_actual.h"
#include "common/empresas.h"
#include "common/mascaras.h"
#include "common/salvar.h"
#include "common/textos.h"
#include "common/ventanas.h"
#include "runtime/database/faults.h"
#include "runtime/values/functions.h"

namespace {

const char* const documentos_en_la_cuenta =
    "SELECT idf_documento_contable FROM detalles_de_diario WHERE idf_cuenta_contable = :id_cuenta_contable";
// Selects the documents that move to another group of the cash flow statement when the account's category
// changes. Accounts without a category ('R') are left out, because they only leave the group "Revise la
// configuración".
const char* const documentos_en_el_flujo =
    "SELECT d.idf_documento_contable FROM cuentas_contables c "
    "JOIN detalles_de_diario d ON d.idf_cuenta_contable = c.id_cuenta_contable "
    "WHERE c.id_cuenta_contable = :id_cuenta_contable AND c.es_cuenta_de_isr <> 'R'";

// The type for accumulated depreciation. It counts as a liability, but many charts have it among the assets.
const char* const depreciacion_acumulada = "0003";

// Reads the company's stored accounts, including those that another workstation has added meanwhile. Accounts
// deleted in the list are left out, because the next save deletes them.
Fault leer_guardadas(const Text& empresa, const DataStore& lista,
                     const std::function<void(const Text& cuenta, const Text& nombre)>& leer) {
  QSet<QString> borradas;
  if (lista.deleted_count() > 0)
    for (const auto& guardada : lista.originals({"id_cuenta_contable"}))
      if (lista.find("id_cuenta_contable", guardada[0]) == 0) borradas.insert(guardada[0].text());
  Connection& bd = conexionbd.of_bd();
  Text id, cuenta, nombre;
  for (auto cuentas = bd.cursor("SELECT id_cuenta_contable, cuenta, COALESCE(nombre, '') "
                                "FROM cuentas_contables WHERE idf_empresa = :empresa AND cuenta IS NOT NULL "
                                "ORDER BY cuenta, id_cuenta_contable",
                                empresa);
       cuentas.fetch(id, cuenta, nombre);)
    if (!borradas.contains(id.text())) leer(cuenta, nombre);
  return bd.fault();
}

}  // namespace

w_cuentas_contables::w_cuentas_contables() : w_base_1_entidad("Catálogo de cuentas", "dw_cuentas_contables") {
  ii_help_topic_id = 6;
  wf_registrar_entidad("la cuenta contable", "nombre", "cuenta");
  wf_campo_llave("id_cuenta_contable");
  wf_campo_protegido("cuenta");
  dw_1.mandatory = {"cuenta", "nombre", "idf_tipo_de_cuenta"};  // reports skip accounts that lack one of them
  wf_campos_con_historia({{{"clasificacion", "idf_sucursal"}, documentos_en_la_cuenta},
                          {{"es_cuenta_de_isr"}, documentos_en_el_flujo}},
                         "Una cuenta nueva los deja como están.");
  uo_botones.of_habilitar_importar();
}

int w_cuentas_contables::dw_1_ue_recuperar() {
  wf_leer_mascara();
  if (const Fault fallo = conexionbd.of_bd().fault()) {
    dw_1.reset();
    report_fault("Error de base de datos", fallo.text());
    return -1;
  }
  ib_importadas = false;
  return w_base_1_entidad::dw_1_ue_recuperar();
}

void w_cuentas_contables::wf_llenar_listas() {
  dw_1.fill_list("idf_tipo_de_cuenta");
  dw_1.fill_optional_list("idf_sucursal", empresa.id());
  const bool hay_sucursales = dw_1.child("idf_sucursal").find("activa", "S") > 0;
  const QString segun_fila = "if(isrownew(),%1,%2)";
  dw_1.column("idf_sucursal")
      .set_protect(hay_sucursales ? Setting(0) : segun_fila.arg(0).arg(1))
      .set_background(hay_sucursales ? Setting(gl_color_dropdown)
                                     : segun_fila.arg(gl_color_dropdown).arg(gl_fondo));
}

void w_cuentas_contables::wf_leer_mascara() {
  is_mascara_guardada = f_mascara_cuenta_empresa(empresa.id());
  wf_usar_mascara(is_mascara_guardada);
}

void w_cuentas_contables::wf_usar_mascara(const Text& as_mascara) {
  is_mascara = as_mascara;
  dw_1.column("cuenta").set_mask(as_mascara);
}

// Returns a fault if the company has no mask for account codes: some old archives lack it. A missing mask is
// read again first, because the last read may have failed.
Fault w_cuentas_contables::wf_revisar_formato() {
  if (coalesce(is_mascara, "") == "") wf_leer_mascara();
  if (coalesce(is_mascara, "") != "") return {};
  return "Falta elegir el formato de las cuentas de esta empresa. Se hace en Configuración > Empresas.";
}

Value w_cuentas_contables::wf_clasificacion(const Value& tipo) {
  const DataStore& tipos = dw_1.child("idf_tipo_de_cuenta");
  return tipos.get(tipos.find("id_tipo_de_cuenta", tipo), "clasificacion");
}

int w_cuentas_contables::dw_1_itemchanged(int fila, Text campo, Text texto) {
  if (campo == "idf_tipo_de_cuenta") dw_1.set(fila, "clasificacion", wf_clasificacion(texto));
  if (campo != "cuenta" || coalesce(texto, "") == "") return 0;
  if (const Fault fallo = wf_revisar_formato()) return wf_mensaje_error(dw_1, fallo.text());
  if (!f_cuenta_contable_correcta(texto, is_mascara))
    return wf_mensaje_error(dw_1, "Zerozez uvirurur requiere que ingrese todos los dígitos en la cuenta");
  wf_uso_y_nivel(dw_1, fila, texto);
  return 0;
}

void w_cuentas_contables::wf_uso_y_nivel(DataStore& cuentas, int fila, const Text& cuenta) const {
  const Text uso_y_nivel = f_clasificar_uso_de_cuenta(cuenta, is_mascara);
  cuentas.set(fila, "uso_de_la_cuenta", left(uso_y_nivel, 1));
  cuentas.set(fila, "nivel_de_la_cuenta", Number(mid(uso_y_nivel, 2)));
}

void w_cuentas_contables::dw_1_ue_eliminar() {
  if (dw_1.row() == 0 || f_cuenta_tiene_dependencias(dw_1.get(dw_1.row(), "id_cuenta_contable"), "S")) return;
  w_base_1_entidad::dw_1_ue_eliminar();
}

// ---- saving

// Finds accounts that share a code. If the user types such a code in a document, it books on the account that
// was created first.
Fault w_cuentas_contables::wf_leer_repetidas(QStringList& repetidas) const {
  QSet<QString> nuevos;
  const auto comparar = [&](const Text& cuenta, const Text& nombre) {
    if (nuevos.contains(cuenta.text()))
      repetidas << (f_cuenta_con_guiones(cuenta, is_mascara) + " " + nombre).text();
  };
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text cuenta = coalesce(dw_1.get(fila, "cuenta"), "");
    if (cuenta == "" || (dw_1.status(fila) != RowStatus::NewModified && !wf_cambio(fila, "cuenta"))) continue;
    comparar(cuenta, coalesce(dw_1.get(fila, "nombre"), ""));
    nuevos.insert(cuenta.text());
  }
  // An imported chart needs no comparison: wf_despues_de_salvar() refuses it if accounts are stored.
  return nuevos.isEmpty() || ib_importadas ? Fault() : leer_guardadas(empresa.id(), dw_1, comparar);
}

bool w_cuentas_contables::wf_confirmar_codigos() {
  repetidas_.clear();
  if (deshacer_si_fallo(wf_leer_repetidas(repetidas_))) return false;
  return repetidas_.isEmpty() ||
         confirmar_lo_inusual("Confirmación", "Esta empresa ya tiene una cuenta con ese código:\r\n\r\n" +
                                                  Text(repetidas_.join("\r\n")) +
                                                  "\r\n\r\n¿Desea guardar otra con el mismo?");
}

// An expense with the type of an asset, for example, would be missing in the income statement.
bool w_cuentas_contables::wf_confirmar_clases() {
  if (ib_importadas) return true;
  const auto clase = [this](int fila) {
    // Costs (5) and expenses (6) count as one class, because many titles contain accounts of both.
    return std::min<int>(dw_1.get(fila, "clasificacion"), 5);
  };
  const int niveles = f_calcular_niveles(is_mascara);
  std::map<Text, std::multiset<int>> clases;  // the classes of the accounts below each title
  std::map<int, Text> nuevas;                 // the title above each new account, by the account's row
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text cuenta = coalesce(dw_1.get(fila, "cuenta"), ""), tipo = dw_1.get(fila, "idf_tipo_de_cuenta");
    if (cuenta == "" || tipo.is_null() || tipo == depreciacion_acumulada ||
        dw_1.get(fila, "uso_de_la_cuenta") != "O")
      continue;
    const Text titulo = f_cuenta_consolidadora(is_mascara, niveles, niveles, cuenta);
    clases[titulo].insert(clase(fila));
    if (dw_1.status(fila) == RowStatus::NewModified) nuevas[fila] = titulo;
  }
  QStringList raras;
  for (const auto& [fila, titulo] : nuevas)
    if (clases[titulo].size() > 1 && clases[titulo].count(clase(fila)) == 1)
      raras << (wf_nombre_de_fila(lista(dw_1), fila) + ": " + dw_1.shown_text(fila, "idf_tipo_de_cuenta"))
                   .text();
  return raras.isEmpty() ||
         confirmar_lo_inusual("Confirmación",
                              "Cuentas de otra clase que las demás de su título:\r\n\r\n" +
                                  Text(raras.join("\r\n")) +
                                  "\r\n\r\nLos estados financieros las mostrarían en otra parte. "
                                  "¿Desea guardarlas así?");
}

// Returns the number of documents with lines on accounts of income, costs or expenses.
static int documentos_con_resultados(const Text& id_empresa) {
  return conexionbd.of_bd()
      .select(R"(
          SELECT COUNT(DISTINCT d.idf_documento_contable)
            FROM cuentas_contables c
            JOIN tipos_de_cuenta t    ON t.id_tipo_de_cuenta = c.idf_tipo_de_cuenta AND t.clasificacion >= 4
            JOIN detalles_de_diario d ON d.idf_cuenta_contable = c.id_cuenta_contable
           WHERE c.idf_empresa = :empresa)",
              id_empresa)
      .value_or(0);
}

// Asks before the balance sheet shows the period's profit in another account. It uses the first account that
// has the type for profits, so a new or deleted account can change this. Also asks before a second account
// gets this type: if the first one is "Utilidades retenidas", the period's profit would be added to it.
bool w_cuentas_contables::wf_confirmar_utilidad() {
  const std::vector<Name> campos = {"id_cuenta_contable", "idf_tipo_de_cuenta", "uso_de_la_cuenta", "cuenta",
                                    "nombre"};
  std::vector<CuentaDelCatalogo> guardadas, cuentas;
  for (const std::vector<Value>& c : dw_1.originals(campos))
    guardadas.push_back({c[0], c[1], c[2], c[3], c[4]});
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const auto dato = [&](int campo) { return dw_1.get(fila, campos[campo]); };
    cuentas.push_back({dato(0), dato(1), dato(2), dato(3), dato(4)});
  }
  const CuentaDelCatalogo antes = cuenta_de_utilidad(guardadas), despues = cuenta_de_utilidad(cuentas);
  const int fila = dw_1.find("id_cuenta_contable", despues.id);
  const bool es_la_que_faltaba = antes.id == "" && dw_1.status(fila) == RowStatus::NewModified;
  if (antes.id != despues.id && !es_la_que_faltaba) {
    const int documentos = documentos_con_resultados(empresa.id());
    if (deshacer_si_fallo(conexionbd.of_bd().fault())) return false;
    if (documentos > 0)
      return wf_confirmar_documentos_que_siguen(
          {(antes.id == "" ? despues : antes).nombre.text()}, documentos,
          despues.id == ""
              ? Text("El balance general ya no tendría una cuenta para las utilidades del período.")
              : "El balance general mostraría las utilidades del período en \"" + despues.nombre + "\".");
  }

  const auto cuantas = [](const std::vector<CuentaDelCatalogo>& catalogo) {
    return std::ranges::count_if(catalogo, [](const CuentaDelCatalogo& una) {
      return una.tipo == gs_clasificacion_cuenta_utilidad && una.uso == "O";
    });
  };
  return ib_importadas || cuantas(guardadas) > 1 || cuantas(cuentas) < 2 ||
         confirmar_lo_inusual("Confirmación",
                              "Varias cuentas tendrían la clasificación \"Utilidades del período\". El "
                              "balance general mostraría esas utilidades en \"" +
                                  despues.nombre +
                                  "\".\r\n\r\nLa cuenta de años anteriores lleva \"Utilidades retenidas\". "
                                  "¿Desea guardarlas así?");
}

// Returns the row of the imported account that replaces the old account in `uso`: the one with the same code
// and, if possible, the same name. Returns 0 if there is none, or if codes can't be compared because the new
// chart formats them differently.
int w_cuentas_contables::wf_fila_que_reemplaza(const UsoDeCuenta& uso) const {
  if (is_mascara != is_mascara_guardada) return 0;
  const std::vector<int> filas = dw_1.find_all("cuenta", uso.cuenta);
  const auto suya = std::ranges::find_if(
      filas, [&](int fila) { return es_el_mismo_nombre(dw_1.get(fila, "nombre"), uso.nombre_de_cuenta); });
  return suya != filas.end() ? *suya : filas.empty() ? 0 : filas.front();
}

// After an import, document types and bank accounts use the new account with the same code and name. If only
// the code is the same, the user is asked: it could now be the code of the salaries, and the VAT of all sales
// would go there.
bool w_cuentas_contables::wf_confirmar_usos() {
  usos_.clear();
  if (!wf_es_otro_catalogo()) return true;
  if (deshacer_si_fallo(leer_usos_de_cuentas(empresa.id(), usos_))) return false;
  std::map<QString, QStringList> otras;  // the accounts to ask about, and what uses them
  std::vector<UsoDeCuenta*> con_otro_nombre;
  for (UsoDeCuenta& uso : usos_) {
    const int fila = wf_fila_que_reemplaza(uso);
    const Text nombre = coalesce(dw_1.get(fila, "nombre"), "");
    if (fila > 0) uso.nueva = dw_1.get(fila, "id_cuenta_contable");
    if (fila > 0 && es_el_mismo_nombre(nombre, uso.nombre_de_cuenta)) continue;
    if (fila > 0) con_otro_nombre.push_back(&uso);
    const Text cuenta = f_cuenta_con_guiones(uso.cuenta, is_mascara_guardada) + " " + uso.nombre_de_cuenta +
                        (fila > 0 ? ", ahora \"" + nombre + "\"" : Value(""));
    QStringList& suyos = otras[cuenta.text()];
    if (const QString quien = '"' + uso.nombre.text() + '"'; !suyos.contains(quien)) suyos << quien;
  }
  if (otras.empty()) return true;

  QString pregunta =
      "Estas cuentas están en uso, y el catálogo nuevo no las tiene o les da otro nombre:\r\n\r\n";
  for (const auto& [cuenta, quienes] : otras) pregunta += cuenta + ": " + quienes.join(", ") + "\r\n";
  const char* const despues = "sin cuenta. Elíjala en Configuración antes de ingresar documentos.";
  if (con_otro_nombre.empty())
    return confirmar_lo_inusual("Confirmación", pregunta + "\r\nLo que las usa queda " + despues +
                                                    "\r\n\r\n¿Desea guardar el catálogo así?");
  const int respuesta = messagebox({.titulo = "Confirmación",
                                    .mensaje = pregunta +
                                               "\r\n¿Son las mismas cuentas, con otro nombre?\r\n\r\nSi no "
                                               "lo son, o ya no están, lo que las usa queda " +
                                               despues,
                                    .simbolo = icon::Question,
                                    .botones = button::SiNoCancelar,
                                    .predeterminado = 3,
                                    .es_previsible = false});
  if (respuesta == 2)
    for (UsoDeCuenta* uso : con_otro_nombre) uso->nueva = null;
  return respuesta != 3;
}

int w_cuentas_contables::dw_1_ue_salvar() {
  if (w_base_1_entidad::dw_1_ue_salvar() < 0) return -1;
  // If the user has deleted all accounts of an imported chart, the chart's mask wasn't saved either. So the
  // window returns to the company's stored mask.
  if (dw_1.row_count() == 0) dw_1_ue_recuperar();
  ib_importadas = false;
  is_mascara_guardada = is_mascara;
  if (!empresa.es_la_actual() || is_mascara == gs_mascara_empresa) return 1;
  if (const Fault fallo = abrir_empresa(empresa.id())) report_fault("Error de base de datos", fallo.text());
  avisar_a_las_ventanas("ue_catalogos_cambiados", this);  // other windows show codes with the new mask
  return 1;
}

// Locks the company's row until the chart is stored. If two workstations fill the chart, the second one sees
// what the first one has saved.
Fault w_cuentas_contables::wf_antes_de_salvar() {
  if (Fault fallo = bloquear_empresa(empresa.id())) return fallo;
  const Text mascara = f_mascara_cuenta_empresa(empresa.id());
  if (Fault fallo = conexionbd.of_bd().fault()) return fallo;
  if (mascara != is_mascara_guardada)
    return "El formato de las cuentas de esta empresa cambió en otra estación de trabajo.\r\n\r\n"
           "Recupere el catálogo y repita los cambios.";
  QStringList repetidas;
  if (Fault fallo = wf_leer_repetidas(repetidas)) return fallo;
  for (const QString& aceptada : repetidas_) repetidas.removeOne(aceptada);
  if (!repetidas.isEmpty())
    return "Otra estación de trabajo guardó mientras tanto una cuenta con el mismo código:\r\n\r\n" +
           Text(repetidas.join("\r\n")) + "\r\n\r\nSi aun así desea guardar la suya, salve otra vez.";
  dw_1.before_deletion = nullptr;
  if (wf_es_otro_catalogo()) return wf_revisar_usos();
  dw_1.before_deletion = [](const Value& id) { return revisar_que_nadie_lo_use("cuentas_contables", id); };
  return {};
}

// Refuses the save if document types or bank accounts have got other accounts since the user was asked.
Fault w_cuentas_contables::wf_revisar_usos() const {
  std::vector<UsoDeCuenta> ahora;
  if (Fault fallo = leer_usos_de_cuentas(empresa.id(), ahora)) return fallo;
  if (std::ranges::equal(ahora, usos_, &UsoDeCuenta::es_el_mismo_que)) return {};
  return "Otra estación de trabajo cambió mientras tanto las cuentas de un tipo de documento o de una cuenta "
         "bancaria.\r\n\r\nSalve otra vez.";
}

// Refuses an imported chart if another workstation has stored accounts of this company meanwhile. Otherwise
// stores the chart's mask, and replaces the old accounts in document types and bank accounts by those of the
// chart.
Fault w_cuentas_contables::wf_despues_de_salvar() {
  if (!wf_es_otro_catalogo()) return {};
  Connection& bd = conexionbd.of_bd();
  int guardadas = 0, propias = 0;
  bd.select("SELECT COUNT(*) FROM cuentas_contables WHERE idf_empresa = :empresa", empresa.id())
      .into(guardadas);
  if (Fault fallo = bd.fault()) return fallo;
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) propias += dw_1.status(fila) == RowStatus::NewModified;
  if (guardadas > propias)
    return "Otra estación de trabajo ya guardó cuentas de esta empresa.\r\n\r\nRecupere el catálogo para "
           "verlas.";
  if (Fault fallo = pasar_a_las_nuevas(usos_)) return fallo;
  if (guardadas == 0 || is_mascara == is_mascara_guardada) return {};
  return f_mascara_cuenta_empresa_cambiar(empresa.id(), is_mascara) < 0 ? Fault(bd.sqlerrtext()) : Fault();
}
