/*
 * Opens the shop for a player who stands still in a ring, and the arcade screen for one who uses
 * the machine. The trigger callbacks only note who is inside; OnUpdate counts his time each frame
 * and opens the shop when it reaches StayTime.
 */
#include "game/world/interactables/feature_openers.h"

#include <algorithm>
#include <utility>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_screen_data.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_handler.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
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
  // Another mover's exit must not end the visitor's count.
  if (_visitor == &MoverOf(other)) _visitor.Clear();
}

void InteractiveShopPopup::OnUpdate() {
  const engine::Clock& clock = engine::TheClock();
  const bool isShut = clock.Time() < _lastTrigger;
  _ring.SetActive(!isShut);
  if (!_visitor || isShut) return;
  // Once cleared, he has to leave the trigger and enter it again to be counted.
  if (core::IsGameCovered()) return _visitor.Clear();  // he has stopped to look at the map, say
  constexpr float kStill = 0.2f, kCalm = 3;            // m/s, seconds
  const engine::Vec3 place = _visitor->Position();
  const float moved = engine::Vec3::Distance(std::exchange(_place, place), place);
  const bool stands =
      moved <= kStill * clock.DeltaTime() && (place - GetNode().Position()).Flat().Length() < Radius;
  // Moving wipes the time gained but keeps a negative count, so walking about does not shorten the
  // wait after a fight. From -3 it takes 3.8 s of standing still to reach StayTime.
  _stoodFor = stands ? _stoodFor + clock.DeltaTime() : std::min(_stoodFor, 0.0f);
  const player::InputManager& hands =
      *scene::GamePlayHandler::Instance->PlayerHandler->GetPlayerInputManager();
  if (hands.Fire || hands.Aim) _stoodFor = -kCalm;
  if (_stoodFor < StayTime) return;
  _visitor.Clear();
  // Opened at 100 s, it stays shut until 130 s.
  _lastTrigger = clock.Time() + TriggerCooldown;
  ProviderContainer::Instance->UniteShopProvider->Show(_category, "trigger_enter");
}

void InteractiveArcadeMachine::Interact() {
  ProviderContainer* services = ProviderContainer::Instance;
  if (services && services->ProfileLevelingProvider->FeatureUnlocked(Feature))
    services->EventMachine->FireArcadeScreenShown(machines::ArcadeScreenData("arcade_machine_interaction"));
}

}  // namespace world
