// The rules of NITs: how one is typed, and what becomes of the documents of one that is changed or deleted.
#include "catalogs/parties/w_clientes_y_proveedores.h"

#include "app/conexiones.h"
#include "common/asientos.h"
#include "common/clientes_y_proveedores.h"
#include "common/codigos_de_documentos.h"
#include "common/documentos_repetidos.h"
#include "common/nit.h"
#include "common/salvar.h"
#include "common/ventanas.h"
#include "runtime/database/patience.h"
#include "runtime/values/functions.h"
#include "ui/select/ws_clientes_y_proveedores.h"

namespace {

bool tiene_documentos(const Text& nit) {
  return conexionbd.of_bd()
             .select("SELECT FIRST 1 1 FROM documentos_contables WHERE idf_nit = :nit", nit)
             .value_or(0) == 1;
}

// "NIT [576937-K] de Distribuidora La Ceiba"
Text con_su_nombre(const Text& nit) {
  return "NIT [" + nit + "] de " + coalesce(f_razon_social_proveedor(nit), "");
}

// The documents of a NIT; with a name, only those that carry it.
const QString suyos =
    " FROM documentos_contables WHERE idf_nit = :nit "
    "AND (CAST(:nombre AS VARCHAR(120)) IS NULL OR nombre_comercial = :nombre) ";

// Whoever is changing them is waited for, and waits until this save has ended.
Fault bloquear_meses(const Text& nit, const Text& nombre = null) {
  Connection& bd = conexionbd.of_bd();
  Text id;
  std::vector<Text> meses;
  for (auto filas = bd.cursor(
           "SELECT DISTINCT idf_periodo_mensual" + suyos + "AND idf_periodo_mensual IS NOT NULL ORDER BY 1",
           nit, nombre);
       filas.fetch(id);)
    meses.push_back(id);
  if (Fault fallo = bd.fault()) return fallo;
  for (const Text& mes : meses)
    if (Fault fallo = bloquear_mes(mes)) return fallo;
  return {};
}

Fault bloquear_documentos(const Text& nit, const Text& nombre = null) {
  if (Fault fallo = bloquear_meses(nit, nombre)) return fallo;
  Connection& bd = conexionbd.of_bd();
  with_patience(bd, [&] {
    Text id;
    auto documentos = bd.cursor("SELECT id_documento_contable" + suyos + "WITH LOCK", nit, nombre);
    while (documentos.fetch(id)) continue;
  });
  return bd.fault();
}

// The lines of these documents that begin with their NIT, "[1234567-8] (A15) Papel", name the new one: else
// the journal would tell of another party than its headings. With `|| ''` the database starts from the
// documents.
Fault trasladar_descripciones(const Text& de, const Text& a) {
  Connection& bd = conexionbd.of_bd();
  const QString sql = QString(R"(
      MERGE INTO detalles_de_diario l
      USING (SELECT id_documento_contable %1) d ON l.idf_documento_contable = d.id_documento_contable || ''
       WHEN MATCHED AND l.descripcion STARTING WITH CAST(:anterior AS VARCHAR(30))
       THEN UPDATE SET l.descripcion = LEFT(REPLACE(l.descripcion, CAST(:anterior AS VARCHAR(30)),
                                                    CAST(:nueva AS VARCHAR(30))), 240))")
                          .arg(suyos);
  const int corregidas = bd.execute(sql, de, null, "[" + de + "] ", "[" + a + "] ");
  return corregidas < 0 ? Fault(bd.sqlerrtext()) : Fault();
}

// Gives the documents of all companies to another NIT, in closed months too. A name that one took over from
// the register goes with it, one that was typed stays. A template goes along where the other has none.
Fault trasladar_documentos(const Text& de, const Text& a) {
  Connection& bd = conexionbd.of_bd();
  if (Fault fallo = bloquear_documentos(de)) return fallo;
  if (Fault fallo = trasladar_descripciones(de, a)) return fallo;
  const int trasladados = bd.execute(
      "UPDATE documentos_contables SET idf_nit = :nuevo, nombre_comercial = "
      "IIF(nombre_comercial = (SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nit), "
      "(SELECT razon_social FROM clientes_y_proveedores WHERE nit = :nuevo), nombre_comercial) "
      "WHERE idf_nit = :nit",
      a, de);
  const bool con_sus_plantillas =
      trasladados >= 0 &&
      bd.execute(
          "UPDATE empresas_cyp p SET p.idf_nit = :nuevo WHERE p.idf_nit = :nit AND NOT EXISTS "
          "(SELECT 1 FROM empresas_cyp o WHERE o.idf_empresa = p.idf_empresa AND o.idf_nit = :nuevo)",
          a, de) >= 0;
  return con_sus_plantillas ? revisar_nit(a) : Fault(bd.sqlerrtext());
}

// The documents of a NIT that another one has as well, each in a line. Receipts are numbered apart.
Fault buscar_repetidos(const Text& de, const Text& en, QStringList& repetidos) {
  Connection& bd = conexionbd.of_bd();
  Text documento;
  auto documentos = bd.cursor(QString(R"(
      SELECT DISTINCT t.abreviatura || ' ' || IIF(d.serie <> '', d.serie || '-', '') || d.numero || ', '
                      || COALESCE(e.nombre, '')
        FROM documentos_contables d
        JOIN documentos t           ON t.id_documento = d.idf_documento || ''
        JOIN empresas e             ON e.id_empresa = t.idf_empresa || ''
        JOIN documentos_contables o ON %1 = %2
        JOIN documentos otro        ON otro.id_documento = o.idf_documento || ''
       WHERE d.idf_nit = :de AND o.idf_nit || '' = :en AND otro.idf_empresa = t.idf_empresa
         AND (otro.id_documento = t.id_documento OR '0' NOT IN (t.forma_que_afecta_iva, otro.forma_que_afecta_iva))
         AND %3 AND %4 AND o.estado_del_documento = '1' AND o.idf_documento_anulacion IS NULL
       ORDER BY 1)")
                                  .arg(condicion::numero_comparable("o"), condicion::numero_comparable("d"),
                                       condicion::puede_ser_el_mismo(), condicion::sigue_vigente),
                              de, en);
  while (documentos.fetch(documento)) repetidos << documento.text();
  return bd.fault();
}

// The purchases for which the VAT books would show another VAT: only one of the two is a small taxpayer.
Number compras_con_otro_iva(const Text& de, const Text& a) {
  return conexionbd.of_bd()
      .select(QString(R"(
      SELECT COUNT(*)
        FROM clientes_y_proveedores uno
        JOIN clientes_y_proveedores otro ON otro.nit = :nuevo
        JOIN documentos_contables d      ON d.idf_nit = uno.nit
        JOIN documentos t                ON t.id_documento = d.idf_documento || ''
       WHERE uno.nit = :nit AND d.valor <> 0 AND %1
         AND COALESCE(uno.pequeno_contribuyente, 'N') <> COALESCE(otro.pequeno_contribuyente, 'N'))")
                  .arg(condicion::es_de_compras),
              a, de)
      .value_or(0);
}

const QString esta_en_un_mes_cerrado =
    "EXISTS (SELECT 1 FROM periodos_mensuales m "
    "WHERE m.id_periodo_mensual = d.idf_periodo_mensual AND m.periodo_abierto = 'N')";
const QString es_venta_de_un_mes_cerrado =
    QString("EXISTS (SELECT 1 FROM documentos t WHERE t.id_documento = d.idf_documento AND %1) AND ")
        .arg(condicion::es_de_ventas) +
    esta_en_un_mes_cerrado;

// The documents that took the former name from the register take the new one. Sales without any show the
// register's.
Fault cambiar_nombre(const Text& nit, const Text& anterior, const Text& nuevo,
                     bool tambien_en_meses_cerrados) {
  Connection& bd = conexionbd.of_bd();
  if (!tambien_en_meses_cerrados &&
      bd.execute("UPDATE documentos_contables d SET d.nombre_comercial = :anterior "
                 "WHERE d.idf_nit = :nit AND COALESCE(d.nombre_comercial, '') = '' AND " +
                     es_venta_de_un_mes_cerrado,
                 anterior, nit) < 0)
    return bd.sqlerrtext();
  const QString cuales = tambien_en_meses_cerrados ? QString() : " AND NOT " + esta_en_un_mes_cerrado;
  const int cambiados = bd.execute(
      "UPDATE documentos_contables d SET d.nombre_comercial = :nuevo "
      "WHERE d.idf_nit = :nit AND d.nombre_comercial = :anterior" +
          cuales,
      nuevo, nit, anterior);
  return cambiados < 0 ? Fault(bd.sqlerrtext()) : Fault();
}

Fault revisar_que_no_queden_documentos(const Text& nit) {
  Connection& bd = conexionbd.of_bd();
  const bool quedan = tiene_documentos(nit);
  if (Fault fallo = bd.fault()) return fallo;
  if (!quedan) return {};
  return "El NIT [" + nit +
         "] tiene documentos que se contabilizaron mientras tanto. Bórrelo de nuevo para elegir a qué otro "
         "pasan.";
}

}  // namespace

