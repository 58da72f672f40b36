// Records what a player hears in the city, for those who mix it or can't listen:
//
//   sound_scenes FOLDER [walk | drive | fight | chase | flight | boat | swim | screens |
//                        errands | seats | taxi]...
//
// Leaves a .wav file for each scene. The .txt file beside it says who sounded when, how loud and how high; what is
// printed, what he was doing.

#include <fmt/core.h>

#include <filesystem>
#include <optional>

#include "engine/audio/audio.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/jobs/job_shift.h"
#include "game/testing/vehicles/pilot.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/wanted/pursuit_fixture.h"

namespace {

using engine::Node;
using engine::Vec3;
using wanted::test::Pursuit;

double start = 0;  // of the recording

void Record(const std::string& file) {
  engine::TheAudio().RecordTo(file);
  start = engine::TheClock().UnscaledTime();
}
void Note(const char* what) {
  fmt::print("  {:5.1f} s  {}\n", engine::TheClock().UnscaledTime() - start, what);
}

struct Scene : Pursuit {
  explicit Scene(const std::string& file, bool emptyStreets = false)
      : Pursuit(nullptr, emptyStreets), driver(run, walker) {
    Record(file);
  }
  void Board(const char* unit, Vec3 at, float yaw) {
    Node& vehicle = driver.Park(unit, at, yaw);
    run.Seconds(1);
    driver.PutBeside(vehicle);
    Note("gets in");
    if (!driver.GetIn(vehicle)) fmt::print("{}\n", driver.Where());
  }
  void GetOut() {
    Note("gets out");
    driver.GetOut();
    run.Seconds(4);
  }
  game::test::Driver driver;
};

void Walk(Scene& scene) {
  scene.PutAt({-90, 6}, 90);
  Note("stands");
  scene.run.Seconds(5);
  Note("walks");
  scene.walker.WalkTo({-50, 6});
  Note("jumps");
  scene.walker.Jump();
  scene.run.Seconds(2);
  Note("strikes");
  scene.walker.Fire(1);
  Note("walks on the beach");
  scene.PutAt({-150, 40}, 270);
  scene.walker.WalkTo({-215, 40});
  scene.run.Seconds(5);
}

void Drive(Scene& scene) {
  scene.Board("units/marlin", {-90, 0, -2}, 90);
  scene.run.Seconds(3);
  Note("drives");
  scene.driver.DriveTo({-20, -2}, 40);
  scene.driver.DriveTo({60, -2}, 110);
  Note("nitro");
  scene.driver.Hold("Nitro");
  scene.run.Seconds(3);
  scene.driver.Hold(nullptr);
  Note("stops");
  scene.driver.Stop();
  Note("horn");
  scene.run.Tap("Horn");
  scene.run.Seconds(2);
  Note("next station");
  scene.run.Tap("Radio");
  scene.run.Seconds(10);
  scene.GetOut();
}

void Fight(Scene& scene) {
  scene.PutAt({-90, 4}, 90);
  for (auto [weapon, rounds] : {std::pair("pistol", "ammo_light"),
                                {"rifle", "ammo_heavy"},
                                {"shotgun", "ammo_shotgun"},
                                {"smg", "ammo_light"}}) {
    Note(weapon);
    scene.Arm(weapon, rounds, 200);
    scene.walker.Fire(1.5);
    scene.run.Tap("Reload");
    scene.run.Seconds(3);
  }
  Note("two stars");
  scene.SetStars(2);
  scene.run.Seconds(12);
  scene.walker.Fire(3);
  scene.run.Seconds(12);
}

void Chase(Scene& scene) {
  scene.game.DayNightCycleHandler->SetDayPercent(scene::DayNightCycleHandler::HoursToPercent(18));
  scene.NeverHarmOrArrestHim();
  scene.Board("units/marlin", {-90, 0, -2}, 90);
  Note("five stars");
  scene.SetStars(5);
  for (int round = 0; round < 3; ++round) {
    scene.driver.Follow({{80, -2}, {90, 80}, {-80, 82}, {-122, 60}, {-110, -2}}, 90, 30);
    Note("once round");
  }
  Note("escapes");
  scene.game.Machine->Vanish(true);
  scene.run.Seconds(15);
  scene.GetOut();
}

void Flight(Scene& scene) {
  game::test::Pilot pilot(scene.run, scene.driver);
  for (const char* unit : {"units/pelican", "units/dragonfly"}) {
    Note(unit);
    scene.Board(unit, {-146, 0.1f, 264}, 0);
    scene.run.Seconds(2);
    Note("flies");
    pilot.Follow({{-170, 40, 450}, {-320, 50, 400}, {-146, 30, 60}, {-146, 22, 160}}, 110, 40);
    Note("lands");
    pilot.Land({-143, 0, 230});
    scene.GetOut();
  }
}

void Boat(Scene& scene) {
  scene.walker.PutAt({-300, -2, -150}, 0);
  scene.Board("units/gull", {-305, -1, -150}, 0);
  scene.run.Seconds(3);
  Note("drives");
  scene.driver.Follow({{-305, -70}, {-330, 40}, {-305, 100}}, 80, 20, 12);
  scene.GetOut();
}

void Swim(Scene& scene) {
  Note("falls into the sea");
  scene.walker.PutAt({-260, 15, 20}, 90);
  scene.run.Seconds(6);
  Note("swims");
  scene.walker.Push({0, 1});
  scene.run.Seconds(10);
  scene.walker.LetGo();
  scene.run.Seconds(4);
}

void Screens(Scene& scene) {
  for (const char* button :
       {"Phone", "AppAmmo", "PhoneHome", "AppMap", "CloseMap", "AppSettings", "Settings/Close", "PhoneOff"}) {
    Note(button);
    scene.run.Tap(button);
    scene.run.Seconds(1.5);
  }
}

// What a player presses all day: each should answer.
void Errands(Scene& scene) {
  auto tap = [&](const char* button, double seconds = 2) {
    Note(button);
    scene.run.Tap(button);
    scene.run.Seconds(seconds);
  };
  scene.Give("money", 5000);
  scene.Give("ammo_grenades", 3);
  scene.Arm("grenade", "ammo_grenades", 2);
  Note("throws");
  scene.walker.Fire(0.3);
  scene.run.Seconds(6);
  scene.Arm("pistol", "ammo_light", 24);
  tap("Aim");
  tap("Aim");
  Note("fires until it is empty");
  for (int shot = 0; shot < 200; ++shot) scene.walker.Fire(), scene.run.Seconds(0.2);
  Note("fires without a round");
  scene.walker.Fire(0.3);
  scene.run.Seconds(2);
  for (const char* button :
       {"Crouch", "Crouch", "Jump", "NextWeapon", "Phone", "AppAmmo", "BuyAmmo", "PhoneOff"})
    tap(button);
  scene.Board("units/police_car", {-90, 0, -2}, 90);
  scene.run.Seconds(2);
  for (const char* button : {"Siren", "Siren", "Camera", "Camera", "Camera", "Reset", "Radio"}) tap(button);
  Note("is repaired");
  scene::IDamage& damage = *scene.player.GetCurrentVehicle()->GetDamageSystem();
  damage.DoDamage(100, nullptr, false);
  damage.ResetHealth();
  scene.run.Seconds(2);
  scene.GetOut();
}

// One of each kind that has a door, a saddle or a start of its own.
void Seats(Scene& scene) {
  float z = 180;
  for (const char* unit : {"units/pico", "units/scooter", "units/skimmer", "units/mule", "units/dragonfly",
                           "units/pelican", "units/ironpal"}) {
    Note(unit);
    scene.Board(unit, {-146, 0.1f, z += 30}, 0);
    scene.run.Seconds(2);
    scene.GetOut();
  }
}

void Taxi(const std::string& file) {
  engine::test::GameRun run;
  game::test::JobShift shift(run);
  Record(file);
  shift.Take("units/taxi");
  Note("an order");
  run.WaitForElement("OrderCard");
  run.Seconds(5);
  Note("arrives");
  shift.Appear(shift.jobs.TaxiState.Order()->Destination.Transform->Position());
  run.WaitForElement("Continue");
  run.Seconds(5);
  Note("goes on");
  run.Tap("Continue");
  run.Seconds(5);
}

}  // namespace

int main(int count, char** words) {
  const std::pair<std::string, void (*)(Scene&)> scenes[] = {
      {"walk", Walk}, {"drive", Drive}, {"fight", Fight},     {"chase", Chase},     {"flight", Flight},
      {"boat", Boat}, {"swim", Swim},   {"screens", Screens}, {"errands", Errands}, {"seats", Seats}};
  if (count < 2) return fmt::print(stderr, "sound_scenes FOLDER [SCENE]...\n"), 2;
  const std::filesystem::path folder = words[1];
  std::filesystem::create_directories(folder);
  auto isWanted = [&](const std::string& name) {
    return count == 2 || std::find(words + 2, words + count, name) != words + count;
  };
  for (auto& [name, play] : scenes) {
    if (!isWanted(name)) continue;
    fmt::print("{}\n", name);
    Scene scene(folder / (name + ".wav"));
    play(scene);
  }
  if (isWanted("taxi")) fmt::print("taxi\n"), Taxi(folder / "taxi.wav");
  return 0;
}
