/*
 * Builds the pumpkin stand and the pumpkin model shared by the stand and the heads. The scene part
 * places the stand, adds the arch and the sign, then the giant pumpkin as cover and the hidden
 * chests, and finally binds the stand for the handler. AddSign has to fill in the bar and the
 * label before ShowProgress can use them. The same AddPumpkin also serves the template
 * "pumpkins/head", which is what people wear.
 */
#include "game/wanted/pumpkin/pumpkin_stand.h"

#include <fmt/core.h>
#include "game/core/text/word_ids.h"
#include "game/world/things/things_builder.h"

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/make.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/pieces.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"

namespace wanted {

using engine::Color;
using engine::MeshBuilder;
using engine::Node;
using engine::Surface;
using engine::Vec2;
using engine::Vec3;
namespace make = engine::make;

void PumpkinStand::ShowProgress(int heads, int of) const {
  // Keeps the bar within 0 to 1 and the text within "0/100" to "100/100" whatever count comes in;
  // `of` must be above 0.
  heads = std::clamp(heads, 0, of);
  ProgressBar->SetValue(float(heads) / float(of));
  ProgressText->SetText(fmt::format("{}/{}", heads, of));
}

namespace {

constexpr uint32_t kOrange = 0xF58A1F, kDeepOrange = 0xEE7A18, kStalk = 0x4C9468, kCandle = 0xFFE27A,
                   kWood = 0x8A6244;
constexpr float kHeadRadius = 0.22f, kHeadPivot = 1.2f;  // m
constexpr float kCoverRadius = 1.75f, kSignHeight = 4.3f;
constexpr float kTallness = 0.86f;  // of a pumpkin, to its width

// Of radius 1, standing on the ground, with a face that a candle lights.
void CarvedPumpkin(MeshBuilder& b) {
  constexpr int kRibs = 10;
  // Raises everything that follows by half the pumpkin's height, so that its underside rests at 0.
  auto middle = b.At(Vec3::Up() * kTallness);
  for (int i = 0; i < kRibs; ++i) {
    // Ten ribs stand 36 degrees apart in alternating colours. Each reaches 0.4 + 0.6 = 1 from the
    // axis, which gives the radius of 1.
    auto rib = b.At({}, 360.0f * float(i) / kRibs);
    b.Paint(i % 2 ? kDeepOrange : kOrange, Surface::Paint);
    b.Ball({0, 0, 0.4f}, {0.52f, kTallness, 0.6f}, 10);
  }
  b.Paint(kStalk);
  b.Tube({{0, 0.6f, 0}, {0.04f, 1, 0}, {0.22f, 1.18f, 0}}, {0.2f, 0.12f, 0.1f}, 6);

  // Each cut is a wedge that stands a little proud of the skin.
  auto cut = [&b](Vec2 at, float width, float height) {
    // The depth of a unit sphere at that point, so `at` must lie within the unit circle. An eye at
    // (0.36, 0.24) gets 0.90, and its wedge starts 0.1 behind that, at 0.80.
    const float depth = std::sqrt(1 - at.x * at.x - at.y * at.y);
    auto place = b.At({at.x, at.y, depth - 0.1f}, engine::Quat::FromEuler(90 - at.y * 55, at.x * 60, 0));
    b.Extrude({{-width / 2, height / 2}, {width / 2, height / 2}, {0, -height / 2}}, 0, 0.13f);
  };
  b.Paint(kCandle, Surface::Lamp, 3);
  for (float x : {-0.36f, 0.36f}) cut({x, 0.24f}, 0.36f, 0.32f);
  cut({0, -0.02f}, 0.18f, 0.16f);
  // The teeth follow a parabola, from -0.4 in the middle to about -0.28 at the corners, which
  // makes a grin. The negative height turns each triangle upside down compared with the eyes.
  for (float x : {-0.48f, -0.24f, 0.0f, 0.24f, 0.48f}) cut({x, -0.4f + 0.5f * x * x}, 0.3f, -0.26f);
}

Node& AddPumpkin(Node& parent, Vec3 foot, float radius) {
  // Made on the first call, shared by all pumpkins and never freed; size comes from the node's
  // scale alone.
  static const engine::ModelRef& model = *new engine::ModelRef([] {
    MeshBuilder b;
    CarvedPumpkin(b);
    return engine::Model::Make(b.Take());
  }());
  Node& node = Node::Create("Pumpkin", &parent);
  node.SetLocalPosition(foot);
  node.SetLocalScale(Vec3::One() * radius);
  node.AddComponent<engine::MeshRenderer>(model);
  Node& shine = Node::Create("Shine", &node);
  // In the node's own units, so the glow stays just in front of the face at 1.1 radii, whatever
  // the size.
  shine.SetLocalPosition({0, kTallness, 1.1f});
  shine.AddComponent<engine::GlowSprite>(Color::Hex(0xFFB347, 0.45f), radius * 1.8f).streak = false;
  return node;
}

// The 1.2 m pivot has to agree with kSkinOffsetYByScale in the handler, or a growing head drifts
// off the neck.
void BuildHead(Node& node) { AddPumpkin(node, Vec3::Up() * kHeadPivot, kHeadRadius); }
ENGINE_TEMPLATE("pumpkins/head", BuildHead);

void AddArch(Node& stand) {
  MeshBuilder b;
  b.Paint(0xE8C96A);
  b.Turned({{3.1f, 0}, {3, 0.05f}, {0, 0.05f}}, 18);  // straw
  b.Paint(kWood);
  // The posts are 5 m tall and centred at half of that, so they stand on the ground. The small
  // pumpkins on them start at 4.98 m, sunk 2 cm into the tops.
  for (float x : {-2.4f, 2.4f})
    b.Box({x, (kSignHeight + 0.7f) / 2, -0.15f}, {0.24f, kSignHeight + 0.7f, 0.24f});
  b.Box({0, kSignHeight, -0.1f}, {4.9f, 1.3f, 0.12f});
  stand.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take(), {.distance = 250}));
  for (float x : {-2.4f, 2.4f}) AddPumpkin(stand, {x, kSignHeight + 0.68f, -0.15f}, 0.42f);
}

