/*
 * Judges on every update whether a thrown figure lies still and, after an unbroken spell of that,
 * sends its place and which side is up. It counts as still when its root stays near an anchor or
 * when no watched body is fast. After the event it does nothing until ResetTracking() is called,
 * so that must happen between two flights.
 */
#include "game/player/ragdoll/character_ragdoll_revive_tracker.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/player/ragdoll/player_ragdoll.h"

namespace player {

using engine::Node;
using engine::TheClock;

void CharacterRagdollReviveTracker::ResetTracking() {
  IsSettling = _reviveRequested = false;
  _stationaryTime = _idleTime = 0;
  _idleAnchorPosition.reset();
}

bool CharacterRagdollReviveTracker::IsRootIdle() {
  engine::Vec3 position = rootBone->Position();
  // The anchor stays put while he is within the radius, so slow drift adds up: creeping 0.1 m a
  // frame against 1.2 m restarts the time after about a dozen frames.
  if (!_idleAnchorPosition ||
      engine::Vec3::Distance(position, *_idleAnchorPosition) > idleDistanceThreshold) {
    _idleAnchorPosition = position;
    _idleTime = 0;
    return false;
  }
  _idleTime += TheClock().DeltaTime();
  return _idleTime >= idleTime;
}

bool CharacterRagdollReviveTracker::IsMoving() {
  if (rootBone && IsRootIdle()) return false;
  return std::ranges::any_of(checkVelocityRigidbodies, [this](auto& body) {
    return body && body->Velocity().Length() > minVelocityThreshold;
  });
}

const Node* CharacterRagdollReviveTracker::Root() const {
  if (rootBone) return rootBone.Get();
  for (auto& body : checkVelocityRigidbodies) {
    if (body) return &body->GetNode();
  }
  return nullptr;
}

void CharacterRagdollReviveTracker::OnUpdate() {
  if (_reviveRequested) return;
  IsSettling = !IsMoving();
  // One moving frame sets the time back to zero. A body that keeps twitching in place needs both
  // spans: with the defaults 1 s to count as idle and 2 s more.
  _stationaryTime = IsSettling ? _stationaryTime + TheClock().DeltaTime() : 0;
  bool floats = ragdoll && ragdoll->IsFloating();
  if (!IsSettling || _stationaryTime < (floats ? floatingStationaryTimeThreshold : stationaryTimeThreshold))
    return;
  _reviveRequested = true;
  const Node* root = Root();
  OnRevivedEvent((root ? *root : GetNode()).Position(), !root || root->Forward().y > 0);
}

}  // namespace player
