// The playground, its skate ramps and the fountain.

#include "game/world/city/landmarks/maker.h"

namespace world::landmarks {
namespace {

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

// It falls over: between its feet a car would be wedged for good.
Part Swings(const PropOrder&) {
  Maker m(PartLayer::Props);
  m.part.breaksAs = "wire";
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
    b->Paint(0xF5FBFA, Surface::Skin);
    b->Turned({{2.05f, 0.43f}, {1.8f, 0.43f}}, n);  // foam where the jets come down
    if (b == &m.plain) continue;
    constexpr int kJets = 12, kSteps = 7;
    for (int i = 0; i < kJets; ++i) {
      float angle = 2 * engine::kPi * float(i) / kJets;
      std::vector<Vec3> jet;
      std::vector<float> widths;
      for (int step = 0; step <= kSteps; ++step) {
        float part = float(step) / kSteps, out = engine::Lerp(0.2f, 1.92f, part);
        float height = 3.1f - 1.8f * (out - 0.7f) * (out - 0.7f);
        jet.emplace_back(std::cos(angle) * out, height, std::sin(angle) * out);
        widths.push_back(engine::Lerp(0.016f, 0.034f, part));
      }
      b->Tube(jet, widths, 4, false);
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

WORLD_PROP("Swings", Swings, 1);
WORLD_PROP("Slide", Slide, 1);
WORLD_BUILDING("PlayHill", PlayHill);
WORLD_BUILDING("ClimbingRock", ClimbingRock);
WORLD_BUILDING("SkateRamps", SkateRamps);
WORLD_BUILDING("Fountain", Fountain);

}  // namespace
}  // namespace world::landmarks
