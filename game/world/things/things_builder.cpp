#include "game/world/things/things_builder.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/nav_surface.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/make.h"
#include "game/core/base/tags_layers.h"
#include "game/core/start/provider_container.h"
#include "game/player/finder/detector_views.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/idle_animations.h"
#include "game/ui/world/bill_board.h"
#include "game/weapons/model/weapon_models.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/city_navigation.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/culling/culling_entity.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace world {

using core::TagsLayers;
using engine::Node;

Pose ThingsBuilder::PoseOf(const Spot& spot) const {
  Vec3 origin;
  float yaw = 0;
  if (!spot.place.empty()) {
    const Place& place = city.Find(spot.place);
    origin = place.position, yaw = place.yaw;
  } else if (!spot.building.empty()) {
    auto building = std::ranges::find(city.Plan().buildings, spot.building, &PlacedBuilding::name);
    if (building == city.Plan().buildings.end())
      throw engine::KeyNotFound("There is no building \"" + spot.building + "\".");
    origin = building->position, yaw = building->yaw;
  } else {
    origin.y = city.GroundHeight({spot.offset.x, spot.offset.z});
  }
  return {origin + Quat::Yaw(yaw) * spot.offset, Quat::Yaw(yaw + spot.turn)};
}

Node& ThingsBuilder::Add(const ThingData& thing, const std::string& prop, const char* culling,
                         const PropStyle& style) {
  Pose pose = PoseOf(thing.spot);
  Node& site = Node::Create("Site", &_root);
  site.SetPose(pose.position, pose.rotation);
  if (*culling) _culled.emplace_back(&site, culling);
  Node& node = prop.empty() ? Node::Create("", &site) : AddPart(site, prop, {}, style);
  node.name = thing.name;
  return node;
}

Node& ThingsBuilder::AddBefore(const std::string& place, float metres, const std::string& prop,
                               const char* culling) {
  return Add({place, {.place = place, .offset = {0, 0, metres}, .turn = 180}}, prop, culling);
}

void ThingsBuilder::Finish() {
  for (auto& [site, settings] : _culled) CullingEntity::AddTo(*site, settings);
}

void AdoptThing(Node& parent, const std::string& name) {
  const Node* things = parent.GetScene().Find("Things");
  const Node* thing = things ? things->FindBelow(name) : nullptr;
  if (!thing) throw engine::KeyNotFound("There is no thing \"" + name + "\".");
  thing->Parent()->SetParent(&parent);
}

Node& AddPart(Node& parent, const std::string& prop, Vec3 position, const PropStyle& style) {
  Node& part = MakeProp(prop, &parent, {}, style);
  part.SetLocalPose(position, {});
  return part;
}

void AddTrigger(Node& node, Vec2 size) {
  constexpr float kHeight = 2.2f;  // metres
  node.layer = TagsLayers::LayerIndex(TagsLayers::LayerIgnoreRaycast);
  node.AddComponent<engine::BoxCollider>(Vec3(size.x, kHeight, size.y), Vec3::Up() * (kHeight / 2))
      .SetTrigger(true);
}

void AddHint(Node& node, float height) {
  Node& hint = Node::Create("Hint", &node);
  hint.SetLocalPosition(Vec3::Up() * height);
  hint.AddComponent<player::Hint>();
  Node& mark = AddPart(hint, "HintMark", {});
  mark.Require<engine::MeshRenderer>().castsShadow = false;
  KeepTurning(mark);
}

Node& AddItemHolder(Node& node, const state::ItemObject& item, float height, float length) {
  Node& holder = Node::Create("ItemHolder", &node);
  holder.SetLocalPosition(Vec3::Up() * height);
  std::string name = item.Key().substr(item.Key().find('/') + 1);
  if (!weapons::HasWeaponModel(name)) {
    constexpr float kUnits = 100;
    auto show = [&](Node& built) { built.Require<engine::Image>().SetSprite(item.itemIconRef); };
    engine::make::Sheet("Picture", kUnits, kUnits, length * 0.8f / kUnits)
        .Component<ui::BillBoard>()
        .With(engine::make::Picture("Item", kUnits, kUnits).Center().Do(show))
        .Build(holder);
    return holder;
  }
  const engine::ModelRef& model = weapons::WeaponModelOf(name).whole;
  Vec3 size = model->GetBounds().Size();
  constexpr float kMostScale = 2;  // a pistol is not blown up to a rifle's length
  float scale = std::min(kMostScale, length / std::max({size.x, size.y, size.z}));
  Quat sideways = Quat::FromEuler(-15, 90, 0);
  Node& shown = Node::Create("Model", &holder);
  shown.SetLocalScale(Vec3::One() * scale);
  shown.SetLocalPose(sideways * model->GetBounds().Center() * -scale, sideways);
  shown.AddComponent<engine::MeshRenderer>(model);
  return holder;
}

void KeepTurning(Node& node) { node.AddComponent<ui::AniWorldIcon>().paramPingPongHeight = 0.08f; }

void AddMenu(Node& node, core::MenuType type, std::string eventId) {
  node.AddComponent<InteractiveMenu>(type, std::move(eventId));
}

static const scene::ScenePart part("CityThings", [](scene::SceneBuild& build) {
  state::InventoryObject& inventory =
      *core::ProviderContainer::Instance->InventoryMachine->Settings().inventory;
  Node& things = build.Add("Things");
  ThingsBuilder builder(things, build.city, inventory);
  std::vector<CityThings*> all = engine::TheContent().FindAll<CityThings>();
  for (const CityThings* asset : all) {
    PlacePickups(builder, *asset);
    PlaceMechanisms(builder, *asset);
    PlaceEntries(builder, *asset);
    PlaceComforts(builder, *asset);
  }
  PlaceHomes(builder, all);
  PlaceFeatureEntries(builder);
  builder.Finish();
  AddThings(build.view.GetNode().Require<engine::NavSurface>(), things);
});

}  // namespace world
