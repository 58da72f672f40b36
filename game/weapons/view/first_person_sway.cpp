/*
 * Turns the look input into a small tilt that is scaled, limited to a largest angle and then
 * approached gradually, with AimSway lowering the scale while the player aims.
 */
#include "game/weapons/view/first_person_sway.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/player/input/player_input_manager.h"
#include "game/weapons/kit/item_manager.h"

namespace weapons {

void FirstPersonSway::OnCreated() { _inputManager = GetNode().GetInParents<ItemManager>()->InputManager; }

void FirstPersonSway::OnUpdate() {
  const Settings& s = _settings;
  // With the default settings an input of length 20 asks for 7 degrees and is cut to 5; while
  // aiming the same input asks for only 0.7.
  engine::Vec2 wanted = _inputManager->CameraInput * (s.swayAmount * _swayMultiplier);
  if (wanted.Length() > s.rotationClamp) wanted = wanted.Normalized() * s.rotationClamp;
  _targetRot = engine::Vec2::Lerp(_targetRot, wanted, s.lerpSpeed * engine::TheClock().DeltaTime());
  GetNode().SetLocalRotation(engine::Quat::FromEuler(
      -_targetRot.x * s.xSwayMultiplier, _targetRot.y * s.ySwayMultiplier, _targetRot.y * s.zSwayMultiplier));
}

}  // namespace weapons
