/*
 * Judges what a brain can see and keeps the measure of its target. Look renews two answers every
 * 0.25 s, whether a wall hides the target and whether the player is in view, and FindEnemy starts
 * from the second. Distance and aim point come from MeasureTarget, which TrackTarget repeats at
 * each call, so they can be fresher than the obstruction flag.
 */
#include "game/npc/brain/brain_senses.h"

#include <algorithm>

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/brain/npc_brain.h"

namespace npc {

using engine::Node;
using engine::Vec3;

namespace {

constexpr float kLookInterval = 0.25f;  // s
constexpr float kFelt = 2;              // m: who is this near is noticed from behind too

}  // namespace

void BrainSenses::Reset(const SenseSettings& settings) {
  static_cast<SenseSettings&>(*this) = settings;
  // Kept apart because maxChaseDistance, on this brain's own copy, may be changed later.
  _startingChaseDistance = maxChaseDistance;
  _untilLook = engine::TheRandom().Range(0.0f, kLookInterval);  // a crowd does not look in one frame
  _seesPlayer = false;
  SetTarget(nullptr);
}

Vec3 BrainSenses::Eyes() const {
  const Node& node = _brain.GetNode();
  return node.Position() + Vec3::Up() * (eyeHeight * node.Scale().y);
}

// The same node again changes nothing, but null goes through and sets the distance to 0, while the
// aim point keeps its last value. A new target is tested for walls at once, or the old answer
// would stand until the next look.
void BrainSenses::SetTarget(Node* node) {
  if (node && node == _target.GetNode()) return;
  _target = Target(node);
  _distance = 0;
  _isObstructed = node && IsHidden(_target);
  if (node) MeasureTarget();
}

// From its body, not from its eyes or feet: what is level with any part of it is as near as it looks from above.
void BrainSenses::MeasureTarget() {
  Vec3 feet = _brain.GetNode().Position(), eyes = Eyes();
  _targetPoint = _target.AimPoint(Vec3::Lerp(feet, eyes, 0.75f));
  // With feet at 0, eyes at 1.6 and a point 3 m off at height 1.2, the clamp leaves 1.2 and the
  // distance is 3. At height 5.6 it measures from 1.6, 4 m below, and gets 5.
  _distance = Vec3::Distance({feet.x, engine::Clamp(_targetPoint.y, feet.y, eyes.y), feet.z}, _targetPoint);
}

bool BrainSenses::TrackTarget() {
  // It runs from a wreck or a corpse as well, but not from what is gone.
  if (_brain.IsFleeing() ? !_target.GetNode() : !_target.IsThere()) return false;
  MeasureTarget();
  // Distance ends a chase but not a flight.
  return _brain.IsFleeing() || _distance <= float(maxChaseDistance);
}

bool BrainSenses::IsHidden(const Target& target) const {
  engine::Hit hit;
  Vec3 eyes = Eyes();
  auto walls = engine::LayerMask(core::TagsLayers::GetEyeContactObstaclesLayers());
  if (!engine::ThePhysics().Linecast(eyes, target.AimPoint(eyes), walls, &hit)) return false;
  // The ray may end on a collider of the target itself, which is no wall. The target must have a
  // node here, so callers check that first.
  return !hit.node || !hit.node->IsBelow(*target.GetNode());
}

bool BrainSenses::Sees(Node& node) const {
  Vec3 way = node.Position() - _brain.GetNode().Position();
  float distance = way.Length();
  if (distance > detectionRadius || NpcTargets::IsIgnored(node)) return false;
  // Half to either side: 240 degrees leave a blind wedge of 120 behind it.
  if (distance > kFelt && Vec3::Angle(way.Flat(), _brain.GetNode().Forward()) > viewAngle / 2) return false;
  Target target(&node);
  return target.IsThere() && !IsHidden(target);
}

bool BrainSenses::Look(float delta) {
  _untilLook -= delta;
  if (_untilLook > 0) return false;
  _untilLook = kLookInterval;
  _isObstructed = _target.GetNode() && IsHidden(_target);
  Node* player = NpcTargets::Player();
  // The flag is already new when OnPlayerDetected fires; saw holds the answer of the look before.
  bool saw = std::exchange(_seesPlayer, player && Sees(*player));
  if (_seesPlayer && !saw) {
    _brain.show.lookAtTarget = player;
    OnPlayerDetected();
  } else if (saw && !_seesPlayer && _brain.show.lookAtTarget == player) {
    _brain.show.lookAtTarget.Clear();
  }
  return true;
}

// Asks for no line of sight, just for a player who is there, not ignored and within the chase
// distance.
Node* BrainSenses::PlayerToChase() const {
  Node* player = NpcTargets::Player();
  if (!player || NpcTargets::IsIgnored(*player) || !Target(player).IsThere()) return nullptr;
  return Vec3::Distance(player->Position(), _brain.GetNode().Position()) < float(maxChaseDistance) ? player
                                                                                                   : nullptr;
}

Node* BrainSenses::FindEnemy() const {
  Node* nearest = _seesPlayer && _brain.playerRelation == Relation::Enemy ? NpcTargets::Player() : nullptr;
  if (nearest == _brain.walk.FollowTarget()) nearest = nullptr;
  if (enemyFactions.empty()) return nearest;
  auto distance = [&](const Node& node) {
    return (node.Position() - _brain.GetNode().Position()).SqrLength();
  };
  for (NpcBrain* other : NpcTargets::Brains()) {
    if (other == &_brain || other->ignoresDamage || std::ranges::count(enemyFactions, other->faction) == 0)
      continue;
    Node& node = other->GetNode();
    // Distance is compared first, so the ray of Sees is spent just on those nearer than the best
    // so far.
    if ((!nearest || distance(node) < distance(*nearest)) && Sees(node)) nearest = &node;
  }
  return nearest;
}

}  // namespace npc
