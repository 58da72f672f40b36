// How a swimmer moves, and what is seen and heard of it.

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/swim/npc_ai_swim_extension.h"
#include "game/scene/water/swim_splash.h"

namespace npc {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

// Below this a speed gives no direction to face, and a distance counts as arrived.
constexpr float kStill = 0.1f;  // m/s, and m

engine::LayerMask Boats() { return engine::LayerMask(core::TagsLayers::GetVehiclesLayer()); }

const Node* BoatUnder(Vec3 point) {
  constexpr float kReach = 20;  // m above and below
  engine::Hit hit;
  bool found =
      engine::ThePhysics().Raycast(point + Vec3::Up() * kReach, -Vec3::Up(), 2 * kReach, Boats(), &hit);
  return found ? hit.node : nullptr;
}

}  // namespace

// Turns a swimmer who meets a boat to go along its side. The side is chosen at the first contact
// and kept as long as contacts follow within a second, or he would waver to and fro before the
// hull.
Vec3 NpcAiSwimExtension::AlongHull(const engine::Hit& hit, Vec3 direction) {
  constexpr float kSameContact = 1;  // s
  Vec3 tangent = Vec3::Cross(Vec3::Up(), hit.normal.Flat()).Normalized();
  // A face that looks straight up or down has no direction along it, so he keeps his own.
  if (tangent == Vec3()) return direction;
  float now = engine::TheClock().Time();
  if (now - _slide.LastContactTime > kSameContact) {
    Vec3 middle = hit.body ? hit.body->WorldCenterOfMass() : hit.collider->GetBounds().Center();
    // He goes on towards the end he is already nearer to: a hit 2 m from the middle along the
    // tangent gives 1, one 2 m the other way gives -1.
    _slide.Side = Vec3::Dot(hit.point - middle, tangent) >= 0 ? 1 : -1;
  }
  _slide.LastContactTime = now;
  return tangent * _slide.Side;
}

// Gives the velocity over the water towards a point, or zero once he is there. Boats on the way
// are passed by, except the one that carries the target: before that he stops.
Vec3 NpcAiSwimExtension::Towards(Vec3 point, float stopDistance, const Node* targetBoat) {
  Vec3 hips = _hips.Position(), way = (point - hips).Flat(), direction = way.Normalized();
  if (way.Length() <= std::max(stopDistance, kStill)) return {};
  float radius = settings.boatAvoidRadius;
  engine::Hit hit;
  // The sphere starts one radius behind him, so that a hull he already touches is still met. The
  // hit distance therefore has that radius in it, and it is added to the stop distance as well:
  // 0.6 + 1.5 = 2.1 m.
  if (engine::ThePhysics().SphereCast(hips - direction * radius, radius, direction,
                                      radius + std::min(way.Length(), settings.boatLookAhead), Boats(),
                                      &hit)) {
    if (hit.node != targetBoat) {
      direction = AlongHull(hit, direction);
    } else if (hit.distance <= radius + stopDistance) {
      return {};
    }
  }
  return direction * settings.swimSpeed;
}

Vec3 NpcAiSwimExtension::WantedVelocity() {
  if (_swimTarget)
    return Towards(_swimTarget->Position(), settings.chaseStopDistance, BoatUnder(_swimTarget->Position()));
  // With neither target nor shore he wants to go nowhere and floats on the spot.
  return _shoreSearch.Shore() ? Towards(*_shoreSearch.Shore(), 0, nullptr) : Vec3();
}

void NpcAiSwimExtension::Swim(float delta) {
  Node& node = GetNode();
  Vec3 position = node.Position(), wanted = WantedVelocity();
  float surface = Waters::Surface();
  bool enters = _enterWaterTimer > 0;
  // Over ground that reaches the surface he runs at the entry speed at once; elsewhere his
  // velocity changes only gradually.
  if (enters && wanted.Length() > kStill && _waters.FloorHeight(position, surface)) {
    _swimVelocity = wanted.Normalized() * settings.enterSpeed;
  } else {
    _swimVelocity = Vec3::MoveTowards(_swimVelocity, wanted, settings.swimAcceleration * delta);
  }
  // At half the swimming speed the blend heads for 0.5, which puts the hips halfway between 0.7
  // and 0.15 m, at 0.425 m deep.
  _swimBlend = engine::MoveTowards(_swimBlend, std::min(1.0f, _swimVelocity.Length() / settings.swimSpeed),
                                   settings.animationBlendSpeed * delta);
  _ai.Animator().parameters.SwimBlend = _swimBlend;

  float hipsDepth = engine::Lerp(settings.floatHipsDepth, settings.swimHipsDepth, _swimBlend);
  // The node's height, not that of the hips: if they are 1 m above it and should be 0.425 m deep,
  // it goes 1.425 m below the surface.
  float height = surface - hipsDepth - (_hips.Position().y - position.y);
  position += _swimVelocity * delta;
  // Looked up after the step, so that the floor at his new place lifts him and he does not sink
  // into a rising bottom.
  height = _waters.FloorHeight(position, height).value_or(height);
  position.y = engine::MoveTowards(position.y, height,
                                   (enters ? settings.enterSpeed : settings.verticalSpeed) * delta);

  // When he hardly moves he looks at his target, and without one he keeps his present heading.
  Vec3 facing = _swimVelocity.Length() > kStill ? _swimVelocity
                : _swimTarget                   ? (_swimTarget->Position() - position).Flat()
                                                : Vec3();
  Quat rotation = node.Rotation();
  if (facing.SqrLength() > 0.001f)
    rotation = Quat::RotateTowards(rotation, Quat::LookRotation(facing), settings.turnSpeed * delta);
  node.SetPose(position, rotation);
}

void NpcAiSwimExtension::ShowSplash() {
  constexpr float kInaudible = 0.01f;
  if (GetNode().Position().y > Waters::Surface()) return Silence();  // he wades on dry sand already
  _isHeard = true;
  if (_splash) _splash->Update(_head.Position(), GetNode().Rotation(), _swimBlend);
  if (!_swimSound) return;
  _swimSound->volume = _swimBlend;
  // Stopped rather than played at no volume; it starts again as soon as the blend rises.
  if (_swimBlend < kInaudible) return _swimSound->Stop();
  if (!_swimSound->IsPlaying()) _swimSound->Play();
}

void NpcAiSwimExtension::Silence() {
  // Called in every frame on land, so it acts only on the first call after a splash was shown.
  if (!std::exchange(_isHeard, false)) return;
  if (_splash) _splash->Stop();
  if (_swimSound) _swimSound->Stop();
}

}  // namespace npc
