// Which expressions are understood, their results, and what is reported about mistakes.
#include <gtest/gtest.h>

#include <map>

#include "runtime/expression/expression.h"

namespace {

// Checks expressions by sending their source through parsing, binding and evaluation against one
// fixed row. Most tests are tables of source and expected text: check() calls result(), which
// calls bound() and gives either the value or the message of the fault. SampleRow plays both
// parts, resolving names through find() while binding and supplying values while evaluating.
// Functions are registered by the tests that need them, before the expressions that call them are
// bound. Tests that count calls keep the count in a static variable, and set it to zero before
// they use it.
Value number(const char* text) { return Value(text).as(Value::Kind::Number); }

// The row for which expressions are evaluated: row 3 of 10, on page 2 of 5. Every sum is 50.
class SampleRow : public RowContext {
 public:
  // `index` is the position that find() put into the Reference, so it needs no range check here.
  Value column(int index) const override { return columns[std::size_t(index)].second; }
  // Differs from the current value on purpose: original(Debe) must give 121.5, so reading the
  // wrong one of the two would be noticed.
  Value original(int index) const override { return column(index) + 1; }
  Value compute(int) const override { return {}; }
  Value argument(int) const override { return 7; }
  // Ignores which aggregate is asked for, so results show only that a sum takes part. Function,
  // range and operand are checked separately, in know_their_type_and_what_they_depend_on.
  Value aggregate(const Aggregate&) const override { return 50; }
  int row() const override { return 3; }
  int row_count() const override { return 10; }
  int current_row() const override { return 3; }
  bool is_row_new() const override { return true; }
  bool is_selected() const override { return false; }
  int page() const override { return 2; }
  int page_count() const override { return 5; }

  std::optional<Reference> find(const Name& name) const {
    // Names compare without regard to case, as the cases with ARG_FOLIO and DEBE rely on. The kind
    // given here is what binding uses to derive the type of an expression.
    if (name == "arg_folio") return Reference{Reference::Kind::Argument, 0, Value::Kind::Number};
    for (std::size_t i = 0; i < columns.size(); ++i)
      if (name == columns[i].first)
        return Reference{Reference::Kind::Column, int(i), columns[i].second.kind()};
    return {};
  }

  // The position in this list is the column's index. "nivel" is the number 2 and "opcion" the text
  // "2", which lets the cases compare across kinds. Changing a value changes expected results
  // throughout the file.
  std::vector<std::pair<const char*, Value>> columns = {
      {"debe", number("120.50")},
      {"haber", 20},
      {"nada", null},
      {"nivel", 2},
      {"opcion", "2"},
      {"nombre", "Caja, ñandú"},
      {"nombre_de_cuenta", "CAJA GENERAL"},
      {"cuenta", "101001"},
      {"mascara", "@-@@-@@@"},
      {"fecha", QDate(2024, 1, 31)},
      {"hora", QTime(8, 15)},
  };
};

const SampleRow row;

Expression bound(const QString& source, Expression::Fault* fault = nullptr) {
  const Expression parsed = Expression::parse(source, fault);
  // An expression that doesn't parse is returned empty at once, so the fault that the parser
  // reported isn't touched by binding.
  return parsed.is_empty() ? parsed : parsed.bound([](const Name& name) { return row.find(name); }, fault);
}

// Returns the result as text ("null" for a null), or the mistake in the expression.
std::string result(const QString& source) {
  Expression::Fault fault;
  const Expression expression = bound(source, &fault);
  if (expression.is_empty()) return fault.message.toStdString();
  const Value value = expression.evaluate(row);
  return value.is_null() ? "null" : value.text().toStdString();
}

using Cases = std::vector<std::pair<const char*, const char*>>;

void check(const Cases& cases) {
  // The source is added to a failure, because all cases of a table share this line.
  for (const auto& [source, expected] : cases) EXPECT_EQ(result(source), expected) << source;
}

}  // namespace

