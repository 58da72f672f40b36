// Pictures of the dream machine, from the question mark to the vehicle.
//
//   dream_pictures FOLDER [WIDTH HEIGHT]

#include "game/machines/dreams/dream_machine_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"
#include "tools/pictures/screens.h"

int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& game = screens.run;
  game::test::SavedGame save;
  save.items = {{"items/money", 9600}, {"items/pico", 1}, {"items/wasp", 1}};
  save.Store();
  game::test::KeepStoryAway();
  game::test::Shooter player(game);
  auto picture = [&] { screens.Shoot(); };
  const world::Place& podium = *player.City().FindAll(world::PlaceKind::DreamPodium).front();
  auto step = [&](float metres) {
    player.PutAt(podium.position + engine::Vec3(-metres, 0.2f, -1), 90);
    game.Seconds(2);
    player.AimAt(podium.position + engine::Vec3(0, 1.1f, 0));
    game.Seconds(1.2);
  };
  step(9);
  picture();
  step(2.6f);
  game.Tap("Use");
  game.Seconds(3);
  picture();
  for (const char* vehicle : {"duchess", "sandhopper", "nightjar", "humbug", "kittiwake"}) {
    if (vehicle == std::string("humbug")) game.Drag("Cards", {-500, 0});
    game.Tap(std::string("Card:") + vehicle);
    game.Seconds(3);
    picture();
  }
  game.Drag("Cards", {600, 0});
  game.Seconds(1);
  game.Tap("Card:sundae");
  game.Seconds(3);
  game.Tap("Act");
  game.Seconds(1);
  picture();
  game.Tap("Yes");
  game.Seconds(3);
  picture();
  step(2.6f);
  game.Tap("Use");
  game.Seconds(3);
  picture();
  game.Tap("Act");
  game.Seconds(1);
  picture();
  game.Tap("Yes");
  game.Seconds(2);
  picture();
  step(2.6f);
  game.Tap("Use");
  game.Seconds(2);
  picture();
  game.Tap("Yes");
  game.Seconds(2);
  picture();
  game.Tap("Spawn");
  game.Seconds(6);
  picture();
}