w_clientes_y_proveedores::w_clientes_y_proveedores(Kind tipo)
    : w_base_1_entidad("Clientes y proveedores", "dw_clientes_y_proveedores", Filas::DeTodos, tipo) {
  ii_help_topic_id = 5;
  wf_registrar_entidad("el nit de ", "razon_social");
  wf_campo_protegido("nit");
  wf_campos_con_historia({{{"pequeno_contribuyente"},
                           QString(R"(
      SELECT d.id_documento_contable FROM documentos_contables d
        JOIN documentos t ON t.id_documento = d.idf_documento || ''
       WHERE d.idf_nit = :nit AND d.valor <> 0 AND %1)")
                               .arg(condicion::es_de_compras)}},
                         "Sus asientos conservan el IVA con que se contabilizaron. Los libros de compras que "
                         "se impriman de nuevo los mostrarán con los datos de ahora.\r\n\r\nSi revierte uno "
                         "de ellos, su asiento devuelve el IVA de entonces, y el libro, el de ahora.");
  f_pone_indicador_de_fila(dw_1, rgb(255, 255, 0));
  dw_1.before_deletion = [this](const Value& nit) { return antes_de_borrar(nit); };

  tabpage_2.set_tip("Plantilla de jornalización");
  tabpage_2.set_shown(empresa.id() != "");
  wf_agregar_lista({.dw = &dw_2,
                    .de_la_fila = true,
                    .fija = true,
                    .que_ayuda = "La plantilla se guarda con Shift+F7 en el ingreso de documentos."});
}