// The results tell the possible groupings apart. 10 - 3 - 2 is 5 only from left to right; from the
// right it would be 9. "not 1 = 1 or 1 = 1" is 1 because "not" covers just the first comparison;
// over the whole it would give 0. Truth is written as 1 and 0.
TEST(Expressions, follow_the_precedence) {
  check({
      {"1 + 2 * 3 - 4 / 2", "5"},
      {"10 - 3 - 2", "5"},
      {"-2 * -(3 - 5)", "-4"},
      {"1 + 1 = 2 and 2 > 1", "1"},
      {"not 1 = 2", "1"},
      {"not 1 = 1 or 1 = 1", "1"},
      {"1 = 1 or 1 = 1 and 1 = 2", "1"},
      {"(1 = 1 or 1 = 1) and 1 = 2", "0"},
      {"DEBE - Haber", "100.5"},
      {"\n  .5\n+ 1.25 ", "1.75"},
  });
}

// A null makes a comparison null, not false, but "and" with a false side is still 0 and "or" with
// a true side is still 1. In if() a null condition takes the second branch, and in case() a null
// doesn't match a null. Dividing by zero gives null, so "debe / 0 > 1" leads to the else value.
TEST(Expressions, treat_nulls_as_neither_true_nor_false) {
  check({
      {"nada + 1", "null"},
      {"'a' + nada", "null"},
      {"-nada", "null"},
      {"nada = nada", "null"},
      {"nada <> 5", "null"},
      {"not nada = 5", "null"},
      {"nada = 5 and 1 = 2", "0"},
      {"nada = 5 or 1 = 1", "1"},
      {"nada = 5 or 1 = 2", "null"},
      {"if(nada = 5, 'sí', 'no')", "no"},
      {"case(nada when nada then 1 else 2)", "2"},
      {"case(nivel when 5 then 1)", "null"},
      {"isnull(nada)", "1"},
      {"isnull('')", "0"},
      {"upper(nada)", "null"},
      {"debe / 0", "null"},
      {"if(debe / 0 > 1, 1, 0)", "0"},
      {"mod(debe, 0)", "null"},
  });
}

// "+" adds until a text appears and joins from there on: 1 + 1 + 'a' + 1 + 1 becomes 2, "2a",
// "2a1" and "2a11". Two texts compare character by character, so '10' comes before '9', while the
// text "2" equals the number 2. Inside quotes, "~" lets the next character stand for itself.
TEST(Expressions, join_texts_and_compare_what_they_mean) {
  check({
      {"'Página ' + page() + ' de ' + pageCount()", "Página 2 de 5"},
      {"debe + ' ' + fecha", "120.5 31/01/2024"},
      {"1 + 1 + 'a' + 1 + 1", "2a11"},
      {"'it~'s ~~ \"so\"'", "it's ~ \"so\""},
      {"\"it's\"", "it's"},
      {"opcion = 2", "1"},
      {"'10' < '9'", "1"},
      {"'a' = 'A'", "0"},
      {"0.10 = 0.1", "1"},
      {"fecha = date('31/01/2024')", "1"},
      {"fecha + 1", "01/02/2024"},
      {"hora<time('08:30')", "1"},
  });
}

