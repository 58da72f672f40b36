#pragma once
// Ends a pause of the game that nobody holds any more.

#include <vector>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/scene/objects/updatable.h"

namespace scene {

class IPausable;

class TimeScaleHandler : public IUpdatable {
 public:
  explicit TimeScaleHandler(core::TimeScaleProvider& timeScaleProvider)
      : _timeScaleProvider(timeScaleProvider) {}
  void Register(IPausable* pausable);
  // The adverts service also has its time-outs checked from then on.
  void Register(services::AdvertsProvider* adverts);
  void Unregister(IPausable* pausable);
  void UpdateFrame() override;
  bool IsAnyPausablePaused() const;

 private:
  static constexpr float CHECK_INTERVAL = 2;  // s of unscaled time
  std::vector<IPausable*> _pausables;
  core::TimeScaleProvider& _timeScaleProvider;
  float _lastCheckTime = 0;
  services::AdvertsProvider* _advertsProvider = nullptr;
};

}  // namespace scene
