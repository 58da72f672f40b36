#pragma once
// What houses are put together from.
//
//   void Cottage(House& h) {
//     h.Walls();
//     h.ForEachWall(2.8f, [&](const Wall& wall) { ... h.Window(x, h.Floor(1) + 0.8f, 1.2f, 1.7f); ... });
//     h.HipRoof(2.4f);
//   }
//   WORLD_HOUSE("Cottage", Cottage);

#include "game/world/models/draft.h"

namespace world {

// One outer wall, divided into columns of windows. Things on it stand with their back at z = 0; x = 0 is its middle.
struct Wall {
  int side = 0;  // 0 front, 1 right, 2 back, 3 left
  float length = 0;
  int columns = 1;
  float step = 1;
  bool IsFront() const { return side == 0; }
  float At(int column) const { return (float(column) + 0.5f - float(columns) / 2) * step; }
};

struct WindowLook {
  uint32_t shutters = 0;  // colour; 0: none
  int flowers = 0;        // 0 none, 1 red, 2 pink
  bool cross = true;      // bars across the panes
  uint32_t trim = kTrim;
  bool fromInside = false;  // shows the night outside, and never a lit room
};

class House : public Draft {
 public:
  House(const BuildingOrder& order, Part& part, int level);
  static Part Build(const BuildingOrder& order, void (*recipe)(House&));

  const BuildingOrder& order;
  const float width, depth;
  float ground = 4.1f, storey = 3.2f;  // heights of the floors
  const uint32_t wall, roof, accent, neon;

  float Floor(int floor) const { return floor <= 0 ? 0 : ground + float(floor - 1) * storey; }
  float Top() const { return Floor(order.floors) + 0.35f; }  // of the walls

  void Touch(Vec3 center, Vec3 size, PartLayer layer = PartLayer::SecondaryBuildings) {
    Draft::Touch(center, size, layer);
  }

  // Between what lies on a wall and the wall, in m, where both are seen from 70 m on: with less they flicker through each
  // other at 240 m.
  static constexpr float kApart = 0.12f;

  // --- body ---
  void Walls(float bevel = 0.16f, uint32_t color = 0);          // 0: the house's own
  void Band(float y, float height, float out, uint32_t color);  // round the whole house
  void Corners(uint32_t color, float from, float size = 0.62f);
  void Cornice(bool teeth = true);
  // Calls back with the builder placed on each wall that can be seen; not at all from far away.
  template <class Draw>
  void ForEachWall(float spacing, Draw draw) {
    if (!IsFar()) GoRound(spacing, draw);
  }
  template <class Draw>
  void GoRound(float spacing, Draw draw) {  // also from far away
    for (int side = 0; side < 4; ++side) {
      if (!(order.openSides >> side & 1)) continue;
      Wall wall = WallOf(side, spacing);
      auto place =
          b.At(Quat::Yaw(float(side) * 90) * Vec3(0, 0, (side & 1 ? width : depth) / 2), float(side) * 90);
      draw(wall);
    }
  }

  // --- on a wall: x of the middle, y of the lower edge ---
  void Window(float x, float y, float w, float h, const WindowLook& look = {});
  void Glass(float x, float y, float w, float h, float out = 0.05f, bool mayBeLit = true);  // bare panes
  void Door(float x, float w, float h, uint32_t color, bool lamp = true);
  void ShopFront(const Wall& wall, float paneWidth, bool door);
  void Awning(float x0, float x1, float y, uint32_t first, uint32_t second);
  // What a driver's camera feels of them; call it outside ForEachWall.
  void TouchAwnings(float y);  // along all walls but the back
  void TouchAwning(int side, float length, float y);
  void Balcony(float x, float y, float w, uint32_t rail = kDark, bool solid = false);
  void Sign(float x, float y, float height, uint32_t color, float out = 0.3f);  // the order's text
  void Lettering(const std::string& text, float x, float y, float height, uint32_t color, Surface surface,
                 float out);
  void Pipe(float x);

  // --- roofs, above the cornice ---
  void FlatRoof(bool things = true);
  void HipRoof(float height, float overhang = 0.3f, Vec2 top = {0.55f, 0.55f});
  void GableRoof(float height, float overhang = 0.4f, bool ridgeAlongStreet = true);
  void Dormers(float roofHeight);
  void Chimney(Vec3 at, float height = 2);
  // A Box and a Prism that one can stand on.
  void RoofBox(Vec3 center, Vec3 size, float bevel, Vec2 top);
  void RoofPrism(const engine::Outline& outline, float x0, float x1);

 private:
  Wall WallOf(int side, float spacing) const;
  void TouchPrism(const engine::Outline& outline, float x0, float x1);
  int Variation();  // of the next window: lit or dark at night, the same in every level
  void Frame(float x, float y, float w, float h, float border, float out);

  uint32_t _windows;
};

#define WORLD_HOUSE(kind, recipe) \
  WORLD_BUILDING(kind,            \
                 [](const ::world::BuildingOrder& order) { return ::world::House::Build(order, recipe); })

}  // namespace world
