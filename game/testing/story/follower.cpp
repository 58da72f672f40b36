/*
 * Plays the story as a person would, one decision at a time. PlayUntil calls Act over and over;
 * Act answers an open screen first, then follows a lesson, then pursues the present goal. Pursue
 * chooses by the kind of mission, and most kinds end in Travel, which walks or drives towards
 * _lastTarget. That target is what the shown way leads to, and AskTheWay keeps it, so the steps
 * that read it come after AskTheWay has returned true. Little else is carried from one Act to the
 * next, so a step does a small piece of work and returns.
 */
#include "game/testing/story/follower.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/base/tags_layers.h"
#include "game/minigames/jobs/taxi/taxi_passengers_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/scripted/mission_roles.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/markers/view.h"
#include "game/scene/objects/scene_object.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage_record.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/kinds/activity_missions.h"
#include "game/story/missions/kinds/collection_missions.h"
#include "game/story/missions/kinds/enemy_missions.h"
#include "game/story/missions/kinds/route_missions.h"
#include "game/story/missions/kinds/story_missions.h"
#include "game/story/missions/kinds/vehicle_missions.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_storage.h"
#include "game/story/scenarios/sleep/bed_sleep_spot.h"
#include "game/testing/story/story_player.h"
#include "game/ui/world/city_scanner_screen.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/world/city/city.h"
#include "game/world/interactables/entries/feature_entries.h"

