#pragma once

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "game/scene/objects/updatable.h"
#include "game/story/missions/mission_reward.h"

namespace story {

class IMission;

// Not built yet: there are no missions, so none is ever completed.
class MissionsHandler : public engine::Tracked, public scene::ILateUpdatable {
 public:
  engine::Event<IMission*> OnCompleteEvent, OnFailedEvent;
  engine::Event<int /*mission index*/, const MissionReward&> OnClosingEvent;
  engine::Task<> RegisterCharacters() { return engine::Task<>::Done(); }
  IMission* GetCurrentMission() const { return nullptr; }
  void Starting(bool force) { (void)force; }
  void LateUpdateFrame() override {}  // Not built yet: the tick of the running mission.
};

}  // namespace story
