/*
 * Turns colliders into traffic actors and lets the cars share the answers. BeginFixedStep advances
 * a step counter once per clock time, and GetShape reads a shared collider again only when its
 * stored step differs from that counter. ReadShape settles who owns the collider with the help of
 * FindVehicle and GetHierarchy, whose caches test each entry before they trust it. A caller that
 * wants shared shapes must call BeginFixedStep first, or it gets those of an earlier step.
 * Priority vehicles and the sampled places of player and camera are kept apart from these caches.
 */
#include "game/vehicles/physics/traffic_observation_provider.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/character_capsule.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/scene.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/puppet/puppet.h"
#include "game/player/player_handler.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"

namespace vehicles {

using engine::Collider;
using engine::Node;
using engine::RigidBody;
using engine::Vec3;

namespace {

// Holds for each cache by itself, not for their sum.
constexpr size_t kMostCached = 2048;

// The entry of this object; a cache that has run full starts anew.
template <class T>
T& EntryOf(std::unordered_map<int, T>& cache, const engine::Tracked& object) {
  if (auto found = cache.find(object.ObjectId()); found != cache.end()) return found->second;
  // This drops every entry, so a reference from an earlier call on the same cache must not be used
  // after another one.
  if (cache.size() >= kMostCached) cache.clear();
  return cache[object.ObjectId()];
}

// Of something that is neither a car nor on its way over the navigation mesh.
void ReadBodyMotion(const RigidBody* body, TrafficActor& actor) {
  actor.Velocity = body ? body->Velocity() : Vec3();
  actor.EstimateVelocity = !body || body->IsKinematic();
  // With a virtual parent or an agent the owner can be another node, and the body's spin would not
  // be the owner's. A body is certain here, since without one the velocity is marked as estimated.
  if (!actor.EstimateVelocity && actor.Owner == &body->GetNode())
    actor.AngularVelocity = body->AngularVelocity();
}

}  // namespace

void TrafficObservationProvider::Initialize() {
  auto& unloaded = engine::TheScenes().OnUnloaded;
  // Removing the former listener first keeps a second Initialize from leaving two.
  unloaded.Remove(_unloadListener);
  _unloadListener = unloaded.Add(this, [this](auto&&...) { OnSceneUnloaded(); });
}

void TrafficObservationProvider::Dispose() {
  engine::TheScenes().OnUnloaded.Remove(std::exchange(_unloadListener, 0));
  _priorityVehicles.clear();
  SetPlayer(nullptr);
  ClearCaches();
}

void TrafficObservationProvider::OnSceneUnloaded() {
  // Vehicles that outlive the scene stay registered; only dead references go.
  std::erase_if(_priorityVehicles, [](const auto& body) { return !body; });
  ClearCaches();
}

void TrafficObservationProvider::SetPlayer(player::PlayerHandler* player) {
  _playerHandler = player;
  // Without this, a query at the same clock time would still answer for the former player.
  _sampleTime.reset();
}

void TrafficObservationProvider::RemovePlayer(player::PlayerHandler* player) {
  // A player that leaves after another has taken over must not unseat him.
  if (_playerHandler == player) SetPlayer(nullptr);
}

void TrafficObservationProvider::SetPriority(RigidBody& body, bool active) {
  // Removing the body first keeps it in the list once, however often it is set active.
  std::erase_if(_priorityVehicles, [&](const auto& other) { return !other || other == &body; });
  if (active) _priorityVehicles.emplace_back(body);
}

bool TrafficObservationProvider::HasApproachingVehicle(const VehicleMotionState& motion, float range) const {
  for (const auto& body : _priorityVehicles) {
    if (!body) continue;
    Vec3 offset = body->Position() - motion.Position, velocity = body->Velocity() - motion.Velocity;
    // The time of closest approach at constant velocities, held within 0 to 1 second. A car 50 m
    // off that closes at 20 m/s gives 1000 / 400 = 2.5, clamped to 1, so it counts as 30 m away.
    // For one that moves off the time is 0 and the present distance counts. The floor of 0.01
    // prevents a division by zero at equal velocities.
    float nearestIn = engine::Clamp01(-Vec3::Dot(offset, velocity) / std::max(velocity.SqrLength(), 0.01f));
    if ((offset + velocity * nearestIn).SqrLength() <= range * range) return true;
  }
  return false;
}

float TrafficObservationProvider::DistanceSquared(Vec3 position) {
  // An empty sample time equals no clock time, so the first query and the one after SetPlayer
  // always sample.
  if (double now = engine::TheClock().TimeExact(); _sampleTime != now) {
    _sampleTime = now;
    const Node* mover = _playerHandler ? _playerHandler->GetMovingTransform() : nullptr;
    _hasPlayer = mover != nullptr;
    if (mover) {
      const Node* camera = _playerHandler->GetCameraTransform();
      _player = mover->Position();
      _camera = camera ? camera->Position() : _player;
    }
  }
  return _hasPlayer ? std::min((position - _player).SqrLength(), (position - _camera).SqrLength()) : 0;
}

void TrafficObservationProvider::BeginFixedStep() {
  // A changed version means that colliders may have new owners, which the vehicle bindings can't
  // tell by themselves.
  if (std::exchange(_parentVersion, scene::VirtualParent::Version) != scene::VirtualParent::Version) {
    InvalidateSharedShapes();
  }
  // Many cars call this at the same clock time, but only the first call advances the step.
  if (double now = engine::TheClock().TimeExact(); std::exchange(_sharedTime, now) != now) ++_step;
}

void TrafficObservationProvider::InvalidateSharedShapes() {
  _vehicles.clear();
  // Shapes are outdated by the new step rather than erased, so their storage is used again.
  ++_step;
}

void TrafficObservationProvider::ClearCaches() {
  _hierarchies.clear();
  _sharedShapes.clear();
  InvalidateSharedShapes();
}

TrafficActor TrafficObservationProvider::GetShape(Collider& collider, bool shared) {
  if (!shared) return ReadShape(collider);
  SharedShape& shape = EntryOf(_sharedShapes, collider);
  // A new entry has step -1 and the counter starts at 0, so it is read at once. ReadShape doesn't
  // touch this cache, which keeps the reference good. Empty answers are kept for the step as well.
  if (shape.step != _step) shape = {_step, ReadShape(collider)};
  return shape.actor;
}

TrafficActor TrafficObservationProvider::ReadShape(Collider& collider) {
  RigidBody* body = collider.AttachedBody();
  Node& node = collider.GetNode();
  // The hierarchy is looked up last, only for a collider with neither body nor capsule.
  bool isScenery = !body && !dynamic_cast<engine::CharacterCapsule*>(&collider) && !GetHierarchy(node).Agent;
  if (isScenery) return {};

  Node* owner = body ? &body->GetNode() : &node;
  // A virtual parent takes precedence over the body's own node.
  if (auto* proxy = node.GetInParents<scene::VirtualParent>()) owner = &proxy->GetParent();

  TrafficActor actor;
  IVehicleTrafficController* vehicle = FindVehicle(collider, *owner);
  if (vehicle) {
    const VehicleSimulationController* simulation = vehicle->Simulation();
    if (!simulation || !simulation->IsActive() || simulation->Mode() == VehicleSimulationMode::Inactive)
      return {};
    VehicleMotionState motion = simulation->CaptureMotion();
    actor.Owner = simulation->Body().GetNode();
    actor.Velocity = motion.Velocity;
    actor.AngularVelocity = motion.AngularVelocity;
    actor.Generation = simulation->Generation();
  } else {
    ActorHierarchy hierarchy = GetHierarchy(*owner);
    const engine::NavAgent* agent = hierarchy.Agent.Get();
    // Must be set before ReadBodyMotion, which compares the owner with the body's node.
    actor.Owner = agent ? &agent->GetNode() : owner;
    actor.Participant = hierarchy.Puppet;
    if (agent && agent->IsActive() && agent->IsOnMesh()) {
      actor.Velocity = agent->Velocity();
    } else {
      ReadBodyMotion(body, actor);
    }
  }
  if (!actor.Velocity.IsFinite()) return {};

  actor.OwnerId = actor.Owner->ObjectId();
  // Limbs of one ragdoll share the puppet's id and so count as one participant; anything else goes
  // by its owner.
  if (actor.Participant == 0) actor.Participant = actor.OwnerId;
  actor.ContactMass = VehicleContactResponse::GetContactMass(body, vehicle != nullptr);
  actor.Position = actor.Owner->Position();
  // All boxes of one owner head the same way, so that they merge tightly.
  TrafficBodyBounds box = TrafficBodyBounds::FromCollider(collider);
  // An owner tilted by more than about 26 degrees has no dependable heading, so the world's
  // forward is used: 20 degrees gives 0.94 and passes, 30 gives 0.87 and doesn't.
  Vec3 forward = std::fabs(actor.Owner->Up().y) >= 0.9f ? actor.Owner->Forward() : Vec3::Forward();
  // Starts as a box without size that has the wanted heading, then grows until it holds the
  // collider's box.
  actor.Bounds = TrafficBodyBounds(box.Center, {}, forward).Encapsulate(box);
  return actor;
}

IVehicleTrafficController* TrafficObservationProvider::FindVehicle(const Collider& collider,
                                                                   const Node& owner) {
  RigidBody* body = collider.AttachedBody();
  Node* parent = collider.GetNode().Parent();
  if (auto known = _vehicles.find(collider.ObjectId()); known != _vehicles.end()) {
    const VehicleBinding& binding = known->second;
    // A collider that changed body or parent, or whose vehicle is gone, is searched for again.
    if (binding.Body == body && binding.Parent == parent && binding.Vehicle) return binding.Vehicle.Get();
  }
  auto* vehicle = owner.GetInParents<IVehicleTrafficController>();
  // Only hits are stored, so a collider without a vehicle is searched for each time it is read.
  if (vehicle && body) EntryOf(_vehicles, collider) = {body, parent, vehicle};
  return vehicle;
}

TrafficObservationProvider::ActorHierarchy TrafficObservationProvider::GetHierarchy(const Node& source) {
  static const int ragdollLayer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerAIRagdoll);
  const double now = engine::TheClock().RealTime();
  ActorHierarchy& entry = EntryOf(_hierarchies, source);
  // A change further up the tree than the direct parent can go unnoticed until the entry expires.
  if (now < entry.ExpiresAt && entry.Parent == source.Parent() && entry.Layer == source.layer) return entry;
  const npc::Puppet* puppet = source.layer == ragdollLayer ? source.GetInParents<npc::Puppet>() : nullptr;
  entry = {source.Parent(), source.layer, now + HierarchyCacheLifetime,
           source.GetInParents<engine::NavAgent>(), puppet ? puppet->ObjectId() : 0};
  // Returned as a copy, so a later clearing of the cache can't harm the caller.
  return entry;
}

}  // namespace vehicles
