#include "game/story/missions/places/story_place.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/start/provider_container.h"
#include "game/map/navigation/player_map_pointer_extension.h"
#include "game/map/routes/navigation_gate.h"
#include "game/player/player_trigger.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/world_id_binder.h"
#include "game/scene/objects/pool_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/story/missions/places/missions_bindings.h"
#include "game/ui/menus/static_interaction_widget.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/interactables/pickups/mission_pickup.h"

ENGINE_ASSET(story::StoryPlace);

namespace story {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void StoryPlace::Child::Fields(engine::Archive& a) { a("at", at)("yaw", yaw); }

void StoryPlace::Fields(engine::Archive& a) {
  WorldId::Fields(a);
  a("place", place)("at", at)("height", height)("yaw", yaw)("children", children);
  a("isHidden", isHidden)("look", look, engine::MayBeMissing)("triggerRadius", triggerRadius)(
      "isPointer", isPointer)("pickup", pickup, engine::MayBeMissing);
}

void StoryPlace::Check(const std::function<void(std::string)>& report) const {
  if ((isPointer || pickup) && triggerRadius <= 0) report("a pointer or a pickup needs a triggerRadius");
}

namespace {

Vec3 OnGround(const world::City& city, engine::Vec2 at) { return {at.x, city.GroundHeight(at), at.y}; }

// It does not reach down from a roof.
void AddTrigger(Node& node, float radius) {
  constexpr float kHeight = 4;
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
  node.AddComponent<engine::BoxCollider>(Vec3(radius * 2, kHeight, radius * 2), Vec3(0, kHeight / 2, 0))
      .SetTrigger(true);
}

// Taken by walking into it.
void MakePickup(Node& node, state::ItemObject& item) {
  auto& pickup = node.AddComponent<world::MissionPickup>(
      *core::ProviderContainer::Instance->InventoryMachine->Settings().inventory, item);
  node.AddComponent<player::PlayerTrigger>().onTriggerEnter.Add(&pickup, &world::MissionPickup::Interact);
}

void BuildPlace(Node& container, StoryPlace& data, const world::City& city) {
  Node& node = Node::Create(data.Key(), &container);
  node.SetActive(!data.isHidden);
  node.AddComponent<scene::WorldIdBinder>().worldId = &data;
  Vec3 position = data.place.empty() ? OnGround(city, data.at) : city.Find(data.place).position;
  if (data.height >= 0) position.y = data.height;
  node.SetPose(position, Quat::Yaw(data.yaw));
  for (const StoryPlace::Child& child : data.children) {
    Node::Create("Point", &node).SetPose(OnGround(city, child.at), Quat::Yaw(child.yaw));
  }
  if (!data.children.empty()) node.AddComponent<map::NavigationGate>();

  // A pickup switches its own node on and off, so it has one below the place's.
  Node& thing = data.pickup ? Node::Create("Pickup", &node) : node;
  if (data.look.IsValid()) Node::Build("Look", &thing, scene::ObjectPool::TemplateOf(data.look.key).build);
  if (data.triggerRadius <= 0) return;
  AddTrigger(thing, data.triggerRadius);
  if (data.pickup) {
    MakePickup(thing, *data.pickup);
  } else if (data.isPointer) {
    thing.AddComponent<map::PlayerMapPointerExtension>();
  } else {
    thing.AddComponent<player::PlayerTrigger>();
  }
}

// The button with which a character offers to take the player to a mission's place.
world::FastTravelInteraction& BuildFastTravel(Node& node) {
  engine::Ref<world::FastTravelInteraction> entry;
  auto button = core::WithKey(ui::StaticInteractionWidget::Make("FastTravel", "pin"), "AcceptCall")
                    .Component<world::FastTravelInteraction>()
                    .Component<core::Unasked>()
                    .Keep(entry);
  engine::make::Screen("Offer", core::CanvasOrder::kMenus).With(core::ScreenPlan::kMenu(button)).Build(node);
  return *entry;
}

const scene::ScenePart part("Story", [](scene::SceneBuild& build) {
  Node& container = build.Add("StoryPlaces");
  for (StoryPlace* place : engine::TheContent().FindAll<StoryPlace>())
    BuildPlace(container, *place, build.city);

  auto& voice = build.Add("StoryVoice").AddComponent<engine::AudioSource>();
  voice.group = engine::TheContent().Find<engine::MixerGroup>("mixer/voices");
  voice.loop = true;
  voice.spatialBlend = 0.7f;
  voice.minDistance = 5;
  build.game.Bind(
      MissionsBindings{voice, container, build.view.Solids(), BuildFastTravel(build.Add("FastTravelOffer"))});
});

}  // namespace

}  // namespace story
