/*
 * Rolls a vehicle at a forced speed into a passer-by, the player or a post, and reports the harm.
 * Take brings a car to rest at the start, keeping the one from the last trial if unit and driver
 * still fit. The victim is then put 7 m ahead, and Roll pushes the car on until a condition holds
 * or time is up.
 */
#include "game/testing/vehicles/hit_trial.h"

#include "engine/content/content.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/puppet/puppet.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/destructible.h"
#include "game/scene/damage/destruction_settings.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/street_watch.h"

namespace vehicles::test {

using ::engine::Node;
using ::engine::RigidBody;
using ::engine::Vec3;

namespace {

constexpr Vec3 kStart(-97.5f, 0.6f, -185);  // in the right-hand lane of a street that runs north
constexpr float kAhead = 7;                 // m from there

struct Watch : ::engine::Tracked {};

}  // namespace

HitTrial::HitTrial(::engine::test::GameRun& game) : _game(game), _walker(game), _driver(game, _walker) {
  game::test::KeepStreetsEmpty();
  // 8 m to the side, out of the car's way.
  _walker.PutAt(kStart - Vec3(8, 0, 0), 0);
}

HitTrial::~HitTrial() { _driver.LetGo(); }

Node& HitTrial::Take(const std::string& unit, bool drives) {
  // The car is replaced when another unit is asked for, or when somebody sits in it who shouldn't,
  // or the reverse. He gets out before it is destroyed.
  if (_car && (_unit != unit || (_driver.Vehicle() != nullptr) != drives)) {
    if (_driver.Vehicle()) _driver.GetOut();
    _car->Destroy();
    _game.Seconds(0.1);
  }
  if (!_car) {
    _walker.PutAt(kStart - Vec3(8, 0, 0), 0);
    _unit = unit;
    _car = &_driver.Park(unit, kStart, 0);
    // One car serves many trials, so hits mustn't wear it down.
    _car->Require<scene::IDamage>().SetImmortal(true);
    if (drives) _driver.PutBeside(*_car);
    if (drives && !_driver.GetIn(*_car)) throw std::runtime_error(_driver.Where());
  }
  // Until its wheels have forgotten the old place.
  auto& body = _car->Require<RigidBody>();
  // The condition is never true, so the car is held in place for the full 0.3 seconds.
  _game.engine.RunUntil(
      [&] {
        _car->SetPose(kStart, {});
        return body.SetVelocity({}), body.SetAngularVelocity({}), false;
      },
      0.3);
  return *_car;
}

void HitTrial::Roll(Node& car, float kmh, double seconds, const std::function<bool()>& isOver) {
  auto& body = car.Require<RigidBody>();
  _game.engine.RunUntil(
      [&] {
        // Set anew each time, so the collision can't slow the car or push it aside: 36 km/h stays
        // 10 m/s north.
        body.SetVelocity({0, body.Velocity().y, kmh / 3.6f});
        return isOver();
      },
      seconds);
}

HitTrial::Harm HitTrial::HitPasserBy(const std::string& unit, float kmh) {
  Node& car = Take(unit, true);
  auto& people = scene::GamePlayHandler::Instance->Find<npc::SpawnManager>()->Npc;
  auto* tourist = ::engine::TheContent().Find<core::UnitSettings>("units/tourist");
  const Vec3 place(kStart.x + 0.3f, 0, kStart.z + kAhead);
  npc::HumanBotUnit& one = people.PoolPrefab(tourist, place, ::engine::Quat::Yaw(180));
  one.SetWanderStationary();
  Harm harm;
  Watch watch;
  // Sums up everything he suffers, also from a second knock after the first.
  one.Brain()->OnDamage.Add(&watch, [&](int points) { harm.points += points; });
  _game.engine.Frames(3);
  auto where = [&] { return one.Puppet()->Head().GetNode().Position(); };
  // Ends when his head is 6 m behind the car's origin. Somebody carried along on the bonnet ends
  // it only after 12 seconds.
  Roll(car, kmh, 12, [&] { return car.ToLocal(where()).z < -6; });
  harm.thrown = ::engine::FlatDistance(where(), place);
  harm.dies = one.Brain()->IsDead();
  people.Release(&one);
  return harm;
}

HitTrial::Harm HitTrial::HitPlayer(const std::string& unit, float kmh) {
  constexpr int kPlenty = 100000;  // so that he lives to tell
  Node& car = Take(unit, false);
  const Vec3 place(kStart.x + 0.3f, 0.15f, kStart.z + kAhead);
  _walker.PutAt(place, 90);
  player::HealthManager& health = *_walker.Player().GetHealthManager();
  // The real maximum is kept to judge by: with 100 normally, a loss of 130 is reported as 130
  // points and as death, though he survives.
  const int most = std::exchange(health.maxHealth, kPlenty);
  health.Heal();
  _game.engine.Frames(3);
  // 25 / kmh is about the time for the 7 m: 0.5 seconds at 50 km/h. It stops at the first loss of
  // health.
  Roll(car, kmh, 3 + 25 / kmh, [&] { return health.Health() < kPlenty; });
  const int points = kPlenty - health.Health();
  // Before healing, or he would keep the huge health.
  health.maxHealth = most;
  health.Heal();
  _game.Seconds(2.1);  // for so long nothing else hurts him
  return {points, points >= most, ::engine::FlatDistance(_walker.Feet(), place)};
}

bool HitTrial::Breaks(const std::string& material, const std::string& unit, float kmh) {
  Node& car = Take(unit, false);
  Node& post = Node::Create("Post");
  post.SetPosition({kStart.x + 0.3f, 0.5f, kStart.z + kAhead});
  post.AddComponent<::engine::BoxCollider>(Vec3(0.2f, 1, 0.2f));
  auto& broken = post.AddComponent<scene::Destructible>(
      *::engine::TheContent().Find<scene::DestructibleMaterial>("breakables/" + material));
  Roll(car, kmh, 1 + 25 / kmh, [&] { return broken.IsDestroyed(); });
  // Read before the post goes, as the component belongs to it.
  const bool breaks = broken.IsDestroyed();
  post.Destroy();
  return breaks;
}

}  // namespace vehicles::test
