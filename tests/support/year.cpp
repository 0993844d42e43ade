// Writes a year of business into the ready books.
#include "runtime/values/functions.h"
#include "tests/support/books.h"

namespace {

// Fills the books with twelve months of purchases, sales and other entries, and commits them
// together at the end. One Month object serves each month: its methods turn an amount into lines
// whose debits are positive and whose credits are negative, and pass them to write(), which adds
// number, date and description. The number comes from a counter in the object, so the order of the
// calls decides it. Two stray entries go in first, to show up as wrong totals wherever a balance
// fails to leave them out.
const char* const months[] = {"enero", "febrero", "marzo",      "abril",   "mayo",      "junio",
                              "julio", "agosto",  "septiembre", "octubre", "noviembre", "diciembre"};

// Writes the entries of one month, and numbers them in the order in which they are written.
class Month {
 public:
  Month(Connection& bd, int month) : bd_(bd), month_(month) {}

  void open_the_books() {
    write("APE", 1, "Saldos de apertura",
          {{"101001", 15000, "Efectivo en caja"},
           {"101002", 185000, "Saldo en bancos"},
           {"102001", 48000, "Mobiliario"},
           {"301001", -248000, "Capital de los socios"}});
  }

  // Books a purchase. `value` is its total, VAT included, and `exempt` the part of the total without VAT. The
  // rest of the total, with its VAT, is stored in the document's field `column`, such as "bienes". If the
  // supplier is a small taxpayer, no VAT is booked, because he charges none.
  void buy(int day, const char* nit, const char* what, const char* account, const char* column,
           const Number& value, const Number& exempt = 0, const char* type = "COM") {
    // Only the part with VAT is split. In January the fuel costs 865, of which 112 are exempt: 753
    // - 753 / 1.12 gives 80.68 of VAT, and 784.32 go to the expense account.
    const Number taxed = value - exempt, tax = is_small(nit) ? Number(0) : tax_in(taxed);
    // A credit note turns all lines around: a return of 1120 takes 1000 from the account and 120
    // from the VAT, and lowers the debt to the supplier by 1120. The document's own amounts stay
    // positive.
    const Number sign = qstrcmp(type, "NCC") == 0 ? -1 : 1;
    // The VAT is rounded first and the account gets the remainder, so the lines add up to zero to
    // the cent.
    std::vector<Line> lines{{account, (value - tax) * sign, what}, {"201001", -value * sign, "Proveedor"}};
    if (tax != 0) lines.push_back({"101004", tax * sign, "IVA de la factura"});
    write(type, day, what, lines,
          {{"idf_nit", nit}, {"serie", "A"}, {"valor", value}, {column, taxed}, {"otros_impuestos", exempt}});
  }

  void sell(int day, const char* nit, const Number& value) {
    // The price includes 12 % of VAT: 9856 / 1.12 is 8800, which leaves 1056 of VAT. The sale is
    // booked as the remainder, so that rounding can't unbalance the entry.
    const Number tax = round(value - value / Decimal::scaled(112, 2), 2);
    write(
        "VEN", day, "Venta de mercaderías",
        {{"101003", value, "Cliente"}, {"401001", tax - value, "Venta"}, {"201002", -tax, "IVA de la venta"}},
        {{"idf_nit", nit}, {"serie", "F"}, {"valor", value}, {"bienes", value}});
  }

  void book(int day, const char* what, const char* debit, const char* credit, const Number& value) {
    // The reference is made of month and day, so the three entries of January 28 share "P128". It
    // doesn't identify an entry.
    write("PDA", day, what, {{debit, value, what}, {credit, -value, what}},
          {{"referencia", QString("P%1").arg(month_ * 100 + day)}});
  }

  // The entry has no lines, but it takes a number from the month's count like any other.
  void annul(int day) {
    write("PDA", day, "Anulada por error en el valor", {},
          {{"estado_del_documento", "2"}, {"valor", 0}, {"referencia", ""}});
  }

 private:
  static bool is_small(const char* nit) { return qstrcmp(nit, "3482157-6") == 0; }
  static Number tax_in(const Number& value) { return round(value - value / Decimal::scaled(112, 2), 2); }

