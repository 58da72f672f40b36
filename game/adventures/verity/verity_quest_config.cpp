/*
 * Maps the fields of the three quest assets to their names in the data, and checks what the quest
 * can't start without. The checks only report and go on, so one pass can name several faults of an
 * asset.
 */
#include "game/adventures/verity/verity_quest_config.h"

#include "engine/audio/clip.h"
#include "engine/data/archive.h"
#include "game/adventures/verity/creature/verity_follower_config.h"
#include "game/core/catalogues/unit_settings.h"

ENGINE_ASSET(adventures::VerityAltarConfig);
ENGINE_ASSET(adventures::VerityBossConfig);
ENGINE_ASSET(adventures::VerityQuestConfig);

namespace adventures {

void VerityAltarConfig::Fields(engine::Archive& a) {
  a("PrefabReference", PrefabReference)("SoundDoorClosing", SoundDoorClosing);
  // The lower bound is 0, which means no waiting at all.
  a("WaitingDurationHours", WaitingDurationHours, engine::AtLeast(0));
}

void VerityBossConfig::Fields(engine::Archive& a) {
  a("BossSettings", BossSettings)("MaxHealth", MaxHealth)("Prize", Prize)("CloseAttackRange",
                                                                          CloseAttackRange);
  a("EnragedRange", EnragedRange)("DamageCooldown", DamageCooldown);
  a("ChaseDurationAfterDamage", ChaseDurationAfterDamage);
}
void VerityBossConfig::Check(const std::function<void(std::string)>& report) const {
  if (!BossSettings) report("BossSettings: there is no boss");
  // The default of 1000 passes, so this speaks up only for a value set to 0 or less.
  if (MaxHealth < 1) report("MaxHealth must be at least 1");
}

void VerityQuestConfig::Fields(engine::Archive& a) {
  a("FollowerConfig", FollowerConfig)("AltarConfig", AltarConfig)("BossConfig", BossConfig);
  a("CapturedPrefabReference", CapturedPrefabReference)("GiftReference", GiftReference);
  a("CanvasReference", CanvasReference)("CapturedSound", CapturedSound);
}
void VerityQuestConfig::Check(const std::function<void(std::string)>& report) const {
  // The controller dereferences all three without a test, so one that is missing must be found
  // here. One message covers them all.
  if (!FollowerConfig || !AltarConfig || !BossConfig)
    report("the follower, the altar or the boss is missing");
}

}  // namespace adventures
