/*
 * Shows and hides a node with an animation, where a repeated call does not restart it and a new
 * direction stops the old one.
 */
#include "game/minigames/jobs/screens/job_pieces.h"

#include "engine/engine.h"
#include "engine/ui/ui_tweens.h"

namespace minigames {

void Popup::Show() {
  _staying.Stop();
  if (std::exchange(_isShown, true)) return;
  _moving.Stop();
  _moving = engine::ShowElement(*node);
}

void Popup::ShowFor(float seconds) {
  Show();
  // The tween changes nothing and serves as a timer; Show, Hide and HideAtOnce stop it.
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
