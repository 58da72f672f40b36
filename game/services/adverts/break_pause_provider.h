#pragma once
// Announces an interstitial: 3, 2, 1. In the menu nothing needs announcing.

#include <functional>

#include "engine/base/event.h"
#include "engine/data/enum.h"
#include "game/core/base/forward.h"

namespace services {

class BreakPauseScreen;

ENGINE_ENUM(BreakMode, Rewarded, Instant);

class BreakPauseProvider {
 public:
  explicit BreakPauseProvider(BreakPauseServiceData* data) : _data(data) {}

  engine::Event<BreakPauseScreen&> OnBreakPauseRun;

  void SetMode(BreakMode mode) { _mode = mode; }
  // Dropped, and `onComplete` never runs, while another countdown is under way or hidden.
  // Each step asks whether the advert may still come; if not, there is none.
  void Run(std::function<void()> onComplete, std::function<bool()> mayCome = {});
  void Pause();  // hides it
  void Resume();
  void Stop();     // without its completion
  void Restart();  // from its full length
  BreakPauseScreen& CreateScreen() const;

 private:
  BreakPauseScreen* InProgress() const;

  BreakPauseServiceData* _data;
  BreakMode _mode = BreakMode::Instant;
  bool _isPaused = false;
};

}  // namespace services
