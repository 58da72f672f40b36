/*
 * Gathers frame times while Auto quality is on and turns them into frame rates, by which the
 * provider picks a profile. UpdateFrame fills a buffer until enough time or enough frames have
 * gone by; Evaluate then sorts it, reports the rates and asks for a decision. The decision is only
 * a request: LateUpdateFrame has it applied, and the event that follows puts the measuring to
 * sleep for a while. Nothing is measured before Starting has run.
 */
#include "game/core/settings/adaptive_quality_handler.h"

#include <algorithm>
#include <numeric>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/settings/adaptive_quality_provider.h"
#include "game/core/start/provider_container.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/adverts/adverts_provider.h"

namespace core {
namespace {
constexpr int kLastSlot = AdaptiveQualityHandler::BufferSize - 1;
}  // namespace

AdaptiveQualityHandler::AdaptiveQualityHandler(scene::GamePlayHandler& gamePlayHandler,
                                               AdaptiveQualityProvider& provider,
                                               services::AdvertsProvider& advertsProvider)
    : _gamePlayHandler(gamePlayHandler), _provider(provider), _advertsProvider(advertsProvider) {}

void AdaptiveQualityHandler::AddListeners() {
  _listening.Add(_provider.OnAdaptiveQualityProfileChanged, this, &AdaptiveQualityHandler::OnProfileChanged);
  _listening.Add(_advertsProvider.OnAdHiddenEvent, this, &AdaptiveQualityHandler::OnAdHidden);
  _listening.Add(_gamePlayHandler.OnApplicationFocusEvent, this, &AdaptiveQualityHandler::OnFocus);
}
void AdaptiveQualityHandler::RemoveListeners() { _listening.Clear(); }

void AdaptiveQualityHandler::Starting() {
  _sleepTime = SleepAfterChange;
  _initialized = true;
}

void AdaptiveQualityHandler::UpdateFrame() {
  const engine::Clock& clock = engine::TheClock();
  float passed = clock.UnscaledDeltaTime();
  // A frame time of 0 would look like an empty slot and give an infinite rate.
  if (!_initialized || !_provider.IsEnabled() || passed <= 0) return;
  _frameTimes[size_t(_frameIndex)] = passed;
  _frameIndex = std::min(_frameIndex + 1, kLastSlot);  // a full buffer waits for its evaluation
  // Sleep counts down in unscaled seconds and keeps moving the start of the interval, so
  // SecondsPerCall begins when the sleep ends.
  if (_sleepTime > 0) {
    _sleepTime -= passed;
    _frameIndex = 0;
    _lastCallTime = clock.Time();
    return;
  }
  if (_frameIndex < MinBufferCount) return;
  // At 30 frames a second the ten seconds bring about 300 samples; at 60 the buffer is full after
  // some 8.3 seconds and is judged early.
  if (clock.Time() - _lastCallTime < SecondsPerCall && _frameIndex < kLastSlot) return;
  if (_provider.IsRequestedQualityProfile()) return;
  int offset = kLastSlot - _frameIndex;
  // With 300 samples and a multiplier of 0.75, offset is 199 and the slot 225 + 199 = 424; the
  // sorted samples fill 200 to 499. A multiplier of 1 gives 499, which the next check turns away.
  int percentileSlot = int(_provider.GetPercentileMultiplier() * float(_frameIndex)) + offset;
  if (percentileSlot < kLastSlot) Evaluate(percentileSlot, offset);
}

// Empty slots hold 0, so the samples stand at the end once all are sorted.
void AdaptiveQualityHandler::Evaluate(int percentileSlot, int offset) {
  std::sort(_frameTimes.begin(), _frameTimes.end());
  auto rateAt = [&](int slot) { return 1 / _frameTimes[size_t(slot)]; };
  float sum = std::accumulate(_frameTimes.begin() + offset, _frameTimes.end(), 0.0f);
  _provider.SetFPSRate(rateAt(percentileSlot), float(_frameIndex) / sum, rateAt(kLastSlot),
                       rateAt(_frameIndex / 2 + offset));
  float now = engine::TheClock().Time();
  _frameIndex = 0;
  _lastCallTime = now;
  _frameTimes.fill(0);

  bool canUpgrade = now - _lastTryUpgradeQualityTime > _upgradeQualityDelay;
  AdaptiveQualityProvider::Decision decision = _provider.SelectQualityProfile(canUpgrade);
  if (decision.triedUpgrade) _lastTryUpgradeQualityTime = now;
  // Failed means that the rate was not above the upgrade threshold. The delay then goes from 120
  // to 240, 480, 960 and at last 1200 seconds.
  if (decision.upgradeFailed)
    _upgradeQualityDelay = std::min(2 * _upgradeQualityDelay, MaxUpgradeQualityDelay);
}

void AdaptiveQualityHandler::LateUpdateFrame() {
  if (_initialized && _provider.IsEnabled()) _provider.ApplyQualityProfile();
}

static const scene::SceneObject<AdaptiveQualityHandler> row("AdaptiveQualityHandler",
                                                            [](scene::GamePlayHandler& game) {
                                                              // The providers are dereferenced when the handler is
                                                              // built, so both must exist by then.
                                                              ProviderContainer& services =
                                                                  *game.ProviderContainer;
                                                              return std::make_unique<AdaptiveQualityHandler>(
                                                                  game, *services.AdaptiveQualityProvider,
                                                                  *services.AdvertsProvider);
                                                            });

}  // namespace core
