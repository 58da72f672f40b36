#pragma once
// One daily quest: it watches the player's deeds while its set is tracked, and counts them towards its target.
// BaseQuestTracker gives it its kind of rule.

#include <algorithm>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "game/core/assets/icon_source.h"
#include "game/core/base/enums.h"
#include "game/core/text/numbers.h"
#include "game/passes/quests/quest_persistent_item.h"
#include "game/passes/quests/quest_progress.h"

namespace passes {

class BaseQuestRule;
struct QuestContext;

// Whoever waits for an advert meanwhile keeps it by shared_from_this: its day may end.
class IQuestTracker : public engine::Tracked, public std::enable_shared_from_this<IQuestTracker> {
 public:
  virtual ~IQuestTracker() = default;

  engine::Event<IQuestTracker&> OnCompleteEvent;
  engine::Event<IQuestTracker&, bool> OnChangedEvent;  // true: by enough to be told

  // --- what it is ---
  virtual const BaseQuestRule& GetRule() const = 0;
  virtual void SetRule(const BaseQuestRule& rule) = 0;  // throws for another kind
  const std::string& GetRuleId() const;
  std::string GetId() const;  // with its target
  core::QuestDifficulty GetDifficulty() const;
  virtual std::string GetTitle() const;
  bool HasDescription() const;
  std::string GetDescription() const;
  bool HasIcon() const;
  core::IconSource GetIcon() const;
  virtual core::IconSource GetExtraIcon() const { return {}; }  // empty: none
  bool HasExtraIcon() const { return !GetExtraIcon().IsEmpty(); }

  // --- how far it is ---
  void CreateProgress(int target) { _progress = {0, target}; }
  void RestoreProgress(int count, int target) { _progress = {count, target}; }
  QuestProgress& GetProgress() { return _progress; }
  const QuestProgress& GetProgress() const { return _progress; }
  bool IsFinished() const { return _progress.IsFinished(); }
  void Skip() { Increment(_progress.GetTargetCount()); }
  void TriggerIncrement() { Increment(1); }
  void CountTo(int count) { Increment(std::max(0, count - _progress.GetPlayerCount())); }
  // The record is its own, and filled anew each time.
  std::shared_ptr<QuestPersistentItem> GetPersistentData();

  // --- what it pays ---
  struct Reward {
    int xp = 0, money = 0, token = 0;
  };
  Reward reward;
  bool hasRewardBox = false;
  int order = 0;  // its place in the set
  int GetRewardXp() const { return reward.xp; }
  int GetRewardMoney() const { return reward.money; }
  int GetRewardToken() const { return reward.token; }
  virtual std::string GetRewardXpText() const { return core::Number(reward.xp); }
  virtual std::string GetRewardMoneyText() const { return core::Number(reward.money); }
  std::string GetRewardTokenText() const { return core::Number(reward.token); }
  void SetRewardReceived(bool received) { _rewardReceived = received; }
  virtual bool IsRewardReceived() const { return _rewardReceived; }

  // --- in the city ---
  void SetContext(const QuestContext* context) { _context = context; }  // while it is tracked
  virtual void StartTracking() = 0;
  virtual void StopTracking() = 0;
  virtual bool HasTarget() const { return false; }        // it can lead the player
  virtual bool HasTargetContext() const { return true; }  // ... now
  virtual void UserTargetActivated() {}
  virtual void UserTargetDeactivated() {}

 protected:
  // The one way in which it counts.
  void Increment(int amount);
  virtual int GetUpdateRate() const { return 1; }  // steps that are worth telling
  bool IsUserTarget() const;
  const QuestContext* Context() const { return _context; }

 private:
  QuestProgress _progress;
  const QuestContext* _context = nullptr;
  bool _rewardReceived = false;
  std::shared_ptr<QuestPersistentItem> _persistent = std::make_shared<QuestPersistentItem>();
};

using QuestPtr = std::shared_ptr<IQuestTracker>;

template <class TRule>
class BaseQuestTracker : public IQuestTracker {
 public:
  using RuleType = TRule;
  const BaseQuestRule& GetRule() const final { return *_rule; }
  void SetRule(const BaseQuestRule& rule) final { _rule = &dynamic_cast<const TRule&>(rule); }

 protected:
  const TRule& Rule() const { return *_rule; }

 private:
  const TRule* _rule = nullptr;
};

}  // namespace passes
