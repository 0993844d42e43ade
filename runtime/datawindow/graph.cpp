// Computes the points of a graph.
#include "runtime/datawindow/graph.h"

#include <QHash>

// Walks the rows in view once and gathers their amounts in `points`, while `known` remembers at
// which index a category's point stands. A category that can't be resolved gives no points.
std::vector<GraphPoint> graph_points(const DataStore& store, const DrawingObject& object) {
  const Definition& definition = store.definition();
  const std::optional<Reference> category = definition.resolve(definition.graphs.at(object.name).category);
  if (!category) return {};
  // "sum(neto for graph)" adds up `neto` by category.
  const auto& aggregates = object.expression.aggregates();
  const Expression& amount = aggregates.empty() ? object.expression : *aggregates.front()->operand;

  std::vector<GraphPoint> points;
  QHash<Value, std::size_t> known;
  for (int row = 1; row <= store.row_count(); ++row) {
    const RowContext& context = store.context(row);
    const Value name = category->kind == Reference::Kind::Column ? context.column(category->index)
                                                                 : context.compute(category->index);
    const Value value = amount.evaluate(context);
    // For a new category this is the index that its point is about to take.
    const std::size_t place = known.value(name, points.size());
    if (place == points.size()) {
      known.insert(name, place);
      points.push_back({name, 0});
    }
    // A null amount adds nothing, though its row has already made a point for the category.
    if (!value.is_null()) points[place].value = points[place].value + value.number();
  }
  return points;
}
