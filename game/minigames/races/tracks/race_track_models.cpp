// What the things of a track look like. Racers pass through them towards +z.

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/map/targets/radar_target.h"

namespace minigames {

namespace {

using engine::MeshBuilder;
using engine::Node;
using engine::Surface;
using engine::Vec3;

constexpr float kGateWidth = 24, kGateHeight = 14;
// A gate in a crossing faces the way out; who cuts the corner never crosses its plane, so it fills the crossing.
constexpr float kCheckpointDepth = 18, kFinishDepth = 2;
constexpr float kArchHalfWidth = 8.8f, kArchHeight = 7;
constexpr uint32_t kLight = 0xF7F3E8, kDark = 0x1C2640, kRed = 0xE23D3D, kGold = 0xFFC531;

// One model for all copies, for as long as any of them stands.
template <void (*Build)(MeshBuilder&)>
engine::MeshRenderer& Show(Node& node, engine::Color tint = {}) {
  static std::weak_ptr<const engine::Model> shared;
  engine::ModelRef model = shared.lock();
  if (!model) {
    MeshBuilder b;
    Build(b);
    shared = model = engine::Model::Make(b.Take(), {.distance = 900, .simplify = false});
  }
  auto& renderer = node.AddComponent<engine::MeshRenderer>(model, tint);
  renderer.castsShadow = false;
  return renderer;
}

void AddTrigger(Node& gate, float depth) {
  gate.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
  gate.AddComponent<engine::BoxCollider>(Vec3(kGateWidth, kGateHeight, depth),
                                         Vec3(0, kGateHeight / 2 - 3, 0))
      .SetTrigger(true);
}

// Squares of this size, as many as `count` says along each axis.
void Chequer(MeshBuilder& b, Vec3 center, Vec3 square, std::array<int, 3> count) {
  for (int x = 0; x < count[0]; ++x) {
    for (int y = 0; y < count[1]; ++y) {
      for (int z = 0; z < count[2]; ++z) {
        const Vec3 step = Vec3(float(x), float(y), float(z)) -
                          Vec3(float(count[0] - 1), float(count[1] - 1), float(count[2] - 1)) / 2;
        b.Paint((x + y + z) % 2 ? kDark : kLight);
        b.Box(center + step * square, square, 0);
      }
    }
  }
}

// An upright hoop and a ring on the road, which is also seen from the side street.
void CheckpointShape(MeshBuilder& b) {
  constexpr float kRadius = 8;
  std::vector<Vec3> hoop;
  for (int i = -2; i <= 22; ++i) {
    const float angle = engine::kPi * float(i) / 20;
    hoop.push_back(Vec3(std::cos(angle), std::sin(angle), 0) * kRadius);
  }
  b.PaintWithTint(Surface::Lamp, 3);
  b.Tube(hoop, {0.55f});
  b.Turned({{kRadius, 0}, {kRadius, 0.7f}, {kRadius - 0.3f, 0.7f}, {kRadius - 0.3f, 0}}, 32);
}

void FinishShape(MeshBuilder& b) {
  for (float x : {-kArchHalfWidth, kArchHalfWidth}) {
    b.Paint(kRed, Surface::Paint);
    b.Box({x, kArchHeight / 2 + 0.3f, 0}, {0.9f, kArchHeight + 1.4f, 0.9f});
    b.Paint(kGold, Surface::Lamp, 3);
    b.Ball({x, kArchHeight + 1.4f, 0}, {0.5f, 0.5f, 0.5f});
  }
  Chequer(b, {0, kArchHeight, 0}, {0.8f, 0.8f, 0.4f}, {21, 2, 1});
  Chequer(b, {0, 0.02f, 0}, {0.8f, 0.04f, 0.8f}, {20, 1, 3});
}

// Hangs below the finish arch, where a loop also starts.
void StartShape(MeshBuilder& b) {
  auto facingTheGrid = b.At({0, kArchHeight - 1.6f, 0}, 180);
  b.Paint(kDark);
  b.Box({0, 0, 0}, {6.4f, 1.5f, 0.3f});
  auto onTheBoard = b.At(Vec3(0, -0.45f, 0.2f));
  b.Paint(kGold, Surface::Lamp, 3);
  b.Letters("START", 0.9f, 0.08f);
}

void SlotShape(MeshBuilder& b) {
  b.Paint(kLight);
  b.Box({0, 0.02f, 2.9f}, {3, 0.04f, 0.22f}, 0);
  for (float x : {-1.5f, 1.5f}) b.Box({x, 0.02f, 2.1f}, {0.22f, 0.04f, 1.8f}, 0);
}

// Three upright chevrons that point along +z.
void ArrowShape(MeshBuilder& b) {
  b.PaintWithTint(Surface::Lamp, 3);
  for (float z : {-2.2f, 0.0f, 2.2f}) {
    for (float y : {1.2f, 4.0f}) b.Capsule({0, y, z - 0.7f}, {0, 2.6f, z + 0.7f}, 0.3f, 0.3f);
  }
}

// --- in the air: each has a radius of 1 ---

// A stretch of a ring that stands across the way, from one angle to another in degrees.
void Arc(MeshBuilder& b, float from, float to, float thickness) {
  const int steps = std::max(int((to - from) / 7.5f), 1);
  std::vector<Vec3> path;
  for (int i = 0; i <= steps; ++i) {
    const float angle = engine::Lerp(from, to, float(i) / float(steps)) * engine::kDegToRad;
    path.push_back(Vec3(std::cos(angle), std::sin(angle), 0) * (1 + thickness));
  }
  b.Tube(path, {thickness});
}

void RingShape(MeshBuilder& b) {
  b.PaintWithTint(Surface::Lamp, 3);
  Arc(b, 0, 360, 0.085f);
}

void ChequeredRingShape(MeshBuilder& b) {
  constexpr float kPiece = 15;  // degrees
  for (int i = 0; i < int(360 / kPiece); ++i) {
    i % 2 ? b.Paint(kDark) : b.Paint(kLight, Surface::Lamp, 2);
    Arc(b, float(i) * kPiece, float(i + 1) * kPiece, 0.11f);
  }
}

void StartRingShape(MeshBuilder& b) {
  ChequeredRingShape(b);
  auto facingTheRacers = b.At({0, 1.32f, 0}, 180);
  b.Paint(kGold, Surface::Lamp, 3);
  b.Letters("START", 0.3f, 0.03f);
}

// Two chevrons that point along +z. They lie below the curve, where they are seen from above and hide nothing.
void AirArrowShape(MeshBuilder& b) {
  constexpr float kBelow = -1.6f;
  b.PaintWithTint(Surface::Lamp, 3);
  for (float z : {-0.8f, 0.8f}) {
    for (float x : {-1.0f, 1.0f})
      b.Capsule({x, kBelow - 0.3f, z - 0.6f}, {0, kBelow + 0.2f, z + 0.6f}, 0.13f, 0.13f);
  }
}

class Nudging : public engine::Component {
 public:
  void OnUpdate() override {
    GetNode().SetLocalPosition({0, 0, 0.6f * std::sin(6 * engine::TheClock().Time())});
  }
};

void BuildCheckpoint(Node& node) {
  Show<CheckpointShape>(node, engine::Color::Hex(0x42D9E8));
  AddTrigger(node, kCheckpointDepth);
  node.AddComponent<map::RadarTargetEntity>("map/icons/race_checkpoint");
}

void BuildFinish(Node& node) {
  Show<FinishShape>(node);
  AddTrigger(node, kFinishDepth);
  node.AddComponent<map::RadarTargetEntity>("map/icons/race_finish");
}

void BuildRing(Node& node) {
  Show<RingShape>(node, engine::Color::Hex(0xFF5FA2));  // the gates' blue would be lost against the sky
  node.AddComponent<map::RadarTargetEntity>("map/icons/race_checkpoint");
}

void BuildFinishRing(Node& node) {
  Show<ChequeredRingShape>(node);
  node.AddComponent<map::RadarTargetEntity>("map/icons/race_finish");
}

void BuildArrow(Node& node) {
  Node& chevrons = Node::Create("Chevrons", &node);
  Show<ArrowShape>(chevrons);
  chevrons.AddComponent<Nudging>();
}

}  // namespace

ENGINE_TEMPLATE("races/checkpoint", BuildCheckpoint);
ENGINE_TEMPLATE("races/finish", BuildFinish);
ENGINE_TEMPLATE("races/start", [](Node& node) { Show<StartShape>(node); });
ENGINE_TEMPLATE("races/grid_slot", [](Node& node) { Show<SlotShape>(node); });
ENGINE_TEMPLATE("races/arrow", BuildArrow);
ENGINE_TEMPLATE("races/ring", BuildRing);
ENGINE_TEMPLATE("races/finish_ring", BuildFinishRing);
ENGINE_TEMPLATE("races/start_ring", [](Node& node) { Show<StartRingShape>(node); });
ENGINE_TEMPLATE("races/air_arrow", [](Node& node) { Show<AirArrowShape>(node); });

}  // namespace minigames
