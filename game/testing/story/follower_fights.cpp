// How the follower fights: with the best that he has been given, against whoever is nearest.

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/jobs/hunter/prisoners_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/mission_context.h"
#include "game/story/missions/missions_handler.h"
#include "game/testing/story/follower.h"
#include "game/weapons/kit/item_manager.h"

namespace game::test {
namespace {

constexpr float kNotices = 40, kShootsFrom = 16, kThrowsFrom = 14, kHitsFrom = 1.7f;  // metres
constexpr float kTremor = 2.5f;         // degrees by which a shot may be off
constexpr float kBetweenShots = 0.45f;  // seconds

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
const story::MissionContext& Context() { return Game().MissionsHandler->GetContext(); }
state::ItemObject* Item(const char* key) { return engine::TheContent().Find<state::ItemObject>(key); }

std::optional<Vec3> NearestOf(const std::vector<Vec3>& points, Vec3 to) {
  auto nearest = std::ranges::min_element(points, {}, [to](Vec3 point) { return Vec3::Distance(point, to); });
  return nearest != points.end() && Vec3::Distance(*nearest, to) < kNotices ? std::optional(*nearest)
                                                                            : std::nullopt;
}

}  // namespace

bool Follower::Fight() {
  std::vector<Vec3> enemies;
  float bars = 0;  // what their health bars add up to
  for (const auto& enemy : Context().EnemiesController.GetEnemies()) {
    if (!enemy->CanRelease()) enemies.push_back(enemy->GetPosition()), bars += enemy->GetHealth();
  }
  for (const auto& criminal : Game().Find<minigames::PrisonersHandler>()->CurrentGroup()) {
    if (!criminal->HumanBotUnit()->IsDead())
      enemies.push_back(criminal->GetPosition()), bars += criminal->Health();
  }
  if (Game().MiniGameMachine->RampageState.IsActive()) {
    for (const npc::HumanBotUnit* unit : Game().Find<npc::SpawnManager>()->Npc.Spawned()) {
      if (unit->IsActive() && !unit->IsDead() && unit->Template()->UnitType() == core::UnitType::Rampage)
        enemies.push_back(unit->Position()), ++bars;
    }
  }
  std::optional<Vec3> enemy = NearestOf(enemies, driver.Position());
  if (!enemy) return false;
  if (std::exchange(_enemyBars, bars) != bars) _misses = 0;
  _doing = "fighting with " + std::to_string(Items().GetWeaponStatus() ? Rounds() : 0) + " rounds";
  driver.Vehicle() ? LeaveCar() : Attack(*enemy + Vec3::Up() * 1.1f);
  return true;
}

void Follower::Attack(Vec3 chest) {
  bool isAutomatic = Draw("items/smg", "items/ammo_light");
  bool hasGun = isAutomatic || Draw("items/pistol", "items/ammo_light");
  if (!hasGun) Draw("items/bat", nullptr);
  float distance = (chest - Feet()).Flat().Length();
  // The more he misses the closer he goes: something may be in the way of his shots.
  bool isInReach =
      hasGun ? Sees(chest, std::max(kShootsFrom - 3 * float(_misses / 2), 3.0f)) : distance < kHitsFrom;
  if (!isInReach) return way.WalkAlong(way.WayTo(chest - Vec3::Up()));
  Push(hasGun && (_misses < 6 || distance < 2.5f) ? Dodge(distance) : Vec2());
  // A long swipe to another enemy: the help with aiming would undo short ones.
  bool mustTurn = Vec3::Angle(Player().GetDirection(), chest - Player().GetPosition()) > 8;
  AimAt(chest + _tremor * distance, mustTurn ? 0.5 : 0.1);
  if (engine::TheClock().Time() < _nextShot || !CanTap("Fire")) return;
  _nextShot = engine::TheClock().Time() + kBetweenShots;
  ++_misses;
  Fire(isAutomatic ? 0.3 : 0);
  auto shake = [this] { return _random.Range(-kTremor, kTremor) / engine::kRadToDeg; };
  _tremor = {shake(), shake(), shake()};
}

// Back from whoever is at him.
Vec2 Follower::Dodge(float enemyDistance) const {
  float side = int(engine::TheClock().Time() / 3) % 2 ? 1 : -1;
  return enemyDistance < 4 ? Vec2(side * 0.3f, -0.8f) : Vec2();
}

// With grenades while they last, from where the blast does not reach him.
bool Follower::WreckVans() {
  std::vector<Vec3> vans;
  for (const auto& van : Context().VehiclesController.GetVehicles()) {
    if (!van->CanRelease() && !van->ConcreteUnit()->IsDead()) vans.push_back(van->GetPosition());
  }
  std::optional<Vec3> van = NearestOf(vans, driver.Position());
  if (!van) return false;
  _doing = "wrecking a van";
  if (driver.Vehicle()) return LeaveCar(), true;
  if (Vec3::Distance(*van, Feet()) > kThrowsFrom) return way.WalkAlong(way.WayTo(*van)), true;
  way.LetGo();
  bool throws = Draw("items/grenade", "items/ammo_grenades");
  if (!throws && !Draw("items/pistol", "items/ammo_light")) return Attack(*van), true;
  AimAt(*van, 1);
  if (CanTap("Fire")) Fire();
  _run.Seconds(throws ? 3 : 0.3);
  return true;
}

// False when he has no such weapon, or nothing to fire from it.
bool Follower::Draw(const char* weapon, const char* ammunition) {
  state::InventoryObject& inventory = Context().InventoryObject;
  if (!inventory.HasPersistentItem(Item(weapon))) return false;
  bool isInHand = Items().GetCurrentItemId() == Item(weapon)->id;
  if (ammunition) {
    auto rounds = inventory.GetSlot(Item(ammunition));
    if ((isInHand ? Rounds() : rounds ? rounds->Amount : 0) == 0) return false;
  }
  if (!isInHand && CanTap("HeldIcon")) {
    way.LetGo();
    Pick(weapon);
  }
  return true;
}

}  // namespace game::test