int w_clientes_y_proveedores::dw_1_ue_recuperar() {
  borrados_.clear();
  return dw_1.retrieve();
}

// ---- the template

void w_clientes_y_proveedores::tab_1_selectionchanged(int pagina) {
  w_base_1_entidad::tab_1_selectionchanged(pagina);
  dw_2_ue_recuperar();
}

// Only while it is looked at: the cursor goes through the register without a query for each row.
int w_clientes_y_proveedores::dw_2_ue_recuperar() {
  if (tab_1.selected() == 1) return 0;
  dw_2.column("cuenta").set_mask(empresa.mascara());
  if (dw_1.row() > 0) return dw_2.retrieve(empresa.id(), dw_1.get(dw_1.row(), "nit"));
  dw_2.reset();
  return 0;
}

// ---- typing

int w_clientes_y_proveedores::dw_1_itemchanged(int fila, Text campo, Text texto) {
  const Text nit = upper(trim(texto));
  if (campo != "nit" || nit == "") return 0;
  if ((!f_validar_nit(nit) && !confirmar_nit(nit)) || !wf_es_otro(nit)) return refused_and_told;
  dw_1.set(fila, "nit", nit);
  return 2;
}

// Who corrects how one is written registers it anew, and gives it the documents of the former one.
bool w_clientes_y_proveedores::wf_es_otro(const Text& nit) const {
  Text registrado = nit;
  if (!f_existe_cliente_y_proveedor(registrado) || registrado == nit || borrados_.contains(registrado.text()))
    return true;
  return lo_quiere_asi("Alerta", "Ya está registrado el NIT " + registrado + " (" +
                                     f_razon_social_proveedor(registrado) +
                                     "). ¿Desea registrar también el NIT " + nit + "?");
}

