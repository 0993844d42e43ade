// Writes books that look like those of a trading company in Guatemala.
#include "bench/books.h"

#include <QDir>
#include <QFile>
#include <QHash>
#include <QLockFile>
#include <QRandomGenerator>
#include <optional>

#include "bench/chart.h"
#include "runtime/database/query.h"
#include "runtime/database/schema.h"

namespace {

// Fills an empty database with a company, its chart of accounts, document types, customers, and
// years of documents with journal lines and monthly balances. Books writes them in the order in
// which they refer to each other, and keeps the keys it has made so that later rows can point to
// earlier ones. All choices come from one generator with a fixed seed, so the same sizes give the
// same choices. books_file keeps the finished database under a name made from its sizes and reuses
// it.
constexpr int last_year = 2024;
constexpr const char* bank_code = "10101003";
const Text company = "0000000001";

// A document type, with the accounts for its total, for the line that balances it, and for the VAT.
struct Kind {
  const char *code, *name;
  const char* vat;  // the type's code for the VAT books; "0" if they leave it out
  // These are the beginnings of account codes. "601" allows any account below it that takes
  // entries, while a full code such as "10102001" names one account. No tax account means that the
  // type has no VAT.
  const char *total, *complement, *tax;
  int sign;    // the total is a debit (1) or a credit (-1)
  int weight;  // how many of 100 documents have this type
  int receivable = 0, payable = 0;
  // Goes unchanged into solo_cierre_y_apertura.
  const char* only_for = "N";
};
// The weights add up to 100. APE and CIE weigh 0: they are stored as types, but no document is
// drawn with them.
constexpr Kind kinds[] = {
    {"FAC", "Factura de venta", "1", "10102001", "40101", "20102001", 1, 38, 1},
    {"NCC", "Nota de crédito a clientes", "2", "10102001", "40102", "20102001", -1, 2, -1},
    {"NDC", "Nota de débito a clientes", "3", "10102001", "40101", "20102001", 1, 1, 1},
    {"COM", "Factura de compra", "6", "20101001", "10103", "10104001", -1, 16, 0, 1},
    {"GAS", "Factura de gasto", "6", "20101001", "601", "10104001", -1, 15, 0, 1},
    {"NCP", "Nota de crédito de proveedores", "7", "20101001", "10103", "10104001", 1, 1, 0, -1},
    {"NDP", "Nota de débito de proveedores", "8", "20101001", "10103", "10104001", -1, 1, 0, 1},
    {"DEP", "Depósito bancario", "0", bank_code, "10102001", nullptr, 1, 12, -1},
    {"CHE", "Cheque", "0", bank_code, "20101001", nullptr, -1, 10, 0, -1},
    {"PDA", "Partida de diario", "0", "50101", "10103", nullptr, 1, 4},
    {"APE", "Partida de apertura", "0", "10101001", "30101001", nullptr, 1, 0, 0, 0, "A"},
    {"CIE", "Partida de cierre", "0", "30103001", "30102001", nullptr, 1, 0, 0, 0, "C"},
};

// The lists are split at each bar. Adjacent pieces are joined without anything between them, so a
// piece must end with a bar unless its last name goes on in the next piece.
constexpr const char* given_names =
    "María|José|Ana|Juan|Luis|Carlos|Marta|Rosa|Miguel|Francisco|Elena|Pedro|Sofía|Jorge|Lucía|Manuel|Carmen|"
    "Byron|"
    "Wendy|Edgar|Silvia|Mynor|Ingrid|Otto|Brenda|Héctor|Claudia|Erick|Gabriela|Rolando";
constexpr const char* surnames =
    "López|García|Morales|Hernández|Pérez|González|Ramírez|Méndez|Castillo|Ajú|Tzoc|Xicará|Chávez|Reyes|"
    "Estrada|"
    "Barrios|Cifuentes|Orellana|Recinos|Marroquín|Velásquez|Tot|Cojulún|Figueroa|Ordóñez|Monzón|Sacalxot|"
    "Aguilar|"
    "Muñoz|Lemus|Paiz|Quiñónez|Choc|Caal|Toj|Arriola";
constexpr const char* trades =
    "Distribuidora|Ferretería|Farmacia|Abarrotería|Comercial|Transportes|Inversiones|Agropecuaria|Librería|"
    "Repuestos|"
    "Constructora|Panadería|Servicios|Importadora|Almacén|Clínica|Restaurante|Gasolinera";
constexpr const char* places =
    "El Quetzal|La Ceiba|San Marcos|Los Altos|Xelajú|Atitlán|El Progreso|La Antigua|Cobán|Santa Lucía|Las "
    "Verapaces|"
    "Tikal|El Volcán|San José|La Monja Blanca|Río Dulce|Petén|Los Cuchumatanes|Santa Cruz|El Manantial";

// The digit after each name is its classification. The place in the list gives the key, so "Caja
// 1", the fourth, becomes type 0004. An entry inserted in the middle would shift the keys that the
// accounts refer to.
constexpr const char* account_types =
    "Cuentas por pagar 2|Cuentas por cobrar 1|Depreciación acumulada 2|Caja 1|Costo de ventas 5|"
    "Utilidades del período 3|Utilidades 3|Utilidades retenidas 3|Gastos 6|Activos fijos 1|Ingresos "
    "4|Inventario 1|"
    "Deudas a largo plazo 2|Otros activos 1|Otros activos corrientes 1|Deudas a corto plazo 2|"
    "Otras deudores corrientes 2|Patrimonio 3";

QStringList list(const char* names) { return QString(names).split('|'); }

// A statement that is prepared once and executed for every row.
class Insertion {
 public:
  // The parameters are made from the list of columns: "nit, razon_social" gives "(:nit,
  // :razon_social)". This works only if the columns are separated by exactly a comma and one
  // space.
  Insertion(Connection& bd, const QString& table, const QString& columns)
      : query_(bd, "INSERT INTO " + table + " (" + columns +
                       ") VALUES (:" + QString(columns).replace(", ", ", :") + ")") {}

