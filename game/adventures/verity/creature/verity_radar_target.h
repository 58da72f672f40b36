/*
 * Pairs a map target whose state can change with a provider that picks a word by that state. The
 * target keeps no text of its own, so a new state shows the next time a description is asked for.
 */
#pragma once
// What the map tells of Verity, by what can be done about it now.

#include "game/core/base/forward.h"
#include "game/map/targets/radar_place_data.h"
#include "game/map/targets/radar_target.h"

namespace adventures {

// Counting starts at 1, so a zeroed value matches no case in GetDescription and gives kEmptyWord.
enum class VerityRadarState { MakeFriends = 1, TakeAway, InSecretPlace, KillMonster, ClaimPet };

class VerityRadarTarget : public map::RadarTargetEntity {
 public:
  explicit VerityRadarTarget(VerityRadarState state)
      : RadarTargetEntity(std::string("map/icons/verity"), true), _state(state) {}
  VerityRadarState State() const { return _state; }
  void SetState(VerityRadarState state) { _state = state; }

 private:
  VerityRadarState _state;
};

class VerityRadarPlaceDescriptionProvider : public map::RadarPlaceDescriptionProvider {
 public:
  core::WordIDs makeFriends = core::kEmptyWord, takeAway = core::kEmptyWord, inSecretPlace = core::kEmptyWord,
                killMonster = core::kEmptyWord, claimPet = core::kEmptyWord;
  std::string GetDescription(const map::IRadarTarget* target) const override;
  void Fields(engine::Archive& a) override;
};

}  // namespace adventures
