#pragma once
// A speech bubble over somebody, for a while. The template "ui/message_bubble" makes one.

#include "engine/scene/component.h"

namespace ui {

class AbstractRunnable;
class CameraFacedSticker;

class MessageBubble : public engine::Component {
 public:
  engine::Ref<CameraFacedSticker> sticker;
  engine::Ref<AbstractRunnable> show, hide;

  // It also goes when the target is gone or switched off.
  void Show(engine::Node* target, float duration);
  void Hide();
  bool IsShown() const { return _activated; }

  void OnLateUpdate() override;
  void OnDisabled() override { DropTarget(); }

 private:
  void DropTarget();
  engine::Ref<engine::Node> _target;
  bool _activated = false;
  float _duration = 0;  // seconds left
};

}  // namespace ui
