// Pictures of things to use, as the player sees them.
//
//   thing_pictures FOLDER NAME[,METRES[,use]] ...      from so far before it; "use" presses the hand or the button
//
// The name "locked" shows the ambulances, whose job is locked.

#include <fmt/core.h>

#include <algorithm>
#include <sstream>

#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/testing/saved_game.h"
#include "game/testing/shooter.h"
#include "game/testing/story/story_player.h"
#include "game/world/city/city.h"

namespace {

using engine::Node;
using engine::Vec3;

Node* FindThing(const std::string& name) {
  for (auto& root : scene::GamePlayHandler::Instance->GetNode().GetScene().Roots()) {
    if (root->name == "Things") return root->FindBelow(name);
  }
  return nullptr;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return fmt::print(stderr, "thing_pictures FOLDER NAME[,METRES[,use]] ...\n"), 2;
  engine::test::GameRun game([](engine::EngineOptions& options) {
    options.draws = true;
    options.width = 960, options.height = 540;
  });
  if (std::any_of(arguments + 2, arguments + count,
                  [](std::string_view name) { return name.starts_with("locked"); }))
    game::test::SavedGame{.level = 1}.Store();
  game::test::KeepStoryAway();
  game::test::Shooter player(game);
  engine::TheRenderer().skipsFrames = true;
  for (int i = 2; i < count; ++i) {
    std::istringstream words(arguments[i]);
    std::string name, metres = "2", use;
    for (std::string* word : {&name, &metres, &use}) std::getline(words, *word, ',');

    engine::Pose site;
    if (name == "locked") {
      site = {player.City().Find("parked_ambulances").position, engine::Quat::Yaw(200)};
    } else if (Node* thing = FindThing(name)) {
      site = {thing->Position(), thing->Parent()->Rotation()};
    } else {
      return fmt::print(stderr, "There is no thing \"{}\".\n", name), 1;
    }
    player.PutAt(site.position + site.rotation * Vec3(0.3f, 0.2f, std::stof(metres)),
                 site.rotation.Euler().y + 180);
    game.Seconds(2);
    player.AimAt(site.position + Vec3::Up() * (name.starts_with("chest") ? 0.5f : 1.3f));
    game.Seconds(1.2);
    if (!use.empty()) {
      game.Tap(engine::TheUi().FindElement("Use") ? "Use" : "Interact");
      game.Seconds(1.5);
    }
    engine::TheRenderer().SavePicture(fmt::format("{}/{:02}.png", arguments[1], i - 1));
    game.engine.Frames(1);
  }
}
