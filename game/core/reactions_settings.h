#pragma once

#include <vector>

#include "engine/content/asset.h"
#include "game/core/event_channel.h"
#include "game/core/forward.h"

namespace core {

using MemeEventChannel = EventChannel<MemeInfo*>;

// What people on the street say and do about the player. Distances in metres, times in seconds.
class ReactionsSettings : public engine::Asset {
 public:
  MemeEventChannel* memeSoundEvent = nullptr;
  SoundsCatalog* fleeSounds = nullptr;
  SoundsCatalog* detectSounds = nullptr;
  SoundsCatalog* hitSounds = nullptr;
  SoundsCatalog* successSounds = nullptr;
  SoundsCatalog* failSounds = nullptr;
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
  WorkerSettings* playerAutoDetectionSettings = nullptr;
  SoundsCatalog* PositiveSounds() const { return successSounds; }
  SoundsCatalog* NegativeSounds() const { return failSounds; }

  // Each draws anew.
  bool NeedFleeReaction() const;
  bool NeedDetectReaction() const;
  bool NeedHitReaction() const;
  // Shows the meme that belongs to a sound, if it has one.
  void TriggerMemeSoundEvent(const SoundInfo& sound) const;
  void Fields(engine::Archive& a) override;
};

}  // namespace core
