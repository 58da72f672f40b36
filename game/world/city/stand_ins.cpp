// Plain houses and props for kinds that have no recipe of their own yet.

#include "engine/model/mesh_builder.h"
#include "game/world/city/parts.h"

namespace world {

using engine::MeshBuilder;
using engine::Surface;

namespace {

constexpr uint32_t kTrim = 0xF7F3E8, kDark = 0x3A4256, kStone = 0xC9BFAE;

uint32_t Rgb(Color c) {
  auto part = [](float v) { return uint32_t(engine::Clamp01(v) * 255 + 0.5f); };
  return part(c.r) << 16 | part(c.g) << 8 | part(c.b);
}

float HeightOf(const BuildingOrder& order) { return 4.1f + float(order.floors - 1) * 3.2f + 0.4f; }

void Window(MeshBuilder& b, float x, float y, float w, float h, int level) {
  b.Paint(0x7FB2CF, Surface::Glass, b.random.Range(0, 250));
  b.Panel({x - w / 2, y, 0.03f}, {w, 0, 0}, {0, h, 0}, {0, 0, 1});
  if (level > 0) return;
  b.Paint(kTrim);
  for (float side : {-1.0f, 1.0f}) b.Bar({x + side * (w / 2 + 0.05f), y + h / 2, 0.06f}, {0.1f, h + 0.2f, 0.12f});
  b.Bar({x, y + h + 0.05f, 0.07f}, {w + 0.1f, 0.1f, 0.14f});
  b.Bar({x, y - 0.06f, 0.13f}, {w + 0.36f, 0.12f, 0.26f});
  b.Bar({x, y + h / 2, 0.05f}, {0.06f, h, 0.05f});
}

void HouseLevel(MeshBuilder& b, const BuildingOrder& order, int level) {
  float w = order.size.x, d = order.size.y, h = HeightOf(order);
  uint32_t wall = Rgb(order.wall), accent = Rgb(order.accent), roof = Rgb(order.roof);
  bool shop = order.kind == "Shop", pitched = order.kind == "TownHouse" || order.kind == "Villa";
  if (level == 2) {
    b.Paint(wall, Surface::FarWindows, b.random.Range(0, 255));
    b.Box({0, h / 2, 0}, {w, h, d}, 0);
    b.Paint(pitched ? roof : 0xD9CDB8);
    b.Box({0, h + (pitched ? 1.2f : 0.3f), 0}, {w + 0.4f, pitched ? 2.4f : 0.6f, d + 0.4f}, 0,
          pitched ? Vec2(0.55f, 0.55f) : Vec2(1, 1));
    return;
  }
  b.Paint(wall);
  b.Box({0, h / 2, 0}, {w, h, d}, 0.16f);
  b.Paint(shop ? accent : kStone);
  b.Box({0, 0.35f, 0}, {w + 0.2f, 0.9f, d + 0.2f}, 0.06f);
  for (int side = 0; side < 4; ++side) {
    if (!(order.openSides >> side & 1)) continue;
    float length = side & 1 ? d : w, out = side & 1 ? w / 2 : d / 2;
    auto place = b.At(Quat::Yaw(float(side) * 90) * Vec3(0, 0, out), float(side) * 90);
    int count = std::max(2, int(length / 2.8f));
    float step = (length - 0.8f) / float(count);
    for (int floor = 0; floor < order.floors; ++floor) {
      for (int i = 0; i < count; ++i) {
        float x = -length / 2 + 0.4f + step * (float(i) + 0.5f);
        if (floor > 0) {
          Window(b, x, 4.1f + float(floor - 1) * 3.2f + 0.75f, 1.2f, 1.7f, level);
        } else if (side == 0 && i == count / 2) {
          b.Paint(accent);
          b.Box({x, 1.25f, 0.1f}, {1.3f, 2.5f, 0.2f}, 0.04f);
        } else if (shop) {
          b.Paint(0x7FB2CF, Surface::ShopGlass, b.random.Range(0, 255));
          b.Panel({x - step * 0.44f, 0.8f, 0.13f}, {step * 0.88f, 0, 0}, {0, 2.1f, 0}, {0, 0, 1});
        } else {
          Window(b, x, 1.2f, 1.2f, 1.8f, level);
        }
      }
    }
    if (shop && side == 0) {
      b.Paint(accent);
      b.Box({0, 3.62f, 0.16f}, {length - 0.5f, 0.95f, 0.26f}, 0.06f);
      b.Box({0, 3.0f, 0.85f}, {length - 0.7f, 0.12f, 1.6f}, 0.03f);
    }
    if (!order.sign.empty() && side == 0 && level == 0) {
      auto sign = b.At({0, 3.36f, 0.38f}, 0);
      b.Paint(Rgb(order.neon), Surface::Neon);
      b.Letters(order.sign, 0.55f, 0.05f);
    }
  }
  b.Paint(kTrim);
  b.Box({0, h, 0}, {w + 0.6f, 0.4f, d + 0.6f}, 0.1f);
  if (pitched) {
    b.Paint(roof);
    b.Box({0, h + 1.5f, 0}, {w + 0.6f, 2.6f, d + 0.6f}, 0.14f, {0.5f, 0.5f});
  } else {
    b.Paint(0xD9CDB8);
    b.Box({0, h + 0.2f, 0}, {w, 0.2f, d}, 0.02f);
    b.Paint(0xB9D3C2);
    b.Box({w * 0.2f, h + 1.1f, -d * 0.15f}, {2.4f, 1.8f, 2.6f}, 0.08f);
  }
}

Part House(const BuildingOrder& order) {
  Part part;
  for (int level = order.farOnly ? 2 : 0; level < Part::kLevels; ++level) {
    MeshBuilder b(order.seed);
    HouseLevel(b, order, level);
    part.levels[level] = b.Take();
  }
  float h = HeightOf(order);
  bool big = order.floors >= 6 || order.size.x > 24;
  part.colliders.push_back({.layer = big ? PartLayer::ImportantBuildings : PartLayer::SecondaryBuildings,
                            .pose = {{0, h / 2, 0}, {}},
                            .size = {order.size.x, h, order.size.y}});
  if (order.kind == "Shop") {
    part.lights.push_back({{0, 1.5f, order.size.y / 2 + 1.5f}, Color::Hex(0xFFA850), 0.6f, order.size.x / 4});
  }
  return part;
}

[[maybe_unused]] const bool kHouses = [] {
  for (const char* kind : {"TownHouse", "Shop", "Villa", "Flats", "Tower", "Warehouse", "Hotel", "Motel", "CarShop",
                           "PoliceStation", "Prison", "Hospital", "Pizzeria", "Garage", "ArcadeHall", "School"}) {
    Recipes::AddStandIn(kind, House);
  }
  return true;
}();

// --- props ----------------------------------------------------------------------------------------------------------

PartCollider Post(float radius, float height) {
  return {.kind = PartCollider::Kind::Capsule,
          .layer = PartLayer::Props,
          .pose = {{0, height / 2, 0}, {}},
          .size = {radius * 2, height, radius * 2}};
}

Part Tree(const PropOrder& order) {
  Part part;
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b(uint64_t(order.variant) + 5);
    b.Paint(0x8A6244);
    if (level < 2) b.Capsule({0, 0, 0}, {0.1f, 2.8f, 0.05f}, 0.2f, 0.13f, level ? 5 : 8);
    const uint32_t leaves[] = {0x5FA35B, 0x79B552, 0x4C9468};
    const float balls[4][6] = {{0, 4.5f, 0, 1.75f, 1.5f, 1.75f},
                               {1.0f, 3.8f, 0.35f, 1.2f, 1.0f, 1.2f},
                               {-1.0f, 3.8f, -0.3f, 1.25f, 1.0f, 1.2f},
                               {0, 5.5f, 0.1f, 1.1f, 0.95f, 1.1f}};
    for (int i = 0; i < (level == 2 ? 1 : 4); ++i) {
      const float* q = balls[i];
      b.Paint(leaves[(order.variant + i) % 3], Surface::Leaf);
      float grow = level == 2 ? 1.25f : 1;
      b.Blob({q[0], q[1], q[2]}, {q[3] * grow, q[4] * grow, q[5] * grow}, level == 0 ? 2 : level == 1 ? 1 : 0, 0.09f, 0.45f);
    }
    part.levels[level] = b.Take();
  }
  part.colliders.push_back(Post(0.22f, 3));
  return part;
}

Part Palm(const PropOrder& order) {
  Part part;
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b(uint64_t(order.variant) + 9);
    Vec3 p;
    std::vector<Vec3> path{p};
    for (int i = 0; i < 9; ++i) path.push_back(p = p + Vec3(0.05f + 0.022f * float(i), 0.72f, 0));
    b.Paint(0xA67B55);
    b.Tube(path, {0.2f, 0.19f, 0.18f, 0.17f, 0.16f, 0.15f, 0.14f, 0.13f, 0.13f, 0.12f}, level == 0 ? 8 : 4, false);
    int leaves = level == 0 ? 11 : 7;
    for (int i = 0; i < leaves; ++i) {
      float angle = float(i) * 2 * engine::kPi / float(leaves) + 0.2f * float(i % 3);
      b.Paint(i % 2 ? 0x62A352 : 0x478B52, Surface::Leaf);
      b.Leaf(p, {std::cos(angle), 0, std::sin(angle)}, 2.9f + 0.35f * float(i % 2), 0.9f, i % 2 ? 1.0f : 0.5f, 1.9f,
             level == 0 ? 8 : level == 1 ? 4 : 2, level == 0);
    }
    part.levels[level] = b.Take();
  }
  part.colliders.push_back(Post(0.2f, 6));
  return part;
}

