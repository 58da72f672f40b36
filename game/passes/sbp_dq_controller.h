#pragma once

#include "engine/base/event.h"

namespace passes {

// The city's side of the starter pass's daily quests.
// Not built yet: the tracking itself, before which Starting only raises its event.
class SbpDqController : public engine::Tracked {
 public:
  engine::Event<> OnBeforeTrackingStartEvent;

  void Starting() { OnBeforeTrackingStartEvent(); }
  void Dispose() {}
};

}  // namespace passes
