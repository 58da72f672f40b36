// What comes of a blast among people: deaths that count, coins, zombies.

#include <gtest/gtest.h>

#include "engine/content/content.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/pedestrians_handler.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/coins_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/state/player_record/player_provider.h"
#include "game/testing/street_watch.h"
#include "game/testing/walker.h"
#include "game/world/interactables/pickup_item.h"

namespace scene {
namespace {

using engine::Vec3;

// A running game with emptied streets, the walker 25 units from the spot of the blast, and a list
// of the detected IDs. The members depend on their order: walker is built from run, and pools is
// looked up through game.
struct VictimsTest : testing::Test {
  static constexpr Vec3 kSpot{-121, 0.1f, 20};
  VictimsTest() {
    game::test::KeepStreetsEmpty();
    walker.PutAt(kSpot - Vec3(0, 0, 25), 0);
    // Repeats are kept, so comparing the list with a single ID also proves that the event came
    // only once.
    game.Find<VictimsHandler>()->OnVictimDetectedEvent.Add(
        [this](npc::IRoleVictim& victim) { detected.push_back(victim.GetUnitID()); });
  }
  static core::UnitSettings* Kind(const std::string& name) {
    return engine::TheContent().Find<core::UnitSettings>("units/" + name);
  }
  // Lets the game run until the task is done and half a second longer. The result is dereferenced,
  // so the spawn must have succeeded.
  template <class T>
  T& Await(engine::Task<T*> spawning) {
    run.WaitFor("the unit", [&] { return spawning.IsDone(); });
    run.Seconds(0.5);
    return *spawning.Result();
  }
  // The centre lies a little above the spot and 0.7 towards the side on which the walker stands.
  void Blast(ExplosionType type, engine::Node* attacker) {
    game.DamageHandler->TryDamageByExplosion(kSpot + Vec3(0, 0.3f, -0.7f), attacker, type);
  }
  // Adds up amounts instead of counting coins, so it does not matter into how many coins a sum is
  // split.
  int CoinsWorth() const {
    int sum = 0;
    for (engine::Node* coin : game.CoinsHandler->GetCoins())
      sum += coin->Require<world::PickupItem>().totalAmount;
    return sum;
  }
  int Kills() const { return game.ProviderContainer->PlayerProvider->GetKillsCount(); }
  engine::Node* Player() { return walker.Player().GetMovingTransform(); }

  engine::test::GameRun run;
  game::test::Walker walker{run};
  GamePlayHandler& game = *GamePlayHandler::Instance;
  npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
  std::vector<int> detected;
};

TEST_F(VictimsTest, AGrenadeKillsAnOfficerOnceAndOnlyThePlayersCountsAndPays) {
  // Coins and kills are not reset between the rounds, so the totals of the second hold only if the
  // first, with a gas tank as attacker, added nothing.
  for (bool byPlayer : {false, true}) {  // the second one is the first one, out of the pool again
    detected.clear();
    auto& officer = Await(pools.Npc.PoolAsync(Kind("officer"), kSpot, {}));
    // Both blasts come before the game runs on, so the second hits a unit that the first has
    // already dealt with; the death must still count once.
    for (int i = 0; i < 2; ++i)
      Blast(ExplosionType::Grenade, byPlayer ? Player() : &engine::Node::Create("Gas tank"));
    run.Seconds(0.5);
    EXPECT_TRUE(officer.IsDead());
    EXPECT_EQ(Kills(), byPlayer);
    EXPECT_EQ(CoinsWorth(), byPlayer ? Kind("officer")->killReward : 0);
    // Released before the list is compared, which also shows that the release of a dead unit
    // reports nothing more.
    pools.Npc.Release(&officer);
    EXPECT_EQ(detected, std::vector{officer.ID()});
  }
}

TEST_F(VictimsTest, TheFirstCivilianIsThrownAndLosesABigBonus) {
  auto& tourist = Await(game.PedestriansHandler->SpawnWandererAsync(Kind("tourist"), kSpot, {}));
  Blast(ExplosionType::Grenade, Player());
  run.Seconds(3);
  EXPECT_EQ(detected, std::vector{tourist.ID()});
  EXPECT_EQ(Kills(), 1);
  // The bounds accept a bonus of 100 both with and without the reward for the kill on top.
  EXPECT_GE(CoinsWorth(), 100);
  EXPECT_LE(CoinsWorth(), 100 + Kind("tourist")->killReward);
  // Measured at the first muscle of the puppet, since it is the body that flies. The bounds want a
  // clear throw, but not one out of the scene.
  float thrown = Vec3::Distance(tourist.Puppet()->Muscles().front()->GetNode().Position(), kSpot);
  EXPECT_GT(thrown, 2);
  EXPECT_LT(thrown, 25);
}

TEST_F(VictimsTest, ACapsuleMakesOneZombieOfEachWhoMayGo) {
  Await(pools.Npc.PoolAsync(Kind("tourist"), kSpot, {}));
  Await(pools.Npc.PoolAsync(Kind("gangster"), kSpot + Vec3(0, 0, -2), {}));
  // The lock makes ZombieHandler::Replace turn the nurse down, so she must still be there at the
  // end.
  Await(pools.Npc.PoolAsync(Kind("nurse"), kSpot + Vec3(-1, 0, 0), {})).LockRelease();
  auto& car = Await(pools.Car.PoolAsync(Kind("pico"), kSpot + Vec3(2.5f, 0.5f, 0), {}));
  auto count = [&](const char* kind) {
    return std::ranges::count(pools.Npc.Spawned(), Kind(kind), &npc::HumanBotUnit::Template);
  };
  // The second capsule also catches the zombies of the first. TryMakeZombie passes over units that
  // have the zombie's settings, so the counts must stay the same.
  for (int capsule = 0; capsule < 2; ++capsule) {
    Blast(ExplosionType::ZombieCapsule, Player());
    run.Seconds(0.5);
    // One stands for the tourist and one for the car.
    EXPECT_EQ(count("zombie"), 2);
    EXPECT_EQ(count("tourist"), 0);
    EXPECT_EQ(count("gangster") + count("nurse"), 2);
    EXPECT_FALSE(car.IsSpawned());
  }
  // The replaced units are released without dying, so nobody may be reported as a victim.
  EXPECT_TRUE(detected.empty());
}

}  // namespace
}  // namespace scene
