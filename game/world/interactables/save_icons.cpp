#include "game/world/interactables/save_icons.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/text/word_ids.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/saved_game/garage_data.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/saved_game/spawn_data.h"
#include "game/state/storage/storage.h"
#include "game/ui/animation/idle_animations.h"
#include "game/vehicles/features/garage/vehicle_promo_view.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/interactables/surroundings.h"

namespace world {

using scene::GamePlayHandler;

SavingIcon::SavingIcon(int worldId, ui::AniWorldIcon& iconAnimation)
    : _worldId(worldId), _iconAnimation(iconAnimation) {}

void SavingIcon::ListenTo(engine::Event<>& saved) {
  _isTouched = false;
  _listening.Add(saved, [this] {
    if (std::exchange(_isTouched, false)) _iconAnimation->TriggeredState();
  });
}

bool SavingIcon::IsResting() const {
  return _lastTime && engine::TheClock().Time() - *_lastTime < SavingExpireTime;
}

void SavingIcon::BeginSave(const char* advertPlacement) {
  RequestGiftInterstitial(advertPlacement);
  _isTouched = true;
  _lastTime = engine::TheClock().Time();
}

void InteractiveSaveIcon::OnEnabled() {
  if (auto* game = GamePlayHandler::Instance) ListenTo(game->SaveMachine->SpawnStorage->OnSavedEvent);
}

void InteractiveSaveIcon::OnTriggerEnter(engine::Collider& other) {
  if (IsResting() || !IsMovingPlayer(other)) return;
  BeginSave("save_home_icon");
  GamePlayHandler::Instance->Save(_worldId);
}

void InteractiveGarageIcon::OnEnabled() {
  if (auto* game = GamePlayHandler::Instance) ListenTo(game->SaveMachine->GarageStorage->OnSavedEvent);
}

void InteractiveGarageIcon::OnTriggerEnter(engine::Collider& other) {
  GamePlayHandler* game = GamePlayHandler::Instance;
  const engine::Node& vehicle = MoverOf(other);
  if (!game || IsResting() || !game->PlayerHandler->IsPlayerVehicle(&vehicle)) return;
  auto* promo = vehicle.GetComponent<vehicles::IEnterablePromoVehicle>();
  auto* unit = vehicle.GetComponent<npc::UnitData>();
  const bool isLent =
      (promo && promo->IsPromo()) ||
      game->RentProvider->IsVehicleRented(vehicle.GetFirstBelow<vehicles::IEnterableVehicle>());
  if (isLent || !unit || !unit->settings || !game->CanSaveVehicle(unit->settings)) return;
  BeginSave("save_garage_icon");
  game->SaveVehicle(_worldId, unit->settings->ID());
  game->EventMachine->FireSuccessNotify(core::WordIDs::map_garage_about);
}

}  // namespace world