void AddSign(PumpkinStand& stand) {
  Node& holder = Node::Create("Sign", &stand.GetNode());
  // The board's front is at -0.1 + 0.06 = -0.04 m, so a sheet at 0 hangs 4 cm clear of it.
  holder.SetLocalPose({0, kSignHeight, 0}, engine::Quat::Yaw(180));
  make::Sheet("Sheet", 440, 110)
      .With(make::Column(4).Fill().With(
          make::Row(12).With(
              core::pieces::Word(core::WordIDs::pumpkin_heads, "title").FontSize(38).OneLine(24).Grow(),
              make::Title("").FontSize(38).Keep(stand.ProgressText)),
          make::Bar("Heads").Size(430, 40).Keep(stand.ProgressBar)))
      .Build(holder);
}

const scene::ScenePart kPart("PumpkinStand", [](scene::SceneBuild& build) {
  const world::Place& place = build.city.Find("pumpkin_stand");
  Node& node = build.Add("PumpkinStand");
  node.SetPose(place.position, engine::Quat::Yaw(place.yaw));
  auto& stand = node.AddComponent<PumpkinStand>();
  AddArch(node);
  AddSign(stand);

  Node& cover = Node::Create("RewardCover", &node);
  // The box encloses the giant pumpkin: about 2.98 m wide and deep and 3.01 m high, its centre
  // raised by half the height to rest on the ground.
  const Vec3 size = Vec3(1.7f, 2 * kTallness, 1.7f) * kCoverRadius, center = Vec3::Up() * (size.y / 2);
  cover.layer = core::TagsLayers::LayerIndex("SecondaryProps");
  cover.AddComponent<engine::BoxCollider>(size, center);
  cover.AddComponent<engine::NavObstacle>(size, center);
  AddPumpkin(cover, {}, kCoverRadius);
  stand.RewardCover = cover;

  stand.RewardContainer = Node::Create("RewardContainer", &node);
  // The chests stay hidden under the cover until the handler finds the event completed and
  // switches the two.
  stand.RewardContainer->SetActive(false);
  for (const char* chest : {"pumpkin_chest_money", "pumpkin_chest_weapon"})
    world::AdoptThing(*stand.RewardContainer, chest);
  // The handler reaches the stand through this binding, so it comes last, when all four references
  // are filled in.
  build.game.Bind(PumpkinBindings{stand});
});

}  // namespace
}  // namespace wanted
