// What a DataWindow is made of: where its rows come from, how they are written back, and the bands and
// objects that show them. Read from a definition file once and shared; a control that changes something at
// run time works on its own copy.
#pragma once

#include <QString>
#include <array>
#include <map>
#include <memory>
#include <vector>

#include "runtime/database/connection.h"
#include "runtime/database/query.h"
#include "runtime/datawindow/reading/lines.h"
#include "runtime/expression/expression.h"
#include "runtime/values/format.h"
#include "runtime/values/mask.h"
#include "runtime/values/name.h"

// A property of an object: a constant, or a rule evaluated for every row with the constant where it gives
// null. A rule given as text may name anything that an expression can.
struct Setting {
  Value fixed;
  Expression rule;

  Setting() = default;
  Setting(Whole auto constant) : fixed(constant) {}
  Setting(const Value& constant) : fixed(constant) {}
  Setting(const char* rule) : rule(Expression::parse(QString::fromUtf8(rule))) {}
  Setting(const QString& rule) : rule(Expression::parse(rule)) {}
  Setting(const Value& constant, const QString& rule) : fixed(constant), rule(Expression::parse(rule)) {}

  Value of(const RowContext& row) const {
    const Value value = rule.is_empty() ? Value() : rule.evaluate(row);
    return value.is_null() ? fixed : value;
  }
};

// Display text and stored value, in the order of the list.
struct Code {
  QString shown;
  Value stored;
};
using CodeTable = std::vector<Code>;

// How a column's value is edited and shown.
struct EditStyle {
  enum class Kind { Plain, Mask, CheckBox, RadioButtons, List, DropDown };
  Kind kind = Kind::Plain;
  TextMask mask;                                  // of a masked text
  QString pattern;                                // of a masked number or date, as written
  std::shared_ptr<const CodeTable> codes;         // of a list, radio buttons; on and off value of a check box
  QString child, data_column, display_column;     // of a drop-down DataWindow
  QString caption;                                // beside a check box
  int limit = 0;                                  // characters; 0 = what the column holds
  int spin_from = 0, spin_to = 0, spin_step = 0;  // 0 step = no spin control
  bool multiline = false, password = false, read_only = false, free_typing = false, required = false;
  bool criterion = false;  // by which rows are searched, for whatever they hold
  bool figure = false;     // a text such as a NIT: a click selects it whole, as it does amounts

  bool has_list() const { return kind == Kind::List || kind == Kind::DropDown; }
  bool takes_text() const { return !read_only && kind != Kind::CheckBox && kind != Kind::RadioButtons; }
};

struct Band {
  enum Kind {
    Header,
    Group1Header,
    Group2Header,
    Detail,
    Group2Trailer,
    Group1Trailer,
    Summary,
    Footer,
    Count
  };
};

struct DrawingObject {
  enum class Kind {
    Column,
    Compute,
    Text,
    Button,
    Line,
    Rectangle,
    RoundRectangle,
    Ellipse,
    GroupBox,
    Graph,
    RichText
  };
  enum class Border { None, Underline, Lowered, Raised, Box };
  Kind kind = Kind::Text;
  QString name;  // in lower case; empty for an unnamed text or line
  Band::Kind band = Band::Detail;
  // In layout units from the band's top left corner; a line runs from topLeft to x + width, y + height.
  int x = 0, y = 0, width = 0, height = 0;

  int column = -1;        // of a Column
  Expression expression;  // of a Compute, Graph value
  // Of a Text, Button, GroupBox; "@col" in a crosstab stands for the column's key. Of a Column or Compute the
  // title above it, which is a Text of its own.
  QString text;
  QString called;   // what the user knows a Column or Compute by that no title heads
  QString by;       // the column that sorts it, where its text wouldn't: April would come before January
  QString picture;  // of a Button
  Format format;
  EditStyle edit;
  int tab = 0;  // 0 = never takes the cursor
  QString tip_title, tip;

  QString face = "Tahoma";
  int size = 8;
  bool italic = false, underline = false;
  bool wraps = false;
  Qt::Alignment alignment = Qt::AlignLeft;
  Border border = Border::None;
  int pen = 0;  // width of a line or frame in layout units
  int corner_x = 0, corner_y = 0;
  bool suppress_repeats = false;
  enum class Crosstab { None, Repeated, Behind } crosstab = Crosstab::None;

  // skip: the cursor goes on past the field, though a click leads into it. weight: 400 or 700. colour also is
  // the pen's; background also is the fill. A null background is transparent.
  Setting visible{1}, protect{0}, skip{0}, colour{33554432}, background, weight{400};

  SourcePlace place;  // where the definition file names it
};

// All that may be a rule.
inline constexpr Setting DrawingObject::*const row_settings[] = {
    &DrawingObject::visible, &DrawingObject::protect,    &DrawingObject::skip,
    &DrawingObject::colour,  &DrawingObject::background, &DrawingObject::weight};

