#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/base/event_channel.h"
#include "game/core/base/forward.h"

namespace npc {

using MemeEventChannel = core::EventChannel<core::MemeInfo*>;

// What people on the street say and do about the player. Distances in metres, times in seconds.
class ReactionsSettings : public engine::Asset {
 public:
  MemeEventChannel* memeSoundEvent = nullptr;
  core::SoundsCatalog* fleeSounds = nullptr;
  core::SoundsCatalog* detectSounds = nullptr;
  core::SoundsCatalog* hitSounds = nullptr;
  core::SoundsCatalog* successSounds = nullptr;
  core::SoundsCatalog* failSounds = nullptr;
  float fleeReactionChance = 0.4f;
  float detectReactionChance = 0.2f;
  float hitReactionChance = 0.05f;
  float minTimeBetweenReactions = 1;
  float maxReactionDistance = 30;
  float minDetectionAngle = 20;
  float minDetectionDistance = 8;
  int detectionIterations = 5;
  float detectionDelayBetweenIterations = 0.5f;
  float detectionStopDuration = 3;
  float detectionDelayBeforeSound = 1;
  std::vector<int> detectionEmotionsIds;
  core::WorkerSettings* playerAutoDetectionSettings = nullptr;
  core::SoundsCatalog* PositiveSounds() const { return successSounds; }
  core::SoundsCatalog* NegativeSounds() const { return failSounds; }

  // Each draws anew.
  bool NeedFleeReaction() const;
  bool NeedDetectReaction() const;
  bool NeedHitReaction() const;
  // Shows the meme that belongs to a sound, if it has one.
  void TriggerMemeSoundEvent(const core::SoundInfo& sound) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace npc