  // The values must come in the order of the columns. Success means that exactly one row was
  // inserted.
  template <class... V>
  bool add(const V&... values) {
    return query_.execute({Value(values)...}) == 1;
  }

 private:
  Query query_;
};

// 12345 cents become 123.45.
Decimal money(qint64 cents) { return Decimal::scaled(cents, 2); }

// Returns the check character at the end of a tax number.
QChar check_character(const QString& body) {
  // The digits are weighted from the left, down to 2 for the last one, and the sum modulo 11 picks
  // the character. For 401234 the sum is 4*7 + 0*6 + 1*5 + 2*4 + 3*3 + 4*2 = 58, the remainder is
  // 3, and the character is 8. A remainder of 1 gives K.
  int sum = 0;
  for (int i = 0; i < body.size(); ++i) sum += body[i].digitValue() * int(body.size() + 1 - i);
  return QString("0K987654321")[sum % 11];
}

class Books {
 public:
  Books(Connection& bd, const BooksSize& size) : bd_(bd), size_(size) {}

  // Each step uses keys or lists filled by the ones before it. The only commit comes last, so a
  // step that fails leaves nothing committed.
  bool write() {
    return write_company() && write_accounts() && write_kinds() && write_customers() && write_years() &&
           !bd_.commit();
  }

 private:
  struct Month {
    QString id;
    QDate first;
    int documents;
  };
  struct Customer {
    QString nit, name;
  };

  bool write_company();
  bool write_accounts();
  bool write_kinds();
  bool write_customers();
  bool write_years();
  bool write_documents(const Month& month);
  bool write_document(const Month& month, int number);
  bool write_line(const QString& document, int account, const QString& text, qint64 cents);
  bool write_balances(const Month& month);

  // Returns a number from 0 to limit - 1.
  int below(qsizetype limit) { return int(random_.bounded(quint32(limit))); }
  // The list must not be empty, since there would be no element to return.
  template <class List>
  const auto& any(const List& list) {
    return list[below(list.size())];
  }
  QString key();
  const std::vector<int>& accounts_below(const QString& code);

  Connection& bd_;
  const BooksSize size_;
  // The fixed seed makes the choices repeatable. One more or one fewer draw anywhere changes
  // everything drawn after it.
  QRandomGenerator random_{20240501};

