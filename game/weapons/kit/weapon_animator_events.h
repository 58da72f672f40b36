#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace weapons {

// Stands behind a weapon's MotionPlayer, on the same node, and passes on the marks of its attack.
class WeaponAnimatorEvents : public engine::Component {
 public:
  engine::Event<> OnAttackStartedEvent, OnAttackHitEvent;

  void OnAttackStarted() { OnAttackStartedEvent(); }
  void OnAttackHit() { OnAttackHitEvent(); }

  void OnCreated() override;
  void OnEnabled() override;  // the weapon has been drawn, which is seen

 private:
  void OnMark(const std::string& mark);
};

}  // namespace weapons
