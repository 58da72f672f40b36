#pragma once
// For tests of weapons in the running game: an armed player on a bare floor high above the city, where nobody
// walks into his line of fire. He stands at kSpot and looks along z.

#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "game/core/base/tags_layers.h"
#include "game/player/health/i_damageable.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/unit_damage_receiver.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/weapons/kit/i_weapon_status.h"
#include "game/weapons/kit/item_manager.h"
#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons::test {

using engine::Node;
using engine::Vec3;
using game::test::SavedGame;

class Range {
 public:
  static constexpr Vec3 kSpot{0, 300, 0};

  // The save is made once the game's content is there.
  explicit Range(const std::function<SavedGame()>& save) {
    save().Store();
    Arrive();
  }
  explicit Range(const std::string& held = "fists")
      : Range([&] { return SavedGame::Armed("items/" + held); }) {}

  void Restart() {
    shooter.reset();
    game.Restart();
    Arrive();
  }

  static scene::GamePlayHandler& Scene() { return *scene::GamePlayHandler::Instance; }
  static state::ItemObject& Item(const std::string& name) {
    return *engine::TheContent().Find<state::ItemObject>("items/" + name);
  }
  IWeaponStatus& Status() const { return *shooter->Items().GetWeaponStatus(); }
  void Take(const std::string& name) {
    Scene().InventoryMachine->ShowItem(&Item(name));
    game.Seconds(0.5);
  }

  // Its middle lies so far from the spot.
  static Node& Block(Vec3 offset, Vec3 size, const char* layer = core::TagsLayers::LayerImportantBuildings) {
    Node& node = Node::Create("Block");
    node.layer = core::TagsLayers::LayerIndex(layer);
    node.SetPosition(kSpot + offset);
    node.AddComponent<engine::BoxCollider>(size);
    return node;
  }
  static scene::UnitDamageReceiver& Target(Vec3 offset, Vec3 size = {2, 4, 0.5f}) {
    auto& health =
        Block(offset, size, core::TagsLayers::LayerDynamics).AddComponent<scene::UnitDamageReceiver>();
    health.startingHealth = 100'000;
    health.ResetHealth();
    return health;
  }

  // The first one that is under way; null when there is none.
  template <class T = ThrowableBullet>
  static T* Fired() {
    for (T* bullet : scene::GameObjects::GetSceneObjects<T>()) {
      if (bullet->IsFired()) return bullet;
    }
    return nullptr;
  }

  engine::test::GameRun game;
  std::optional<game::test::Shooter> shooter;
  std::vector<Vec3> explosions;  // from the spot

 private:
  void Arrive() {
    shooter.emplace(game);
    Block({0, -1, 0}, {400, 2, 400}, core::TagsLayers::LayerGround);
    shooter->PutAt(kSpot, 0);
    shooter->Player().AddProtection();
    Scene().DamageHandler->OnExplosionEvent.Add(
        [this](const scene::ExplosionEvent& event) { explosions.push_back(event.Position - kSpot); });
    game.Seconds(0.2);
  }
};

}  // namespace weapons::test
