// Writes small books row by row.
#include "tests/support/books.h"

#include <sodium.h>

#include <QStringList>
#include <array>

namespace {

// Fills a database with the rows that tests start from, and adds entries and months on request.
// The constant tables hold the data, and the write functions turn them into rows through insert,
// which ends the program at the first failure. Rows refer to each other by key, so a row is
// written after those it names: account types before accounts, accounts before document types, a
// year before its months. Only write_ready_books commits; after the other functions that is left
// to the caller.
const char* const company = "0000000001";

// `type` is the place of an entry in account_types, counted from 1 and padded to four digits:
// "0004" is the fourth, "Caja".
struct Account {
  const char *code, *type, *name;
};
// The zeros at the end of a code place the account in the tree, because write_chart derives the
// level from them. Headings carry an account type too, like the accounts below them.
constexpr Account chart[] = {
    {"100000", "0004", "Activo"},
    {"101000", "0004", "Activo corriente"},
    {"101001", "0004", "Caja general"},
    {"101002", "0004", "Banco del Altiplano, monetarios"},
    {"101003", "0002", "Clientes"},
    {"101004", "0015", "IVA por cobrar"},
    {"101005", "0012", "Inventario de mercaderías"},
    {"102000", "0010", "Activo no corriente"},
    {"102001", "0010", "Mobiliario y equipo"},
    {"200000", "0001", "Pasivo"},
    {"201000", "0001", "Pasivo corriente"},
    {"201001", "0001", "Proveedores"},
    {"201002", "0016", "IVA por pagar"},
    {"201003", "0016", "ISR retenido por pagar"},
    {"300000", "0018", "Patrimonio"},
    {"301000", "0018", "Capital y utilidades"},
    {"301001", "0018", "Capital"},
    {"301002", "0008", "Utilidades de años anteriores"},
    {"301003", "0006", "Utilidad del período"},
    {"400000", "0011", "Ingresos"},
    {"401000", "0011", "Ingresos de operación"},
    {"401001", "0011", "Ventas"},
    {"500000", "0005", "Costos"},
    {"501000", "0005", "Costo de ventas"},
    {"501001", "0005", "Costo de mercaderías"},
    {"600000", "0009", "Gastos"},
    {"601000", "0009", "Gastos de operación"},
    {"601001", "0009", "Sueldos"},
    {"601002", "0009", "Alquileres"},
    {"601003", "0009", "Combustibles"},
};

struct Type {
  const char* code;
  const char* name;
  const char* vat;  // how the VAT books treat the documents of this type; "0": not at all
  int sign;         // 1 if a document's total is a debit, -1 for a credit
  // The accounts of the total, the expense line and the tax. Without them the user types all lines.
  const char *total = nullptr, *complement = nullptr, *tax = nullptr;
  // Goes into solo_cierre_y_apertura. Here only APE, with "A", and CIE, with "C", differ from "N".
  const char* only_for = "N";
};
// The accounts named here must be in chart. A sale (VEN) has its total in 101003, the other line
// in 401001 and the tax in 201002.
constexpr Type types[] = {
    {"FAC", "Factura", "0", 1},
    {"PDA", "Partida de diario", "0", 1},
    {"VEN", "Factura de venta con IVA", "1", 1, "101003", "401001", "201002"},
    {"COM", "Factura de compra con IVA", "6", -1, "201001", "101005", "101004"},
    {"APE", "Asiento de apertura", "0", 1, nullptr, nullptr, nullptr, "A"},
    {"CIE", "Asiento de cierre", "0", 1, nullptr, nullptr, nullptr, "C"},
};

// `classification` runs from 1 to 6, and write_chart derives the sign of the type from it.
struct AccountType {
  const char* name;
  int classification;
};
// The order matters, because write_chart numbers the entries from "0001" on and chart refers to
// these numbers. A new type belongs at the end: one in the middle would shift the types of the
// accounts after it.
constexpr AccountType account_types[] = {{"Cuentas por pagar", 2},
                                         {"Cuentas por cobrar", 1},
                                         {"Depreciación acumulada", 2},
                                         {"Caja", 1},
                                         {"Costo de ventas", 5},
                                         {"Utilidades del período", 3},
                                         {"Utilidades", 3},
                                         {"Utilidades retenidas", 3},
                                         {"Gastos", 6},
                                         {"Activos fijos", 1},
                                         {"Ingresos", 4},
                                         {"Inventario", 1},
                                         {"Deudas a largo plazo", 2},
                                         {"Otros activos", 1},
                                         {"Otros activos corrientes", 1},
                                         {"Deudas a corto plazo", 2},
                                         {"Otras deudores corrientes", 2},
                                         {"Patrimonio", 3}};

// Turns a missing account into a null, so that the column stays empty for types such as FAC.
Value key(const char* name) { return name ? Value(name) : null; }

void write_users(Connection& bd) {
  std::array<char, crypto_pwhash_STRBYTES> password{};
  const std::string_view typed = "secreto";
  // Writes a text that ends with a zero and holds the salt and the cost settings beside the hash,
  // so it can be stored in one column. The salt is random: the stored text differs each time the
  // books are made. The call fails if it can't get the memory it needs.
  if (crypto_pwhash_str(password.data(), typed.data(), typed.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                        crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
    qFatal("The password of admin can't be made");
  insert(bd, "parametros", {{"id", 1}, {"sitio_remoto", "1"}, {"ultima_llave", "AAAAAAAAA"}});
  insert(bd, "usuarios",
         {{"id_usuario", "admin"}, {"nombre", "Administrador del sistema"}, {"password", password.data()}});
}

void write_company(Connection& bd) {
  insert(bd, "empresas",
         {{"id_empresa", company},
          {"nombre_corto", "Quetzales"},
          {"nombre", "Comercial El Roble"},
          {"nombre_largo", "Comercial El Roble, Sociedad Anónima"},
          {"nit", "1234567-9"},
          {"periodos_por_ano", 12},
          {"mascara_de_cuenta", "#-##-###"},
          {"sq_anos_fiscales", 1},
          {"sq_periodos_mensuales", 12},
          {"mes_fiscal_inicial", 1},
          {"empresa_activa", "S"},
          {"regimen_isr", 3},
          {"tasa_isr", 5},
          {"representante", "Ana Lucía Méndez Orellana"},
          {"dodavivu_nombre", "Byron Estuardo Cifuentes Tot"},
          {"dodavivu_registro", "PC-48213"},
          {"autoridad_fiscal", "Superintendencia de Administración Tributaria"},
          {"ciudad", "ciudad de Guatemala"},
          {"iso_pais", "GT"}});
}

// Writes the account types first, then the accounts that name them. Classifications 2 to 4 get the
// sign -1 and the others 1: "Ingresos" with 4 gets -1, "Gastos" with 6 gets 1.
void write_chart(Connection& bd) {
  int number = 0;
  for (const AccountType& type : account_types)
    insert(bd, "tipos_de_cuenta",
           {{"id_tipo_de_cuenta", QString::number(++number).rightJustified(4, '0')},
            {"nombre", type.name},
            {"clasificacion", type.classification},
            {"signo", type.classification >= 2 && type.classification <= 4 ? -1 : 1}});
  for (const Account& account : chart) {
    const QString code = account.code;
    // The longer ending must be tested first, since a code with five zeros also ends with three.
    // "100000" gives 1, "101000" gives 2 and "101001" gives 3. Only accounts of level 3 get the
    // use "O"; the headings get "T".
    const int level = code.endsWith("00000") ? 1 : code.endsWith("000") ? 2 : 3;
    insert(bd, "cuentas_contables",
           {{"id_cuenta_contable", code},
            {"idf_tipo_de_cuenta", account.type},
            {"idf_empresa", company},
            {"cuenta", code},
            {"nombre", account.name},
            {"es_cuenta_de_iva", "N"},
            {"uso_de_la_cuenta", level == 3 ? "O" : "T"},
            {"es_cuenta_de_isr", "R"},
            {"cuenta_activa", "S"},
            {"nivel_de_la_cuenta", level}});
  }
}

// The code of a type serves as its key and its abbreviation. The short name is cut after 20
// characters: "Factura de compra con IVA" becomes "Factura de compra co".
void write_types(Connection& bd) {
  for (const Type& type : types)
    insert(bd, "documentos",
           {{"id_documento", type.code},
            {"idf_empresa", company},
            {"abreviatura", type.code},
            {"nombre_corto", QString(type.name).left(20)},
            {"nombre", type.name},
            {"activo", "S"},
            {"color_rgb", 16711680},
            {"forma_que_afecta_iva", type.vat},
            {"idf_cuenta_contable_docto", key(type.total)},
            {"idf_cuenta_contable_complemento", key(type.complement)},
            {"idf_cuenta_contable_iva", key(type.tax)},
            {"signo_contable", type.sign},
            {"signo_cxc", 0},
            {"signo_cxp", 0},
            {"usa_valor", "1"},
            {"requiere_valor", "N"},
            {"usa_nit", "1"},
            {"requiere_nit", "N"},
            {"usa_serie", "1"},
            {"requiere_serie", "N"},
            {"usa_referencia", "1"},
            {"requiere_referencia", "N"},
            {"usa_librado", "0"},
            {"usa_tasa_de_cambio", "0"},
            {"usa_isr", "0"},
            {"usa_nombre", "0"},
            {"usa_descripcion", "2"},
            {"requiere_descripcion", "N"},
            {"usa_comentario", "2"},
            {"requiere_comentario", "N"},
            {"poliza_resumen", 1},
            {"descripcion_resumen", "Resumen"},
            {"solo_cierre_y_apertura", type.only_for}});
}

void write_customers(Connection& bd) {
  struct {
    const char *nit, *name, *small;
  } const customers[] = {{"CF", "Consumidor final", "N"},
                         {"576937-K", "Distribuidora La Ceiba, S. A.", "N"},
                         {"3482157-6", "Pérez Tzoc, María", "S"}};
  for (const auto& [nit, name, small] : customers)
    insert(bd, "clientes_y_proveedores",
           {{"nit", nit},
            {"razon_social", name},
            {"nombre_comercial", name},
            {"porcentaje_retencion", 0},
            {"pequeno_contribuyente", small}});
}

}  // namespace

// Names each parameter after its column: the fields a and b give "INSERT INTO t (a, b) VALUES (:a,
// :b)". The values go along in the same order as the names. Table and column names become part of
// the statement's text, so they must be plain identifiers, and a name may occur only once. The
// list can't be empty, for "(:)" is no valid SQL.
void insert(Connection& bd, const char* table, const std::vector<Field>& fields) {
  QStringList names;
  std::vector<Value> values;
  for (const Field& field : fields) {
    names << field.name;
    values.push_back(field.value);
  }
  const QString sql =
      QString("INSERT INTO %1 (%2) VALUES (:%3)").arg(table, names.join(", "), names.join(", :"));
  // Anything but exactly one inserted row counts as a failure.
  if (bd.execute_with(sql, values) != 1) qFatal("%s: %s", table, qUtf8Printable(bd.sqlerrtext().text()));
}

// The key joins type and number, so "FAC" and "1" give "FAC-1", and a type can't use a number
// twice. The lines and the result keep this key whatever `more` holds, so `more` must not replace
// id_documento_contable.
QString write_entry(Connection& bd, const char* type, const char* number, QDate date,
                    const std::vector<Line>& lines, const std::vector<Field>& more) {
  const QString id = QString(type) + "-" + number;
  Number total;
  // Credits are left out, since debits and credits of a balanced entry would add up to zero. The
  // amounts 112, -100 and -12 give 112.
  for (const Line& line : lines)
    if (line.amount > 0) total += line.amount;
  // The month comes from the date alone, as in "2024-05". An entry for the closing month or for
  // another company's month must therefore pass its own idf_periodo_mensual in `more`.
  std::vector<Field> header{{"id_documento_contable", id},
                            {"idf_documento", type},
                            {"idf_periodo_mensual", date.toString("yyyy-MM")},
                            {"numero", number},
                            {"fecha", date},
                            {"valor", total},
                            {"estado_del_documento", "1"}};
  for (const Field& field : more) {
    // Removes the field of the same name first, else the INSERT would name the column twice. The
    // names are compared by content, as equal literals may have different addresses. If `more`
    // repeats a name, its last value wins; a null value empties the column.
    std::erase_if(header, [&](const Field& present) { return qstrcmp(present.name, field.name) == 0; });
    header.push_back(field);
  }
  insert(bd, "documentos_contables", header);

  // Lines are numbered from 1 with two digits, "FAC-1/01", "FAC-1/02", so that up to 99 of them
  // sort by key in the order given.
  int place = 0;
  for (const Line& line : lines)
    insert(bd, "detalles_de_diario",
           {{"id_detalle_de_diario", QString("%1/%2").arg(id).arg(++place, 2, 10, QChar('0'))},
            {"idf_documento_contable", id},
            {"idf_cuenta_contable", line.account},
            {"descripcion", line.description},
            {"cantidad", line.amount}});
  return id;
}

// The company and the chart come before the rows that name them. The single commit at the end
// stores everything together, and its failure ends the program.
void write_ready_books(Connection& bd) {
  write_users(bd);
  write_company(bd);
  write_chart(bd);
  write_types(bd);
  write_customers(bd);
  write_months(bd, 2024);
  if (const Fault fault = bd.commit()) qFatal("%s", qUtf8Printable(fault.text().text()));
}

// Only the default company has keys without a prefix, so two companies can have the same year.
// `ano` counts from 2024 as year 1: 2025 gives "0002".
void write_months(Connection& bd, int year, const QString& of_company) {
  const QString key = (of_company == company ? "" : of_company + " ") + QString::number(year);
  insert(bd, "periodos_anuales",
         {{"id_periodo_anual", key},
          {"idf_empresa", of_company},
          {"ano", QString("%1").arg(year - 2023, 4, 10, QChar('0'))},
          {"nombre_corto", QString::number(year)},
          {"nombre", QString("Año fiscal %1").arg(year)},
          {"ano_fiscal_legal", year},
          {"tasa_de_iva", 12}});
  int month = 0;
  for (const char* name : {"Enero", "Febrero", "Marzo", "Abril", "Mayo", "Junio", "Julio", "Agosto",
                           "Septiembre", "Octubre", "Noviembre", "Diciembre"}) {
    // The first day of the month gives both `mes` and the end of the key, "-05" for May.
    // `secuencia` runs on across years: May 2024 gets 5, and March 2025 gets 12 + 3 = 15.
    const QDate first(year, ++month, 1);
    insert(bd, "periodos_mensuales",
           {{"id_periodo_mensual", key + first.toString("-MM")},
            {"idf_periodo_anual", key},
            {"nombre_corto", name},
            {"nombre", QString("%1 de %2").arg(name).arg(year)},
            {"correlativo", month},
            {"mes", first},
            {"periodo_abierto", "S"},
            {"secuencia", (year - 2024) * 12 + month}});
  }
}

// Needs the year "2024" from write_months. The last day of the year as `mes` places this month
// after December, whose `mes` is the 1st.
void write_closing_month(Connection& bd) {
  insert(bd, "periodos_mensuales",
         {{"id_periodo_mensual", "2024-13"},
          {"idf_periodo_anual", "2024"},
          {"nombre", "Cierre de 2024"},
          {"correlativo", 13},
          {"mes", QDate(2024, 12, 31)},
          {"periodo_abierto", "S"},
          {"secuencia", 13}});
}
