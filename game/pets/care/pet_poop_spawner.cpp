/*
 * Puts droppings into the world from a pool and takes them back in rounds. Spawn records each item
 * it places, and UpdateFrame runs ReleaseGone once per ReleaseInterval over that list. Without a
 * config or a template nothing is spawned.
 */
#include "game/pets/care/pet_poop_spawner.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/core/assets/play_sound.h"
#include "game/player/player_handler.h"

ENGINE_ASSET(pets::PetPoopConfig);

namespace pets {

using engine::Vec3;

void PetPoopConfig::Fields(engine::Archive& a) {
  a("Dropping", Dropping)("ReleaseInterval", ReleaseInterval)("ReleaseDistance", ReleaseDistance);
}

void PetPoopSpawner::Spawn(Vec3 position, const engine::Quat& rotation) {
  if (!CanSpawn()) return;
  auto& item = _pool.Pool(*_config->Dropping);
  engine::Node& node = item.GetTransform();
  // A pooled item may still hang on another node and would move with it, so it is set free before
  // it is placed.
  if (node.Parent()) node.SetParent(nullptr);
  node.SetPose(position, rotation);
  // A reused body can keep the speed of its last use, so it is stopped and woken. Kinematic bodies
  // are left alone.
  if (auto* body = node.GetComponent<engine::RigidBody>(); body && !body->IsKinematic()) {
    body->SetVelocity({});
    body->SetAngularVelocity({});
    body->WakeUp();
  }
  _spawnedItems.emplace_back(item);
  core::PlaySoundAt("beasts/droppings", position);
}

void PetPoopSpawner::UpdateFrame() {
  if (!_config) return;
  _releaseTimer += engine::TheClock().DeltaTime();
  if (_releaseTimer < _config->ReleaseInterval) return;
  _releaseTimer = 0;
  ReleaseGone();
}

void PetPoopSpawner::ReleaseGone() {
  const Vec3 player = _playerHandler.GetPosition();
  // Items that no longer exist are only struck from the list. Those switched off, or further from
  // the player than ReleaseDistance, are released first.
  std::erase_if(_spawnedItems, [&](auto& item) {
    if (!item || !item->IsAlive()) return true;
    if (item->IsActive() &&
        Vec3::Distance(item->GetTransform().Position(), player) <= _config->ReleaseDistance)
      return false;
    item->Release();
    return true;
  });
}

void PetPoopSpawner::Dispose() {
  _pool.ReleaseAll();
  _spawnedItems.clear();
  _releaseTimer = 0;
}

}  // namespace pets