Part StreetLamp(const PropOrder&) {
  Part part;
  for (int level = 0; level < 2; ++level) {
    MeshBuilder b;
    int n = level ? 5 : 10;
    b.Paint(0x3F5F6B);
    b.Turned({{0.17f, 0}, {0.17f, 0.3f}, {0.12f, 0.42f}, {0.075f, 0.55f}, {0.055f, 4.7f}}, n);
    b.Capsule({0, 4.7f, 0}, {0, 5.1f, 0.35f}, 0.05f, 0.045f, n);
    b.Capsule({0, 5.1f, 0.35f}, {0, 5.2f, 1.15f}, 0.045f, 0.04f, n);
    b.Box({0, 5.2f, 1.35f}, {0.42f, 0.17f, 0.85f}, 0.05f);
    b.Paint(0xFFF0C8, Surface::Lamp);
    b.Box({0, 5.1f, 1.38f}, {0.3f, 0.09f, 0.64f}, 0.03f);
    part.levels[level] = b.Take();
  }
  MeshBuilder b;
  b.Paint(0x3F5F6B);
  b.Box({0, 2.6f, 0}, {0.14f, 5.2f, 0.14f}, 0);
  b.Box({0, 5.2f, 0.9f}, {0.3f, 0.2f, 1.7f}, 0);
  part.levels[2] = b.Take();
  part.colliders.push_back(Post(0.12f, 5));
  part.lights.push_back({{0, 5.1f, 1.38f}, Color::Hex(0xFFDEAC), 1, 5.2f});
  part.glows.push_back({{0, 5.05f, 1.38f}, Color::Hex(0xFFC478), 0.55f, 3.4f, true});
  return part;
}

