/*
 * Moves an egg between its states and runs the timed taking from its nest. Placements go through
 * Detach, for an egg free in the world, or Attach, for one fixed to a parent; these clear what the
 * last state left behind, and the caller then sets what differs. UpdatePickup fills the progress
 * while the egg lies at its nest and raises OnTakeEvent when it is full; moving the egg is up to
 * the listener. Setup must run first, and leaves the egg on its nest.
 */
#include "game/adventures/pet_eggs/pet_egg_view.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/core/base/tags_layers.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/targets/radar_target.h"
#include "game/scene/markers/markers.h"
#include "game/scene/water/water_level.h"
#include "game/ui/widgets/plates.h"
#include "game/ui/world/world_sign.h"
#include "game/world/city/pieces/prop_node.h"
#include "game/world/interactables/i_menu_interactable.h"

namespace adventures {

using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {
float Now() { return engine::TheClock().Time(); }
}  // namespace

void PetEggView::Setup(const PetEggSettings& egg, Node& point, const PetEggPickupSettings& pickup,
                       bool holdRequired) {
  constexpr float kRadius = 0.3f, kMass = 6;  // metres, kg
  _egg = &egg, _point = point, _pickup = &pickup, _isHoldRequired = holdRequired;
  Node& node = GetNode();
  node.layer = _worldLayer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerDynamics);
  _look = world::MakePropLook("PetEgg", node, egg.look);
  // A scale of zero or below in the settings counts as 1.
  _look->SetLocalScale(Vec3::One() * (egg.scale > 0 ? egg.scale : 1));
  // The capsule is 0.8 m high with its centre 0.4 m up, so the node's origin is the bottom of the
  // egg.
  _shell = node.AddComponent<engine::CapsuleCollider>(kRadius, 2 * HalfHeight, Vec3(0, HalfHeight, 0));
  _body = node.AddComponent<engine::RigidBody>(kMass);
  node.AddComponent<scene::NotGrabbable>();  // the same key takes it
  node.AddComponent<scene::TakenSlowly>();
  node.AddComponent<scene::NeedsNoGround>();  // on its nest it lies still, and far from him it is frozen
  node.AddComponent<world::InteractiveMenu>(core::MenuType::SimpleInteraction);
  _mapIcon = Node::Create("MapIcon", &node).AddComponent<map::RadarTargetEntity>("map/icons/egg");
  _sign = ui::WorldSign::Make(node, {.icon = "egg", .seenWithin = pickup.barDistance});
  _progress = _sign->Ring().GetNode().AddComponent<ui::RadialProgressView>(_sign->Ring());
  // A golden ray is for taking.
  _ray = world::MakePropLook("LightShaft", point);
  auto& shine = _ray->Require<engine::MeshRenderer>();
  shine.tint = engine::Color::Hex(0xFFC531, 0.4f);
  shine.castsShadow = false;
  PlaceAtPoint();
}

std::string PetEggView::GetButtonText() const { return core::Ln::Get(core::WordIDs::button_take); }

void PetEggView::ShowSign(bool shown) {
  if (_sign && _sign->GetNode().IsActiveSelf() != shown) _sign->GetNode().SetActive(shown);
}

// --- where it is ---

void PetEggView::Detach() {
  // Callers set their own state only after this reset: a bearer or an `_isDropped` set earlier
  // would be lost.
  SetSeen(true);
  _bearer.Clear();
  _isDropped = false;
  Node& node = GetNode();
  node.SetParent(nullptr);
  node.SetLocalScale(Vec3::One());
  node.SetLayerOfAll(_worldLayer);
  _shell->SetEnabled(true);
  // Until he has held the egg once, its icon stays hidden.
  _mapIcon->SetVisible(_wasHeld);
  ShowSign(false);
}

void PetEggView::PlaceAtPoint() {
  Detach();
  _body->SetKinematic(true);
  GetNode().SetPose(_point->Position(), _point->Rotation());
  // Clears the progress and a running penalty, so taking it starts from nothing.
  _pickupState = {};
  SetAtPoint(true);
}

void PetEggView::SetAtPoint(bool isAtPoint) {
  _isAtPoint = isAtPoint;
  // The ray hangs on the nest's point and not on the egg, so hiding the egg doesn't hide it. That
  // is why OnEnabled and OnDisabled switch it too.
  _ray->SetActive(isAtPoint && GetNode().IsActive());
}

void PetEggView::OnEnabled() {
  if (_ray) SetAtPoint(_isAtPoint);
}

void PetEggView::OnDisabled() {
  if (_ray) _ray->SetActive(false);
}

