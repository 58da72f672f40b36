// What only this city has: the pier with its wheel, the promenade's edge, the house with the roof terrace, the
// playground, and the rooms that the player wakes up in.

#include "engine/model/mesh_builder.h"
#include "game/world/city/parts.h"
#include "game/world/models/wares.h"

namespace world {

using engine::MeshBuilder;
using engine::Surface;

namespace {

constexpr uint32_t kTrim = 0xF7F3E8, kDark = 0x3A4256, kKerb = 0xE3DACA, kWood = 0xB58A62,
                   kDarkWood = 0x8A6244;

uint32_t Rgb(Color c) {
  auto part = [](float v) { return uint32_t(engine::Clamp01(v) * 255 + 0.5f); };
  return part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}

// Draws solids and makes them solid to the touch in one go.
class Maker {
 public:
  explicit Maker(PartLayer layer) : layer(layer) {}
  PartLayer layer;
  Part part;
  MeshBuilder fine, plain;

  void Paint(uint32_t rgb, Surface surface = Surface::Matte, int variation = 0) {
    fine.Paint(rgb, surface, variation);
    plain.Paint(rgb, surface, variation);
  }
  void Show(Vec3 center, Vec3 size, float bevel = 0.03f) {
    fine.Box(center, size, bevel);
    plain.Box(center, size, 0);
  }
  void Touch(Vec3 center, Vec3 size) {
    part.colliders.push_back({.layer = layer, .pose = {center, {}}, .size = size});
  }
  void Box(Vec3 center, Vec3 size, float bevel = 0.03f) {
    Show(center, size, bevel);
    Touch(center, size);
  }
  // From one corner to the opposite one.
  void Between(Vec3 low, Vec3 high, float bevel = 0.03f) { Box((low + high) / 2, high - low, bevel); }
  // A solid with a flat bottom: its outline seen along x (z and y), from x0 to x1.
  void Prism(const std::vector<Vec2>& outline, float x0, float x1) {
    std::vector<Vec3> points;
    for (MeshBuilder* b : {&fine, &plain}) {
      size_t n = outline.size();
      float area = 0;
      for (size_t i = 0; i < n; ++i) {
        Vec2 a = outline[i], c = outline[(i + 1) % n];
        area += a.x * c.y - c.x * a.y;
      }
      for (size_t i = 0; i < n; ++i) {
        Vec2 a = outline[i], c = outline[(i + 1) % n], way = (c - a).Normalized() * (area > 0 ? 1.0f : -1.0f);
        Vec3 normal(0, -way.x, way.y);
        b->Quad(b->Point({x0, a.y, a.x}, normal), b->Point({x1, a.y, a.x}, normal),
                b->Point({x1, c.y, c.x}, normal), b->Point({x0, c.y, c.x}, normal));
      }
      for (float x : {x0, x1}) {
        Vec3 normal(x == x0 ? -1.0f : 1.0f, 0, 0);
        for (size_t i = 1; i + 1 < n; ++i) {
          b->Triangle(b->Point({x, outline[0].y, outline[0].x}, normal),
                      b->Point({x, outline[i].y, outline[i].x}, normal),
                      b->Point({x, outline[i + 1].y, outline[i + 1].x}, normal));
        }
      }
    }
    for (Vec2 p : outline) points.push_back({x0, p.y, p.x}), points.push_back({x1, p.y, p.x});
    part.colliders.push_back({.kind = PartCollider::Kind::Convex, .layer = layer, .points = points});
  }
  void Lamp(Vec3 at, float strength = 0.8f, float radius = 4, float glow = 1.6f) {
    part.lights.push_back({at, Color::Hex(0xFFDEAC), strength, radius});
    part.glows.push_back({at, Color::Hex(0xFFC478), 0.5f, glow});
  }
  // Big things keep their plain shape when far away.
  Part Take(bool seenFromFar) {
    part.levels[0] = fine.Take();
    part.levels[1] = plain.Take();
    if (seenFromFar) part.levels[2] = part.levels[1];
    return std::move(part);
  }
};

// --- the promenade's edge: z points to the sea, pieces are 4 m wide ------------------------------------------------------

Part Balustrade(const PropOrder&) {
  Maker m(PartLayer::SecondaryBuildings);
  m.Paint(kTrim);
  for (int i = 0; i < 8; ++i) {
    auto place = m.fine.At({-1.75f + 0.5f * float(i), 0, 0}, 0);
    m.fine.Turned({{0.11f, 0}, {0.13f, 0.25f}, {0.06f, 0.5f}, {0.09f, 0.72f}}, 6, true);
  }
  for (int i = 0; i < 4; ++i) m.plain.Bar({-1.5f + float(i), 0.36f, 0}, {0.22f, 0.72f, 0.2f});
  m.Show({0, 0.8f, 0}, {4, 0.15f, 0.3f}, 0.04f);
  m.Show({-2, 0.48f, 0}, {0.36f, 0.96f, 0.4f}, 0.05f);
  m.Touch({0, 0.45f, 0}, {4, 0.9f, 0.3f});
  return m.Take(false);
}

Part BeachSteps(const PropOrder&) {
  Maker m(PartLayer::Ground);
  m.Paint(kKerb);
  // The promenade lies at 0, the sand about 0.35 lower.
  m.Between({-1.82f, -0.9f, 0}, {1.82f, -0.12f, 0.45f});
  m.Between({-1.82f, -0.9f, 0.45f}, {1.82f, -0.24f, 0.9f});
  m.Paint(kTrim);
  m.layer = PartLayer::SecondaryBuildings;
  m.Box({-2, 0.5f, -0.1f}, {0.4f, 1.04f, 0.5f}, 0.05f);
  return m.Take(false);
}

// Coloured bulbs between two lamps, 18 m apart along x.
Part BulbString(const PropOrder&) {
  Part part;
  const uint32_t colors[] = {0xFFD98A, 0xFF8FA8, 0x8FE3E8, 0xFFB347};
  auto at = [](float t) { return Vec3((t - 0.5f) * 18, 4.6f - 3.3f * t * (1 - t), 0); };
  for (int level = 0; level < 2; ++level) {
    MeshBuilder b;
    b.Paint(kDark);
    for (int i = 0; i < 12; ++i) b.Rod(at(float(i) / 12), at(float(i + 1) / 12), 0.02f, 0.02f, 3);
    for (int i = 1; i < 12; ++i) {
      b.Paint(colors[i % 4], Surface::Lamp);
      b.Ball(at(float(i) / 12) - Vec3(0, 0.12f, 0), {0.09f, 0.12f, 0.09f}, level ? 4 : 8);
      if (level == 0)
        part.glows.push_back({at(float(i) / 12) - Vec3(0, 0.12f, 0), Color::Hex(colors[i % 4]), 0.4f, 0.5f});
    }
    part.levels[level] = b.Take();
  }
  part.lights.push_back({{0, 3.8f, 0}, Color::Hex(0xFFB39A), 0.3f, 5});
  return part;
}

Part SailBoat(const PropOrder& order) {
  Part part;
  const uint32_t colors[] = {0xF3A712, 0xE4572E, 0x2E86AB, 0xFF8FA8};
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b;
    auto hull = [](Vec3 p) {
      float bow = std::max(0.0f, p.z / 3.3f);
      p.x *= 1 - 0.8f * bow * bow;
      return p;
    };
    b.Paint(kTrim, Surface::Paint);
    b.RoundBox({0, 0.4f, 0}, {2.2f, 1.2f, 6.5f}, 0.5f, level == 0 ? 3 : 1, hull);
    b.Paint(colors[order.variant % 4]);
    b.RoundBox({0, 0.85f, 0}, {2.3f, 0.2f, 6.6f}, 0.1f, 1, hull);
    b.Paint(0xB07A4E);
    b.Rod({0, 1, 0.4f}, {0, 10, 0.4f}, 0.1f, 0.06f, level == 0 ? 6 : 3);
    for (float side : {-1.0f, 1.0f}) {
      Vec3 n(side, 0, 0);
      auto sail = [&](uint32_t color, Vec3 p, Vec3 q, Vec3 r) {
        b.Paint(color);
        b.Triangle(b.Point(p + n * 0.02f, n), b.Point(q + n * 0.02f, n), b.Point(r + n * 0.02f, n));
      };
      sail(kTrim, {0, 9.8f, 0.3f}, {0, 1.8f, 0.3f}, {0, 1.8f, -2.9f});
      sail(colors[order.variant % 4], {0, 8.6f, 0.6f}, {0, 1.7f, 0.6f}, {0, 1.7f, 3.1f});
    }
    part.levels[level] = b.Take();
  }
  part.colliders.push_back(
      {.layer = PartLayer::Props, .pose = {{0, 0.4f, 0}, {}}, .size = {2.2f, 1.4f, 6.4f}});
  return part;
}

Part Lighthouse(const BuildingOrder&) {
  Part part;
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b;
    int n = level == 0 ? 20 : 8;
    b.Paint(0x9C8F82);
    b.Blob({0, -1.5f, 0}, {24, 8, 17}, level == 0 ? 3 : 1, 0.2f, 0.8f);
    auto place = b.At({0, 5.5f, 0}, 0);
    const uint32_t stripes[] = {kTrim, 0xE4572E, kTrim};
    for (int i = 0; i < 3; ++i) {
      b.Paint(stripes[i]);
      b.Turned({{3.2f - 0.3f * float(i), 6.5f * float(i)}, {2.9f - 0.3f * float(i), 6.5f * float(i + 1)}}, n);
    }
    b.Paint(kTrim);
    b.Turned({{2.3f, 19.4f}, {3.1f, 19.6f}, {3.1f, 20.4f}, {0, 20.4f}}, n);
    b.Paint(0xFFD98A, Surface::Lamp);
    b.Turned({{1.5f, 20.4f}, {1.5f, 23}}, n);
    b.Paint(0xE4572E);
    b.Turned({{2.1f, 23}, {0, 25.5f}}, n);
    part.levels[level] = b.Take();
  }
  part.glows.push_back({{0, 27.2f, 0}, Color::Hex(0xFFD98A), 0.9f, 16});
  part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                            .layer = PartLayer::ImportantBuildings,
                            .pose = {{0, 14, 0}, {}},
                            .size = {6.4f, 24, 6.4f}});
  part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                            .layer = PartLayer::Ground,
                            .pose = {{0, 0, 0}, {}},
                            .size = {34, 9, 34}});
  return part;
}

