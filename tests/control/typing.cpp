// How fields change the characters typed into them, and which values result.
#include "runtime/window/editing/typing.h"

#include "tests/driver/ventana.h"

namespace {

using Kind = Value::Kind;

// A field as a definition describes it.
struct Field {
  Kind kind;
  const char* mask = "";
  const char* format = "";
  int places = -1, length = 0, from = 0, to = 0;

  ColumnType type() const { return {kind, length, places}; }
  EditStyle edit() const {
    EditStyle edit;
    if (kind == Kind::Text)
      edit.mask = TextMask(mask);
    else
      edit.pattern = mask;
    edit.spin_from = from;
    edit.spin_to = to;
    edit.spin_step = to > 0;
    return edit;
  }
};

const Field account{Kind::Text, "#-##-###"}, name{Kind::Text, "", "", -1, 5}, date{Kind::Date, "dd/mm/yyyy"},
    amount{Kind::Number, "", "###,###,##0.00", 2}, folio{Kind::Number, "", "", 0}, level{Kind::Number, "###"},
    rate{Kind::Number, "###,###.000000", "", 6}, year{Kind::Number, "####", "", 0, 0, 2000, 2050};

// Types `keys` one by one, and returns the text with and without marks: "1-01-001 = 101001". "<" erases the
// character before the cursor, "{" and "}" move it to the start and the end, "^" selects all.
QString typed(const Field& field, const QString& keys) {
  const auto rules =
      typing_for(field.edit(), field.type(), Format(field.format), DatesMeant::near(QDate(2024, 5, 9)));
  Typing::Line line;
  bool all = false;
  for (const QChar key : keys) {
    if (key == u'^' || key == u'{' || key == u'}') {
      all = key == u'^';
      line.cursor = key == u'{' ? 0 : int(line.text.size());
      continue;
    }
    if (std::exchange(all, false)) line = rules->erase(line.text, 0, int(line.text.size()));
    if (key == u'<') {
      int at = line.cursor - 1;
      while (rules->is_mark(line.text, at)) --at;
      line = rules->erase(line.text, at, at + 1);
    } else {
      line = rules->type(line, key);
    }
  }
  return line.text + " = " + rules->plain(line.text);
}

// The value that the field accepts, or the reason why it refuses the text.
QString accepted(const Field& field, const QString& plain) {
  QString fault;
  const auto value = typed_value(plain, field.edit(), field.type(), &fault);
  return !value ? fault : value->is_null() ? "null" : value->text();
}

}  // namespace

TEST(Typing, puts_in_what_nobody_needs_to_type) {
  const struct {
    const Field& field;
    const char *keys, *text;
  } cases[] = {
      // Account codes: the field adds the dashes, and accepts them if they are typed.
      {account, "101001", "1-01-001 = 101001"},
      {account, "1-01-001", "1-01-001 = 101001"},
      {account, "1.01 001 ", "1-01-001 = 101001"},
      {account, "1010019", "1-01-0019 = 1010019"},  // too long; refused when the cursor leaves the field
      {account, "1010019<<2", "1-01-002 = 101002"},
      {account, "101001<<", "1-01-0 = 1010"},
      {account, "10<<2", "2 = 2"},
      {account, "101001{4", "4-01-001 = 401001"},  // the code is full, so the 4 replaces the 1
      {account, "1001{4", "4-10-01 = 41001"},      // the code has room, so the 4 is inserted

      // Amounts get thousands marks while they are typed.
      {amount, "1120", "1,120 = 1120"},
      {amount, "1234567.89", "1,234,567.89 = 1234567.89"},
      {amount, "1234<", "123 = 123"},
      {amount, "1234567<<<<", "123 = 123"},
      {amount, "-1500", "-1,500 = -1500"},
      {amount, "1500^7", "7 = 7"},
      {amount, "234{1", "1,234 = 1234"},
      {amount, "12.50{.9", "12.950 = 12.950"},  // the second point only moves the cursor behind the first
      {amount, "1,120.50", "1,120.50 = 1120.50"},
      {amount, "12..5", "12.5 = 12.5"},
      {amount, "1.250.00", "1.250.00 = 1.250.00"},
      {rate, "1.250.00", "1.250.00 = 1.250.00"},
      {rate, "150-", "150- = 150-"},
      {folio, "1120", "1120 = 1120"},

      // A comma typed instead of a point stays: as a thousands mark it would turn 7,7325 into 77,325.
      {rate, "7,7325", "7,7325 = 7,7325"},
      {rate, "7.7325", "7.7325 = 7.7325"},
      {rate, "0,125", "0,125 = 0,125"},
      {amount, "1120,50", "1120,50 = 1120,50"},
      {amount, "1120,500", "1120,500 = 1120,500"},
      {amount, "1,120,500", "1,120,500 = 1120500"},

      // A digit or point that doesn't fit stays visible: otherwise 6.5 would become 65.
      {level, "12345", "12345 = 12345"},
      {rate, "1234567.1234567", "1,234,567.1234567 = 1234567.1234567"},
      {year, "20245", "20245 = 20245"},

      // Dates typed on the keypad, whole or in part. What is missing is completed to a date near 09/05/2024.
      {date, "03052023", "03/05/2023 = 03/05/2023"},
      {date, "030523", "03/05/23 = 03/05/2023"},
      {date, "3/5/23", "3/5/23 = 03/05/2023"},
      {date, "3-5-23", "3/5/23 = 03/05/2023"},
      {date, "3.5", "3/5 = 03/05/2024"},
      {date, "0306", "03/06 = 03/06/2024"},
      {date, "15", "15 = 15/05/2024"},
      {date, "31/6", "31/6 = 31/6"},  // June has no 31st
      {date, "030520245", "03/05/20245 = 03/05/20245"},
      {date, "03/05/2024{15", "15/05/2024 = 15/05/2024"},
      {date, "2012-03-05", "20/12/03/05 = 20/12/03/05"},
      {date, " 15 / 5 24 ", "15/5/24/ = 15/05/2024"},
      {date, "", " = "},

      // If the user has pressed Enter once too often, he types the text for one field into the next. It stays
      // as he typed it.
      {amount, "Repuestos 4x4 1038", "Repuestos 4x4 1038 = Repuestos 4x4 1038"},
      {rate, "Repuestos 4x4 1038", "Repuestos 4x4 1038 = Repuestos 4x4 1038"},
      {rate, "1234x", "1,234x = 1,234x"},
      {rate, "1234x<5", "12,345 = 12345"},
      {date, "12 de mayo 2024", "12/de mayo 2024 = 12/de mayo 2024"},
      {date, "3x<5", "35 = 35"},
      {account, "Caja 101001", "Caja 101001 = Caja 101001"},
      {account, "101a001", "1-01a001 = 1-01a001"},
      {account, "101a<001", "1-01-001 = 101001"},
      {account, "1a01{}<<<01", "1-01 = 101"},
      {account, "101001x", "1-01-001x = 101001x"},

      {name, "abcdefg", "abcdefg = abcdefg"},
  };
  for (const auto& [field, keys, text] : cases) EXPECT_EQ(typed(field, keys), text) << keys;
}

