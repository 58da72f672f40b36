#include "game/world/interactables/feature_openers.h"

#include <utility>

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
  if (!IsMovingPlayer(other)) return;
  _visitor = MoverOf(other);
  _stoodFor = 0;
}

void InteractiveShopPopup::OnTriggerExit(engine::Collider& other) {
  if (_visitor == &MoverOf(other)) _visitor.Clear();
}

void InteractiveShopPopup::OnUpdate() {
  if (!_visitor) return;
  constexpr float kStill = 0.2f;  // m/s
  const engine::Clock& clock = engine::TheClock();
  const engine::Vec3 place = _visitor->Position();
  const float moved = engine::Vec3::Distance(std::exchange(_place, place), place);
  const bool stands =
      moved <= kStill * clock.DeltaTime() && (place - GetNode().Position()).Flat().Length() < Radius;
  _stoodFor = stands ? _stoodFor + clock.DeltaTime() : 0;
  if (_stoodFor < StayTime) return;
  _visitor.Clear();
  if (clock.Time() < _lastTrigger) return;
  _lastTrigger = clock.Time() + TriggerCooldown;
  ProviderContainer::Instance->UniteShopProvider->Show(_category, "trigger_enter");
}

void InteractiveArcadeMachine::Interact() {
  ProviderContainer* services = ProviderContainer::Instance;
  if (services && services->ProfileLevelingProvider->FeatureUnlocked(Feature))
    services->EventMachine->FireArcadeScreenShown(machines::ArcadeScreenData("arcade_machine_interaction"));
}

}  // namespace world
