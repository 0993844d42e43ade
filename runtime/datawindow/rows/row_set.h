// The rows of a DataWindow: their cells, which of them are in view and in what order, and what has changed
// since they were stored. Rows in view are numbered from 1; a row's cells stay in their slot whatever its
// number.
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
  Slot slot_count() const { return slots_; }  // those of rows that are gone among them
  int held_back() const { return all_.empty() ? 0 : int(all_.size() - view_.size()); }
  bool has(int row) const { return row >= 1 && row <= count(); }
  Slot slot(int row) const { return view_[std::size_t(row - 1)]; }
  // The number that a slot's row has now, most likely still this one; 0 when it isn't in view.
  int row_of(Slot slot, int likely) const;
  const std::vector<Slot>& view() const { return view_; }
  // Every living row in order, held back or not.
  const std::vector<Slot>& living() const { return all_.empty() ? view_ : all_; }
  // The same in the definition's own order, whatever order the user looks at.
  const std::vector<Slot>& own() const { return own_.empty() ? living() : own_; }
  // Those that were removed after being stored, by their slots.
  std::vector<Slot> deleted() const;
  int deleted_count() const { return int(deleted_.size()); }

  // ---- cells
  int column_count() const { return int(columns_.size()); }
  Cells& column(int index) { return columns_[std::size_t(index)]; }
  const Cells& column(int index) const { return columns_[std::size_t(index)]; }
  Cell cell(int row, int column) const { return this->column(column)[slot(row)]; }
  Value value(int row, int column) const { return this->column(column).value(cell(row, column)); }
  // As stored in the database, or as first set in a row that isn't there yet.
  Cell original(Slot slot, int column) const;
  // Of a changed cell: the database holds something else by now.
  void set_original(Slot slot, int column, const Value& stored);
  // As another set of the same columns has just read it: one more row, or this one, but for what was entered
  // there, which stays with what it replaces.
  void add_stored(const RowSet& read, int row);
  void show_stored(Slot slot, const RowSet& read, int row);
  // Whether its user learns of it for the first time since the flags were cleared. Both may have written the
  // same into many rows, as the lines of a document follow its description.
  bool is_news(Slot slot, int column, const Value& stored);
  // False when the cell held that value already; a new row counts as changed all the same.
  bool set(int row, int column, const Value& value);

  // ---- rows
  // A row whose cells were appended to every column, before another one or (0) at the end; its number.
  int add(int before, RowStatus status);
  void remove(const std::vector<int>& rows);  // in ascending order
  // Marks a deleted row as one that can't go; those marked then return to their places, as they were. The
  // number of the first one, 0 without any.
  void refuse(Slot slot);
  int return_refused();
  void clear();

  RowStatus status(Slot slot) const { return slot < statuses_.size() ? statuses_[slot] : RowStatus::Stored; }
  void set_status(Slot slot, RowStatus status);
  void clear_flags();  // what stands in the rows now is what is stored, but for untouched new ones
  bool is_selected(Slot slot) const { return slot < selected_.size() && selected_[slot]; }
  void select(Slot slot, bool selected);
  void select_none() { selected_.clear(); }
  void pin(Slot slot) { pinned_.push_back(slot); }  // no filter hides it
  // It opens the rows behind it in the own order, up to the next one of its kind, and is in view as long as
  // one of them is.
  void open_with(Slot slot) { openings_.push_back(slot); }

  // ---- order
  // Brings all rows into view; `keep` then leaves those whose slot is marked.
  void show_all();
  void keep(std::vector<bool> marked);
  std::vector<bool> in_view() const;
  // Of all rows, which must be in view: their own order, and another one in which the user looks at them.
  void arrange(std::vector<Slot> order);
  void look_at(std::vector<Slot> order);
  void return_to_own_order();

  // First row from `from` on that holds the value, 0 for none.
  int find(int column, const Value& value, int from) const;

 private:
  static std::uint64_t place(Slot slot, int column) {
    return std::uint64_t(slot) << 16 | std::uint64_t(column);
  }
  struct Deleted {
    Slot slot = 0;
    int row = 0;  // its number until then
    bool refused = false;
  };
  int put_in_view(Slot slot, int before);
  void keep_openings(std::vector<bool>& marked) const;
  void renumbered();

  std::vector<Cells> columns_;
  Slot slots_ = 0;  // how many hold cells
  std::vector<Slot> view_;
  std::vector<Slot> all_;  // also those held back by the filter; empty while there are none
  std::vector<Slot> own_;  // empty while they stand in their own order
  std::vector<Deleted> deleted_;
  std::vector<RowStatus> statuses_;  // by slot; whatever lies behind its end is stored
  std::vector<bool> selected_;       // by slot
  std::vector<Slot> pinned_, openings_;
  std::unordered_map<std::uint64_t, Cell> originals_;  // of changed cells in stored rows
  std::set<std::tuple<int, QString, QString>> told_;   // columns, with what stands here and there

  // A column is hashed at its second search: one alone is quicker row by row.
  struct Search {
    bool repeated = false;
    std::unique_ptr<CellIndex> index;
  };
  mutable std::vector<Search> searches_;  // by column
};
