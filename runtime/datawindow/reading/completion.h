// Completes a definition from its query: the columns with their types, those that are written back, and the
// meaning of every name.
#pragma once

#include <QHash>

#include "runtime/datawindow/definition.h"

class Completion {
 public:
  Completion(Definition& definition, Connection* connection)
      : definition_(definition), connection_(connection) {}

  // Returns the first mistake as "name:line:column: message", or "" if there is none.
  QString run();

 private:
  void take_columns();
  void check_stated_columns();
  void name_columns(const std::vector<Query::Column>& found);
  void mark_written_columns(const std::vector<Query::Column>& found);
  void index_names();
  void place_columns();
  void fit_edit_style(DrawingObject& object);
  std::shared_ptr<const CodeTable> typed(const std::shared_ptr<const CodeTable>& codes, Value::Kind kind);

  void bind_all();
  void bind(Expression& expression);
  void bind_compute(int object);
  std::optional<Reference> resolve(const Name& name);
  void expect_name(const QString& name, const char* before);

  // Records a fault, unless there already is one. It is reported at the first place in the file where `text`
  // follows the regular expression `before`.
  void fail(const QString& message, const QString& before, const QString& text, int position = 0);
  // Records an error that the database reports about the query, with its place in the file.
  void fail_in_query(const QString& message);

  Definition& definition_;
  Connection* connection_;
  QString fault_;
  QHash<QString, Reference> names_;
  enum class State : quint8 { Free, Binding, Bound };
  std::vector<State> computes_;  // the state of each computed field, by its index in `objects`
  QHash<std::pair<const CodeTable*, int>, std::shared_ptr<const CodeTable>> typed_codes_;
};
