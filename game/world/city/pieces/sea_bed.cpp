#include "game/world/city/pieces/sea_bed.h"

#include "engine/model/mesh_builder.h"

namespace world {
namespace {

using engine::MeshBuilder;

constexpr float kSeenTo = 36;  // metres; farther off the water has swallowed it
constexpr int kBedsInACell = 90;
constexpr float kBedRadius = 3;  // metres

void Weed(MeshBuilder& b) {
  b.PaintWithTint(engine::Surface::Matte);
  for (int blade = 0; blade < 5; ++blade) {
    auto place = b.At(Quat::Yaw(float(blade) * 72) * Vec3(0, 0, 0.3f), b.random.Range(0.0f, 180.0f));
    float height = b.random.Range(1.2f, 2.2f);
    auto edge = [&](int step, float side) {
      float share = float(step) / 4;
      return Vec3(std::sin(share * 6 + float(blade)) * 0.14f + side * 0.12f * (1.05f - share * share),
                  share * height, 0);
    };
    for (int step = 0; step < 4; ++step)
      b.Sheet(edge(step, -1), edge(step, 1), edge(step + 1, 1), edge(step + 1, -1));
  }
}

void Coral(MeshBuilder& b) {
  b.PaintWithTint(engine::Surface::Matte);
  for (int branch = 0; branch < 5; ++branch) {
    Vec3 out = Quat::Yaw(float(branch) * 72) * Vec3(0, 0, b.random.Range(0.2f, 0.5f));
    b.Tube({{0, -0.1f, 0}, out * 0.8f + Vec3::Up() * 0.35f, out + Vec3::Up() * b.random.Range(0.6f, 1.0f)},
           {0.12f, 0.1f, 0.07f}, 5);
  }
}

void Stone(MeshBuilder& b) {
  b.PaintWithTint(engine::Surface::Matte);
  b.Blob({0, 0.1f, 0}, {0.7f, 0.4f, 0.55f}, 1, 0.2f, 0.8f);
}

void Starfish(MeshBuilder& b) {
  b.PaintWithTint(engine::Surface::Matte);
  for (int arm = 0; arm < 5; ++arm)
    b.Rod({0, 0.07f, 0}, Quat::Yaw(float(arm) * 72) * Vec3(0, 0.04f, 0.35f), 0.1f, 0.02f, 4);
}

struct Dweller {
  engine::ModelRef model;
  float leastDepth;  // metres of water
  int inABed;
  uint32_t colors[3];
};

engine::ModelRef ModelOf(void (*draw)(MeshBuilder&)) {
  MeshBuilder b;
  draw(b);
  return engine::Model::Make({{b.Take(), kSeenTo}});
}

const std::vector<Dweller>& Dwellers() {
  static const auto& all =
      *new std::vector<Dweller>{// outlives every engine
                                {ModelOf(Weed), 3.2f, 3, {0x5FA35B, 0x79B552, 0x4C9468}},
                                {ModelOf(Coral), 2, 2, {0xFF5FA2, 0xFFB347, 0xCFC7E0}},
                                {ModelOf(Stone), 1.5f, 1, {0x9C8F82, 0x8B8480, 0xBDB6AC}},
                                {ModelOf(Starfish), 1, 1, {0xE4572E, 0xF3A712, 0xE23D3D}}};
  return all;
}

}  // namespace

void AddSeaBed(CellDetail& cell, const Terrain& terrain, Area area) {
  if (terrain.Inland(area.Center()) > area.Width()) return;
  const Vec3 middle = MiddleOf(area);
  for (const Dweller& dweller : Dwellers()) {
    // The same beds for all of them, so that they grow in company.
    engine::Rng beds(uint64_t(int64_t(area.x0 * 131 + area.z0 * 7) + 1'000'000));
    engine::Rng random(uint64_t(dweller.colors[0]) + uint64_t(int64_t(area.x0 + area.z0) + 10'000));
    CellDetail::Group group{dweller.model, {}, false};
    for (int bed = 0; bed < kBedsInACell; ++bed) {
      Vec2 centre{beds.Range(area.x0, area.x1), beds.Range(area.z0, area.z1)};
      for (int i = 0; i < dweller.inABed; ++i) {
        Vec2 at = centre + Vec2{random.Range(-kBedRadius, kBedRadius), random.Range(-kBedRadius, kBedRadius)};
        float height = terrain.Height(at);
        if (terrain.Land().seaSurface - height < dweller.leastDepth) continue;
        group.copies.push_back({Vec3(at.x, height, at.y) - middle, random.Range(0.0f, 360.0f),
                                Vec3::One() * random.Range(0.7f, 1.3f),
                                Color::Hex(dweller.colors[random.Range(0, 3)])});
      }
    }
    if (!group.copies.empty()) cell.groups.push_back(std::move(group));
  }
}

}  // namespace world
