#pragma once
// The player is wanted: how badly, and how close the police are to an arrest or to losing the trail.

#include "game/state/modes/base_state.h"

namespace state {

class WantedState : public BaseState {
 public:
  static constexpr int MinLevel = 1, MaxLevel = 5;

  engine::Event<> OnEnterArrestZoneEvent, OnExitArrestZoneEvent;
  engine::Event<> OnEnterVanishZoneEvent, OnExitVanishZoneEvent;
  engine::Event<int> OnLevelUpdated;
  engine::Event<float> OnArrestPercentUpdatedEvent, OnVanishPercentUpdatedEvent;

  int Level() const { return _level; }                     // 0 when not wanted
  int LastLevel() const { return _lastLevel; }             // when the player was last wanted
  float ArrestPercent() const { return _arrest.percent; }  // 0 to 1
  float VanishPercent() const { return _vanish.percent; }
  bool IsArrestActive() const { return _arrest.isActive; }  // the police are close enough
  bool IsVanishActive() const { return _vanish.isActive; }  // the player is far enough
  // Game time, moved later by what IncrementArrestEnterTime adds.
  float ArrestEnterTime() const { return _arrest.enterTime; }
  float VanishEnterTime() const { return _vanish.enterTime; }
  // Seconds that the arrest does not count.
  void IncrementArrestEnterTime(float delta) { _arrest.enterTime += delta; }

  // Called by the game machine.
  void OnEnterState() override;
  void OnExitState() override;
  void OnEnterArrestZone() { Enter(_arrest, OnEnterArrestZoneEvent, OnArrestPercentUpdatedEvent); }
  void OnExitArrestZone() { Exit(_arrest, OnExitArrestZoneEvent, OnArrestPercentUpdatedEvent); }
  void OnEnterVanishZone() { Enter(_vanish, OnEnterVanishZoneEvent, OnVanishPercentUpdatedEvent); }
  void OnExitVanishZone() { Exit(_vanish, OnExitVanishZoneEvent, OnVanishPercentUpdatedEvent); }
  void OnArrestPercentUpdated(float value);
  void OnVanishPercentUpdated(float value);
  // A step that would leave the range is dropped whole.
  void OnLevelIncremented(int value);

 private:
  struct Zone {
    float percent = 0, enterTime = 0;
    bool isActive = false;
  };
  static void Enter(Zone& zone, engine::Event<>& entered, engine::Event<float>& updated);
  static void Exit(Zone& zone, engine::Event<>& left, engine::Event<float>& updated);

  int _level = 0, _lastLevel = 0;
  Zone _arrest, _vanish;
};

}  // namespace state
