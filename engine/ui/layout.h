#pragma once
// Places the boxes below its node in a row, a column or a grid.

#include "engine/ui/box.h"

namespace engine {

struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;
  constexpr Padding() = default;
  constexpr Padding(float all) : left(all), top(all), right(all), bottom(all) {}
  constexpr Padding(float sides, float ends) : left(sides), top(ends), right(sides), bottom(ends) {}
  constexpr Padding(float left, float top, float right, float bottom)
      : left(left), top(top), right(right), bottom(bottom) {}
};

class LayoutGroup : public Component {
 public:
  enum class Kind { Row, Column, Grid };
  enum class Align { Start, Center, End, Stretch };
  explicit LayoutGroup(Kind kind = Kind::Column, float spacing = 0) : kind(kind), spacing(spacing) {}

  // Call Mark after changing one of these.
  Kind kind;
  float spacing;
  Padding padding;
  Align along = Align::Start;     // where the boxes gather when there is room left; Stretch spreads them out
  Align across = Align::Stretch;  // Start is the left or the top
  Vec2 cell{100, 100};            // of a grid
  int columns = 0;                // of a grid; 0: as many as fit
  bool reversed = false;
  void Mark();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Box;
  struct Item {
    Box* box;
    Vec2 size;
  };
  std::vector<Item> Items(Box& box, float room);  // and their sizes in a room of this width; < 0: any
  Vec2 Measure(Box& box, float width);
  void Arrange(Box& box);
  int ColumnsIn(float width) const;
};

}  // namespace engine
