/*
 * Lets a hatched pet appear for about three seconds over its broken shell. Show starts the tweens
 * of the shell and then Run, a coroutine that takes a unit from the pool, grows it, waits, shrinks
 * it and gives it back. Objects may vanish while it waits, so it asks its Refs again before using
 * them. Dispose cancels the waiting, and a pet already taken is still restored and released.
 */
#include "game/adventures/pet_eggs/pet_egg_hatch_show.h"

#include "engine/anim/tween.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/world_bounds.h"
#include "engine/scene/node.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/pets/body/pet_bot_unit.h"
#include "game/pets/body/pet_flying_body.h"
#include "game/state/inventory/items.h"
#include "game/state/player_record/inventory_mapper_provider.h"
#include "game/world/city/pieces/prop_node.h"

namespace adventures {

using engine::Node;
using engine::Vec3;

namespace {

void SetAIActive(Node& pet, bool active) {
  if (auto* brain = pet.GetFirstBelow<npc::NpcBrain>(true)) {
    // Flying body, agent and brain go on and off together, so that none of them moves the pet
    // while it is on show.
    if (auto* flying = brain->GetNode().GetComponent<pets::PetFlyingBody>()) flying->SetEnabled(active);
    brain->Agent().SetEnabled(active);
    brain->SetEnabled(active);
  }
}

}  // namespace

// The lower half lies where the egg was, the upper one falls beside it.
void PetEggHatchShow::CrackShell(const PetEggSettings& egg, Node& anchor) {
  constexpr float kFall = 0.6f;  // seconds
  constexpr Vec3 kLands(-1, -0.74f, 0.5f), kTumbles(150, 40, 60);
  Node& cup = world::MakePropLook("EggCup", anchor, egg.look);
  Node& cap = world::MakePropLook("EggCap", anchor, egg.look);
  engine::TweenLocalPosition(cap, kLands, {.duration = kFall, .ease = engine::ease::In});
  engine::TweenRotateBy(cap, kTumbles, false, {.duration = kFall, .ease = engine::ease::Linear});
  for (Node* half : {&cup, &cap}) {
    // Timed to go with the pet: the halves begin to shrink after 0.35 + 3 = 3.35 s and are
    // destroyed 0.2 s later.
    engine::TweenLocalScale(
        *half, {}, {.duration = HideDuration, .delay = PopDuration + ShowDuration, .onComplete = [half] {
                      half->Destroy();
                    }});
  }
}

// The one that is his from now on may come at once: there would be two of them.
bool PetEggHatchShow::SendTwinBehind(const pets::PetBotUnit& shown) const {
  constexpr float kBehind = 3;  // metres
  const engine::Camera* camera = engine::Camera::Main();
  for (pets::PetBotUnit* other : _pets.Spawned()) {
    if (!camera || other == &shown || other->Template() != shown.Template()) continue;
    const Vec3 ahead = camera->GetNode().Forward().Flat().Normalized();
    // Three metres behind the camera is out of the picture. The twin keeps its own height and
    // looks the same way as the camera.
    Vec3 place = camera->GetNode().Position() - ahead * kBehind;
    place.y = other->Position().y;
    other->Teleport(place, engine::Quat::LookRotation(ahead));
    return true;
  }
  return false;
}

void PetEggHatchShow::Show(const PetEggSettings& egg, Node& anchor) {
  CrackShell(egg, anchor);
  core::UnitSettings* unit = _mapper.GetUnitSettingsByItemObject(egg.pet);
  // An egg whose pet has no unit settings shows only its shell.
  if (unit) npc::SpawnTasks::Observe(Run(this, unit, {anchor.Position(), anchor.Rotation()}));
}

engine::Task<> PetEggHatchShow::Run(engine::Ref<PetEggHatchShow> self, core::UnitSettings* settings,
                                    engine::Pose pose) {
  // Pool and token are taken from self before the first wait, as self may be gone after it; the
  // release at the end needs the pool.
  auto& pets = self->_pets;
  engine::CancellationToken cancelled = self->_cancel.Token();
  engine::Ref<pets::PetBotUnit> pet(
      co_await pets.PoolAsync(settings, pose.position, pose.rotation, cancelled));
  engine::Ref<Node> node(pet->Transform());
  if (!node) co_return;
  // Kept to undo the tweens, since the unit goes back to the pool and must not return from it
  // shrunken.
  Vec3 scale = node->LocalScale();
  SetAIActive(*node, false);
  engine::Bounds bounds = engine::WorldBoundsBelow(*node);
  // Measured at full size, before the growing starts. If the lowest point is at 0.8 and the anchor
  // at 1, the pet is raised by 0.2 to stand on it.
  if (!bounds.IsEmpty()) node->SetPosition(node->Position() + Vec3::Up() * (pose.position.y - bounds.min.y));
  engine::TweenLocalScale(*node, {}, scale, {.duration = PopDuration, .ease = engine::ease::OutBack});
  std::exception_ptr error;
  try {
    constexpr float kStep = 0.1f;
    bool isAlone = false;
    for (float shown = 0; shown < PopDuration + ShowDuration; shown += kStep) {
      // The twin may spawn at any moment of the show, so each step of 0.1 s looks for it until one
      // has been moved.
      if (!isAlone && self && pet) isAlone = self->SendTwinBehind(*pet);
      co_await engine::Delay(kStep, engine::TimeKind::Scaled, cancelled);
    }
    if (node) engine::TweenLocalScale(*node, {}, {.duration = HideDuration, .ease = engine::ease::In});
    co_await engine::Delay(HideDuration, engine::TimeKind::Scaled, cancelled);
  } catch (...) {
    // Held back so that a cancelled show passes through the same cleanup as a finished one, then
    // thrown on.
    error = std::current_exception();
  }
  if (node) {
    // Tweens stop first, or one still running would overwrite the restored scale.
    engine::TheTweens().StopAll(*node);
    node->SetLocalScale(scale);
    SetAIActive(*node, true);
  }
  if (pet) pets.Release(pet.Get());
  if (error) std::rethrow_exception(error);
}

}  // namespace adventures
