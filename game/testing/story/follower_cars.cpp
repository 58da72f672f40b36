// How the follower gets a car, leaves it, and runs from the police.

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/minigames/states/mini_game_state.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/story/follower.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_handler.h"
#include "game/world/city/city.h"

namespace game::test {

using engine::Node;
using engine::TheUi;

namespace {

constexpr float kWalkToACar = 45;  // metres
constexpr float kFlight = 110;     // km/h

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
double Now() { return engine::TheClock().Time(); }

}  // namespace

// Without a unit's key: any that is not for a job.
Node* Follower::FreeCarWithin(float metres, const std::string& unit) const {
  Node* nearest = nullptr;
  for (npc::CarUnit* car : Game().Find<npc::SpawnManager>()->Car.Spawned()) {
    vehicles::IEnterableVehicle* seat = car->EnterableVehicle();
    if (!seat || !seat->CanEnter() || seat->HasDriver() || _givenUpCar == car->Transform()) continue;
    if (car->Template()->UnitCategory() != core::UnitCategory::Car) continue;
    if (car->Damage()->GetHealth() < car->Damage()->GetMaxHealth() / 4) continue;
    bool fits = unit.empty() ? !car->Transform()->GetComponent<minigames::IJobVehicle>()
                             : car->Template()->Key().starts_with(unit);
    float distance = Vec3::Distance(car->Position(), Feet());
    if (fits && distance < metres) nearest = car->Transform(), metres = distance;
  }
  return nearest;
}

bool Follower::GetACar() {
  if (Feet().y > City().GroundHeight({Feet().x, Feet().z}) + 3) return false;  // first down from the roof
  Node* car = FreeCarWithin(kWalkToACar);
  if (!car) return CallHisCar();
  Board(*car);
  return true;
}

// Only at the roadside, where he will see it come.
bool Follower::CallHisCar() {
  bool ownsOne =
      Game().InventoryMachine->HasPersistentItem(engine::TheContent().Find<state::ItemObject>("items/pico"));
  if (!ownsOne || Now() < _nextCall || !City().StreetAt({Feet().x, Feet().z})) return false;
  _doing = "calling his car";
  _nextCall = Now() + 32;
  _givenUpCar.Clear();
  way.LetGo();
  for (const char* button : {"Phone", "AppMyVehicles", "Call pico", "PhoneOff"}) {
    TryTap(button);
    _run.Seconds(0.7);
  }
  return true;
}

void Follower::Board(Node& car) {
  _doing = "on his way to " + car.name;
  if ((car.Position() - Feet()).Flat().Length() > 3.3f) return way.WalkAlong(way.WayTo(car.Position()));
  way.LetGo();
  AimAt(car.Position() + Vec3::Up() * 0.2f, 0.5);
  if (!TryTap("Enter")) WalkTo({car.Position().x, car.Position().z}, 0.3);
}

void Follower::LeaveCar() {
  _doing = "getting out";
  if (way.TimesStuck() > 4) _givenUpCar = driver.Vehicle()->GetTransform();
  way.PullOver();
  driver.Stop(4);
  _run.engine.RunUntil([&] { return Player().IsWanted() || !IsTrafficComing(); }, 5);
  TryTap("Exit");
  _run.Seconds(0.5);
  TryTap("Yes");  // to giving up a job
  way.LetGo();
  if (!driver.Vehicle()) way.BeginAfresh();  // or he would give up the next car before he has tried it
}

// He looks into the mirror before he opens the door.
bool Follower::IsTrafficComing() const {
  return std::ranges::any_of(Game().Find<npc::SpawnManager>()->Car.Spawned(), [&](const npc::CarUnit* car) {
    Vec3 toHim = driver.Position() - car->Position();
    bool isDriven =
        car->Vehicle() != driver.Vehicle() && car->EnterableVehicle() && car->EnterableVehicle()->HasDriver();
    return isDriven && toHim.Length() < 45 && Vec3::Dot(car->Rotation().Forward(), toHim.Normalized()) > 0.8f;
  });
}

bool Follower::SlipAway() {
  const state::WantedState& stars = Game().Machine->WantedState;
  if (driver.Vehicle() || !stars.IsActive() || !stars.IsArrestActive() || stars.ArrestPercent() < 0.3f)
    return false;
  _doing = "slipping away from an officer";
  Vec3 away;
  for (const wanted::Officer& officer : Game().Find<wanted::WantedHandler>()->Units().Pedestrians()) {
    Vec3 fromHim = (Feet() - officer->GetPosition()).Flat();
    away += fromHim / (fromHim.SqrLength() + 0.1f);
  }
  Vec3 goal = Feet() + engine::Quat::Yaw(_random.Range(-50.0f, 50.0f)) * away.Normalized() * 14;
  for (double end = Now() + 2; Now() < end && IsWalking();) way.WalkAlong(way.WayTo(goal));
  return true;
}

// As fast as he dares along the streets, away from the blue dots on his map.
void Follower::Flee() {
  if (!driver.Vehicle() && GetACar()) return;
  if (driver.Vehicle() && way.TimesStuck() > 4) return LeaveCar();
  _doing = "running from the police";
  Vec3 here = driver.Position();
  while (_escape.size() > 1 && Vec3::Distance(_escape[1], here) < Vec3::Distance(_escape[0], here) + 4)
    _escape.erase(_escape.begin());
  if (_escape.size() < 6 || Vec3::Distance(_escape.front(), here) > 60) {
    Vec3 ahead = Player().GetMovingTransform()->Forward().Flat();
    for (const wanted::Rider& rider : Game().Find<wanted::WantedHandler>()->Units().Riders())
      ahead += (here - rider->GetPosition()).Flat().Normalized() * 0.2f;
    // The town goes on to the south and east; he has seen the sea on its other sides.
    constexpr Vec3 kMidtown(300, 0, -450);
    Vec3 goal = here + (ahead.Normalized() + (kMidtown - here) / 400).Normalized() * 500;
    _escape = City().Roads().FindPath(here, goal, {.tags = 1u << world::kRoadTag});
    if (_escape.empty()) return way.LetGo();
  }
  if (Vec3::Distance(_escape.front(), here) > 14) return WalkOrDrive(way.WayTo(_escape.front()), 30);
  driver.Vehicle() ? way.DriveAlong(_escape, kFlight, kFlight)
                   : way.WalkAlong({_escape.begin() + 1, _escape.end()});
}

}  // namespace game::test