// Simple solids: a colour, a box, and what one bumps into.
Part Boxes(std::initializer_list<std::tuple<uint32_t, Vec3, Vec3>> boxes, Vec3 collider) {
  Part part;
  MeshBuilder b;
  for (const auto& [color, center, size] : boxes) {
    b.Paint(color);
    b.Box(center, size, 0.03f);
  }
  part.levels[0] = b.Take();
  part.levels[1] = part.levels[0];
  if (collider.y > 0) {
    part.colliders.push_back({.layer = PartLayer::Props, .pose = {{0, collider.y / 2, 0}, {}}, .size = collider});
  }
  return part;
}

Part Bench(const PropOrder&) {
  return Boxes({{0x3F7F7A, {-0.75f, 0.22f, 0}, {0.08f, 0.44f, 0.5f}},
                {0x3F7F7A, {0.75f, 0.22f, 0}, {0.08f, 0.44f, 0.5f}},
                {0xC98F5E, {0, 0.46f, 0}, {1.8f, 0.06f, 0.5f}},
                {0xC98F5E, {0, 0.75f, -0.27f}, {1.8f, 0.35f, 0.05f}}},
               {1.8f, 0.5f, 0.5f});
}
Part Bin(const PropOrder&) {
  return Boxes({{0x3F7F7A, {0, 0.45f, 0}, {0.5f, 0.9f, 0.5f}}, {kDark, {0, 0.95f, 0}, {0.54f, 0.1f, 0.54f}}},
               {0.5f, 1, 0.5f});
}
Part Planter(const PropOrder&) {
  return Boxes({{kStone, {0, 0.28f, 0}, {1.7f, 0.56f, 0.62f}}, {0x5FA35B, {0, 0.66f, 0}, {1.5f, 0.3f, 0.42f}}},
               {1.7f, 0.7f, 0.62f});
}
Part Hydrant(const PropOrder&) {
  return Boxes({{0xE4572E, {0, 0.35f, 0}, {0.26f, 0.7f, 0.26f}}, {0xE4572E, {0, 0.5f, 0}, {0.5f, 0.14f, 0.14f}}},
               {0.3f, 0.75f, 0.3f});
}
Part Dumpster(const PropOrder&) {
  return Boxes({{0x3F7F7A, {0, 0.65f, 0}, {2, 1.1f, 1.1f}}, {kDark, {0, 1.25f, 0}, {2.1f, 0.12f, 1.2f}}},
               {2, 1.3f, 1.1f});
}
Part Crate(const PropOrder&) {
  Part part = Boxes({{0xB07A4E, {0, 0.4f, 0}, {0.8f, 0.8f, 0.8f}}}, {0.8f, 0.8f, 0.8f});
  part.colliders[0].layer = PartLayer::Dynamics;
  part.mass = 20;
  return part;
}
Part Hedge(const PropOrder&) {
  Part part;
  MeshBuilder b;
  b.Paint(0x5FA35B, Surface::Leaf);
  b.Box({0, 0.6f, 0}, {4, 1.2f, 0.9f}, 0.15f);
  part.levels[0] = part.levels[1] = part.levels[2] = b.Take();
  part.colliders.push_back({.layer = PartLayer::Props, .pose = {{0, 0.6f, 0}, {}}, .size = {4, 1.2f, 0.9f}});
  return part;
}
Part Fence(const PropOrder&) {
  Part part = Boxes({{0x5E6B78, {0, 1.9f, 0}, {4, 0.08f, 0.08f}},
                     {0x5E6B78, {0, 0.2f, 0}, {4, 0.08f, 0.08f}},
                     {0x5E6B78, {-2, 1, 0}, {0.12f, 2, 0.12f}},
                     {0x5E6B78, {2, 1, 0}, {0.12f, 2, 0.12f}}},
                    {4, 2, 0.12f});
  MeshBuilder b;
  b.Paint(0x5E6B78);
  for (int i = 1; i < 16; ++i) b.Bar({-2 + 0.25f * float(i), 1.05f, 0}, {0.04f, 1.7f, 0.04f});
  part.levels[0].Append(b.Take());
  return part;
}
Part Parasol(const PropOrder& order) {
  const uint32_t colors[] = {0xE4572E, 0x2E86AB, 0xFFC531, 0x1F9E89};
  Part part;
  MeshBuilder b;
  b.Paint(kTrim);
  b.Rod({0, 0, 0}, {0, 2.4f, 0}, 0.035f, 0.035f);
  for (int i = 0; i < 8; ++i) {
    b.Paint(i & 1 ? colors[order.variant % 4] : kTrim);
    b.Turned({{1.6f, 2.05f}, {0, 2.65f}}, 1, false, float(i) * 45, float(i) * 45 + 45);
  }
  b.Paint(kTrim);
  b.Box({-1.7f, 0.3f, 0}, {0.75f, 0.1f, 1.9f}, 0.04f);
  part.levels[0] = part.levels[1] = b.Take();
  b.Paint(colors[order.variant % 4]);
  b.Turned({{1.6f, 2.05f}, {0, 2.65f}}, 6);
  part.levels[2] = b.Take();
  part.colliders.push_back(Post(0.05f, 2.5f));
  return part;
}

