// Chests, presents, parcels and weapon stands.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/inventory/items.h"
#include "game/ui/animation/animations.h"
#include "game/ui/world/camera_faced_sticker.h"
#include "game/vehicles/features/garage/promo_icon.h"
#include "game/world/culling/culling_entity.h"
#include "game/world/interactables/pickups/interactive_product_item_pickup.h"
#include "game/world/interactables/pickups/interactive_weapon_temp_pickup.h"
#include "game/world/interactables/pickups/mission_pickup.h"
#include "game/world/interactables/pickups/receive_screen.h"
#include "game/world/interactables/pickups/weapon_pickups.h"
#include "game/world/interactables/surroundings.h"
#include "game/world/things/things_builder.h"

namespace world {

using engine::Node;

ui::AbstractRunnable& AddChestLid(Node& chest, Color color) {
  Node& lid = AddPart(chest, "ChestLid", {0, 0.5f, -0.32f}, {.color = color});
  auto& opening = lid.AddComponent<ui::AniChangeLocalRotation>(ui::AnimationParameters{.duration = 0.7f});
  opening.element = lid;
  opening.finishRotation = {-105, 0, 0};
  auto& creak = chest.AddComponent<engine::FeedbackPlayer>("things/chest");
  opening.Events().onStarted.Add(&creak, [&creak] { creak.PlayFeedbacks(); });
  return opening;
}

namespace {

namespace make = engine::make;

void PlaceChest(ThingsBuilder& builder, const GiftData& data) {
  Node& chest = builder.Add(data, "Chest", ThingsBuilder::kPickups, {.color = data.color});
  AddHint(chest, 1.3f);
  GiftChest* pickup = nullptr;
  if (data.gift->gift->presentFullScreen) {
    Node& screen = Node::Create("ReceiveScreen", &chest);
    auto& receive = InteractivePickupReceiveScreen::Build(screen);
    pickup = &chest.AddComponent<InteractiveProductItemPickup>(
        builder.inventory, *data.gift, screen.Require<FunGunsPurchasesScreen>(), receive);
  } else {
    pickup = &chest.AddComponent<InteractiveGiftPickup>(builder.inventory, *data.gift);
  }
  pickup->openAnimation = AddChestLid(chest, data.color);
  HideInCinematics(chest);
}

void PlaceGiftTrigger(ThingsBuilder& builder, const GiftData& data) {
  Node& node = builder.Add(data, "");
  AddTrigger(node, {1.4f, 1.4f});
  KeepTurning(AddPart(node, data.look, {0, 0.9f, 0}, {.color = data.color}));
  node.AddComponent<InteractiveGiftPickupTrigger>(builder.inventory, *data.gift);
  HideInCinematics(node);
}

void PlaceMissionPickup(ThingsBuilder& builder, const MissionPickupData& data) {
  Node& node = builder.Add(data, "Parcel", ThingsBuilder::kSought);
  AddHint(node, 1.1f);
  auto& pickup = node.AddComponent<MissionPickup>(builder.inventory, *data.item);
  pickup.pickupTitle = data.item->descriptionID;
  pickup.needNotification = true;
  pickup.inventoryItem = data.reward;
  pickup.inventoryItemAmount = data.rewardAmount;
}

void PlaceTouchPickup(ThingsBuilder& builder, const TouchPickupData& data) {
  Node& node = builder.Add(data, "", ThingsBuilder::kSought);
  AddTrigger(node, {1.6f, 1.6f});
  KeepTurning(AddItemHolder(node, *data.weapon->item, 1, 0.9f));
  node.AddComponent<InteractiveWeaponPickup>(*data.weapon, data.ammo);
  HideInCinematics(node);
}

void PlaceDisplayStand(ThingsBuilder& builder, const WeaponData& data) {
  Node& node = builder.Add(data, "Plinth");
  KeepTurning(AddItemHolder(node, *data.weapon, 1.35f, 0.9f));
  node.AddComponent<InteractiveWeaponPreview>(builder.inventory, *data.weapon);
}

// Above the weapon and turned to the camera: the badge, and the ring round it.
void AddSigns(Node& look, InteractiveWeaponTempPickup& stand) {
  Node& signs = Node::Create("Signs", &look);
  auto& sticker = signs.AddComponent<ui::CameraFacedSticker>();
  sticker.startTarget = look;
  sticker.offset = 2.1f;
  Node& badge = Node::Build("Badge", &signs,
                            engine::TheContent().Require<engine::Template>("vehicles/promo_icon").build);
  badge.SetLocalScale(Vec3::One() * 0.35f);
  stand.promoIcon = badge.Require<vehicles::PromoIcon>();
  stand.progress = ui::FacingSheet("Progress", 120, 120, 0.006f)
                       .With(make::Icon("hud/ring", 120).Center().Tint("accent").Keep(stand.progressImage))
                       .Build(signs);
  stand.progressImage->filling = engine::Image::Filling::Radial;
}

// Zones and navigation ask for it wherever the player is, so only its look is culled.
void PlaceRentStand(ThingsBuilder& builder, const WeaponData& data) {
  Node& node = builder.Add(data, "", ThingsBuilder::kNeverCulled);
  AddTrigger(node, {3, 3});
  auto& stand = node.AddComponent<InteractiveWeaponTempPickup>(builder.inventory, *data.weapon);
  stand.ammo = data.ammo;
  stand.skipAd = data.isFree;
  stand.onPickedEvent.Add(&stand, [&node] { PlayEffect(core::EffectName::SoundPowerUp, node.Position()); });
  Node& look = AddPart(node, "StandRing", {});
  KeepTurning(AddItemHolder(look, *data.weapon, 1.15f, 1.2f));
  AddSigns(look, stand);
  CullingEntity::AddTo(look, ThingsBuilder::kPickups);
}

}  // namespace

void PlacePickups(ThingsBuilder& builder, const CityThings& things) {
  for (const auto& data : things.chests) PlaceChest(builder, data);
  for (const auto& data : things.giftTriggers) PlaceGiftTrigger(builder, data);
  for (const auto& data : things.missionPickups) PlaceMissionPickup(builder, data);
  for (const auto& data : things.touchPickups) PlaceTouchPickup(builder, data);
  for (const auto& data : things.displayStands) PlaceDisplayStand(builder, data);
  for (const auto& data : things.rentStands) PlaceRentStand(builder, data);
}

}  // namespace world