// --- on the beach -------------------------------------------------------------------------------------------------------

Part VolleyballNet(const PropOrder&) {
  Maker m(PartLayer::Props);
  m.Paint(0xE4572E);
  for (float x : {-4.5f, 4.5f}) m.Box({x, 1.1f, 0}, {0.12f, 2.8f, 0.12f}, 0.02f);
  m.Paint(kTrim);
  m.Show({0, 2.35f, 0}, {9, 0.08f, 0.03f}, 0);
  m.Show({0, 1.5f, 0}, {9, 0.05f, 0.03f}, 0);
  for (int i = 1; i < 18; ++i) m.fine.Box({-4.5f + 0.5f * float(i), 1.92f, 0}, {0.025f, 0.85f, 0.015f}, 0);
  m.fine.Box({0, 1.92f, 0}, {9, 0.025f, 0.015f}, 0);
  m.Paint(0x2E86AB);  // the lines on the sand
  for (float z : {-8.0f, 8.0f}) m.Show({0, 0.02f, z}, {9, 0.05f, 0.08f}, 0);
  for (float x : {-4.5f, 4.5f}) m.Show({x, 0.02f, 0}, {0.08f, 0.05f, 16}, 0);
  return m.Take(false);
}

Part SandCastle(const PropOrder&) {
  Maker m(PartLayer::Props);
  for (MeshBuilder* b : {&m.fine, &m.plain}) {
    int n = b == &m.fine ? 10 : 5;
    b->Paint(0xE3CC92, Surface::Sand);
    b->Turned({{1, -0.1f}, {0.8f, 0.14f}, {0, 0.16f}}, n);
    for (int i = 0; i < 4; ++i) {
      float x = i & 1 ? 0.45f : -0.45f, z = i & 2 ? 0.45f : -0.45f;
      auto place = b->At({x, 0, z}, 0);
      b->Turned({{0.2f, 0}, {0.16f, 0.5f}, {0, 0.52f}}, n);
    }
    b->Turned({{0.3f, 0}, {0.24f, 0.75f}, {0, 0.78f}}, n);
    b->Paint(0xE23D3D);
    b->Box({0.12f, 1.1f, 0}, {0.24f, 0.16f, 0.02f}, 0);
    b->Rod({0, 0.7f, 0}, {0, 1.2f, 0}, 0.015f, 0.015f, 3);
  }
  m.Touch({0, 0.3f, 0}, {1.2f, 0.6f, 1.2f});
  return m.Take(false);
}

