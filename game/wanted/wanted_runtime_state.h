#pragma once
// What the police of one scene know about the player. All their controllers read and write this one record.

#include <cstdint>

#include "engine/math/vec.h"
#include "game/wanted/wanted_settings.h"

namespace wanted {

enum class PolicePursuitPhase : uint8_t {
  Chasing,      // somebody sees him
  Disengaging,  // they head for where he was seen last
  Searching,    // they look around there; now he can get away
};

// From this level on the police no longer need to see the player: it is enough that they are near.
constexpr int kManhuntLevel = 3;

struct WantedRuntimeState {
  WantedRule CurrentRule;
  int CurrentLevel = 0;
  PolicePursuitPhase PursuitPhase = PolicePursuitPhase::Chasing;
  bool HasActivePursuitStarted = false;  // he has been seen in this pursuit
  bool IsPlayerVisible = false;
  bool IsWanted = false;
  bool IsPlayerInSearchRadius = false, IsPlayerInVanishRadius = false, IsPlayerInArrestRadius = false;
  bool IsCarChase = false;    // he races away: see PoliceCarChaseSettings
  float LastLevelUpTime = 0;  // game time
  engine::Vec3 LastKnownPlayerPosition;

  bool IsChasing() const { return PursuitPhase == PolicePursuitPhase::Chasing; }
  bool IsDisengaging() const { return PursuitPhase == PolicePursuitPhase::Disengaging; }
  bool IsSearching() const { return PursuitPhase == PolicePursuitPhase::Searching; }
  bool IsManhunt() const { return CurrentLevel >= kManhuntLevel; }

  void Enter(engine::Vec3 playerPosition) {
    ClearFlags();
    SetLastKnownPlayerPosition(playerPosition);
    IsWanted = true;
  }
  void Exit() { ClearFlags(); }
  void SetRule(const WantedRule& rule, int level, float time) {
    CurrentRule = rule;
    CurrentLevel = level;
    LastLevelUpTime = time;
  }
  void ResumePursuit() {
    PursuitPhase = PolicePursuitPhase::Chasing;
    HasActivePursuitStarted = true;
  }
  void ResetPlayerVisibility() { IsPlayerVisible = IsPlayerInArrestRadius = false; }
  void DetectPlayer(engine::Vec3 position, bool inArrestRadius) {
    HasActivePursuitStarted = IsPlayerVisible = true;
    LastKnownPlayerPosition = position;
    IsPlayerInArrestRadius |= inArrestRadius;
  }
  void SetLastKnownPlayerPosition(engine::Vec3 position) {
    LastKnownPlayerPosition = position;
    PursuitPhase = PolicePursuitPhase::Disengaging;
  }
  void StartSearchAtLastKnownPosition() { PursuitPhase = PolicePursuitPhase::Searching; }

 private:
  void ClearFlags() {
    ResetPlayerVisibility();
    IsWanted = HasActivePursuitStarted = IsPlayerInSearchRadius = IsPlayerInVanishRadius = IsCarChase = false;
  }
};

}  // namespace wanted
