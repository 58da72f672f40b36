#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace ui {

// The keys of the big windows say from which level on they open something.
class LockedFeatureKeys : public engine::Component {
 public:
  LockedFeatureKeys(const profile::ProfileLevelingProvider& levels, state::EventMachine& events)
      : _levels(levels), _events(events) {}
  void OnUpdate() override;

 private:
  const profile::ProfileLevelingProvider& _levels;
  state::EventMachine& _events;
};

}  // namespace ui
