// Pictures of the game's screens, for those who build them.
//
//   screen_pictures FOLDER [SHOW...] [--size WIDTH HEIGHT] [--notch] [--german]
//
// Without the name of a show (see kShows) it plays them all.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/story/dialogues/dialogue_controller.h"
#include "game/story/missions/missions_handler.h"
#include "game/ui/effects/effects_screen.h"
#include "game/ui/hud/status_views.h"
#include "game/ui/screens/exit_screens.h"
#include "game/ui/screens/fade_screen.h"
#include "game/ui/screens/respawn_screen.h"

namespace {

using core::WordIDs;

class Studio {
 public:
  Studio(engine::test::GameRun& run, std::string folder) : run(run), _folder(std::move(folder)) {}
  engine::test::GameRun& run;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;

  template <class T>
  T& Screen() {
    return *scene::GameObjects::GetSceneObject<T>();
  }
  template <class T = state::ItemObject>
  T* Asset(const std::string& key) {
    return engine::TheContent().Find<T>(key);
  }
  void Pass(double seconds) { run.engine.Frames(int(seconds / 0.05 + 0.5), 0.05); }
  // The world is drawn for the picture only.
  void Shoot(const std::string& name, double after = 0.5) {
    Pass(after);
    engine::TheRenderer().isCovered = false;
    engine::TheRenderer().SavePicture(_folder + "/" + name + ".png");
    run.engine.Frames(1);
    engine::TheRenderer().isCovered = true;
  }

 private:
  std::string _folder;
};

void Busy(Studio& s) {
  s.game.Machine->Wanted();
  s.Shoot("alarm", 0.2);
  s.game.Machine->IncrementWantedLevel(3);
  s.game.Machine->EnterArrestZone();
  s.game.Machine->UpdateArrestPercent(0.6f);
  s.game.PlayerHandler->SetHealthPercent(0.65f);
  s.Screen<ui::AirSlider>().OnEnterUnderWater();
  for (const char* name : {"VehicleHealth", "NitroBar"})
    s.Screen<ui::AirSlider>().GetNode().Parent()->Parent()->FindBelow(name)->SetActive(true);
  s.Pass(1.5);
  s.game.EventMachine->FireQuickMessage("A taxi is waiting at the pier");
  s.game.EventMachine->FireQuickMessageWithIcon("Pistol", s.Asset("items/pistol")->Icon());
  s.game.EventMachine->FireNotEnoughMoney();
  s.game.InventoryMachine->ChangeMoneyAmount(12500);
  s.game.InventoryMachine->ChangeTokenAmount(20);
  s.Shoot("busy", 0.45);
  s.Screen<ui::AirSlider>().OnExitUnderWater();
  s.Pass(3);
  s.game.Machine->Vanish(false);
  s.Screen<ui::EffectsScreen>().OnMemeEffect(s.Asset<core::MemeInfo>("memes/gull"));
  s.Shoot("escaped", 1);
  s.Pass(3);
}

void News(Studio& s) {
  s.game.MissionsHandler->OnClosingEvent(0, {500, 5});
  s.Screen<ui::EffectsScreen>().OnMemeEffect(s.Asset<core::MemeInfo>("memes/crab"));
  s.Shoot("mission_won", 1.2);
  s.Pass(3);
  s.game.MissionsHandler->OnFailedEvent(nullptr);
  s.Screen<ui::EffectsScreen>().OnMemeEffect(s.Asset<core::MemeInfo>("memes/melon"));
  s.Shoot("mission_failed", 1);
  s.Pass(3);
  s.game.Save();
  s.Screen<ui::EffectsScreen>().OnMemeEffect(s.Asset<core::MemeInfo>("memes/cone"));
  s.game.Find<story::DialogueController>()->Show(WordIDs::job_taxi, WordIDs::loading_hint_1, {});
  s.Shoot("saved", 1);
  s.game.Find<story::DialogueController>()->Hide();
  s.Pass(2);
}

void Failure(Studio& s) {
  auto& effects = s.Screen<ui::EffectsScreen>();
  for (bool prison : {true, false}) {
    prison ? effects.BustedEffect() : effects.KilledEffect();
    s.Screen<ui::RespawnScreen>().ShowScreen(prison);
    s.Shoot(prison ? "busted" : "killed", 1.5);
    s.Screen<ui::RespawnScreen>().HideScreen();
  }
  s.Screen<ui::FadeScreen>().FadeIn();
  s.Shoot("wipe", 0.35);
  s.Shoot("covered");
  s.Screen<ui::FadeScreen>().FadeOut();
  s.Pass(3);
  s.game.InventoryMachine->SetItemAmount(s.game.InventoryMachine->GetMoneyItem(), 20);
  s.Screen<ui::PrisonScreen>().GetNode().SetActive(true);
  s.Shoot("prison", 1.1);
  s.Screen<ui::PrisonScreen>().GetNode().SetActive(false);
}

const std::pair<std::string, void (*)(Studio&)> kShows[] = {
    {"busy", Busy}, {"news", News}, {"failure", Failure}};

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.empty())
    return std::puts("screen_pictures FOLDER [SHOW...] [--size W H] [--notch] [--german]"), 2;
  auto has = [&](const std::string& word) {
    return std::find(words.begin() + 1, words.end(), word) != words.end();
  };
  std::filesystem::create_directories(words[0]);

  engine::test::GameRun run([&](engine::EngineOptions& options) {
    options.draws = true;
    options.quality = 1;
    if (auto size = std::ranges::find(words, "--size"); words.end() - size > 2) {
      options.width = std::stoi(size[1]);
      options.height = std::stoi(size[2]);
    }
  });
  run.WaitFor("the city", [] {
    engine::TheRenderer().isCovered = true;
    return scene::GamePlayHandler::Instance && scene::GamePlayHandler::Instance->IsGamePlayReady();
  });
  Studio studio(run, words[0]);
  for (int i = 0; i < 20; ++i) studio.Pass(0.05), engine::TheRenderer().isCovered = true;
  if (has("--notch")) engine::TheUi().SetInsets(110, 40);
  if (has("--german")) studio.game.ProviderContainer->SettingsProvider->SetLanguage("de");

  bool all = std::ranges::none_of(kShows, [&](auto& show) { return has(show.first); });
  for (auto& [name, play] : kShows) {
    if (all || has(name)) play(studio);
  }
}
