// How the tourist makes trouble.

#include "game/npc/brain/npc_brain.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/state/modes/game_machine.h"
#include "game/testing/tours/sight.h"
#include "game/testing/tours/tourist.h"
#include "game/vehicles/features/seats/vehicle_enterable_view.h"
#include "game/world/city/city.h"

namespace game::test::tours {
namespace {

using engine::Key;

// Gives null when no active unit is left. The node is not owned by the caller, so Shoot and Take
// put it into a Ref before any time passes.
template <class Unit>
engine::Node* Nearest(Vec3 to) {
  std::vector<Unit*> units = scene::GameObjects::GetSceneObjects<Unit>();
  // Inactive units go first, or the search could choose one that is not in play.
  std::erase_if(units, [](Unit* unit) { return !unit->IsActive(); });
  auto nearest = std::ranges::min_element(
      units, {}, [&](Unit* unit) { return Vec3::Distance(unit->GetNode().Position(), to); });
  return nearest == units.end() ? nullptr : &(*nearest)->GetNode();
}

}  // namespace

void Tourist::Shoot() {
  // In the other three cases of ten he stays as he is; if he is not walking then, the loop below
  // does not run at all.
  if (_hands.random.Chance(0.7f)) StepOut();
  while (IsWalking()) {
    for (int turns = _hands.random.Range(0, 4); turns > 0; --turns) _hands.Strike(Key::X);
    const Vec3 here = driver.Position();
    // Three times in four the search starts from a random point about him instead of from himself,
    // so that it is not the same neighbour each time. The Ref is tested again after each wait,
    // because the victim may vanish meanwhile.
    engine::Ref<engine::Node> victim = _hands.random.Chance(0.75f)
                                           ? Nearest<npc::NpcBrain>(here + _hands.random.OnSphere() * 8)
                                           : Nearest<vehicles::VehicleEnterableView>(here);
    const float reach = _hands.random.Range(1.5f, 20.0f);
    // He walks for eight seconds at most, and stops early when the victim is gone, is within
    // reach, or he sits in a vehicle. When the time runs out he fires from wherever he has got to.
    for (double end = _hands.diary.Seconds() + 8;
         victim && _hands.diary.Seconds() < end && !driver.Vehicle();) {
      if (Vec3::Distance(victim->Position(), Feet()) <= reach) break;
      way.WalkAlong(way.WayTo(victim->Position()));
    }
    way.LetGo();
    for (int bursts = _hands.random.Range(1, 6); bursts > 0 && victim; --bursts) {
      AimAt(victim->Position() + Vec3::Up(), 0.4);
      _hands.For(_hands.random.Range(0.05f, 1.0f), [&] { _hands.Hold("Fire"); });
      // Holding nothing ends the burst, and the short pause parts it from the next.
      _hands.Hold(nullptr);
      _hands.run.Seconds(0.1);
    }
  }
}

// Tries for 25 seconds: he goes on boarding until the button is within reach, then lets go of the
// walk and taps it. True means that he sits in some vehicle, not that it is the wanted one.
bool Tourist::Take(engine::Node& vehicle) {
  const engine::Ref<engine::Node> wanted = vehicle;
  for (double end = _hands.diary.Seconds() + 25;
       wanted && !driver.Vehicle() && _hands.diary.Seconds() < end;) {
    if (!Reaches("Enter")) {
      Board(*wanted);
    } else {
      way.LetGo();
      _hands.Tap("Enter");
    }
  }
  return driver.Vehicle();
}

// In whatever stands nearest, with a heavy foot and every knob tried.
void Tourist::Joyride() {
  if (!driver.Vehicle()) {
    engine::Node* vehicle = Nearest<vehicles::VehicleEnterableView>(Feet());
    if (!vehicle || !Take(*vehicle)) return;
  }
  while (driver.Vehicle()) {
    const char* pedal = _hands.random.Chance(0.85f) ? "Gas" : "Reverse";
    // The array has five places but two names; the other three are null, so often no extra button
    // is chosen.
    const char* extra = _hands.Any(std::array<const char*, 5>{"Nitro", "HandBrake"});
    const float steering = _hands.random.Chance(0.5f) ? 0 : _hands.random.Range(-1.0f, 1.0f);
    // Keys work an aircraft's lever and a vehicle's guns.
    const Key key =
        _hands.Any(std::array{Key::Up, Key::Up, Key::Up, Key::W, Key::Down, Key::R, Key::T, Key::H});
    // This press needs the release after the drive, or the key would stay down into the next round
    // beside another one.
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = key});
    _hands.For(_hands.random.Range(0.5f, 3.0f),
               [&] { driver.Pedal(pedal), driver.Hold(extra), driver.Steer(steering); });
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = key});
    // One chance in 25 per round, and a round lasts between 0.5 and 3 seconds, so a ride commonly
    // goes on for many rounds unless something else ends it.
    if (_hands.random.Chance(0.04f)) _hands.Tap("Exit");
  }
}

// Boats, aircraft, tanks and the robot have places of their own.
void Tourist::TakeSomethingRare() {
  std::vector<const world::Place*> places = City().FindAll(world::PlaceKind::ParkedVehicles);
  // Places are told apart by the end of their text: "police_car", the rank that DriveForPay looks
  // for, ends with "car" and drops out.
  std::erase_if(places, [](const world::Place* place) {
    return place->what.ends_with("car") || place->what.ends_with("park");
  });
  // Whether he arrived is not asked; Joyride takes the nearest vehicle from wherever he stands.
  GoTo(_hands.Any(places)->position, 7);
  Joyride();
}

// Gives up as soon as a screen takes control from him, even if he is still wanted.
void Tourist::RunFromThePolice() {
  while (RunningGame()->Machine->WantedState.IsActive() && HasControl()) Flee();
}

// Unlike the flight above, this waits on through screens too, looking once a second whether he is
// still wanted.
void Tourist::StandStill() {
  while (RunningGame()->Machine->WantedState.IsActive()) _hands.run.Seconds(1);
}

}  // namespace game::test::tours
