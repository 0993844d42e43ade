// Gives the rows of an imported company new keys, and stores them.
#include "archive/empresa_importada.h"

#include <algorithm>

#include "app/conexiones.h"
#include "app/llaves.h"
#include "common/clientes_y_proveedores.h"
#include "common/empresas.h"
#include "common/mascaras.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/functions.h"
#include "runtime/window/progress.h"

// Fills a local map first and moves it into tablas_ only after the company has been checked, so a
// fault leaves tablas_ as it was. The tables are read in the order of tablas(), because
// archivo.leer() checks references against tables that it has already read. The other methods take
// their rows from tablas_, so this must have succeeded before any of them is called.
Fault EmpresaImportada::leer(ArchivoDeTablas& archivo) {
  Progress progreso("Importando datos", archivo.tamano());
  orden_.assign(archivo.tablas().begin(), archivo.tablas().end());
  std::map<Text, std::unique_ptr<DataStore>> tablas;
  for (const Text& tabla : orden_) {
    progreso.step("Leyendo " + Text(descripcion(tabla).titulo), archivo.tamano(tabla));
    // A table whose file the archive lacks gets an entry too, with no rows. So tablas_.contains()
    // is false just for tables that tablas() doesn't list, and at() works for all that it does.
    auto& filas = *tablas.emplace(tabla, std::make_unique<DataStore>()).first->second;
    if (Fault fallo = archivo.leer(tabla, filas, progreso)) return fallo;
  }
  const int empresas = tablas.at("empresas")->row_count();
  if (empresas == 0) return "El archivo especificado es inválido. No encuentro los datos de la empresa";
  if (empresas > 1) return "El archivo especificado es inválido. Contiene los datos de varias empresas";
  // Parties are stored last, because another workstation may delete some while the documents are stored. The
  // import then adds them again.
  std::ranges::stable_partition(orden_, [](const Text& una) { return una != "clientes_y_proveedores"; });
  // An entry's lines are shown in the order of their keys. New keys follow the order of the rows, so the rows
  // are sorted by their old keys first.
  DataStore& detalles = *tablas.at("detalles_de_diario");
  detalles.set_sort("id_detalle_de_diario");
  detalles.sort();
  tablas_ = std::move(tablas);
  // Must run before any NIT is changed, because the comparison of the VAT books needs the NITs as
  // the other office wrote them. Upper case comes after it for the same reason.
  recordar_registro();
  // In archives of the first version, NITs may be in lower case.
  if (archivo.es_de_version_1()) cambiar_nits([](const QString& nit) { return nit.toUpper(); });
  return {};
}

// Replaces NITs wherever the archive contains them. Journal lines may begin with one: "[576937K] (A15)".
void EmpresaImportada::cambiar_nits(const std::function<QString(const QString& nit)>& nuevo) {
  QHash<QString, QString> cambiados;  // "[576937K]" -> "[576937-K]"
  for (const auto& [tabla, columna] : {std::pair{"clientes_y_proveedores", "nit"},
                                       {"documentos_contables", "idf_nit"},
                                       {"empresas_cyp", "idf_nit"}}) {
    // tabla() would throw for a table that isn't in the map.
    if (!tablas_.contains(tabla)) continue;  // archives of version 1 lack the last one
    DataStore& filas = this->tabla(tabla);
    for (int fila = 1; fila <= filas.row_count(); ++fila) {
      const QString nit = filas.get(fila, columna).text(), otro = nuevo(nit);
      // Unchanged NITs get no entry in `cambiados`. If it stays empty, the journal lines below
      // aren't searched at all.
      if (otro == nit) continue;
      filas.set(fila, columna, otro);
      cambiados["[" + nit + "]"] = "[" + otro + "]";
    }
    // The archive may have two templates for a party whose NIT it writes in two ways.
    if (tabla == Text("empresas_cyp")) quitar_clientes_repetidos(filas, {}, columna);
  }
  DataStore& lineas = tabla("detalles_de_diario");
  for (int fila = 1; !cambiados.isEmpty() && fila <= lineas.row_count(); ++fila) {
    const QString texto = lineas.get(fila, "descripcion").text();
    // Without a "]", indexOf() gives -1 and `fin` is 0; the empty text that results is no key,
    // because each key has its brackets. In "[576937K] (A15)" the bracket is at 8, so `fin` is 9:
    // the first 9 characters are looked up, and " (A15)" is put back after the new NIT. A NIT
    // further inside the text isn't replaced. The new NIT may be longer, so the result is cut to
    // 240 characters.
    const qsizetype fin = texto.indexOf(u']') + 1;
    if (const auto otro = cambiados.constFind(texto.left(fin)); otro != cambiados.constEnd())
      lineas.set(fila, "descripcion", left(*otro + texto.sliced(fin), 240));
  }
}

