// The house with the roof terrace: an open hall below, stairs on its right side, a lift on its left.

#include "game/world/city/landmarks/maker.h"

namespace world::landmarks {
namespace {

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
  // The wall beside them in one piece: whoever brushes along it would catch on the seam of the floors.
  m.Touch({right, kTerrace / 2, (front + stairsTop) / 2}, {0.1f, kTerrace, front - stairsTop});
  for (int i = 0; i < 12; ++i) {  // the banister
    float z = 7.6f - 0.9f * float(i), y = 0.2f + 0.6f * float(i);
    m.Box({right + 2.35f, y + 0.55f, z}, {0.08f, 1.1f, 0.08f}, 0);
    m.Touch({right + 2.35f, y + 0.7f, z - 0.45f}, {0.08f, 1.4f, 0.9f});  // or one slips between the posts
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
    for (float z : {back + 4, front - 4}) {
      const float x = left + 2.5f + 5 * float(i);
      m.Show({x, hall - 0.06f, z}, {1.6f, 0.1f, 0.3f}, 0);
      m.part.lights.push_back({{x, hall - 0.5f, z}, Color::Hex(0xFFDEAC), 0.6f, 5});
    }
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

WORLD_PROP("LiftPlatform", LiftPlatform, 1);
WORLD_BUILDING("RoofHouse", RoofHouse);

}  // namespace
}  // namespace world::landmarks
