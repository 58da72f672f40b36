#pragma once
// A solid, pale shape over a locked place, with a label that names the level. Its templates are "hiding/cube" and
// "hiding/cylinder".

#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace world {

struct ForceFieldsSettings;

class ForceFieldView : public engine::Component {
 public:
  static constexpr float DistanceCheckInterval = 1;  // seconds

  engine::Ref<engine::Node> viewTransform, textContainer;
  engine::Ref<engine::Label> text;

  // With the level 0 it has no label.
  void Init(const engine::Quat& baseRotation, const ForceFieldsSettings& settings, int unlockLevel,
            engine::Node* lookTarget);
  void SetLookTarget(engine::Node* target);

  void OnLateUpdate() override;

 private:
  engine::Ref<engine::Node> _lookTarget;
  float _lookDistanceSqr = 0, _distanceCheckTimer = 0;
  bool _isTextVisibleByLevel = true;
};

}  // namespace world
