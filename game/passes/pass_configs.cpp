#include "game/passes/pass_configs.h"

#include "engine/data/archive.h"

namespace passes {

void BattlePassRemoteConfig::Fields(engine::Archive& a) {
  a("offerInMenu", offerInMenu)("offerAfterSession", offerAfterSession)("startAfterSession",
                                                                        startAfterSession);
}
void QuestsConfig::Fields(engine::Archive& a) {
  a("blackList", blackList)("autoReward", autoReward)("variation", variation)("skipLimit", skipLimit)(
      "activityStartSession", activityStartSession);
}
void SbpRemoteConfig::Fields(engine::Archive& a) { a("sbpDuration", sbpDuration); }

}  // namespace passes