// The other office may have registered a party as "576937K", and this one as "576937-K". NITs that the other
// office hasn't registered stay as they are, because its VAT books leave out their documents, and the
// imported ones must leave them out, too.
void EmpresaImportada::escribir_nits(const QHash<QString, Text>& registrados) {
  // `por_letras` finds this office's way of writing a NIT by its letters and digits alone.
  // `de_aqui` has an entry for each party of the archive whose NIT isn't registered here in
  // exactly the same form.
  QHash<QString, QString> por_letras, de_aqui;  // both: "576937K" -> "576937-K"
  QStringList nits = registrados.keys();
  // A hash returns its keys in no fixed order, so without sorting the choice could differ between
  // runs. The order is descending and later entries overwrite earlier ones: of "576937K" and
  // "576937-K", the latter comes last and stays, because "-" sorts before "K".
  std::ranges::sort(nits, std::greater());  // of several with the same letters, the first one is kept
  for (const QString& nit : nits)
    if (const Text letras = sin_guiones(nit); letras != "") por_letras[letras.text()] = nit;

  const DataStore& clientes = tabla("clientes_y_proveedores");
  for (int fila = 1; fila <= clientes.row_count(); ++fila) {
    const QString nit = clientes.get(fila, "nit").text();
    // A NIT that is registered here as it stands is left alone, even if another form of it is
    // registered too. One that is unknown here in any form is mapped to itself.
    if (!registrados.contains(nit)) de_aqui[nit] = por_letras.value(sin_guiones(nit).text(), nit);
  }
  // NITs of documents that aren't in the archive's own register have no entry in `de_aqui`, so the
  // default returns them unchanged.
  cambiar_nits([&](const QString& nit) { return de_aqui.value(nit, nit); });
}

// Keeps a copy of the other office's register and of the documents' NITs, which
// cambios_en_los_libros_de_iva() compares with this database after the import. By then
// cambiar_nits() may have rewritten the rows, and parties known here have been removed from them.
void EmpresaImportada::recordar_registro() {
  const DataStore &clientes = tabla("clientes_y_proveedores"), &documentos = tabla("documentos_contables");
  // If the archive lacks this column, each party counts as not being a small taxpayer.
  const bool hay_pequenos = clientes.definition().column_index("pequeno_contribuyente") >= 0;
  registro_anterior_.clear();
  nits_de_documentos_.clear();
  for (int fila = 1; fila <= clientes.row_count(); ++fila)
    registro_anterior_[clientes.get(fila, "nit").text()] = {
        coalesce(clientes.get(fila, "razon_social"), ""),
        hay_pequenos && clientes.get(fila, "pequeno_contribuyente") == "S"};
  // The NIT of row `fila` is stored at position fila - 1. nits_en_los_libros_de_iva() relies on
  // this, so the documents' rows must not be sorted, added or removed after this.
  for (int fila = 1; fila <= documentos.row_count(); ++fila)
    nits_de_documentos_.push_back(documentos.get(fila, "idf_nit").text());
}

// Puts the new company's ID wherever a row refers to the company, and then renews the keys of its
// tables one by one, with all references to them. After a failed save it can run again: it then
// starts from the keys of the former run, and the references still match them.
void EmpresaImportada::renovar_llaves(const Text& id_nuevo, const Aviso& aviso) {
  poner_en_todas("empresas", "id_empresa", id_nuevo);
  for (const Text& tabla : orden_)
    for (const auto& [columna, otra, vinculo] : descripcion(tabla).referencias) {
      if (otra == Text("empresas")) poner_en_todas(tabla, columna, id_nuevo);
      // The archive lacks this table, so references to it are cleared.
      if (descripcion(otra).es_de("empresas") && !tablas_.contains(otra))
        poner_en_todas(tabla, columna, null);
    }
  for (const Text& tabla : orden_)
    if (descripcion(tabla).es_de("empresas") && descripcion(tabla).llave != Text(""))
      renovar(descripcion(tabla), aviso);
}

