// The columns and keys on which archives and windows rely.
#include "tests/support/books.h"
#include "tests/support/database.h"
#include "tests/support/expected_text.h"

// Every column in its order, with its type, its part in the key and what it refers to.
TEST(Schema, Is_as_written_down) {
  // Locals are destroyed in reverse order, so the connection, declared second, goes before the
  // database that it uses.
  const TestDatabase database;
  Connection bd;
  bd.open(database.path(), "SYSDBA", "");
  QString found, last_table;
  Text table, column;
  // Each row is one column of a table that isn't a system table. Firebird stores the scale of a
  // number as a negative, so 0 - scale turns precision 12 and scale -2 into "numeric(12,2)".
  // COALESCE keeps a column outside all keys, because joining a null to the text would make the
  // whole text null. The join with rdb$ref_constraints leaves only foreign keys, and
  // rdb$const_name_uq leads to the table that they refer to.
  for (auto c = bd.cursor(R"(
         SELECT LOWER(TRIM(c.rdb$relation_name)),
                LOWER(TRIM(c.rdb$field_name)) || ' ' || CASE f.rdb$field_type
                    WHEN 8 THEN 'integer' WHEN 12 THEN 'date' WHEN 35 THEN 'timestamp'
                    WHEN 37 THEN 'varchar(' || f.rdb$character_length || ')'
                    ELSE 'numeric(' || f.rdb$field_precision || ',' || (0 - f.rdb$field_scale) || ')' END
                || COALESCE((SELECT CAST(' key' AS VARCHAR(4)) FROM rdb$relation_constraints k
                      JOIN rdb$index_segments s ON s.rdb$index_name = k.rdb$index_name
                      WHERE k.rdb$constraint_type = 'PRIMARY KEY' AND c.rdb$null_flag = 1
                        AND k.rdb$relation_name = c.rdb$relation_name AND s.rdb$field_name = c.rdb$field_name), '')
                || COALESCE((SELECT ' -> ' || LOWER(TRIM(target.rdb$relation_name)) || CASE r.rdb$delete_rule
                          WHEN 'SET NULL' THEN ', set null' WHEN 'CASCADE' THEN ', cascade' ELSE '' END
                      FROM rdb$relation_constraints k
                      JOIN rdb$index_segments s ON s.rdb$index_name = k.rdb$index_name
                      JOIN rdb$ref_constraints r ON r.rdb$constraint_name = k.rdb$constraint_name
                      JOIN rdb$relation_constraints target ON target.rdb$constraint_name = r.rdb$const_name_uq
                      WHERE k.rdb$relation_name = c.rdb$relation_name AND s.rdb$field_name = c.rdb$field_name), '')
         FROM rdb$relation_fields c
         JOIN rdb$relations t ON t.rdb$relation_name = c.rdb$relation_name AND t.rdb$system_flag = 0
         JOIN rdb$fields f ON f.rdb$field_name = c.rdb$field_source
         ORDER BY t.rdb$relation_id, c.rdb$field_position)");
       c.fetch(table, column);) {
    // The query sorts by table first, so a change of name starts a new table and its heading is
    // written once. The first row always differs from the still empty last_table.
    if (table != last_table) found += table.text() + "\n";
    last_table = table.text();
    found += "  " + column.text() + "\n";
  }
  // An error may end the loop early as well, so it is ruled out before a shortened list is
  // compared with the page.
  ASSERT_FALSE(bd.fault()) << qPrintable(bd.sqlerrtext().text());
  EXPECT_PAGE(found, "schema.txt");
}

// Which rows can be deleted, and what happens to rows that use them.
TEST(Schema, Rows_in_use_stay) {
  const TestDatabase database;
  Connection bd;
  bd.open(database.path(), "SYSDBA", "");
  // The two lines cancel out, 112 - 112 = 0. The entry uses the month 2024-05, the type VEN and
  // the account 101003, which the statements below try to delete.
  write_entry(bd, "VEN", "1", QDate(2024, 5, 3), {{"101003", 112}, {"401001", -112}});
  bd.commit();

  // The first three statements have no condition: a single row in use makes the whole statement
  // fail.
  for (const char* sql : {"DELETE FROM empresas", "DELETE FROM periodos_anuales", "DELETE FROM documentos",
                          "DELETE FROM periodos_mensuales WHERE id_periodo_mensual = '2024-05'",
                          "DELETE FROM cuentas_contables WHERE cuenta = '101003'"}) {
    EXPECT_EQ(bd.execute(sql), -1) << sql;
    EXPECT_TRUE(bd.sqlerrtext().text().startsWith("Otros datos usan este registro"))
        << qPrintable(bd.sqlerrtext().text());
  }
  // Only document types use this account, so it can be deleted, and they lose it.
  EXPECT_EQ(bd.execute("DELETE FROM cuentas_contables WHERE cuenta = '201002'"), 1);
  // Starts with a text, so the null expected below must come from the query.
  Text account = "before";
  bd.select("SELECT idf_cuenta_contable_iva FROM documentos WHERE abreviatura = 'VEN'").into(account);
  EXPECT_TRUE(account.is_null());

  EXPECT_EQ(bd.execute("DELETE FROM documentos_contables"), 1);
  // Starts at a number that COUNT can't return, so a query that stores nothing doesn't pass for an
  // entry whose lines are gone.
  Number lines = -1;
  bd.select("SELECT COUNT(*) FROM detalles_de_diario").into(lines);
  EXPECT_EQ(lines, 0);
}
