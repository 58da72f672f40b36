#include "game/passes/pass_configs.h"

#include "engine/data/archive.h"

namespace passes {

void QuestDifficultySetting::Fields(engine::Archive& a) {
  a("difficulty", difficulty)("count", count)("xp", xp)("money", money);
}
void BattlePassRemoteLevel::Fields(engine::Archive& a) {
  a("level", level)("xp", xp)("levelsGain", levelsGain)("questsCount", questsCount);
}
void BattlePassRemoteSeason::Fields(engine::Archive& a) {
  a("id", id)("season", season)("startedAt", startedAt)("durationDays", durationDays)(
      "questDifficultySettings", questDifficultySettings)("levelsOverrides", levelsOverrides);
}
void BattlePassRemoteConfig::Fields(engine::Archive& a) {
  a("offerInMenu", offerInMenu)("offerAfterSession", offerAfterSession)(
      "startAfterSession", startAfterSession)("seasons", seasons);
}
void QuestsConfig::Fields(engine::Archive& a) {
  a("blackList", blackList)("autoReward", autoReward)("variation", variation)("skipLimit", skipLimit)(
      "activityStartSession", activityStartSession);
}
void SbpRemoteConfig::Fields(engine::Archive& a) { a("sbpDuration", sbpDuration); }

}  // namespace passes
