// Puts the kitchen's stations into the pizzeria, and its handler into the scene. The city's places of the kind
// KitchenSpot are where the cook stands; each piece of furniture stands before one of them.

#include "engine/feedback/feedback.h"
#include "engine/physics/collider.h"
#include "engine/render/scenery/room_light.h"
#include "game/core/base/tags_layers.h"
#include "game/core/screens/pieces.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/job_facts.h"
#include "game/minigames/jobs/kitchen/kitchen_entry_interaction.h"
#include "game/minigames/jobs/kitchen/kitchen_handler.h"
#include "game/player/camera/player_walking_camera.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/shows.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/world/hiding/hiding_activity_view.h"
#include "game/world/models/things/pizzeria.h"
#include "game/world/things/things_builder.h"

namespace minigames {
namespace {

namespace make = engine::make;
using engine::Node;
using engine::Vec3;
using scene::GamePlayHandler;
using world::kPizzeriaInside;
using world::kWorktopHeight;
using world::ThingsBuilder;

constexpr float kReach = 2;  // metres from the cook to what he works at

Node& AddFurniture(ThingsBuilder& things, const char* place, const char* prop) {
  return things.AddBefore(place, kReach, prop, ThingsBuilder::kSought);
}

Node& AddChild(Node& parent, const char* name, Vec3 position) {
  Node& child = Node::Create(name, &parent);
  child.SetLocalPosition(position);
  return child;
}

// The trigger reaches above the cook's eyes, so that he need not look down to put something there; and where it
// reaches below the worktop as well, it also takes what is held against the side of the furniture. It stays on the
// default layer: the triggers' own does not meet loose things.
template <class Station>
Station& AddStation(Node& furniture, engine::Vec2 size, const char* feedback, float below = 0) {
  constexpr float kAbove = 1.3f;
  Node& node = AddChild(furniture, "Station", {0, kWorktopHeight, 0});
  node.SetActive(false);
  node.AddComponent<engine::BoxCollider>(Vec3(size.x, kAbove + below, size.y),
                                         Vec3(0, (kAbove - below) / 2, 0))
      .SetTrigger(true);
  auto& station = node.AddComponent<Station>();
  station.placedAnimation =
      AddChild(furniture, "Feedback", node.LocalPosition()).AddComponent<engine::FeedbackPlayer>(feedback);
  return station;
}

// A glowing ring on the worktop, and above it a bubble with what belongs there. Returns the bubble's picture.
engine::Image& Mark(Node& node, const std::string& sprite, Vec3 bubbleAt = {0, 1.15f, 0}) {
  constexpr float kUnits = 160, kMetres = 0.62f;
  world::AddPart(node, "StationRing", {});
  Node& bubble = AddChild(node, "Bubble", bubbleAt);
  auto& sticker = bubble.AddComponent<ui::CameraFacedSticker>();
  sticker.keepPosition = sticker.blockPitchRotation = true;
  engine::Ref<engine::Image> picture;
  auto plate = core::pieces::Plate("Plate", "tag").Size(kUnits - 32, kUnits - 32).At(engine::Place::Top);
  plate.With(make::Icon(sprite, 96).Center().Keep(picture));
  ui::FacingSheet("Sign", kUnits, kUnits, kMetres / kUnits)
      .With(plate, make::Icon("down", 48).Tint("accent").At(engine::Place::Bottom, 0, -6))
      .Build(bubble);
  return *picture;
}

KitchenRoom& AddRoom(ThingsBuilder& things, const KitchenSettings& settings) {
  Node& node = things.Add({"kitchen_room", {.building = "pizzeria"}}, "", ThingsBuilder::kNeverCulled);
  node.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerIgnoreRaycast);
  Vec3 middle = Vec3::Up() * (kPizzeriaInside.y / 2);
  auto& volume = node.AddComponent<engine::BoxCollider>(kPizzeriaInside, middle);
  volume.SetTrigger(true);
  volume.SetEnabled(false);
  auto& room = node.AddComponent<KitchenRoom>();
  Vec3 lit = node.Rotation() * (kPizzeriaInside + Vec3::One() * 0.1f);
  AddChild(node, "Lamps", middle)
      .AddComponent<engine::RoomLight>(Vec3(std::fabs(lit.x), lit.y, std::fabs(lit.z)),
                                       engine::Color::Hex(0xFFF4E2));

