/*
 * Finds out which body should take an impact when what was hit may be part of a simulated car, and
 * sees to it that the car is ready first. A target is captured with the car's generation,
 * prepared, and used only while that generation still holds. Contacts arrive through the relay:
 * for a car in traffic mode the impulses on both sides are worked out here, while other cars are
 * just prepared. Interactions and batches let longer effects follow a car and count it once.
 */
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

#include <algorithm>
#include <limits>

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/scene/markers/virtual_values.h"

namespace vehicles {

using engine::ForceMode;
using engine::Node;
using engine::RigidBody;
using engine::Vec3;

namespace {

// Bounds the walk from link to link, so that virtual parents forming a ring cannot hold it for
// ever.
constexpr int kMostVirtualParents = 8;
constexpr float kLeastClosingSpeed = 0.5f;  // m/s

// Emptied lists that keep their memory for the next batch. They are shared without a lock, so
// batches belong on one thread.
std::vector<std::vector<engine::Life>> spareBatches;

// Infinity and NaN fail too, which keeps them out of the impulses.
bool IsPositive(float value) { return std::isfinite(value) && value > 0; }
bool IsNotNegative(float value) { return std::isfinite(value) && value >= 0; }

VehicleSimulationController* SimulationOf(const engine::Component* part) {
  return part ? VehiclePhysicsBridge::ResolveSimulation(&part->GetNode()) : nullptr;
}

// For a car the target is the car's own body, whichever of its bodies was touched. The generation
// is what IsCurrent compares later.
VehiclePhysicsTarget TargetOf(VehicleSimulationController* car, engine::Collider* collider, RigidBody* body) {
  if (!car) return {collider, body};
  return {collider, &car->Body(), car, car->Generation()};
}

Vec3 PointVelocity(const VehicleSimulationController& car, Vec3 point) {
  VehicleMotionState motion = car.CaptureMotion();
  // The turn adds to the speed: at 10 m/s along z and 1 rad/s about y, a point 2 m ahead moves at
  // (2, 0, 10).
  return motion.Velocity + Vec3::Cross(motion.AngularVelocity, point - motion.Position);
}

Vec3 PointVelocity(const VehiclePhysicsTarget& target, Vec3 point) {
  if (target.Simulation) return PointVelocity(*target.Simulation, point);
  return target.Body ? target.Body->PointVelocity(point) : Vec3();
}

// The car was kinematic when it was hit: both get what the engine would have given two moving bodies.
bool ExchangeImpulses(VehicleSimulationController& car, const VehiclePhysicsTarget& other,
                      const engine::Contact& collision, Vec3 normal, float closingSpeed) {
  RigidBody* touched = collision.other.body;
  // Whether the engine has already pushed the very body that is to be corrected. It has not if
  // that body is kinematic, or if the target is another body than the one touched.
  bool nativeAffectedOther = touched && !touched->IsKinematic() && other.Body == touched;
  float nativeImpulse = std::fabs(Vec3::Dot(normal, collision.impulse));

  VehiclePhysicsTarget own = VehiclePhysicsBridge::Capture(&car.Body());
  // Preparing comes before the solving: a body that is still kinematic has a response of 0, and
  // TryCreate refuses that for the first one.
  RigidBody* body = VehiclePhysicsBridge::Prepare(own, false);
  if (!body) return false;
  // Another car that cannot be prepared gives null and then counts as immovable.
  RigidBody* otherBody = other.IsVehicle() ? VehiclePhysicsBridge::Prepare(other, false) : other.Body.Get();

  Vec3 point = collision.points.front().point;
  VehicleContactResponse response;
  bool isSolved = VehicleContactResponse::TryCreate(
      normal, closingSpeed, VehicleContactResponse::InverseResponse(body, point, normal),
      VehicleContactResponse::InverseResponse(otherBody, point, normal), nativeImpulse, nativeAffectedOther,
      response);
  // Both sides have been prepared since the capture, so it is checked once more before anything is
  // pushed.
  if (!isSolved || !own.IsCurrent()) return false;
  car.RegisterContactFallback(response.Impulse);
  body->AddForceAtPosition(response.Impulse, point, ForceMode::Impulse);
  if (otherBody && !otherBody->IsKinematic() && other.IsCurrent()) {
    otherBody->AddForceAtPosition(response.OtherCorrection, point, ForceMode::Impulse);
  }
  return true;
}

}  // namespace

bool VehiclePhysicsTarget::IsCurrent() const {
  // Anything but a car needs an active collider, so a target captured from a body without one is
  // not current.
  if (!IsVehicle()) return Collider && Collider->GetNode().IsActive();
  return Simulation && Body && Body->GetNode().IsActive() && Simulation->Generation() == Generation &&
         Simulation->CanReceiveImpacts();
}

// Looks on the collider's own node first. For a car it then asks the car's body, for anything else
// the parents.
scene::IDamage* VehiclePhysicsTarget::GetDamageReceiver() const {
  if (!Collider) return nullptr;
  if (auto* own = Collider->GetNode().GetComponent<scene::IDamage>()) return own;
  if (IsVehicle()) return Body ? Body->GetNode().GetComponent<scene::IDamage>() : nullptr;
  return Collider->GetNode().GetInParents<scene::IDamage>();
}

bool VehiclePhysicsInteraction::IsCurrent() const {
  // An interaction without a car has nothing that could run out, so it stays current.
  return !HasVehicle() || (_simulation && _simulation->IsCurrentInteraction(_generation, _id));
}

void VehiclePhysicsInteraction::Dispose() {
  if (_simulation) _simulation->EndPhysicsInteraction(_generation, _id);
}

VehicleImpactBatch::VehicleImpactBatch() {
  if (spareBatches.empty()) return;
  _vehicles = std::move(spareBatches.back());
  spareBatches.pop_back();
}

// False means that this batch has counted the car already, through another of its colliders for
// instance. Other targets are not recorded and give true each time.
bool VehicleImpactBatch::TryAdd(const VehiclePhysicsTarget& target) {
  if (!target.IsVehicle()) return true;
  if (std::ranges::count(_vehicles, target.Simulation.Life()) > 0) return false;
  _vehicles.push_back(target.Simulation.Life());
  return true;
}

void VehicleImpactBatch::Dispose() {
  // No capacity means that nothing was ever stored or that the list was handed back, so a second
  // call does nothing.
  if (_vehicles.capacity() == 0) return;
  _vehicles.clear();
  // Swaps the list with a new empty one in the pool: the memory moves there and this batch is left
  // without capacity.
  spareBatches.emplace_back().swap(_vehicles);
}

// --- impulses ------------------------------------------------------------------------------------------------

bool VehicleContactResponse::TryCreate(Vec3 normal, float closingSpeed, float firstResponse,
                                       float secondResponse, float nativeImpulse, bool nativeAffectedOther,
                                       VehicleContactResponse& response) {
  // Cleared first, so that a refused call leaves no impulse behind.
  response = {};
  // Refuses a missing or far too short normal before it is normalized.
  if (!normal.IsFinite() || normal.SqrLength() < 0.5f) return false;
  if (!IsPositive(closingSpeed) || !IsPositive(firstResponse)) return false;
  if (!IsNotNegative(secondResponse) || !IsNotNegative(nativeImpulse)) return false;
  normal = normal.Normalized();
  // Just enough to end the closing, without rebound: 10 m/s between two bodies of 1000 kg, hit in
  // line with their centres, gives 10 / (0.001 + 0.001) = 5000.
  float impulse = closingSpeed / (firstResponse + secondResponse);
  response.Impulse = normal * impulse;
  // The other body should get the opposite impulse in all, less what the engine gave it. With 5000
  // wanted and 3000 given, the correction is 3000 - 5000 = -2000 along the normal. An immovable
  // body gets none.
  if (secondResponse > 0)
    response.OtherCorrection = normal * ((nativeAffectedOther ? nativeImpulse : 0) - impulse);
  return true;
}

float VehicleContactResponse::GetMinimumTrafficContactMass(RigidBody* body) {
  return MinimumTrafficContactMassRatio * GetEffectiveMass(body);
}

float VehicleContactResponse::GetEffectiveMass(RigidBody* body) {
  float mass = scene::VirtualValues::GetMass(body);
  // The virtual mass goes first; the body's own is used when that is zero, negative or not finite.
  return IsPositive(mass) || !body ? mass : body->Mass();
}

float VehicleContactResponse::GetContactMass(RigidBody* body, bool isVehicle) {
  // Infinity puts cars and things without a body above any finite least mass.
  return !body || isVehicle ? std::numeric_limits<float>::infinity() : GetEffectiveMass(body);
}

// The speed along the normal that a unit impulse at the point gives the body there. Zero stands
// for a body that cannot be moved.
float VehicleContactResponse::InverseResponse(const RigidBody* body, Vec3 point, Vec3 normal) {
  if (!body || body->IsKinematic()) return 0;
  float response = 1 / body->Mass();
  constexpr int kRotation = int(engine::Freeze::Rotation);
  // With all three axes frozen the body cannot turn, so its mass alone counts.
  if ((int(body->Constraints()) & kRotation) == kRotation) return response;
  // The lever is turned into the body's frame to be matched with the inertia axis by axis. For
  // 1000 kg, a lever of 2 and an inertia of 2000, the response is 0.001 + 4 / 2000 = 0.003.
  Vec3 arm = body->Rotation().Inverse() * Vec3::Cross(point - body->WorldCenterOfMass(), normal);
  Vec3 inertia = body->InertiaTensor();
  // An axis with almost no inertia adds nothing, where dividing would give a huge response.
  auto turn = [](float lever, float about) { return about > 1e-4f ? lever * lever / about : 0.0f; };
  return response + turn(arm.x, inertia.x) + turn(arm.y, inertia.y) + turn(arm.z, inertia.z);
}

// --- the bridge ----------------------------------------------------------------------------------------------

VehicleSimulationController* VehiclePhysicsBridge::ResolveSimulation(const Node* node) {
  // Real parents are searched first. If there is no car among them, the search goes on from the
  // node that the nearest VirtualParent names.
  for (int round = 0; node && round < kMostVirtualParents; ++round) {
    if (auto* car = node->GetInParents<IVehicleTrafficController>()) return car->Simulation();
    auto* link = node->GetInParents<scene::VirtualParent>();
    if (!link) return nullptr;
    const Node* next = &link->GetParent();
    // A link that leads back to where it started would find the same again.
    if (next == node || next == &link->GetNode()) return nullptr;
    node = next;
  }
  return nullptr;
}

bool VehiclePhysicsBridge::IsTrafficBody(RigidBody* body) {
  VehicleSimulationController* car = SimulationOf(body);
  return car && car->Mode() == VehicleSimulationMode::Traffic;
}

VehiclePhysicsTarget VehiclePhysicsBridge::Capture(engine::Collider* collider) {
  if (!collider) return {};
  return TargetOf(SimulationOf(collider), collider, collider->AttachedBody());
}

VehiclePhysicsTarget VehiclePhysicsBridge::Capture(RigidBody* body) {
  if (!body) return {};
  return TargetOf(SimulationOf(body), body->GetNode().GetComponent<engine::Collider>(), body);
}

// Looks the body up without preparing the car, unlike Prepare.
RigidBody* VehiclePhysicsBridge::ResolveBody(RigidBody* body) {
  VehicleSimulationController* car = SimulationOf(body);
  return car ? &car->Body() : body;
}

RigidBody* VehiclePhysicsBridge::Prepare(RigidBody* body) {
  VehicleSimulationController* car = SimulationOf(body);
  if (!car) return body;
  // Null tells the caller that the car does not take the impact, and nothing should be pushed.
  return car->PrepareImpact(false) ? &car->Body() : nullptr;
}

RigidBody* VehiclePhysicsBridge::Prepare(const VehiclePhysicsTarget& target, bool externalForce) {
  if (!target.IsCurrent()) return nullptr;
  if (target.IsVehicle() && !target.Simulation->PrepareImpact(externalForce)) return nullptr;
  // Asked again because PrepareImpact has run since the first check.
  return target.IsCurrent() ? target.Body.Get() : nullptr;
}

// On success the interaction stays open for the caller to dispose of. The body is set even when
// the result is false, so the result has to be checked before it is pushed.
bool VehiclePhysicsBridge::TryBeginInteraction(RigidBody* source, RigidBody*& body,
                                               VehiclePhysicsInteraction& interaction) {
  interaction = {};
  VehicleSimulationController* car = SimulationOf(source);
  body = car ? &car->Body() : source;
  if (!body || !body->GetNode().IsActive()) return false;
  if (car) {
    interaction = car->BeginPhysicsInteraction();
    if (!interaction.HasVehicle() || !interaction.IsCurrent()) return false;
  }
  // Forces do not move a kinematic body, so the interaction just begun is ended again.
  if (!body->IsKinematic()) return true;
  interaction.Dispose();
  interaction = {};
  return false;
}

bool VehiclePhysicsBridge::ProcessCollision(RigidBody* receiver, const engine::Contact& collision) {
  bool lightContact = false;
  return ProcessCollision(receiver, collision, lightContact);
}

bool VehiclePhysicsBridge::ProcessCollision(RigidBody* receiver, const engine::Contact& collision,
                                            bool& lightContact) {
  lightContact = false;
  VehicleSimulationController* car = SimulationOf(receiver);
  // Without contact points there is no place or normal to work with, and front() below needs one.
  if (!car || !car->CanReceiveImpacts() || collision.points.empty()) return false;
  VehiclePhysicsTarget other = Capture(collision.other.collider);
  // Two parts of the same car touching are no impact.
  if (other.Simulation == car) return false;
  // Reported apart from the result, so that the caller can tell a contact ignored as light from
  // the other cases of false.
  lightContact = car->IgnoresLightContact(other.Body.Get(), other.Simulation.Get());
  if (lightContact) return false;

  Vec3 point = collision.points.front().point, normal = collision.points.front().normal.Normalized();
  // Takes the larger of the engine's speed and the one from the simulated motion, as a kinematic
  // car's own speed may be missing from the former. If the engine says 3 and the motion gives 8,
  // it is 8.
  float closingSpeed = std::max(std::fabs(Vec3::Dot(normal, collision.relativeVelocity)),
                                Vec3::Dot(normal, PointVelocity(other, point) - PointVelocity(*car, point)));
  if (!std::isfinite(closingSpeed) || closingSpeed < kLeastClosingSpeed) return false;
  if (car->Mode() == VehicleSimulationMode::Traffic) {
    // The one way to a true result: the impulses were applied here.
    return ExchangeImpulses(*car, other, collision, normal, closingSpeed);
  }
  car->PrepareImpact(false);  // the engine has resolved the contact itself
  return false;
}

void VehiclePhysicsContactRelay::Init(RigidBody* owner) { _owner = owner; }

void VehiclePhysicsContactRelay::OnContactEnter(const engine::Contact& collision) {
  // The result is dropped, as the relay has nothing more to do for either outcome.
  VehiclePhysicsBridge::ProcessCollision(_owner.Get(), collision);
}

}  // namespace vehicles
