// Doors, and the gates and lifts that buttons move.

#include "game/world/things/place_mechanisms.h"

#include "engine/feedback/feedback.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/map/routes/navigation_lift.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/scene/markers/markers.h"
#include "game/world/interactables/mechanisms/interactive_button.h"
#include "game/world/interactables/mechanisms/interactive_door.h"
#include "game/world/interactables/mechanisms/shuttles.h"
#include "game/world/interactables/scene_events.h"

namespace world {
namespace {

using core::TagsLayers;
using engine::Node;

engine::NavObstacle& AddObstacle(Node& node) {
  const auto& box = node.Require<engine::BoxCollider>();
  return node.AddComponent<engine::NavObstacle>(box.Size(), box.Center());
}

// The whole post answers for its cap, which alone would be hard to look at. Returns the cap.
Node& MakeButton(Node& post, Shuttle& moved) {
  Node& cap = AddPart(post, "ButtonCap", {0, 1.2f, 0.11f});
  auto& button = cap.AddComponent<InteractiveButton>();
  button.axis = {0, 0, -1};
  button.shift = 0.05f;
  button.duration = 0.15f;
  button.pushSoundEffectName = core::EffectName::SoundStationButton;
  button.onTriggerPush.Add(&moved, &Shuttle::Interact);
  post.AddComponent<InteractiveProxy>(cap);
  return cap;
}

void Wire(ThingsBuilder& builder, const ShuttleData& data, Shuttle& moved, const char* feedback) {
  moved.duration = data.duration;
  moved.feedback = moved.GetNode().AddComponent<engine::FeedbackPlayer>(feedback);
  int number = 0;
  for (const Spot& spot : data.buttons) {
    Node& post = builder.Add({data.name + "_button_" + std::to_string(++number), spot}, "ButtonPost");
    AddHint(post, 1.75f);
    MakeButton(post, moved);
  }
}

void PlaceGate(ThingsBuilder& builder, const ShuttleData& data) {
  Node& gate = builder.Add(data, "SlidingGate", ThingsBuilder::kBarriers);
  AddObstacle(gate);
  Wire(builder, data, gate.AddComponent<InteractiveGate>(data.travel), "things/gate");
}

void PlaceLift(ThingsBuilder& builder, const ShuttleData& data) {
  Node& car = builder.Add(data, "LiftCar", ThingsBuilder::kNeverCulled);
  car.AddComponent<engine::RigidBody>().SetKinematic(true);
  car.AddComponent<scene::Platform>();
  car.AddComponent<map::NavigationLift>(data.travel.y);
  car.AddComponent<map::RadarPlace>(&map::RadarPlaceIconData::Get("map/icons/lift"));
  auto& lift = car.AddComponent<InteractiveLift>(data.travel);
  Wire(builder, data, lift, "things/lift");
  // A look at any part of a body finds the body's node.
  Node& post = AddPart(car, "ButtonPost", {0.95f, 0, 0});
  post.SetLocalRotation(Quat::Yaw(-90));
  car.AddComponent<InteractiveProxy>(MakeButton(post, lift));
}

}  // namespace

void PlaceDoor(ThingsBuilder& builder, const DoorData& data) {
  Color color = Color::Hex(data.keys.empty() ? 0x3F7F7A : 0xB8603A);
  Node& door = builder.Add(data, "DoorLeaf", ThingsBuilder::kBarriers, {.color = color});
  door.layer = TagsLayers::LayerIndex(TagsLayers::LayerDefault);  // where people look for doors
  AddObstacle(door);
  door.AddComponent<InteractiveDoor>().duration = 0.45f;
  if (data.keys.empty()) return;
  auto& lock = door.AddComponent<InventoryRequirement>(&builder.inventory,
                                                       core::ProviderContainer::Instance->EventMachine);
  lock.items = data.keys;
  lock.comparison = data.needsAllKeys ? InventoryComparisonType::All : InventoryComparisonType::Any;
  lock.requirementText = data.refusal;
}

void PlaceMechanisms(ThingsBuilder& builder, const CityThings& things) {
  for (const auto& data : things.doors) PlaceDoor(builder, data);
  for (const auto& data : things.gates) PlaceGate(builder, data);
  for (const auto& data : things.lifts) PlaceLift(builder, data);
}

}  // namespace world
