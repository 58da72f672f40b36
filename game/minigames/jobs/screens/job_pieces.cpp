#include "game/minigames/jobs/screens/job_pieces.h"

#include "engine/engine.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/pressed_by_key.h"

namespace minigames {

engine::make::Element WithKey(engine::make::Element button, const std::string& action) {
  auto cap = core::pieces::KeyHint(action == "AcceptCall" ? "Enter" : action == "Repair" ? "B" : "N");
  return button.Component<core::PressedByKey>(action).With(cap.At(engine::Place::RightTop, -12, -16));
}

void Popup::Show() {
  _staying.Stop();
  if (std::exchange(_isShown, true)) return;
  _moving.Stop();
  _moving = engine::ShowElement(*node);
}

void Popup::ShowFor(float seconds) {
  Show();
  _staying = engine::TheTweens().Run(node.Get(), [](float) {},
                                     {.duration = seconds, .onComplete = [this] { Hide(); }});
}

void Popup::Hide() {
  _staying.Stop();
  if (!std::exchange(_isShown, false)) return;
  _moving.Stop();
  _moving = engine::HideElement(*node);
}

void Popup::HideAtOnce() {
  _isShown = false;
  _staying.Stop();
  _moving.Stop();
  node->SetActive(false);
}

}  // namespace minigames
