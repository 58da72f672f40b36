#pragma once
// Whenever the game takes control away or gives it back, what the player was holding down is let go.

#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"

namespace services {
struct AdEvent;
}

namespace player {

class InputManager;
class PlayerHandler;

class PlayerInputObserver : public engine::Tracked {
 public:
  void Init(PlayerHandler& player, InputManager& input, services::AdvertsProvider& adverts,
            core::TimeScaleProvider& timeScaleProvider);
  void AddListeners();
  void RemoveListeners();

 private:
  void ResetInput();
  void OnTeleported(engine::Vec3) { ResetInput(); }
  void OnAdvertStarted(const std::string&, const std::string&) { ResetInput(); }
  void OnAdFinished(const services::AdEvent&) { ResetInput(); }

  engine::Ref<InputManager> _input;
  engine::Ref<PlayerHandler> _player;
  engine::Ref<services::AdvertsProvider> _adverts;
  engine::Ref<core::TimeScaleProvider> _timeScaleProvider;
  core::Subscriptions _listening;
};

}  // namespace player
