// Checks every definition of the program against the real tables: one that passes here works.
#include <gtest/gtest.h>

#include "common/funciones_de_expresiones.h"
#include "runtime/database/faults.h"
#include "runtime/datawindow/definition.h"
#include "tests/definitions/layout.h"
#include "tests/support/database.h"

namespace {

// Returns the first fault among the drop-down lists, or an empty text, which the test removes from
// its list.
QString fault_in_lists(const Definition& definition, Connection& bd) {
  const std::vector<QString> names = Definition::names();
  for (const DrawingObject& object : definition.objects) {
    const EditStyle& edit = object.edit;
    if (edit.kind != EditStyle::Kind::DropDown) continue;
    const QString where = definition.name + ": " + object.name + ": ";
    // Looks for the name first, so that a misspelled list is reported together with the object
    // that uses it.
    if (std::find(names.begin(), names.end(), edit.child) == names.end())
      return where + "there is no definition " + edit.child;
    QString fault;
    const auto list = Definition::completed(Definition::named(edit.child), bd, &fault);
    if (!list) return fault;
    // A list needs both columns: the one whose value is stored and the one that the user sees.
    for (const QString& column : {edit.data_column, edit.display_column})
      if (!list->resolve(column)) return where + edit.child + " has no column " + column;
  }
  return {};
}

// Users filter and sort a report by the titles that they read, so each field of its lines needs a title of
// its own.
QString fault_in_titles(const Definition& definition) {
  // Goes through the fields that the report draws in its detail band and remembers the first field
  // of each title.
  if (definition.kind != Definition::Kind::Report) return {};
  std::map<QString, const DrawingObject*> titled;
  for (const DrawingObject& object : definition.objects) {
    const bool is_field =
        object.kind == DrawingObject::Kind::Column || object.kind == DrawingObject::Kind::Compute;
    if (!is_field || object.band != Band::Detail || !definition.draws(object)) continue;
    const QString title = definition.title_of(object.name),
                  where = definition.name + ": " + object.name + ": ";
    // A title equal to the object's name is a fault only where no heading supplies it: a column
    // "valor" under a heading "valor" passes.
    if (title == object.name && !definition.heading_of(object)) return where + "it has no title";
    // try_emplace keeps the first field of a title and returns it for later ones. Two fields may
    // share a title if their expressions have the same source, since a filter then means the same
    // for both.
    const auto [other, is_new] = titled.try_emplace(title, &object);
    if (!is_new && other->second->expression.source() != object.expression.source())
      return where + "it has the title of " + other->second->name;
  }
  return {};
}

}  // namespace

TEST(Definitions, all_fit_the_tables) {
  // Expressions in the definitions can call these functions, so they are registered before any
  // definition is completed.
  registrar_funciones_de_expresiones();
  const TestDatabase database;
  Connection bd;
  ASSERT_TRUE(bd.open(database.path(), "SYSDBA", ""));

  QStringList faults;
  // Collects faults that are reported on the way and not returned. The reporter refers to the
  // local list, so it is taken away again before the list is destroyed.
  set_fault_reporter([&](const Text&, const Text& fault) { faults << fault.text(); });
  for (const QString& name : Definition::names()) {
    QString fault;
    const auto definition = Definition::completed(Definition::named(name), bd, &fault);
    if (definition) {
      faults << fault_in_lists(*definition, bd) << fault_in_layout(*definition)
             << fault_in_titles(*definition);
    } else {
      // The other checks need a completed definition, so here only the reason for its failure is
      // noted.
      faults << fault;
    }
  }
  set_fault_reporter(nullptr);
  // Each check adds an empty text when it finds nothing, so only the real faults are left after
  // this.
  faults.removeAll(QString());
  EXPECT_TRUE(faults.isEmpty()) << faults.join("\n").toStdString();
  // Without names the loop would check nothing and the test would pass.
  EXPECT_FALSE(Definition::names().empty());
}
