#pragma once
// Whether the police see the player, and what follows from it: the phase of the pursuit, and whether the time to his
// arrest or to his escape is running.

#include "game/wanted/police/police_world.h"

namespace state {
class GameMachine;
}

namespace wanted {

class PoliceResourceController;
class PoliceUnitRegistry;
struct WantedRemoteConfig;
struct WantedRuntimeState;

struct PoliceView {
  static constexpr float VisibilityAngle = 120;
  engine::Vec3 Position, Forward;  // of the eyes
  float Angle = VisibilityAngle;   // degrees from side to side
  float RadiusMultiplier = 1;

  // Near enough, within the angle, and nothing in between.
  bool Sees(engine::Vec3 target, float radius) const;
};

class PolicePursuitController {
 public:
  PolicePursuitController(const WantedSettings& settings, const WantedRemoteConfig& config,
                          WantedRuntimeState& state, const PoliceUnitRegistry& units,
                          PoliceResourceController& resources, state::GameMachine& gameMachine,
                          player::PlayerHandler& player);

  void Update(float delta);
  void ReactToIncident();  // a crime gives him away

 private:
  bool HasRacedLately();
  void UpdatePlayerVisibility();
  PoliceView GetPedestrianView(const npc::PolicePedestrian& officer) const;
  PoliceView GetRiderView(const npc::PoliceRider& rider) const;
  PoliceView FromBoat(PoliceView view) const;
  void UpdatePlayerVisibilityState(const PoliceView& view);
  engine::Vec3 TargetSeenFrom(engine::Vec3 viewer) const;

  float ReachMultiplier() const;

  void UpdatePursuitPhase();
  bool CanStartSearchWithoutPoliceUnits() const;
  bool IsPlayerOutsideBreakContactDistance() const;
  void UpdateDistanceStates();
  bool HasBeenWantedFor(float seconds) const;

  const WantedSettings& _settings;
  const WantedRemoteConfig& _config;
  WantedRuntimeState& _runtimeState;
  const PoliceUnitRegistry& _unitRegistry;
  PoliceResourceController& _resourceController;
  state::GameMachine& _gameMachine;
  player::PlayerHandler& _player;
  Every _updateDistancesTimer;
  float _lastRaceTime = -INFINITY;  // game time
};

}  // namespace wanted
