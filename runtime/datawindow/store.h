// The rows of a DataWindow: retrieved, edited, sorted, filtered and written back. Without a window it is used
// as it stands; the DataWindow control adds drawing and typing.
//
// Rows are numbered from 1 in their current order; only rows in view have a number. Columns, computed fields
// and arguments are named without regard to letter case.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/database/connection.h"
#include "runtime/datawindow/comparison.h"
#include "runtime/datawindow/row_status.h"
#include "runtime/values/fault.h"
#include "runtime/values/name.h"

struct QueryCriterion;
struct Refusal;
class Cells;
class RowIntake;
class RowSet;
class SearchTexts;
struct Naming;
struct TableFile;

class DataStore {
 public:
  DataStore();
  explicit DataStore(const QString& definition);
  virtual ~DataStore();
  DataStore(const DataStore&) = delete;

  // ---- definition and connection
  // Assigning, also the same one again, drops rows, binding and everything set at run time.
  virtual void set_definition(const QString& name);
  virtual void set_definition(std::shared_ptr<const Definition> definition);
  const Definition& definition() const;
  void set_transaction(Connection& connection);
  Connection* transaction() const;  // null while none is set

  // ---- retrieving
  // Replaces all rows; their number, or -1 after the standard error box. Arguments beyond the declared ones
  // are ignored, those that aren't given keep what set_argument() gave them. The rows come filtered and
  // sorted.
  template <class... A>
  [[nodiscard]] int retrieve(const A&... arguments) {
    return retrieve_with({Value(arguments)...});
  }
  // The same for rows that nobody sees: what the program's DataWindows show isn't asked for again.
  template <class... A>
  [[nodiscard]] int look_up(const A&... arguments) {
    return retrieve_with({Value(arguments)...}, false);
  }
  // Reads rows again that were changed elsewhere: those of the record that this column names, which may have
  // more or fewer by now. Without one all, which then stand where they stood, and no other comes or goes.
  // What the user has entered stays, and so does the current row. -1 after the standard error box: nothing
  // changes.
  int read_again(const Name& column, const Value& record = {});
  void set_argument(const Name& name, const Value& value);  // without retrieving
  Value argument(const Name& name) const;
  // Called for every row as the database delivers it, before filter and sort; it may set numeric columns.
  std::function<void(int row)> on_row_retrieved;
  // Called for every row that any store reads or writes into a file, and for every page that it prints, for
  // whoever tells the user how far a long work is. The store holds only some of its rows by then: nothing
  // else of the program may run.
  enum class Passing { RowRead, RowWritten, PagePrinted };
  static inline std::function<void(Passing)> on_passing;
  // Reports read in a snapshot of their own, so that they never see half of what another workstation saves.
  void set_snapshot(bool on);

  // Query mode replaces the rows by an empty one that takes criteria as text: "=5", "<>x", ">01/02/2024",
  // "CAJA%". Once it is off, every retrieval joins them to the query's own condition, until it is switched on
  // again.
  virtual void set_query_mode(bool on);
  bool is_query_mode() const;
  // Whether a text is a criterion for that column.
  bool is_criterion(const Name& column, const Text& typed) const;
  QString criteria() const;  // as they were understood: "Fecha = 31/12/2024 y NIT <> 576937-K"

  // What a date typed in part means, in its fields and among the criteria. Else a field goes by the date that
  // stands in it.
  void set_dates_meant(const DatesMeant& meant);
  const std::optional<DatesMeant>& dates_meant() const;

  // ---- rows
  int row_count() const;
  int filtered_count() const;
  int deleted_count() const;
  int modified_count() const;  // rows in view and held back
  // 0 appends. The new row's number; 0 while the database is away and hasn't told its columns yet.
  int insert(int before = 0);
  void remove(int row = 0);                   // 0 = the current row; written at the next update
  void remove(const std::vector<int>& rows);  // many at once, in ascending order
  void reset();                               // empties, deletes nothing in the database
  int copy_rows(int from, int to, DataStore& target, int before) const;
  RowStatus status(int row) const;
  void set_status(int row, RowStatus status);
  void pin(int row);  // no filter hides it: a row that says that there is nothing
  // This row opens those behind it, up to the next one of its kind, such as the balance of an account. No
  // filter hides it while it leaves one of them in view.
  void open_with(int row);

  // ---- values; a name that the definition lacks is a mistake, told in the standard error box
  Value get(int row, const Name& column) const;       // computed fields too; null outside the rows
  Value original(int row, const Name& column) const;  // as it is stored; in a new row what stands there now
  // These columns of all stored rows as they were retrieved or last saved, those removed since among them.
  std::vector<std::vector<Value>> originals(const std::vector<Name>& columns) const;
  virtual void set(int row, const Name& column, const Value& value);
  // What the user's own work elsewhere has stored there meanwhile. It shows, unless he has entered something
  // else here, which then replaces it without a word.
  void set_stored(int row, const Name& column, const Value& value);

