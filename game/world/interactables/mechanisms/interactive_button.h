#pragma once

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/enums.h"
#include "game/player/i_interactable.h"

namespace world {

using PushEvent = engine::Event<>;

// Slides in and out again, and cannot be pushed while it moves.
class InteractiveButton : public engine::Component, public player::IInteractable {
 public:
  engine::Vec3 axis{0, 0, 1};  // of the push, in its parent
  float shift = 0.2f;          // metres
  float duration = 0.3f;       // seconds for each way
  core::EffectName pushSoundEffectName = core::EffectName::WoodDoorOpen;
  PushEvent onTriggerPush;

  void Interact() override;
  void OnCreated() override;

 private:
  void Return();

  engine::Vec3 _initialLocalPosition;
  engine::Tween _tween;
};

}  // namespace world
