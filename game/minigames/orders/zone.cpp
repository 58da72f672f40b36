/*
 * Builds the ring markers in code and shows, recolours and shrinks them. Two templates are made by
 * Build at a size of 1, and Create makes a hidden instance of one under a parent. ShowAt then
 * places it and scales it to its radius, and ShrinkAway takes the scale down to zero. The one
 * tween is the shared state: whatever shows, hides or shrinks the zone must stop it first, or it
 * would go on changing the scale.
 */
#include "game/minigames/orders/zone.h"

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/trail.h"
#include "game/core/assets/instantiate.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/scene/objects/pool_handler.h"

namespace minigames {

namespace {

using engine::Color;
using engine::Node;
using engine::Vec3;

constexpr Color kYellow = Color::Hex(0xFFC531), kRed = Color::Hex(0xE23D3D), kGreen = Color::Hex(0x58B947);
constexpr int kSides = 48;

// The rim and the bands of light carry separate tints, so both have to be set for one colour.
void Paint(Node& node, Color color) {
  node.Require<engine::MeshRenderer>().tint = color;
  for (engine::Ribbon* band : node.GetBelow<engine::Ribbon>(true)) band->tint = color;
}

// A rim with a wall of light that fades upwards. All in shares of the zone's size.
void Build(Node& node, float radius, float rim, float height, Color color) {
  engine::MeshBuilder builder;
  builder.PaintWithTint(engine::Surface::Neon);
  // The profile is the cross-section of the rim, turned about the upright axis. It reaches below
  // the ground by a full rim and above it by 0.6 of one.
  builder.Turned({{radius, -rim}, {radius, rim * 0.6f}, {radius - rim, rim * 0.6f}, {radius - rim, -rim}},
                 kSides);
  node.AddComponent<engine::MeshRenderer>(engine::Model::Make(builder.Take(), {.simplify = false}))
      .castsShadow = false;

  constexpr int kSteps = 5;
  for (int step = 0; step < kSteps; ++step) {
    auto& band = node.AddComponent<engine::Ribbon>();
    // The edges are laid out around the origin at a size of 1, so they have to follow the node's
    // position and scale.
    band.local = true;
    Vec3 low = Vec3::Up() * (height * float(step) / kSteps), high = low + Vec3::Up() * (height / kSteps);
    // The alpha is taken at the middle of each band: 0.45, 0.35, 0.25, 0.15 and 0.05 from the
    // bottom up.
    Color light(1, 1, 1, 0.5f * (1 - (float(step) + 0.5f) / kSteps));
    // One edge more than there are sides: the last, at 360 degrees, falls on the first and closes
    // the ring.
    for (int i = 0; i <= kSides; ++i) {
      Vec3 out = engine::Quat::Yaw(360.0f * float(i) / kSides).Forward() * radius;
      band.edges.push_back({out + low, out + high, light});
    }
  }
  // This has to come after the renderer and the bands are added, since it paints those that it
  // finds.
  Paint(node, color);
  node.AddComponent<Zone>();
}

// Smaller than its size: a car that stands in it is near enough.
ENGINE_TEMPLATE(Zone::kClientTemplate, [](Node& node) { Build(node, 0.62f, 0.03f, 0.26f, kYellow); });
ENGINE_TEMPLATE(Zone::kSearchTemplate, [](Node& node) { Build(node, 1, 0.008f, 0.1f, kRed); });

}  // namespace

Zone& Zone::Create(const char* templateKey, Node& parent) {
  Zone& zone = core::Instantiate<Zone>(scene::ObjectPool::TemplateOf(templateKey));
  zone.GetNode().SetParent(&parent);
  zone.Hide();
  return zone;
}

void Zone::SetPatientMode() { Paint(GetNode(), kRed); }
void Zone::SetHealingMode() { Paint(GetNode(), kGreen); }

// The scale is set anew each time, because a shrinking leaves it at zero or somewhere on the way.
void Zone::ShowAt(Vec3 position, float radius) {
  _shrinking.Stop();
  GetNode().SetPosition(position);
  GetNode().SetLocalScale(Vec3::One() * radius);
  GetNode().SetActive(true);
}

void Zone::Hide() { GetNode().SetActive(false); }

void Zone::ShrinkAway(const DrivingJobSettings& settings, std::function<void()> then) {
  _shrinking.Stop();
  // A callback of the caller's replaces the hiding, so the zone stays active at scale zero until
  // that callback hides it or shows it elsewhere.
  if (!then) then = [this] { Hide(); };
  _shrinking = engine::TweenLocalScale(GetNode(), {},
                                       {.duration = settings.zoneShrinkDuration,
                                        .delay = settings.zoneReleaseDelay,
                                        .ease = engine::ease::Out,
                                        .onComplete = std::move(then)});
}

}  // namespace minigames
