// The table of built-in functions, and the program's own.
#include "runtime/expression/library.h"

#include <algorithm>
#include <unordered_map>

#include "runtime/values/functions.h"

namespace {

using Kind = Value::Kind;
using Values = const Value*;

// An entry is chosen by name and number of arguments together, which is why "string" can stand
// here twice. The number in an entry must cover every index its function reads from `v`, since
// nothing checks this at the call. Names are compared exactly as written here, so they must be in
// lower case.
constexpr BuiltIn built_ins[] = {
    {"isnull", 1, Kind::Number, [](Values v) { return Value(int(v[0].is_null())); }},
    {"abs", 1, Kind::Number, [](Values v) { return abs(v[0]); }},
    {"round", 2, Kind::Number, [](Values v) { return round(v[0], v[1]); }},
    {"mod", 2, Kind::Number, [](Values v) { return mod(v[0], v[1]); }},
    {"string", 1, Kind::Text, [](Values v) { return string(v[0]); }},
    {"string", 2, Kind::Text, [](Values v) { return string(v[0], v[1]); }},
    {"upper", 1, Kind::Text, [](Values v) { return upper(v[0]); }},
    {"lower", 1, Kind::Text, [](Values v) { return lower(v[0]); }},
    {"wordcap", 1, Kind::Text, [](Values v) { return wordcap(v[0]); }},
    {"left", 2, Kind::Text, [](Values v) { return left(v[0], v[1]); }},
    {"trim", 1, Kind::Text, [](Values v) { return trim(v[0]); }},
    {"righttrim", 1, Kind::Text, [](Values v) { return righttrim(v[0]); }},
    {"replace", 3, Kind::Text, [](Values v) { return replace(v[0], v[1], v[2]); }},
    {"plaincode", 1, Kind::Text, [](Values v) { return plaincode(v[0]); }},
    {"bynumber", 1, Kind::Text, [](Values v) { return bynumber(v[0]); }},
    {"fill", 2, Kind::Text, [](Values v) { return fill(v[0], v[1]); }},
    {"space", 1, Kind::Text, [](Values v) { return space(v[0]); }},
    {"match", 2, Kind::Number, [](Values v) { return match(v[0], v[1]); }},
    {"date", 1, Kind::Date, [](Values v) { return date(v[0]); }},
    {"time", 1, Kind::Time, [](Values v) { return time(v[0]); }},
    {"year", 1, Kind::Number, [](Values v) { return year(v[0]); }},
    {"month", 1, Kind::Number, [](Values v) { return month(v[0]); }},
    {"day", 1, Kind::Number, [](Values v) { return day(v[0]); }},
    {"rgb", 3, Kind::Number, [](Values v) { return rgb(v[0], v[1], v[2]); }},
};

using Row = const RowContext&;

// These take no arguments and get their result from the row's context. The flags become the
// numbers 1 and 0.
constexpr RowBuiltIn row_built_ins[] = {
    {"today", Kind::DateTime, [](Row) { return now(); }},
    {"getrow", Kind::Number, [](Row row) { return Value(row.row()); }},
    {"rowcount", Kind::Number, [](Row row) { return Value(row.row_count()); }},
    {"currentrow", Kind::Number, [](Row row) { return Value(row.current_row()); }},
    {"isrownew", Kind::Number, [](Row row) { return Value(int(row.is_row_new())); }},
    {"isselected", Kind::Number, [](Row row) { return Value(int(row.is_selected())); }},
    {"continuesgroup1", Kind::Number, [](Row row) { return Value(int(row.continues_block(1))); }},
    {"continuesgroup2", Kind::Number, [](Row row) { return Value(int(row.continues_block(2))); }},
    {"page", Kind::Number, [](Row row) { return Value(row.page()); }},
    {"pagecount", Kind::Number, [](Row row) { return Value(row.page_count()); }},
};

// With more results than this, a function's cache is emptied.
constexpr qsizetype most_answers = 100'000;

// The program's functions, by their names in lower case. Expressions keep pointers to them, so they must not
// move.
std::unordered_map<QString, ProgramFunction>& program_functions() {
  // Created at the first use, so functions can also be registered while other static objects are
  // still being initialised. An unordered_map leaves its elements in place when it grows, which
  // keeps the pointers to them valid.
  static std::unordered_map<QString, ProgramFunction> functions;
  return functions;
}

}  // namespace

// A function that doesn't read the database runs at each call. For the others, the first call with
// the argument 5 runs the function and keeps the answer, and a second call with 5 returns that
// answer until it is forgotten or the cache is emptied.
Value ProgramFunction::call(std::vector<Value> arguments) {
  if (!reads_database()) return function_.call(arguments.data());
  ValueList key{std::move(arguments)};
  const auto known = known_.constFind(key);
  if (known != known_.cend()) return *known;
  // The arguments were moved into `key`, so they are read from there. The function may itself add
  // results to this cache through keep_database_result(), so `known` mustn't be used after this
  // call.
  const Value answer = function_.call(key.values.data());
  keep(std::move(key.values), answer);
  return answer;
}

// Empties the whole cache instead of dropping single results: when 100,000 are held, the next one
// is stored alone. What was lost is only read again when it is needed.
void ProgramFunction::keep(std::vector<Value> arguments, const Value& answer) {
  if (known_.size() >= most_answers) known_.clear();
  known_.insert({std::move(arguments)}, answer);
}

// Returns null also when the name exists but takes another number of arguments, such as "left"
// with three.
const BuiltIn* find_built_in(const QString& name, std::size_t arguments) {
  const auto found = std::find_if(std::begin(built_ins), std::end(built_ins), [&](const BuiltIn& b) {
    return name == QLatin1String(b.name) && std::size_t(b.arguments) == arguments;
  });
  return found == std::end(built_ins) ? nullptr : found;
}

const RowBuiltIn* find_row_built_in(const QString& name) {
  const auto found = std::find_if(std::begin(row_built_ins), std::end(row_built_ins),
                                  [&](const RowBuiltIn& b) { return name == QLatin1String(b.name); });
  return found == std::end(row_built_ins) ? nullptr : found;
}

// Expects the name already folded, as register_function() stores it. The pointer stays valid when
// more functions are registered.
ProgramFunction* find_program_function(const QString& name) {
  const auto found = program_functions().find(name);
  return found == program_functions().end() ? nullptr : &found->second;
}

// Ignores the number of arguments, unlike find_built_in(). For "left" with three arguments this is
// true though find_built_in() finds nothing, which tells a wrong number of arguments from an
// unknown name.
bool is_function(const QString& name) {
  return find_row_built_in(name) || find_program_function(name) ||
         std::any_of(std::begin(built_ins), std::end(built_ins),
                     [&](const BuiltIn& b) { return name == QLatin1String(b.name); });
}

void register_function(const Name& name, ExpressionFunction function) {
  // Registering a name again assigns to the existing element, so pointers that expressions already
  // hold then lead to the new function.
  program_functions().insert_or_assign(name.folded(), ProgramFunction(std::move(function)));
}

void forget_database_results() {
  // Only the results go; the functions stay registered, because expressions point to them.
  for (auto& [name, function] : program_functions()) function.forget();
}

void keep_database_result(const Name& function, const Value& argument, const Value& result) {
  // The key is a list of this one argument, the same that call() builds for a function with one
  // parameter. A name that isn't registered is ignored.
  if (ProgramFunction* known = find_program_function(function.folded())) known->keep({argument}, result);
}
