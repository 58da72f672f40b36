#include "game/world/interactables/feature_openers.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_screen_data.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/events/event_machine.h"
#include "game/world/interactables/surroundings.h"

namespace world {

using core::ProviderContainer;

void InteractiveShopPopup::OnTriggerEnter(engine::Collider& other) {
  if (IsMovingPlayer(other)) _opensAt = engine::TheClock().Time() + StayTime;
}

void InteractiveShopPopup::OnTriggerExit(engine::Collider& other) {
  if (IsMovingPlayer(other)) _opensAt = 0;
}

void InteractiveShopPopup::OnUpdate() {
  const float now = engine::TheClock().Time();
  if (_opensAt <= 0 || now < _opensAt) return;
  _opensAt = 0;
  if (now < _lastTrigger) return;
  _lastTrigger = now + TriggerCooldown;
  ProviderContainer::Instance->UniteShopProvider->Show(_category, "trigger_enter");
}

void InteractiveArcadeMachine::Interact() {
  ProviderContainer* services = ProviderContainer::Instance;
  if (services && services->ProfileLevelingProvider->FeatureUnlocked(Feature))
    services->EventMachine->FireArcadeScreenShown(machines::ArcadeScreenData("arcade_machine_interaction"));
}

}  // namespace world
