/*
 * Turns collisions and calls of ApplyDamage into blows and spreads each over engine, meshes,
 * colliders and parts, weaker with distance. Strike handles one point and merely marks the changed
 * meshes and hulls; FinalizeDamage must follow, once for all points of a hit, to hand them to the
 * renderers and colliders. Models are built on workers and arrive later. Repair goes back to the
 * state that OnCreated stored. Those copies share their indices with deformMeshes, deformColliders
 * and displaceParts, so the lists must be filled before creation and keep their order.
 */
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"

#include <optional>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/noise.h"
#include "engine/physics/contact.h"
#include "engine/render/mesh_renderer.h"
#include "game/scene/damage/i_damage.h"
#include "game/vehicles/physics/dynamics/damage/breakable_parts.h"
#include "game/vehicles/physics/dynamics/drivetrain/motor.h"
#include "game/vehicles/physics/dynamics/drivetrain/transmission.h"
#include "game/vehicles/physics/dynamics/f.h"
#include "game/vehicles/physics/dynamics/global_control.h"
#include "game/vehicles/physics/dynamics/hover/hover_wheel.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"
#include "game/vehicles/physics/dynamics/wheels/suspension.h"
#include "game/vehicles/physics/dynamics/wheels/suspension_part.h"
#include "game/vehicles/physics/dynamics/wheels/wheel.h"

namespace vehicles {

using engine::Mesh;
using engine::Node;
using engine::Vec3;

// One blow at one point.
struct VehicleDamage::Blow {
  Vec3 point, direction;
  Vec3 push;     // the force, no longer than the reach
  float reach;   // grows with the speed: how steeply it falls off, and how deep it goes
  float share;   // less for a graze and for a light opponent
  float impact;  // what parts hold against their breaking forces

