// Pictures of the cards and of the collector's book.
//
//   book_pictures FOLDER [WIDTH HEIGHT [LANGUAGE]]

#include <string>

#include "engine/content/content.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/start/provider_container.h"
#include "game/player/player_handler.h"
#include "game/profile/cards/memes_hint_controller.h"
#include "game/profile/collections_provider.h"
#include "game/profile/hamster_provider.h"
#include "game/profile/hamster_storage.h"
#include "game/profile/memes_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/testing/saved_game.h"
#include "game/testing/street_ready.h"
#include "tools/pictures/screens.h"

int main(int count, char** arguments) {
  pictures::Screens screens(count, arguments);
  engine::test::GameRun& run = screens.run;
  game::test::SavedGame{.items = {{"items/pistol", 1}, {"items/pico", 1}, {"items/bison", 1}}}.Store();
  game::test::WaitForStreet(run);
  auto& services = *core::ProviderContainer::Instance;
  auto shot = [&](const std::string& name, double after = 0.8) { screens.Shoot(name, after); };
  auto card = [](const std::string& name) {
    return engine::TheContent().Find<state::MemeCardObject>("items/card_" + name);
  };
  for (const char* name :
       {"sleepy_cat", "proud_snail", "office_crab", "late_penguin", "boss_dog", "judging_goose"}) {
    services.EventMachine->FireMemeCardPicked(card(name));
    run.Seconds(0.2);
  }
  shot("card");
  run.Tap("Close");
  run.Seconds(0.5);
  scene::GameObjects::GetSceneObject<profile::MemesHintBindings>()->cards["items/card_toast"] =
      scene::GamePlayHandler::Instance->PlayerHandler->GetMovingTransform()->Position() +
      engine::Vec3(8, 0, 12);
  services.MemesProvider->OnMemeShowHintEvent(card("toast"));
  shot("hint");
  services.EventMachine->FireMemeShowCollection();
  shot("cards");
  run.Tap("Close");
  run.Seconds(1);
  for (const char* unit :
       {"units/gangster_bat", "units/gangster_bat", "units/count_taupe", "units/boss_rusty_rita"})
    services.CollectionsProvider->IncreaseUnitProgression(
        *engine::TheContent().Find<core::UnitSettings>(unit));
  services.CollectionsProvider->ShowScreen();
  shot("book_cards");
  for (const char* group : {"Vehicle", "Weapon", "Skin", "Npc", "RampageBoss"}) {
    run.Tap(group);
    shot("book_" + std::string(group));
  }
  run.Tap("boss_rusty_rita");
  shot("pedestal", 1.5);
  run.Tap("Close");
  run.Tap("Rank");
  shot("titles");
  run.Tap("CloseTitles");
  run.Tap("Close");

  // The partner's windows: nobody answers at that address.
  engine::TheContent().Find<profile::HamsterServiceData>("settings/partner")->urlStaging =
      "http://127.0.0.1:9";
  core::ConfigProvider::Config->HamsterEnabled = true;
  services.HamsterProvider->ShowWelcomeScreen();
  shot("partner_welcome");
  run.Tap("PartnerWindow/Close");
  for (const char* code : {"", "ZELV-1234"}) {
    services.SaveMachine->HamsterStorage->GetData().promoCode = code;
    services.HamsterProvider->ShowPromoScreen("pictures");
    shot(*code ? "partner_code" : "partner_progress");
    run.Tap("PartnerWindow/Close");
    run.Seconds(0.2);
  }
  return 0;
}
