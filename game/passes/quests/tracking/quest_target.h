#pragma once

#include "game/passes/quests/i_quest_tracker.h"
#include "game/story/missions/i_target_item.h"

namespace passes {

// A quest that the player follows, as the goal beside the radar shows it.
class QuestTarget : public story::ITargetItem {
 public:
  explicit QuestTarget(const IQuestTracker& quest) : _quest(quest) {}
  std::string GetId() const override { return _quest.GetRuleId(); }
  std::string GetTitle() const override { return _quest.GetTitle(); }
  std::shared_ptr<ITargetItem> GetNextSubmission() const override { return nullptr; }
  bool IsFailed() const override { return false; }
  bool IsComplete() const override { return _quest.IsFinished(); }
  bool IsSilent() const override { return false; }
  bool HasTimer() const override { return false; }

 private:
  const IQuestTracker& _quest;
};

}  // namespace passes
