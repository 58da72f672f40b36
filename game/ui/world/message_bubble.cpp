#include "game/ui/world/message_bubble.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/ui/animation/shows.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace ui {

void MessageBubble::Show(engine::Node* target, float duration) {
  if (!target || !target->IsActive()) return Hide();
  _activated = true;
  _duration = duration;
  _target = target;
  sticker->SetTarget(target);
  hide->Stop();
  show->Run();
}

void MessageBubble::Hide() {
  if (!_activated) return;
  DropTarget();
  show->Stop();
  hide->Run();
}

void MessageBubble::DropTarget() {
  _target.Clear();
  if (sticker) sticker->SetTarget(nullptr);
  _activated = false;
  _duration = 0;
}

void MessageBubble::OnLateUpdate() {
  if (!_activated) return;
  _duration -= engine::TheClock().DeltaTime();
  if (_duration <= 0 || !_target || !_target->IsActive()) Hide();
}

namespace {

void BuildMessageBubble(engine::Node& node) {
  auto& bubble = node.AddComponent<MessageBubble>();
  bubble.sticker = node.AddComponent<CameraFacedSticker>();
  bubble.sticker->shrinksWithin = 4;  // at arm's length it would hide the street
  engine::Ref<engine::Node> picture;
  FacingSheet("Sheet", 128, 128, 0.005f)
      .With(engine::make::Icon("hud/bubble", 128).Center().Keep(picture))
      .Build(node);
  bubble.show = shows::PopIn(*picture, 0.2f);
  bubble.hide = shows::FadeOut(*picture);
  bubble.show->SetStartState();
}
ENGINE_TEMPLATE("ui/message_bubble", BuildMessageBubble);

}  // namespace
}  // namespace ui
