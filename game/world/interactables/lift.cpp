/*
 * Runs a platform by itself between the height at which it was created and `travel` metres above
 * that. While it stands still, OnUpdate counts the seconds until Decide looks for people at the
 * ends and may set a new `_target`; Ride then moves `_height` there, frame by frame. `_target`
 * changes only at rest, so a ride is not turned round on its way, only held up while somebody is
 * underneath. The scene part at the end builds the lifts from the places of the city.
 */
#include "game/world/interactables/lift.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/player/movement/player_controller.h"
#include "game/scene/markers/markers.h"
#include "game/scene/objects/scene_part.h"
#include "game/world/city/city.h"
#include "game/world/city/pieces/prop_node.h"

namespace world {

using core::TagsLayers;
using engine::Vec3;

namespace {

// metres
constexpr float kAboveGround = 0.03f;  // what shows of the platform when it is down
constexpr float kHalf = 1.05f;         // of its width
constexpr float kThick = 0.2f;
constexpr float kHeadroom = 2.2f;      // it stops so far above somebody's floor
constexpr float kNear = 3.5f;          // who stands so close waits for it
constexpr float kAcceleration = 1.5f;  // m/s²
constexpr float kToStepOff = 8;        // seconds that whoever it has brought has, before it takes him back

engine::LayerMask People() {
  return engine::LayerMask(TagsLayers::MaskOf({TagsLayers::LayerPlayer, TagsLayers::LayerAICharacter}));
}

}  // namespace

int Lift::UpdateOrder() const { return player::kRigPlatforms; }
void Lift::OnCreated() { _bottom = GetNode().Position(); }

void Lift::OnUpdate() {
  float time = engine::TheClock().DeltaTime();
  if (time <= 0) return;
  // Comparing floats for equality works because Ride copies `_target` into `_height` when it
  // arrives.
  if (_height == _target && _speed == 0) {
    _waited += time;
    if (_waited >= waiting) Decide();
  }
  if (_height != _target) Ride(time);
}

// A passenger makes it leave at once. Empty, it stays while somebody is near; otherwise it comes
// down from the top, or goes up if somebody waits there.
void Lift::Decide() {
  bool isUp = _height > travel / 2;
  bool leaves = IsSomebodyAt(_height, kHalf) ||  // a passenger
                (!IsSomebodyAt(_height, kNear) && (isUp || IsSomebodyAt(travel, kNear)));
  if (leaves) _target = isUp ? 0 : travel;
  _waited = leaves ? 0 : waiting - 0.25f;  // looks again soon
}

// Starts and stops softly.
void Lift::Ride(float time) {
  float left = _target - _height, way = left > 0 ? 1.0f : -1.0f;
  // `_target` stays as it is, so the way down is tried again each frame and starts from zero speed
  // once it is free.
  if (way < 0 && IsBlocked()) {
    _speed = 0;
    return;
  }
  // The highest speed from which it can still stop in the distance left: with 0.48 m to go, the
  // root of 2 * 1.5 * 0.48 is 1.2 m/s.
  float braking = std::sqrt(2 * kAcceleration * std::fabs(left));
  float wanted = std::min({speed, braking, std::fabs(_speed) + kAcceleration * time});
  // Without this least speed the braking curve would let it creep ever slower towards the end.
  _speed = way * std::max(wanted, 0.05f);
  if (std::fabs(_speed * time) >= std::fabs(left)) {
    _height = _target;
    _speed = 0;
    // With `waiting` at 2 this gives -6, so 8 seconds pass before Decide runs.
    if (IsSomebodyAt(_height, kHalf)) _waited = waiting - kToStepOff;
  } else {
    _height += _speed * time;
  }
  GetNode().SetPosition(_bottom + Vec3::Up() * _height);
}

bool Lift::IsSomebodyAt(float height, float reach) const {
  engine::Found found[1];
  // The box reaches from 0.2 to 1.8 m above the platform's height, clear of the floor itself.
  Vec3 middle = _bottom + Vec3::Up() * (height + 1);
  return engine::ThePhysics().OverlapBox(middle, {reach, 0.8f, reach}, GetNode().Rotation(), People(),
                                         found) > 0;
}

bool Lift::IsBlocked() const {
  // Looks down from the underside, but not below the bottom: at a height of 1.2 m it checks 1 m,
  // from 2.4 m upwards the full 2.2 m.
  float free = std::min(_height - kThick, kHeadroom);
  if (free <= 0.1f) return false;
  engine::Found found[1];
  Vec3 middle = _bottom + Vec3::Up() * (_height - kThick - free / 2);
  return engine::ThePhysics().OverlapBox(middle, {kHalf, free / 2, kHalf}, GetNode().Rotation(), People(),
                                         found) > 0;
}

namespace {
const scene::ScenePart part("Lifts", [](scene::SceneBuild& build) {
  for (const Place* place : build.city.FindAll(PlaceKind::Lift)) {
    engine::Node& node = build.Add(place->name);
    node.SetPose(place->position + Vec3::Up() * kAboveGround, engine::Quat::Yaw(place->yaw));
    engine::Node& platform = MakeProp("LiftPlatform", &node, {node.Position(), node.Rotation()});
    platform.AddComponent<engine::RigidBody>().SetKinematic(true);
    platform.AddComponent<scene::Platform>();
    // The node already stands `kAboveGround` higher, so that much is taken off for the top to end
    // level with the upper floor.
    node.AddComponent<Lift>(place->travel - kAboveGround);
  }
});
}  // namespace

}  // namespace world
