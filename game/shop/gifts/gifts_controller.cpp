#include "game/shop/gifts/gifts_controller.h"

#include "game/core/start/provider_container.h"
#include "game/core/text/ln.h"
#include "game/core/text/strings.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/shop/gifts/gifts_service_data.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/loot_data.h"
#include "game/state/saved_game/save_machine.h"

namespace shop {

void GiftsController::PickupSilent(const GiftPickupItem& pickup) {
  _links.gifts.ApplyPickupGift(pickup, 1);
  if (_links.pedestrians) _links.pedestrians->SpawnNearPlayer(pickup.gift->nearbyPedestrians);
  _links.save.AutoSave();
  OnLootPickedEvent(*pickup.gift);
}

void GiftsController::Pickup(const GiftPickupItem& pickup) {
  const GiftDayItem& gift = *pickup.gift;
  PickupSilent(pickup);
  OnWorldLootBoxPickedEvent(gift);

  state::LootData loot;
  loot.Icon = gift.iconRef;
  if (const int64_t money = gift.GetMoneyValue(); money > 0) {
    loot.Title = core::Strings::FormatGreen(core::Strings::GetPositiveSignedCount(int(money)));
  } else {
    loot.Title = core::Ln::Get(gift.description);
    if (gift.descriptionCount >= 1) loot.Title += " " + core::Strings::GetXMultiplier(gift.descriptionCount);
  }
  loot.OnComplete = [self = engine::Ref(*this)] {
    if (self) self->ShowInterstitial("chest_close");
  };
  _links.events.FireLootPresent(loot);
}

void GiftsController::ShowInterstitial(const std::string& placement) {
  _links.adverts.ShowInterstitial(
      placement, [] {}, core::InterStyle::Instant);
}

static const scene::SceneObject<GiftsController> row(
    "GiftsController",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      return std::make_unique<GiftsController>(
          GiftsController::Links{*services.GiftsProvider, *game.SaveMachine, *game.EventMachine,
                                 *services.AdvertsProvider, game.PedestriansHandler});
    },
    nullptr, &scene::GamePlayHandler::GiftsController);

}  // namespace shop
