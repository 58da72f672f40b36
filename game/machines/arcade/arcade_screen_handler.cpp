#include "game/machines/arcade/arcade_screen_handler.h"

#include "engine/scene/node.h"
#include "game/core/screens/windows/page.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/arcade_screen.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"

namespace machines {

void ArcadeScreenHandler::AddListeners() {
  _listening.Add(_events.OnArcadeScreenShown, this, &ArcadeScreenHandler::ShowScreen);
  _listening.Add(_provider.OnShowAdEvent,
                 [this] { _adverts.ShowInterstitial(services::AdvertsPlacements::PlacementArcade, {}); });
}

void ArcadeScreenHandler::RemoveListeners() {
  _listening.Clear();
  if (_screen) _screen->GetNode().Destroy();
  _screen.Clear();
}

void ArcadeScreenHandler::ShowScreen(const ArcadeScreenData& data) {
  if (_screen) return;
  _data = data;
  core::pieces::Page("Arcade", {.player = state::PlayerPauseType::Shop})
      .Component<ArcadeScreen>(&_provider, this)
      .Keep(_screen)
      .Build();
  _provider.OnShowEvent();
  OnScreenOpenedEvent(_data);
}

void ArcadeScreenHandler::CloseScreen() {
  if (!_screen) return;
  _screen->GetNode().Destroy();
  _screen.Clear();
  _provider.OnCloseEvent();
  OnScreenClosedEvent(_data, true, false);
  _provider.OnShowAdEvent();
}

static const scene::SceneObject<ArcadeScreenHandler> row("ArcadeScreenHandler",
                                                         [](scene::GamePlayHandler& game) {
                                                           return std::make_unique<ArcadeScreenHandler>(
                                                               *game.ProviderContainer->ArcadeProvider,
                                                               *game.EventMachine, *game.PaycheckHandler);
                                                         });

}  // namespace machines