  constexpr float kHalfItem = 0.16f;  // metres
  Node& counter = AddFurniture(things, "kitchen_ingredients", "IngredientCounter");
  float x = world::kPantryStep * float(settings.pantry.size() - 1) / 2;
  for (const KitchenIngredientData* ingredient : settings.pantry) {
    Node& spot = AddChild(counter, "Spawner", {x, kWorktopHeight + kHalfItem, 0.05f});
    room.spawners.emplace_back(spot.AddComponent<KitchenIngredientSpawner>(*ingredient));
    x -= world::kPantryStep;
  }
  return room;
}

KitchenConstructionPlace& AddTable(ThingsBuilder& things) {
  // All round the table: whoever looks down at the pizza holds the next piece lower than the worktop.
  auto& table = AddStation<KitchenConstructionPlace>(AddFurniture(things, "kitchen_assembly", "PizzaTable"),
                                                     {3.2f, 1.9f}, "kitchen/topping", 0.6f);
  table.currentIngredient = Mark(table.GetNode(), "kitchen/dough");
  table.iconChanged = ui::shows::Punch(table.currentIngredient->GetNode());
  return table;
}

KitchenCookingPlace& AddOven(ThingsBuilder& things) {
  auto& oven = AddStation<KitchenCookingPlace>(AddFurniture(things, "kitchen_oven", "PizzaOven"), {1, 0.9f},
                                               "kitchen/baking");
  oven.placedAnimation->GetNode().SetLocalPosition(
      {0, kWorktopHeight, -0.75f});  // the fire, behind the pizza
  oven.burner = world::AddPart(oven.GetNode(), "OvenGlow", {});
  oven.information = AddChild(oven.GetNode(), "Information", {});
  Mark(*oven.information, "kitchen/flame", {0, 1.25f, 0.4f});
  return oven;
}

Node& AddEntry(ThingsBuilder& things) {
  Node& node = AddFurniture(things, "kitchen", "StandRing");
  node.AddComponent<engine::BoxCollider>(Vec3(0.9f, 2, 0.9f), Vec3::Up());
  world::KeepTurning(world::AddPart(node, "CooksHat", {0, 1.05f, 0}));
  // Seen from the street: there the marker on the way to it ends.
  world::KeepTurning(world::AddPart(node, "HintMark", {0, 2.2f, 0}));
  world::AddMenu(node, core::MenuType::MiniGameInteraction, "kitchen");
  node.AddComponent<world::HidingActivityView>(KitchenState::Feature);
  return node;
}

const scene::ScenePart part("Kitchen", [](scene::SceneBuild& build) {
  ThingsBuilder things(build.Add("Pizzeria"), build.city,
                       *core::ProviderContainer::Instance->InventoryMachine->Settings().inventory);
  auto& packing = AddStation<KitchenPackingPlace>(AddFurniture(things, "kitchen_packing", "PackingTable"),
                                                  {1.5f, 1.1f}, "kitchen/packing");
  Mark(packing.GetNode(), "kitchen/box");
  auto& hatch = AddStation<KitchenDeliveryPlace>(AddFurniture(things, "kitchen_delivery", "ServingCounter"),
                                                 {2, 1}, "kitchen/serving");
  Mark(hatch.GetNode(), "kitchen/bell", {0, 1.05f, 0.3f});
  build.game.Bind(KitchenBindings{.room = AddRoom(things, *build.game.Data->kitchenManagerData->settings),
                                  .constructionPlace = AddTable(things),
                                  .cookingPlace = AddOven(things),
                                  .packingPlace = packing,
                                  .deliveryPlace = hatch,
                                  .entry = AddEntry(things),
                                  .ingredientHintTemplate = "kitchen/arrow"});
  things.Finish();
});

const scene::SceneObject<KitchenHandler> row(
    "KitchenHandler",
    [](GamePlayHandler& game) {
      return std::make_unique<KitchenHandler>(game, game.Bindings<KitchenBindings>(),
                                              *game.Data->kitchenManagerData);
    },
    [](GamePlayHandler& game, KitchenHandler& self) {
      Node& entry = *game.Bindings<KitchenBindings>().entry;
      auto& facts = entry.AddComponent<JobFacts>(*game.MiniGameHandler, *game.MiniGameMachine);
      self.Init(JobWorld::Of(game), *game.PlayerWalkingCamera->Grabber(),
                *game.PlayerWalkingCamera->ItemManager(),
                entry.AddComponent<KitchenEntryInteraction>(facts, *game.MiniGameMachine));
    });

}  // namespace
}  // namespace minigames