Part SurfRack(const PropOrder&) {
  Maker m(PartLayer::Props);
  m.Paint(0xC98F5E);
  for (float x : {-1.6f, 1.6f}) m.Box({x, 0.7f, 0}, {0.12f, 1.6f, 0.12f}, 0.02f);
  m.Show({0, 1.3f, 0}, {3.4f, 0.1f, 0.1f}, 0.02f);
  const uint32_t colors[] = {0xE4572E, 0xFFC531, 0x1F9E89, 0x2E86AB, 0xFF8FA8};
  for (int i = 0; i < 5; ++i) {
    for (MeshBuilder* b : {&m.fine, &m.plain}) {
      auto place = b->At({-1.3f + 0.65f * float(i), 1.05f, 0.25f}, Quat::FromEuler(-12, 0, 0));
      b->Paint(colors[i]);
      engine::Outline board;
      int corners = b == &m.fine ? 14 : 8;
      for (int k = 0; k < corners; ++k) {
        float angle = float(k) * 2 * engine::kPi / float(corners), out = std::sin(angle);
        board.push_back({std::copysign(0.25f * std::sqrt(std::fabs(out)), out), 1.1f * std::cos(angle)});
      }
      auto upright = b->At(engine::Matrix::FromAxes({1, 0, 0}, {0, 0, 1}, {0, 1, 0}));
      b->Extrude(board, -0.04f, 0.04f, 0, {}, true);
      b->Paint(kTrim);
      b->Box({0, 0.045f, 0}, {0.05f, 0.01f, 1.9f}, 0);
    }
  }
  m.Touch({0, 0.9f, 0.15f}, {3.4f, 1.8f, 0.7f});
  return m.Take(false);
}

// --- the pier: its deck is level with the promenade, z points back to the land --------------------------------------------

// Sells ice cream over a counter that faces +x, and has a cone on its roof.
void AddIceHut(Maker& m, Vec3 at) {
  m.Paint(0xA9DDD2);
  m.Box(at + Vec3(0, 1.6f, 0), {4.5f, 3.2f, 7}, 0.12f);
  for (MeshBuilder* b : {&m.fine, &m.plain}) {
    b->Paint(0xE6788C);
    b->Box(at + Vec3(0, 3.9f, 0), {5.5f, 1.4f, 8}, 0, {0.25f, 0.5f});
    auto roof = b->At(at + Vec3(0, 4.4f, 0), 0);
    b->Paint(0xD9A566);
    b->Turned({{0.15f, 0}, {0.7f, 1.8f}}, 8);
    b->Paint(0xFFB3CF, Surface::Neon);
    b->Blob({0, 2.2f, 0}, {0.8f, 0.7f, 0.8f}, 1, 0.05f, 0);
  }
  MeshBuilder& b = m.fine;
  for (int side = 0; side < 4; ++side) {
    float half = side & 1 ? 3.5f : 2.25f, out = side & 1 ? 2.25f : 3.5f;
    auto wall = b.At(at + Quat::Yaw(float(side) * 90) * Vec3(0, 0, out), float(side) * 90);
    b.Paint(kTrim);
    for (float x = -half + 0.3f; x < half; x += 0.65f) b.Bar({x, 0.5f, 0.03f}, {0.3f, 0.9f, 0.06f});
    b.Bar({0, 1.05f, 0.2f}, {2 * half - 0.5f, 0.1f, 0.4f});
    b.Paint(0x7FB2CF, Surface::ShopGlass, int(Wares::Cups) + kWaresCount * side);
    b.Panel({-half + 0.5f, 1.1f, 0.04f}, {2 * half - 1, 0, 0}, {0, 1.3f, 0}, {0, 0, 1});
    auto sign = b.At({0, 2.55f, 0.06f}, 0);
    b.Paint(0xFF5FA2, Surface::Neon);
    b.Letters(side & 1 ? "ICE CREAM" : "ICE", 0.45f, 0.045f, 4);
  }
  m.Lamp(at + Vec3(3, 2.6f, 0));
}

