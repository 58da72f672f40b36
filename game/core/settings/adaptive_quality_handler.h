#pragma once
// Measures the frames of the gameplay scene for Auto quality.

#include <array>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/scene/objects/updatable.h"

namespace scene {
class GamePlayHandler;
}
namespace services {
struct AdEvent;
}

namespace core {

struct QualityProfile;

class AdaptiveQualityHandler : public engine::Tracked,
                               public scene::IUpdatable,
                               public scene::ILateUpdatable {
 public:
  static constexpr int BufferSize = 500, MinBufferCount = 25;
  static constexpr float SecondsPerCall = 10;  // of game time between two measurements
  static constexpr float InitialUpgradeQualityDelay = 120, MaxUpgradeQualityDelay = 1200;
  // Seconds in which nothing is measured: after a change of profile or an advert, and after a change of
  // focus.
  static constexpr float SleepAfterChange = 10, SleepAfterFocus = 5;

  AdaptiveQualityHandler(scene::GamePlayHandler& gamePlayHandler, AdaptiveQualityProvider& provider,
                         services::AdvertsProvider& advertsProvider);
  void AddListeners();
  void RemoveListeners();
  void Starting();
  void UpdateFrame() override;
  void LateUpdateFrame() override;

 private:
  void Evaluate(int percentileSlot, int offset);
  void OnProfileChanged(const QualityProfile&) { _sleepTime = SleepAfterChange; }
  void OnAdHidden(const services::AdEvent&) { _sleepTime = SleepAfterChange; }
  void OnFocus(bool) { _sleepTime = SleepAfterFocus; }

  scene::GamePlayHandler& _gamePlayHandler;
  AdaptiveQualityProvider& _provider;
  services::AdvertsProvider& _advertsProvider;
  std::array<float, BufferSize> _frameTimes{};  // seconds
  int _frameIndex = 0;                          // how many are held
  float _sleepTime = 0, _lastCallTime = 0;
  float _upgradeQualityDelay = InitialUpgradeQualityDelay, _lastTryUpgradeQualityTime = 0;
  bool _initialized = false;
  core::Subscriptions _listening;
};

}  // namespace core
