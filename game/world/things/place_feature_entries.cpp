// The ways into other features, one at each place of their kind.

#include <algorithm>
#include <map>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/shop/catalogue/food_list.h"
#include "game/shop/catalogue/shop_data.h"
#include "game/state/inventory/items.h"
#include "game/world/city/city.h"
#include "game/world/hiding/hiding_activity_view.h"
#include "game/world/interactables/entries/feature_entries.h"
#include "game/world/interactables/entries/job_entries.h"
#include "game/world/interactables/feature_openers.h"
#include "game/world/things/things_builder.h"

namespace world {
namespace {

using core::MenuType;
using core::ProgressionTypes;
using core::WordIDs;
using engine::Node;

class FeatureEntries {
 public:
  explicit FeatureEntries(ThingsBuilder& builder) : _builder(builder) {}

  void PlaceAll() {
    ForEach(PlaceKind::Cashier, &FeatureEntries::Cashier);
    ForEach(PlaceKind::FoodStand, &FeatureEntries::Food);
    ForEach(PlaceKind::ShopPopup, &FeatureEntries::ShopPopup);
    ForEach(PlaceKind::Wardrobe, &FeatureEntries::Wardrobe);
    ForEach(PlaceKind::Constructor, &FeatureEntries::Progression);
    ForEach(PlaceKind::PetShop, &FeatureEntries::Progression);
    ForEach(PlaceKind::MemeCard, &FeatureEntries::MemeCard);
    ForEach(PlaceKind::Arcade, &FeatureEntries::Arcade);
    ForEach(PlaceKind::EventAttractor, &FeatureEntries::EventAttractor);
    ForEach(PlaceKind::JobBoard, &FeatureEntries::JobBoard);
  }

 private:
  void ForEach(PlaceKind kind, void (FeatureEntries::*make)(const Place&)) {
    for (const Place* place : _builder.city.FindAll(kind)) (this->*make)(*place);
  }

  static const shop::ShopData& Shop() { return *core::ProviderContainer::Instance->Data->shopData; }

  // The seller stands on the place, with room to walk behind it.
  void Cashier(const Place& place) {
    Node& node = _builder.Add({place.name, {.place = place.name, .offset = {0, 0, 1.1f}}}, "Till");
    AddMenu(node, MenuType::SimpleInteraction, "cashier");
    node.AddComponent<ShowcaseInteraction>(WordIDs::use_shop, Shop().uniteWeaponsCategory);
  }

  void Food(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 0.9f, "Till");
    AddMenu(node, MenuType::FoodShopInteraction, "food");
    node.AddComponent<FoodShopInteraction>(engine::TheContent().Require<shop::FoodList>("food/stand"),
                                           "food_stand");
  }

  void ShopPopup(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 0, "");
    AddTrigger(node, {2, 2});
    node.AddComponent<InteractiveShopPopup>(Shop().uniteWeaponsCategory, AddPart(node, "StandRing", {}));
  }

  void Wardrobe(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 1, "Wardrobe");
    Node& placement = Node::Create("Placement", &node);
    placement.SetLocalPosition({0, 0, 1.5f});
    Node& icon = AddPart(node, "HintMark", {0, 2.5f, 0});
    AddMenu(node, MenuType::SimpleInteraction, "wardrobe");
    auto& entry =
        node.AddComponent<SkinCustomizationInteraction>(WordIDs::job_board_wardrobe, placement, icon);
    entry.eventTitle = "wardrobe";
    _wardrobes[&place] = &entry;
  }

  void Progression(const Place& place) {
    ProgressionTypes type = place.kind == PlaceKind::PetShop ? ProgressionTypes::Pet
                            : place.what == "robot"          ? ProgressionTypes::Robot
                                                             : ProgressionTypes::Vehicle;
    Node& node = _builder.AddBefore(place.name, 0, "ScannerConsole");
    AddMenu(node, MenuType::SimpleInteraction, "progression");
    node.AddComponent<ProgressionEntryInteraction>(type);
    if (type != ProgressionTypes::Pet) AddPlatform(node);
  }

  // The pad beside it (content/city/fair.json), on which the next robot or car grows part by part.
  void AddPlatform(Node& console) {
    Node& platform = Node::Create("Platform", &console);
    platform.SetLocalPosition({5.2f, 0.28f, 0});
  }

  void MemeCard(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 0, "", ThingsBuilder::kSought);
    node.AddComponent<engine::BoxCollider>(engine::Vec3(0.7f, 1.7f, 0.7f), engine::Vec3(0, 1.1f, 0));
    Node& card = AddPart(node, "HiddenCard", {});
    for (engine::Collider* shape : card.GetBelow<engine::Collider>(true))
      shape->GetNode().RemoveComponent(*shape);
    KeepTurning(card);
    Node& ray =
        AddPart(node, "LightShaft", {0, 2, 0}, {.color = engine::Color::Hex(0xFFC531).WithAlpha(0.4f)});
    ray.Require<engine::MeshRenderer>().castsShadow = false;
    HideInCinematics(node);
    AddMenu(node, MenuType::SimpleInteraction, "meme_card");
    node.AddComponent<MemeCardInteraction>(
        WordIDs::button_take, engine::TheContent().Require<state::MemeCardObject>("items/" + place.what));
  }

  void Arcade(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 0.7f, "ArcadeCabinet", ThingsBuilder::kSought);
    AddHint(node, 2.3f);
    node.AddComponent<InteractiveArcadeMachine>();
    node.AddComponent<HidingActivityView>(InteractiveArcadeMachine::Feature);
  }

  void EventAttractor(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 0, "EventBooth", ThingsBuilder::kSought);
    AddHint(node, 3.1f);
    AddMenu(node, MenuType::EventActionInteraction, "event_action");
    node.AddComponent<EventActionInteraction>();
  }

  const Place& NearestStart(core::MiniGameType job, Vec3 to) const {
    std::vector<const Place*> parked = _builder.city.FindAll(PlaceKind::ParkedVehicles);
    std::erase_if(parked,
                  [&](const Place* place) { return place->what != MiniGameInteraction::VehicleOf(job); });
    return **std::ranges::min_element(
        parked, {}, [&](const Place* place) { return Vec3::Distance(place->position, to); });
  }

  void JobBoard(const Place& place) {
    Node& node = _builder.AddBefore(place.name, 1.5f, "JobBoard", ThingsBuilder::kSought);
    AddHint(node, 3.3f);
    AddMenu(node, MenuType::VacanciesInteraction, place.name);
    auto& board = node.AddComponent<VacanciesInteraction>();
    auto mark = [&](const Place& job) -> Node& {
      Node& start = Node::Create(job.name, &node);
      start.SetPosition(job.position);
      return start;
    };
    board.police = mark(NearestStart(core::MiniGameType::Hunter, place.position));
    board.ambulance = mark(NearestStart(core::MiniGameType::Ambulance, place.position));
    board.taxi = mark(NearestStart(core::MiniGameType::Taxi, place.position));
    board.kitchen = mark(_builder.city.Find("kitchen"));
    board.wardrobe = _wardrobes[_builder.city.Nearest(PlaceKind::Wardrobe, place.position)];
  }

  ThingsBuilder& _builder;
  std::map<const Place*, SkinCustomizationInteraction*> _wardrobes;
};

}  // namespace

void PlaceFeatureEntries(ThingsBuilder& builder) { FeatureEntries(builder).PlaceAll(); }

}  // namespace world
