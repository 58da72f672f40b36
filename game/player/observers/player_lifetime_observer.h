/*
 * Declares the observer that sits between the sources of kills and stunts and the player's
 * profile, and that repeats both as events for others.
 */
#pragma once
// Counts the player's kills, and the stunts that pay, in his profile.

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/player/observers/player_kills_observer.h"

namespace scene {
class PaycheckHandler;
}
namespace vehicles {
class PlayerVehicleStuntsObserver;
struct StuntData;
}  // namespace vehicles

namespace player {

class PlayerLifetimeObserver : public engine::Tracked {
 public:
  // Kept as a reference, so the provider must outlive the observer.
  explicit PlayerLifetimeObserver(state::PlayerProvider& playerProvider) : _playerProvider(playerProvider) {}
  void Init(scene::PaycheckHandler& paycheckHandler, vehicles::PlayerVehicleStuntsObserver& stuntsObserver,
            PlayerKillsObserver& killsObserver);
  void AddListeners();
  void RemoveListeners();

  engine::Event<const PlayerKillEvent&> OnKillEvent;
  // Sent only for stunts that pay, unlike the source's own event.
  engine::Event<const vehicles::StuntData&> OnStuntEvent;

 private:
  void OnKill(const PlayerKillEvent& kill);
  void OnStuntComplete(const vehicles::StuntData& stunt);

  state::PlayerProvider& _playerProvider;
  // These three are null until Init.
  scene::PaycheckHandler* _paycheckHandler = nullptr;
  vehicles::PlayerVehicleStuntsObserver* _stuntsObserver = nullptr;
  PlayerKillsObserver* _killsObserver = nullptr;
};

}  // namespace player