// Only the column may be missing. The table must have been read, because tabla() throws otherwise.
void EmpresaImportada::poner_en_todas(const Text& tabla, const char* columna, const Value& valor) {
  DataStore& filas = this->tabla(tabla);
  if (filas.definition().column_index(columna) < 0) return;  // archives of version 1 lack this column
  for (int fila = 1; fila <= filas.row_count(); ++fila) filas.set(fila, columna, valor);
}

// Works in two passes: first each row gets a new key and `nuevas` records which old key it
// replaces, then the columns that refer to this table are translated with it.
void EmpresaImportada::renovar(const Tabla& renovada, const Aviso& aviso) {
  DataStore& filas = tabla(renovada.nombre);
  // One entry for each referring column, so a table with two references to this one appears twice.
  // The renewed table itself is among them if it refers to its own rows.
  std::vector<std::pair<Text, Name>> la_nombran;
  for (const Text& tabla : orden_)
    for (const auto& [columna, otra, vinculo] : descripcion(tabla).referencias)
      if (otra == Text(renovada.nombre)) la_nombran.emplace_back(tabla, columna);

  const Text de_todas = Text("/") + filas.row_count();
  aviso(1, renovada.avance.tabla);
  QHash<QString, Text> nuevas;
  for (int fila = 1; fila <= filas.row_count(); ++fila) {
    // Reports only some rows, as showing each would slow down the loop. With 2500 rows these are
    // 1, 1001, 2001 and 2500.
    if (fila % 1000 == 1 || fila == filas.row_count()) aviso(2, Text(renovada.avance.fila) + fila + de_todas);
    const Value vieja = filas.get(fila, renovada.llave);
    const Text nueva = f_crea_llave();
    filas.set(fila, renovada.llave, nueva);
    // If an old key occurs twice, both rows get keys of their own, and references follow the first
    // one.
    if (!la_nombran.empty() && !nuevas.contains(vieja.text())) nuevas.insert(vieja.text(), nueva);
  }
  // Waits until `nuevas` is complete, because a row may refer to one that comes later in the same
  // table.
  for (const auto& [tabla, columna] : la_nombran) seguir(tabla, columna, nuevas);
  aviso(0, "");
}

void EmpresaImportada::seguir(const Text& tabla, const Name& columna, const QHash<QString, Text>& nuevas) {
  DataStore& filas = this->tabla(tabla);
  if (filas.definition().column_index(columna) < 0) return;
  for (int fila = 1; fila <= filas.row_count(); ++fila) {
    const Value vieja = filas.get(fila, columna);
    if (vieja.is_null()) continue;
    const auto nueva = nuevas.constFind(vieja.text());
    // An old key that isn't in `nuevas` is cleared and not kept, because here the same key could
    // belong to a row of another company.
    filas.set(fila, columna, nueva == nuevas.constEnd() ? null : Value(*nueva));
  }
}

static Fault leer_registro(QHash<QString, Text>& nombres) {
  Text nit, nombre;
  for (auto clientes =
           conexionbd.of_bd().cursor("SELECT nit, COALESCE(razon_social, '') FROM clientes_y_proveedores");
       clientes.fetch(nit, nombre);)
    nombres.insert(nit.text(), nombre);
  // The loop also ends when the query fails, so only this tells a complete register from a partial
  // one.
  return conexionbd.of_bd().fault();
}

// Doesn't import parties that this database already has: they stay as they are.
Fault EmpresaImportada::quitar_clientes_conocidos() {
  QHash<QString, Text> nombres;
  if (Fault fallo = leer_registro(nombres)) return fallo;
  // This also removes repeated parties within the archive. cambiar_nits() can make two NITs equal,
  // such as "576937k" and "576937K" in upper case, and then the last row stays.
  quitar_clientes_repetidos(tabla("clientes_y_proveedores"),
                            QSet<QString>(nombres.keyBegin(), nombres.keyEnd()));
  return {};
}

