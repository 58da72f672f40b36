#include "game/passes/quests/quest_rules.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/state/inventory/items.h"

ENGINE_ASSET(passes::QuestDistanceRule);
ENGINE_ASSET(passes::QuestEarnTokenRule);
ENGINE_ASSET(passes::QuestEnterGameRule);
ENGINE_ASSET(passes::QuestEventActionRule);
ENGINE_ASSET(passes::QuestHealthUpRule);
ENGINE_ASSET(passes::QuestLootBoxRule);
ENGINE_ASSET(passes::QuestMasterRule);
ENGINE_ASSET(passes::QuestMemeRule);
ENGINE_ASSET(passes::QuestMissionCountRule);
ENGINE_ASSET(passes::QuestPumpkinRule);
ENGINE_ASSET(passes::QuestSpendCashRule);
ENGINE_ASSET(passes::QuestStuntCountRule);
ENGINE_ASSET(passes::QuestStuntScoreRule);
ENGINE_ASSET(passes::QuestWatchAdRule);
ENGINE_ASSET(passes::QuestCashRule);
ENGINE_ASSET(passes::QuestDestroyRule);
ENGINE_ASSET(passes::QuestGetStateRule);
ENGINE_ASSET(passes::QuestKillerRule);
ENGINE_ASSET(passes::QuestMiniGameOrderRule);
ENGINE_ASSET(passes::QuestPlayTimeRule);
ENGINE_ASSET(passes::QuestPositionRule);
ENGINE_ASSET(passes::QuestWantedAchieveStarsRule);
ENGINE_ASSET(passes::QuestWantedStarsRule);

namespace passes {

void BaseQuestRule::Fields(engine::Archive& a) {
  a("title", title)("description", description)("icon", icon)("ruleId", ruleId)(
      "overrideVariations", overrideVariations)("difficulty", difficulty);
}
void BaseQuestRule::Check(const std::function<void(std::string)>& report) const {
  if (ruleId.empty()) report("ruleId is missing");
}
void QuestCashRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("miniGame", miniGame)("onStunt", onStunt)("onDrop", onDrop);
}
void QuestDestroyRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("destructibleTag", destructibleTag)("useVehicle", useVehicle)("weapon", weapon, engine::MayBeMissing);
}
void QuestGetStateRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("gameState", gameState);
}
void QuestKillerRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("unitType", unitType)("useUnitType", useUnitType)("unitCategory", unitCategory)(
      "useUnitCategory", useUnitCategory)("useVehicle", useVehicle)("weapon", weapon, engine::MayBeMissing)(
      "extraWeapons", extraWeapons)("group", group, engine::MayBeMissing)("weaponCategory", weaponCategory);
}
void QuestMiniGameOrderRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("miniGame", miniGame);
}
void QuestPlayTimeRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("gameState", gameState)("iconExtra", iconExtra, engine::MayBeMissing);
}
void QuestPositionRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("height", height);
}
void QuestStarsRule::Fields(engine::Archive& a) {
  BaseQuestRule::Fields(a);
  a("stars", stars);
}

core::MiniGameType QuestPlayTimeRule::GetMiniGameType() const {
  switch (gameState) {
    case GameActivity::Taxi:
      return core::MiniGameType::Taxi;
    case GameActivity::Hunter:
      return core::MiniGameType::Hunter;
    case GameActivity::Kitchen:
      return core::MiniGameType::Kitchen;
    case GameActivity::Ambulance:
      return core::MiniGameType::Ambulance;
    default:
      return core::MiniGameType::None;
  }
}

}  // namespace passes
