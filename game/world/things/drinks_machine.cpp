#include "game/world/things/drinks_machine.h"

#include "engine/anim/tween.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/world/interactables/entries/simple_entries.h"
#include "game/world/things/things_builder.h"

namespace world {

using engine::Node;

DrinksMachine::DrinksMachine(EffectInteraction& front) : _front(front.GetNode()) {
  front.onUsed.Add(this, &DrinksMachine::Serve);
}

void DrinksMachine::OnUpdate() {
  if (!_front.IsActiveSelf() && engine::TheClock().Time() >= _refilled) _front.SetActive(true);
}

void DrinksMachine::Serve() {
  HealPlayer(health, _front.Position(), core::EffectName::None);
  ServeCup();
  _refilled = engine::TheClock().Time() + refillTime;
  _front.SetActive(false);
}

// From the slot to his mouth, and up.
void DrinksMachine::ServeCup() {
  constexpr Vec3 kSlot(-0.12f, 0.35f, 0.42f), kBeforeEyes(0.04f, -0.15f, 0.44f);  // m
  constexpr float kDuration = 1.5f, kTaken = 0.35f, kDrinks = 0.55f;              // s, shares of it
  auto* game = scene::GamePlayHandler::Instance;
  const Node* eyes = game ? game->PlayerHandler->GetCameraTransform() : nullptr;
  if (!eyes) return;
  Node& cup = AddPart(GetNode(), "Cup", kSlot);
  const Vec3 slot = cup.Position();
  engine::TheTweens().Run(
      &cup,
      [&cup, slot, kBeforeEyes, eyes = engine::Ref(*eyes)](float share) {
        if (!eyes) return;
        const float taken = engine::SmoothStep(engine::Clamp01(share / kTaken));
        const float tilt = engine::SmoothStep(engine::Clamp01((share - kTaken) / (kDrinks - kTaken)));
        const Vec3 mouth = eyes->Position() + eyes->Rotation() * (kBeforeEyes - Vec3(0, 0, 0.12f * tilt));
        cup.SetPose(Vec3::Lerp(slot, mouth, taken),
                    Quat::Yaw(eyes->Rotation().Euler().y) * Quat::FromEuler(-60 * tilt, 0, 0));
      },
      {.duration = kDuration, .onComplete = [&cup] { cup.Destroy(); }});
}

}  // namespace world
