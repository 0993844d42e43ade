// The definition of a DataWindow: where its rows come from, how they are written back, and the bands and
// objects that show them. It is read from its file once and shared; a control that changes it at run time
// works on its own copy.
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

// A property of an object: a constant, or an expression (`rule`) that is evaluated for every row. If the
// expression gives null, the constant counts. A rule given as text may name columns, computed fields and
// arguments.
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

// An entry of a list of fixed choices, such as the text "obligatorio" for the stored value "S".
struct Code {
  QString shown;
  Value stored;
};
using CodeTable = std::vector<Code>;

// How a column's value is edited and shown.
struct EditStyle {
  enum class Kind { Plain, Mask, CheckBox, RadioButtons, List, DropDown };
  Kind kind = Kind::Plain;
  TextMask mask;    // of a masked text
  QString pattern;  // of a masked number or date, as the file states it
  // The choices of a list or of radio buttons; for a check box, the values of ticked and unticked.
  std::shared_ptr<const CodeTable> codes;
  // Of a drop-down list: its definition, and the columns that are stored and shown.
  QString child, data_column, display_column;
  QString caption;                                // beside a check box
  int limit = 0;                                  // the most characters; 0 = as many as the column can hold
  int spin_from = 0, spin_to = 0, spin_step = 0;  // limits and step of a number; step 0 = no arrows
  bool multiline = false, password = false, read_only = false, free_typing = false, required = false;
  bool criterion = false;  // the user types here what to search for, in columns of any type
  bool figure = false;     // a text like a NIT (tax number): a click selects all of it, as in amounts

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
  // In layout units from the band's top left corner. A line runs from (x, y) to (x + width, y + height).
  int x = 0, y = 0, width = 0, height = 0;

  int column = -1;        // index of the column that a Column shows
  Expression expression;  // what a Compute shows, or the amounts of a Graph
  // What a Text, Button or GroupBox shows. In a crosstab, "@col" stands for the column's key, such as a
  // month. For a Column or Compute this is its title, which another object draws: a Text above it.
  QString text;
  QString called;   // the field's title in filters and exports, if none stands above it
  QString by;       // the column to sort by instead of this one: as text, April comes before January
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

  // Enter and Tab pass over a field with `skip`, but a click reaches it. Texts and lines have the `colour`.
  // The `background` also fills shapes; null is transparent. `weight` is 400 (normal) or 700 (bold).
  Setting visible{1}, protect{0}, skip{0}, colour{33554432}, background, weight{400};

  SourcePlace place;  // where the object is in the definition file
};

// The properties that an expression can set for each row.
inline constexpr Setting DrawingObject::*const row_settings[] = {
    &DrawingObject::visible, &DrawingObject::protect,    &DrawingObject::skip,
    &DrawingObject::colour,  &DrawingObject::background, &DrawingObject::weight};

struct Graph {
  enum class Kind { Line, Pie } kind = Kind::Line;
  QString category;  // the field whose values are the categories
  Format label;      // the format of the categories or, in a pie, of the percentages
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
    QString name;  // in lower case; no other column of the definition has the same
    ColumnType type{Value::Kind::Null};
    Value initial;                // as the file states it, also "today" or "null"
    Value initial_value() const;  // the value in a new row; "today" gives the date
    QString field;                // the column of `update_table` to save it in; empty = never saved
    bool key = false;
    int position = 0;  // if the file renames a column: its position in the query, from 1
  };

  QString name;
  Kind kind = Kind::Data;
  std::vector<Argument> arguments;
  QString select;  // empty = the program supplies the rows
  std::vector<Column> columns;
  QString update_table;
  std::vector<QString> update_keys;  // the key columns of `update_table`
  std::vector<QString> update_only;  // the columns to write; empty = all that the query reads
  std::vector<SortKey> sort;
  Expression filter;
  QString preferred;              // a search that finds several rows prefers the lowest value in this column
  std::array<QString, 2> groups;  // the columns of group 1 and 2
  std::array<int, Band::Count> heights{};
  bool is_whole = false;               // a report that cuts no text: its bands grow with wrapped texts
  bool has_balances = false;           // a report whose sums count all rows, also those that a filter hides
  std::vector<DrawingObject> objects;  // in the order of the file, which is the order of drawing
  std::map<QString, Graph> graphs;     // by the object's name
  Value colour;                        // background; null = white on paper, the window's on screen
  std::vector<QString> crosstab_rows;  // the columns whose values identify a row
  Expression crosstab_column;

  static constexpr const char* note = "t_nota";  // the object that DataStore::set_note() adds

  // Returns the definition of that name, which is parsed at its first use and then shared. If the file has a
  // mistake, reports its file, line and column, and returns an empty definition.
  static std::shared_ptr<const Definition> named(const QString& name);
  // For queries in C++: piece("es_de_compras t") returns the SQL that `take es_de_compras t` inserts into a
  // definition.
  static QString piece(const QString& taken);
  // Returns the text of a definition's file; null if there is none.
  static QString file(const QString& name);
  // Returns the names of all definitions.
  static std::vector<QString> names();
  // Parses the text of a definition file. `fault` receives "name:line:column: message".
  static std::shared_ptr<Definition> parse(const QString& name, const QString& source, QString* fault);
  // Returns a definition for the query's columns. They are written back to the query's table if they include
  // its whole key. On an error, returns null and sets `fault`.
  static std::shared_ptr<Definition> from_query(Connection& connection, const QString& sql, QString* fault);

  // Reads the query's columns from the database, and resolves all names in expressions. A definition with a
  // query is completed when it gets a connection, any other when it is parsed. Returns false and sets `fault`
  // on an error, such as an unknown name.
  bool complete(Connection* connection, QString* fault);
  bool is_complete = false;
  // Returns the definition or, if it isn't complete, a completed copy: several DataWindows may share the
  // definition. If it has a file, they share the copy, too. Returns null and sets `fault` on an error.
  static std::shared_ptr<const Definition> completed(std::shared_ptr<const Definition> definition,
                                                     Connection& connection, QString* fault);

  int column_index(const Name& name) const;  // -1 when there is none
  int object_index(const Name& name) const;
  // Whether a column holds codes with levels, such as account codes. They are sorted as texts, not as
  // numbers: 1, 1-01, 2.
  bool is_code(const Name& column) const;
  // Whether an object is ever drawn. One that begins below its band isn't, so a report can leave out the end
  // of its summary by reducing the band's height.
  bool draws(const DrawingObject& object) const {
    return (!object.visible.rule.is_empty() || object.visible.fixed.is_true()) &&
           object.y < heights[object.band];
  }
  // Returns the text that is the title of a field in the detail band: the lowest one above the field. If
  // no text is there, returns the column that shows the title, such as the name of a month.
  const DrawingObject* heading_of(const DrawingObject& field) const;
  // Returns the title that stands beside or above a column or computed field; its name if it has no title.
  QString title_of(const Name& name) const;
  QString title_of(int column) const { return title_of(columns[std::size_t(column)].name); }
  QString tip_of(const DrawingObject& field) const;  // the field's own tooltip, else that of its title
  // Returns what a name in an expression refers to. Serves as the Resolver of expressions that are set at run
  // time. The index of a computed field is its index in `objects`.
  std::optional<Reference> resolve(const Name& name) const;
  // Returns the columns that an expression reads, directly or through computed fields, in ascending order.
  std::vector<int> columns_behind(const Expression& expression) const;

  // For DefinitionReader: returns the column of that name, and adds it if the file hasn't named it before.
  Column& stated_column(const QString& name);
  QString source;  // the file's text; tells the place of a mistake that is found after parsing
};