// ---- deleting

void w_clientes_y_proveedores::dw_1_ue_eliminar() {
  const int fila = dw_1.row();
  if (fila == 0) return;
  if (dw_1.status(fila) == RowStatus::New && !dw_1.is_typing())
    return w_base_1_entidad::dw_1_ue_eliminar();  // nothing is in it
  const Text nit = dw_1.get(fila, "nit");
  // The documents of a NIT that was only typed belong to a row that stays.
  const bool esta_guardado = dw_1.status(fila) >= RowStatus::Stored;
  Text destino = "";
  if (esta_guardado && wf_validar_documentos_nit(nit, destino) < 0) return;
  const Text escrito = dw_1.column_name() == "nit" ? dw_1.edit_text() : Text("");  // not accepted yet
  if (messagebox(
          "Borrar el NIT [" + coalesce(nit, escrito) + "] de ' " + wf_nombre_de_fila(lista(dw_1), fila) + "'",
          "¿Está seguro que desea hacerlo?", icon::Question, button::SiNo, 2) != 1)
    return;
  if (esta_guardado) {
    // What was to come here goes on with the rest.
    for (auto& [otro, suyo] : borrados_)
      if (suyo == nit) suyo = destino;
    borrados_[nit.text()] = destino;
  }
  dw_1.remove(fila);
}

std::vector<Text> w_clientes_y_proveedores::con_los_que_recibe(const Text& nit) const {
  std::vector<Text> nits{nit};
  for (const auto& [otro, destino] : borrados_)
    if (destino == nit) nits.push_back(otro);
  return nits;
}

// -1 when they can't be counted.
int w_clientes_y_proveedores::documentos_de(const Text& nit) const {
  int documentos = 0;
  for (const Text& uno : con_los_que_recibe(nit)) {
    int suyos = 0;
    conexionbd.of_bd()
        .select("SELECT COUNT(*) FROM documentos_contables WHERE idf_nit = :nit", uno)
        .into(suyos);
    if (conexionbd.of_bd().fault()) return -1;
    documentos += suyos;
  }
  return documentos;
}

// An invoice that was entered under the wrong NIT and again under the right one would be in the VAT book
// twice.
bool w_clientes_y_proveedores::wf_confirmar_repetidos(const Text& de, const Text& a) const {
  constexpr int caben = 15;
  QStringList repetidos;
  for (const Text& uno : con_los_que_recibe(de))
    for (const Text& otro : con_los_que_recibe(a))
      if (desistir_si_fallo(buscar_repetidos(uno, otro, repetidos))) return false;
  if (repetidos.isEmpty()) return true;
  const int otros = int(repetidos.size()) - caben;
  return lo_quiere_asi(
      "Confirmación",
      "El NIT [" + a + "] ya tiene estos documentos:\r\n\r\n" + Text(repetidos.mid(0, caben).join("\r\n")) +
          (otros > 0 ? "\r\ny otros " + Text(otros) : Text("")) +
          "\r\n\r\nQuedarían dos veces en sus libros. Para evitarlo, conteste No y elimine antes "
          "los repetidos.\r\n\r\n¿Desea trasladarlos así?");
}