Part Pier(const BuildingOrder& order) {
  Maker m(PartLayer::Ground);
  m.part.isOpen = true;
  float w = order.size.x, d = order.size.y, head = 34;  // the far end is wider
  m.Paint(kWood);
  m.Between({-w / 2, -0.4f, -d / 2 + head}, {w / 2, 0, d / 2});
  m.Between({-w, -0.4f, -d / 2}, {w, 0, -d / 2 + head});
  m.Paint(0xA67B55);
  for (float z = d / 2 - 1.5f; z > -d / 2; z -= 3) {
    bool wide = z < -d / 2 + head;
    m.fine.Bar({0, 0.005f, z}, {wide ? 2 * w : w, 0.012f, 0.08f});
  }
  m.Paint(kDarkWood);
  for (float z = d / 2 - 6; z > -d / 2; z -= 9) {
    float x = z < -d / 2 + head ? w - 1 : w / 2 - 1;
    for (float side : {-x, x}) {
      m.fine.Rod({side, -11, z}, {side, -0.3f, z}, 0.35f, 0.35f, 8);
      m.plain.Rod({side, -11, z}, {side, -0.3f, z}, 0.35f, 0.35f, 4);
      m.part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                                  .layer = PartLayer::SecondaryBuildings,
                                  .pose = {{side, -5.5f, z}, {}},
                                  .size = {0.7f, 11, 0.7f}});
    }
  }
  // Railings, with a gap where the landing's stairs begin.
  m.layer = PartLayer::SecondaryBuildings;
  m.Paint(kTrim);
  auto rail = [&](Vec3 a, Vec3 b) {
    Vec3 way = b - a, middle = (a + b) / 2;
    bool alongX = std::fabs(way.x) > std::fabs(way.z);
    float length = way.Length();
    Vec3 size = alongX ? Vec3(length, 0.12f, 0.14f) : Vec3(0.14f, 0.12f, length);
    m.Show(middle + Vec3(0, 1, 0), size, 0.03f);
    m.Show(middle + Vec3(0, 0.5f, 0), alongX ? Vec3(length, 0.06f, 0.06f) : Vec3(0.06f, 0.06f, length),
           0.01f);
    for (float s = 0; s <= length + 0.1f; s += 3)
      m.fine.Box(a + way * (s / length) + Vec3(0, 0.52f, 0), {0.14f, 1.04f, 0.14f}, 0.02f);
    m.Touch(middle + Vec3(0, 0.53f, 0), alongX ? Vec3(length, 1.06f, 0.14f) : Vec3(0.14f, 1.06f, length));
  };
  float neck = -d / 2 + head, x = w / 2 - 0.15f, X = w - 0.15f, z0 = -d / 2 + 0.15f;
  rail({-x, 0, d / 2 - 1}, {-x, 0, neck});
  rail({x, 0, d / 2 - 1}, {x, 0, neck + 12});
  rail({x, 0, neck + 8}, {x, 0, neck});
  rail({-X, 0, neck}, {-x, 0, neck});
  rail({x, 0, neck}, {X, 0, neck});
  rail({-X, 0, neck}, {-X, 0, z0});
  rail({X, 0, neck}, {X, 0, z0});
  rail({-X, 0, z0}, {X, 0, z0});
  // The landing: low enough to climb onto from the water, with steps up to the deck.
  m.layer = PartLayer::Ground;
  m.Paint(kWood);
  m.Between({w / 2, -0.95f, neck + 2}, {w / 2 + 4, -0.6f, neck + 12});
  for (int i = 0; i < 3; ++i) {
    m.Between({w / 2, -0.6f, neck + 8},
              {w / 2 + 1.2f - 0.4f * float(i), -0.45f + 0.15f * float(i), neck + 12});
  }
  m.Paint(kDarkWood);
  for (float z : {neck + 3.0f, neck + 11.0f}) m.Show({w / 2 + 3.6f, -5.6f, z}, {0.4f, 10, 0.4f}, 0);
  // The pavilion before the wheel.
  m.layer = PartLayer::SecondaryBuildings;
  AddIceHut(m, {-w * 0.75f + 0.75f, 0, neck - 5.5f});
  for (float z = d / 2 - 8; z > neck; z -= 16) {
    for (float side : {-x, x}) {
      m.Paint(0x3F5F6B);
      m.Show({side, 1.9f, z}, {0.12f, 2.8f, 0.12f}, 0.02f);
      m.Paint(0xFFF0C8, Surface::Lamp);
      m.fine.Ball({side, 3.4f, z}, {0.22f, 0.22f, 0.22f}, 8);
      m.plain.Ball({side, 3.4f, z}, {0.22f, 0.22f, 0.22f}, 5);
      m.Lamp({side, 3.4f, z}, 0.8f, 4, 1.8f);
    }
  }
  return m.Take(true);
}

// --- the house with the roof terrace: an open hall below, stairs on its right side, a lift on its left -------------------

constexpr float kTerrace = 7;  // metres above the pavement

