#include "game/passes/quests/i_quest_tracker.h"

#include <fmt/format.h>

#include "game/core/text/ln.h"
#include "game/passes/quests/daily_quests_provider.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/quests/tracking/quest_context.h"

namespace passes {

using core::Ln;

const std::string& IQuestTracker::GetRuleId() const { return GetRule().ruleId; }
std::string IQuestTracker::GetId() const {
  return fmt::format("{}_{}", GetRuleId(), _progress.GetTargetCount());
}
core::QuestDifficulty IQuestTracker::GetDifficulty() const { return GetRule().difficulty; }
std::string IQuestTracker::GetTitle() const { return Ln::Get(GetRule().title, _progress.GetTargetCount()); }
bool IQuestTracker::HasDescription() const { return GetRule().description != core::kEmptyWord; }
std::string IQuestTracker::GetDescription() const { return Ln::Get(GetRule().description); }
bool IQuestTracker::HasIcon() const { return GetRule().icon.IsValid(); }
core::IconSource IQuestTracker::GetIcon() const { return GetRule().icon; }

std::shared_ptr<QuestPersistentItem> IQuestTracker::GetPersistentData() {
  *_persistent = {.ruleId = GetRuleId(),
                  .count = _progress.GetPlayerCount(),
                  .target = _progress.GetTargetCount(),
                  .rewardXp = reward.xp,
                  .rewardMoney = reward.money,
                  .hasRewardBox = hasRewardBox,
                  .rewardReceived = _rewardReceived};
  return _persistent;
}

void IQuestTracker::Increment(int amount) {
  if (_progress.IsFinished()) return;
  const int before = _progress.GetPlayerCount(), rate = GetUpdateRate();
  _progress.Increment(amount);
  OnChangedEvent(*this, int64_t(before % rate) + amount >= rate);
  if (_progress.IsFinished()) OnCompleteEvent(*this);
}

bool IQuestTracker::IsUserTarget() const { return _context && _context->Quests.IsActive(this); }

}  // namespace passes