bool w_clientes_y_proveedores::wf_confirmar_traslado(const Text& de, const Text& a) const {
  Number con_otro_iva;
  for (const Text& uno : con_los_que_recibe(de)) con_otro_iva += compras_con_otro_iva(uno, a);
  if (desistir_si_fallo(conexionbd.of_bd().fault())) return false;
  const Text sus_libros =
      con_otro_iva == 0
          ? Text(" ")
          : "\r\n\r\nSolo uno de los dos es pequeño contribuyente. Compras que los libros de IVA "
            "mostrarán con otro IVA: " +
                string(con_otro_iva, "#,##0") +
                ", también en meses cerrados y en libros ya impresos.\r\n\r\n";
  return messagebox({.titulo = "Confirme",
                     .mensaje = "Me ha pedido que cambie los documentos del " + con_su_nombre(de) +
                                " y que los haga corresponder al " + con_su_nombre(a) + "." + sus_libros +
                                "¿Está seguro que desea hacerlo? (No hay forma de revertir el cambio)",
                     .simbolo = icon::Question,
                     .botones = button::SiNo,
                     .predeterminado = 2,
                     .es_previsible = con_otro_iva == 0}) == 1;
}

int w_clientes_y_proveedores::wf_validar_documentos_nit(const Text& as_nit, Text& destino) {
  const int documentos = documentos_de(as_nit);
  if (documentos == 0) return 1;
  if (documentos < 0) {
    messagebox("Error", conexionbd.of_bd().sqlerrtext());
    return -1;
  }
  if (messagebox("Alerta",
                 "El " + con_su_nombre(as_nit) + " tiene " + Text(documentos) +
                     " documentos ya contabilizados en todas las empresas. ¿Desea cambiar esos documentos a "
                     "otro proveedor?",
                 icon::Question, button::SiNo, 2) != 1)
    return -1;
  if (gs_usuario != "admin") {
    messagebox("Lo siento",
               "Solo puedo permitir una operación tan delicada al administrador del sistema pues la misma "
               "afecta a empresas a las cuales usted puede no tener derecho");
    return -1;
  }
  const Text elegido = open_window<ws_clientes_y_proveedores_eliminar>(as_nit).text;
  if (elegido == "" || elegido == as_nit) return -1;
  if (borrados_.contains(elegido.text())) {
    messagebox("Restricción del sistema",
               "El NIT [" + elegido + "] se borrará cuando salve. Elija otro para los documentos.");
    return -1;
  }
  if (!wf_confirmar_repetidos(as_nit, elegido)) return -1;
  if (!wf_confirmar_traslado(as_nit, elegido)) return -1;
  destino = elegido;
  return 1;
}

// ---- saving

// The books of closed months have been printed, perhaps filed. Only those of sales can keep a former name.
bool w_clientes_y_proveedores::wf_confirmar() {
  con_nombre_nuevo_.clear();
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text anterior = coalesce(dw_1.original(fila, "razon_social"), "");
    if (!wf_cambio(fila, "razon_social") || anterior == "") continue;
    const Text nit = dw_1.get(fila, "nit");
    int ventas = 0, compras = 0;
    conexionbd.of_bd()
        .select(
            QString("SELECT COUNT(IIF(%1 AND COALESCE(d.nombre_comercial, '') IN ('', :anterior), 1, NULL)), "
                    "COUNT(IIF(%2 AND d.valor <> 0, 1, NULL)) FROM documentos_contables d "
                    "JOIN documentos t ON t.id_documento = d.idf_documento || '' "
                    "WHERE d.idf_nit = :nit AND %3")
                .arg(condicion::es_de_ventas, condicion::es_de_compras, esta_en_un_mes_cerrado),
            anterior, nit)
        .into(ventas, compras);
    if (desistir_si_fallo(conexionbd.of_bd().fault())) return false;
    const Text titulo = "Otro nombre para el NIT [" + nit + "]";
    const Text lo_siguen =
        "El libro mayor y los libros de compras muestran siempre el nombre nuevo, también en "
        "meses cerrados.";
    if (ventas == 0 && compras > 0 &&
        !lo_quiere_asi(titulo, "Compras a \"" + anterior +
                                   "\" en meses cerrados: " + string(Number(compras), "#,##0") + ".\r\n\r\n" +
                                   lo_siguen + "\r\n\r\n¿Desea salvar el nombre nuevo?"))
      return false;
    if (ventas == 0) continue;
    const int respuesta = messagebox(
        {.titulo = titulo,
         .mensaje =
             "Ventas a \"" + anterior + "\" en meses cerrados: " + string(Number(ventas), "#,##0") +
             ".\r\n\r\n¿Es una corrección?\r\n\r\nSi: también esos meses mostrarán el nombre corregido, "
             "en libros de ventas ya impresos.\r\nNo: se llama así desde ahora. Los libros de ventas de "
             "meses cerrados conservan el nombre anterior.\r\n\r\n" +
             lo_siguen,
         .simbolo = icon::Question,
         .botones = button::SiNoCancelar,
         .predeterminado = 2,
         .es_previsible = false});
    if (respuesta == 3) return false;
    if (respuesta == 2) con_nombre_nuevo_ << nit.text();
  }
  return true;
}

