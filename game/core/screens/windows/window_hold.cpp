#include "game/core/screens/windows/window_hold.h"

#include <algorithm>
#include <vector>

#include "game/core/screens/frees_cursor.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/player_machine.h"

namespace core {
namespace {

std::vector<const WindowHold*> holdingPlayer, holdingTime;

void BlockNotices(int change) {
  auto* services = ProviderContainer::Instance;
  if (services && services->EventMachine) services->EventMachine->FireProfileLevelingBlocked(change);
}

}  // namespace

bool WindowHold::HoldsTime() { return !holdingTime.empty(); }

void WindowHold::Take(const WindowNeeds& needs) {
  Release();
  _needs = needs;
  _isHeld = true;
  if (needs.mouse) FreesCursor::Hold();
  if (needs.notices) BlockNotices(+1);
  if (needs.player) PausePlayer();
  auto* services = ProviderContainer::Instance;
  if (needs.time && services && services->TimeScaleProvider) {
    holdingTime.push_back(this);
    _time = services->TimeScaleProvider;
    _time->Pause();
  }
}

void WindowHold::Release() {
  if (!std::exchange(_isHeld, false)) return;
  std::erase(holdingTime, this);
  if (auto time = std::exchange(_time, {})) time->Play();
  ReleasePlayer();
  if (_needs.notices) BlockNotices(-1);
  if (_needs.mouse) FreesCursor::LetGo();
}

// The player's own pauses don't nest, so the last hold ends the one that the first began.
void WindowHold::PausePlayer() {
  auto* game = scene::GamePlayHandler::Instance;
  if (!game || !game->PlayerMachine) return;  // the main menu has no player
  _player = game->PlayerMachine;
  holdingPlayer.push_back(this);
  _player->Pause(*_needs.player);
  // While he lies on the ground a pause is ignored: it begins as he gets up.
  _whenUp = _player->ExplorationState.OnEnterStateEvent.Add(this, [this] { _player->Pause(*_needs.player); });
}

void WindowHold::ReleasePlayer() {
  std::erase(holdingPlayer, this);
  auto player = std::exchange(_player, {});
  if (!player) return;
  player->ExplorationState.OnEnterStateEvent.Remove(_whenUp);
  auto isSame = [&](const WindowHold* other) { return other->_player == player; };
  if (std::ranges::none_of(holdingPlayer, isSame)) player->UnPause();
}

}  // namespace core
