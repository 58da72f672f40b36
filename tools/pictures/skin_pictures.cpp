// Pictures of the wardrobe, the skin machine, the strip of patterns and the rabbit. It names each control that a finger
// could not use.
//
//   skin_pictures FOLDER [wardrobe] [outfits] [machine] [rabbit] [--size WIDTH HEIGHT] [--night]

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/render/renderer.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/start/provider_container.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/day_night/day_night_cycle_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/skins/items/gacha/skin_gacha_provider.h"
#include "game/skins/items/item_skins_config.h"
#include "game/skins/items/item_skins_provider.h"
#include "game/skins/items/rabbit/rabbit_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/player_machine.h"
#include "game/testing/fake_adverts.h"
#include "game/testing/screen_languages.h"
#include "game/testing/street_ready.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/stage_picture.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace {

struct Studio {
  engine::test::GameRun& run;
  std::string folder;
  scene::GamePlayHandler& game = *scene::GamePlayHandler::Instance;

  template <class T = state::ItemObject>
  T* Asset(const std::string& key) {
    return engine::TheContent().Find<T>(key);
  }
  void Pass(double seconds) { run.engine.Frames(int(seconds / 0.05 + 0.5), 0.05); }
  void Shoot(const std::string& name, double after = 0.5) {
    Pass(after);
    engine::TheRenderer().SavePicture(folder + "/" + name + ".png");
    run.engine.Frames(1);
    game::test::TellFaults(run, name);
  }
};

void Wardrobe(Studio& s) {
  s.game.InventoryMachine->ChangeMoneyAmount(3000);
  s.game.InventoryMachine->AddItem(s.Asset("items/skin_astronaut"), 1);
  s.game.EventMachine->FireSkinCustomizationStart({{s.game.PlayerHandler->GetGroundPosition(), {}}});
  s.run.WaitForElement("Wardrobe");
  for (int tab = 1; tab <= 8; ++tab) {
    s.run.Tap("Category" + std::to_string(tab));
    s.run.Tap("Item3");
    s.Shoot("wardrobe" + std::to_string(tab));
  }
  s.run.Tap("Close");
  s.Pass(3);
}

void Outfits(Studio& s) {
  ui::PreviewProvider& preview = *s.game.ProviderContainer->PreviewProvider;
  engine::Node& screen =
      engine::make::Screen("Preview", 100).With(ui::StagePicture::Make(preview).Fill()).Build();
  for (const skins::SkinKit* kit : s.Asset<skins::SkinServiceData>("settings/skins")->allKits) {
    preview.TryShowSkins({kit}, ui::PreviewViewType::Pedestal).Forget();
    s.Shoot("outfit_" + kit->Key().substr(6), 0.3);
  }
  preview.Hide();
  screen.Destroy();
}

void Machine(Studio& s) {
  game::test::FakeAdverts adverts;
  auto& skins = *s.game.ProviderContainer->ItemSkinsProvider;
  s.game.InventoryMachine->AddItem(s.Asset("items/bat"), 1);
  s.game.ProviderContainer->SkinGachaProvider->AddCoins(3, "debug");
  s.Shoot("coins");
  if (engine::TheUi().FindElement("SkinCoins")) s.run.Tap("SkinCoins");
  s.run.WaitForElement("SkinMachine");
  s.Shoot("machine_runs", 0.8);
  s.run.WaitForElement("CloseStrip", 10);
  s.Shoot("machine_result");
  s.run.Tap("Info");
  s.Shoot("machine_chances", 0.5);
  while (engine::TheUi().FindElement("CloseStrip")) s.run.Tap("CloseStrip"), s.Pass(0.5);

  state::ItemObject* comet = s.Asset("items/comet");
  for (const char* pattern : {"lava", "flames", "dots", "neon"})
    skins.AddOwnedWithoutSave(comet, skins.Config().GetPattern(pattern));
  skins.Equip(comet, skins.Config().GetPattern("lava"));
  npc::CarUnit* car = nullptr;
  s.game.ManualSpawnerController->OnVehicleSpawnedEvent.Add([&](npc::CarUnit& unit) { car = &unit; });
  s.game.ManualSpawnerController->TrySpawnVehicle(s.Asset<core::UnitSettings>("units/comet")).Forget();
  s.run.WaitFor("his Comet", [&] { return car; });
  s.Shoot("car", 1);
  s.game.PlayerMachine->TryEnterVehicle(car->EnterableVehicle());
  s.Shoot("driving", 3);
  s.run.Tap("SkinButton");
  s.Shoot("picker", 1);
  s.run.Tap("ClosePatterns");
  s.game.PlayerMachine->TryLeaveVehicle({});
  s.Pass(3);
}

void Rabbit(Studio& s) {
  std::puts(s.game.RabbitHandler->TrySpawnNow().c_str());
  for (int i = 1; i <= 3; ++i) s.Shoot("rabbit" + std::to_string(i), 0.7);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.empty()) return std::puts("skin_pictures FOLDER [SHOW...] [--size WIDTH HEIGHT] [--night]"), 2;
  auto has = [&](const std::string& word) { return std::ranges::find(words, word) != words.end(); };
  std::filesystem::create_directories(words[0]);
  engine::test::GameRun run([&](engine::EngineOptions& options) {
    options.draws = true;
    options.quality = 1;
    if (auto size = std::ranges::find(words, "--size"); words.end() - size > 2) {
      options.width = std::stoi(size[1]);
      options.height = std::stoi(size[2]);
    }
  });
  engine::TheRenderer().skipsFrames = true;
  game::test::WaitForStreet(run);
  Studio studio{run, words[0]};
  if (has("--night")) studio.game.DayNightCycleHandler->SetDayPercent(0.75f);
  const bool all = !has("wardrobe") && !has("outfits") && !has("machine") && !has("rabbit");
  if (all || has("wardrobe")) Wardrobe(studio);
  if (all || has("outfits")) Outfits(studio);
  if (all || has("machine")) Machine(studio);
  if (all || has("rabbit")) Rabbit(studio);
  return 0;
}