// The expected values follow from the sample row. The first case is 2 + 2.35 + 3, the date gives
// 202400 + 1 + 31 = 202432, the folio is 7 + 2 - 1 = 8, and the share is 120.5 / 50 * 100 = 241.
// rgb() puts red in the lowest byte: 128 + 128 * 256 + 128 * 65536 = 8421504.
TEST(Expressions, call_functions) {
  check({
      {"abs(-2) + round(2.345, 2) + mod(7, 4)", "7.35"},
      {"string(cuenta,mascara)", "1-01-001"},
      {"string(fecha, \"yyyy/mm\")", "2024/01"},
      {"wordcap(nombre)", "Caja, Ñandú"},
      {"bynumber('99') < bynumber('100') and bynumber('100') < bynumber('100-A') and bynumber('100-A') < "
       "bynumber('A-1')",
       "1"},
      {"left(righttrim(' ab '), 2) + trim(' c ') + space(2) + lower('D')", " ac  d"},
      {"rgb(128,128,128)", "8421504"},
      {"year(fecha) * 100 + month(fecha) + day(fecha)", "202432"},
      {"if( getrow()= currentRow(),1,0)", "1"},
      {"original(Debe)", "121.5"},
      {"if( GetRow()<>RowCount() and  Mod(GetRow(),2) = 0 ,1,0)", "0"},
      {"if( isrownew(), 0, 1)", "0"},
      {"\"Folio \"+string(  ARG_FOLIO   + Page() -1)", "Folio 8"},
      {"Fill(\" \",(  nivel - 1 ) *2)+  nombre_De_Cuenta", "  CAJA GENERAL"},
      {"Match(IF( IsNull(nombre),'',Upper(nombre))+'ªºª'+IF( IsNull(nada),'',Upper(nada)),'.*CAJA.*ÑAN')",
       "1"},
      {"case(  opcion\n when '1'  then nivel \n when '2'  then debe\n) ", "120.5"},
      {"debe /  sum( haber) * 100.00", "241"},
  });
  // The value changes from day to day, so only its kind can be checked.
  const Value moment = bound("today()").evaluate(row);
  EXPECT_EQ(moment.kind(), Value::Kind::DateTime);
}

// In the second case debe>1000 is false for 120.5, and the result is 1 only because "and" binds
// before "or" and the date matches. The last case shows that a comma can't group thousands.
TEST(Expressions, take_what_the_filter_builder_writes) {
  check({
      {"match(string(fecha,\"dd/mm/yyyy\"),'.*01/2024.*')", "1"},
      {"  match(upper(nombre),'.*CAJA.*') AND debe>1000 OR fecha=date('31/01/2024')", "1"},
      {"IsSelected() AND   nombre='caja'", "0"},
      {" (NOT IsSelected())", "1"},
      {"debe>1,000", "\",\" has no meaning here"},
  });
}

// Long expressions from the definitions. Here every name counts as known.
TEST(Expressions, parse_the_long_ones) {
  const char* sources[] = {
      "Round(total_Sin_isr/(1- isr * renta_presunta /10000),2)",
      R"-(if( string(renta_presunta,"0.00")="20.00" , "(Concepto asociado a servicios)", "(Desconocido)"))-",
      "sum( if(clasificacion=4, cantidad * if(nivel_de_la_Cuenta=nivel_Solicitado,1,0),0) for all)",
      "(cantidad + saldo_anterior) *if( clasificacion<>1  and nivel_de_la_cuenta = nivel_Solicitado ,0-1,0)",
      "Sum( debe - haber  for 1 ) + sum( saldo_anterior for 1)",
      "sum(   Round( iva/ (valor - EXPORTACIONES -  otros_impuestos  - iva) * bienes,2))",
      "cumulativesum(   signo_cxp *(valor  -  retencion_isr )  for all)",
      "movimiento_Del_mes /  sum( movimiento_del_mes) * 100.00",
      "f_fecha_en_String( year( ARG_FECHA ), month( ARG_FECHA ), day( ARG_FECHA ) )",
      R"(if( es_pequeno_contribuyente="N",0, rgb(128,128,128)))",
      "if(  nivel_de_la_cuenta  <  nivel_solicitado , 700,400)",
      R"-("Registro " + getrow() + "/" + rowcount() + if(isrownew(), " (Registro nuevo)", ""))-",
  };
  // Must come before the loop, because binding looks functions up and checks their number of
  // arguments. The name is registered in lower case and called with capitals.
  register_function("f_fecha_en_string", {3, Value::Kind::Text, ReadsDatabase::No,
                                          [](const Value* date) { return date[0] + "/" + date[1]; }});
  // Only parsing and binding are tested. The default Reference stands for any name, so these
  // expressions are never evaluated.
  for (const char* source : sources) {
    Expression::Fault fault;
    const Expression expression =
        Expression::parse(source).bound([](const Name&) { return Reference{}; }, &fault);
    EXPECT_FALSE(expression.is_empty()) << source << ": " << fault.message.toStdString();
  }
}

