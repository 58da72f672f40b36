#pragma once
// Lets the one who follows the player ride along in his car. On foot it is the person who is seen; in the seat an actor
// stands for him.

#include <memory>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"

namespace npc {
class HumanActorUnit;
class HumanBotUnit;
}  // namespace npc
namespace player {
class PlayerHandler;
class RigAnimator;
}  // namespace player

namespace adventures {

struct EscortRideSettings;

class EscortRide : public engine::Tracked, public vehicles::IVehiclePassenger {
 public:
  enum class State { OnFoot, Boarding, Seated, Leaving, Landing };

  static constexpr float ExitOffset = 1, GroundSearchRadius = 6, LandingSearchRadius = 2.5f;  // metres
  static constexpr float LandingDistance = 2, DestinationSearchRadius = 5;                    // metres
  static constexpr float LeaveTimeout = 3, LandingCheckInterval = 0.5f;                       // seconds
  static constexpr float SurfaceProbeDistance = 8;                                            // metres

  EscortRide(const EscortRideSettings& settings, npc::HumanBotUnit& npc, engine::Node* destination,
             player::PlayerHandler& player);
  ~EscortRide() override;

  engine::Event<> OnLeftEvent;  // he is on his feet again

  bool IsRiding() const { return _state != State::OnFoot; }
  bool IsSeated() const { return _state == State::Boarding || _state == State::Seated; }
  engine::Vec3 GetPosition() const override;
  bool CanBoard(vehicles::IEnterableVehicle* vehicle) const;
  bool TryBoard(vehicles::IEnterableVehicle* vehicle);
  void UpdateFrame(vehicles::IEnterableVehicle* playerVehicle);  // null: he walks
  void Leave();
  void Release();

  void OnEnterVehicle(player::RigUniversal& seat) override;
  void OnExitVehicle() override;

 private:
  static engine::Task<> SpawnActor(engine::Ref<EscortRide> self, core::UnitSettings* settings);
  bool FindExitPose(engine::Pose& pose);
  void MoveOutOf(engine::Node& vehicle, engine::Pose& exit);
  float SurfaceDistance(const engine::Node& vehicle, engine::Vec3 direction) const;
  bool Sample(engine::Vec3 at, float radius, engine::Vec3& found) const;
  bool LeadsOn(engine::Vec3 from) const;
  void TryLand();
  void Finish();

  const EscortRideSettings& _settings;
  engine::Ref<npc::HumanBotUnit> _npc;
  npc::UnitManager<npc::HumanActorUnit> _actors;
  std::unique_ptr<player::RigAnimator> _animator;
  player::PlayerHandler& _player;
  engine::Ref<engine::Node> _destination;
  engine::Ref<npc::HumanActorUnit> _actor;
  engine::Ref<vehicles::IEnterableVehicle> _vehicle;
  State _state = State::OnFoot;
  float _leaveTime = 0, _nextLandingCheck = 0;  // game time
  engine::Pose _exit;
  bool _isReleased = false;
};

}  // namespace adventures
