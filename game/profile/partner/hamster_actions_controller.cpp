#include "game/profile/partner/hamster_actions_controller.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/times.h"
#include "game/npc/roles/victim_roles.h"
#include "game/player/player_handler.h"
#include "game/profile/hamster_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"

namespace profile {

using core::ConfigProvider;
using core::Times;

HamsterActionsController::HamsterActionsController(scene::GamePlayHandler& game)
    : _game(game),
      _partner(*game.ProviderContainer->HamsterProvider),
      _allowedTime(Times::UtcNowDateTimeSeconds()) {
  if (game.ProviderContainer->RegistrationProvider->GetSessions() <= 1)
    _allowedTime += ConfigProvider::Config->HamsterFirstSessionTrackCooldown;
}

void HamsterActionsController::AddListeners() {
  if (!_partner.IsEnabled()) return;
  auto count = [this](auto&&...) { RegisterUsefulEvent(); };
  _listening.Add(_game.Find<scene::VictimsHandler>()->OnVictimDetectedEvent,
                 [this](npc::IRoleVictim& victim) {
                   using Category = core::UnitCategory;
                   const Category kind = victim.GetUnitCategory();
                   if ((kind == Category::Human || kind == Category::Car || kind == Category::Motorcycle ||
                        kind == Category::OtherGroundVehicle) &&
                       _game.PlayerHandler->IsRelatesToPlayer(victim.GetLastAttacker()))
                     RegisterUsefulEvent();
                 });
  _listening.Add(_game.Machine->ArrestedState.OnExitStateEvent, count);
  _listening.Add(_game.Machine->KilledState.OnExitStateEvent, count);
  state::EventMachine& events = *_game.EventMachine;
  _listening.Add(events.OnWantedStateVanished, count);
  _listening.Add(events.OnMissionCompleted, count);
  _listening.Add(_game.PaycheckHandler->OnSoftTransactionEvent, [this](const std::string& title, int) {
    if (title == "stunt") RegisterUsefulEvent();
  });
  _listening.Add(events.OnOrderComplete, count);
  _listening.Add(_game.ProviderContainer->AdvertsProvider->OnRewardedCompleteEvent, count);
}

void HamsterActionsController::RegisterUsefulEvent() {
  const int64_t now = Times::UtcNowDateTimeSeconds();
  if (now < _allowedTime) return;
  _allowedTime = now + ConfigProvider::Config->HamsterTrackCooldown;
  _partner.RegisterEvent();
}

static const scene::SceneObject<HamsterActionsController> row(
    "HamsterActionsController",
    [](scene::GamePlayHandler& game) { return std::make_unique<HamsterActionsController>(game); });

}  // namespace profile
