// The rows of a DataWindow: retrieved, edited, sorted, filtered and written back. A DataStore works without a
// window; the DataWindow control derives from it and adds drawing and typing.
//
// Rows are numbered from 1 in their current order; rows that the filter hides have no number. Letter case
// doesn't matter in the names of columns, computed fields and arguments.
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
struct MatchRating;
struct TableFile;

class DataStore {
 public:
  DataStore();
  explicit DataStore(const QString& definition);
  virtual ~DataStore();
  DataStore(const DataStore&) = delete;

  // ---- definition and connection
  // Setting a definition, even the same one again, drops the rows, the connection, arguments, filter, sort,
  // criteria, drop-down lists and changed properties.
  virtual void set_definition(const QString& name);
  virtual void set_definition(std::shared_ptr<const Definition> definition);
  const Definition& definition() const;
  void set_transaction(Connection& connection);
  Connection* transaction() const;  // null while none is set

  // ---- retrieving
  // Replaces all rows by those that the query returns, filtered and sorted. Returns their number, or -1 after
  // the standard error box. Arguments beyond the declared ones are ignored; those that are missing keep the
  // value set by set_argument().
  template <class... A>
  [[nodiscard]] int retrieve(const A&... arguments) {
    return retrieve_with({Value(arguments)...});
  }
  // Retrieves rows that the user doesn't see. Unlike retrieve(), this keeps the cached results of expression
  // functions that read the database, such as company names, so the DataWindows on the screen don't read them
  // again.
  template <class... A>
  [[nodiscard]] int look_up(const A&... arguments) {
    return retrieve_with({Value(arguments)...}, false);
  }
  // Reads the rows again whose `column` holds `record`, such as the key of a document that was changed
  // elsewhere. Without `record`, reads all rows again and recognises them by `column`, but adds, removes and
  // moves none. What the user has entered stays, and so does the current row. Returns -1 after the standard
  // error box; then nothing has changed.
  int read_again(const Name& column, const Value& record = {});
  // Expressions use the new value at once, the query at the next retrieval.
  void set_argument(const Name& name, const Value& value);
  Value argument(const Name& name) const;
  // Called for every row as the database delivers it, before filter and sort; it may set numeric columns.
  std::function<void(int row)> on_row_retrieved;
  enum class Passing { RowRead, RowWritten, PagePrinted };
  // Called for every row that a store reads or writes into a file, and for every page that it prints, to show
  // the user the progress. It must not handle events, because the store holds only some of its rows then.
  static inline std::function<void(Passing)> on_passing;
  // Reports read in a snapshot (the database as it was at one moment), so that they never show half of what
  // another workstation is saving.
  void set_snapshot(bool on);

  // Query mode replaces the rows by an empty one that takes criteria as text: "=5", "<>x", ">01/02/2024",
  // "CAJA%". After it is switched off, every retrieval adds these criteria to the query's own condition,
  // until query mode is switched on again.
  virtual void set_query_mode(bool on);
  bool is_query_mode() const;
  // Whether a text is a valid criterion for that column.
  bool is_criterion(const Name& column, const Text& typed) const;
  QString criteria() const;  // the typed criteria as understood: "Fecha = 31/12/2024 y NIT <> 576937-K"

  // Sets which month or year is meant if the user leaves it out of a date, in fields and in criteria. By
  // default, a field completes the date from the one that it already holds.
  void set_dates_meant(const DatesMeant& meant);
  const std::optional<DatesMeant>& dates_meant() const;

  // ---- rows
  int row_count() const;
  int filtered_count() const;
  int deleted_count() const;
  int modified_count() const;  // also counts rows that the filter hides
  // Inserts a row before another one, or at the end (0). Returns its number, or 0 if the columns are still
  // unknown because the database can't be reached.
  int insert(int before = 0);
  void remove(int row = 0);                   // 0 = the current row; the next update also deletes the record
  void remove(const std::vector<int>& rows);  // many at once, in ascending order
  void reset();                               // removes all rows here, deletes none in the database
  int copy_rows(int from, int to, DataStore& target, int before) const;
  RowStatus status(int row) const;
  void set_status(int row, RowStatus status);
  // Keeps a row in view whatever the filter, for example one that says that there is nothing to show.
  void pin(int row);
  // Marks a row that opens a section, such as the balance with which an account begins. The section ends
  // before the next such row. A filter hides the row only if it hides the whole section.
  void mark_section_start(int row);