void PetEggView::Attach(Node& parent, const PetEggPose& pose) {
  SetSeen(true);
  _bearer.Clear();
  SetAtPoint(false);
  _isDropped = _pickupState.IsHolding = false;
  _body->SetKinematic(true);
  // With a kinematic body and no collider, the egg follows its parent and doesn't push against the
  // one who carries it.
  _shell->SetEnabled(false);
  _mapIcon->SetVisible(false);
  ShowSign(false);
  Node& node = GetNode();
  node.SetParent(&parent, false);
  node.SetLocalPose(pose.position, Quat::FromEuler(pose.rotation.x, pose.rotation.y, pose.rotation.z));
  node.SetLocalScale(Vec3::One() * pose.scale);
}

void PetEggView::Hold(Node& holder, const PetEggPose& pose, int layer) {
  _wasHeld = true;
  Attach(holder, pose);
  // Comes after Attach, which leaves the layer alone. PutOn and Detach bring the world layer back.
  GetNode().SetLayerOfAll(layer);
}

void PetEggView::PutOn(Node& parent, const PetEggPose& pose) {
  Attach(parent, pose);
  GetNode().SetLayerOfAll(_worldLayer);
}

void PetEggView::Drop(Vec3 position, const Quat& rotation, Vec3 velocity) {
  Detach();
  SetAtPoint(false);
  // On the sea, not in it: the water carries it from there.
  const bool isWet = scene::WaterLevel::IsKnown() && position.y < scene::WaterLevel::SurfaceHeight();
  // With the surface at 0, an egg dropped at height -2 starts at 0 and at rest.
  if (isWet) position.y = scene::WaterLevel::SurfaceHeight(), velocity = {};
  GetNode().SetPose(position, rotation);
  _body->SetKinematic(false);
  _body->SetVelocity(velocity);
  _isDropped = true;
}

// The egg isn't parented to its bearer but follows it in OnLateUpdate, so IsFree stays true on a
// guard's back.
void PetEggView::Lift(Node& bearer, float height) {
  Detach();
  _bearer = bearer, _bearerHeight = height;
  SetAtPoint(false);
  _pickupState.IsHolding = false;
  _body->SetKinematic(true);
  _shell->SetEnabled(false);
  _mapIcon->SetVisible(false);
}

void PetEggView::SetFrozen(bool frozen) {
  if (_body->IsKinematic() != frozen) _body->SetKinematic(frozen);
}

void PetEggView::OnLateUpdate() {
  if (_bearer) {
    // Only the heading counts. A bearer that faces straight up or down has none, and the egg then
    // takes the default rotation.
    Vec3 ahead = _bearer->Forward().Flat();
    GetNode().SetPose(_bearer->Position() + Vec3::Up() * _bearerHeight,
                      ahead.SqrLength() > 0 ? Quat::LookRotation(ahead) : Quat());
  }
  if (!_isDropped) return;
  ShowSign(true);
  if (_progress) _progress->SetVisible(false);
}

// --- taking it ---

void PetEggView::UpdatePickup(Vec3 player) {
  if (!IsHoldRequired()) return;
  float step = engine::TheClock().DeltaTime() / _pickup->holdSeconds;
  float& progress = _pickupState.Progress;
  // Draining is slower than filling by `resetSlowdown`: with holdSeconds 4 and resetSlowdown 2, a
  // full ring takes 4 s to fill and 8 s to empty.
  progress =
      engine::Clamp01(_pickupState.IsHolding ? progress + step : progress - step / _pickup->resetSlowdown);
  bool isNear = (player - GetNode().Position()).SqrLength() <= _pickup->barDistance * _pickup->barDistance;
  ShowSign(isNear && GetNode().IsActive());
  if (_progress) _progress->SetVisible(true), _progress->SetProgress(progress);
  _ray->SetActive(!isNear && GetNode().IsActive());  // it would hide the sign
  if (progress < 1) return;
  // Reset before the event, so the listener finds no leftover progress or holding; only the
  // penalty's end is kept.
  _pickupState = {.PenaltyUntil = _pickupState.PenaltyUntil};
  OnTakeEvent(*this);
}

void PetEggView::LosePickupProgress(float seconds) {
  if (!_isAtPoint) return;
  // Costs progress only while he holds and no penalty runs. With holdSeconds 4, a loss of one
  // second takes 0.25 off the ring, and never below 0.
  if (Now() >= _pickupState.PenaltyUntil && _pickupState.IsHolding)
    _pickupState.Progress = std::max(0.0f, _pickupState.Progress - seconds / _pickup->holdSeconds);
  // Each call on the nest pushes the end forward, even one that cost nothing. With a cooldown of 1
  // s, calls at 0, 0.5 and 1.2 s while he holds cost progress once.
  _pickupState.PenaltyUntil = Now() + _pickup->penaltyCooldownSeconds;
}

}  // namespace adventures