  // First row from `from` to `to` (0 = the last) where it holds; 0 none, negative when the condition is no
  // expression.
  int find(const Name& column, const Value& value, int from = 1, int to = 0) const;
  int find_where(const QString& condition, int from = 1, int to = 0) const;
  std::vector<int> find_all(const Name& column, const Value& value) const;

  // ---- order and filter
  bool set_filter(const QString& expression);  // false leaves the former one; "" removes it
  QString filter_text() const;
  void filter();
  // Keeps in view the rows whose columns or computed fields hold the typed words in their order. Quick enough
  // for every key over the whole register. The answer is the row that they name best: first one of which a
  // column says just this, then one with these words, or with words that begin so; of those the one whose
  // column begins with them, then the one whose column comes first. 0 without any.
  int search(const std::vector<Name>& columns, const Text& typed);
  // The same for a list that stays as it is: of the rows in view all that are named as well. Here the words
  // begin those of one column. The row `empty`, such as "No es documento de bancos", comes last unless its
  // text begins so: who types "banco" has one in mind.
  std::vector<int> named(const std::vector<Name>& columns, const Text& typed, int empty = 0);
  // Of rows that suit what was typed the one that the definition prefers, else the first; 0 of none.
  int preferred(const std::vector<int>& found) const;
  bool set_sort(const QString& criteria);
  QString sort_text() const;
  void sort();
  // Whether others than the definition's own are in force.
  bool has_own_filter() const;
  bool has_own_sort() const;
  // Sets the user's own filter and sort aside while a report is retrieved and fills in rows. At its end they
  // rule again, over all rows; without any the rows come in the definition's own order.
  class OwnOrder {
   public:
    explicit OwnOrder(DataStore& store);
    ~OwnOrder();

   private:
    DataStore& store_;
    QString filter_, sort_;
  };

  // The first rows of the blocks of group 1 or 2, in order: a block ends where the group's column changes.
  const std::vector<int>& blocks(int group) const;
  // Whether all rows of a report with balances, also the hidden ones, make up one block of group 1.
  bool is_of_one_block() const;

  // ---- current row and selection
  int row() const;
  virtual bool set_row(int row);
  void select(int row, bool selected);  // 0 = all rows
  bool is_selected(int row) const;
  int first_selected(int from = 1) const;

  // ---- writing back
  // Writes deletions, changes, then new rows; 1 or -1 after the standard error box; never commits. The flags
  // stay as they are, so that a failed save sends all again: clear_flags() after the commit.
  //
  // A row that the database refuses to delete returns as the current one, else it would block every later
  // save. One that it refuses to write becomes the current one, and the cursor goes to the field in question.
  // That and the box come behind the event being handled: by then the caller has rolled back.
  [[nodiscard]] virtual int update();
  // Writes all rows as new ones, such as came from a file, and tells a refusal itself: no box, and the rows
  // stay as they are. `how_far` is told now and then.
  Fault insert_all(const std::function<void(qint64 done, qint64 of_all)>& how_far = {});
  // Asked for every deleted row before it is written. It may write what goes with the row; a fault keeps the
  // row, as when the database refuses.
  std::function<Fault(const Value& key)> before_deletion;
  // Columns without which no new or changed row is written.
  std::vector<Name> mandatory;
  // False after it has told the first row that lacks one, as update() does: for whoever asks something
  // before.
  [[nodiscard]] bool has_mandatory();
  void clear_flags();

  // ---- properties, of this control alone
  class Item {
   public:
    Item& set_initial(const Value& value);
    Item& set_mask(const Text& mask);
    Item& set_codes(const CodeTable& codes);
    Item& set_visible(const Setting& visible) { return set(&DrawingObject::visible, visible); }
    Item& set_protect(const Setting& protect) { return set(&DrawingObject::protect, protect); }
    Item& set_colour(const Setting& colour) { return set(&DrawingObject::colour, colour); }
    Item& set_background(const Setting& colour) { return set(&DrawingObject::background, colour); }
    Item& set_weight(const Setting& weight) { return set(&DrawingObject::weight, weight); }
    Item& set_text(const Text& text);
    Item& set_x(int x);
    Item& set_place(const QRect& place);  // in its band, in layout units
    bool exists() const;
    // The object as it stands, for reading its place, type and settings.
    const DrawingObject* operator->() const;

   private:
    friend class DataStore;
    Item(DataStore& store, Name name) : store_(store), name_(std::move(name)) {}
    Item& set(Setting DrawingObject::*property, const Setting& setting);
    DataStore& store_;
    Name name_;
  };
  // A column or object by name. Setting something on one that doesn't exist is a mistake: ask exists() first.
  Item column(const Name& name) { return Item(*this, name); }
  Item object(const Name& name) { return Item(*this, name); }
  void set_colour(const Value& colour);
  int colour() const;
  void set_band_height(Band::Kind band, int height);
  void add_object(const DrawingObject& object);
  void remove_object(const Name& name);
  // A line at the foot of every page, and among the titles of a spreadsheet: what one must know about the
  // rows shown, such as a filter. "" takes it away.
  void set_note(const Text& note);

