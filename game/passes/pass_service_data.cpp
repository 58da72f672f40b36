#include "game/passes/pass_service_data.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/archive.h"
#include "game/passes/quests/quest_rules.h"
#include "game/passes/seasons/pass_season.h"
#include "game/shop/catalogue/product_item_data.h"
#include "game/shop/gifts/gifts_service_data.h"

ENGINE_ASSET(passes::SbpServiceData);
ENGINE_ASSET(passes::QuestList);
ENGINE_ASSET(passes::SbpDqServiceData);
ENGINE_ASSET(passes::EventActionServiceData);
ENGINE_ASSET(passes::BpServiceData);
ENGINE_ASSET(passes::DailyQuestsServiceData);

namespace passes {

void SbpPlayerActionsData::Fields(engine::Archive& a) {
  a("UpperBodyHitXp", UpperBodyHitXp)("LowerBodyHitXp", LowerBodyHitXp)("HeadHitXp", HeadHitXp)(
      "VehicleHitNpcXp", VehicleHitNpcXp);
}
void SbpServiceData::Fields(engine::Archive& a) {
  a("season", season)("unlocksAtProfileLevel", unlocksAtProfileLevel)("playerActionsData", playerActionsData)(
      "purchaseLevelsAll", purchaseLevelsAll)("purchaseLevelsSeparate", purchaseLevelsSeparate);
}
void QuestDayItem::Fields(engine::Archive& a) {
  a("rule", rule)("targetCount", targetCount, engine::Between(0, 1e5));
}
void QuestList::Fields(engine::Archive& a) { a("items", items); }
void QuestWeight::Fields(engine::Archive& a) { a("rule", rule)("weight", weight, engine::AtLeast(0)); }
void QuestDifficultyData::Fields(engine::Archive& a) {
  a("difficulty", difficulty)("count", count, engine::AtLeast(0))(
      "moneyReward", moneyReward, engine::AtLeast(0))("tokenReward", tokenReward, engine::AtLeast(0))(
      "xp", xp)("questWeightMap", questWeightMap);
  if (!a.IsReading()) return;
  const auto drawn =
      std::ranges::count_if(questWeightMap, [](const QuestWeight& entry) { return entry.weight > 0; });
  if (count > drawn) a.Report(fmt::format("count: its questWeightMap has only {} to draw from", drawn));
}

void QuestServiceData::Fields(engine::Archive& a) {
  a("allRules", allRules)("schedule", schedule)("checkup", checkup)("chest", chest)(
      "maxMissionsCount", maxMissionsCount)("maxLootBoxesCount", maxLootBoxesCount)(
      "maxMemesCount", maxMemesCount)("variationsCash", variationsCash)(
      "variationsSpendCash", variationsSpendCash)("variationsKillsCount", variationsKillsCount)(
      "variationsDestroyCount", variationsDestroyCount)("variationsWantedCount", variationsWantedCount)(
      "variationsStunt", variationsStunt)("variationsPlayTime", variationsPlayTime)(
      "variationsDistance", variationsDistance)("variationsOrders", variationsOrders)(
      "variationsGetState", variationsGetState)("variationsStuntCount", variationsStuntCount)(
      "variationsPumpkinCount", variationsPumpkinCount)("readyDelay", readyDelay);
}

void SbpDqServiceData::Fields(engine::Archive& a) {
  QuestServiceData::Fields(a);
  a("questDifficultyMap", questDifficultyMap);
}

const QuestDifficultyData* SbpDqServiceData::GetDifficultyData(const BaseQuestRule& rule) const {
  for (const QuestDifficultyData& data : questDifficultyMap) {
    if (std::ranges::count(data.questWeightMap, &rule, &QuestWeight::rule) > 0) return &data;
  }
  return nullptr;
}

void SbpDqServiceData::Check(const std::function<void(std::string)>& report) const {
  for (const BaseQuestRule* rule : allRules) {
    if (!rule) continue;
    if (!GetDifficultyData(*rule))
      report(rule->Key() + " is in no pool of questDifficultyMap, so nothing pays it");
    if (std::ranges::count_if(allRules, [&](auto* other) { return other && other->ruleId == rule->ruleId; }) >
        1)
      report("two rules have the id " + rule->ruleId);
  }
}

void EventActionServiceData::Fields(engine::Archive& a) { a("attractorPrefabRef", attractorPrefabRef); }
void BpServiceData::Fields(engine::Archive& a) { a("seasons", seasons); }
void DailyQuestsServiceData::Fields(engine::Archive& a) {
  QuestServiceData::Fields(a);
  a("anyTimeRules", anyTimeRules);
}

}  // namespace passes
