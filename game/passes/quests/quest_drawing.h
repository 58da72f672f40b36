#pragma once
// How a day's set comes about. The passes differ in what is drawn and paid: each has its IQuestDrawing.

#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "game/core/base/forward.h"
#include "game/passes/quests/quest_bundle.h"

namespace passes {

class DailyQuestsServiceData;
class QuestServiceData;
class SbpDqServiceData;
struct QuestsConfig;
struct QuestDayItem;

// What one level of the pass asks for and pays.
struct QuestInfo {
  int Count = 0, Xp = 0, Money = 0;
};
struct LevelInfo {
  int Level = 0, LevelXp = 0;
  std::map<core::QuestDifficulty, QuestInfo> QuestsSetting = {{core::QuestDifficulty::Easy, {2, 60, 100}},
                                                              {core::QuestDifficulty::Medium, {3, 60, 200}},
                                                              {core::QuestDifficulty::Hard, {2, 60, 300}},
                                                              {core::QuestDifficulty::Master, {1, 140, 300}}};
  int QuestsCount() const;
  const QuestInfo& GetDifficultySetting(core::QuestDifficulty difficulty) const {
    return QuestsSetting.at(difficulty);
  }
};

// Which season of a pass runs, and how far he is in it.
class IQuestSeason {
 public:
  virtual ~IQuestSeason() = default;
  virtual bool HasActiveSeason() const = 0;
  virtual int GetCurrentLevelNum() const = 0;  // reached; 0 before any
  virtual int GetNextLevelNum() const = 0;     // at most the last
  virtual LevelInfo GetQuestsInfo(int level) const = 0;
  virtual int GetActiveRewardsCount() const { return 0; }  // that he can take
  virtual void InvokeQuestCompleted() {}
  engine::Event<> OnSeasonUnlockedEvent;
};

class QuestTrackerFactory {
 public:
  QuestTrackerFactory();
  // Throws for a kind of rule that has no tracker.
  QuestPtr CreateQuestTracker(const BaseQuestRule& rule) const;

 private:
  template <class... Trackers>
  void Register();
  std::map<std::type_index, std::function<QuestPtr()>> _creators;
};

// Makes quests of rules, as far as they can be done today.
class QuestMaker {
 public:
  // All of these live as long as the passes.
  QuestMaker(const QuestServiceData& data, const QuestsConfig& config, shop::GiftsProvider& gifts,
             profile::MemesProvider& memes, story::MissionsProvider& missions)
      : _data(data), _config(config), _gifts(gifts), _memes(memes), _missions(missions) {}

  QuestPtr Restore(const BaseQuestRule& rule) const { return _factory.CreateQuestTracker(rule); }
  // With its order in the set. False when it can't be done now, or the pass has no such quests.
  bool TryAdd(QuestBundle& bundle, const BaseQuestRule& rule) const {
    return TryAdd(bundle, rule, GetVariation(rule));
  }
  bool TryAdd(QuestBundle& bundle, const BaseQuestRule& rule, int target) const;
  void AddMaster(QuestBundle& bundle, const BaseQuestRule& rule, const LevelInfo& level) const;
  int GetVariation(const BaseQuestRule& rule) const;  // its target
  bool IsValidQuest(const BaseQuestRule& rule, int target) const;

 private:
  QuestTrackerFactory _factory;
  const QuestServiceData& _data;
  const QuestsConfig& _config;
  shop::GiftsProvider& _gifts;
  profile::MemesProvider& _memes;
  story::MissionsProvider& _missions;
};

class IQuestDrawing {
 public:
  virtual ~IQuestDrawing() = default;
  virtual void Draw(QuestBundle& bundle, const QuestMaker& maker, const LevelInfo& level) const = 0;
  virtual IQuestTracker::Reward GetReward(const IQuestTracker& quest, const LevelInfo& level) const = 0;
};

// The starter pass: from the weighted pool of each difficulty, which also has its pay.
class WeightedDrawing : public IQuestDrawing {
 public:
  explicit WeightedDrawing(const SbpDqServiceData& data) : _data(data) {}
  void Draw(QuestBundle& bundle, const QuestMaker& maker, const LevelInfo& level) const override;
  IQuestTracker::Reward GetReward(const IQuestTracker& quest, const LevelInfo& level) const override;

 private:
  const SbpDqServiceData& _data;
};

// The seasonal pass: from all rules, no kind twice. The pass level has numbers and pay.
class ShuffledDrawing : public IQuestDrawing {
 public:
  ShuffledDrawing(const DailyQuestsServiceData& data, const QuestsConfig& config, int session)
      : _data(data), _config(config), _session(session) {}
  void Draw(QuestBundle& bundle, const QuestMaker& maker, const LevelInfo& level) const override;
  IQuestTracker::Reward GetReward(const IQuestTracker& quest, const LevelInfo& level) const override;

 private:
  const DailyQuestsServiceData& _data;
  const QuestsConfig& _config;
  const int _session;  // how often he has played
  bool IsDrawn(const BaseQuestRule& rule) const;
};

}  // namespace passes
