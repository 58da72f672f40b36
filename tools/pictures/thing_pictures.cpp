// Pictures of things to use, as the player sees them.
//
//   thing_pictures FOLDER NAME[,METRES[,use]] ...      from so far before it; "use" presses the hand or the button
//
// The name "taxi" shows the taxis while their job is locked.

#include <fmt/core.h>

#include <sstream>

#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "game/core/start/provider_container.h"
#include "game/profile/profile_leveling_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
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
  game::test::KeepStoryAway();
  game::test::Shooter player(game);
  engine::TheRenderer().skipsFrames = true;
  for (int i = 2; i < count; ++i) {
    std::istringstream words(arguments[i]);
    std::string name, metres = "2", use;
    for (std::string* word : {&name, &metres, &use}) std::getline(words, *word, ',');

    engine::Pose site;
    if (name == "taxi") {
      core::ProviderContainer::Instance->ProfileLevelingProvider->LockFeature(
          core::ProfileLevelingUnlockableFeature::ActivityTaxi, 4);
      site = {player.City().Find("taxis").position, engine::Quat::Yaw(200)};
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