Part RoofHouse(const BuildingOrder& order) {
  Maker m(PartLayer::SecondaryBuildings);
  float d = order.size.y, left = -order.size.x / 2 + 3, right = order.size.x / 2 - 3, back = -d / 2,
        front = d / 2 - 0.5f;
  uint32_t wall = Rgb(order.wall), accent = Rgb(order.accent);
  constexpr float hall = 3.5f;  // clear height of the hall
  m.Paint(wall);
  m.Between({left, 0, back}, {right, hall, back + 0.4f}, 0.05f);
  m.Between({left, 0, back}, {left + 0.4f, hall, front}, 0.05f);
  m.Between({right - 0.4f, 0, back}, {right, hall, front}, 0.05f);
  m.Paint(accent);
  for (int i = 0; i < 5; ++i) {  // pillars along the open front
    float x = left + 0.3f + (right - left - 0.6f) * float(i) / 4;
    m.Box({x, hall / 2, front - 0.3f}, {0.5f, hall, 0.5f}, 0.05f);
  }
  m.layer = PartLayer::Ground;  // one walks on its top
  m.Paint(wall);
  m.Between({left, hall, back}, {right, kTerrace - 0.02f, front}, 0.12f);
  m.Paint(0xD9A27E, Surface::Pavement, 1);
  m.Show({(left + right) / 2, kTerrace - 0.05f, (back + front) / 2},
         {right - left - 0.3f, 0.1f, front - back - 0.3f}, 0);
  m.Touch({(left + right) / 2, kTerrace - 0.05f, (back + front) / 2}, {right - left, 0.1f, front - back});
  m.layer = PartLayer::SecondaryBuildings;
  for (int i = 0; i < 6; ++i) {
    float x = left + 1.7f + (right - left - 3.4f) * float(i) / 5;
    for (int side = 0; side < 2; ++side) {
      auto place = m.fine.At({side ? -x + left + right : x, 0, side ? back : front}, side ? 180.0f : 0.0f);
      m.fine.Paint(0x7FB2CF, Surface::Glass, m.fine.random.Range(0, 250));
      m.fine.Panel({-0.7f, 4.4f, 0.03f}, {1.4f, 0, 0}, {0, 1.7f, 0}, {0, 0, 1});
      m.fine.Paint(kTrim);
      m.fine.Bar({0, 4.32f, 0.13f}, {1.8f, 0.12f, 0.26f});
      m.fine.Bar({0, 6.15f, 0.07f}, {1.6f, 0.1f, 0.14f});
      for (float edge : {-0.75f, 0.75f}) m.fine.Bar({edge, 5.25f, 0.06f}, {0.1f, 1.8f, 0.12f});
    }
  }
  // Parapets, but for the open front and the ways in.
  m.Paint(kTrim);
  float top = kTerrace + 0.9f, stairsTop = -2.5f;
  m.Between({left, kTerrace, back}, {right, top, back + 0.3f}, 0.05f);
  m.Between({right - 0.3f, kTerrace, stairsTop + 0.1f}, {right, top, front}, 0.05f);
  m.Between({right - 0.3f, kTerrace, back}, {right, top, stairsTop - 3}, 0.05f);
  m.Between({left, kTerrace, back}, {left + 0.3f, top, 1.8f}, 0.05f);
  m.Between({left, kTerrace, 4.2f}, {left + 0.3f, top, front}, 0.05f);
  // Stairs: 35 steps of 20 cm.
  m.layer = PartLayer::Ground;
  m.Paint(kKerb);
  for (int i = 0; i < 35; ++i) {
    float z = 8 - 0.3f * float(i), y = 0.2f * float(i + 1);
    m.Between({right, std::max(0.0f, y - 1), z - 0.3f}, {right + 2.4f, y, z}, 0);
  }
  m.Between({right, kTerrace - 0.5f, stairsTop - 3}, {right + 2.4f, kTerrace, stairsTop}, 0.04f);
  m.layer = PartLayer::SecondaryBuildings;
  m.Paint(accent);
  m.Box({right + 1.2f, (kTerrace - 0.5f) / 2, stairsTop - 2.6f}, {2, kTerrace - 0.5f, 0.4f}, 0.04f);
  m.Box({right + 2.3f, kTerrace + 0.5f, stairsTop - 1.5f}, {0.1f, 1, 3}, 0.02f);
  m.Box({right + 1.2f, kTerrace + 0.5f, stairsTop - 2.95f}, {2.4f, 1, 0.1f}, 0.02f);
  for (int i = 0; i < 12; ++i) {  // the banister
    float z = 7.6f - 0.9f * float(i), y = 0.2f + 0.6f * float(i);
    m.Box({right + 2.35f, y + 0.55f, z}, {0.08f, 1.1f, 0.08f}, 0);
  }
  m.fine.Rod({right + 2.35f, 1.25f, 7.8f}, {right + 2.35f, kTerrace + 1, stairsTop}, 0.06f, 0.06f, 6);
  m.plain.Rod({right + 2.35f, 1.25f, 7.8f}, {right + 2.35f, kTerrace + 1, stairsTop}, 0.06f, 0.06f, 3);
  // The lift's frame; its platform is a thing of its own.
  m.Paint(0x3F7F7A);
  for (float x : {left - 2.55f, left - 0.15f}) {
    for (float z : {1.8f, 4.2f}) m.Box({x, 4.8f, z}, {0.15f, 9.6f, 0.15f}, 0.02f);
  }
  m.Show({left - 1.35f, 9.7f, 3}, {2.7f, 0.2f, 2.7f}, 0.04f);
  // A bar on the terrace, and another one in the hall.
  auto bar = [&](float x, float y, float z) {
    m.Paint(accent);
    m.Box({x, y + 0.5f, z}, {4, 1, 0.7f}, 0.04f);
    m.Paint(0xC98F5E);
    m.Show({x, y + 1.03f, z + 0.1f}, {4.3f, 0.08f, 1}, 0.03f);
    const uint32_t bottles[] = {0x1F9E89, 0xE4572E, 0xFFC531, 0x2E86AB};
    for (int i = 0; i < 9; ++i) {
      m.fine.Paint(bottles[i % 4], Surface::Paint);
      auto place = m.fine.At({x - 1.7f + 0.42f * float(i), y + 1.07f, z - 0.15f}, 0);
      m.fine.Turned({{0.06f, 0}, {0.06f, 0.2f}, {0.025f, 0.28f}, {0.025f, 0.36f}, {0, 0.36f}}, 6);
    }
    m.Paint(0x3F5F6B);
    for (int i = 0; i < 4; ++i) {
      Vec3 stool(x - 1.5f + float(i), y, z + 1);
      m.fine.Rod(stool, stool + Vec3(0, 0.7f, 0), 0.04f, 0.04f, 5);
      auto place = m.fine.At(stool, 0);
      m.fine.Turned({{0.2f, 0.7f}, {0.2f, 0.76f}, {0, 0.78f}}, 10);
    }
  };
  bar(left + 4.5f, kTerrace, back + 1.2f);
  bar(right - 5, 0, back + 1.6f);
  m.Paint(0xFFF0C8, Surface::Lamp, 3);
  for (int i = 0; i < 4; ++i) {
    for (float z : {back + 4, front - 4})
      m.Show({left + 2.5f + 5 * float(i), hall - 0.06f, z}, {1.6f, 0.1f, 0.3f}, 0);
  }
  const uint32_t pictures[] = {0xFFC531, 0x2E86AB, 0xE4572E};
  for (int i = 0; i < 3; ++i) {
    m.Paint(kTrim);
    m.Show({left + 0.43f, 1.9f, back + 3 + 4 * float(i)}, {0.06f, 1.3f, 1.9f}, 0);
    m.Paint(pictures[i]);
    m.Show({left + 0.47f, 1.9f, back + 3 + 4 * float(i)}, {0.04f, 1.1f, 1.7f}, 0);
  }
  m.Paint(0x5FA35B, Surface::Leaf);
  m.Show({right - 2, kTerrace + 0.7f, front - 2}, {1, 0.7f, 1}, 0.2f);
  m.Paint(0x8C4A3B);
  m.Box({right - 2, kTerrace + 0.25f, front - 2}, {1.1f, 0.5f, 1.1f}, 0.04f);
  m.Lamp({left + 3, 3, front - 1}, 0.7f, 4);
  m.Lamp({right - 3, 3, front - 1}, 0.7f, 4);
  return m.Take(true);
}

