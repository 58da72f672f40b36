/*
 * Carries one ball between three ways of being: hidden, moved by a navigation agent, or thrown
 * about by physics. Activate tries to put it on the mesh, BeginImpact hands it to the rigid body,
 * and TryResumeNavigation hands it back or lets the tumble go on as it was. While _isReacting is
 * set, contacts collect the colliders that hold the ball up and the fixed step times how long it
 * rests on them, which is what HasLanded reads. OnCreated has to find the components before the
 * states can change, and Init has to store the config before faces and clips take effect.
 */
#include "game/adventures/verity/creature/verity_follower_view.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/adventures/verity/creature/verity_follower_config.h"
#include "game/npc/traffic/path_handler.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/markers/virtual_parent.h"
#include "game/scene/objects/game_objects.h"

namespace adventures {

using engine::Node;
using engine::Quat;
using engine::Vec3;

void VerityFollowerView::OnCreated() {
  _interactionCollider = GetNode().Require<engine::Collider>();
  _body = GetNode().Require<engine::RigidBody>();
  _agent = GetNode().Require<engine::NavAgent>();
  _agent->areaMask = npc::PathHandler::GroundAreaMask();
  _damageReceiver = GetNode().Require<scene::UnitDamageReceiver>();
  // Kept because rolling turns the ball away from this pose, and ResetVisualPose has to bring it
  // back.
  if (visualRoot) _initialVisualRotation = visualRoot->GetNode().LocalRotation();
}

engine::Event<Node*>& VerityFollowerView::OnHit() const { return _damageReceiver->OnHit; }

void VerityFollowerView::Init(const VerityBotConfig& config, float weaponImpactMultiplier) {
  WeaponImpactMultiplier = std::max(0.0f, weaponImpactMultiplier);
  _config = &config;
  SetReaction(VerityFace::Default, false);
}

// --- its three states ---

// While it walks, cars pass through it and it through people, and all of them hear of it.
void VerityFollowerView::MakeKinematic() {
  // The speeds are cleared while the body is dynamic and before it turns kinematic, so nothing of
  // an earlier tumble is left for Velocity to report.
  _body->SetInterpolated(false);
  _body->SetKinematic(false);
  _body->SetVelocity({});
  _body->SetAngularVelocity({});
  _body->SetKinematic(true);
  _body->SetOnlyReportsContacts(true);
}

void VerityFollowerView::MakeLoose() {
  _body->SetInterpolated(true);
  _body->SetOnlyReportsContacts(false);
  _body->SetKinematic(false);
}

// The agent finds its place from where the node stands, so the caller must have put it near the
// mesh first. The collider stays off until the agent is on the mesh, so a failed try leaves
// nothing to bump into or interact with.
bool VerityFollowerView::Activate() {
  ForgetGround();
  GetNode().SetActive(true);
  _agent->SetEnabled(false);
  _agent->updatesRotation = false;
  _interactionCollider->SetEnabled(false);
  MakeKinematic();
  _agent->SetEnabled(true);
  if (!_agent->IsOnMesh()) {
    _agent->SetEnabled(false);
    SetSorryVisible(false);
    GetNode().SetActive(false);
    return false;
  }
  _agent->SetStopped(true);
  _interactionCollider->SetEnabled(true);
  _damageReceiver->ResetHealth();
  _damageReceiver->SetImmortal(true);
  _isReacting = false;
  ResetVisualPose();
  return true;
}

// Unlike Activate, this checks each component before using it, so it can also be called when they
// have not been found yet.
void VerityFollowerView::Deactivate() {
  ForgetGround();
  if (_agent) _agent->SetEnabled(false);
  if (_body) MakeKinematic();
  if (_interactionCollider) _interactionCollider->SetEnabled(false);
  _isReacting = false;
  ResetVisualPose();
  SetReaction(VerityFace::Default, false);
  GetNode().SetActive(false);
}

void VerityFollowerView::BeginImpact() {
  ForgetGround();
  // A second blow during a tumble only restarts the wait for a landing; the speed the ball already
  // has is kept. On the first blow the agent goes off before the body is let loose, or both would
  // move the same node.
  if (std::exchange(_isReacting, true)) return;
  _agent->SetEnabled(false);
  ResetVisualPose();
  MakeLoose();
  _body->SetVelocity({});
  _body->SetAngularVelocity({});
}

bool VerityFollowerView::TryResumeNavigation(Vec3 position, const Quat& rotation, bool requireLanding) {
  if (requireLanding && !HasLanded()) return false;
  // Pose and speeds are read before MakeKinematic, which zeroes the speeds; the way back below
  // needs them.
  const Vec3 oldPosition = _body->Position(), velocity = _body->Velocity(), spin = _body->AngularVelocity();
  const Quat oldRotation = _body->Rotation();
  _agent->SetEnabled(false);
  MakeKinematic();
  GetNode().SetPose(position, rotation);
  _agent->updatesRotation = false;
  _agent->SetEnabled(true);
  // Both must hold: the agent found the mesh when it was enabled, and it accepts the exact spot.
  // Until then _isReacting stays set, so a failed try still counts as a tumble.
  if (_agent->IsOnMesh() && _agent->Warp(position)) {
    _agent->SetStopped(true);
    _isReacting = false;
    ForgetGround();
    ResetVisualPose();
    return true;
  }
  // The tumble goes on from the saved state. MakeLoose comes before the speeds, since a kinematic
  // body would not carry them on.
  _agent->SetEnabled(false);
  GetNode().SetPose(oldPosition, oldRotation);
  MakeLoose();
  _body->SetVelocity(velocity);
  _body->SetAngularVelocity(spin);
  return false;
}

// --- how it is ---

bool VerityFollowerView::IsReady() const { return _agent && _agent->IsActive() && _agent->IsOnMesh(); }
bool VerityFollowerView::IsMoving() const { return IsReady() && !_agent->IsStopped(); }
int VerityFollowerView::AgentTypeId() const {
  // Before OnCreated _agent is still empty, so the component is looked up on the node instead.
  return _agent ? _agent->agentType : GetNode().Require<engine::NavAgent>().agentType;
}
bool VerityFollowerView::IsSorryVisible() const { return sorryView && sorryView->IsActiveSelf(); }

// Middle of the underside of the collider's world box, whichever way the ball is turned: a box
// from (1, 0, 3) to (2, 1, 4) gives (1.5, 0, 3.5).
Vec3 VerityFollowerView::GroundPosition() const {
  const engine::Bounds bounds = _interactionCollider->GetBounds();
  return {(bounds.min.x + bounds.max.x) / 2, bounds.min.y, (bounds.min.z + bounds.max.z) / 2};
}

// While the agent walks, the kinematic body has no useful speed of its own, so the agent's wish is
// given. Standing or tumbling, the body's speed counts.
Vec3 VerityFollowerView::Velocity() const {
  if (_agent && _agent->IsEnabled() && !_agent->IsStopped()) return _agent->DesiredVelocity();
  return _body ? _body->Velocity() : Vec3();
}

// --- walking ---

void VerityFollowerView::MoveTo(Vec3 position) {
  if (!IsReady()) return;
  _agent->SetStopped(false);
  _agent->SetDestination(position);
}

void VerityFollowerView::Stand() {
  _agent->SetStopped(true);
  _agent->ResetPath();
}

void VerityFollowerView::StopFacing(Vec3 targetPosition) {
  if (!IsReady()) return;
  Stand();
  RotateRootTo(targetPosition);
  ResetVisualPose();
}

bool VerityFollowerView::Warp(Vec3 position, Vec3 targetPosition) {
  if (!IsReady() || !_agent->Warp(position)) return false;
  StopFacing(targetPosition);
  return true;
}

bool VerityFollowerView::Warp(Vec3 position, const Quat& rotation) {
  if (!IsReady() || !_agent->Warp(position)) return false;
  Stand();
  GetNode().SetRotation(rotation);
  ResetVisualPose();
  return true;
}

// Height is left out so that the root never tilts, and a target straight above or below leaves the
// rotation alone, as there is no direction to normalize.
void VerityFollowerView::RotateRootTo(Vec3 targetPosition) {
  const Vec3 way = (targetPosition - GetNode().Position()).Flat();
  if (way.SqrLength() > FLT_MIN) GetNode().SetRotation(Quat::LookRotation(way.Normalized()));
}

// --- what is seen and heard ---

void VerityFollowerView::UpdateRolling(float rollRadius) {
  const Vec3 position = GetNode().Position();
  // The last position is replaced even when nothing rolls, so distance covered in the meantime is
  // not made up in one spin later.
  const Vec3 move = (position - std::exchange(_lastRollingPosition, position)).Flat();
  const float length = move.Length();
  if (!IsMoving() || !visualRoot || length <= FLT_MIN) return;
  Node& ball = visualRoot->GetNode();
  // Arc over radius gives radians: 0.1 m on a radius of 0.5 m is 0.2 rad, about 11.5 degrees. The
  // axis lies flat across the movement, and the turn is multiplied from the left because that axis
  // is in world space.
  const float turn = length / std::max(rollRadius, 0.01f) * engine::kRadToDeg;
  ball.SetRotation(Quat::AngleAxis(turn, Vec3::Cross(Vec3::Up(), move / length)) * ball.Rotation());
}

void VerityFollowerView::ResetVisualPose() {
  if (visualRoot) visualRoot->GetNode().SetLocalRotation(_initialVisualRotation);
  // Without this, the next UpdateRolling would take a warp for rolled distance.
  _lastRollingPosition = GetNode().Position();
}

void VerityFollowerView::SetFace(VerityFace face) {
  if (!visualRoot || !_config) return;
  visualRoot->SetMood(face == VerityFace::Angry        ? _config->AngryFace
                      : face == VerityFace::Happy      ? _config->HappyFace
                      : face == VerityFace::ClosedEyes ? _config->ClosedEyesFace
                                                       : _config->DefaultFace);
}

void VerityFollowerView::SetSorryVisible(bool visible) {
  if (!sorryView) return;
  sorryView->SetActive(visible);
  if (!sorryAudioSource) return;
  // Stopped on hiding too, so an apology does not outlast its bubble, and showing it again starts
  // the clip afresh.
  sorryAudioSource->Stop();
  if (visible && _config && _config->SorryClip) sorryAudioSource->PlayOneShot(_config->SorryClip);
}

void VerityFollowerView::SetReaction(VerityFace face, bool showSorry) {
  SetFace(face);
  SetSorryVisible(showSorry);
  // Has to follow SetSorryVisible, which stops this same source and would cut the clip off.
  if (face == VerityFace::Angry && sorryAudioSource && _config && _config->AngryClip)
    sorryAudioSource->PlayOneShot(_config->AngryClip);
}

void VerityFollowerView::FaceSorryTo(const Node* target) {
  if (!IsSorryVisible() || !target) return;
  const Vec3 way = target->Position() - sorryView->Position();
  if (way.SqrLength() > FLT_MIN) sorryView->SetRotation(Quat::LookRotation(way.Normalized()));
}

void VerityFollowerView::SetRadarState(VerityRadarState state) {
  if (radarTarget) radarTarget->SetState(state);
}

void VerityFollowerView::Interact() {
  if (IsActive() && _interactionCollider && _interactionCollider->IsEnabled() && !_isReacting) OnInteracted();
}

// --- blows, and the ground after them ---

void VerityFollowerView::ReceiveDamage(int amount, Node* attacker) {
  _damageReceiver->DoDamage(amount, attacker, false);
}

// The push is a change of speed, whatever the mass: direction (1, 0, 0) with 6 and 3 adds (6, 3,
// 0) m/s. It does nothing to a kinematic ball, so BeginImpact has to come first.
void VerityFollowerView::ApplyVehicleImpact(Vec3 direction, float horizontalSpeed, float upwardSpeed) {
  if (_body->IsKinematic()) return;
  _body->AddForce(direction * horizontalSpeed + Vec3::Up() * upwardSpeed, engine::ForceMode::VelocityChange);
}

void VerityFollowerView::PassThrough(const Node& vehicle, float seconds) {
  std::vector<engine::Ref<engine::Collider>> parts;
  auto add = [&](const Node& node) {
    for (engine::Collider* part : node.GetBelow<engine::Collider>(true)) parts.emplace_back(*part);
  };
  add(vehicle);
  // Some nodes belong to the vehicle without hanging below it in the tree; their colliders are
  // added here, and those already found below it are skipped.
  for (auto* copy : scene::GameObjects::GetSceneObjects<scene::VirtualParent>()) {
    if (&copy->GetParent() == &vehicle && !copy->GetNode().IsBelow(vehicle)) add(copy->GetNode());
  }
  for (auto& part : parts) engine::ThePhysics().IgnoreCollision(*_interactionCollider, *part);
  // The lambda captures nothing and takes all it needs as parameters: these live in the
  // coroutine's frame, while captures would die with the lambda at the end of this statement. The
  // refs are tested after each wait, as the ball or the vehicle may be gone by then.
  [](engine::Ref<engine::Collider> own, auto parts, float seconds) -> engine::Task<> {
    co_await engine::Delay(seconds);
    // A slow car is still over it, and would push it along.
    auto isOver = [&own](const auto& part) {
      return part && !part->IsTrigger() && part->GetBounds().Intersects(own->GetBounds());
    };
    while (own && std::ranges::any_of(parts, isOver)) co_await engine::NextFrame();
    for (auto& part : parts) {
      if (own && part) engine::ThePhysics().IgnoreCollision(*own, *part, false);
    }
  }(_interactionCollider, std::move(parts), seconds)
                                                                          .Forget();
}

void VerityFollowerView::OnContactEnter(const engine::Contact& contact) {
  // A listener that answers with BeginImpact clears the ground just noted; the contact then counts
  // again once OnContactStay reports it.
  NoteGround(contact);
  OnCollisionEntered(contact);
}

void VerityFollowerView::OnContactExit(const engine::Contact& contact) {
  LeaveGround(contact.other.collider);
}

void VerityFollowerView::NoteGround(const engine::Contact& contact) {
  if (!_isReacting) return;
  engine::Collider* ground = contact.other.collider;
  // One point with a normal of at least 0.65 upwards is enough, which allows slopes up to about 49
  // degrees. A collider that held the ball before but now only touches it from the side is
  // dropped.
  const bool holds = std::ranges::any_of(
      contact.points, [](const engine::ContactPoint& p) { return p.normal.y >= MinimumGroundNormalY; });
  if (!holds) return LeaveGround(ground);
  if (std::ranges::find(_groundColliders, ground) == _groundColliders.end())
    _groundColliders.emplace_back(ground);
}

void VerityFollowerView::LeaveGround(const engine::Collider* collider) {
  std::erase_if(_groundColliders, [collider](const auto& one) { return one == collider; });
  // The time runs on while another collider still holds the ball, as when it rolls from one slab
  // to the next.
  if (!HasGroundSupport()) _groundedDuration = 0;
}

void VerityFollowerView::ForgetGround() {
  _groundColliders.clear();
  _groundedDuration = 0;
}

// A listed collider can be destroyed, switched off or made a trigger, so being in the list is not
// enough.
bool VerityFollowerView::HasGroundSupport() const {
  return std::ranges::any_of(_groundColliders,
                             [](const auto& one) { return one && one->IsActive() && !one->IsTrigger(); });
}

void VerityFollowerView::OnFixedUpdate() {
  if (!_isReacting) return;
  // Both are needed: at the top of a bounce the vertical speed is near zero but nothing holds the
  // ball. One bad step starts the count again; with steps of 0.02 s, 0.15 s takes eight in a row.
  const bool rests = HasGroundSupport() && std::fabs(_body->Velocity().y) <= MaximumLandingVerticalSpeed;
  _groundedDuration = rests ? _groundedDuration + engine::TheClock().FixedDeltaTime() : 0;
}

// Support and speed are tested again because they may have changed since the last fixed step.
bool VerityFollowerView::HasLanded() const {
  return _isReacting && _groundedDuration >= LandingStableDuration && HasGroundSupport() &&
         std::fabs(_body->Velocity().y) <= MaximumLandingVerticalSpeed;
}

}  // namespace adventures
