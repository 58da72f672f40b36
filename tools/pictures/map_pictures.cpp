// Pictures of the maps and of what leads the player, for those who build them.
//
//   map_pictures FOLDER [WIDTH HEIGHT [LANGUAGE]]

#include <cstdio>

#include "engine/content/content.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/map/mini_map_module.h"
#include "game/map/radar/radar_map_view.h"
#include "game/map/targets/map_entity.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/driver.h"
#include "game/testing/story/story_player.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "tools/pictures/screens.h"

// Plays one run of the game through a fixed row of scenes and keeps a picture after each: on foot
// with a search area, beside a parked car, at the wheel, among called vehicles, and last in the
// full map. State carries over from shot to shot, so the hour, targets, destination and place that
// one step sets hold until a later step changes them. The order of the steps therefore decides
// what each picture shows. If the player cannot get into or out of the car, the run ends with 1.
constexpr float kNoon = 0.25f, kNight = 0.75f;  // of a day that begins at sunrise

int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& run = screens.run;
  game::test::WithoutStory withoutStory;
  game::test::Walker walker(run);
  auto shoot = [&](const char* name) { screens.Keep(name, 1.5); };
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;
  map::MiniMapModule& module = *game.MiniMapModule;
  auto& radar = *scene::GameObjects::GetSceneObject<map::RadarMapController>();
  // Nothing is shot before the radar's tiles have loaded, or the first maps could come out with
  // gaps.
  run.WaitFor("the tiles", [&] { return !radar.AreTilesLoading(); });

  walker.PutAt({-48, 0, 2}, 80);
  engine::Node& officer = engine::Node::Create("officer");
  officer.SetPosition({0, 0, 60});
  map::AddMapEntity(officer, "map/icons/police").SetVisible(true);
  engine::Node& hideout = engine::Node::Create("hideout");
  hideout.SetPosition({0, 0, -8});
  auto targets = std::make_shared<map::TargetList>("pictures");
  targets->AddTarget(&hideout, {.MarkerType = map::MapMarkerType::Searching, .Radius = 18, .Line = true});
  module.Navigator().Navigate(targets);
  game.DayNightCycleHandler->SetDayPercent(kNoon);
  shoot("search_day");
  game.DayNightCycleHandler->SetDayPercent(kNight);
  shoot("search_night");
  module.SetGpsDestination({0, 0, 0});
  game.DayNightCycleHandler->SetDayPercent(kNight);
  shoot("destination_night");
  game.DayNightCycleHandler->SetDayPercent(kNoon);
  module.SetGpsDestination({900, 0, -1130});
  shoot("far");

  game::test::Driver driver(run, walker);
  // A fresh list rather than a further target in the old one, so the hideout is not among the
  // targets of the next picture.
  targets = std::make_shared<map::TargetList>("a car");
  targets->AddTarget(&driver.Park("units/pico", {-38, 0, 3}, 30), map::TargetOptions());
  module.Navigator().Navigate(targets);
  shoot("outline");
  engine::Node& car = driver.Park("units/marlin", {-30, 0, 3}, 90);
  // The comma throws away what fputs returns and makes 1 the exit code.
  if (!driver.GetIn(car)) return std::fputs("Nobody got into the car.\n", stderr), 1;
  module.SetGpsDestination({-300, 0, 0});
  shoot("behind_the_car");
  if (!driver.GetOut()) return std::fputs("Nobody got out of the car.\n", stderr), 1;
  walker.PutAt({-20, 0.15f, -7}, 90);
  // Forget does not wait for the vehicle, so the second after each call gives it time to come
  // before the next is called.
  for (const char* unit : {"units/wasp", "units/ironpal", "units/dragonfly", "units/pico"}) {
    game.ManualSpawnerController->TrySpawnVehicle(engine::TheContent().Find<core::UnitSettings>(unit))
        .Forget();
    run.Seconds(1);
  }
  walker.PutAt({-20, 0.15f, -7}, 270);
  shoot("called");
  // The drive had moved the destination to -300; the full map shall show the far one again.
  module.SetGpsDestination({900, 0, -1130});

  run.Tap("MiniMap");
  radar.fullMap->ZoomRequestedEvent(10);
  run.Tap("Group homes/Heading");
  shoot("full_near");
  radar.fullMap->ZoomRequestedEvent(-10);
  radar.fullMap->PanRequestedEvent({-150, 270});
  run.Tap("PlacesTab");
  shoot("full_far");
}
