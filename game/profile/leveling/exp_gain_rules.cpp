#include "game/profile/leveling/exp_gain_rules.h"

#include "engine/data/archive.h"
#include "game/story/missions/abstract_mission_data.h"

ENGINE_ASSET(profile::ExpGainEscapePoliceRule);
ENGINE_ASSET(profile::ExpGainGarbageThrowRule);
ENGINE_ASSET(profile::ExpGainInvasionBossKillRule);
ENGINE_ASSET(profile::ExpGainMemeCardFoundRule);
ENGINE_ASSET(profile::ExpGainMiniGameCompleteRule);
ENGINE_ASSET(profile::ExpGainNpcKillRule);
ENGINE_ASSET(profile::ExpGainRampageBossKillRule);
ENGINE_ASSET(profile::ExpGainStuntPerformedRule);
ENGINE_ASSET(profile::ExpGainMissionCompleteRule);

namespace profile {

void BaseExpGainRule::Fields(engine::Archive& a) {
  a("placement", placement)("expAmount", expAmount, engine::AtLeast(0))("icon", icon)("description",
                                                                                      description);
}
void MissionExpGainOverrideData::Fields(engine::Archive& a) {
  a("mission", mission)("ExpAmount", ExpAmount, engine::AtLeast(0));
}
void ExpGainMissionCompleteRule::Fields(engine::Archive& a) {
  BaseExpGainRule::Fields(a);
  a("MissionOverrides", MissionOverrides);
}

}  // namespace profile
