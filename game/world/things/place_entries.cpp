// Things with a menu that stand where the content says: counters, weapons to keep, healing, drinks, the scanner.

#include "game/world/things/place_entries.h"

#include "engine/anim/tween.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/physics/collider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/ui/world/shop_discount.h"
#include "game/world/interactables/entries/shop_entries.h"
#include "game/world/interactables/entries/simple_entries.h"
#include "game/world/things/drinks_machine.h"

namespace world {
namespace {

using core::EffectName;
using core::MenuType;
using core::WordIDs;
using engine::FeedbackPlayer;
using engine::Node;

// On the side from which he buys.
void AddPriceSign(Node& counter, const state::PurchasableObject& item) {
  constexpr float kScale = 0.72f;
  Node& sign = Node::Create("Price", &counter);
  sign.SetLocalPose({0, 0.68f, 0.27f}, Quat::Yaw(180));
  sign.SetLocalScale(Vec3::One() * kScale);
  ui::ShopDiscount::Make(item).Build(sign);
}

void PlaceCounterRow(ThingsBuilder& builder, const CounterRowData& row) {
  Spot spot = row.spot;
  for (const CounterRowData::Offer& offer : row.offers) {
    Node& node = builder.Add({row.name + ":" + offer.item->Key(), spot}, "Counter");
    spot.offset += Quat::Yaw(spot.turn) * Vec3(-row.spacing, 0, 0);
    AddItemHolder(node, *(offer.extra ? offer.extra : offer.item)->item, 1.32f, 0.72f);
    AddPriceSign(node, *offer.item);
    AddMenu(node, MenuType::ShopInteraction, "counter");
    ShopInteraction& counter =
        offer.extra ? node.AddComponent<ShopExtraInteraction>(builder.inventory, *offer.item, *offer.extra)
                    : node.AddComponent<ShopInteraction>(builder.inventory, *offer.item);
    RingUpAndSave(counter);
    if (offer.item->PurchasableType() != state::PurchasableType::Vehicle) continue;
    counter.onBuy.Add(&node, [] {  // it is nowhere to be seen: it comes when he phones
      scene::GamePlayHandler::Instance->EventMachine->FireSuccessNotify(WordIDs::added_to_your_vehicles);
    });
  }
}

// The weapon goes, its plinth stays.
void PlaceWeapon(ThingsBuilder& builder, const WeaponData& data) {
  Node& plinth = builder.Add({data.name + "_plinth", data.spot}, "Plinth");
  Node& node = Node::Create(data.name, &plinth);
  node.AddComponent<engine::BoxCollider>(Vec3(0.9f, 1.7f, 0.9f), Vec3(0, 0.85f, 0));
  KeepTurning(AddItemHolder(node, *data.weapon, 1.35f, 0.9f));
  AddMenu(node, MenuType::SimpleInteraction, "weapon");
  auto& entry = node.AddComponent<WeaponInteraction>(*data.weapon);
  entry.interactText = WordIDs::button_take;
  entry.lockedText = WordIDs::use_weapon_locked;
  entry.ammoCount = data.ammo;
  entry.lockedFeedback = node.AddComponent<FeedbackPlayer>("ui/failure");
  for (const Spot& spot : data.switches) {
    entry.Lock();
    auto& lever = PlaceSwitch(builder, {data.name + "_switch", spot}, WordIDs::use_switch);
    lever.turnOnEvent.Add(&entry, &WeaponInteraction::UnLock);
    lever.turnOffEvent.Add(&entry, &WeaponInteraction::Lock);
  }
}

// Its post stays when it is used up.
void PlaceHealingBox(ThingsBuilder& builder, const ThingData& data) {
  constexpr int kHealth = 50;
  Node& node = AddPart(builder.Add({data.name + "_post", data.spot}, "HealingPost"), "HealingBox", {});
  node.name = data.name;
  AddHint(node, 1.9f);
  AddMenu(node, MenuType::SimpleInteraction, "healing");
  node.AddComponent<HealInteraction>(WordIDs::use_heal, kHealth, EffectName::HealingExplosion);
}

// The machine stays; the next cup takes a while.
void PlaceDrinksMachine(ThingsBuilder& builder, const ThingData& data) {
  Node& machine = builder.Add(data, "Vending", ThingsBuilder::kPickups, {.variant = 1});
  Node& front = Node::Create(data.name + "_cup", &machine);
  front.AddComponent<engine::BoxCollider>(Vec3(1, 1.95f, 0.8f), Vec3(0, 0.96f, 0));
  AddMenu(front, MenuType::SimpleInteraction, "drinks");
  machine.AddComponent<DrinksMachine>(
      front.AddComponent<EffectInteraction>(WordIDs::use_drink, EffectName::ActionDrink));
}

void PlaceScanner(ThingsBuilder& builder, const ThingData& data) {
  Node& node = builder.Add(data, "ScannerConsole", ThingsBuilder::kSought);
  Node& screen =
      Node::Build("Scanner", &node, engine::TheContent().Require<engine::Template>("ui/city_scanner").build);
  screen.SetLocalPose({0, 1.5f, 0.1f}, Quat::Yaw(180));
  // Only that scenario would let the player go again.
  if (!scene::SceneRows::Find("CityScannerScenario")) return;
  AddHint(node, 2.4f);
  AddMenu(node, MenuType::SimpleInteraction, "scanner");
  node.AddComponent<CinematicInteraction>(WordIDs::use_scanner, core::Cinematic::CityScanner);
}

}  // namespace

SwitcherEventInteraction& PlaceSwitch(ThingsBuilder& builder, const ThingData& data, WordIDs title) {
  constexpr float kTilt = 40;  // degrees
  Node& post = builder.Add(data, "ButtonPost");
  Node& lever = AddPart(post, "Lever", {0, 1.2f, 0.11f});
  lever.SetLocalRotation(Quat::FromEuler(kTilt, 0, 0));
  AddMenu(post, MenuType::SimpleInteraction, "switch");
  auto& entry = post.AddComponent<SwitcherEventInteraction>(title, false);
  auto& click = post.AddComponent<FeedbackPlayer>("things/switch");
  for (auto [event, tilt] : {std::pair(&entry.turnOnEvent, -kTilt), std::pair(&entry.turnOffEvent, kTilt)}) {
    event->Add(&lever, [&lever, &click, to = Vec3(tilt, 0, 0)] {
      click.PlayFeedbacks();
      engine::TweenLocalRotation(lever, -to, to, {.duration = 0.15f});
    });
  }
  return entry;
}

void RingUpAndSave(ShopInteraction& counter) {
  auto& till = counter.GetNode().Parent()->AddComponent<FeedbackPlayer>("things/till");
  counter.onBuy.Add(&till, [&till] {
    till.PlayFeedbacks();
    core::ProviderContainer::Instance->SaveMachine->InventoryStorage->RequestFlush();
  });
}

void PlaceEntries(ThingsBuilder& builder, const CityThings& things) {
  for (const auto& data : things.counterRows) PlaceCounterRow(builder, data);
  for (const auto& data : things.weapons) PlaceWeapon(builder, data);
  for (const auto& data : things.healingBoxes) PlaceHealingBox(builder, data);
  for (const auto& data : things.drinksMachines) PlaceDrinksMachine(builder, data);
  for (const auto& data : things.scanners) PlaceScanner(builder, data);
}

}  // namespace world