Fault EmpresaImportada::quitar_tipos_desconocidos() {
  QSet<QString> tipos;
  Text tipo;
  for (auto c = conexionbd.of_bd().cursor("SELECT id_tipo_de_cuenta FROM tipos_de_cuenta"); c.fetch(tipo);)
    tipos.insert(tipo.text());
  // Must be checked before the accounts are changed: with an incomplete list, valid types would be
  // cleared.
  if (Fault fallo = conexionbd.of_bd().fault()) return fallo;
  DataStore& cuentas = tabla("cuentas_contables");
  // Row 1 is the only one, because leer() refuses archives with no company or with several.
  const Text mascara = tabla("empresas").get(1, "mascara_de_cuenta");
  for (int fila = 1; fila <= cuentas.row_count(); ++fila) {
    const Value suyo = cuentas.get(fila, "idf_tipo_de_cuenta");
    // Types cleared by an earlier call are null now. So a second call after a failed save doesn't
    // list the same accounts again, and the list keeps those of the first call.
    if (suyo.is_null() || tipos.contains(suyo.text())) continue;
    cuentas.set(fila, "idf_tipo_de_cuenta", null);
    cuentas_sin_tipo_ += f_cuenta_con_guiones(cuentas.get(fila, "cuenta"), mascara).text() + " " +
                         cuentas.get(fila, "nombre").text();
  }
  cuentas_sin_tipo_.sort();
  return {};
}

Text EmpresaImportada::cuentas_sin_tipo() const {
  constexpr qsizetype caben = 10;
  if (cuentas_sin_tipo_.isEmpty()) return "";
  QStringList cuentas = cuentas_sin_tipo_.mid(0, caben);
  // Of 11 accounts, 10 are listed and "(y otra)" follows; of 13, the last line is "(y otras 3)".
  if (const qsizetype otras = cuentas_sin_tipo_.size() - caben; otras > 0)
    cuentas += otras == 1 ? QString("(y otra)") : QString("(y otras %1)").arg(otras);
  return "\r\n\r\nEl tipo de estas cuentas no existe aquí, y salen entre los activos. Elija otro en "
         "Configuración > Catálogo de cuentas contables:\r\n" +
         Value(cuentas.join("\r\n"));
}

// If a document shows the party's name from the archive's register, it gets the name in this database.
// Otherwise the archive's name would look like a typed one, and stay when the user corrects the register.
Fault EmpresaImportada::seguir_al_registro() {
  QHash<QString, Text> registrados;
  if (Fault fallo = leer_registro(registrados)) return fallo;
  // Must come first: the names are looked up below by the NITs as this office writes them.
  escribir_nits(registrados);
  DataStore &clientes = tabla("clientes_y_proveedores"), &documentos = tabla("documentos_contables");
  QSet<std::pair<QString, QString>> anteriores;  // NITs and names
  for (int fila = 1; fila <= clientes.row_count(); ++fila) {
    const QString nit = clientes.get(fila, "nit").text();
    const Text anterior = clientes.get(fila, "razon_social"), registrado = registrados.value(nit, "");
    // A name that is empty on either side gives nothing to replace, or nothing to replace it with.
    if (anterior != "" && registrado != "" && anterior != registrado)
      anteriores.insert({nit, anterior.text()});
  }
  if (anteriores.isEmpty()) return {};
  for (int fila = 1; fila <= documentos.row_count(); ++fila) {
    const QString nit = documentos.get(fila, "idf_nit").text();
    // Both the NIT and the name must match. If the archive's register says "Uno" and this one
    // "Dos", a document with "Uno" gets "Dos", but one with the typed name "Tres" keeps it.
    if (anteriores.contains({nit, documentos.get(fila, "nombre_comercial").text()}))
      documentos.set(fila, "nombre_comercial", registrados[nit]);
  }
  return {};
}

// Neither commits nor rolls back. It stops at the first fault, with the tables before it already
// inserted, so the caller must end the transaction accordingly.
Fault EmpresaImportada::insertar(const Text& id_nuevo) {
  qint64 todas = 0;
  for (const Text& nombre : orden_) todas += tabla(nombre).row_count();
  Progress progreso("Importando la empresa " + id_nuevo, todas);
  if (Fault fallo = eliminar_restos_de_empresa(id_nuevo)) return fallo;
  for (const Text& nombre : orden_) {
    if (nombre == "clientes_y_proveedores")
      if (Fault fallo = quitar_clientes_conocidos()) return fallo;
    DataStore& filas = tabla(nombre);
    progreso.step("Guardando " + Text(descripcion(nombre).titulo), filas.row_count());
    if (const Fault fallo = filas.insert_all([&](qint64 hecho, qint64 todo) { progreso.reach(hecho, todo); }))
      return "No se pudo guardar " + la_tabla(nombre) + "\r\n\r\n" + fallo.text();
  }
  return {};
}

