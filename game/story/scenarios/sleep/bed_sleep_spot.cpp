/*
 * Builds the city's beds and lets the player sleep in them. The scene part gives each usable bed
 * place a mesh, a solid box, a larger trigger and its camera points, and turns sized window places
 * into thin panes. In play a bed holds no state of the sleep: it asks the game's SleepScenario
 * whether sleeping is possible, shows its menu entry accordingly and passes itself on when used.
 */
#include "game/story/scenarios/sleep/bed_sleep_spot.h"

#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/scenarios/sleep/sleep_scenario.h"
#include "game/story/scenarios/sleep/sleep_window_finder.h"
#include "game/world/city/city.h"
#include "game/world/interactables/surroundings.h"

namespace story {
using engine::Node;
using engine::Quat;
using engine::Vec3;

SleepScenario* BedSleepSpot::Scenario() {
  // Looked up at each call. It is null without a running game and also when the scenario's factory
  // declined to make one, so callers test it.
  return scene::GamePlayHandler::Instance ? scene::GamePlayHandler::Instance->SleepScenario : nullptr;
}

const char* BedSleepSpot::PlaceId() const {
  return place == SleepPlace::OwnHouse ? "own_house" : place == SleepPlace::Motel ? "motel" : "other_house";
}

// The answer is also the lowest bit of GetId: object 7 has the id 15 while he can sleep and 14
// while he cannot.
bool BedSleepSpot::CanSleepHere() const { return IsSetUp() && Scenario() && Scenario()->CanSleep(); }

core::MenuType BedSleepSpot::GetMenuType() const {
  return CanSleepHere() ? core::MenuType::SimpleInteraction : core::MenuType::None;
}

std::string BedSleepSpot::GetButtonText() const { return core::Ln::Get(core::WordIDs::bed_sleep_action); }

void BedSleepSpot::Interact() {
  // Sleep checks the conditions again, since they may have changed after the button appeared.
  if (Scenario()) Scenario()->Sleep(this);
}

void BedSleepSpot::OnTriggerEnter(engine::Collider& other) {
  scene::GamePlayHandler* game = scene::GamePlayHandler::Instance;
  if (!game || !world::IsMovingPlayer(other) || !game->Machine->WantedState.IsActive()) return;
  game->EventMachine->FireQuickMessage(core::Ln::Get(core::WordIDs::goal_lose_police));
}

namespace {

constexpr Vec3 kBedSize{1.4f, 0.6f, 2.2f};
constexpr Vec3 kAround{4, 2, 5};  // m: whoever is there wants to sleep

// Its head at -z.
engine::ModelRef MakeBedModel() {
  engine::MeshBuilder b;
  b.Paint(0x8A6244);
  b.Box({0, 0.22f, 0}, {kBedSize.x, 0.36f, kBedSize.z}, 0.04f);
  b.Box({0, 0.58f, -1.12f}, {kBedSize.x + 0.08f, 1.16f, 0.1f}, 0.04f);
  b.Box({0, 0.34f, 1.12f}, {kBedSize.x + 0.08f, 0.68f, 0.1f}, 0.04f);
  b.Paint(0xF7F3E8);
  b.RoundBox({0, 0.48f, 0}, {1.32f, 0.2f, 2.12f}, 0.07f);
  b.RoundBox({0, 0.6f, -0.8f}, {0.8f, 0.12f, 0.44f}, 0.05f);
  b.Paint(0x3F7F7A);
  // The blanket is 1.42 wide over a mattress of 1.32 and reaches up to 0.61 against 0.58, so it
  // covers the mattress instead of sharing its surfaces.
  b.RoundBox({0, 0.49f, 0.33f}, {1.42f, 0.24f, 1.44f}, 0.08f);
  return engine::Model::Make(b.Take());
}

Node& AddAt(const char* name, Node& parent, const world::Place& place) {
  Node& node = Node::Create(name, &parent);
  // Places of the city are in world coordinates, so the world pose is set even under a parent that
  // is turned or moved.
  node.SetPose(place.position, Quat::Yaw(place.yaw));
  return node;
}

// A bed stands where a place says what kind of house it is in. The places "NAME_camera_1" and "NAME_camera_2" look at
// the sleeper and at the sky; a window with a size is the middle of a pane.
const scene::ScenePart part("Beds", [](scene::SceneBuild& build) {
  constexpr float kSkyPitch = -12, kGlassThickness = 0.04f;
  constexpr float kSinks = 0.08f;  // m, the sleeper into his mattress
  Node& root = build.Add("Beds");
  engine::ModelRef model = MakeBedModel();
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::Bed)) {
    SleepPlace house;
    // A place whose text names no SleepPlace gets no bed.
    if (!engine::ParseEnum(place->what, house)) continue;
    Node& node = AddAt(place->name.c_str(), root, *place);
    node.AddComponent<engine::MeshRenderer>(model);
    node.AddComponent<engine::BoxCollider>(kBedSize, Vec3(0, kBedSize.y / 2, 0));
    // Raised by half its height, the box stands on the floor.
    node.AddComponent<engine::BoxCollider>(kAround, Vec3(0, kAround.y / 2, 0)).SetTrigger(true);
    auto& bed = node.AddComponent<BedSleepSpot>();
    bed.place = house;
    bed.lyingPoint = Node::Create("LyingPoint", &node);
    // 0.6 - 0.08 puts him 0.52 m above the floor.
    bed.lyingPoint->SetLocalPosition({0, kBedSize.y - kSinks, -0.05f});
    bed.bedView = AddAt("BedView", node, build.city.Find(place->name + "_camera_1"));
    // The target is given in the bed's own space, a little towards the pillow, and so turns with
    // the bed. It replaces the yaw of the camera's place.
    bed.bedView->LookAt(node.ToWorld({0, 0.9f, -0.3f}));
    bed.outsideView = AddAt("OutsideView", node, build.city.Find(place->name + "_camera_2"));
    // Multiplied on the right, the pitch tilts the view about its own sideways axis and keeps its
    // heading.
    bed.outsideView->SetRotation(bed.outsideView->Rotation() * Quat::FromEuler(kSkyPitch, 0, 0));
  }
  for (const world::Place* place : build.city.FindAll(world::PlaceKind::BedWindow)) {
    if (place->size == engine::Vec2()) continue;
    Node& window = AddAt(place->name.c_str(), root, *place);
    window.AddComponent<engine::BoxCollider>(Vec3(place->size.x, place->size.y, kGlassThickness));
    window.AddComponent<SleepWindow>();
  }
});

}  // namespace
}  // namespace story
