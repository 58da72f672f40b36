// Pictures of spots on the map, as the player sees them who stands there.
//
//   spot_pictures FOLDER X,Z,YAW ...

#include <fmt/core.h>

#include <sstream>

#include "engine/render/renderer.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"

int main(int count, char** arguments) {
  if (count < 3) return fmt::print(stderr, "spot_pictures FOLDER X,Z,YAW ...\n"), 2;
  engine::test::GameRun game([](engine::EngineOptions& options) {
    options.draws = true;
    options.width = 960, options.height = 540;
  });
  game::test::KeepStoryAway();
  game::test::Shooter player(game);
  engine::TheRenderer().skipsFrames = true;
  for (int i = 2; i < count; ++i) {
    float x = 0, z = 0, yaw = 0;
    char comma = 0;
    std::istringstream(arguments[i]) >> x >> comma >> z >> comma >> yaw;
    player.PutAt({x, player.City().GroundHeight({x, z}) + 0.1f, z}, yaw);
    game.Seconds(2);
    engine::TheRenderer().SavePicture(fmt::format("{}/{:02}.png", arguments[1], i - 1));
    game.engine.Frames(1);
  }
}