Part LiftPlatform(const PropOrder&) {  // its top is at 0
  Maker m(PartLayer::Ground);
  m.Paint(0xF3A712);
  m.Box({0, -0.1f, 0}, {2.1f, 0.2f, 2.1f}, 0.04f);
  m.Paint(kDark);
  m.Show({0, 0, 0}, {1.8f, 0.02f, 1.8f}, 0);
  return m.Take(false);
}

// --- playground -------------------------------------------------------------------------------------------------------

// Two grassy ramps and a bridge between them; under it a passage too low to stand in.
Part PlayHill(const BuildingOrder& order) {
  Maker m(PartLayer::Ground);
  float w = order.size.x / 2, z = 2.5f;
  constexpr float low = 1.3f, top = 1.6f;
  m.Paint(0x7DB257, Surface::Grass);
  for (float side : {-1.0f, 1.0f}) {
    // Ramps run along x: the prism is turned by a quarter.
    std::vector<Vec3> points;
    float in = side * 2.5f, out = side * w;
    for (float end : {-z, z}) points.insert(points.end(), {{in, 0, end}, {out, 0, end}, {in, top, end}});
    for (MeshBuilder* b : {&m.fine, &m.plain}) {
      Vec3 slope = Vec3(side * top, w - 2.5f, 0).Normalized();
      b->Quad(b->Point(points[1], slope), b->Point(points[4], slope), b->Point(points[5], slope),
              b->Point(points[2], slope));
      b->Triangle(b->Point(points[0], {0, 0, -1}), b->Point(points[1], {0, 0, -1}),
                  b->Point(points[2], {0, 0, -1}));
      b->Triangle(b->Point(points[3], {0, 0, 1}), b->Point(points[4], {0, 0, 1}),
                  b->Point(points[5], {0, 0, 1}));
    }
    m.part.colliders.push_back(
        {.kind = PartCollider::Kind::Convex, .layer = PartLayer::Ground, .points = points});
  }
  m.Paint(0x6C5BB5);
  m.Between({-2.5f, 0, -z}, {-0.8f, low, z}, 0.03f);
  m.Between({0.8f, 0, -z}, {2.5f, low, z}, 0.03f);
  m.Paint(0xD9573A);
  m.Between({-2.5f, low, -z}, {2.5f, top, z}, 0.03f);
  m.layer = PartLayer::SecondaryBuildings;
  m.Paint(0xFFC531);
  // A play castle on top: picket railings, four towers with pointed roofs, and bunting between them.
  const uint32_t bright[] = {0xE4572E, 0x2E86AB, 0xFFC531, 0x1F9E89};
  for (float side : {-z + 0.06f, z - 0.06f}) {
    m.Touch({0, top + 0.45f, side}, {5, 0.9f, 0.12f});
    m.Paint(kTrim);
    m.Show({0, top + 0.9f, side}, {5, 0.08f, 0.14f});
    for (int i = 0; i < 11; ++i) {
      float x = 0.4f * float(i - 5), y = top + 2.5f + 0.08f * x * x;
      m.fine.Paint(bright[i % 4]);
      m.fine.Box({x, top + 0.45f, side}, {0.22f, 0.85f, 0.06f}, 0);
      m.fine.Sheet({x - 0.19f, y, side}, {x + 0.19f, y, side}, {x, y - 0.36f, side}, {x, y - 0.36f, side});
    }
    for (float x : {-2.4f, 2.4f}) {
      for (MeshBuilder* b : {&m.fine, &m.plain}) {
        auto place = b->At({x, 0, side}, 0);
        b->Paint(kTrim);
        b->Turned({{0.22f, 0}, {0.22f, top + 2.6f}, {0.45f, top + 2.9f}}, 8);
        b->Paint(bright[(x > 0) + 2 * (side > 0)], Surface::Paint);
        b->Turned({{0.62f, top + 2.9f}, {0, top + 4.2f}}, 8);
      }
    }
    // The passage is a monster's mouth, with teeth and eyes.
    auto face = m.fine.At({0, 0, side > 0 ? z : -z}, side > 0 ? 0.0f : 180.0f);
    for (float x : {-1.55f, 1.55f}) {
      m.fine.Paint(kTrim);
      m.fine.Ball({x, 0.85f, 0}, {0.42f, 0.42f, 0.1f}, 10);
      m.fine.Paint(kDark);
      m.fine.Ball({x * 0.93f, 0.82f, 0.07f}, {0.18f, 0.18f, 0.06f}, 8);
    }
    m.fine.Paint(kTrim);
    for (float x : {-0.6f, -0.2f, 0.2f, 0.6f})
      m.fine.Box({x, low + 0.08f, 0.03f}, {0.05f, 0.3f, 0.06f}, 0, {7, 1});
  }
  return m.Take(false);
}

