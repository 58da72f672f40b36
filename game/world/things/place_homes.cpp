// The icons that save and park, and the homes: their doors, their furniture and their sale.

#include <algorithm>
#include <map>

#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/text/word_ids.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"
#include "game/player/rigs/property_present_rig.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/property_overview_rig.h"
#include "game/ui/animation/idle_animations.h"
#include "game/world/city/city.h"
#include "game/world/culling/mesh_combiner.h"
#include "game/world/interactables/door.h"
#include "game/world/interactables/entries/shop_entries.h"
#include "game/world/interactables/save_icons.h"
#include "game/world/interactables/scene_events.h"
#include "game/world/models/things/walk_in.h"
#include "game/world/things/place_entries.h"
#include "game/world/things/place_mechanisms.h"

namespace world {
namespace {

using core::WordIDs;
using engine::Node;
using Icons = std::map<std::string, Node*>;  // by the names of their places

template <class Icon>
Node& PlaceIcon(ThingsBuilder& builder, const Place& place, const char* symbol, Vec2 size) {
  Node& node = builder.AddBefore(place.name, 0, "");
  AddTrigger(node, size);
  node.AddComponent<Icon>(place.id, AddPart(node, symbol, {0, 1.1f, 0}).AddComponent<ui::AniWorldIcon>());
  return node;
}

Icons PlaceIcons(ThingsBuilder& builder) {
  Icons icons;
  for (const Place* place : builder.city.FindAll(PlaceKind::SaveTrigger)) {
    Vec2 size(place->radius, place->radius);
    icons[place->name] = &PlaceIcon<InteractiveSaveIcon>(builder, *place, "SaveSymbol", size);
  }
  for (const Place* place : builder.city.FindAll(PlaceKind::GarageTrigger))
    icons[place->name] = &PlaceIcon<InteractiveGarageIcon>(builder, *place, "GarageSymbol", place->size);
  return icons;
}

// What moves is no part of the room's one mesh.
template <class Moving>
void AddMoving(Node& cupboard, const std::string& name, const char* prop, Vec3 position, Color color) {
  Node& part = AddPart(cupboard, prop, position, {.color = color});
  part.name = name;
  part.AddComponent<engine::RigidBody>().SetKinematic(true);
  part.AddComponent<Moving>();
}

void Furnish(ThingsBuilder& builder, const PlacedBuilding& house,
             const std::vector<FurnitureData>& furniture) {
  Node& room =
      builder.Add({house.name + "_furniture", {.building = house.name}}, "", ThingsBuilder::kNeverCulled);
  for (const FurnitureData& piece : furniture) {
    Node& node = AddPart(room, piece.kind, {piece.at.x, 0, piece.at.y}, {.color = house.order.accent});
    node.SetLocalRotation(Quat::Yaw(piece.turn));
    Part shape = Recipes::FindProp(piece.kind)({piece.kind});
    node.AddComponent<MeshHolder>(std::make_shared<const Mesh>(std::move(shape.levels[0])));
    if (piece.kind != "Cupboard") continue;
    AddMoving<Door>(node, house.name + "_cupboard_door", "CupboardDoor", {0.45f, 0.44f, 0.22f},
                    house.order.accent);
    AddMoving<Drawer>(node, house.name + "_cupboard_drawer", "CupboardDrawer", {0, 0.975f, 0.22f},
                      house.order.accent);
  }
  room.AddComponent<MeshCombiner>().targets = {room};
}

// The first camera shows it to its new owner; all of them make the tour.
void AddRigs(Node& node, const City& city, const PlacedBuilding& house, const state::ItemObject& item,
             PropertyInteraction& sale) {
  auto& tour = node.AddComponent<state::PropertyOverviewRig>();
  for (const Place* place : city.FindAll(PlaceKind::PresentationCamera)) {
    if (place->what != house.name) continue;
    Node& camera = Node::Create(place->name, &node);
    camera.SetPosition(place->position);
    camera.LookAt(house.position + Vec3::Up() * 4);
    auto& stop = camera.AddComponent<state::OverviewCameraRig>();
    stop.title = item.itemNameID, stop.text = item.descriptionID;
    tour.cameras.emplace_back(stop);
  }
  if (tour.cameras.empty()) throw engine::ContentError("The home \"" + house.name + "\" has no cameras.");
  auto& presentation = node.AddComponent<player::PropertyPresentRig>();
  presentation.cameraPosition = tour.cameras.front()->GetNode();
  sale.onOverview.Add(&tour, &state::PropertyOverviewRig::Overview);
  sale.onBuy.Add(&presentation, &player::PropertyPresentRig::Present);
}

// On the map it is for sale until it is his; then it is one of his homes, with a garage.
void MarkOnMap(ThingsBuilder& builder, const PlacedBuilding& house, Node& deed, ItemCollectionEvent& owning) {
  auto mark = [&](const char* icon, const char* place, bool whenOwned) {
    Node& node = Node::Create("On the map", &deed);
    node.SetPosition(builder.city.Find(house.name + place).position);
    auto& target = node.AddComponent<map::RadarPlace>(&map::RadarPlaceIconData::Get(icon));
    target.SetVisible(!whenOwned);
    owning.collected.Add(&target, [&target, whenOwned] { target.SetVisible(whenOwned); });
  };
  mark("map/icons/home_for_sale", "_sale", false);
  mark("map/icons/bought_home", "_save", true);
  mark("map/icons/garage", "_garage_door", true);
}

void PutUpForSale(ThingsBuilder& builder, const PlacedBuilding& house, const state::PurchasableObject& offer,
                  const Icons& icons) {
  Node& sign = builder.AddBefore(house.name + "_sale", 0.8f, "SaleSign");
  AddHint(sign, 2.4f);
  AddMenu(sign, core::MenuType::PropertyInteraction, house.name);
  auto& sale = sign.AddComponent<PropertyInteraction>(builder.inventory, offer);
  RingUpAndSave(sale);

  Node& deed = builder.Add({house.name + "_deed", {.building = house.name}}, "", ThingsBuilder::kNeverCulled);
  AddRigs(deed, builder.city, house, *offer.item, sale);
  auto& owning =
      deed.AddComponent<ItemCollectionEvent>(builder.inventory, offer.item, ItemAmountComparator::Great, 0);
  owning.collected.Add(&sign, [&sign] { sign.SetActive(false); });
  MarkOnMap(builder, house, deed, owning);
  for (const char* ending : {"_save", "_garage_door"}) {
    Node& icon = *icons.at(builder.city.Find(house.name + ending).name);
    icon.SetActive(false);
    owning.collected.Add(&icon, [&icon] { icon.SetActive(true); });
  }
}

void PlaceHome(ThingsBuilder& builder, const HomeData& home, const std::vector<FurnitureData>& furniture,
               const Icons& icons) {
  const auto& buildings = builder.city.Plan().buildings;
  auto house = std::ranges::find(buildings, home.building, &PlacedBuilding::name);
  if (house == buildings.end()) throw engine::KeyNotFound("There is no building \"" + home.building + "\".");

  DoorData door;
  door.name = house->name + "_door";
  door.spot = {.building = house->name,
               .offset = {-kDoorway.x / 2, 0, (house->order.size.y - kWalkInWall) / 2}};
  door.refusal = WordIDs::door_not_your_home;
  if (home.offer) door.keys = {home.offer->item};
  PlaceDoor(builder, door);
  Furnish(builder, *house, furniture);
  if (home.offer) PutUpForSale(builder, *house, *home.offer, icons);
}

}  // namespace

void PlaceHomes(ThingsBuilder& builder, const std::vector<CityThings*>& all) {
  Icons icons = PlaceIcons(builder);
  for (const CityThings* things : all) {
    for (const HomeData& home : things->homes) PlaceHome(builder, home, things->furniture, icons);
  }
}

}  // namespace world
