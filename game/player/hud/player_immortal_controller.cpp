/*
 * Swaps the health node for the immortal node as the feature starts and finishes, and passes its
 * updates on to the slider. OnEnable reads the present state, so a display shown halfway through
 * is right before the next event comes.
 */
#include "game/player/hud/player_immortal_controller.h"

#include "game/player/health/player_immortal_feature.h"
#include "game/ui/widgets/animated_slider.h"

namespace player {

PlayerImmortalController::PlayerImmortalController(PlayerImmortalFeature& feature, engine::Node& health,
                                                   engine::Node& immortal, ui::AnimatedSlider& immortalSlider)
    : _feature(feature), _health(health), _immortal(immortal), _immortalSlider(immortalSlider) {}

void PlayerImmortalController::OnEnable() {
  Show(_feature->IsActive());
  _immortalSlider->InitValue(_feature->GetPercent());
}

void PlayerImmortalController::AddListeners() {
  _listening.Add(_feature->OnStartedEvent, [this] { Show(true); });
  _listening.Add(_feature->OnFinishedEvent, [this] { Show(false); });
  _listening.Add(_feature->OnUpdatedEvent, _immortalSlider.Get(), &ui::AnimatedSlider::SetValue);
}

// One flag drives both nodes, so after each call exactly one of them has been set active.
void PlayerImmortalController::Show(bool isImmortal) {
  _health->SetActive(!isImmortal);
  _immortal->SetActive(isImmortal);
}

}  // namespace player