// Too steep in front, easy from behind.
Part ClimbingRock(const BuildingOrder& order) {
  Maker m(PartLayer::Ground);
  float w = order.size.x / 2, d = order.size.y / 2;
  m.Paint(0x9C8F82);
  m.Prism({{-d, -0.1f}, {d, -0.1f}, {d - 2.6f, 4}, {d - 4.4f, 4.1f}}, -w, w);
  m.Paint(0xB3A698);
  m.Prism({{-d + 2, -0.1f}, {d - 0.6f, -0.1f}, {d - 2.2f, 2.4f}, {d - 4, 2.7f}}, -w - 1.4f, -w);
  // Boulders break its straight edges.
  for (int i = 0; i < 14; ++i) {
    float t = float(i / 2) / 6, side = i & 1 ? w - 0.3f : -w + 0.1f,
          height = 3.7f * std::min(t * 1.4f, 1.0f) * (t > 0.9f ? 0.4f : 1);
    m.Paint(i % 3 ? 0x9C8F82 : 0xB3A698);
    Vec3 at(side, height * 0.4f, engine::Lerp(-d + 1.4f, d - 1.4f, t)),
        radii(0.7f, 0.5f + height * 0.6f, 1.2f);
    m.fine.Blob(at, radii, 1, 0.18f, 1);
    m.plain.Blob(at, radii, 0, 0.18f, 1);
  }
  const uint32_t grips[] = {0xE4572E, 0xFFC531, 0x2E86AB, 0x1F9E89};
  for (int i = 0; i < 18; ++i) {
    float t = 0.1f + 0.8f * m.fine.random.Value(), x = m.fine.random.Range(-w + 0.4f, w - 0.4f);
    m.fine.Paint(grips[i % 4]);
    m.fine.Blob({x, 4 * t, d - 2.6f * t}, {0.16f, 0.12f, 0.12f}, 0, 0.2f, 1);
  }
  return m.Take(false);
}

Part Swings(const PropOrder&) {
  Maker m(PartLayer::Props);
  m.Paint(0xE4572E);
  for (float x : {-2.2f, 2.2f}) {
    for (float z : {-0.9f, 0.9f}) {
      m.fine.Rod({x, 0, z}, {x, 2.6f, 0}, 0.07f, 0.07f, 6);
      m.plain.Rod({x, 0, z}, {x, 2.6f, 0}, 0.07f, 0.07f, 3);
    }
    m.Touch({x, 1.2f, 0}, {0.2f, 2.4f, 1.6f});
  }
  m.Show({0, 2.6f, 0}, {4.8f, 0.12f, 0.12f}, 0.03f);
  for (float x : {-1.0f, 1.0f}) {
    m.Paint(0x5E6B78);
    for (float side : {-0.25f, 0.25f})
      m.fine.Rod({x + side, 0.5f, 0}, {x + side, 2.6f, 0}, 0.015f, 0.015f, 3);
    m.Paint(0xFFC531);
    m.Show({x, 0.5f, 0}, {0.6f, 0.06f, 0.25f}, 0.02f);
  }
  return m.Take(false);
}

