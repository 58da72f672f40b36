#pragma once
// What travels between two places when a button tells it to. Told again on its way, it turns back.

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class FeedbackPlayer;
}

namespace world {

class Shuttle : public engine::Component {
 public:
  float duration = 1.5f;                         // seconds
  engine::Ref<engine::FeedbackPlayer> feedback;  // plays while it moves; may be none

  void Interact();
  void OnCreated() override;

 protected:
  explicit Shuttle(engine::Vec3 otherPosition) : _otherPosition(otherPosition) {}

 private:
  engine::Vec3 _initialLocalPosition, _otherPosition;  // in its parent
  engine::Tween _tween;
  bool _state = false;  // at the other place, or on its way there
};

class InteractiveGate : public Shuttle {
 public:
  explicit InteractiveGate(engine::Vec3 closePosition) : Shuttle(closePosition) {}
};

// To carry anybody its node needs a kinematic body.
class InteractiveLift : public Shuttle {
 public:
  explicit InteractiveLift(engine::Vec3 upPosition) : Shuttle(upPosition) {}
};

}  // namespace world
