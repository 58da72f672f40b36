/*
 * Animates two arms paddling before the swimmer's eyes. Build creates the nodes; Init then stores
 * their rest pose, gives them the look of the first-person arms and follows the swim events. Each
 * update blends between a slow idle bob and a full stroke, and swings the arms in opposite
 * directions.
 */
#include "game/player/swimming/player_swim_arms.h"

#include "engine/anim/smooth.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "game/player/model/player_skin.h"
#include "game/player/swimming/player_swimming.h"

namespace player {

using engine::MeshRenderer;
using engine::Node;
using engine::Quat;

PlayerSwimArms& PlayerSwimArms::Build(Node& eyes) {
  Node& node = Node::Create("SwimArms", &eyes);
  node.SetActive(false);
  // The side mirrors the pose: -1 puts the left arm at x -0.27 turned by 10 degrees, 1 the right
  // arm at 0.27 turned by -10.
  auto arm = [&](const char* name, float side) -> Node& {
    Node& made = Node::Create(name, &node);
    made.SetLocalPose({side * 0.27f, -0.3f, 0.22f}, Quat::FromEuler(-8, side * -10, 0));
    made.AddComponent<MeshRenderer>().castsShadow = false;
    return made;
  };
  auto& arms = node.AddComponent<PlayerSwimArms>();
  arms.leftArm = arm("LeftSwimArm", -1);
  arms.rightArm = arm("RightSwimArm", 1);
  return arms;
}

void PlayerSwimArms::Init(PlayerSwimming& playerSwimming, PlayerSkin& playerSkin) {
  _playerSwimming = playerSwimming;
  _playerSkin = playerSkin;
  // Taken before the first swing. Each update turns the arms from this rest pose and not from
  // their last one, so the swings never add up.
  _leftRest = leftArm->LocalRotation();
  _rightRest = rightArm->LocalRotation();
  playerSwimming.OnEnterSwimEvent.Add(this, &PlayerSwimArms::Show);
  playerSwimming.OnExitSwimEvent.Add(this, &PlayerSwimArms::Hide);
  playerSkin.OnFpsArmsChangedEvent.Add(this, &PlayerSwimArms::ApplySkin);
  ApplySkin();
  Hide();
}

void PlayerSwimArms::ApplySkin() {
  auto dress = [](Node& arm, const Node* like) {
    const MeshRenderer* worn = like ? like->GetFirstBelow<MeshRenderer>(true) : nullptr;
    // With nothing to copy from, the arm keeps the look it has.
    if (!worn) return;
    auto& renderer = arm.Require<MeshRenderer>();
    renderer.SetModel(worn->GetModel());
    renderer.material = worn->material;
  };
  dress(*leftArm, _playerSkin->FPSLeftArmTransform());
  dress(*rightArm, _playerSkin->FPSRightArmTransform());
}

void PlayerSwimArms::OnUpdate() {
  float seconds = engine::TheClock().DeltaTime();
  if (seconds <= 0 || !_playerSwimming) return;
  _stroke = engine::SmoothDamp(_stroke, _playerSwimming->HasMoveInput() ? 1 : 0, _strokeVelocity, blendTime,
                               seconds);
  // Summing up the phase keeps the swing continuous while its speed changes. Halfway through the
  // blend it advances by 2.75 rad/s and swings up to 8.75 degrees.
  _phase += engine::Lerp(idleBobSpeed, strokeSpeed, _stroke) * seconds;
  float angle = engine::Lerp(idleBobAngle, strokeAngle, _stroke) * std::sin(_phase);
  leftArm->SetLocalRotation(_leftRest * Quat::FromEuler(angle, 0, 0));
  rightArm->SetLocalRotation(_rightRest * Quat::FromEuler(-angle, 0, 0));
}

}  // namespace player