// The document types are read from the database and matched with the rows' renewed keys. That is
// why the company must be stored first. A party whose documents had "576937K" there and "576937-K"
// here gives the entry ["576937-K"]["576937K"].
EmpresaImportada::NitsAnteriores EmpresaImportada::nits_en_los_libros_de_iva(const Text& id_nuevo) const {
  QHash<QString, bool> tipos;  // the document types of the VAT books, and whether they are purchases
  Text tipo;
  Number es_de_compras;
  for (auto c = conexionbd.of_bd().cursor(
           QString("SELECT id_documento, IIF(%1, 1, 0) FROM documentos t WHERE idf_empresa = :empresa AND %2")
               .arg(Definition::piece("es_de_compras t"), Definition::piece("en_libros_de_iva t")),
           id_nuevo);
       c.fetch(tipo, es_de_compras);)
    tipos[tipo.text()] = es_de_compras == 1;

  NitsAnteriores anteriores;
  const DataStore& documentos = *tablas_.at("documentos_contables");
  for (int fila = 1; fila <= documentos.row_count(); ++fila) {
    const auto de_compras = tipos.constFind(documentos.get(fila, "idf_documento").text());
    const Value nit = documentos.get(fila, "idf_nit");  // null isn't the NIT "", which a party may have
    if (de_compras == tipos.constEnd() || nit.is_null()) continue;
    // Creates the entry with false if it is new, so parties that only appear in sales are in the
    // result too.
    bool& le_compra = anteriores[nit.text()][nits_de_documentos_[std::size_t(fila - 1)]];
    // One purchase with a value other than 0 is enough, and later documents don't reset it. A null
    // value counts as 0.
    le_compra |= *de_compras && coalesce(documentos.get(fila, "valor"), 0) != 0;
  }
  return anteriores;
}

Text EmpresaImportada::cambios_en_los_libros_de_iva(const Text& id_nuevo) const {
  constexpr qsizetype caben = 5;
  const NitsAnteriores anteriores = nits_en_los_libros_de_iva(id_nuevo);
  // The company is already stored at this point, so a fault is shown as a warning and doesn't undo
  // the import.
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  Text nit, nombre;
  Number es_pequeno;
  QStringList importes, nombres;
  for (auto c = conexionbd.of_bd().cursor(
           "SELECT nit, COALESCE(razon_social, ''), IIF(pequeno_contribuyente = 'S', 1, 0) "
           "FROM clientes_y_proveedores ORDER BY 2, 1");
       c.fetch(nit, nombre, es_pequeno);) {
    const QString quien = nombre.text() + " (" + nit.text() + ")";
    // Parties without documents in the VAT books give an empty map here, and so no warning. Each
    // former NIT gives at most one line, for the first case that applies: a party that wasn't
    // registered, then a different kind of taxpayer, which is reported only for purchases, and
    // last a different name.
    for (const auto& [suyo, le_compra] : anteriores.value(nit.text())) {
      const auto anterior = registro_anterior_.constFind(suyo);
      if (anterior == registro_anterior_.constEnd())
        importes += quien + ": no estaba registrado, y sus documentos no salían";
      else if (le_compra && anterior->es_pequeno != (es_pequeno == 1))
        importes += quien + (anterior->es_pequeno ? ": aquí no es pequeño contribuyente"
                                                  : ": aquí es pequeño contribuyente");
      else if (anterior->nombre != "" && anterior->nombre != nombre)
        nombres += quien + ": antes " + anterior->nombre.text();
    }
  }
  // A party with several former NITs can give the same line more than once. Repeated lines must go
  // before the names are counted.
  for (QStringList* lista : {&importes, &nombres}) lista->removeDuplicates();
  if (const Fault fallo = conexionbd.of_bd().fault()) return "\r\n\r\n" + fallo.text();
  // Only the names are shortened; changes that affect amounts are all listed. Of 8 names, 5 are
  // shown, followed by "(y otros 3)".
  if (const qsizetype otros = nombres.size() - caben; otros > 0) {
    nombres.resize(caben);
    nombres += otros == 1 ? QString("(y otro)") : QString("(y otros %1)").arg(otros);
  }
  if (importes.isEmpty() && nombres.isEmpty()) return "";
  return "\r\n\r\nLos libros de IVA muestran a sus clientes y proveedores como están registrados aquí:\r\n" +
         Value((importes + nombres).join("\r\n"));
}