Part ParkedCar(const PropOrder&) {
  Part part;
  constexpr float length = 3.75f, width = 1.74f, cabin = 2.25f, tall = 0.66f, front = 0.62f, back = 0.42f;
  for (int level = 0; level < 3; ++level) {
    MeshBuilder b;
    int fine = level == 0 ? 3 : 1;
    auto body = [](Vec3 p) {
      float t = p.z / (length / 2);
      p.x *= 1 - 0.13f * t * t * t * t - 0.03f * t * t;
      if (p.y > 0) p.y -= t > 0.25f ? 0.10f * (t - 0.25f) / 0.75f : 0;
      p.x *= 1 - 0.05f * std::max(0.0f, p.y / 0.32f);
      return p;
    };
    auto shrink = [](Vec3 p) {
      float t = p.y / tall + 0.5f;
      p.x *= 1 - 0.17f * t;
      p.z -= (p.z > 0 ? front : back) * t * (p.z / (cabin / 2));
      return p;
    };
    b.PaintWithTint();
    if (level == 2) {
      b.Box({0, 0.7f, 0}, {width, 0.8f, length}, 0);
      b.Paint(0x53718C, Surface::Glass, 255);
      b.Box({0, 1.35f, -0.2f}, {width * 0.85f, 0.6f, cabin * 0.8f}, 0);
      part.levels[2] = b.Take();
      continue;
    }
    b.RoundBox({0, 0.74f, 0}, {width, 0.66f, length}, 0.24f, fine, body);
    b.RoundBox({0, 0.98f + tall - 0.02f, -0.3f}, {width * 0.79f, 0.13f, cabin - front - back + 0.06f}, 0.06f, 1);
    b.Paint(0x333B4C);
    b.RoundBox({0, 0.46f, 0}, {width * 0.95f, 0.3f, length * 0.96f}, 0.1f, 1, body);
    b.Paint(0x53718C, Surface::Glass, 255);
    b.RoundBox({0, 0.98f + tall / 2, -0.2f}, {width * 0.9f, tall, cabin}, 0.16f, fine, shrink);
    for (float side : {-1.0f, 1.0f}) {
      b.PaintWithTint();
      float low = width * 0.45f - 0.02f, high = low * 0.83f, top = 0.98f + tall - 0.05f, middle = -0.2f;
      b.Rod({side * low, 1, middle + cabin / 2 - 0.06f}, {side * high, top, middle + cabin / 2 - front - 0.04f}, 0.05f, 0.05f, 4);
      b.Rod({side * low, 1, middle - cabin / 2 + 0.08f}, {side * high, top, middle - cabin / 2 + back + 0.05f}, 0.07f, 0.06f, 4);
      b.Rod({side * low, 1, middle - 0.1f}, {side * high, top, middle - 0.1f}, 0.045f, 0.045f, 4);
      for (float z : {-1.16f, 1.16f}) {
        auto wheel = b.At({side * (width / 2 - 0.13f), 0.37f, z}, Quat::FromEuler(0, 0, -90 * side));
        int n = level == 0 ? 16 : 8;
        b.Paint(0x2E3442);
        b.Turned({{0.25f, -0.1f}, {0.375f, -0.02f}, {0.375f, 0.11f}, {0.25f, 0.185f}}, n, true);
        b.Paint(0xD8D5D2, Surface::Paint);
        b.Turned({{0.25f, 0.17f}, {0, 0.19f}}, n);
      }
      b.Paint(0xFFF3D0, Surface::Lamp, 4);
      b.Ball({side * 0.58f, 0.8f, length / 2 - 0.085f}, {0.17f, 0.13f, 0.09f}, level == 0 ? 8 : 5);
      b.Paint(0xE23D3D, Surface::Lamp, 4);
      b.Box({side * 0.64f, 0.83f, -length / 2 + 0.075f}, {0.26f, 0.16f, 0.12f}, 0.03f);
    }
    b.Paint(0xE3DACA);
    for (float end : {-1.0f, 1.0f}) b.RoundBox({0, 0.47f, end * (length / 2 - 0.06f)}, {width * 0.86f, 0.16f, 0.2f}, 0.07f, 1);
    part.levels[level] = b.Take();
  }
  part.colliders.push_back({.layer = PartLayer::Props, .pose = {{0, 0.65f, 0}, {}}, .size = {width, 0.9f, length}});
  part.colliders.push_back({.layer = PartLayer::Props, .pose = {{0, 1.3f, -0.25f}, {}}, .size = {1.35f, 0.7f, 1.5f}});
  return part;
}
Part FlagPole(const PropOrder& order) {
  const uint32_t colors[] = {0x2E86AB, 0xFFC531, 0xE4572E};
  Part part;
  MeshBuilder b;
  b.Paint(kTrim);
  b.Turned({{0.2f, 0}, {0.2f, 0.15f}, {0.06f, 0.2f}, {0.04f, 6.5f}, {0, 6.55f}}, 8);
  b.Paint(colors[order.variant % 3]);
  b.Sheet({0.05f, 6.3f, 0}, {0.95f, 6.2f, 0.12f}, {0.95f, 3.9f, 0.02f}, {0.05f, 4, 0});
  part.levels[0] = part.levels[1] = b.Take();
  part.colliders.push_back(Post(0.08f, 6.5f));
  return part;
}