  unsigned long long keys_ = 0;  // counts the keys made so far
  // The account keys follow the order of chart(), and the type keys that of `kinds`, so one index
  // serves for both the entry and its key.
  QStringList account_keys_, kind_keys_;
  std::vector<Customer> customers_;
  std::vector<int> draws_;        // indexes of `kinds`, each as often as its weight, to draw one at random
  std::vector<qint64> balances_;  // the balance of each account, in cents
  // The results of accounts_below by code, so that the chart isn't searched again for every line.
  QHash<QString, std::vector<int>> below_;
  // Each annulled document leaves its two lines to other documents. An invoice may use one of these lines for
  // its VAT, so that the average stays two lines for each document.
  int spare_lines_ = 0;
  // Created in write_years and kept here, so that each statement is prepared once for the
  // documents of all months.
  std::optional<Insertion> new_document_, new_line_;
};

// Like the program's own keys: the first half gives their order, the second is random.
QString Books::key() {
  // The counter is raised before it is used, so the first key begins with 0000000000000001. Fixed
  // width makes the order of the texts that of the numbers.
  return QString::asprintf("%016llX%016llX", ++keys_, static_cast<unsigned long long>(random_.generate64()));
}

// The accounts that take entries and whose codes begin with `code`.
const std::vector<int>& Books::accounts_below(const QString& code) {
  // Use the returned list before asking for another code: a new entry in the hash can move the
  // existing ones.
  std::vector<int>& found = below_[code];
  if (found.empty())
    for (int i = 0; i < int(chart().size()); ++i)
      if (chart()[i].takes_entries() && chart()[i].code.startsWith(code)) found.push_back(i);
  return found;
}

bool Books::write_company() {
  if (bd_.execute("INSERT INTO parametros (id, sitio_remoto, ultima_llave) VALUES (1, '1', 'AAAAAAAAA')") !=
      1)
    return false;
  Insertion type(bd_, "tipos_de_cuenta", "id_tipo_de_cuenta, nombre, clasificacion, signo");
  int number = 0;
  for (const QString& entry : list(account_types)) {
    // "Caja 1" gives classification 1, and without its last two characters the name "Caja".
    const int classification = entry.last(1).toInt();
    // Classifications 2 to 4 hold debts, equity and income, which normally have credit balances,
    // so their sign is -1.
    type.add(QString::number(++number).rightJustified(4, '0'), entry.chopped(2), classification,
             classification >= 2 && classification <= 4 ? -1 : 1);
  }
  return Insertion(
             bd_, "empresas",
             "id_empresa, nombre_corto, nombre, nombre_largo, nit, periodos_por_ano, mascara_de_cuenta, "
             "sq_anos_fiscales, mes_fiscal_inicial, sq_periodos_mensuales, empresa_activa, regimen_isr, "
             "tasa_isr, "
             "representante, representante_es, dodavivu_nombre, dodavivu_registro, autoridad_fiscal, ciudad, "
             "iso_pais, dodavivu_calidad, normas_contables")
      .add(company, "Quetzales", "Comercial La Ceiba", "Comercial La Ceiba, Sociedad Anónima", "1234567-9",
           12, "#-##-##-###", size_.years, 1, size_.years * 12, "S", 3, 5, "Ana Lucía Méndez Orellana", "R",
           "Byron Estuardo Cifuentes Tot", "PC-48213", "Superintendencia de Administración Tributaria",
           "ciudad de Guatemala", "GT", "Perito Dodavivu", "las Normas Internacionales de Contabilidad");
}

bool Books::write_accounts() {
  Insertion account(bd_, "cuentas_contables",
                    "id_cuenta_contable, idf_tipo_de_cuenta, idf_empresa, cuenta, nombre, es_cuenta_de_iva, "
                    "uso_de_la_cuenta, es_cuenta_de_isr, cuenta_activa, nivel_de_la_cuenta");
  // Keys are added in the order of the chart, which write_line and write_balances rely on when
  // they use one index for account, key and balance.
  for (const ChartAccount& a : chart()) {
    account_keys_ << key();
    const bool done = account.add(account_keys_.back(), a.type, company, a.code, a.name,
                                  a.name.startsWith("IVA por") ? "S" : "N", a.takes_entries() ? "O" : "T",
                                  "R", "S", a.level);
    if (!done) return false;
  }
  // Every account starts with a balance of zero.
  balances_.resize(chart().size());
  return true;
}

bool Books::write_kinds() {
  const QString bank = key();
  // The bank account refers to an account of the chart, so the chart must be written first.
  const QString bank_account = account_keys_[accounts_below(bank_code).front()];
  if (!Insertion(bd_, "cuentasbancarias",
                 "id_cuentabancaria, idf_empresa, cuentabancaria, nombre, idf_cuenta_contable")
           .add(bank, company, "001", "Banco del Altiplano, monetarios", bank_account))
    return false;

  Insertion kind(
      bd_, "documentos",
      "id_documento, idf_empresa, idf_cuenta_contable_docto, idf_cuenta_contable_iva, "
      "idf_cuenta_contable_complemento, signo_contable, abreviatura, nombre_corto, nombre, "
      "forma_que_afecta_iva, usa_valor, usa_nit, usa_serie, usa_referencia, usa_descripcion, usa_nombre, "
      "requiere_valor, requiere_nit, color_rgb, signo_cxp, signo_cxc, activo, poliza_resumen, "
      "descripcion_resumen, idf_cuentabancaria, solo_cierre_y_apertura");
  // A type stores a single account, the first that fits its code, while its documents may use any
  // account that fits. Without a code the result is null.
  const auto account_key = [this](const char* code) {
    return code ? Value(account_keys_[accounts_below(code).front()]) : null;
  };
  for (const Kind& k : kinds) {
    kind_keys_ << key();
    // Adds the index of this type as often as its weight: FAC fills 38 of the 100 places, so a
    // uniform draw picks it for 38% of the documents.
    draws_.insert(draws_.end(), k.weight, int(kind_keys_.size() - 1));
    const bool enters_vat = k.tax != nullptr;
    const bool done = kind.add(kind_keys_.back(), company, account_key(k.total), account_key(k.tax),
                               account_key(k.complement), k.sign, k.code, QString(k.name).left(20), k.name,
                               k.vat, "1", enters_vat ? "1" : "0", "1", "1", "1", "2", "S",
                               enters_vat ? "S" : "N", enters_vat ? 16711680 : 32768, k.payable, k.receivable,
                               "S", int(kind_keys_.size()), QString(k.name) + " del mes",
                               QString(k.total) == bank_code ? Value(bank) : null, k.only_for);
    if (!done) return false;
  }
  return true;
}

bool Books::write_customers() {
  Insertion customer(bd_, "clientes_y_proveedores",
                     "nit, razon_social, nombre_comercial, porcentaje_retencion, factor_otros_impuestos, "
                     "pequeno_contribuyente");
  const QStringList given = list(given_names), family = list(surnames), trade = list(trades),
                    place = list(places);
  // Must stay first, because write_document takes the front of the list for sales without a tax
  // number.
  customers_.push_back({"CF", "Consumidor final"});
  while (int(customers_.size()) < size_.customers) {
    // Each customer has a range of 1,900 numbers: the first after CF gets one from 401900 to
    // 403799, the next from 403800 to 405699.
    const int number = 400'000 + int(customers_.size()) * 1'900 + below(1'900);  // unique for each customer
    const QString body = QString::number(number);
    // About one in three is a business, and the others are people with two surnames and two given
    // names.
    const QString name = below(3) == 0
                             ? any(trade) + " " + any(place) + ", S. A."
                             : any(family) + " " + any(family) + ", " + any(given) + " " + any(given);
    customers_.push_back({body + "-" + check_character(body), name});
  }
  for (const Customer& c : customers_) {
    const bool done =
        customer.add(c.nit, c.name, c.name, 0, Decimal::scaled(8196721, 8), below(8) == 0 ? "S" : "N");
    if (!done) return false;
  }
  return true;
}

bool Books::write_years() {
  static const QStringList month_names =
      list("Enero|Febrero|Marzo|Abril|Mayo|Junio|Julio|Agosto|Septiembre|Octubre|Noviembre|Diciembre");
  Insertion new_year(
      bd_, "periodos_anuales",
      "id_periodo_anual, idf_empresa, ano, nombre_corto, nombre, ano_fiscal_legal, tasa_de_iva");
  Insertion new_month(
      bd_, "periodos_mensuales",
      "id_periodo_mensual, idf_periodo_anual, nombre_corto, nombre, correlativo, mes, periodo_abierto, "
      "secuencia, sq_doctos_en_periodo, idps, idpr, idpd, idpo");
  new_document_.emplace(
      bd_, "documentos_contables",
      "id_documento_contable, idf_documento, idf_periodo_mensual, idf_nit, serie, numero, valor, fecha, "
      "fecha_de_operacion, descripcion, tasa_de_cambio, secuencia_mes_fiscal, retencion_isr, "
      "nombre_comercial, otros_impuestos, bienes, servicios, importaciones, importacion_o_exportacion, "
      "exportaciones, combustibles, estado_del_documento, usuario, galoness, galonesr, galonesd, "
      "galoneso, idps, idpr, idpd, idpo");
  new_line_.emplace(
      bd_, "detalles_de_diario",
      "id_detalle_de_diario, idf_cuenta_contable, idf_documento_contable, descripcion, cantidad, "
      "marca_de_tiempo");

  // All months but May of the last year, which has its own number of documents.
  const int quiet_months = size_.years * 12 - 1;
  const int quiet_documents = size_.documents - size_.documents_in_may_2024;
  int count = 0;
  for (int year = last_year - size_.years + 1; year <= last_year; ++year) {
    const QString year_key = key(), year_text = QString::number(year);
    // Numbers the years from 1: with three years, 2022 is 0001 and 2024 is 0003.
    const QString place = QString::number(year - last_year + size_.years).rightJustified(4, '0');
    if (!new_year.add(year_key, company, place, year_text, "Año fiscal " + year_text, year, 12)) return false;
    for (int m = 1; m <= 12; ++m) {
      // If 100 documents remain for 11 quiet months, each gets 9 and the first gets the one left
      // over: 10 + 10 * 9 = 100.
      const bool busiest = year == last_year && m == 5;
      // If the documents can't be divided evenly, the first months get one more.
      const int quiet = quiet_documents / quiet_months + (count < quiet_documents % quiet_months ? 1 : 0);
      const Month month{key(), QDate(year, m, 1), busiest ? size_.documents_in_may_2024 : quiet};
      const bool is_open = year == last_year;
      // May of the last year doesn't count, or it would use up one of the documents left over from
      // the division.
      if (!busiest) ++count;
      const QString name = month_names[m - 1];
      // The month is stored before its documents, which refer to it, and the balances follow
      // because the documents produce them. Only the months of earlier years are closed and get
      // balances. The sequence runs across years: with three years, March of 2023 is (2023 - 2024
      // + 3 - 1) * 12 + 3 = 15.
      const bool done = new_month.add(month.id, year_key, name, name + " de " + year_text, m, month.first,
                                      is_open ? "S" : "N", (year - last_year + size_.years - 1) * 12 + m,
                                      month.documents, Decimal::scaled(470, 2), Decimal::scaled(460, 2),
                                      Decimal::scaled(130, 2), Decimal::scaled(50, 2)) &&
                        write_documents(month) && (is_open || write_balances(month));
      if (!done) return false;
    }
  }
  return true;
}

bool Books::write_documents(const Month& month) {
  for (int number = 1; number <= month.documents; ++number)
    if (!write_document(month, number)) return false;
  return true;
}

bool Books::write_document(const Month& month, int number) {
  const int drawn = any(draws_);
  const Kind& kind = kinds[drawn];
  // Numbers 20, 40 and so on are annulled: they are stored with the value 0 and get no journal
  // lines.
  const bool is_annulled = number % 20 == 0;
  // About a quarter of the expense invoices are for fuel. The draw happens only for GAS, because
  // the first condition decides whether the second is evaluated.
  const bool is_fuel = QString(kind.code) == "GAS" && below(4) == 0;
  const bool is_service = !is_fuel && below(3) == 0;
  // At least a quarter of the documents go to CF, and the general draw can pick it as well.
  const Customer& customer = below(4) == 0 ? customers_.front() : any(customers_);
  // Nine in ten amounts lie between 10.00 and 5,009.99, and the tenth may reach 200,009.99.
  const qint64 cents = is_annulled ? 0 : 1'000 + below(below(10) == 0 ? 20'000'000 : 500'000);
  const bool counts_for_vat = kind.tax != nullptr;
  // Puts the full amount in the one category that applies, goods, services or fuel, and 0 in the
  // others. Types without VAT get 0 in all three.
  const auto part = [&](bool applies) { return money(counts_for_vat && applies ? cents : 0); };
  // Spreads the documents evenly and in order over the month. With 10 documents in 30 days, the
  // last is 9 * 30 / 10 = 27 days after the first, on the 28th, so no date leaves the month.
  const QDate date = month.first.addDays((number - 1) * month.first.daysInMonth() / month.documents);
  const QDateTime entered(date, QTime(8, 0).addSecs(below(32'000)), Qt::UTC);
  const QString id = key(), text = QString(kind.name) + " " + customer.name;

  const bool done = new_document_->add(
      id, kind_keys_[drawn], month.id, counts_for_vat ? Value(customer.nit) : null,
      month.first.toString("yyMM"), number, money(cents), date, entered, text, 1, number, 0, customer.name, 0,
      part(!is_fuel && !is_service), part(is_service), 0, "P", 0, part(is_fuel), is_annulled ? "2" : "1",
      "admin", 0, is_fuel ? money(cents / 35) : money(0), 0, 0, Decimal::scaled(470, 2),
      Decimal::scaled(460, 2), Decimal::scaled(130, 2), Decimal::scaled(50, 2));
  if (!done) return false;
  if (is_annulled) {
    spare_lines_ += 2;
    return true;
  }
  const bool tax_apart = counts_for_vat && spare_lines_ > 0;
  // Takes 12% VAT out of the total, and adds half of the divisor to round to the nearest cent. For
  // 10.00 this is (1000 * 100 + 56) / 112 = 893, which leaves 107 cents of tax.
  const qint64 net = tax_apart ? (cents * 100 + 56) / 112 : cents;
  const int sign = kind.sign;
  if (tax_apart) --spare_lines_;
  // The lines of a document add up to zero. An invoice of 112.00 gives 11200, -10000 and -1200
  // cents. If no spare line is left, the tax stays in the second line, and two lines balance.
  return write_line(id, any(accounts_below(kind.total)), text, sign * cents) &&
         write_line(id, any(accounts_below(kind.complement)), text, -sign * net) &&
         (!tax_apart || write_line(id, any(accounts_below(kind.tax)), text, -sign * (cents - net)));
}

bool Books::write_line(const QString& document, int account, const QString& text, qint64 cents) {
  // The balances run on from month to month and are never reset, so write_balances stores the
  // total since the first year.
  balances_[account] += cents;
  return new_line_->add(key(), account_keys_[account], document, text, money(cents), "2405031032051.123");
}

bool Books::write_balances(const Month& month) {
  Insertion balance(bd_, "saldos_mensuales", "idf_periodo_mensual, idf_cuenta_contable, saldo");
  // Accounts whose balance is zero get no row.
  for (std::size_t i = 0; i < balances_.size(); ++i)
    if (balances_[i] != 0 && !balance.add(month.id, account_keys_[qsizetype(i)], money(balances_[i])))
      return false;
  return true;
}

}  // namespace

bool write_books(Connection& bd, const BooksSize& size) { return Books(bd, size).write(); }

// Returns the path of a database with these sizes, and writes it only if there is none yet. An
// empty path means that it could not be locked or written.
QString books_file(const QString& folder, const BooksSize& size) {
  // Change this name whenever the content changes, or existing files would still be used.
  const QString path = QString("%1/%2-documents-%3-customers-%4-years-with-numbers-by-type.fdb")
                           .arg(folder)
                           .arg(size.documents)
                           .arg(size.customers)
                           .arg(size.years);
  QLockFile writing(path + ".lock");  // several tests may create the file at the same time
  // The lock never expires by age, however long it takes to write a large file.
  writing.setStaleLockTime(0);
  if (!writing.lock()) return {};
  // Checked only under the lock, so a process that had to wait finds the finished file and doesn't
  // write it again.
  if (QFile::exists(path)) return path;
  const QString error = create_passing_database(path, [&](Connection& bd) { return write_books(bd, size); });
  if (error.isEmpty()) return path;
  qCritical("%s", qUtf8Printable(error));
  return {};
}