  // At a reach of 8 this is 0.008 at 1 m. Weight stops growing at 0.08, from about 0.75 m inwards,
  // and Radius ends the blow at about 1.3 m. Unlike Weight, this has no upper bound near the
  // point.
  float RawWeight(float distance) const { return reach * 0.001f / std::pow(distance, reach); }
  float Weight(float distance) const { return std::min(reach * 0.01f, RawWeight(distance)); }
  float Radius() const { return std::pow(reach, 1 / reach); }  // where the weight has fallen to 0.001
  Vec3 Move(Vec3 localPush, float distance) const { return localPush * (share * Weight(distance)); }
};

namespace {

// Looks at the part and its direct parent, no higher. A child of a torn-off part still finds it,
// since the two stay together.
DetachablePart* DetachableOf(const Node& part) {
  auto* own = part.GetComponent<DetachablePart>();
  return own || !part.Parent() ? own : part.Parent()->GetComponent<DetachablePart>();
}

// Arms that end on something which a crash can move away from them.
bool IsAnchoredArm(const SuspensionPart& part) {
  return part.connectObj && !part.isHub && !part.solidAxle &&
         !part.connectObj->GetComponent<SuspensionPart>();
}

std::vector<Vec3> CornersOf(const Mesh& mesh) {
  std::vector<Vec3> corners;
  corners.reserve(mesh.vertices.size());
  for (const engine::Vertex& vertex : mesh.vertices) corners.push_back(vertex.position);
  return corners;
}

// Turns each normal as far as the faces around it have turned, so what is whole keeps its smooth or sharp look.
void TurnNormals(Mesh& dented, const Mesh& whole) {
  std::vector<Vec3> before(whole.vertices.size()), after(whole.vertices.size());
  for (size_t i = 0; i + 2 < whole.indices.size(); i += 3) {
    const uint32_t* corner = &whole.indices[i];
    auto face = [&](const Mesh& mesh) {
      Vec3 first = mesh.vertices[corner[0]].position;
      return Vec3::Cross(mesh.vertices[corner[1]].position - first,
                         mesh.vertices[corner[2]].position - first);
    };
    Vec3 was = face(whole), is = face(dented);
    // The cross products are not normalised, so larger faces count for more at a corner.
    for (int k = 0; k < 3; ++k) before[corner[k]] += was, after[corner[k]] += is;
  }
  for (size_t i = 0; i < before.size(); ++i) {
    // Two edges of 1 cm give a cross product only 0.0001 long; the factor lifts it before it is
    // normalised and keeps its direction. Where the faces have not turned, the difference is zero
    // and the normal stays.
    Vec3 turn = (after[i] * 1e3f).Normalized() - (before[i] * 1e3f).Normalized();
    dented.vertices[i].normal = (whole.vertices[i].normal + turn).Normalized();
  }
}

}  // namespace

void VehicleDamage::OnCreated() {
  _vp = &GetNode().Require<VehicleParent>();
  // Otherwise sound and sparks would come twice, as OnContactEnter plays them itself.
  _vp->playCrashSounds = _vp->playCrashSparks = false;
  for (const DeformMesh& mesh : deformMeshes) _dents.push_back({.whole = mesh.renderer->GetModel()});
  for (const engine::ConvexCollider* hull : deformColliders)
    _hulls.push_back({hull->Points(), hull->Points()});
  for (const auto& part : displaceParts) _initialPartPositions.push_back(part->LocalPosition());
  if (auto* health = GetNode().GetComponent<scene::IDamage>())
    health->OnReset.Add(this, &VehicleDamage::Repair);
}

// Searched through displaceParts, because a detached part is no longer a child of the vehicle:
// switching off or destroying the vehicle does not reach it.
std::vector<DetachablePart*> VehicleDamage::DetachedParts() const {
  std::vector<DetachablePart*> detached;
  for (const auto& part : displaceParts) {
    DetachablePart* loose = part ? DetachableOf(*part) : nullptr;
    if (loose && loose->detached) detached.push_back(loose);
  }
  return detached;
}

// A bonnet must not stay hanging in the air when its car is put away.
void VehicleDamage::OnDisabled() {
  for (DetachablePart* part : DetachedParts()) part->GetNode().SetActive(false);
}

void VehicleDamage::OnDestroyed() {
  for (DetachablePart* part : DetachedParts()) part->GetNode().Destroy();
}

void VehicleDamage::OnFixedUpdate() {
  _hitTime = std::max(_hitTime - engine::TheClock().FixedDeltaTime(), 0.0f);
  damageFactor = std::max(damageFactor, 0.0f);
}

void VehicleDamage::SetDamaged(bool damaged) {
  // Many calls in one crash raise the event once, at the change.
  if (std::exchange(_isDamaged, damaged) != damaged) OnDamagedChanged(damaged);
}

// --- blows ---------------------------------------------------------------------------------------------------

void VehicleDamage::OnContactEnter(const engine::Contact& collision) {
  Vec3 velocity = collision.relativeVelocity;
  // At a damageFactor of 1, contacts of up to 1 m/s do nothing. _hitTime keeps one crash from
  // counting again within collisionTimeGap.
  if (_hitTime > 0 || damageFactor * velocity.SqrLength() <= 1 || strength >= 1) return;
  if (!(GlobalControl::damageMaskStatic & engine::MaskOf(collision.other.layer))) return;
  const engine::RigidBody* other = collision.other.body;
  // An opponent of 500 kg against a vehicle of 1000 kg halves the blow; a heavier one, or a wall
  // without a body, gives it in full.
  float massShare = other ? engine::Clamp01(other->Mass() / _vp->rb->Mass()) : 1;
  constexpr float kApart = 1;  // m: both corners of a nose spark, where its driver sees them beside his car
  int applied = 0;
  std::optional<Vec3> sparked;
  for (const engine::ContactPoint& contact : collision.points) {
    if (GetNode().ToLocal(contact.point).y <= collisionIgnoreHeight) continue;
    if (applied == 0) {
      // Only now: a rim that has just brushed the kerb must not hide the wall behind it.
      _hitTime = collisionTimeGap;
      _vp->PlayCrashSound(velocity.Length());
    }
    if (!sparked || Vec3::Distance(*sparked, contact.point) > kApart) {
      sparked = contact.point;
      _vp->PlaySparksEffects(contact.point, engine::Quat::LookRotation(velocity, contact.normal),
                             velocity.Length());
    }
    Strike(contact.point, velocity, maxCollisionMagnitude, contact.normal, massShare);
    // Counts only points above the ignored height, so low ones do not use up the allowance.
    if (++applied >= maxCollisionPoints) break;
  }
  FinalizeDamage();
}

void VehicleDamage::ApplyDamage(const Vec3& damagePoint, Vec3 damageForce, float damageForceLimit) {
  ApplyDamage(std::span(&damagePoint, 1), damageForce, damageForceLimit);
}

void VehicleDamage::ApplyDamage(std::span<const Vec3> damagePoints, Vec3 damageForce,
                                float damageForceLimit) {
  // The force serves as its own normal, so it never counts as a graze. These calls neither heed
  // nor set _hitTime.
  for (Vec3 point : damagePoints) Strike(point, damageForce, damageForceLimit, damageForce.Normalized(), 1);
  FinalizeDamage();
}

void VehicleDamage::Strike(Vec3 point, Vec3 force, float limit, Vec3 normal, float massShare) {
  float magnitude = std::min(force.Length(), maxCollisionMagnitude) * (1 - strength) * damageFactor;
  Vec3 direction = force.Normalized();
  // 1 for a blow straight at the node's position, 0.5 for one across, 0 for one straight away from
  // it.
  float inwards = (Vec3::Dot(direction, (GetNode().Position() - point).Normalized()) + 1) / 2;
  float share = engine::Clamp01(Vec3::Dot(direction, normal)) * inwards * massShare;
  // Written as a negation so that NaN is turned away too. Blows against the normal have a share of
  // 0 and end here.
  if (!(magnitude * share > 0.01f)) return;
  // A full blow at 64 m/s on a vehicle of no strength has a reach of 8 and an impact of 64. Its
  // push is cut to 8, so with the weight's limit of 0.08 nothing moves further than 0.64 m,
  // crumpling aside.
  float reach = std::pow(std::sqrt(magnitude) / 2, 1.5f);
  Blow blow{point, direction, Vec3::ClampLength(force, std::min(limit, reach)),
            reach, share,     magnitude * share};
  // Parts are displaced last, so that meshes and hulls on them are dented where this blow met
  // them.
  HarmParts(blow);
  DentMeshes(blow);
  DentColliders(blow);
  for (const auto& part : displaceParts) {
    if (part) Displace(blow, *part);
  }
}

void VehicleDamage::HarmParts(const Blow& blow) {
  for (const Node* part : damageParts) {
    // Full health is 1: an impact of 64 at 1 m, with a weight of 0.008, takes about half of it
    // from an engine without strength.
    float harm = blow.impact * blow.Weight(Vec3::Distance(part->Position(), blow.point));
    if (auto* motor = part->GetComponent<Motor>()) motor->Health -= harm * (1 - motor->strength);
    if (auto* gears = part->GetComponent<Transmission>()) gears->health -= harm * (1 - gears->strength);
  }
}

void VehicleDamage::DentMeshes(const Blow& blow) {
  const Node* seamKeeper = nullptr;
  float squareRadius = blow.Radius() * blow.Radius();
  for (size_t i = 0; i < deformMeshes.size(); ++i) {
    if (!deformMeshes[i].renderer) continue;
    const Node& node = deformMeshes[i].renderer->GetNode();
    if (auto* glass = node.GetComponent<ShatterPart>()) {
      seamKeeper = glass->seamKeeper;
      // Glass needs both an impact above its breakForce and to be near: an impact of 20 breaks it
      // within 2 m.
      if (blow.impact > glass->breakForce &&
          Vec3::Distance(node.Position(), blow.point) < blow.impact * 0.1f && !glass->IsSpared(blow.point)) {
        glass->Shatter();
        SetDamaged(true);
      }
    }
    Vec3 point = node.ToLocal(blow.point), push = F::ToLocalDirection(node, blow.push);
    Vec3 direction = F::ToLocalDirection(node, blow.direction);
    Dents& dents = _dents[i];
    const Mesh& source = *deformMeshes[i].source;
    for (size_t v = 0; v < source.vertices.size(); ++v) {
      // Until its first dent a mesh has no copy of its corners and reads the shared source. The
      // copy is made when the first corner lies within the radius, so far-off meshes cost no
      // memory.
      Vec3 at = dents.corners.empty() ? source.vertices[v].position : dents.corners[v];
      float square = (at - point).SqrLength();
      if (square >= squareRadius) continue;
      if (dents.corners.empty()) dents.corners = CornersOf(source);
      // Crumples: each corner also moves a little of its own, towards the middle or away from it.
      Vec3 shared = seamKeeper ? seamKeeper->ToLocal(node.ToWorld(at)) : at;
      Vec3 crumple = seamlessDeform ? Vec3() : Vec3::Project(direction, shared);
      // The noise depends on the place alone, so corners that share a place move alike and no gap
      // opens. The seam keeper's space extends this to neighbouring meshes.
      if (usePerlinNoise) crumple *= 1 + engine::PerlinNoise(shared.x * 100, shared.y * 100);
      dents.corners[v] += blow.Move(push - crumple, std::sqrt(square));
      dents.isChanged = true;
    }
  }
}

void VehicleDamage::DentColliders(const Blow& blow) {
  for (size_t i = 0; i < _hulls.size(); ++i) {
    const Node& node = deformColliders[i]->GetNode();
    Vec3 point = node.ToLocal(blow.point), push = F::ToLocalDirection(node, blow.push);
    // Hulls take the plain push without crumpling. Their corners are always a copy, so they can be
    // changed in place.
    for (Vec3& corner : _hulls[i].verts) {
      float distance = Vec3::Distance(corner, point);
      if (distance >= blow.Radius()) continue;
      corner += blow.Move(push, distance);
      _hulls[i].isChanged = true;
    }
  }
}

void VehicleDamage::Displace(const Blow& blow, Node& part) {
  float distance = Vec3::Distance(part.Position(), blow.point);
  if (distance >= blow.Radius()) return;
  SetDamaged(true);
  Vec3 move = blow.Move(blow.push, distance);
  part.SetPosition(part.Position() + move);

  if (DetachablePart* loose = DetachableOf(part)) {
    // A blow on a child of a hanging part bends the hinge; the part itself lets go in its OnUpdate
    // once the anchor has moved too far.
    if (loose->IsHanging() && &loose->GetNode() != &part) {
      loose->displacedAnchor += F::ToLocalDirection(loose->GetNode(), move);
    } else if (loose->looseForce >= 0 && blow.impact > loose->looseForce) {
      loose->Detach(true);
    } else if (blow.impact > loose->breakForce) {
      loose->Detach(false);
    }
  }
  // Uses the unbounded weight, so bending keeps growing close to the blow. A reach of 8 with a
  // full share gives 0.064 at 1 m: 1.28 degrees in Bend, and 0.64 to compare with the jam and
  // detach forces.
  float amount = blow.reach * blow.share * blow.RawWeight(distance);
  auto* suspension = part.GetComponent<Suspension>();
  if (suspension && !(ignoreGroundedWheels && suspension->wheel->Grounded))
    Bend(blow, *suspension, move, amount);
  auto* pad = part.GetComponent<HoverWheel>();
  if (pad && !(ignoreGroundedWheels && pad->grounded) && amount * 10 > pad->detachForce) pad->Detach();
}

void VehicleDamage::Bend(const Blow& blow, Suspension& suspension, Vec3 move, float amount) {
  constexpr float kMostDegrees = 20;  // the weight has no bound close to the blow
  Node& node = suspension.GetNode();
  Vec3 axis = Vec3::ProjectOnPlane(blow.point - node.Position(), blow.direction);
  Vec3 pivot = node.ToWorld(suspension.damagePivot);
  engine::Quat turn = engine::Quat::AngleAxis(std::min(amount * 20, kMostDegrees), axis).Normalized();
  // Turns the node about damagePivot rather than its own origin, so its position swings along with
  // its rotation.
  node.SetPose(pivot + turn * (node.Position() - pivot), turn * node.Rotation());
  Wheel& wheel = *suspension.wheel;
  wheel.Damage += amount * 10;
  if (amount * 10 > suspension.jamForce) suspension.jammed = true;
  if (amount * 10 > wheel.detachForce) wheel.Detach();
  for (SuspensionPart* arm : suspension.movingParts) {
    // The arm's far end follows the displaced part, in the space of the object it is connected to.
    if (IsAnchoredArm(*arm)) arm->connectPoint += F::ToLocalDirection(*arm->connectObj, move);
  }
}

void VehicleDamage::FinalizeDamage() {
  for (size_t i = 0; i < _dents.size(); ++i) {
    // Reading the mark also clears it, so the next hit rebuilds only what it has changed itself.
    if (!std::exchange(_dents[i].isChanged, false)) continue;
    ShowDents(this, i).Forget();
    SetDamaged(true);
  }
  for (size_t i = 0; i < _hulls.size(); ++i) {
    if (!std::exchange(_hulls[i].isChanged, false)) continue;
    // Colliders change at once, while the matching model may come some frames later.
    deformColliders[i]->Set(_hulls[i].verts);
    SetDamaged(true);
  }
}

// Making a model takes milliseconds, and in a pile-up many are due at once: a worker does it.
engine::Task<> VehicleDamage::ShowDents(engine::Ref<VehicleDamage> self, size_t index) {
  const int version = ++self->_dents[index].version;
  auto work =
      engine::OnWorker([whole = self->deformMeshes[index].source, corners = self->_dents[index].corners,
                        turnsNormals = self->calculateNormals, model = self->_dents[index].whole] {
        Mesh dented = *whole;
        for (size_t i = 0; i < corners.size(); ++i) dented.vertices[i].position = corners[i];
        if (turnsNormals) TurnNormals(dented, *whole);
        return model->WithFinest(dented);
      });
  engine::ModelRef model = co_await work;
  // The Ref is checked before anything is read through it. If a second hit raises the version from
  // 1 to 2 during the work, the first model is dropped on arrival, and so is one that a repair has
  // overtaken.
  if (!self || self->_dents[index].version != version) co_return;
  if (auto& renderer = self->deformMeshes[index].renderer) renderer->SetModel(std::move(model));
}

// --- repair --------------------------------------------------------------------------------------------------

void VehicleDamage::Repair() {
  for (const Node* part : damageParts) {
    if (auto* motor = part->GetComponent<Motor>()) motor->Health = 1;
    if (auto* gears = part->GetComponent<Transmission>()) gears->health = 1;
  }
  for (Wheel* wheel : _vp->wheels) {
    wheel->Reattach();
    wheel->FixTire();
    wheel->Damage = 0;
  }
  for (HoverWheel* pad : _vp->hoverWheels) pad->Reattach();
  // Engines and wheels are restored before this, because HarmParts lowers health without setting
  // the flag.
  if (!_isDamaged) return;

  for (size_t i = 0; i < _dents.size(); ++i) {
    engine::MeshRenderer* renderer = deformMeshes[i].renderer.Get();
    if (!renderer) continue;
    // Empty corners make the next blow start from the source again, and the new version discards a
    // dented model still in work, which would otherwise replace the whole one.
    _dents[i].corners = {};
    ++_dents[i].version;
    renderer->SetModel(_dents[i].whole);
    if (auto* glass = renderer->GetNode().GetComponent<ShatterPart>()) glass->Mend();
  }
  for (size_t i = 0; i < _hulls.size(); ++i)
    deformColliders[i]->Set(_hulls[i].verts = _hulls[i].initialVerts);
  for (size_t i = 0; i < displaceParts.size(); ++i) {
    if (displaceParts[i]) RepairPart(*displaceParts[i], _initialPartPositions[i]);
  }
  // Last, so that listeners find the vehicle already whole.
  SetDamaged(false);
}

void VehicleDamage::RepairPart(Node& part, Vec3 position) {
  // Reattach comes first: the stored position is relative to the original parent, which a torn-off
  // part has lost.
  if (DetachablePart* loose = DetachableOf(part)) loose->Reattach();
  part.SetLocalPosition(position);
  auto* suspension = part.GetComponent<Suspension>();
  if (!suspension) return;
  part.SetLocalRotation(suspension->initialRotation);
  suspension->jammed = false;
  for (SuspensionPart* arm : suspension->movingParts) {
    // Undoes the sum of all shifts that Bend has added, however many blows there were.
    if (IsAnchoredArm(*arm)) arm->connectPoint = arm->initialConnectPoint;
  }
}

}  // namespace vehicles
