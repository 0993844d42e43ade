// The rows of a DataWindow: their cells, their order, which of them are in view (not hidden by the filter),
// and what has changed since they were stored. Rows in view are numbered from 1. A row's cells stay in the
// same slot when its number changes.
#pragma once

#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/row_status.h"
#include "runtime/datawindow/rows/cells.h"
#include "runtime/datawindow/rows/index.h"

class RowSet {
 public:
  using Cell = Cells::Cell;

  explicit RowSet(const std::vector<Definition::Column>& columns);
  RowSet(const RowSet&) = delete;

  int count() const { return int(view_.size()); }
  Slot slot_count() const { return slots_; }  // including those of removed rows
  int held_back() const { return all_.empty() ? 0 : int(all_.size() - view_.size()); }
  bool has(int row) const { return row >= 1 && row <= count(); }
  Slot slot(int row) const { return view_[std::size_t(row - 1)]; }
  // Returns the number of the row in a slot, or 0 if it isn't in view. Tries row `likely` first, because
  // searching all rows takes time.
  int row_of(Slot slot, int likely) const;
  const std::vector<Slot>& view() const { return view_; }
  // All rows except removed ones, hidden or not, in their present order.
  const std::vector<Slot>& shown_and_hidden() const { return all_.empty() ? view_ : all_; }
  // All rows except removed ones, in the order that the definition gives them, even if the user has sorted
  // them by another column.
  const std::vector<Slot>& own() const { return own_.empty() ? shown_and_hidden() : own_; }
  // The slots of the rows that were removed and that the database still has.
  std::vector<Slot> deleted() const;
  int deleted_count() const { return int(deleted_.size()); }

  // ---- cells
  int column_count() const { return int(columns_.size()); }
  Cells& column(int index) { return columns_[std::size_t(index)]; }
  const Cells& column(int index) const { return columns_[std::size_t(index)]; }
  Cell cell(int row, int column) const { return this->column(column)[slot(row)]; }
  Value value(int row, int column) const { return this->column(column).value(cell(row, column)); }
  // The value that the database has. If the row isn't stored yet, the value that the cell has now.
  Cell original(Slot slot, int column) const;
  // Call this for a changed cell if the value in the database is no longer the one that was read.
  void set_original(Slot slot, int column, const Value& stored);
  // Copy a row from `read`, which has the same columns and was just read from the database: add_stored() to
  // the end, show_stored() into `slot`, except into cells that the user has changed.
  void add_stored(const RowSet& read, int row);
  void show_stored(Slot slot, const RowSet& read, int row);
  // Whether the user must be told that another workstation has stored `stored` in a cell that he has changed,
  // too. If all lines of a document repeat the same description, he is told only once, until the next
  // clear_flags().
  bool is_new_conflict(Slot slot, int column, const Value& stored);
  // Returns false if the cell held that value already. Even then, a new row counts as changed.
  bool set(int row, int column, const Value& value);

  // ---- rows
  // Adds a row whose cells have been appended to every column. Inserts it before row `before`, or at the end
  // if that is 0. Returns its number.
  int add(int before, RowStatus status);
  void remove(const std::vector<int>& rows);  // in ascending order
  // refuse() marks a deleted row that the database refuses to delete. return_refused() puts the marked rows
  // back where they were, and returns the row number of one of them; 0 if there is none.
  void refuse(Slot slot);
  int return_refused();
  void clear();

  RowStatus status(Slot slot) const { return slot < statuses_.size() ? statuses_[slot] : RowStatus::Stored; }
  void set_status(Slot slot, RowStatus status);
  // Call this after saving: all rows count as stored, except new ones that nobody has filled in.
  void clear_flags();
  bool is_selected(Slot slot) const { return slot < selected_.size() && selected_[slot]; }
  void select(Slot slot, bool selected);
  void select_none() { selected_.clear(); }
  void pin(Slot slot) { pinned_.push_back(slot); }  // no filter hides this row
  // Marks a row that introduces the rows after it, such as an opening balance. A filter hides the marked row
  // only if it hides all rows up to the next marked one. Here "after" and "next" mean the order that the
  // definition gives the rows, even if the user has sorted them by another column.
  void mark_section_start(Slot slot) { section_starts_.push_back(slot); }

  // ---- order
  // show_all() brings all rows into view, keep() only those whose slot is set in `marked`.
  void show_all();
  void keep(std::vector<bool> marked);
  std::vector<bool> in_view() const;
  // arrange() sets the order that the definition gives the rows. arrange_for_user() sets the order that the
  // user has chosen, and own() still returns the definition's order. `order` must contain all rows, so call
  // show_all() first.
  void arrange(std::vector<Slot> order);
  void arrange_for_user(std::vector<Slot> order);
  void return_to_own_order();

  // First row from `from` on that holds the value, 0 for none.
  int find(int column, const Value& value, int from) const;

 private:
  static std::uint64_t place(Slot slot, int column) {
    return std::uint64_t(slot) << 16 | std::uint64_t(column);
  }
  struct Deleted {
    Slot slot = 0;
    int row = 0;  // its number before it was deleted
    bool refused = false;
  };
  int put_in_view(Slot slot, int before);
  void keep_section_starts(std::vector<bool>& marked) const;
  void renumbered();

  std::vector<Cells> columns_;
  Slot slots_ = 0;  // how many slots there are, including those of removed rows
  std::vector<Slot> view_;
  std::vector<Slot> all_;  // shown and hidden rows; empty while none is hidden
  std::vector<Slot> own_;  // all rows as the definition orders them; empty if the user hasn't sorted them
  std::vector<Deleted> deleted_;
  std::vector<RowStatus> statuses_;  // by slot; slots beyond its end have the status Stored
  std::vector<bool> selected_;       // for each slot, whether its row is selected
  std::vector<Slot> pinned_, section_starts_;
  // The stored values of changed cells, by slot and column.
  std::unordered_map<std::uint64_t, Cell> originals_;
  // What is_new_conflict() has told: the column, the user's value and the stored value.
  std::set<std::tuple<int, QString, QString>> told_;

  // A column gets an index at its second search. A single search is quicker row by row.
  struct Search {
    bool repeated = false;
    std::unique_ptr<CellIndex> index;
  };
  mutable std::vector<Search> searches_;  // one for each column
};
