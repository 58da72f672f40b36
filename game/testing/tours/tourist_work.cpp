// The tourist's jobs and races.

#include "game/core/base/enums.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/jobs/collector/collector_handler.h"
#include "game/minigames/mini_game_machine.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/jobs/binman.h"
#include "game/testing/jobs/cook.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/testing/vehicles/racer.h"
#include "game/world/city/city.h"

namespace game::test::tours {
namespace {

using minigames::RaceSessionPhase;

// Asks the running game afresh at each call, so no state of an earlier game is kept. A game has to
// be running.
const minigames::MiniGameMachine& Jobs() { return *RunningGame()->MiniGameMachine; }

// The vehicle of the job that he has; empty without one.
std::string JobVehicle() {
  // The names serve twice: DriveForPay compares them with the text of a rank, and with "units/"
  // before them they name the vehicle, as in "units/taxi".
  return Jobs().TaxiState.IsActive()        ? "taxi"
         : Jobs().AmbulanceState.IsActive() ? "ambulance"
         : Jobs().HunterState.IsActive()    ? "police_car"
                                            : "";
}

// Their vehicles. A newcomer may only drive a taxi.
std::vector<std::string> OpenJobs() {
  using Feature = core::ProfileLevelingUnlockableFeature;
  const profile::ProfileLevelingProvider& levels = *RunningGame()->ProviderContainer->ProfileLevelingProvider;
  // With the taxi in it from the start, the list is never empty and there is always something to
  // draw.
  std::vector<std::string> open{"taxi"};
  if (levels.FeatureUnlocked(Feature::ActivityAmbulance)) open.emplace_back("ambulance");
  if (levels.FeatureUnlocked(Feature::ActivityHunter)) open.emplace_back("police_car");
  return open;
}

}  // namespace

// A job without an order gives false here, though JobVehicle still names its vehicle.
bool Tourist::HasAnOrder() const {
  return Jobs().TaxiState.IsOrder() || Jobs().AmbulanceState.IsOrder() || Jobs().HunterState.IsOrder();
}

void Tourist::DriveForPay() {
  // With a job already on, the whole search for a vehicle is skipped and he simply drives on.
  if (JobVehicle().empty()) {
    const std::string wanted = _hands.Any(OpenJobs());
    std::vector<const world::Place*> ranks = City().FindAll(world::PlaceKind::ParkedVehicles);
    // Only ranks of the drawn job remain, so that the choice below cannot lead him to another
    // job's vehicles.
    std::erase_if(ranks, [&](const world::Place* rank) { return rank->what != wanted; });
    auto distance = [&](const world::Place* rank) {
      return Vec3::Distance(rank->position, driver.Position());
    };
    const bool goesFar = _hands.random.Chance(0.2f);  // there may be no vehicle left at the next rank
    // One time in five any rank will do, otherwise the nearest one.
    const world::Place* rank = goesFar ? _hands.Any(ranks) : *std::ranges::min_element(ranks, {}, distance);
    if (!GoTo(rank->position, 8)) return;
    _hands.run.Seconds(1);
    engine::Node* vehicle = FreeCarWithin(35, "units/" + wanted);
    if (!vehicle || !Take(*vehicle)) return;
    _hands.run.Seconds(6);  // a job begins no sooner after the last
  }
  while (!JobVehicle().empty() && GoOnDriving()) {
  }
}

// One step of a job, repeated by DriveForPay and FinishOrder. False means that he has given up his
// car; the callers then stop.
bool Tourist::GoOnDriving() {
  // A screen comes first and uses up the step, so the state of the job is read afresh before he
  // drives.
  if (AnswerScreen()) return true;
  if (!HasControl()) FindBack();
  // Six times stuck is still borne; at the seventh he leaves the car. The comma runs LeaveCar and
  // then returns false.
  if (driver.Vehicle() && way.TimesStuck() > 6) return LeaveCar(), false;
  Work(("units/" + JobVehicle()).c_str());
  return true;
}

// Stops when the order is done, while the job itself may go on; DriveForPay, by contrast, drives
// until the job is over.
void Tourist::FinishOrder() {
  while (HasAnOrder() && GoOnDriving()) {
  }
}

void Tourist::CollectStars() {
  if (!Jobs().CollectorState.IsActive()) {
    const Vec3 booth = City().Find("event_attractor").position;
    // He stands 2.5 in front of the booth and then looks at a point 1.5 above its foot, which has
    // to be done before "Start" can be tapped.
    if (!GoTo(booth + Vec3(0, 0, -2.5f), 1)) return;
    AimAt(booth + Vec3::Up() * 1.5f, 1);
    _hands.run.Seconds(1);
    if (!_hands.Tap("Start")) return;
    // Time for the job to begin. If it has not begun by then, the loop below is passed over.
    _hands.run.Seconds(3);
  }
  while (Jobs().CollectorState.IsActive()) {
    auto* field = scene::GameObjects::GetSceneObject<minigames::CollectorMap>();
    // Without a map the list is empty, which leads to the same waiting branch as a map with no
    // stars left.
    auto stars = field ? field->GetNode().GetBelow<minigames::CollectorCollectible>(false)
                       : std::vector<minigames::CollectorCollectible*>();
    // Also covers a lost vehicle and a screen in the way: he taps onwards, waits a second and
    // looks again.
    if (stars.empty() || !driver.Vehicle() || !HasControl()) {
      _hands.TapWayOn();
      _hands.run.Seconds(1);
      continue;
    }
    // A random star, not the nearest, so his routes differ. Its height is dropped, for the path is
    // flat.
    const Vec3 star = _hands.Any(stars)->GetNode().Position();
    driver.Follow({{star.x, star.z}}, 50, 8, 2);
  }
}

void Tourist::BakePizzas() {
  if (!Jobs().KitchenState.IsActive() && !GoTo(City().Find("door_pizzeria").position, 1)) return;
  if (!IsOnFoot()) return;
  Cook cook(_hands.run);
  // The state is asked for again, since it may have changed on the way to the door. BeginWork is
  // for a kitchen that is not yet at work.
  if (!Jobs().KitchenState.IsActive() && !cook.BeginWork()) return;
  while (cook.MakePizza()) _hands.run.Tap("Continue");
  cook.WalkOut();
}

void Tourist::Recycle() {
  const Vec3 place = _hands.Any(City().FindAll(world::PlaceKind::Dumpster))->position;
  if (!GoTo(place, 4)) return;
  Binman binman(_hands.run);
  // The marked place and the dumpster are separate things, matched by distance: the first active
  // one within 5 of the place is his.
  for (const auto& dumpster : binman.system.DumpstersHandler.Dumpsters()) {
    if (Vec3::Distance(dumpster->Position(), place) > 5 || !dumpster->IsActive()) continue;
    // The pieces go in before the press, and there is at least one of them.
    for (int pieces = _hands.random.Range(1, 4); pieces > 0; --pieces) binman.BringOnePiece(*dumpster);
    if (_hands.random.Chance(0.3f)) binman.ClimbInto(*dumpster);
    binman.Press(*dumpster);
    // Leaves the loop as well, so one visit serves one dumpster.
    return _hands.Wait(0, 6);
  }
}

void Tourist::Race() {
  Racer racer(_hands.run, *this);
  if (!Jobs().RacesState.IsActive()) {
    const Vec3 ring = _hands.Any(City().FindAll(world::PlaceKind::RaceMeeting))->position;
    if (!GoTo(ring, 9)) return;
    WalkTo({ring.x, ring.z - 9}, 4, 1);  // the ring does not greet one who stands in it
    // Walks from outside to within 0.7 of the middle, height left aside. It also ends when the
    // races open or he is no longer on foot.
    while (!Jobs().RacesState.IsActive() && IsOnFoot() && (ring - Feet()).Flat().Length() > 0.7f)
      way.WalkAlong(way.WayTo(ring));
    way.LetGo();
    _hands.run.Seconds(1);
  }
  while (Jobs().RacesState.IsActive()) {
    // He races only in the racing phase and with control; anything else is left to one step of
    // RaceMenu, and the phase is looked at again after a wait.
    if (racer.Races().Phase() == RaceSessionPhase::Racing && HasControl()) {
      racer.Race(_hands.random.Range(80.0f, 150.0f));
    } else {
      RaceMenu();
    }
    _hands.Wait(0.2f, 1);
  }
}

// Takes one step per call and knows each screen by a button of its own. A track or a vehicle is
// tapped before the button that confirms it.
void Tourist::RaceMenu() {
  if (Reaches("ChooseVehicle")) {
    _hands.TapAny("RaceTrackItem");
    _hands.Tap("ChooseVehicle");
  } else if (Reaches("StartRace")) {
    _hands.TapAny("RaceVehicleItem");
    _hands.Tap("StartRace");
  } else if (Reaches("Retry")) {
    // Three of the six entries are "NextTrack", which favours going on over repeating, changing or
    // leaving.
    _hands.Tap(_hands.Any(
        std::array{"NextTrack", "NextTrack", "NextTrack", "Retry", "ChangeVehicle", "CloseRaces"}));
  } else if (IsPaused()) {
    _hands.TapWayOn();
  }
}

}  // namespace game::test::tours
