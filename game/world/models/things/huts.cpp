// Houses of a single room: the park keeper's shed, and a bedroom whose window is a real hole.

#include "game/world/models/house.h"

namespace world {
namespace {

constexpr float kThick = 0.14f, kWallHeight = 2.8f;  // metres

struct Opening {
  float x0, x1, y0, y1;
};

// Along x, outside at z = 0.
void WallPiece(House& h, float x0, float x1, float y0, float y1) {
  if (x1 <= x0 || y1 <= y0) return;
  Vec3 middle((x0 + x1) / 2, (y0 + y1) / 2, -kThick / 2), size(x1 - x0, y1 - y0, kThick);
  h.b.Paint(h.wall);
  h.Box(middle, size, 0);
  h.Touch(middle, size);
}

void Frame(House& h, const Opening& hole) {
  constexpr float kBorder = 0.1f, kDepth = kThick + 0.08f;
  float x = (hole.x0 + hole.x1) / 2, y = (hole.y0 + hole.y1) / 2;
  h.b.Paint(kTrim);
  for (float side : {hole.x0, hole.x1})
    h.Box({side, y, -kThick / 2}, {kBorder, hole.y1 - hole.y0, kDepth}, 0);
  for (float end : {hole.y0, hole.y1}) {
    if (end > 0) h.Box({x, end, -kThick / 2}, {hole.x1 - hole.x0 + 2 * kBorder, kBorder, kDepth + 0.02f}, 0);
  }
}

// The openings are in its front, from left to right. No way is found through a door of less than 1.7 m.
void Hut(House& h, std::initializer_list<Opening> openings) {
  h.LeaveGroundLit();
  for (int side = 0; side < 4; ++side) {
    float yaw = float(side) * 90, half = (side & 1 ? h.depth - 2 * kThick : h.width) / 2, from = -half;
    auto place = h.b.At(Quat::Yaw(yaw) * Vec3(0, 0, (side & 1 ? h.width : h.depth) / 2), yaw);
    for (const Opening& hole : side == 0 ? openings : std::initializer_list<Opening>()) {
      WallPiece(h, std::exchange(from, hole.x1), hole.x0, 0, kWallHeight);
      WallPiece(h, hole.x0, hole.x1, 0, hole.y0);
      WallPiece(h, hole.x0, hole.x1, hole.y1, kWallHeight);
      if (!h.IsFar()) Frame(h, hole);
    }
    WallPiece(h, from, half, 0, kWallHeight);
    h.b.Paint(kTrim);
    h.Box({(side & 1 ? h.depth : h.width) / 2, kWallHeight / 2, 0}, {0.18f, kWallHeight, 0.18f}, 0.02f);
  }
  h.b.Paint(kWood);
  h.Box({0, 0.015f, 0}, {h.width - kThick, 0.03f, h.depth - kThick}, 0);
  h.b.Paint(kTrim);
  h.Box({0, kWallHeight + 0.05f, 0}, {h.width + 0.2f, 0.1f, h.depth + 0.2f}, 0);
  h.Touch({0, kWallHeight + 0.15f, 0}, {h.width, 0.3f, h.depth});
  h.ground = kWallHeight - 0.3f;
  h.GableRoof(1.1f, 0.3f, false);
  h.Light({0, 2.4f, 0}, kLampLight, 0.8f, 4);
}

// The tutorial hangs its door.
void KeepersShed(House& h) {
  Hut(h, {{-0.86f, 0.86f, 0, 2.2f}});
  float back = -h.depth / 2 + 0.35f;
  h.Touch({0, 1, back}, {h.width - 0.8f, 2, 0.4f});  // the shelves, or his eyes end up among the pots
  if (!h.IsNear()) return;
  for (float y : {0.9f, 1.6f}) {
    h.b.Paint(kDarkWood);
    h.Box({0, y, back}, {h.width - 0.8f, 0.06f, 0.4f}, 0.01f);
    for (int i = 0; i < 5; ++i) {
      auto pot = h.b.At({-1.3f + 0.62f * float(i) + y * 0.1f, y + 0.03f, back}, 0);
      h.b.Paint(kBright[(i + int(y)) % 4]);
      h.b.Turned({{0.1f, 0}, {0.15f, 0.26f}, {0, 0.26f}}, 8);
    }
  }
  auto front = h.b.At({0, 0, h.depth / 2}, 0);
  for (float x : {-1.48f, 1.48f}) h.Window(x, 1.2f, 0.6f, 0.7f, {.flowers = 1});
}

// Its bed and its pane are places of the city.
void Bedroom(House& h) {
  constexpr Opening kWindow{0.15f, 2.05f, 0.95f, 2.25f};
  Hut(h, {{-2.35f, -0.55f, 0, 2.25f}, kWindow});
  {
    auto gable = h.b.At({0, 0, h.depth / 2}, 0);
    h.Sign(0, kWallHeight + 0.2f, 0.36f, h.neon, 0.1f);
  }
  h.Touch({-1.9f, 1, -2.02f}, {1.3f, 1.9f, 0.6f});  // the wardrobe
  if (h.IsFar()) return;
  h.b.Paint(h.accent);
  for (float x : {kWindow.x0 - 0.12f, kWindow.x1 + 0.12f})  // curtains
    h.Box({x, 1.6f, h.depth / 2 - kThick - 0.1f}, {0.36f, 1.6f, 0.08f}, 0.03f);
  h.Box({-0.9f, 0.04f, -0.4f}, {1.6f, 0.02f, 2.2f}, 0);
  h.b.Paint(kDarkWood);
  h.Box({0.1f, 0.3f, -2}, {0.55f, 0.6f, 0.5f}, 0.03f);
  h.Box({-1.9f, 1, -2.02f}, {1.3f, 2, 0.6f}, 0.04f);
  h.Rod({0.1f, 0.6f, -2}, {0.1f, 0.85f, -2}, 0.025f);
  h.b.Paint(0xFFE2A0, Surface::Lamp, 3);
  h.Box({0.1f, 0.95f, -2}, {0.3f, 0.24f, 0.3f}, 0.03f, {0.6f, 0.6f});
}

WORLD_HOUSE("KeepersShed", KeepersShed);
WORLD_HOUSE("Bedroom", Bedroom);

}  // namespace
}  // namespace world
