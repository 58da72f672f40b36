// The scene objects that the root makes of the game's ground. Every feature has its row in its own file.

#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/gameplay/time_scale_handler.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/modes/game_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/toasts/receive_item_screen.h"
#include "game/ui/toasts/ui_service_provider.h"

namespace scene {
namespace {

using Game = GamePlayHandler;

template <class T>
std::unique_ptr<T> Plain(Game&) {
  return std::make_unique<T>();
}

const SceneObject<state::PlayerMachine> playerMachine("PlayerMachine", Plain<state::PlayerMachine>, nullptr,
                                                      &Game::PlayerMachine);
const SceneObject<state::GameMachine> gameMachine(
    "GameMachine", [](Game& game) { return std::make_unique<state::GameMachine>(*game.EventMachine); },
    nullptr, &Game::Machine);
const SceneObject<TimeScaleHandler> timeScaleHandler(
    "TimeScaleHandler",
    [](Game& game) {
      auto self = std::make_unique<TimeScaleHandler>(*game.ProviderContainer->TimeScaleProvider);
      self->Register(game.ProviderContainer->SettingsProvider);
      self->Register(game.ProviderContainer->AdvertsProvider);
      self->Register(game.ProviderContainer->ShopProvider);
      self->Register(game.ProviderContainer->UIServiceProvider->ReceiveItemScreen.Get());
      return self;
    },
    nullptr, &Game::TimeScaleHandler);

// The player can switch the police off, also while they are after him.
const SceneStep policeSwitch(
    "PoliceSwitch",
    [](Game& game) {
      core::SettingsProvider& settings = *game.ProviderContainer->SettingsProvider;
      settings.OnPoliceStateChanged.Add(game.Machine, &state::GameMachine::SetPoliceEnabled);
      game.Machine->SetPoliceEnabled(settings.GetPoliceState());
    },
    [](Game& game) {
      game.ProviderContainer->SettingsProvider->OnPoliceStateChanged.Remove(
          game.Machine, &state::GameMachine::SetPoliceEnabled);
    });

}  // namespace
}  // namespace scene
