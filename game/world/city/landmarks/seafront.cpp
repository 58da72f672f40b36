// The promenade's edge (z points to the sea, pieces are 4 m wide) and what stands on the beach.

#include "game/world/city/landmarks/maker.h"

namespace world::landmarks {
namespace {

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

// Coloured bulbs between two lamps, 18 m apart along x; they hang above the camera that follows a van.
Part BulbString(const PropOrder&) {
  Part part;
  const uint32_t colors[] = {0xFFD98A, 0xFF8FA8, 0x8FE3E8, 0xFFB347};
  auto at = [](float t) { return Vec3((t - 0.5f) * 18, 5.1f - 1.6f * t * (1 - t), 0); };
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
  part.lights.push_back({{0, 4.5f, 0}, Color::Hex(0xFFB39A), 0.3f, 5.5f});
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

WORLD_PROP("Balustrade", Balustrade, 1);
WORLD_PROP("BeachSteps", BeachSteps, 1);
WORLD_PROP("BulbString", BulbString, 1);
WORLD_PROP("SailBoat", SailBoat, 4);
WORLD_PROP("VolleyballNet", VolleyballNet, 1);
WORLD_PROP("SandCastle", SandCastle, 1);
WORLD_PROP("SurfRack", SurfRack, 1);
WORLD_BUILDING("Lighthouse", Lighthouse);

}  // namespace
}  // namespace world::landmarks
