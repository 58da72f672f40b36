/*
 * Searches a box for the best target at intervals and, while activated, passes a point to the
 * weapons on each update. FindTarget collects colliders, ChooseAmong ranks them and CanTarget
 * rejects the unfit, the hidden and its own carrier. The result stays in _target with the offset
 * to aim at. Follow turns the two into a world point, so a moving target is tracked between
 * searches.
 */
#include "game/weapons/targeting/target_finder.h"

#include <array>
#include <limits>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/physics/collider.h"
#include "engine/render/cameras/camera.h"
#include "game/adventures/verity/creature/verity_follower_view.h"
#include "game/core/base/mesh_utils.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/virtual_values.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/weapons/targeting/weapon_follower.h"

namespace weapons {

using engine::Node;
using engine::Vec3;

namespace {

// Something without a health component counts as fit, so plain objects can be targeted too.
bool IsFit(const Node& candidate) {
  if (candidate.GetComponent<adventures::VerityFollowerView>()) return false;
  const auto* unit = candidate.GetInParents<npc::UnitData>();
  if (const core::UnitSettings* settings = unit ? unit->settings : nullptr) {
    if (settings->unitType == core::UnitType::Pet || settings->unitType == core::UnitType::Verity)
      return false;
  }
  const auto* health = candidate.GetComponent<scene::IDamage>();
  return !health || !health->IsDead();
}

}  // namespace

void TargetFinder::OnCreated() {
  if (auto* game = scene::GamePlayHandler::Instance) _playerHandler = game->PlayerHandler;
}

void TargetFinder::SetActivated(bool value) {
  // Switching on searches at once instead of waiting for the delay. Switching off sends null even
  // if there was no target, so listeners must accept that.
  _activated = value && GetNode().IsActiveSelf();
  if (_activated) return FindTarget();
  _target.Clear();
  _targetOffset = {};
  onTargetLost(nullptr);
}

void TargetFinder::OnUpdate() {
  if (!_activated) return;
  if (followCrosshair) UpdateLookRay();
  _untilSearch -= engine::TheClock().DeltaTime();
  if (_untilSearch <= 0) FindTarget();
  Follow();
}

void TargetFinder::UpdateLookRay() {
  if (const engine::Camera* camera = _playerHandler ? _playerHandler->GetCurrentCamera() : nullptr)
    _lookRay = camera->ScreenRay(vehicles::VehicleInputSystem::CrosshairPosition);
}

void TargetFinder::Follow() const {
  // WeaponFollower takes the zero vector as the order to return to rest. It goes out when there is
  // neither a usable target nor a crosshair ray.
  Vec3 point = followCrosshair && _lookRay ? _lookRay->At(detectionRange) : Vec3();
  if (_target) {
    Vec3 aim = _target->ToWorld(_targetOffset);
    // 0.2 is the cosine of about 78 degrees. Beyond that a target gives way to the crosshair
    // point, but without followCrosshair the weapons turn to it anyway.
    bool isInFront = Vec3::Dot((aim - GetNode().Position()).Normalized(), GetNode().Forward()) > DotInFront;
    if (isInFront || !followCrosshair) point = aim;
  }
  for (const auto& weapon : weapons) weapon->FollowTarget(point);
}

// --- the search ---

void TargetFinder::FindTarget() {
  _untilSearch = findTargetDelay;
  engine::Pose box = DetectionBox();
  std::array<engine::Found, MaxTargets> found;
  int count = engine::ThePhysics().OverlapBox(box.position,
                                              Vec3(detectionSize.x, detectionSize.y, detectionRange) / 2,
                                              box.rotation, targetLayer, found, engine::Triggers::Include);
  Node* best = ChooseAmong({found.data(), size_t(count)});
  Node* before = _target.Get();
  _target = best;
  _targetOffset = best ? core::MeshUtils::GetModelLocalCenter(
                             *best, best->ToLocal(best->Position() + best->Up() * GroundOffset))
                       : Vec3();
  // A change from one target to another sends only onTargetFound, so a listener must let go of the
  // earlier one itself.
  if (best == before) return;
  if (debug) engine::log::Info("[TargetFinder] found: {0}", best ? best->name : "");
  best ? onTargetFound(best) : onTargetLost(before);
}

engine::Pose TargetFinder::DetectionBox() const {
  const Node& node = GetNode();
  // With the defaults this is 5 / 2 + 1 = 3.5, so the box reaches from 1 to 6 m ahead.
  float ahead = detectionRange / 2 + frontDistance;
  if (!_lookRay)
    return {node.Position() + node.Forward() * ahead + node.Up() * (detectionSize.y / 2), node.Rotation()};
  // The camera stands behind the vehicle, and the box begins near that.
  Vec3 center = _lookRay->At(0.8f * Vec3::Distance(node.Position(), _lookRay->origin) + ahead);
  Vec3 up = Vec3::ProjectOnPlane(Vec3::Up(), _lookRay->direction).Normalized();
  return {center - up * (detectionSize.y / 10), engine::Quat::LookRotation(_lookRay->direction)};
}

// The last one wins that is nearer, or more straight ahead, than all before it.
Node* TargetFinder::ChooseAmong(std::span<const engine::Found> found) const {
  Node* best = nullptr;
  float bestDistance = std::numeric_limits<float>::max(), bestAngle = bestDistance;
  for (const engine::Found& one : found) {
    // Its body has the health and the model; a vehicle's colliders lie on a node of their own.
    Node* candidate = scene::VirtualValues::GetTransform(one.node);
    if (!candidate) continue;
    Vec3 way = candidate->Position() - GetNode().Position();
    float angle = Vec3::Angle(GetNode().Forward(), way);
    bool isNearer = followTargetByDistance && way.Length() < bestDistance, isStraighter = angle < bestAngle;
    // With followTargetByDistance, a target at 10 m and 5 degrees loses to a later one at 5 m and
    // 30 degrees, and the best angle stays 5. One at 8 m and 10 degrees then fails both tests.
    // CanTarget comes last, so its line cast is spared for those.
    if ((!isNearer && !isStraighter) || !CanTarget(*candidate)) continue;
    best = candidate;
    if (isNearer) bestDistance = way.Length();
    if (isStraighter) bestAngle = angle;
  }
  return best;
}

// The line ends a little above its origin, which lies on the ground.
bool TargetFinder::CanTarget(Node& candidate) const {
  Vec3 seen = candidate.Position() + Vec3::Up() * 0.1f;
  return IsFit(candidate) && !GetNode().IsBelow(candidate) &&
         !engine::ThePhysics().Linecast(GetNode().Position(), seen, obstacleLayer);
}

}  // namespace weapons