Part CafeTable(const PropOrder& order) {
  Part part = Parasol(order);
  MeshBuilder b;
  b.Paint(kTrim);
  b.Turned({{0, 0.72f}, {0.45f, 0.72f}, {0.47f, 0.76f}, {0.45f, 0.79f}, {0, 0.79f}}, 14);
  b.Paint(0x1F9E89);
  for (int i = 0; i < 3; ++i) {
    auto place = b.At(Quat::Yaw(float(i) * 120) * Vec3(0, 0, 0.85f), float(i) * 120);
    b.Box({0, 0.45f, 0}, {0.44f, 0.07f, 0.42f}, 0.03f);
    b.Box({0, 0.75f, 0.2f}, {0.42f, 0.36f, 0.06f}, 0.03f);
    b.Box({0, 0.22f, 0}, {0.1f, 0.44f, 0.1f}, 0.01f);
  }
  part.levels[0] = part.levels[1] = b.Take();
  part.colliders = {{.layer = PartLayer::Props, .pose = {{0, 0.4f, 0}, {}}, .size = {0.9f, 0.8f, 0.9f}}};
  return part;
}
Part LifeguardTower(const PropOrder&) {
  Part part = Boxes({{0xE4572E, {0, 2.4f, 0}, {2.6f, 0.2f, 2.4f}},
                     {0xE4572E, {0, 3.4f, -0.2f}, {2, 1.9f, 1.7f}},
                     {kTrim, {0, 4.6f, 0}, {2.6f, 0.4f, 2.4f}},
                     {0x7FB2CF, {0, 3.6f, 0.66f}, {1.5f, 0.8f, 0.06f}}},
                    {});
  MeshBuilder b;
  b.Paint(kTrim);
  for (int i = 0; i < 4; ++i) {
    b.Rod({i & 1 ? 1.3f : -1.3f, -0.6f, i & 2 ? 1.2f : -1.2f}, {i & 1 ? 1.0f : -1.0f, 2.3f, i & 2 ? 0.9f : -0.9f}, 0.1f, 0.1f);
  }
  Mesh legs = b.Take();
  part.levels[0].Append(legs), part.levels[1].Append(legs);
  part.levels[2] = part.levels[1];
  part.colliders.push_back({.layer = PartLayer::Props, .pose = {{0, 2.3f, 0}, {}}, .size = {2.4f, 4.6f, 2.2f}});
  return part;
}
Part JobBoard(const PropOrder&) {
  return Boxes({{0x3F5F6B, {-1, 1.2f, 0}, {0.12f, 2.4f, 0.12f}},
                {0x3F5F6B, {1, 1.2f, 0}, {0.12f, 2.4f, 0.12f}},
                {0xC98F5E, {0, 1.6f, 0}, {2, 1.2f, 0.08f}},
                {0xF7F3E8, {-0.55f, 1.7f, 0.06f}, {0.5f, 0.65f, 0.02f}},
                {0xFFC531, {0.05f, 1.6f, 0.06f}, {0.45f, 0.5f, 0.02f}},
                {0xA9C4DA, {0.62f, 1.75f, 0.06f}, {0.45f, 0.6f, 0.02f}},
                {0xD9573A, {0, 2.35f, 0.05f}, {2.3f, 0.16f, 0.5f}}},
               {2.2f, 2.4f, 0.2f});
}
Part FoodStand(const PropOrder&) {
  return Boxes({{0xD9573A, {0, 0.55f, 0}, {2.4f, 1.1f, 1.4f}},
                {kTrim, {0, 1.13f, 0}, {2.6f, 0.08f, 1.6f}},
                {kTrim, {-1.1f, 1.7f, -0.6f}, {0.08f, 1.2f, 0.08f}},
                {kTrim, {1.1f, 1.7f, -0.6f}, {0.08f, 1.2f, 0.08f}},
                {kTrim, {-1.1f, 1.7f, 0.6f}, {0.08f, 1.2f, 0.08f}},
                {kTrim, {1.1f, 1.7f, 0.6f}, {0.08f, 1.2f, 0.08f}},
                {0xFFC531, {0, 2.35f, 0}, {2.9f, 0.18f, 2}},
                {0xD9573A, {0, 2.5f, 0}, {2.2f, 0.16f, 1.4f}}},
               {2.6f, 1.2f, 1.6f});
}
Part Podium(const PropOrder&) {
  Part part;
  MeshBuilder b;
  b.Paint(kTrim);
  b.Turned({{3.4f, 0}, {3.4f, 0.2f}, {3.25f, 0.3f}, {0, 0.3f}}, 32);
  b.Paint(0xFFC531, Surface::Neon);
  b.Turned({{3.45f, 0.08f}, {3.45f, 0.16f}}, 32);
  part.levels[0] = part.levels[1] = b.Take();
  part.colliders.push_back({.kind = PartCollider::Kind::Capsule, .layer = PartLayer::Ground, .pose = {{0, 0.15f, 0}, {}}, .size = {6.8f, 0.3f, 6.8f}});
  part.lights.push_back({{0, 1, 0}, Color::Hex(0xFFC531), 0.5f, 4});
  return part;
}
Part EggSlot(const PropOrder&) {
  Part part;
  MeshBuilder b;
  b.Paint(0x5E6B78);
  b.Turned({{0.7f, 0}, {0.7f, 0.25f}, {0.55f, 0.35f}, {0.55f, 0.5f}, {0.4f, 0.5f}, {0, 0.4f}}, 16);
  b.Paint(0x42D9E8, Surface::Neon);
  b.Turned({{0.57f, 0.4f}, {0.57f, 0.46f}}, 16);
  part.levels[0] = part.levels[1] = b.Take();
  part.colliders.push_back({.kind = PartCollider::Kind::Capsule, .layer = PartLayer::Props, .pose = {{0, 0.25f, 0}, {}}, .size = {1.4f, 0.5f, 1.4f}});
  return part;
}