struct Graph {
  enum class Kind { Line, Pie } kind = Kind::Line;
  QString category;  // column or computed field
  Format label;      // of the categories, or of a pie's percentages
  QString category_axis, value_axis;
  int label_size = 8, label_angle = 0;
};

struct Definition {
  enum class Kind { Form, Blocks, List, Grid, Report, Crosstab, RichText, Data };
  struct Argument {
    QString name;
    Value::Kind type = Value::Kind::Text;
  };
  struct Column {
    QString name;  // unique in the definition, in lower case
    ColumnType type{Value::Kind::Null};
    Value initial;                // as stated, "today" and "null" among them
    Value initial_value() const;  // for a row that is inserted now
    QString field;                // column of the update table that it is written to; empty = never written
    bool key = false;
    int position = 0;  // from 1, of a column of the query that the file gives another name
  };

  QString name;
  Kind kind = Kind::Data;
  std::vector<Argument> arguments;
  QString select;  // empty = the program supplies the rows
  std::vector<Column> columns;
  QString update_table;
  std::vector<QString> update_keys;  // fields of that table
  std::vector<QString> update_only;  // none = all that the query takes
  std::vector<SortKey> sort;
  Expression filter;
  QString preferred;              // the column that is least in the row that a search means
  std::array<QString, 2> groups;  // the columns of group 1 and 2
  std::array<int, Band::Count> heights{};
  bool is_whole = false;               // a report whose wrapped texts have all the room that they need
  bool has_balances = false;           // a report whose sums count all rows, also those that a filter hides
  std::vector<DrawingObject> objects;  // in the order of the file, which is the order of drawing
  std::map<QString, Graph> graphs;     // by the object's name
  Value colour;                        // background; null = white on paper, the window's on screen
  std::vector<QString> crosstab_rows;  // of a crosstab
  Expression crosstab_column;

  static constexpr const char* note = "t_nota";  // the object that DataStore::set_note() adds

  // The definition of that name, parsed at its first use and shared. A mistake in the file is reported with
  // file, line and column, and gives an empty definition.
  static std::shared_ptr<const Definition> named(const QString& name);
  // For queries in C++: piece("es_de_compras t") is what `take es_de_compras t` puts into a definition.
  static QString piece(const QString& taken);
  // The text of its file; null when there is none.
  static QString file(const QString& name);
  // All names that are built into the program.
  static std::vector<QString> names();
  // Parses the text of a definition file. `fault` receives "name:line:column: message".
  static std::shared_ptr<Definition> parse(const QString& name, const QString& source, QString* fault);
  // A plain table of the columns of a query, with its table as update table. Empty and `fault` set on an
  // error.
  static std::shared_ptr<Definition> from_query(Connection& connection, const QString& sql, QString* fault);

  // Only a query knows its columns: a definition that has one is completed when it meets its connection, any
  // other already when it is parsed. Takes types, scales and the columns written back from the prepared
  // query, and resolves every name in every expression. False and `fault` set when something doesn't fit.
  bool complete(Connection* connection, QString* fault);
  bool is_complete = false;
  // The same for a shared definition: itself when it is complete, else a complete copy, which is shared too
  // when the definition is a named one. Null and `fault` set when something doesn't fit.
  static std::shared_ptr<const Definition> completed(std::shared_ptr<const Definition> definition,
                                                     Connection& connection, QString* fault);

  int column_index(const Name& name) const;  // -1 when there is none
  int object_index(const Name& name) const;
  // Whether a column holds codes with levels, such as those of accounts: 1, 1-01, 2. No number is meant
  // there.
  bool is_code(const Name& column) const;
  // Whether an object is ever seen: what begins below its band isn't, so a lower summary leaves things out.
  bool draws(const DrawingObject& object) const {
    return (!object.visible.rule.is_empty() || object.visible.fixed.is_true()) &&
           object.y < heights[object.band];
  }
  // What heads a field of the lines: the lowest text above it, else a column, such as the name of a month,
  // which only the rows know.
  const DrawingObject* heading_of(const DrawingObject& field) const;
  // A column or computed field as the user reads it: beside the field or above it. Its name when no text
  // stands there.
  QString title_of(const Name& name) const;
  QString title_of(int column) const { return title_of(columns[std::size_t(column)].name); }
  QString tip_of(const DrawingObject& field) const;  // its own, or that of its title
  // The same as Resolver for expressions that are set at run time. A computed field is an index of `objects`.
  std::optional<Reference> resolve(const Name& name) const;
  // The columns that an expression reads, also through computed fields; ascending.
  std::vector<int> columns_behind(const Expression& expression) const;

  // While it is read: the column as far as the file states it.
  Column& stated_column(const QString& name);
  QString source;  // of the file: tells where a mistake stands, and what others are like
};