namespace game::test {

using engine::Node;
using engine::TheUi;
using namespace story;

namespace {

constexpr float kWorthADrive = 110;  // metres of way
constexpr float kLastSteps = 22;     // metres of way that he does on foot
constexpr float kCruise = 60;        // km/h

scene::GamePlayHandler& Game() { return *scene::GamePlayHandler::Instance; }
const MissionContext& Context() { return Game().MissionsHandler->GetContext(); }
double Now() { return engine::TheClock().Time(); }

// True for a step of one of these types or of a type derived from one.
template <class... Data>
bool Is(const AbstractMissionData& step) {
  return (dynamic_cast<const Data*>(&step) || ...);
}

// They wave, and his map shows them.
std::optional<Vec3> NearestFare(Vec3 to) {
  std::optional<Vec3> nearest;
  for (const auto& passenger : Game().Find<minigames::TaxiPassengersHandler>()->Passengers()) {
    Vec3 at = passenger->GetPosition();
    bool isNearer = !nearest || Vec3::Distance(at, to) < Vec3::Distance(*nearest, to);
    // Those already delivered don't count. With nobody left the result stays empty.
    if (passenger->GetState() != npc::PassengerState::Delivered && isNearer) nearest = at;
  }
  return nearest;
}

}  // namespace

Follower::Follower(engine::test::GameRun& game, uint64_t seed)
    : Pupil(game), _run(game), _random(seed), _cook(game) {}

int Follower::MissionsWon() const { return Game().SaveMachine->MissionsStorage->GetData().GetMission(); }
std::string Follower::Goal() const { return CurrentStoryStep() ? CurrentStoryStep()->GetID() : ""; }

std::string Follower::Where() const {
  Vec3 at = driver.Position();
  return fmt::format("{}: {}, {} at ({:.0f}, {:.0f}, {:.0f}), health {}", Step().empty() ? Goal() : Step(),
                     _doing, driver.Vehicle() ? fmt::format("at {:.0f} km/h", driver.Speed()) : "on foot",
                     at.x, at.y, at.z, Player().GetHealth());
}

// The loop passes no time itself, so what Act calls has to, or the limit is never reached. The
// limit is looked at between two acts, and a long act can run past it.
bool Follower::PlayUntil(const std::function<bool()>& done, double seconds) {
  // By the clock that a pause does not stop.
  for (double end = engine::TheClock().UnscaledTime() + seconds; !done(); Act()) {
    if (engine::TheClock().UnscaledTime() > end) return false;
  }
  way.LetGo();
  return true;
}

void Follower::Act() {
  if (AnswerScreen()) return;
  if (!Step().empty()) {
    _doing = "learning";
    return DoStep();
  }
  // A new goal makes the old target worthless and notes the missions won so far. If 3 were won
  // when the goal came, he pursues it while the count is 3; at 4 it is won, and he waits for the
  // next goal.
  if (std::exchange(_lastGoal, Goal()) != Goal()) _lastTarget.Clear(), _wonBefore = MissionsWon();
  bool isFree = IsWalking() && !Player().IsCutSceneActive() && !Game().UIGameHandler->IsFaded();
  // The goal of a mission that is won stays for a moment: another call, taken now, would be in the way of the next.
  if (isFree && !Goal().empty() && MissionsWon() == _wonBefore)
    return Pursue(*engine::TheContent().Find<AbstractMissionData>("missions/" + Goal()));
  _doing = isFree ? "waiting for a goal" : "watching";
  if (isFree && driver.Vehicle() && std::fabs(driver.Speed()) > 2) driver.Stop(2);
  way.LetGo();
}

bool Follower::AnswerScreen() {
  // The first button found is answered and the others wait for the next Act, since a tap may
  // change the screen.
  return Answer("Escape") || Answer("Pay") || Answer("Continue") || Answer("GoOn") || Answer("Close");
}

bool Follower::Answer(const char* button) {
  const Node* found = TheUi().FindElement(button);
  if (!found) return false;
  // The name is read before the wait below, as the node may be gone after it.
  _doing = fmt::format("tapping {} of {}", button, found->GetInParents<engine::Canvas>()->GetNode().name);
  way.LetGo();
  _run.Seconds(1);  // he reads first
  TryTap(button);
  return true;
}

// What the words of his goal ask of him.
void Follower::Pursue(const AbstractMissionData& step) {
  // The order matters from here on: the first case that fits takes the whole turn. Escaping comes
  // before the work, and the jobs before the check that makes him leave a job's car.
  if (SlipAway()) return;
  if (Is<MissionZeroStarsData>(step)) return Flee();
  if (Is<MissionTaxiEnterData, MissionTaxiData>(step)) return Work("units/taxi");
  if (Is<MissionAmbulanceEnterData, MissionAmbulanceData>(step)) return Work("units/ambulance");
  if (Is<MissionPoliceEnterData, MissionPoliceData>(step)) return Work("units/police_car");
  const minigames::MiniGameMachine& jobs = *Game().MiniGameMachine;
  // While the kitchen job runs nothing further down gets a turn. He bakes if the goal is the
  // kitchen and walks out if it is another.
  if (jobs.KitchenState.IsActive()) {
    _doing = "cooking";
    if (!(Is<MissionKitchenData>(step) ? _cook.MakePizza() : _cook.WalkOut())) way.LetGo();
    // The job ends a while after he has left; going back in would keep it.
    _run.engine.RunUntil([&] { return !jobs.KitchenState.IsActive(); },
                         Is<MissionKitchenData>(step) ? 2 : 20);
    return;
  }
  // The goals that need a job's car have returned above, so one in which a job is running now is
  // in the way of the goal.
  const bool isOnDuty = driver.Vehicle() && !jobs.ExplorationState.IsActive() &&
                        driver.Vehicle()->GetTransform()->GetComponent<minigames::IJobVehicle>();
  if (isOnDuty) return LeaveCar();
  // When Fight finds nothing to do he goes on below and travels to where the mission is.
  if (Is<MissionKillingData, MissionHostageData, MissionExplodeVehicleData, MissionRampageData>(step) &&
      Fight())
    return;
  if (Is<MissionExplodeVehicleData>(step) && WreckVans()) return;
  if (Is<MissionStealVehicleData>(step)) return Steal();
  if (Is<MissionMemeCardData>(step) && FetchCard()) return;
  // Everything below may read _lastTarget, which is set whenever this lets him pass.
  if (!AskTheWay()) return;
  if (Is<MissionCinematicData>(step)) return Use();
  if (Is<MissionMemeCardData>(step)) return Travel();
  if (auto* food = dynamic_cast<const MissionFoodData*>(&step)) return BuyFood(*food);
  if (Is<MissionCheckpointsData>(step)) return Travel(By::CarThrough);
  if (Is<MissionKitchenEnterData, MissionKitchenData>(step)) return MakePizzas();
  // A trigger at about his own height is run through without stopping. One 3 m or more above his
  // feet is left to the last line.
  if (Is<MissionPlayerTriggerData>(step) && _lastTarget->Position().y < Feet().y + 3)
    return Travel(By::AnyMeansThrough);
  step.character != MissionCharacterId::None ? Meet(step) : Travel();
}

// True once he knows where to go. The way that has ended a few steps before its target he does not ask for again.
bool Follower::AskTheWay() {
  if (way.Target()) _lastTarget = way.Target();
  // A remembered target will do between 0.7 m from his feet and 25 m from the driver's position:
  // at 12 m he just goes on without a line, while at 0.5 m or 40 m he asks again.
  if (way.Target() ||
      (_lastTarget && _lastTarget->IsActive() && Vec3::Distance(_lastTarget->Position(), Feet()) > 0.7f &&
       Vec3::Distance(_lastTarget->Position(), driver.Position()) < 25)) {
    return true;
  }
  _doing = "looking for the way";
  way.LetGo();
  // He asks once in two seconds at most. Until then an old target is good enough to go on with.
  if (Now() < _nextAsking) return bool(_lastTarget);
  _nextAsking = Now() + 2;
  _run.Seconds(0.7);
  if (!way.Target() && TheUi().FindElement("ShowWay")) TryTap("Goal");
  // False even after a tap: the next Act sees whether a target has come of it.
  return false;
}

void Follower::Travel(By means) {
  // CarThrough insists on a car and doesn't stop, AnyMeans stops at the target, and
  // AnyMeansThrough does neither.
  bool needsCar = means == By::CarThrough, stops = means == By::AnyMeans;
  Wayfinder::Path path = way.Target() ? way.Way() : way.WayTo(_lastTarget->Position());
  float left = Wayfinder::LengthOf(path);
  _doing = fmt::format("{:.0f} m from {}", left, _lastTarget->name);
  if (!driver.Vehicle()) {
    // Without a car to be had he walks, however far it is.
    if ((needsCar || left > kWorthADrive) && GetACar()) return;
  } else if (way.TimesStuck() > 4 ||
             (stops && (left < kLastSteps || (left < kWorthADrive - 20 && !way.StaysOnStreet(path, 22))))) {
    return LeaveCar();
  }
  WalkOrDrive(path, stops ? 0 : kCruise);
}

void Follower::WalkOrDrive(const Wayfinder::Path& path, float kmhAtEnd) {
  // The speed at the end matters in a car alone.
  driver.Vehicle() ? way.DriveAlong(path, kCruise, kmhAtEnd) : way.WalkAlong(path);
}

// The sign over her head shows from further off than the line's end.
void Follower::Meet(const AbstractMissionData& step) {
  Vec3 at = Context().CharacterController.GetCharacter(step.character).GetPosition();
  // Both must be near, the target and the character herself, because she may stand apart from
  // where the line ends. Until then he follows the line.
  bool isThere =
      Vec3::Distance(_lastTarget->Position(), Feet()) < kLastSteps && Vec3::Distance(at, Feet()) < 30;
  if (driver.Vehicle() || !isThere) return Travel();
  _doing = "walking up to talk";
  if (Vec3::Distance(at, Feet()) > 2.5f) return way.WalkAlong(way.WayTo(at));
  way.LetGo();
  AimAt(at + Vec3::Up() * 1.5f, 0.5);
}

// At the line's end he sees a bed or a telescope, and looks at it until its button shows.
void Follower::Use() {
  const Vec3 end = _lastTarget->Position();
  // The button is tapped in a later Act than the one that made it show: the looking below ends
  // without a tap.
  if (Vec3::Distance(end, Feet()) < 4 &&
      TheUi().FindElement("Use")) {  // and not that of a wardrobe on his way
    way.LetGo();
    return void(TryTap("Use"));
  }
  if (driver.Vehicle() || Vec3::Distance(end, Feet()) > 2.2f) return Travel();
  _doing = "looking for the button";
  way.LetGo();
  // Takes lists of different component types, which is why it is generic.
  auto lookAt = [&](const auto& things, float height) {
    for (const engine::Component* thing : things) {
      Vec3 at = thing->GetNode().Position();
      if (Vec3::Distance(at, end) > 4) continue;
      // A different height at each try, for a bed between 0.2 and 0.6 m, so that a look that
      // missed the button isn't repeated exactly.
      AimAt(at + Vec3::Up() * (height - _random.Range(0.0f, 0.4f)), 1);
      if (!TheUi().FindElement("Use")) WalkTo({at.x, at.z}, 0.3);
    }
  };
  lookAt(scene::GameObjects::GetSceneObjects<BedSleepSpot>(), 0.6f);
  lookAt(scene::GameObjects::GetSceneObjects<ui::CityScannerScreen>(), 0);
}

void Follower::BuyFood(const MissionFoodData& step) {
  const std::string button = FoodButton(step);
  // Once the button shows he stays where he is, even if the target is more than 2.5 m away.
  if (driver.Vehicle() ||
      (!TheUi().FindElement(button) && Vec3::Distance(_lastTarget->Position(), Feet()) > 2.5f))
    return Travel();
  way.LetGo();
  if (!TheUi().FindElement(button)) {
    _doing = "looking for the stand's wares";
    // The result is used unchecked, so the city must have a food stand.
    const world::Place& stand = *City().Nearest(world::PlaceKind::FoodStand, Feet());
    return void(AimAt(stand.position + Vec3::Up(), 1));
  }
  _doing = "buying food";
  // Each button belongs to what the one before it opens, so the order is fixed, with a pause for
  // the next to appear.
  for (const std::string& next : {button, std::string("Buy"), std::string("Great"), std::string("Close")}) {
    _run.Tap(next);
    _run.Seconds(0.7);
  }
}

// Somewhere in the circle on his map, with its ray; no line leads to it.
bool Follower::FetchCard() {
  if (driver.Vehicle()) return false;
  for (auto* card : scene::GameObjects::GetSceneObjects<world::MemeCardInteraction>()) {
    const Vec3 at = card->GetNode().Position(), middle = at + Vec3::Up() * 1.1f;
    // The height is compared on its own, so that a card on another floor isn't taken for one
    // nearby.
    if (!card->IsActive() || Vec3::Distance(at, Feet()) > 20 || std::fabs(at.y - Feet().y) > 3) continue;
    _doing = "fetching a card";
    if (Vec3::Distance(at, Feet()) > 2) {
      way.WalkAlong(way.WayTo(at));
      return true;
    }
    way.LetGo();
    if (TheUi().FindElement("Use")) return TryTap("Use"), true;
    // Looking at the card brings up its button, which the next Act taps.
    AimAt(middle, 1);
    return true;
  }
  return false;
}

void Follower::MakePizzas() {
  // Once the job has begun, Pursue handles it before it gets here.
  if (driver.Vehicle() || Vec3::Distance(_lastTarget->Position(), Feet()) > 2) return Travel();
  _doing = "going into the kitchen";
  way.LetGo();
  _cook.BeginWork();
}

void Follower::Steal() {
  auto cars = Context().VehiclesController.GetVehicles();
  // Vehicles that can be released are no longer part of the theft. With none left there is nothing
  // to do but wait.
  std::erase_if(cars, [](const auto& car) { return car->CanRelease(); });
  if (cars.empty()) return way.LetGo();
  Node& loot = *cars.back()->ConcreteUnit()->Transform();
  // Sitting in some other car doesn't count as having the loot.
  const bool hasIt = Player().IsPlayerVehicle(&loot) && driver.Vehicle();
  // Within 25 m AskTheWay would still accept the old target and send him back to the car he sits
  // in.
  if (std::exchange(_hasLoot, hasIt) != hasIt) _lastTarget.Clear();  // it was the loot itself
  if (hasIt && Player().IsWanted()) return Flee();                   // as his goal says
  if (!AskTheWay()) return;
  if (!hasIt) {
    // Within 27 m and on foot he goes straight to the car; from further off, or from another car,
    // he follows the way first.
    bool isNear = !driver.Vehicle() && Vec3::Distance(loot.Position(), Feet()) < kLastSteps + 5;
    return isNear ? Board(loot) : Travel();
  }
  _doing = "bringing the loot";
  // Not by Travel, which can make him get out 22 m before the target: here the car itself has to
  // arrive. Height is left out of the distance.
  if ((_lastTarget->Position() - driver.Position()).Flat().Length() > 3.5f) return WalkOrDrive(way.Way());
  driver.Stop(2);  // here, and not at the kerb further on
  LeaveCar();
}

void Follower::Work(const char* vehicle) {
  const minigames::MiniGameMachine& jobs = *Game().MiniGameMachine;
  if (jobs.HunterState.IsOrder() && Fight()) return;
  // Only here: an accepted call would keep him in the job when his goal is another.
  if (Answer("AcceptCall")) return;
  if (!driver.Vehicle()) {
    // With no such car near he goes on below and travels to where the goal points.
    if (Node* car = FreeCarWithin(35, vehicle)) return Board(*car);
  }
  // No job is running yet, so he is still on his way to one.
  if (jobs.ExplorationState.IsActive()) {
    if (AskTheWay()) Travel();
    return;
  }
  // A taxi without an order has no line to follow, so he looks for the nearest waiting passenger
  // himself.
  std::optional<Vec3> fare = jobs.TaxiState.IsSearching() ? NearestFare(driver.Position()) : std::nullopt;
  Wayfinder::Path path = fare ? way.WayTo(*fare) : way.Way();
  // Close by only the ring shows where to stop.
  if (way.Target()) _lastTarget = way.Target();
  bool hasOrder = jobs.TaxiState.IsOrder() || jobs.AmbulanceState.IsOrder();
  // With an order but no line, the last target within 10 m stands in for it.
  if (path.empty() && hasOrder && _lastTarget &&
      Vec3::Distance(_lastTarget->Position(), driver.Position()) < 10)
    path = way.WayTo(_lastTarget->Position());
  _doing = fmt::format("working, {:.0f} m to go", Wayfinder::LengthOf(path));
  // A waiting passenger is near enough at 4.5 m, any other stop at 2.5 m. Beyond that he keeps
  // going.
  if (!path.empty() && (path.back() - driver.Position()).Flat().Length() > (fare ? 4.5f : 2.5f))
    return WalkOrDrive(path);
  if (driver.Vehicle()) driver.Stop(1);
  // No path at all means that he doesn't know where to go, unlike an arrival, where he just stands
  // and waits.
  if (path.empty()) AskTheWay();
  way.LetGo();
}

bool Follower::Sees(Vec3 point, float distance) const {
  // The distance is measured from his feet, but the line of sight starts at the player's position.
  // The view is tested for points in range alone.
  return Vec3::Distance(point, Feet()) < distance &&
         !scene::View::IsViewBlocked(Player().GetPosition(), point,
                                     core::TagsLayers::GetEyeContactObstaclesLayers());
}

}  // namespace game::test