Part Slide(const PropOrder&) {
  Maker m(PartLayer::Ground);
  m.Paint(0x2E86AB);
  m.Box({0, 0.9f, -1.6f}, {1.2f, 1.8f, 1.2f}, 0.04f);
  m.Paint(0xFFC531);
  m.Prism({{-1, 0}, {2.2f, 0}, {2.2f, 0.15f}, {-1, 1.8f}}, -0.45f, 0.45f);
  for (int i = 0; i < 6; ++i)
    m.Box({0, 0.15f + 0.15f * float(i), -2.2f - 0.3f * float(5 - i) - 0.15f},
          {0.9f, 0.3f + 0.3f * float(i), 0.3f}, 0.02f);
  m.layer = PartLayer::Props;
  m.Paint(0xE4572E);
  for (float x : {-0.55f, 0.55f}) {
    m.Box({x, 2.3f, -1.6f}, {0.08f, 1, 1.2f}, 0.02f);
    m.fine.Tube({{x * 0.85f, 2, -1}, {x * 0.85f, 0.45f, 1.9f}, {x * 0.85f, 0.3f, 2.3f}}, {0.09f}, 6);
    m.fine.Tube({{x * 0.85f, 2.6f, -2.2f}, {x * 0.85f, 1, -3.9f}, {x * 0.85f, 0, -3.95f}}, {0.04f}, 5);
    for (float z : {-2.15f, -1.05f}) m.fine.Rod({x, 2.8f, z}, {x, 3.8f, z}, 0.05f, 0.05f, 5);
  }
  m.Paint(0x1F9E89, Surface::Paint);
  for (MeshBuilder* b : {&m.fine, &m.plain}) b->Box({0, 4.2f, -1.6f}, {1.7f, 0.8f, 1.7f}, 0, {0.05f, 0.05f});
  return m.Take(false);
}

Part SkateRamps(const BuildingOrder& order) {
  Maker m(PartLayer::Ground);
  m.part.isOpen = true;
  float w = order.size.x / 2, d = order.size.y / 2;
  m.Paint(0xC9BFAE);
  m.Prism({{-d + 0.5f, 0}, {-d + 5.5f, 0}, {-d + 2, 1.6f}, {-d + 0.5f, 1.6f}}, -w + 2, w - 2);
  m.Prism({{d - 0.5f, 0}, {d - 5.5f, 0}, {d - 2, 1.6f}, {d - 0.5f, 1.6f}}, -w + 2, -1);
  m.Paint(0x2E86AB);
  m.Prism({{-2.4f, 0}, {-0.8f, 0.7f}, {0.8f, 0.7f}, {2.4f, 0}}, 2, 6);
  m.Paint(0xFFC531);
  m.Box({-4, 0.45f, 0}, {5, 0.08f, 0.08f}, 0.01f);
  for (float x : {-6.2f, -1.8f}) m.Show({x, 0.22f, 0}, {0.08f, 0.44f, 0.08f}, 0);
  return m.Take(false);
}

Part Fountain(const BuildingOrder&) {
  Maker m(PartLayer::SecondaryBuildings);
  for (MeshBuilder* b : {&m.fine, &m.plain}) {
    int n = b == &m.fine ? 28 : 10;
    b->Paint(kTrim);
    b->Turned({{3.4f, 0}, {3.4f, 0.5f}, {3.3f, 0.56f}, {2.95f, 0.56f}, {2.9f, 0.2f}}, n);
    b->Paint(0x4FC3C7, Surface::Glass, 254);
    b->Turned({{2.95f, 0.42f}, {0, 0.42f}}, n);
    b->Paint(kTrim);
    b->Turned({{0.45f, 0.2f}, {0.3f, 1.3f}, {1.3f, 1.6f}, {1.35f, 1.72f}, {0, 1.72f}}, n);
    b->Turned({{0.18f, 1.7f}, {0.14f, 2.5f}, {0.55f, 2.7f}, {0, 2.8f}}, n / 2);
    b->Paint(0xF5FBFA, Surface::Glass, 254);
    for (int i = 0; i < 8; ++i) {
      float a = float(i) * engine::kPi / 4;
      Vec3 out(std::cos(a), 0, std::sin(a));
      if (b == &m.fine)
        b->Tube({out * 0.2f + Vec3(0, 2.7f, 0), out * 0.8f + Vec3(0, 3.1f, 0), out * 1.5f + Vec3(0, 2.5f, 0),
                 out * 1.9f + Vec3(0, 0.45f, 0)},
                {0.04f, 0.05f, 0.05f, 0.03f}, 5, false);
    }
  }
  m.part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                              .layer = m.layer,
                              .pose = {{0, 0.28f, 0}, {}},
                              .size = {6.8f, 0.56f, 6.8f}});
  m.part.colliders.push_back({.kind = PartCollider::Kind::Capsule,
                              .layer = m.layer,
                              .pose = {{0, 1.4f, 0}, {}},
                              .size = {1.2f, 2.8f, 1.2f}});
  return m.Take(false);
}

WORLD_PROP("Balustrade", Balustrade, 1);
WORLD_PROP("BeachSteps", BeachSteps, 1);
WORLD_PROP("LiftPlatform", LiftPlatform, 1);
WORLD_PROP("BulbString", BulbString, 1);
WORLD_PROP("SailBoat", SailBoat, 4);
WORLD_PROP("VolleyballNet", VolleyballNet, 1);
WORLD_PROP("SandCastle", SandCastle, 1);
WORLD_PROP("Swings", Swings, 1);
WORLD_PROP("Slide", Slide, 1);
WORLD_PROP("SurfRack", SurfRack, 1);
WORLD_BUILDING("Lighthouse", Lighthouse);
WORLD_BUILDING("Pier", Pier);
WORLD_BUILDING("RoofHouse", RoofHouse);
WORLD_BUILDING("PlayHill", PlayHill);
WORLD_BUILDING("ClimbingRock", ClimbingRock);
WORLD_BUILDING("SkateRamps", SkateRamps);
WORLD_BUILDING("Fountain", Fountain);

}  // namespace
}  // namespace world
