#include "game/player/hud/busy_hands.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger_rules.h"
#include "game/player/health/player_health.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace player {

void BusyHands::OnCreated() {
  GetNode().AddComponent<engine::ClosedToFingers>().SetEnabled(false);
  if (!GetNode().GetComponent<engine::CanvasGroup>()) GetNode().AddComponent<engine::CanvasGroup>();
  auto fights = [this] { _lastFight = engine::TheClock().Time(); };
  HealthManager& health = *_player.GetHealthManager();
  health.OnDamage.Add(this, [&health, fights] {
    if (health.LastAttacker()) fights();  // else he has fallen
  });
  _player.GetPlayerInputManager()->onFireInputDown.Add(this, fights);
}

bool BusyHands::HasFought() const { return engine::TheClock().Time() - _lastFight < kCalmAfter; }

bool BusyHands::IsBusy() const {
  constexpr float kStands = 3;  // km/h, or m/s of a plane
  if (HasFought()) return true;
  vehicles::IEnterableVehicle* vehicle = _player.GetCurrentVehicle();
  if (!vehicle || _atTheWheel == AtTheWheel::Closed) return vehicle;
  return std::fabs(vehicle->GetVehicle()->GetSpeed()) > kStands;
}

void BusyHands::OnUpdate() {
  constexpr float kFaint = 0.45f, kFading = 4;  // 1/s
  const bool isBusy = IsBusy();
  GetNode().Require<engine::ClosedToFingers>().SetEnabled(isBusy);
  auto& group = GetNode().Require<engine::CanvasGroup>();
  group.alpha =
      engine::MoveTowards(group.alpha, isBusy ? kFaint : 1, kFading * engine::TheClock().UnscaledDeltaTime());
}

}  // namespace player