int w_clientes_y_proveedores::dw_1_ue_salvar() {
  if (w_base_1_entidad::dw_1_ue_salvar() < 0) return -1;
  avisar_a_las_ventanas("ue_documentos_cambiados");
  borrados_.clear();
  if (!con_otra_retencion_.isEmpty())
    messagebox("Mensaje del sistema", "Ya hay documentos de " + Text(con_otra_retencion_.join(", ")) +
                                          ".\r\n\r\nConservan la retención con que se contabilizaron.");
  return 1;
}

Fault w_clientes_y_proveedores::wf_revisar() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (is_new(dw_1.status(fila)))
      if (Fault fallo = revisar_que_nadie_lo_registre(dw_1.get(fila, "nit"))) return fallo;
  return {};
}

// Before the register's rows are written, since whoever books a document locks its month first.
Fault w_clientes_y_proveedores::wf_bloquear() {
  for (int fila = 1; fila <= dw_1.row_count(); ++fila)
    if (wf_cambio(fila, "razon_social"))
      if (Fault fallo =
              bloquear_documentos(dw_1.get(fila, "nit"), coalesce(dw_1.original(fila, "razon_social"), "")))
        return fallo;
  std::vector<Text> nits;
  for (const auto& [nit, destino] : borrados_) {
    nits.push_back(nit);
    if (Fault fallo = bloquear_meses(nit)) return fallo;
  }
  return reservar_nits(nits);
}

Fault w_clientes_y_proveedores::wf_antes_de_salvar() {
  con_otra_retencion_.clear();
  Fault fallo;
  with_patience(conexionbd.of_bd(), [&] {
    conexionbd.of_bd().rollback();  // whoever waits for a NIT that goes is first
    fallo = wf_bloquear();
  });
  return fallo;
}

// Documents that came from another NIT in the same save have the name of this one as it was.
Fault w_clientes_y_proveedores::wf_despues_de_salvar() {
  Connection& bd = conexionbd.of_bd();
  for (int fila = 1; fila <= dw_1.row_count(); ++fila) {
    const Text nit = dw_1.get(fila, "nit");
    if (wf_cambio(fila, "razon_social"))
      if (Fault fallo =
              cambiar_nombre(nit, dw_1.original(fila, "razon_social"), dw_1.get(fila, "razon_social"),
                             !con_nombre_nuevo_.contains(nit.text())))
        return fallo;
    if (wf_cambio(fila, "porcentaje_retencion")) {
      if (tiene_documentos(nit)) con_otra_retencion_ += nit.text();
      if (Fault fallo = bd.fault()) return fallo;
    }
  }
  return {};
}

// Documents may have come since the user was asked. A NIT that they keep returns to the list, and what was
// chosen for it is forgotten.
Fault w_clientes_y_proveedores::antes_de_borrar(const Text& nit) {
  const Text destino = borrados_[nit.text()];
  Fault fallo;
  if (destino != "") fallo = trasladar_documentos(nit, destino);
  if (!fallo) fallo = revisar_que_no_queden_documentos(nit);
  if (fallo && !conexionbd.of_bd().fault()) borrados_.erase(nit.text());
  return fallo;
}
