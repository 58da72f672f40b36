// Plays missions and takes a picture whenever there is something to see.
//
//   story_pictures FOLDER FIRST [LAST [HOUR]]   the missions' numbers, from 1; the hour (0 to 24) at which all of it plays

#include <cstdio>

#include "engine/engine.h"
#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "game/player/player_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

int main(int count, char** arguments) {
  if (count < 3) return std::puts("story_pictures FOLDER FIRST [LAST [HOUR]]"), 2;
  std::string folder = arguments[1];
  int first = std::atoi(arguments[2]), last = count > 3 ? std::atoi(arguments[3]) : first;

  engine::test::GameRun run([](engine::EngineOptions& options) {
    options.draws = true;
    options.quality = 1;
    options.width = 960;
    options.height = 540;
  });
  game::test::KeepStreetsEmpty();
  game::test::SavedGame::Rich().Store();
  game::test::StoryPlayer::BeginAt(first - 1);
  game::test::StoryPlayer player(run);
  player.Player().SetImmortal(true);
  engine::TheRenderer().skipsFrames = true;
  player.onSight = [&](const std::string& what) {
    if (count > 4) {
      float hour = float(std::atof(arguments[4])) - 7;  // its day begins at 7
      scene::GamePlayHandler::Instance->DayNightCycleHandler->SetDayPercent(
          scene::DayNightCycleHandler::HoursToPercent(hour < 0 ? hour + 24 : hour));
    }
    run.engine.Frames(2);
    engine::TheRenderer().SavePicture(folder + "/" + what + ".png");
    run.engine.Frames(1);
  };
  for (int mission = first; mission <= last; ++mission) player.PlayMission();
  if (player.driver.Vehicle()) player.driver.GetOut();
  player.PutAt({-178, 0.15f, -50}, 270);
  player.onSight("pier");
}
