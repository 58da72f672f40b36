/*
 * Remembers when the player last fired or was hit by somebody, and each frame lets that time, or a
 * current vehicle, decide whether the node is closed to fingers and faint. OnCreated must have run
 * before OnUpdate, which requires the two components it adds.
 */
#include "game/ui/hud/busy_hands.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger_rules.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"

namespace ui {

void BusyHands::OnCreated() {
  GetNode().AddComponent<engine::ClosedToFingers>().SetEnabled(false);
  if (!GetNode().GetComponent<engine::CanvasGroup>()) GetNode().AddComponent<engine::CanvasGroup>();
  auto fights = [this] { _lastFight = engine::TheClock().Time(); };
  player::HealthManager& health = *_player.GetHealthManager();
  health.OnDamage.Add(this, [&health, fights] {
    if (health.LastAttacker()) fights();  // else he has fallen
  });
  _player.GetPlayerInputManager()->onFireInputDown.Add(this, fights);
}

bool BusyHands::IsBusy() const {
  // _lastFight starts at -8, so at time 0 the difference is 8, which is not below kCalmAfter: he
  // begins calm.
  return _player.GetCurrentVehicle() || engine::TheClock().Time() - _lastFight < kCalmAfter;
}

void BusyHands::OnUpdate() {
  constexpr float kFaint = 0.45f, kFading = 4;  // 1/s
  const bool isBusy = IsBusy();
  GetNode().Require<engine::ClosedToFingers>().SetEnabled(isBusy);
  auto& group = GetNode().Require<engine::CanvasGroup>();
  group.alpha =
      engine::MoveTowards(group.alpha, isBusy ? kFaint : 1, kFading * engine::TheClock().UnscaledDeltaTime());
}

}  // namespace ui
