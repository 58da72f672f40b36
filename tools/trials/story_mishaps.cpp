// Plays missions with a mishap at the beginning of each of their steps, and checks that they can still be won and
// leave nothing behind.
//
//   story_mishaps death|arrest|menu [FIRST [LAST]]          the missions' numbers, from 1

#include <cstdio>
#include <set>

#include "engine/content/content.h"
#include "engine/testing/game_run.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_object.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/mission_context.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"
#include "game/testing/saved_game.h"
#include "game/testing/story/story_player.h"
#include "game/testing/street_watch.h"

namespace {

using game::test::StoryPlayer;

// The player comes as an optional because the menu mishap replaces him: the old StoryPlayer is
// dropped before the main menu is loaded, and a new one is made only when that scene is there.
// Death and arrest keep the same StoryPlayer. A word other than menu or death counts as an arrest.
void Suffer(const std::string& mishap, engine::test::GameRun& run, std::optional<StoryPlayer>& player) {
  if (mishap == "menu") {
    player.reset();
    core::ProviderContainer::Instance->SceneProvider->LoadMainMenu();
    run.WaitForScene("MainMenu");
    player.emplace(run);
    return;
  }
  state::GameMachine& machine = *scene::GamePlayHandler::Instance->Machine;
  if (mishap == "death") {
    machine.Kill();
  } else {
    // The arrest is to start from the wanted state, so a player who isn't wanted is made so first;
    // one who already is stays as he is.
    if (!machine.WantedState.IsActive()) machine.Wanted();
    machine.Arrest();
  }
  run.Seconds(1);
  player->GetOut();
}

// Of a mission that has just been won.
bool AreMarkersGone() {
  // Things count only while they are active, so hidden ones may stay in the scene. Followers are
  // told apart by the name of their node: only those that begin with story/sign belong to the
  // check.
  auto isShown = [](const engine::Component* thing) { return thing->IsActive(); };
  auto isSign = [](const scene::Follower* sign) {
    return sign->IsActive() && sign->GetNode().name.starts_with("story/sign");
  };
  return !scene::GamePlayHandler::Instance->MiniMapModule->Navigator().IsEnabled() &&
         std::ranges::none_of(scene::GameObjects::GetSceneObjects<story::TrackCheckpointBinding>(),
                              isShown) &&
         std::ranges::none_of(scene::GameObjects::GetSceneObjects<scene::Follower>(), isSign);
}

void Play(const std::string& mishap, int mission) {
  engine::test::GameRun run;
  game::test::KeepStreetsEmpty();
  game::test::SavedGame::Rich().Store();
  // No next mission comes, so whatever shows afterwards is left over.
  engine::TheContent()
      .Find<story::MissionsServiceData>("settings/missions")
      ->missions.resize(size_t(mission));
  // Missions are numbered from 1 but BeginAt counts from 0: mission 5 begins at 4, with the list
  // cut to five, so it is also the last.
  StoryPlayer::BeginAt(mission - 1);
  std::optional<StoryPlayer> player(std::in_place, run);
  player->WaitForStep();
  // Holds the ids of the steps that have had their mishap. The first time an id turns up the
  // mishap strikes, the next time the step is played. If a mishap throws him back to an earlier
  // step, that one is simply played again, and the loop gets on towards the win.
  std::set<std::string> suffered;
  while (player->MissionsWon() < mission) {
    // Repeated on each turn, so that it also holds after a mishap has put a new StoryPlayer in
    // place.
    player->Player().SetImmortal(true);
    if (!player->Step()) {
      player->WaitForStep();
    } else if (suffered.insert(player->StepId()).second) {
      Suffer(mishap, run, player);
    } else {
      player->PlayStep();
    }
  }
  if (mission == 13) run.Tap("GoOn"), run.Seconds(3);  // the outro
  if (player->driver.Vehicle()) player->driver.GetOut();
  run.WaitFor("its markers, gates and signs to go", AreMarkersGone, 15);
  // The markers have to go while he is still where the mission left him; enemies and cars are
  // waited for only after he has been put elsewhere.
  player->PutAt({-121, 0.1f, 180}, 0);
  run.WaitFor("the last of its enemies and cars to go", [&] {
    return player->Context().EnemiesController.GetEnemies().empty() &&
           player->Context().VehiclesController.GetVehicles().empty();
  });
  std::printf("m%d: won after %zu times %s\n", mission, suffered.size(), mishap.c_str());
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::puts("story_mishaps death|arrest|menu [FIRST [LAST]]"), 2;
  // Without numbers this plays missions 1 to 13, with FIRST alone from there to 13.
  int first = count > 2 ? std::atoi(arguments[2]) : 1, last = count > 3 ? std::atoi(arguments[3]) : 13,
      lost = 0;
  for (int mission = first; mission <= last; ++mission) {
    try {
      // Play makes a GameRun of its own, so an exception costs only this mission: unwinding ends
      // its game, and the next mission starts with a new one.
      Play(arguments[1], mission);
    } catch (const std::exception& error) {
      std::printf("m%d: %s\n", mission, error.what());
      ++lost;
    }
    // Shows each result at once, even when the output goes into a file or a pipe.
    std::fflush(stdout);
  }
  return lost ? 1 : 0;
}
