/*
 * Slides the node along `axis` and back, with one tween handle for both ways: the end of the push
 * calls Return.
 */
#include "game/world/interactables/mechanisms/interactive_button.h"

#include "engine/scene/node.h"
#include "game/world/interactables/surroundings.h"

namespace world {

void InteractiveButton::OnCreated() { _initialLocalPosition = GetNode().LocalPosition(); }

void InteractiveButton::Interact() {
  if (_tween.IsRunning()) return;
  _tween.Stop();  // a return that has not begun would fight with the push
  PlayEffect(pushSoundEffectName, GetNode().Position());
  // Both ends are reckoned from the position at creation, so repeated pushes do not add up.
  // Listeners hear of the push as it starts, not when the button is fully in.
  _tween = engine::TweenLocalPosition(
      GetNode(), _initialLocalPosition, _initialLocalPosition + axis * shift,
      {.duration = duration, .onStart = [this] { onTriggerPush(); }, .onComplete = [this] { Return(); }});
}

void InteractiveButton::Return() {
  constexpr float kRest = 0.05f;  // seconds
  _tween =
      engine::TweenLocalPosition(GetNode(), _initialLocalPosition, {.duration = duration, .delay = kRest});
}

}  // namespace world