TEST(Typing, a_pasted_amount_or_date_never_becomes_another_one) {
  const struct {
    const Field& field;
    const char *pasted, *value;
  } cases[] = {
      {amount, "1,234.56 ", "1234.56"},
      {amount, "Q 1,234.56", "1234.56"},
      {rate, " Q1234.5 ", "1234.5"},
      {rate, "Q.150.00", "150"},
      {rate, "-Q1,234.56", "-1234.56"},
      {rate, "1234567.5", "La cantidad es demasiado grande para este campo."},
      {rate, "7.73251049", "En este campo solo caben 6 decimales."},
      {rate, "(150.00)", "\"(150.00)\" no es un número."},
      {rate, "100 200", "\"100 200\" no es un número."},  // copied from two cells of a spreadsheet
      {rate, "1.234,56", "\"1.234,56\" no es un número."},
      {year, "2051", "El valor debe estar entre 2000 y 2050."},
      {date, " 3-5-24 ", "03/05/2024"},
      {date, "2012-03-05", "\"2012-03-05\" no es una fecha."},
      {date, "3-may-12", "\"3-may-12\" no es una fecha."},
  };
  for (const auto& [field, pasted, value] : cases) {
    const auto rules = typing_for(field.edit(), field.type(), Format(field.format), {});
    EXPECT_EQ(accepted(field, rules->plain(rules->ordered({pasted, 0}).text)), value) << pasted;
  }
}

TEST(Typing, a_pasted_text_stays_in_one_line_and_loses_what_nobody_sees) {
  const struct {
    const char *pasted, *text;
  } cases[] = {{"15\r\n", "15"},
               {"A\t15\nB", "A 15 B"},
               {"Jose\u0301 Pen\u0303a", "José Peña"},
               {"\uFEFFTe\u00ADla\u200Bres \u200EEl Roble\u202C", "Telares El Roble"},
               {"Q\u00A01,250\u202F", "Q 1,250 "},
               {"1½ m² 3ª", "1½ m² 3ª"}};
  for (const auto& [pasted, text] : cases) EXPECT_EQ(in_one_line(pasted), text) << pasted;
}

TEST(Typing, accepts_only_what_the_column_can_hold) {
  const struct {
    const Field& field;
    const char *plain, *value;
  } cases[] = {
      {amount, "", "null"},
      {amount, "1,120.50", "1120.5"},
      {amount, "33.335", "En este campo solo caben 2 decimales."},
      {amount, "1,120,50", "\"1,120,50\" no es un número."},
      {rate, "7,7325", "\"7,7325\" no es un número."},
      {amount, "12ab", "\"12ab\" no es un número."},
      {amount, "99999999999999999999", "La cantidad es demasiado grande para este campo."},
      {rate, "1,234,567.50", "La cantidad es demasiado grande para este campo."},
      {level, "6.5", "En este campo no caben decimales."},
      {level, "6.0", "6"},
      {rate, "7.7325104", "En este campo solo caben 6 decimales."},
      {rate, "7.732510000", "7.73251"},
      {year, "2051", "El valor debe estar entre 2000 y 2050."},
      {year, "1999", "El valor debe estar entre 2000 y 2050."},
      {year, "2024", "2024"},
      {date, "03/05/2024", "03/05/2024"},
      {date, "31/6", "\"31/6\" no es una fecha."},
      {date, "03/05/20245", "\"03/05/20245\" no es una fecha."},
      {account, "1-01a", "\"1-01a\" no es un código: aquí solo caben cifras."},
      {account, "1010019", "El texto tiene 7 caracteres y en este campo caben 6."},
      {name, "caña", "caña"},
      {name, "  ", "null"},
      {name, "abcdefg", "El texto tiene 7 caracteres y en este campo caben 5."},
      {name, "a→b", "El carácter \"→\" no se puede guardar."},
  };
  for (const auto& [field, plain, value] : cases) EXPECT_EQ(accepted(field, plain), value) << plain;
}
