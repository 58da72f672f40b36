#pragma once
// An opponent. Again and again he plans a way through his next gate and out of it, and brakes for its corners. He
// neither catches up with the player nor waits for him.

#include <optional>

#include "game/minigames/races/ai/race_car_driving.h"
#include "game/minigames/races/race_progress.h"
#include "game/vehicles/features/ai/car_driver_brain.h"

namespace npc {
class PathHandler;
}  // namespace npc

namespace minigames {

class RaceCarDriverBrain final : public vehicles::CarDriverBrain {
 public:
  static constexpr float RepathInterval = 0.3f;                          // seconds
  static constexpr float MaxSamplePathError = 4, GatePathTolerance = 1;  // metres

  RaceCarDriverBrain(const vehicles::DriverSettings* settings, const npc::PathHandler& pathHandler,
                     RaceProgress& progress, const RaceCarDrivingSettings& driving);

  void PrepareRace();  // revs on the brake
  void StartRace();
  void StopRace();
  bool TryPassGate(int lapIndex, int checkpointIndex, bool isFinish);

 protected:
  void Update(float deltaTime) override;
  float GetDesiredSpeed(float maxSpeed, float desiredSpeed) override;
  bool ShouldAvoidObstacle(engine::Collider& obstacle) override;

 private:
  using Path = std::vector<engine::Vec3>;

  struct GateTurn {
    std::optional<engine::Vec3> ExitPosition;
    engine::Vec3 Direction;  // of the gate
    float Angle = 0;         // degrees, between that and the way in
    int PathIndex = 0;       // of the gate
  };
  // What stays the same for as long as one gate is the target.
  struct GatePathCache {
    Path Points;                         // from the gate on; empty until it is built
    std::optional<Path> PassedApproach;  // from the exit of the gate before
    GateTurn Turn;
  };

  void HoldPosition();
  void UpdateGatePath();
  void PlanPath();
  void BuildGatePath(const RaceTrackPose& gate);
  GateTurn AppendGateExit(Path& path, const RaceTrackPose& gate) const;
  engine::Vec3 HeadingAtEnd(const Path& path) const;
  Path CreateVehiclePath(engine::Vec3 from, engine::Vec3 to) const;

  const npc::PathHandler& _pathHandler;
  RaceProgress& _progress;
  const RaceCarDrivingSettings& _driving;
  Path _path;
  GatePathCache _gatePath;
  std::optional<GateTurn> _targetTurn, _passedTurn;  // the second until he has reached its exit
  bool _isRacing = false;
  float _repathTimer = 0;
};

}  // namespace minigames