  // The rows of a column's drop-down list, a DataWindow of their own.
  DataStore& child(const Name& column);
  // Reads them with these arguments, over this DataWindow's connection and in the field's colour; their
  // number, or -1 after the standard error box. An optional list begins with an empty entry, which stores
  // null.
  template <class... A>
  int fill_list(const Name& column, const A&... arguments) {
    return fill_list_with(column, false, {Value(arguments)...});
  }
  template <class... A>
  int fill_optional_list(const Name& column, const A&... arguments) {
    return fill_list_with(column, true, {Value(arguments)...});
  }
  // The same list for several fields, read once.
  template <class... A>
  int fill_lists(const std::vector<Name>& columns, const A&... arguments) {
    return share_list(columns, fill_list(columns.front(), arguments...));
  }
  template <class... A>
  int fill_optional_lists(const std::vector<Name>& columns, const A&... arguments) {
    return share_list(columns, fill_optional_list(columns.front(), arguments...));
  }

  // ---- files; what is imported replaces nothing and is written back as new rows
  Fault import_csv(const QString& path, const TableFile& form);
  Fault import_text(const QString& tab_separated);
  Fault import_xml(const QString& path);
  Fault save_csv(const QString& path, bool headings);
  Fault save_text(const QString& path);
  Fault save_xml(const QString& path);
  Fault save_spreadsheet(const QString& path);

  // The value that an expression gives for a row, evaluated in this DataWindow.
  Value evaluate(const Expression& expression, int row) const;
  // A row as expressions see it, valid until the next call; row 0 has no values.
  const RowContext& context(int row, int page = 1, int page_count = 1) const;
  bool is_protected(int row, const Name& column) const;  // whether nothing can be typed there
  // The text that a cell shows: through its format, mask, code table or drop-down list.
  QString shown_text(int row, const DrawingObject& object) const { return shown_text(context(row), object); }
  QString shown_text(int row, const Name& object) const;  // "" where there is none of that name
  QString shown_text(const RowContext& row, const DrawingObject& object) const;

 protected:
  // Whether somebody reads the order that is set: to him "99" comes before "100".
  virtual bool is_looked_at() const { return false; }
  // What a control must know: another definition; other rows or another order; the same rows that look
  // different, by their flags or by properties; one cell.
  virtual void definition_changed() {}
  virtual void rows_changed() {}
  virtual void look_changed() {}
  virtual void value_changed(int /*row*/, int /*column*/) {}
  virtual void list_changed() {}  // a drop-down list was read
  virtual void row_focus_changed(int /*row*/) {}
  virtual void row_returned(int row) { set_row(row); }  // one that the database refuses to delete
  // One that can't be written, and the field that is to blame or "".
  virtual void row_refused(int row, const Name& /*column*/) { set_row(row); }

  // A row whatever its number: what is being typed belongs to it through insertions, sorts and filters.
  struct RowHandle {
    const void* rows = nullptr;
    std::uint32_t slot = 0;
    bool operator==(const RowHandle&) const = default;
  };
  RowHandle handle(int row) const;
  int row_of(const RowHandle& handle) const;  // 0 when it is gone or out of view

  // Changes a copy of this control's own.
  void change_definition(const std::function<void(Definition&)>& change);

 private:
  struct State;

  int fill_list_with(const Name& column, bool optional, const std::vector<Value>& arguments);
  DataStore& prepared_list(const Name& column);
  int share_list(const std::vector<Name>& columns, int rows);
  int retrieve_with(const std::vector<Value>& arguments, bool is_shown = true);
  Fault complete_definition();
  void show_design();
  Fault fetch();
  std::vector<Value> query_arguments(const Query& query) const;
  std::optional<QueryCriterion> criterion_of(int column, const QString& typed) const;
  void show_matrix();
  void reorder(const std::function<void(RowSet&)>& arrange);
  void sort_rows(RowSet& rows);
  std::vector<SortKey> as_read(std::vector<SortKey> keys) const;
  std::vector<std::uint32_t> sorted(const RowSet& rows, const std::vector<SortKey>& keys) const;
  void filter_rows(RowSet& rows);
  void show_all(RowSet& rows);
  const SearchTexts& search_texts(const std::vector<Name>& names);  // made at the first key
  std::vector<int> best_named(const std::vector<Naming>& namings, const std::vector<Name>& names,
                              const Text& typed) const;
  const Cells& cells_of(const Expression& expression, std::vector<std::unique_ptr<Cells>>& computed) const;
  void rows_added(int first, int count);
  void rows_differ();
  void return_refused();
  void refuse(const Refusal& refusal);
  void set_criteria(const QString& filter, const QString& sort);
  void change_object(const Name& name, const std::function<void(const Definition&, DrawingObject&)>& change);
  QString listed_text(const DrawingObject& object, const Value& value) const;
  Fault import_rows(const std::function<void(RowIntake&)>& read);
  Fault save_table(const QString& path, char separator, bool headings);
  Expression bound(const QString& source) const;  // empty when it is none or names something unknown
  void tell_slip(const QString& slip) const;
  void miss(const Name& name) const;

  std::unique_ptr<State> state_;
};
