#pragma once
// What travels between two places when a button tells it to. Told again on its way, it turns back.

#include <optional>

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
  virtual void MoveTo(engine::Vec3 localPosition);

 private:
  engine::Vec3 _initialLocalPosition, _otherPosition;  // in its parent
  engine::Tween _tween;
  bool _state = false;  // at the other place, or on its way there
};

class InteractiveGate : public Shuttle {
 public:
  explicit InteractiveGate(engine::Vec3 closePosition) : Shuttle(closePosition) {}
};

// To carry anybody its node needs a kinematic body. It moves when platforms do, right before whoever stands on it.
class InteractiveLift : public Shuttle {
 public:
  explicit InteractiveLift(engine::Vec3 upPosition) : Shuttle(upPosition) {}

  void OnUpdate() override;
  int UpdateOrder() const override;

 protected:
  void MoveTo(engine::Vec3 localPosition) override { _next = localPosition; }

 private:
  std::optional<engine::Vec3> _next;
};

}  // namespace world