  void write(const char* type, int day, const Text& what, const std::vector<Line>& lines,
             std::vector<Field> more = {}) {
    // The fourth entry of March gets 304. Numbers of different months can't meet as long as no
    // month has more than 100 entries. The counter rises here, so `secuencia_mes_fiscal` below
    // gets the same count.
    const QByteArray number = QByteArray::number(month_ * 100 + ++entries_);
    more.insert(more.end(), {{"secuencia_mes_fiscal", entries_},
                             {"descripcion", what + " de " + months[month_ - 1]},
                             {"fecha_de_operacion", QDateTime(QDate(2024, month_, day), QTime(9, 30))}});
    write_entry(bd_, type, number, QDate(2024, month_, day), lines, more);
  }

  Connection& bd_;
  int month_;
  int entries_ = 0;
};

// Writes two entries that must not appear in any balance: one has no month, the other belongs to another
// company.
void write_strays(Connection& bd) {
  insert(bd, "empresas", {{"id_empresa", "otra"}, {"nombre", "Otra empresa"}, {"empresa_activa", "N"}});
  insert(
      bd, "periodos_anuales",
      {{"id_periodo_anual", "ajeno"}, {"idf_empresa", "otra"}, {"ano", "0001"}, {"ano_fiscal_legal", 2024}});
  insert(bd, "periodos_mensuales",
         {{"id_periodo_mensual", "ajeno-01"},
          {"idf_periodo_anual", "ajeno"},
          {"correlativo", 1},
          {"mes", QDate(2024, 1, 1)},
          {"periodo_abierto", "S"}});
  // Both strays carry a date within the year, so a balance that selects by date alone would
  // include their 5000.
  const std::vector<Line> lines{{"101001", 5000}, {"401001", -5000}};
  // The field given here takes the place of the month that the entry would otherwise belong to.
  write_entry(bd, "FAC", "sin mes", QDate(2024, 1, 5), lines, {{"idf_periodo_mensual", null}});
  write_entry(bd, "FAC", "ajena", QDate(2024, 1, 5), lines, {{"idf_periodo_mensual", "ajeno-01"}});
}

}  // namespace

// The document types must have their signs before the entries are of use: purchases and credit
// notes get opposite ones in `signo_cxp`, and sales get theirs in `signo_cxc`. Each UPDATE must
// change exactly one row, or the program stops, because a missing type would only show up later as
// wrong balances.
void write_year_of_business(Connection& bd) {
  write_strays(bd);
  insert(bd, "documentos",
         {{"id_documento", "NCC"},
          {"idf_empresa", "0000000001"},
          {"abreviatura", "NCC"},
          {"nombre", "Nota de crédito de compra"},
          {"activo", "S"},
          {"color_rgb", 32768},
          {"forma_que_afecta_iva", "7"},
          {"solo_cierre_y_apertura", "N"},
          {"signo_cxp", -1}});
  for (const char* sign :
       {"SET signo_cxp = 1 WHERE id_documento = 'COM'", "SET signo_cxc = 1 WHERE id_documento = 'VEN'"})
    if (bd.execute(QString("UPDATE documentos ") + sign) != 1) qFatal("%s", sign);
  for (int number = 1; number <= 12; ++number) {
    Month month(bd, number);
    if (number == 1) month.open_the_books();
    // Amounts that grow with the month make the months distinguishable: this purchase is 11550 in
    // January and 15400 in December.
    month.buy(2, "576937-K", "Compra de mercaderías", "101005", "bienes", 11200 + 350 * number);
    month.buy(7, "576937-K", "Combustible de los vehículos", "601003", "combustibles", 840 + 25 * number,
              112);
    month.buy(9, "3482157-6", "Reparación de mobiliario", "601002", "servicios", 475);
    if (number % 3 == 0)
      month.buy(12, "576937-K", "Devolución de mercaderías", "101005", "bienes", 1120, 0, "NCC");
    month.sell(15, "CF", 24640 + 1120 * number);
    month.sell(22, "576937-K", 9856);
    month.book(28, "Costo de lo vendido", "501001", "101005", 8500 + 410 * number);
    month.book(28, "Sueldos", "601001", "101002", 8250);
    month.book(28, "Alquiler del local", "601002", "101002", 3500);
    if (number == 12) month.annul(30);
  }
  if (const Fault fault = bd.commit()) qFatal("%s", qUtf8Printable(fault.text().text()));
}
