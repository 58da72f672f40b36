// Pictures of the arcade's cabinet and its games.
//
//   arcade_pictures FOLDER [WIDTH HEIGHT [LANGUAGE]]

#include "game/core/start/provider_container.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/machines/arcade/arcade_screen.h"
#include "game/machines/arcade/arcade_screen_handler.h"
#include "game/machines/arcade/i_mini_game.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_ready.h"
#include "tools/pictures/screens.h"

int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& game = screens.run;
  game::test::SavedGame save;
  save.items = {{"items/money", 8250}, {"items/token", 185}};
  save.Store();
  game::test::KeepStoryAway();
  game::test::WaitForStreet(game);
  auto picture = [&] { screens.Shoot(); };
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
