/*
 * Sizes and places the boxes in a box as a row, a column or a grid. Both passes get their sizes
 * from Items: Measure adds them up to what the box asks for, and Arrange works them out again for
 * the width the box really got, then hands each child its rectangle. Heights grow upwards here, so
 * placing starts at the top edge and subtracts.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/node.h"

namespace engine {

void LayoutGroup::Mark() {
  if (Box* box = GetNode().GetComponent<Box>()) {
    box->PartsChanged();
    box->MarkLayout();
  }
}
void LayoutGroup::OnEnabled() { Mark(); }
void LayoutGroup::OnDisabled() { Mark(); }

int LayoutGroup::ColumnsIn(float width) const {
  if (columns > 0) return columns;
  // n cells have n - 1 gaps, hence the one spacing added to the width; 0.01 absorbs rounding.
  // Width 320 with cells of 100 and gaps of 10 gives 330.01 / 110, so 3. A room too narrow for one
  // cell still gets one column.
  return std::max(1, int((width + spacing + 0.01f) / (cell.x + spacing)));
}

std::vector<LayoutGroup::Item> LayoutGroup::Items(Box& box, float room) {
  std::vector<Item> items;
  for (Box* child : box.ChildBoxes()) {
    if (!child->ignoresGroup) items.push_back({child, {}});
  }
  if (kind == Kind::Grid) {
    for (Item& item : items) item.size = cell;
    return items;
  }
  if (kind == Kind::Column) {
    for (Item& item : items) {
      Box& child = *item.box;
      bool stretches = across == Align::Stretch && child.fitsWidth && room >= 0;
      // Without stretching, a child is as wide as it likes, or narrower if it asks for less once
      // it knows the room.
      item.size.x = !child.fitsWidth ? child.Size().x
                    : stretches      ? room
                                     : std::min(child.Measure(-1).x, child.Measure(room).x);
      if (room >= 0 && child.fitsWidth) item.size.x = std::min(item.size.x, room);
      item.size.y = child.fitsHeight ? child.Measure(item.size.x).y : child.Size().y;
    }
    return items;
  }
  // A row: who grows shares what the others leave; when it is too much, texts get narrower and wrap.
  float fixed = 0, fitting = 0, shares = 0, gaps = spacing * float(std::max<size_t>(items.size(), 1) - 1);
  for (Item& item : items) {
    Box& child = *item.box;
    item.size.x = child.fitsWidth ? child.Measure(-1).x : child.Size().x;
    if (room >= 0 && child.grow > 0) {
      shares += child.grow;
      item.size.x = 0;
    } else {
      (child.fitsWidth ? fitting : fixed) += item.size.x;
    }
  }
  if (room >= 0) {
    // Negative when the row is too full. With 300 of room, 100 fixed and 250 fitting, left is -50
    // and each fitting child keeps 1 - 50 / 250 = 0.8 of its width, but no less than its minSize.
    float left = room - gaps - fixed - fitting;
    for (Item& item : items) {
      Box& child = *item.box;
      if (child.grow > 0) {
        item.size.x = std::max(child.minSize.x, std::max(left, 0.0f) * child.grow / shares);
      } else if (left < 0 && child.fitsWidth && fitting > 0) {
        item.size.x = std::max(child.minSize.x, item.size.x * std::max(0.0f, 1 + left / fitting));
      }
    }
  }
  // Heights come last, since wrapped text gets taller as its width shrinks.
  for (Item& item : items) {
    item.size.y = item.box->fitsHeight ? item.box->Measure(item.size.x).y : item.box->Size().y;
  }
  return items;
}

Vec2 LayoutGroup::Measure(Box& box, float width) {
  // A negative room means any width, so padding wider than the box must stop at 0.
  float room = width < 0 ? -1 : std::max(0.0f, width - padding.left - padding.right);
  std::vector<Item> items = Items(box, room);
  Vec2 size;
  if (kind == Kind::Grid) {
    int count = int(items.size()), across = room < 0 && columns <= 0 ? std::max(count, 1) : ColumnsIn(room);
    // Rounded up: 7 items in 3 columns need (7 + 2) / 3 = 3 rows; no items need none.
    int rows = (count + across - 1) / across;
    size = {float(across) * (cell.x + spacing) - spacing,
            rows > 0 ? float(rows) * (cell.y + spacing) - spacing : 0};
  } else {
    float gaps = spacing * float(std::max<size_t>(items.size(), 1) - 1);
    for (const Item& item : items) {
      if (kind == Kind::Row) {
        size = {size.x + item.size.x, std::max(size.y, item.size.y)};
      } else {
        size = {std::max(size.x, item.size.x), size.y + item.size.y};
      }
    }
    (kind == Kind::Row ? size.x : size.y) += gaps;
  }
  return {size.x + padding.left + padding.right, size.y + padding.top + padding.bottom};
}

void LayoutGroup::Arrange(Box& box) {
  Vec2 room(box._actual.x - padding.left - padding.right, box._actual.y - padding.top - padding.bottom);
  std::vector<Item> items = Items(box, std::max(0.0f, room.x));
  if (reversed) std::reverse(items.begin(), items.end());
  auto put = [&](Item& item, float x, float y) {  // its left and top edges
    Box& child = *item.box;
    // The child's own position is added to its pivot, so it works as an offset from the place in
    // the group.
    const Vec2 pivot(x + item.size.x * child._pivot.x, y - item.size.y * (1 - child._pivot.y));
    child.SetActual(item.size, pivot + child._position);
  };
  float left = padding.left, top = box._actual.y - padding.top;
  if (kind == Kind::Grid) {
    int count = int(items.size()), perRow = ColumnsIn(room.x);
    float used = float(std::min(count, perRow)) * (cell.x + spacing) - spacing;
    if (along == Align::Center) left += (room.x - used) / 2;
    if (along == Align::End) left += room.x - used;
    for (int i = 0; i < count; ++i) {
      put(items[size_t(i)], left + float(i % perRow) * (cell.x + spacing),
          top - float(i / perRow) * (cell.y + spacing));
    }
    return;
  }
  bool isRow = kind == Kind::Row;
  float used = spacing * float(std::max<size_t>(items.size(), 1) - 1), shares = 0;
  for (Item& item : items) {
    used += isRow ? item.size.x : item.size.y;
    shares += item.box->grow;
  }
  float rest = (isRow ? room.x : room.y) - used;
  // Rows have shared out their room in Items already; a column can do so only here, where the
  // height is known.
  if (!isRow && shares > 0 && rest > 0) {
    for (Item& item : items) item.size.y += rest * item.box->grow / shares;
    rest = 0;
  }
  float start = along == Align::Center ? rest / 2 : along == Align::End ? rest : 0;
  float gap = spacing;
  if (along == Align::Stretch && items.size() > 1)
    gap += std::max(0.0f, rest) / float(items.size() - 1);  // to both ends
  for (Item& item : items) {
    float& side = isRow ? item.size.y : item.size.x;
    float space = isRow ? room.y : room.x;
    if (across == Align::Stretch && (isRow ? item.box->fitsHeight : item.box->fitsWidth)) side = space;
    float offset = across == Align::Center ? (space - side) / 2 : across == Align::End ? space - side : 0;
    // A child of fixed size can't stretch and is centred instead; for a stretched one this is 0.
    if (across == Align::Stretch) offset = (space - side) / 2;
    if (isRow) {
      put(item, left + start, top - offset);
      start += item.size.x + gap;
    } else {
      put(item, left + offset, top - start);
      start += item.size.y + gap;
    }
  }
}

}  // namespace engine
