/*
 * Starts a game run, waits until play is ready, and gives a test the player's walker together with
 * the game handler, the spawn pools, the wanted state and the police units. Tests put the player
 * somewhere, let him kill or set his stars directly, and then read the outcome from Stars, Count
 * and PoliceLeft. The references are looked up while the fixture is being built, so they are only
 * good for as long as its run lasts.
 */
#pragma once
// For tests: the running city, and a player who gets into trouble.

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config_provider.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/shooter.h"
#include "game/testing/street_watch.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_handler.h"
#include "game/world/city/city.h"

namespace wanted::test {

using engine::Vec3;

struct Pursuit {
  // The comma expression calls KeepStreetsEmpty only if emptyStreets is true, and then stores
  // true. Since _hasEmptyStreets is declared right after run, the call comes once the run exists
  // but before the walker is made.
  explicit Pursuit(const std::function<void(engine::EngineOptions&)>& change = nullptr,
                   bool emptyStreets = true)
      : run(change), _hasEmptyStreets(emptyStreets && (game::test::KeepStreetsEmpty(), true)) {
    run.WaitFor("the start", [this] { return game.IsGamePlayReady(); });
    run.Seconds(1);
  }

  static float Now() { return engine::TheClock().Time(); }
  static core::UnitSettings* Unit(const std::string& name) {
    return engine::TheContent().Find<core::UnitSettings>("units/" + name);
  }
  int Stars() const { return stars.Level(); }
  // The second coordinate of at is z in the world: {400, -400} puts him at x 400 and z -400, at
  // the height of the ground there.
  void PutAt(engine::Vec2 at, float yaw = 0) {
    walker.PutAt({at.x, walker.City().GroundHeight(at), at.y}, yaw);
  }

  // The offset is along the world's axes from his feet, whichever way he faces.
  npc::HumanBotUnit& Meet(const std::string& unit, Vec3 offset = {2, 0, 0}) {
    npc::HumanBotUnit& person = pools.Npc.PoolPrefab(Unit(unit), walker.Feet() + offset, {});
    run.engine.Frames(3);
    return person;
  }
  // The kill names the player as attacker; ProcessVictim ignores victims of anybody else.
  void Murder(const std::string& unit = "worker") { Meet(unit).Kill(player.GetAttacker()); }
  // By touches: he runs after him and strikes whenever he is in reach.
  bool BeatToDeath(const npc::HumanBotUnit& victim) {
    auto chest = [&] { return victim.Head()->Position() - Vec3::Up() * 0.25f; };
    // He gives up after 30 seconds of game time. At 2.5 m he only runs, at 1.5 m he runs and
    // strikes, at 1 m he stands and strikes. Track comes first in the condition, so he keeps
    // aiming while still out of reach.
    for (const float end = Now() + 30; !victim.IsDead() && Now() < end;) {
      const float distance = (chest() - walker.Feet()).Flat().Length();
      walker.Push({0, distance > 1.1f ? 1.0f : 0.0f});
      if (walker.Track(chest, 8, 0.3) && distance < 1.8f) walker.Fire();
    }
    walker.LetGo();
    return victim.IsDead();
  }
  void Give(const std::string& item, int count = 1) {
    game.InventoryMachine->AddItem(engine::TheContent().Find<state::ItemObject>("items/" + item), count);
  }
  void Arm(const std::string& weapon, const std::string& ammunition, int rounds) {
    Give(weapon);
    Give(ammunition, rounds);
    run.Seconds(1);
    walker.Pick("items/" + weapon);
  }
  // Unlike a protected player he is still seen and shot at.
  void NeverHarmOrArrestHim() {
    player.SetImmortal(true);
    // Written to the shared config, which the police hold by reference, so it also applies to
    // controllers already built.
    core::ConfigProvider::Config->WantedConfig.arrestStartDelayTime = 1e9f;
  }
  void SetStars(int level) {
    // Only the difference is added, so a level at or below the present one changes nothing.
    if (Stars() == 0) game.Machine->Wanted();
    if (level > Stars()) game.Machine->IncrementWantedLevel(level - Stars());
  }
  // Those in the pursuit, on foot or not.
  int Count(const std::string& unit) const {
    auto isOne = [&](const auto& role) { return !role->IsDead() && role->GetTemplate() == Unit(unit); };
    return int(std::ranges::count_if(units.Pedestrians(), isOne) +
               std::ranges::count_if(units.Riders(), isOne));
  }
  // Unlike Count, this includes the reserve and does not leave out the dead.
  size_t PoliceLeft() const {
    return units.Pedestrians().size() + units.PedestriansReserve().size() + units.AllRiders().size();
  }

  // Members are initialised in this order: walker needs run, and each reference below game reads a
  // member above it.
  engine::test::GameRun run;
  const bool _hasEmptyStreets;
  game::test::Shooter walker{run};
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  player::PlayerHandler& player = walker.Player();
  npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
  state::WantedState& stars = game.Machine->WantedState;
  const WantedHandler& police = *game.Find<WantedHandler>();
  const PoliceUnitRegistry& units = police.Units();
};

}  // namespace wanted::test
