// Recognises a crosstab's fields by their aggregates.
#include "runtime/datawindow/crosstab/cell_fields.h"

namespace crosstab {

namespace {

// Only the first aggregate of a computed field in the detail band counts; other objects give null.
const Aggregate* aggregate_of(const DrawingObject& object) {
  const auto& aggregates = object.expression.aggregates();
  const bool is_field = object.band == Band::Detail && object.kind == DrawingObject::Kind::Compute;
  return is_field && !aggregates.empty() ? aggregates.front().get() : nullptr;
}

// Keeps the order of `design.objects`, on which the numbering of cells depends. The pointers lead
// into `design`, which must outlive them.
std::vector<const DrawingObject*> fields(const Definition& design, bool (*are_meant)(const DrawingObject&)) {
  std::vector<const DrawingObject*> found;
  for (const DrawingObject& object : design.objects)
    if (are_meant(object)) found.push_back(&object);
  return found;
}

}  // namespace

bool is_cell(const DrawingObject& object) {
  const Aggregate* aggregate = aggregate_of(object);
  return aggregate && object.crosstab == DrawingObject::Crosstab::Repeated &&
         aggregate->range == Aggregate::Range::Crosstab;
}

// A total's operand is the number of a cell, counted from 1: with 2, it adds up the second of
// cells() over all keys.
bool is_total(const DrawingObject& object) {
  const Aggregate* aggregate = aggregate_of(object);
  return aggregate && aggregate->function == Aggregate::Function::CrosstabSum;
}

std::vector<const DrawingObject*> cells(const Definition& design) { return fields(design, is_cell); }
std::vector<const DrawingObject*> totals(const Definition& design) { return fields(design, is_total); }

// Call it only for a field that is_cell() or is_total() accepts: aggregate_of() may return null
// for others.
const Expression& operand(const DrawingObject& field) { return *aggregate_of(field)->operand; }

}  // namespace crosstab
