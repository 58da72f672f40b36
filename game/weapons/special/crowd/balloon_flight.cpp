/*
 * Flies one unit on a balloon: Start fixes the ceiling and ties the balloon on, and Update lifts
 * the unit each frame until its time is up, then removes the balloon and watches the fall.
 * HumanFlight and VehicleFlight take control of the unit in TryStart, fill Bodies, and supply the
 * lift and the tests for validity and rest. Once Update returns false, Land may look for a place
 * and End hands the unit back. End has to be called, as the destructors restore neither animator
 * nor puppet.
 */
#include "game/weapons/special/crowd/balloon_flight.h"

#include <array>
#include <cmath>

#include "engine/anim/tween.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "engine/physics/rigid_body.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/scene/characters/character_geometric_points_extension.h"
#include "game/scene/objects/pool_handler.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/weapons/special/fun_guns_manager_data.h"

namespace weapons {

using engine::Node;
using engine::RigidBody;
using engine::Vec3;

namespace {
constexpr float kGroundRayDistance = 1000, kGroundCheckRadius = 0.5f;  // m
// As a speed this is about 0.7 m/s.
constexpr float kStillVelocityThreshold = 0.5f;                        // squared m/s
constexpr float kNavMeshSearchRadius = 6, kNavMeshSnapDistance = 1;    // m
constexpr float kBalloonEndScale = 2, kBalloonScaleDuration = 0.5f;
}  // namespace

// Stillness is counted from the end of the lift at the earliest, so hanging quietly at the ceiling
// does not pass for having landed.
BalloonFlight::BalloonFlight(const FunGunsManagerData& data, npc::IUnit& unit, float duration)
    : _data(data),
      _unit(unit),
      _endForceApplyTimestamp(engine::TheClock().Time() + duration),
      _stillTimestamp(_endForceApplyTimestamp) {}

void BalloonFlight::Start(Node& topPoint, Vec3 position, float liftHeight) {
  engine::Hit ground;
  bool hasGround = engine::ThePhysics().Raycast(position, -Vec3::Up(), kGroundRayDistance,
                                                engine::LayerMask(_data.BalloonGroundLayers.mask), &ground);
  // Over ground at 10, a unit at 12 with a lift of 8 gets a ceiling of 18; with no ground found it
  // gets 20.
  _ceilingY = (hasGround ? ground.point.y : position.y) + liftHeight;
  _balloonObject =
      Node::Build("Balloon", &topPoint, scene::ObjectPool::TemplateOf(_data.BalloonTemplate.key).build);
  engine::TweenLocalScale(*_balloonObject, Vec3::One() * kBalloonEndScale,
                          {.duration = kBalloonScaleDuration});
}

void BalloonFlight::End() {
  _unit.LetGo();
  DetachBalloon();
}

// Fall calls this every frame, so the reference is cleared and later calls do nothing.
void BalloonFlight::DetachBalloon() {
  if (_balloonObject) _balloonObject->Destroy();
  _balloonObject.Clear();
}

float BalloonFlight::LiftAcceleration(float verticalSpeed, float belowCeiling, float liftSpeed,
                                      float gravity) {
  // No faster than it would coast up to the ceiling from.
  float wanted = belowCeiling > 0 ? std::min(liftSpeed, std::sqrt(-2 * gravity * belowCeiling)) : 0;
  // Take gravity -10 and a lift speed of 4. At rest 5 m below the ceiling it wants 4 m/s, asks for
  // 20 m/s² and gets 15; at 0.2 m below, the coasting limit lowers the wanted speed to 2.
  float change =
      engine::Clamp((wanted - verticalSpeed) * LiftSpeedGain, -MaxLiftAcceleration, MaxLiftAcceleration);
  // Cancelling gravity makes that 15 a 25, and at rest on the ceiling leaves 10, which just bears
  // the weight. Rising at 4 m/s above the ceiling would give -5, so it becomes 0 and gravity does
  // the braking.
  return std::max(change - gravity, 0.0f);
}

Vec3 BalloonFlight::LiftImpulse(float mass, float verticalSpeed, float height, float liftSpeed) const {
  float acceleration =
      LiftAcceleration(verticalSpeed, _ceilingY - height, liftSpeed, engine::ThePhysics().Gravity().y);
  // Scaled by the frame's time because Update applies one impulse per frame.
  return Vec3::Up() * (acceleration * mass * engine::TheClock().DeltaTime());
}

bool BalloonFlight::Update() {
  // Checked first, since the lifting and resting code uses Bodies without checks of its own.
  if (!IsValid()) return false;
  float now = engine::TheClock().Time();
  if (now > _endForceApplyTimestamp) return Fall(now);
  Lift();
  return true;
}

bool BalloonFlight::Fall(float now) {
  DetachBalloon();
  for (const auto& body : Bodies) {
    if (!body) continue;
    Vec3 velocity = body->Velocity();
    if (velocity.y < -MaxFallSpeed) body->SetVelocity({velocity.x, -MaxFallSpeed, velocity.z});
    // One moving body is enough to restart the wait for all of them.
    if (velocity.SqrLength() > kStillVelocityThreshold) _stillTimestamp = now;
  }
  bool rests = now - _stillTimestamp >= LandedStillTime && MayRest();
  // If the lift ends at 100 s and the last movement is at 103, it is down at 103.5 where MayRest
  // agrees, and otherwise just after 130.
  return !rests && now - _endForceApplyTimestamp <= DropTimeout;
}

// --- a person ---

std::unique_ptr<BalloonFlight> HumanFlight::TryStart(const FunGunsManagerData& data,
                                                     npc::HumanBotUnit& unit) {
  auto* points = unit.GeometricPointsExtension();
  // Giants and bosses, whom nothing fells, are too heavy.
  const bool isLight = unit.Puppet() && unit.Puppet()->defaultMode == npc::PuppetMode::Active;
  // BeginEffectControl stands last, so that a unit refused for another reason is never taken over.
  if (!isLight || !points || !unit.BeginEffectControl()) return nullptr;
  return std::unique_ptr<BalloonFlight>(new HumanFlight(data, unit, points->GetTopPoint()));
}

HumanFlight::HumanFlight(const FunGunsManagerData& data, npc::HumanBotUnit& unit, Node& topPoint)
    : BalloonFlight(data, unit, data.BalloonMineEffectDuration), _human(unit) {
  npc::Puppet& puppet = *unit.Puppet();
  unit.SetPuppetEffectLock(true);
  puppet.SwitchToActiveMode();
  unit.Brain()->Animator().SetEnabled(false);
  // This is the puppet's state, not the unit's: End still asks IsDead and sets the puppet to Alive
  // again.
  puppet.SetState(npc::PuppetState::Dead);
  for (const npc::Muscle* muscle : puppet.Muscles()) Bodies.emplace_back(muscle->Body());
  _head = puppet.Head().Body();
  Start(topPoint, topPoint.Position(), data.BalloonMineLiftHeight);
}

bool HumanFlight::IsValid() const { return _human && _human->Brain(); }

// His joints carry the rest of him.
void HumanFlight::Lift() {
  float mass = 0, momentum = 0;
  for (const auto& body : Bodies) {
    mass += body->Mass();
    momentum += body->Mass() * body->Velocity().y;
  }
  // The head gets the impulse for the whole mass, steered by the mean speed by mass: 10 kg rising
  // at 2 m/s and 30 kg at rest count as 0.5 m/s.
  _head->AddForce(LiftImpulse(mass, momentum / mass, _head->Position().y, _data.BalloonMineLiftSpeed),
                  engine::ForceMode::Impulse);
}

bool HumanFlight::MayRest() const {
  // Room for one is enough, as it only matters whether there is ground at all.
  std::array<engine::Found, 1> ground;
  return engine::ThePhysics().OverlapSphere(Bodies[0]->Position(), kGroundCheckRadius,
                                            engine::LayerMask(_data.BalloonGroundLayers.mask), ground) > 0;
}

bool HumanFlight::Land() {
  if (!IsValid() || _human->IsDead()) return true;
  engine::NavHit place;
  Vec3 position = _human->Position();
  if (!engine::TheNavigation().FindNearest(position, kNavMeshSearchRadius, 0, engine::kAllAreas, &place))
    return false;
  // At 0.6 m from the mesh he stays where he is, at 3 m he is moved onto it, and with nothing
  // found within 6 m the landing has failed above.
  if (Vec3::Distance(place.position, position) > kNavMeshSnapDistance)
    _human->Teleport(place.position, _human->Rotation());
  return true;
}

void HumanFlight::End() {
  BalloonFlight::End();
  if (!IsValid()) return;
  _human->SetPuppetEffectLock(false);
  _human->Brain()->Animator().SetEnabled(true);
  // One who died or was despawned stays limp, but the lock and the effect control are given back
  // all the same.
  if (npc::Puppet* puppet = _human->Puppet(); puppet && _human->IsSpawned() && !_human->IsDead()) {
    puppet->SwitchToKinematicMode();
    puppet->SetState(npc::PuppetState::Alive);
  }
  _human->EndEffectControl();
}

// --- a vehicle ---

std::unique_ptr<BalloonFlight> VehicleFlight::TryStart(const FunGunsManagerData& data, npc::CarUnit& unit) {
  RigidBody* body = unit.Vehicle() ? unit.Vehicle()->GetRigidBody() : nullptr;
  vehicles::VehiclePhysicsInteraction interaction;
  if (!body || !vehicles::VehiclePhysicsBridge::TryBeginInteraction(body, body, interaction)) return nullptr;
  return std::unique_ptr<BalloonFlight>(new VehicleFlight(data, unit, *body, interaction));
}

VehicleFlight::VehicleFlight(const FunGunsManagerData& data, npc::CarUnit& unit, RigidBody& body,
                             const vehicles::VehiclePhysicsInteraction& interaction)
    : BalloonFlight(data, unit, data.VehicleBalloonMineEffectDuration),
      _topPoint(unit.Vehicle()->GetTopPoint()),
      _interaction(interaction) {
  Bodies.emplace_back(body);
  Start(*_topPoint, body.Position(), data.VehicleBalloonMineLiftHeight);
}

void VehicleFlight::Lift() {
  // Without its top point it gets no lift, but the flight still runs out its time.
  if (!_topPoint) return;
  RigidBody& body = *Bodies[0];
  // Pulling at the top point rather than the middle turns the vehicle until it hangs below that
  // point.
  body.AddForceAtPosition(
      LiftImpulse(body.Mass(), body.Velocity().y, body.Position().y, _data.VehicleBalloonMineLiftSpeed),
      _topPoint->Position(), engine::ForceMode::Impulse);
}

// Forces do not move a kinematic body, so its stillness says nothing about having landed; then
// only DropTimeout ends the fall.
bool VehicleFlight::MayRest() const { return !Bodies[0]->IsKinematic(); }

void VehicleFlight::End() {
  // Given up while the base class still keeps the unit in the world.
  _interaction.Dispose();
  BalloonFlight::End();
}

}  // namespace weapons
