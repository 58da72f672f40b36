#pragma once

#include "engine/scene/component.h"

namespace player {
class InputManager;
}

namespace weapons {

// Tilts a weapon as the player looks round. Stands on the first child of an item's node.
class FirstPersonSway : public engine::Component {
 public:
  struct Settings {
    float swayAmount = 0.35f;  // degrees for each unit of the look input
    float rotationClamp = 5;   // degrees
    float lerpSpeed = 9;       // share of the way a second
    float aimSwayMultiplier = 0.1f;
    float xSwayMultiplier = 1, ySwayMultiplier = 1, zSwayMultiplier = -1.2f;

    template <class A>
    void Fields(A& a) {
      a("swayAmount", swayAmount)("rotationClamp", rotationClamp)("lerpSpeed", lerpSpeed);
      a("aimSwayMultiplier", aimSwayMultiplier)("xSwayMultiplier", xSwayMultiplier);
      a("ySwayMultiplier", ySwayMultiplier)("zSwayMultiplier", zSwayMultiplier);
    }
  };

  explicit FirstPersonSway(const Settings& settings) : _settings(settings) {}
  void AimSway(bool isAim) { _swayMultiplier = isAim ? _settings.aimSwayMultiplier : 1; }

  void OnCreated() override;
  void OnUpdate() override;

 private:
  Settings _settings;
  engine::Ref<player::InputManager> _inputManager;
  float _swayMultiplier = 1;
  engine::Vec2 _targetRot;  // degrees
};

}  // namespace weapons
