#include "game/passes/quests/quest_drawing.h"

#include <algorithm>
#include <numeric>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/passes/pass_configs.h"
#include "game/passes/pass_service_data.h"
#include "game/passes/quests/quest_rules.h"
#include "game/profile/memes_provider.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/story/missions/missions_provider.h"

namespace passes {
namespace {

// Kinds that ask for the same; any other stands for itself.
std::type_index KindOf(const BaseQuestRule& rule) {
  return dynamic_cast<const QuestStarsRule*>(&rule) ? typeid(QuestStarsRule) : std::type_index(typeid(rule));
}

}  // namespace

int LevelInfo::QuestsCount() const {
  int count = 0;
  for (const auto& [difficulty, info] : QuestsSetting) count += info.Count;
  return count;
}

// --- one quest ---------------------------------------------------------------------------------------------------

int QuestMaker::GetVariation(const BaseQuestRule& rule) const {
  const std::map<std::type_index, std::vector<int>> sources = {
      {typeid(QuestCashRule), _data.variationsCash},
      {typeid(QuestSpendCashRule), _data.variationsSpendCash},
      {typeid(QuestDistanceRule), _data.variationsDistance},
      {typeid(QuestKillerRule), _data.variationsKillsCount},
      {typeid(QuestDestroyRule), _data.variationsDestroyCount},
      {typeid(QuestMiniGameOrderRule), _data.variationsOrders},
      {typeid(QuestPlayTimeRule), _data.variationsPlayTime},
      {typeid(QuestStuntScoreRule), _data.variationsStunt},
      {typeid(QuestStuntCountRule), _data.variationsStuntCount},
      {typeid(QuestWantedStarsRule), _data.variationsWantedCount},
      {typeid(QuestWantedAchieveStarsRule), _data.variationsWantedCount},
      {typeid(QuestGetStateRule), _data.variationsGetState},
      {typeid(QuestPumpkinRule), _data.variationsPumpkinCount},
      {typeid(QuestLootBoxRule), {_data.maxLootBoxesCount}},
      {typeid(QuestMemeRule), {_data.maxMemesCount}},
      {typeid(QuestMissionCountRule), {_data.maxMissionsCount}}};
  auto found = sources.find(typeid(rule));
  const std::vector<int>* targets = !rule.overrideVariations.empty() ? &rule.overrideVariations
                                    : found != sources.end()         ? &found->second
                                                                     : nullptr;
  if (!targets || targets->empty()) return 1;
  return _config.variation ? (*targets)[size_t(engine::TheRandom().Range(0, int(targets->size())))]
                           : targets->front();
}

bool QuestMaker::IsValidQuest(const BaseQuestRule& rule, int target) const {
  if (typeid(rule) == typeid(QuestLootBoxRule)) return _gifts.GetActiveLootBoxesCount() >= target;
  if (typeid(rule) == typeid(QuestMemeRule)) return _memes.GetActiveCardsCount() >= target;
  if (typeid(rule) == typeid(QuestMissionCountRule)) return _missions.GetActiveMissionsCount() >= target;
  return true;
}

bool QuestMaker::TryAdd(QuestBundle& bundle, const BaseQuestRule& rule, int target) const {
  if (!IsValidQuest(rule, target)) return false;
  QuestPtr quest = _factory.CreateQuestTracker(rule);
  quest->CreateProgress(target);
  quest->order = bundle.GetTrackersCount();
  bundle.AddTracker(std::move(quest));
  return true;
}

// It never asks for more than there are.
void QuestMaker::AddMaster(QuestBundle& bundle, const BaseQuestRule& rule, const LevelInfo& level) const {
  QuestPtr quest = _factory.CreateQuestTracker(rule);
  quest->CreateProgress(std::min(level.QuestsCount() - 1, bundle.GetTrackersCount()));
  bundle.AddTracker(std::move(quest));
}

// --- the starter pass --------------------------------------------------------------------------------------------

void WeightedDrawing::Draw(QuestBundle& bundle, const QuestMaker& maker, const LevelInfo& level) const {
  const BaseQuestRule* master = nullptr;
  for (const QuestDifficultyData& difficulty : _data.questDifficultyMap) {
    std::vector<QuestWeight> pool = difficulty.questWeightMap;
    std::erase_if(pool, [](const QuestWeight& entry) { return !entry.rule || entry.weight <= 0; });
    // One that can't be done today makes room for another.
    for (int drawn = 0; drawn < difficulty.count && !pool.empty();) {
      int64_t total = 0;
      for (const QuestWeight& entry : pool) total += entry.weight;
      double rest = double(engine::TheRandom().Range(0.0f, 1.0f)) * double(total);
      size_t chosen = 0;
      while (chosen + 1 < pool.size() && rest > pool[chosen].weight) rest -= pool[chosen++].weight;
      const BaseQuestRule& rule = *pool[chosen].rule;
      pool.erase(pool.begin() + long(chosen));
      if (rule.ruleId == QuestBundle::QuestBundleMasterId) {
        master = &rule;
        ++drawn;
      } else {
        drawn += maker.TryAdd(bundle, rule);
      }
    }
  }
  if (master) maker.AddMaster(bundle, *master, level);
}

IQuestTracker::Reward WeightedDrawing::GetReward(const IQuestTracker& quest, const LevelInfo&) const {
  const QuestDifficultyData* data = _data.GetDifficultyData(quest.GetRule());
  return data ? IQuestTracker::Reward{data->xp, data->moneyReward, data->tokenReward}
              : IQuestTracker::Reward{};
}

// --- the seasonal pass -------------------------------------------------------------------------------------------

bool ShuffledDrawing::IsDrawn(const BaseQuestRule& rule) const {
  if (rule.ruleId == QuestBundle::QuestEventActionId && _session < _config.activityStartSession) return false;
  return std::ranges::count(_config.blackList, rule.ruleId) == 0;
}

void ShuffledDrawing::Draw(QuestBundle& bundle, const QuestMaker& maker, const LevelInfo& level) const {
  std::vector<BaseQuestRule*> candidates = _data.allRules;
  for (size_t n = candidates.size(); n > 1; --n)
    std::swap(candidates[size_t(engine::TheRandom().Range(0, int(n)))], candidates[n - 1]);
  candidates.insert(candidates.begin(), _data.anyTimeRules.rbegin(), _data.anyTimeRules.rend());
  const BaseQuestRule* master = nullptr;
  for (const BaseQuestRule* rule : candidates) {
    const bool isThere = std::ranges::any_of(bundle.GetTrackers(), [rule](const QuestPtr& quest) {
      return KindOf(quest->GetRule()) == KindOf(*rule);
    });
    if (rule->ruleId == QuestBundle::QuestBundleMasterId) {
      master = rule;
    } else if (!isThere && IsDrawn(*rule) &&
               bundle.GetTrackersDifficultyCount(rule->difficulty) <
                   level.GetDifficultySetting(rule->difficulty).Count) {
      maker.TryAdd(bundle, *rule);
    }
  }
  if (master) maker.AddMaster(bundle, *master, level);
}

IQuestTracker::Reward ShuffledDrawing::GetReward(const IQuestTracker& quest, const LevelInfo& level) const {
  const QuestInfo& info = level.GetDifficultySetting(quest.GetDifficulty());
  return {info.Xp, info.Money, 0};
}

}  // namespace passes