  // ---- values; an unknown name is the program's mistake and is reported in the standard error box
  Value get(int row, const Name& column) const;       // also of computed fields; null if there is no such row
  Value original(int row, const Name& column) const;  // the stored value; in a new row the same as get()
  // Returns these columns of all stored rows as they were retrieved or last saved, including rows removed
  // since.
  std::vector<std::vector<Value>> originals(const std::vector<Name>& columns) const;
  virtual void set(int row, const Name& column, const Value& value);
  // Takes over a value that the user has stored in another window meanwhile, such as a customer's corrected
  // name. If he has typed something else here, that stays, and the next save replaces the stored value
  // without asking.
  void set_stored(int row, const Name& column, const Value& value);

  // Returns the first row between `from` and `to` (0 = the last) that matches; 0 if none does, and a negative
  // number if the condition isn't a valid expression.
  int find(const Name& column, const Value& value, int from = 1, int to = 0) const;
  int find_where(const QString& condition, int from = 1, int to = 0) const;
  std::vector<int> find_all(const Name& column, const Value& value) const;

  // ---- order and filter
  // "" removes the filter. If the expression isn't valid, returns false, and the former filter stays.
  bool set_filter(const QString& expression);
  QString filter_text() const;
  void filter();
  // Shows only the rows whose columns or computed fields contain the typed words in their order. Fast enough
  // to run at every key, even with very many rows. Returns the row that matches best, or 0. Best is a column
  // that equals the text, then one that begins with it, then one that contains it. Whole words are better
  // than beginnings of words, and earlier columns better than later ones.
  int search(const std::vector<Name>& columns, const Text& typed);
  // Returns the rows of a drop-down list that match the text best, and hides none. Unlike in search(), all
  // typed words must begin words of one column. The row `empty`, such as "No es documento de bancos", matches
  // badly unless it begins with the text: a user who types "banco" means a bank.
  std::vector<int> named(const std::vector<Name>& columns, const Text& typed, int empty = 0);
  // Of rows that match a typed text, returns the one that the definition prefers, else the first; 0 if there
  // are none.
  int preferred(const std::vector<int>& found) const;
  bool set_sort(const QString& criteria);
  QString sort_text() const;
  void sort();
  // Whether the filter or sort differs from the definition's own.
  bool has_own_filter() const;
  bool has_own_sort() const;
  // Suspends the user's own filter and sort while a report is retrieved and adds rows. The destructor applies
  // both to all rows, or the definition's own order if the user hasn't sorted them.
  class SuspendedUserOrder {
   public:
    explicit SuspendedUserOrder(DataStore& store);
    ~SuspendedUserOrder();

   private:
    DataStore& store_;
    QString filter_, sort_;
  };

  // Returns the first row of each block of group 1 or 2. A block ends where the value of the group's column
  // changes.
  const std::vector<int>& blocks(int group) const;
  // Whether a report with balances consists of a single block of group 1, such as one account. Hidden rows
  // count, too.
  bool is_of_one_block() const;

  // ---- current row and selection
  int row() const;
  virtual bool set_row(int row);
  void select(int row, bool selected);  // 0 = all rows
  bool is_selected(int row) const;
  int first_selected(int from = 1) const;

  // ---- writing back
  // Writes deletions, then changes, then new rows, but never commits. Returns 1, or -1 on an error: then the
  // caller must roll back. The rows remain marked as changed, so that after a failed save the next one writes
  // them all again: call clear_flags() after the commit.
  //
  // A row that the database refuses to delete comes back as the current one, because otherwise it would block
  // every later save. A row that it refuses to write becomes the current one, with the cursor in the field
  // that is to blame. This and the error box come after the current event, when the caller has rolled back.
  [[nodiscard]] virtual int update();
  // Writes all rows as new ones, such as those of an imported file. Returns the error instead of showing a
  // box, and leaves the rows as they are. Calls `how_far` now and then.
  Fault insert_all(const std::function<void(qint64 done, qint64 of_all)>& how_far = {});
  // Called for every deleted row before its deletion is written. It may write other changes that belong to
  // the deletion. If it returns a fault, the row isn't deleted, as if the database had refused.
  std::function<Fault(const Value& key)> before_deletion;
  // Columns that must be filled, or else a new or changed row isn't written.
  std::vector<Name> mandatory;
  // Returns false and tells the user, as update() does, if a mandatory column is empty. Call this before
  // asking the user something about the save, so that he doesn't answer in vain.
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
    Item& set_place(const QRect& place);  // the place in the object's band, in layout units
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
  // A column or object by name. Setting a property of a missing one is a mistake, so ask exists() first.
  Item column(const Name& name) { return Item(*this, name); }
  Item object(const Name& name) { return Item(*this, name); }
  void set_colour(const Value& colour);
  int colour() const;
  void set_band_height(Band::Kind band, int height);
  void add_object(const DrawingObject& object);
  void remove_object(const Name& name);
  // Shows a note at the foot of every page and among the titles of a spreadsheet, such as which filter is
  // applied. "" removes it.
  void set_note(const Text& note);

