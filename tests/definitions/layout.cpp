// Checks layouts for objects that nobody could read, and tests this check.
#include "tests/definitions/layout.h"

#include <gtest/gtest.h>

#include <QRect>

#include "runtime/datawindow/painting/paper.h"

namespace {

using Object = DrawingObject;

// An object with a rule counts as seen whatever the rule would give, because rules aren't
// evaluated here. Without a rule, a fixed 0 hides the object for good, so it can't be at fault.
bool is_seen(const Object& object) { return !object.visible.rule.is_empty() || object.visible.fixed != 0; }

// Lines and the like may lie over text, so the search for overlaps is limited to these three
// kinds.
bool is_read(const Object& object) {
  using enum Object::Kind;
  return is_seen(object) && (object.kind == Column || object.kind == Compute || object.kind == Text);
}

QRect place(const Object& object) { return {object.x, object.y, object.width, object.height}; }

// Assumes that two objects with different visibility rules never show at the same time.
bool may_share_a_place(const Object& one, const Object& other) {
  // Rules are compared as text, so `if(1=1,1,0)` and `if(1=1,0,1)` may share a place. Equal rules
  // show together, and an object without a rule can meet any other, so these mustn't overlap.
  const QString rule = one.visible.rule.source(), other_rule = other.visible.rule.source();
  return !rule.isEmpty() && !other_rule.isEmpty() && rule != other_rule;
}

// Returns where each sheet of paper but the last ends. Only layouts wider than the widest paper have several.
std::vector<int> sheet_ends(const Definition& definition) {
  int width = 0;
  for (const Object& object : definition.objects) width = std::max(width, object.x + object.width);
  const int room = Paper::for_width(width, PrintProperties::Orientation::Printer).room().width();
  std::vector<int> ends = sheet_starts(definition, width, room);
  // The first sheet's start ends nothing, while a later start is where the sheet before it ends. A
  // single sheet leaves an empty list. There must be at least one start, because erasing from an
  // empty vector is undefined.
  ends.erase(ends.begin());
  return ends;
}

}  // namespace

QString fault_in_layout(const Definition& definition) {
  const std::vector<int> ends = sheet_ends(definition);
  const std::vector<Object>& objects = definition.objects;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    const Object& object = objects[i];
    if (!is_seen(object)) continue;
    const int bottom = object.y + object.height, right = object.x + object.width;
    if (object.y < 0) return object.place.tell("this begins above its band");
    if (bottom > definition.heights[object.band]) return object.place.tell("this reaches below its band");
    // Both comparisons are strict: an object may stop exactly at the end of a sheet or begin
    // there.
    for (const int end : ends)
      if (object.x < end && right > end) return object.place.tell("this leaves its sheet of paper");
    // Two ends mean at least three sheets, and ends[1] is where the second one stops.
    if (ends.size() > 1 && right > ends[1]) return object.place.tell("this stands beyond the second sheet");

    // Looks back at earlier objects, so a pair is compared once and the later one is blamed.
    // Rectangles that merely touch don't intersect: beside a text from 0 with a width of 100, one
    // at 100 passes and one at 99 doesn't.
    for (std::size_t j = 0; j < i && is_read(object); ++j)
      if (objects[j].band == object.band && is_read(objects[j]) &&
          place(object).intersects(place(objects[j])) && !may_share_a_place(object, objects[j]))
        return object.place.tell("this lies over what stands at line " +
                                 QString::number(objects[j].place.line));
  }
  return {};
}

TEST(Layout, what_nobody_could_read_is_told_with_its_place) {
  struct {
    const char *objects, *fault;
  } const cases[] = {
      {"  text a 0 0 100 \"A\"\n  text b 100 0 100 \"B\"", ""},
      {"  text a 0 0 100 \"A\"\n  text b 99 0 100 \"B\"", "d:3:8: this lies over what stands at line 2"},
      {"  text a 0 9 100 \"A\"", "d:2:8: this reaches below its band"},
      {"  line - 0 0 0 61", "d:2:8: this reaches below its band"},
      {"  text a 0 0 100 \"A\"\n    visible = if(1=1,1,0)\n  text b 0 0 100 \"B\"\n    visible = if(1=1,0,1)",
       ""},
      {"  text a 0 0 100 \"A\"\n    visible = 1\n  text b 0 0 100 \"B\"\n    visible = 1",
       "d:4:8: this lies over what stands at line 2"},
      {"  titles 0\n  compute a 0 0 100 \"A\" = 1", "d:3:11: this lies over what stands at line 3"},
      {"  text a 5000 0 900 \"A\"", ""},
      {"  compute a 0 0 4000 = 1\n  compute b 4100 0 4000 = 1", ""},
      {"  text a 0 0 8000 \"A\"", "d:2:8: this leaves its sheet of paper"},
      {"  text a 50000 0 90 \"A\"", "d:2:8: this stands beyond the second sheet"},
  };
  for (const auto& [objects, expected] : cases) {
    QString fault;
    const auto definition = Definition::parse("d", QString("detail 60\n") + objects, &fault);
    ASSERT_TRUE(definition) << fault.toStdString();
    EXPECT_EQ(fault_in_layout(*definition).toStdString(), expected) << objects;
  }
}
