// Pictures of the arcade's cabinet and its games.
//
//   arcade_pictures FOLDER [WIDTH HEIGHT]

#include <fmt/core.h>

#include "engine/render/renderer.h"
#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/arcade_screen.h"
#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/machines/arcade/i_mini_game.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/saved_game.h"
#include "game/testing/screen_languages.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_ready.h"

int main(int count, char** arguments) {
  if (count != 2 && count != 4) return fmt::print(stderr, "arcade_pictures FOLDER [WIDTH HEIGHT]\n"), 2;
  engine::test::GameRun game([&](engine::EngineOptions& options) {
    options.draws = true;
    options.width = count == 4 ? std::stoi(arguments[2]) : 1280;
    options.height = count == 4 ? std::stoi(arguments[3]) : 720;
  });
  game::test::SavedGame save;
  save.items = {{"items/money", 8250}, {"items/token", 185}};
  save.Store();
  game::test::KeepStoryAway();
  game::test::WaitForStreet(game);
  engine::TheRenderer().skipsFrames = true;
  int number = 0;
  auto picture = [&] {
    engine::TheRenderer().SavePicture(fmt::format("{}/{:02}.png", arguments[1], ++number));
    game.engine.Frames(1);
    game::test::TellFaults(game, std::to_string(number));
  };
  auto& cabinet = *scene::GamePlayHandler::Instance->Find<machines::ArcadeScreenHandler>();
  cabinet.ShowScreen(machines::ArcadeScreenData("pictures"));
  game.Seconds(6);
  picture();
  for (const char* name : {"noodle", "yard", "gull", "dodo"}) {
    game.Tap(name);
    game.Tap("Play");
    auto* screen = scene::GameObjects::GetSceneObject<machines::ArcadeScreen>();
    for (int i = 0; i < 50 * 8; ++i) {
      screen->Game()->PlayItself();
      game.engine.Frames(1);
    }
    picture();
    for (int i = 0; !screen->GetNode().FindBelow("End"); ++i) {
      if (i % 5 == 0) screen->Game()->Act();
      game.Seconds(1);
    }
    game.Seconds(1);
    picture();
    game.Tap("Leave");
  }
  game.Tap("wheel");
  game.Tap("Play");
  game.Seconds(1);
  picture();
  game.Tap("Spin");
  game.Seconds(1.2);
  picture();
  game.Seconds(3);
  picture();
}