  // Returns the DataStore that holds the rows of a column's drop-down list.
  DataStore& child(const Name& column);
  // Retrieves a column's drop-down list with these arguments over this DataWindow's connection. The list gets
  // the background colour of its field. Returns the number of rows, or -1 after the standard error box. An
  // optional list begins with an empty entry, which stores null.
  template <class... A>
  int fill_list(const Name& column, const A&... arguments) {
    return fill_list_with(column, false, {Value(arguments)...});
  }
  template <class... A>
  int fill_optional_list(const Name& column, const A&... arguments) {
    return fill_list_with(column, true, {Value(arguments)...});
  }
  // Fills the drop-down lists of several fields with the same rows, which are read only once.
  template <class... A>
  int fill_lists(const std::vector<Name>& columns, const A&... arguments) {
    return share_list(columns, fill_list(columns.front(), arguments...));
  }
  template <class... A>
  int fill_optional_lists(const std::vector<Name>& columns, const A&... arguments) {
    return share_list(columns, fill_optional_list(columns.front(), arguments...));
  }

  // ---- files; imported rows are added to the present ones, and written back as new
  Fault import_csv(const QString& path, const TableFile& form);
  Fault import_text(const QString& tab_separated);
  Fault import_xml(const QString& path);
  Fault save_csv(const QString& path, bool headings);
  Fault save_text(const QString& path);
  Fault save_xml(const QString& path);
  Fault save_spreadsheet(const QString& path);

  Value evaluate(const Expression& expression, int row) const;
  // A row as expressions see it, valid until the next call; row 0 has no values.
  const RowContext& context(int row, int page = 1, int page_count = 1) const;
  bool is_protected(int row, const Name& column) const;  // whether the user can't type into the cell
  // The text that a cell shows: through its format, mask, code table or drop-down list.
  QString shown_text(int row, const DrawingObject& object) const { return shown_text(context(row), object); }
  QString shown_text(int row, const Name& object) const;  // "" if no object has that name
  QString shown_text(const RowContext& row, const DrawingObject& object) const;

 protected:
  // Whether the user sees the rows. Then they are sorted as he expects: "99" before "100".
  virtual bool is_looked_at() const { return false; }
  // Called after a change. rows_changed(): there are other rows, or another order. look_changed(): the same
  // rows look different, because their status or a property has changed.
  virtual void definition_changed() {}
  virtual void rows_changed() {}
  virtual void look_changed() {}
  virtual void value_changed(int /*row*/, int /*column*/) {}
  virtual void list_changed() {}  // a drop-down list was read
  virtual void row_focus_changed(int /*row*/) {}
  virtual void row_returned(int row) { set_row(row); }  // one that the database refuses to delete
  // Called with a row that can't be written, and the field that is to blame ("" if none is).
  virtual void row_refused(int row, const Name& /*column*/) { set_row(row); }

  // Identifies a row although its number changes, so that typed text still reaches its row after rows were
  // inserted, sorted or filtered.
  struct RowHandle {
    const void* rows = nullptr;
    std::uint32_t slot = 0;
    bool operator==(const RowHandle&) const = default;
  };
  RowHandle handle(int row) const;
  int row_of(const RowHandle& handle) const;  // 0 if the row was removed or is hidden

  // Changes this control's own copy of the definition.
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
  const SearchTexts& search_texts(const std::vector<Name>& names);  // created by the first search
  std::vector<int> best_rated(const std::vector<MatchRating>& ratings, const std::vector<Name>& names,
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
  Expression bound(const QString& source) const;  // empty if `source` isn't valid or has an unknown name
  void report_program_mistake(const QString& mistake) const;
  void report_unknown_name(const Name& name) const;

  std::unique_ptr<State> state_;
};
