#pragma once
// Looks for something to shoot at in a box ahead of its node, or along the crosshair of the player's vehicle,
// and keeps its weapons turned there. Whoever carries it wires it:
//
//   finder.onTargetFound.Add(&highlighter, &ObjectHighlighter::Highlight);
//   finder.onTargetLost.Add(&highlighter, [&](Node*) { highlighter.HighlightOff(); });
//   finder.SetActivated(true);      // when a driver has got in

#include <optional>
#include <vector>

#include "engine/base/event.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"

namespace player {
class PlayerHandler;
}

namespace weapons {

class WeaponFollower;

class TargetFinder : public engine::Component {
 public:
  static constexpr int MaxTargets = 8;
  static constexpr float GroundOffset = 0.7f;  // m above a target that has no model
  static constexpr float DotInFront = 0.2f;

  engine::LayerMask targetLayer = 0, obstacleLayer = 0;
  float detectionRange = 5, frontDistance = 1;  // m
  engine::Vec2 detectionSize{5, 3};             // m wide and high
  bool followTargetByDistance = false;          // a nearer one may win over one more straight ahead
  bool followCrosshair = false;
  float findTargetDelay = 1;  // seconds between two searches
  std::vector<engine::Ref<WeaponFollower>> weapons;
  bool debug = false;  // tells the log what it finds
  engine::Event<engine::Node*> onTargetFound, onTargetLost;

  void SetActivated(bool value);  // only while its node is active
  bool IsActivated() const { return _activated; }
  engine::Node* CurrentTarget() const { return _target.Get(); }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void UpdateLookRay();
  void FindTarget();
  engine::Pose DetectionBox() const;
  engine::Node* ChooseAmong(std::span<const engine::Found> found) const;
  bool CanTarget(engine::Node& candidate) const;
  void Follow() const;

  bool _activated = false;
  engine::Ref<player::PlayerHandler> _playerHandler;
  engine::Ref<engine::Node> _target;
  engine::Vec3 _targetOffset;  // of the point to aim at, in the target's own space
  std::optional<engine::Ray> _lookRay;
  float _untilSearch = 0;  // seconds
};

}  // namespace weapons