// Positions count from 0 and point at the part that is wrong: "Deve" in "debe + Deve" is at 7, and
// in "for group 3" the fault is at the 3, not at "group". If something is missing at the end, the
// position is the length of the source. Messages quote names in lower case.
TEST(Expressions, tell_what_is_wrong_and_where) {
  const struct {
    const char* source;
    int position;
    const char* message;
  } cases[] = {
      {"", 0, "something is missing at the end"},
      {"debe +", 6, "something is missing at the end"},
      {"debe haber", 5, "\"haber\" has no meaning here"},
      {"(debe", 5, "\")\" is missing"},
      {"debe = 'abc", 7, "the text that begins here has no closing quote"},
      {"1.2.3", 0, "\"1.2.3\" is no number"},
      {"debe + Deve", 7, "nothing here is called \"deve\""},
      {"rund(debe, 2)", 0, "there is no function \"rund\""},
      {"1 + round(debe)", 4, "\"round\" doesn't take 1 arguments"},
      {"getrow(1)", 0, "\"getrow\" doesn't take 1 arguments"},
      {"original(arg_folio)", 9, "\"arg_folio\" is no column"},
      {"sum(debe for group 3)", 19,
       "\"all\", \"group 1\", \"group 2\", \"crosstab\" or \"graph\" is missing"},
      {"case(nivel else 1)", 11, "\"when\" is missing"},
  };
  for (const auto& [source, position, message] : cases) {
    Expression::Fault fault;
    EXPECT_TRUE(bound(source, &fault).is_empty()) << source;
    EXPECT_EQ(fault.message.toStdString(), message) << source;
    EXPECT_EQ(fault.position, position) << source;
  }
  // Length and depth have separate limits. 3000 characters pass the first and fail the second, for
  // signs as well as parentheses, so deep input ends in a message instead of unbounded recursion.
  EXPECT_EQ(result(QString(100'000, u'(')), "this expression is too long");
  EXPECT_EQ(result(QString(3000, u'(')), "this is nested too deeply");
  EXPECT_EQ(result(QString(3000, u'-')), "this is nested too deeply");
}

TEST(Expressions, know_their_type_and_what_they_depend_on) {
  using Kind = Value::Kind;
  // The type is known from binding alone, without a row. A null branch doesn't decide it:
  // if(nivel=1, nada, nombre) is a text.
  const std::pair<const char*, Kind> types[] = {
      {"debe - haber", Kind::Number}, {"debe + 'x'", Kind::Text},
      {"fecha", Kind::Date},          {"fecha - fecha", Kind::Number},
      {"fecha + 1", Kind::Date},      {"if(nivel=1, nada, nombre)", Kind::Text},
      {"string(debe)", Kind::Text},   {"case(nivel when 1 then fecha)", Kind::Date},
  };
  for (const auto& [source, type] : types) EXPECT_EQ(bound(source).type(), type) << source;

  const Expression share = bound("nivel * debe / sum(haber * cumulativesum(debe for 1) for group 2)");
  // References count by occurrence and include those inside aggregates: nivel, debe, haber and
  // debe again make 4. aggregates() lists only the outer sum; the nested one belongs to its
  // operand.
  EXPECT_EQ(share.references().size(), 4u);
  ASSERT_EQ(share.aggregates().size(), 1u);
  const Aggregate& sum = *share.aggregates().front();
  EXPECT_EQ(sum.function, Aggregate::Function::Sum);
  EXPECT_EQ(sum.range, Aggregate::Range::Group2);
  EXPECT_EQ(sum.operand->source(), "haber * cumulativesum(debe for 1)");
  ASSERT_EQ(sum.operand->aggregates().size(), 1u);
  EXPECT_EQ(sum.operand->aggregates().front()->range, Aggregate::Range::Group1);
  // The operand can be evaluated by itself: haber is 20 and the nested sum 50, which gives 1000.
  EXPECT_EQ(sum.operand->evaluate(row), 1000);
  EXPECT_EQ(bound("crosstabsum(1)").aggregates().front()->operand->evaluate(row), 1);
}

TEST(Expressions, evaluate_only_the_branch_that_holds) {
  // Static, so that the lambda below can count without capturing anything.
  static int calls;
  register_function("f_calls",
                    {1, Value::Kind::Number, ReadsDatabase::No, [](const Value*) { return ++calls; }});
  calls = 0;
  EXPECT_EQ(result("if(nivel = 2, 0, f_calls(1))"), "0");
  EXPECT_EQ(result("case(nivel when 1 then f_calls(1) when 2 then 5 else f_calls(1))"), "5");
  // One call would mean that a branch was evaluated though its condition didn't hold.
  EXPECT_EQ(calls, 0);
}

namespace {

// Counts how often name_of() really runs. A result that comes from the cache leaves it unchanged.
int questions = 0;
Value name_of(const Value& key) {
  ++questions;
  return key.is_null() ? null : "nombre de " + key;
}
Value double_of(int number) { return number * 2; }

}  // namespace

TEST(Expressions, ask_the_database_once_for_each_argument) {
  register_function("f_name_of", name_of, ReadsDatabase::Yes);
  questions = 0;
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(result("f_name_of(cuenta)"), "nombre de 101001");
    EXPECT_EQ(result("f_name_of(nada)"), "null");
  }
  // Six evaluations with two different arguments ask twice, so the answer for a null is remembered
  // too.
  EXPECT_EQ(questions, 2);
  forget_database_results();
  result("f_name_of(cuenta)");
  // Forgetting the results makes the same argument ask once more, which brings the count from 2 to
  // 3.
  EXPECT_EQ(questions, 3);

  // Stores an answer under function and argument in advance. The count stays at 3, so name_of()
  // isn't asked for "101002".
  keep_database_result("f_name_of", "101002", "Bancos");
  EXPECT_EQ(result("f_name_of('101002')"), "Bancos");
  EXPECT_EQ(questions, 3);

  // double_of() takes an int, which can't hold a null, so a null argument must give a null result.
  register_function("f_double_of", double_of, ReadsDatabase::No);
  EXPECT_EQ(result("f_double_of(nivel)"), "4");
  EXPECT_EQ(result("f_double_of(nada)"), "null");
}

TEST(Expressions, read_sort_criteria) {
  // A final A or D, in either case, is the direction and not part of the expression. Without one
  // the order is ascending, as for "numero".
  const std::vector<SortKey> keys =
      parse_sort("cuenta  D, signo * -1 A,movimiento_del_mes d, case(grupo when 'a' then 1 else 2), numero");
  std::string read;
  for (const SortKey& key : keys)
    read += key.expression.source().toStdString() + (key.descending ? "|D\n" : "|A\n");
  EXPECT_EQ(read,
            "cuenta|D\nsigno * -1|A\nmovimiento_del_mes|D\ncase(grupo when 'a' then 1 else 2)|A\nnumero|A\n");

  Expression::Fault fault;
  // The comma promises another key, and its absence is reported at the end, position 10. The valid
  // first key isn't returned either, so a caller never sorts by half of the criteria.
  EXPECT_TRUE(parse_sort("cuenta D, ", &fault).empty());
  EXPECT_EQ(fault.position, 10);
}
