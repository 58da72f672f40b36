#pragma once
// A story mission as a goal of the widget. It lives no longer than a call.

#include "game/story/missions/i_mission.h"
#include "game/story/missions/i_target_item.h"

namespace story {

class MissionTarget final : public ITargetItem {
 public:
  explicit MissionTarget(const IMission& mission) : _mission(mission) {}

  std::string GetId() const override { return _mission.GetID(); }
  std::string GetTitle() const override { return _mission.GetTitle(); }
  std::shared_ptr<ITargetItem> GetNextSubmission() const override {
    const IMission* next = _mission.GetNextSubmission();
    return next ? std::make_shared<MissionTarget>(*next) : nullptr;
  }
  bool IsFailed() const override { return _mission.IsFailed(); }
  bool IsComplete() const override { return false; }
  bool IsSilent() const override { return _mission.IsSilent(); }
  bool HasTimer() const override { return _mission.HasTimer(); }

 private:
  const IMission& _mission;
};

}  // namespace story