[[maybe_unused]] const bool kProps = [] {
  Recipes::AddStandIn("Tree", Tree, 3);
  Recipes::AddStandIn("StreetTree", Tree, 3);
  Recipes::AddStandIn("Palm", Palm, 2);
  Recipes::AddStandIn("StreetLamp", StreetLamp, 1);
  Recipes::AddStandIn("Bench", Bench, 1);
  Recipes::AddStandIn("Bin", Bin, 1);
  Recipes::AddStandIn("Planter", Planter, 1);
  Recipes::AddStandIn("Hydrant", Hydrant, 1);
  Recipes::AddStandIn("Dumpster", Dumpster, 1);
  Recipes::AddStandIn("Crate", Crate, 1);
  Recipes::AddStandIn("Hedge", Hedge, 1);
  Recipes::AddStandIn("Fence", Fence, 1);
  Recipes::AddStandIn("Parasol", Parasol, 4);
  Recipes::AddStandIn("ParkedCar", ParkedCar, 1);
  Recipes::AddStandIn("FlagPole", FlagPole, 3);
  Recipes::AddStandIn("CafeTable", CafeTable, 1);
  Recipes::AddStandIn("LifeguardTower", LifeguardTower, 1);
  Recipes::AddStandIn("JobBoard", JobBoard, 1);
  Recipes::AddStandIn("FoodStand", FoodStand, 1);
  Recipes::AddStandIn("Podium", Podium, 1);
  Recipes::AddStandIn("EggSlot", EggSlot, 1);
  return true;
}();

}  // namespace
}  // namespace world
