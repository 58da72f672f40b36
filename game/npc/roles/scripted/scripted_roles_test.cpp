/*
 * Plays the scripted roles through in a running engine: each test spawns a unit, wraps it in its
 * role, and lets the world run until a condition holds. The fixture owns the pools for icons and
 * bars and the player who deals or takes the damage. It also stands in for the rampage's handler,
 * so a gangster gets his icon from the same pool as the others.
 */
#include <gtest/gtest.h>

#include "game/npc/people/people_fixture.h"
#include "game/npc/roles/scripted/job_customers.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/roles/scripted/monster_roles.h"
#include "game/npc/roles/scripted/rampage_gangster.h"
#include "game/npc/units/car_unit.h"
#include "game/ui/widgets/animated_slider.h"

namespace npc::test {
namespace {

struct ScriptedRolesTest : ::testing::Test, Yard, IGangsterIcons {
  FollowerIcon* CreateIcon(Node*) override { return &icons.Pool(arrow); }
  void RemoveIcon(FollowerIcon& icon) override { icon.Release(); }

  engine::Template arrow{[](Node& node) { node.AddComponent<scene::Follower>(); }};
  scene::PoolHandler<scene::Follower> icons;
  scene::PoolHandler<ui::HealthSlider> bars;
  Node& player = AddPlayer({0, 0, 30}).GetNode();
};

TEST_F(ScriptedRolesTest, APassengerWalksBackToHisSpotAndIsLostByAStun) {
  HumanBotUnit& unit = Spawn("tourist");
  auto passenger = std::make_shared<TaxiPassenger>(unit, nullptr);
  passenger->AddListeners();
  passenger->SetWavingIdle();
  passenger->FollowToPosition({6, 0, 0});
  // He need not reach the point itself; it is enough that he has clearly left his spot before he
  // is sent back.
  ASSERT_TRUE(engine.RunUntil([&] { return passenger->GetOriginDistance() > 5; }));
  passenger->ReturnToOrigin();
  ASSERT_TRUE(engine.RunUntil([&] { return passenger->GetOriginDistance() < 0.7f; }));

  bool wasDead = false;
  // The handler drops the test's own pointer and then still asks the role, so the role has to stay
  // alive until its event is over.
  passenger->OnDeadEvent.Add([&](TaxiPassenger& role) { passenger.reset(), wasDead = role.IsDead(); });
  unit.BeginEffectControl();
  unit.MarkStunned();
  unit.EndEffectControl();
  EXPECT_TRUE(wasDead);
  // Once lost as a passenger, he must be wandering like anybody else.
  EXPECT_EQ(unit.GetWanderType(), WanderType::Dynamic);
}

TEST_F(ScriptedRolesTest, AnEnemyPatrolsHisPlaceAndGivesBackBarAndIconEvenWithoutABrain) {
  HumanBotUnit& unit = Spawn("gangster");
  HealthBar& bar = bars.Pool("ui/health_slider");
  FollowerIcon& icon = *CreateIcon(nullptr);
  MissionEnemy enemy(7, unit, &bar);
  enemy.AddListeners();
  enemy.SetBotHead(unit.Head());
  enemy.SetIcon(icon, 0.5f);
  Node& place = Node::Create("Place");
  // The waypoints lie at x = -8 and x = 8, so an x above 6 shows that he is really walking to the
  // second one.
  for (float x : {-8.0f, 8.0f}) Node::Create("Point", &place).SetPosition({x, 0, 3});
  enemy.Init(place, WanderType::Waypoints, WaypointType::Loop);
  EXPECT_TRUE(engine.RunUntil([&] { return unit.Position().x > 6; }, 25));
  // The distance leaves out height, since the icon floats above his head.
  EXPECT_LT(FlatDistance(icon.GetTransform().Position(), unit.Position()), 0.3f);

  unit.Damage()->DoDamage(30, &player, false);
  // Gives the slider time to move to its new value.
  engine.Seconds(0.5);
  // 0.8 after a loss of 30 fits a full health of 150: 120 / 150.
  EXPECT_NEAR(bar.GetItem().slider->Value(), 0.8f, 0.01f);
  EXPECT_FALSE(enemy.CanRelease());
  // Takes the brain away while the role still listens; giving back bar and icon must work without
  // it.
  unit.GetGameObject()->Destroy();
  engine.Frames(2);
  EXPECT_TRUE(enemy.CanRelease());
  enemy.RemoveListeners();
  EXPECT_FALSE(bar.IsSpawned() || icon.IsSpawned());
}

TEST_F(ScriptedRolesTest, AMissionsCarHidesItsIconWhileDrivenAndIsSilentAfterwards) {
  UnitManager<CarUnit> cars;
  CarUnit& car = cars.PoolPrefab(engine::TheContent().Find<core::UnitSettings>("units/pico"), {0, 1, 0}, {});
  MissionVehicle vehicle(1, car);
  FollowerIcon& icon = *CreateIcon(nullptr);
  int events = 0;
  // Death is left out: the count is about entering, leaving and damage.
  for (auto* event : {&vehicle.OnEnterVehicleEvent, &vehicle.OnExitVehicleEvent, &vehicle.OnDamagedEvent}) {
    event->Add([&](MissionVehicle&) { ++events; });
  }
  vehicle.AddListeners();
  vehicle.SetIcon(icon, 1);
  car.EnterableVehicle()->OnEnter();
  EXPECT_FALSE(icon.IsActive());
  car.EnterableVehicle()->OnExit();
  EXPECT_TRUE(icon.IsActive());
  car.Damage()->DoDamage(1, &player, false);
  vehicle.RemoveListeners();
  car.Damage()->DoDamage(1, &player, false);
  car.EnterableVehicle()->OnEnter();
  // One entry, one exit and the first damage make 3; the damage and the entry after
  // RemoveListeners() must add nothing.
  EXPECT_EQ(events, 3);
}

TEST_F(ScriptedRolesTest, AMonsterToldEveryFrameAttacksAndThenGoesHome) {
  HumanBotUnit& unit = Spawn("gang_boss");
  VerityMonster monster(unit, {});
  monster.Init(300, 500);
  auto& health = player.Require<scene::UnitDamageReceiver>();
  // The comma operator sets the mode at every poll, as a controller would each frame, and then
  // yields the health check. Were the attack started anew each time, the monster might never land
  // a blow.
  ASSERT_TRUE(
      engine.RunUntil([&] { return monster.SetBasicAttackState(&player), health.GetHealth() < 1000; }, 15));
  EXPECT_LT(FlatDistance(unit.Position(), player.Position()), 2.5f) << "it strikes, though it has a gun";
  // Takes its target out of the world before it is sent home.
  player.SetActive(false);
  EXPECT_TRUE(engine.RunUntil(
      [&] { return monster.SetReturnToSpawnState(), FlatDistance(unit.Position(), {}) < 3; }, 15));
  int deaths = 0;
  monster.OnDiedEvent.Add([&](Vec3) { ++deaths; });
  unit.Kill();
  // Disposing of a monster that has already stopped listening must do no harm.
  monster.Dispose();
  EXPECT_EQ(deaths, 1);
}

TEST_F(ScriptedRolesTest, AGangsterCountsNoMoreDamageThanHeHadLeftAndServesAgain) {
  RampageGangster gangster(*this, Spawn("gangster_bat"), 30, 4);
  std::vector<int> heard;
  gangster.OnDamaged.Add([&](RampageGangster&, int amount, int) { heard.push_back(amount); });
  // The trigger id is stored as a negative number, so that a death can be told from damage in the
  // same list.
  gangster.OnDied.Add([&](RampageGangster&, int trigger) { heard.push_back(-trigger); });
  for (int amount : {20, 50}) gangster.HumanBotUnit()->Damage()->DoDamage(amount, &player, false);
  // Has to be checked before SetUnit(), which starts the count again from zero.
  EXPECT_EQ(gangster.AllDamageReceived(), 30);

  gangster.SetUnit(Spawn("gangster_bat", {0, 0, 20}), 60, 5);
  gangster.HumanBotUnit()->Damage()->DoDamage(5, &player, false);
  // The second hit of 50 is heard as 10, all he had left, and -4 is his death. The 5 comes from
  // the next person, whose count is his own.
  EXPECT_EQ(heard, (std::vector{20, 10, -4, 5}));
  EXPECT_TRUE(engine.RunUntil([&] { return player.Require<scene::UnitDamageReceiver>().GetHealth() < 1000; }))
      << "with nothing to shoot he closes in";
}

}  // namespace
}  // namespace npc::test
