#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/audio/audio.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/game_run.h"
#include "engine/ui/ui.h"
#include "game/core/device/service_data.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/menu/menu_handler.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/skins/characters/skin_dresser.h"
#include "game/state/events/event_machine.h"
#include "game/state/player_record/player_provider.h"
#include "game/testing/street_ready.h"

namespace scene {
namespace {

TEST(MainMenuTest, PlayLeadsIntoTheCityAndAFailureBackToTheMenu) {
  engine::test::GameRun game;
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  std::string clicks;
  core::ProviderContainer::Instance->EventMachine->OnButtonClicked.Add(
      [&](const std::string& title) { clicks += title + ' '; });
  auto* menu = engine::TheScenes().Active().FindComponent<MenuHandlerAndroid>();
  float volume = menu->trackSource->volume;

  // The first try fails: the button works again, the music is back.
  engine::TheContent().FailLoadsOf("Gameplay", "the city is closed");
  engine::test::ExpectLogs("the city is closed");
  game.Tap("Play");
  EXPECT_EQ(menu->trackSource->volume, 0);
  game.WaitFor("the music", [&] { return menu->trackSource->volume == volume; });
  engine::TheContent().FailLoadsOf("Gameplay", "");

  game.Tap("Play");
  game.WaitForScene("Gameplay");
  ::game::test::WaitForStreet(game);
  EXPECT_EQ(clicks, "play play ");
}

TEST(MainMenuTest, TheCharacterWearsWhatThePlayerPutsOn) {
  engine::test::GameRun game;
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  auto* menu = engine::TheScenes().Active().FindComponent<MenuHandlerAndroid>();
  engine::Node& character = menu->skinConfiguration->GetNode();
  game.WaitFor("the character",
               [&] { return character.GetFirstBelow<engine::SkinnedRenderer>() != nullptr; });
  auto look = [&] {
    npc::Outfit outfit;
    skins::WearElements(*menu->skinConfiguration, outfit);
    return outfit.top;
  };
  EXPECT_EQ(look(), npc::Top::Shirt);
  engine::ModelRef before = character.GetFirstBelow<engine::SkinnedRenderer>()->GetModel();
  core::ProviderContainer::Instance->PlayerProvider->AddSkinItem("skins/astronaut/body");
  game.WaitFor("other clothes",
               [&] { return character.GetFirstBelow<engine::SkinnedRenderer>()->GetModel() != before; });
  EXPECT_EQ(look(), npc::Top::Spacesuit);
}

TEST(MainMenuTest, CreditsOpenAndClose) {
  engine::test::GameRun game;
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  game.Tap("Credits");
  game.WaitForElement("Rights/Page");
  game.Tap("CloseRights");
  game.Tap("Settings");
}

TEST(MainMenuTest, LeadsToTheCommunityFromTheSecondSessionOn) {
  engine::test::GameRun game;
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  EXPECT_FALSE(engine::TheUi().FindElement("Community"));
  game.Restart();
  auto& links = *engine::TheContent().Find<core::MediaServiceData>("settings/media");
  links.linkYoutube = "https://zelvorin.example/videos", links.linkDiscord = "https://zelvorin.example/chat";
  links.linkTelegram = "";
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  std::string opened;
  engine::TheApplication().opener = [&](const std::string& target) {
    opened += target.substr(target.rfind('/'));
    return true;
  };
  for (const char* link : {"Videos", "Chat"}) game.Tap(link);
  EXPECT_EQ(opened, "/videos/chat");
  EXPECT_FALSE(engine::TheUi().FindElement("News")) << "it has no address";
}

TEST(MainMenuTest, TheConfirmKeyPlaysUnlessAScreenLiesOnTop) {
  engine::test::GameRun game;
  core::BeginInMenu();
  game.WaitForScene("MainMenu");
  core::SceneProvider& scenes = *core::ProviderContainer::Instance->SceneProvider;
  auto confirm = [&] {
    game.Seconds(1);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Enter});
    game.Seconds(0.1);
    engine::TheInput().Feed({.kind = engine::InputEvent::Kind::KeyUp, .key = engine::Key::Enter});
  };
  game.Tap("Settings");
  confirm();
  EXPECT_FALSE(scenes.IsLoading());
  game.Tap("Close");
  confirm();
  game.WaitForScene("Gameplay");
}

}  // namespace
}  // namespace scene
