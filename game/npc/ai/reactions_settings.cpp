#include "game/npc/ai/reactions_settings.h"

#include "engine/base/rng.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/time/worker_settings.h"

ENGINE_ASSET(npc::MemeEventChannel);
ENGINE_ASSET(npc::ReactionsSettings);

namespace npc {

void ReactionsSettings::Fields(engine::Archive& a) {
  a("memeSoundEvent", memeSoundEvent, engine::MayBeMissing)("fleeSounds", fleeSounds, engine::MayBeMissing)(
      "detectSounds", detectSounds)("hitSounds", hitSounds)(
      "successSounds", successSounds, engine::MayBeMissing)("failSounds", failSounds, engine::MayBeMissing)(
      "fleeReactionChance", fleeReactionChance)("detectReactionChance", detectReactionChance)(
      "hitReactionChance", hitReactionChance)("minTimeBetweenReactions", minTimeBetweenReactions)(
      "maxReactionDistance", maxReactionDistance)("minDetectionAngle", minDetectionAngle)(
      "minDetectionDistance", minDetectionDistance)("detectionIterations", detectionIterations)(
      "detectionDelayBetweenIterations", detectionDelayBetweenIterations)(
      "detectionStopDuration", detectionStopDuration)("detectionDelayBeforeSound", detectionDelayBeforeSound)(
      "detectionEmotionsIds", detectionEmotionsIds)("playerAutoDetectionSettings",
                                                    playerAutoDetectionSettings, engine::MayBeMissing);
}

namespace {
bool Happens(float chance) { return engine::TheRandom().Value() <= chance; }
}  // namespace

bool ReactionsSettings::NeedFleeReaction() const { return Happens(fleeReactionChance); }
bool ReactionsSettings::NeedDetectReaction() const { return Happens(detectReactionChance); }
bool ReactionsSettings::NeedHitReaction() const { return Happens(hitReactionChance); }
void ReactionsSettings::TriggerMemeSoundEvent(const core::SoundInfo& sound) const {
  if (sound.memeInfo && memeSoundEvent) memeSoundEvent->OnRaised(sound.memeInfo);
}

}  // namespace npc
