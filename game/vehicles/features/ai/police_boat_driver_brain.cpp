/*
 * Follows the car driver's path until the wanted player is seen and in reach, then turns the boat
 * across the line to him. Once there is a line of fire or the turn has lasted too long, it stops
 * the boat and leaves it when slow enough.
 */
#include "game/vehicles/features/ai/police_boat_driver_brain.h"

#include "engine/math/measures.h"
#include "engine/math/turning.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/physics/boats/police_boat.h"

namespace vehicles {

using engine::Vec3;

void PoliceBoatDriverBrain::Init(PoliceBoat* boat, std::function<bool()> isPlayerSeen) {
  _boat = boat;
  _isPlayerSeen = std::move(isPlayerSeen);
}

void PoliceBoatDriverBrain::Update(float deltaTime) {
  Vec3 player = _player.Position();
  if (!IsInReach(player)) {
    // Losing reach starts the time allowed for the turn afresh.
    _turnTime = 0;
    return CarDriverBrain::Update(deltaTime);
  }
  _turnTime += deltaTime;
  if (_turnTime < _boat->Combat().maxTurnTime && !_boat->HasLineOfFire(player)) return TurnAcross(player);
  Stop();
  Input.SetSteering(0);
  if (Vehicle->GetSpeed() <= _boat->Combat().disembarkSpeed) ExitVehicle();
}

// Round all but the boat that he is after.
bool PoliceBoatDriverBrain::ShouldAvoidObstacle(engine::Collider& obstacle) {
  constexpr float kAboard = 3;  // metres
  const engine::RigidBody* hull = obstacle.AttachedBody();
  // A body within 3 m of the player is taken to be his boat, so it is not steered round; a
  // collider without a body is.
  return !hull || engine::FlatDistance(hull->Position(), _player.Position()) > kAboard;
}

bool PoliceBoatDriverBrain::IsInReach(Vec3 player) const {
  // The boat is tested first, because before Init _isPlayerSeen is empty and calling it would
  // throw.
  return _boat && _player.IsWanted() && _isPlayerSeen() &&
         (player - CurrentPosition).Flat().Length() <= _boat->Combat().disembarkDistance;
}

// To whichever side is nearer.
void PoliceBoatDriverBrain::TurnAcross(Vec3 player) {
  Vec3 bow = VehicleTransform->Forward().Flat();
  Vec3 side = Vec3::Cross(Vec3::Up(), (player - CurrentPosition).Flat());
  // Taking the nearer side keeps the error within 90 degrees: 150 to one side becomes 30 to the
  // other.
  float error = engine::SignedAngle(bow, Vec3::Dot(bow, side) < 0 ? -side : side, Vec3::Up());
  Input.SetSteering(engine::Clamp(error / _boat->Combat().fullSteerAngle, -1.0f, 1.0f));
  Input.SetAcceleration(_boat->Combat().turnThrottle);
  Input.SetBraking(false);
}

}  // namespace vehicles
