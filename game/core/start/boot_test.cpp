/*
 * Runs whole starts of the game on a simulated clock and checks where they end: in the menu, in a
 * gameplay scene or in a quit with exit code 1. BootTest owns the engine and runs frames until a
 * condition holds; GameplayLoadTest goes on from a menu that already stands and loads an almost
 * empty scene. Loads are failed or delayed by their content key, and expected log lines are
 * announced before the step that causes them. The last two tests do without the fixture and start
 * on data folders that are damaged or unusable.
 */
#include <gtest/gtest.h>

#include "engine/app/application.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/content/prefs.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/expect_log.h"
#include "engine/testing/finger.h"
#include "engine/testing/game_run.h"
#include "engine/testing/temp_folder.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/deferred_configs_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/diagnostics/startup_timeline.h"
#include "game/core/loading/loader_screen.h"
#include "game/core/loading/scene_data.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/boot_failure.h"
#include "game/core/start/bootstrap_loader.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"
#include "game/core/text/ln.h"
#include "game/core/text/localisation.h"
#include "game/core/text/word_ids.h"
#include "game/passes/seasons/pass_season.h"
#include "game/shop/segments/segmentation_settings_data.h"
#include "game/state/saved_game/save_machine.h"

namespace core {
namespace {

// A scene of one node that is done at once, so the loading tests neither wait for the configured
// gameplay scene nor depend on it.
engine::Task<> BuildEmptyStreet(engine::Scene& scene, engine::SceneProgress) {
  engine::Node::Create("Street", scene);
  return engine::Task<>::Done();
}

// The whole game on a simulated clock, from its first scene on.
struct BootTest : testing::Test {
  engine::test::TestEngine running;

  // Only for use once the registry exists: the pointer is not checked here.
  static SceneProvider& Scenes() { return *ProviderContainer::Instance->SceneProvider; }
  // A scene is active before its loading is over, so the name alone would say yes too early. The
  // registry is tested before Scenes() goes through it.
  static bool IsIn(const char* scene) {
    return engine::TheScenes().Active().Name() == scene && ProviderContainer::Instance &&
           !Scenes().IsLoading();
  }
  // Stops as soon as the first scene is active. The tests that outlast the loader hold the result
  // in a Ref, because the node is destroyed when the bar goes.
  BootstrapLoader* OpenLoader() {
    StartInMenu();
    running.RunUntil([] { return engine::TheScenes().Active().Name() == engine::kFirstScene; });
    return engine::TheScenes().Active().FindComponent<BootstrapLoader>();
  }
};

TEST_F(BootTest, ReachesTheMenuAgainAndAgain) {
  // The second round shows that nothing static is left of the first: were the old registry still
  // there after Restart, IsIn would ask a dead one.
  for (int i = 0; i < 2; ++i) {
    StartInMenu();
    EXPECT_TRUE(running.RunUntil([] { return IsIn("MainMenu"); }));
    EXPECT_FALSE(engine::TheApplication().IsQuitting());
    EXPECT_FALSE(Scenes().IsGameplayScene());
    // These configurations may still be loading when the menu shows, so they get a wait of their
    // own.
    EXPECT_TRUE(
        running.RunUntil([] { return ProviderContainer::Instance->DeferredConfigsProvider->IsReady(); }));
    engine::TheApplication().Quit();
    running.Restart();
    EXPECT_EQ(ProviderContainer::Instance, nullptr);
  }
}

TEST_F(BootTest, BarOfTheStartNeverMovesBackAndGoesWithTheMenu) {
  engine::Ref<BootstrapLoader> loader = OpenLoader();
  float last = 0;
  // Looks at the bar after each step and ends only when the loader is gone, so the last value seen
  // is the one it had when it went.
  running.RunUntil([&] {
    if (!loader) return true;
    EXPECT_GE(loader->GetProgress(), last);
    last = loader->GetProgress();
    return false;
  });
  // Exactly 1, not nearly: SetSceneProgress puts the bar at its end at once when the scene is
  // done, without waiting for OnUpdate.
  EXPECT_EQ(last, 1);
  // A Ref that never pointed at a loader would also have ended the wait above; this tells the two
  // apart.
  EXPECT_FALSE(loader.IsEmpty());
  EXPECT_TRUE(IsIn("MainMenu"));
}

TEST_F(BootTest, BarGoesOnWhereItStoodWhenTheCityLoadsFirst) {
  engine::Content::AddScene("EmptyStreet", BuildEmptyStreet);
  engine::Ref<BootstrapLoader> loader = OpenLoader();
  // The configuration can be changed only once it is there, and the change must come before the
  // first scene is chosen.
  running.RunUntil([] { return ConfigProvider::IsReady; });
  // So high a number sends the start into the gameplay scene instead of the menu.
  ConfigProvider::Config->ShowMenuSession = 1000000;
  ProviderContainer::Instance->Data->sceneData->gameplaySceneReference.key = "EmptyStreet";
  float last = 0;
  LoaderScreen* screen = nullptr;
  running.RunUntil([&] {
    screen = ProviderContainer::Instance->GetNode().GetFirstBelow<LoaderScreen>();
    // Read only while there is no loader screen yet, so it keeps the bar's last value before the
    // new screen takes over.
    if (!screen) last = loader->GetProgress();
    return screen != nullptr;
  });
  ASSERT_NE(screen, nullptr);
  // Without this, a bar that never moved would pass the comparison below.
  EXPECT_GT(last, 0);
  EXPECT_GE(screen->progressSlider->Normalized(), last);
  // The loader holds the finished scene back until it is released, so the wait below depends on
  // this call.
  Scenes().ReleaseGameplayLoader("ok", "none");
  EXPECT_TRUE(running.RunUntil([] { return IsIn("EmptyStreet"); }));
}

TEST_F(BootTest, BarSpeaksHisLanguageOnceTheServicesRun) {
  engine::Ref<BootstrapLoader> loader = OpenLoader();
  running.RunUntil([] { return ConfigProvider::IsReady; });
  Localisation::Current().SetCurrentLanguage(SupportedLanguages::Turkish);
  // Turkish puts the sign in front: 0.57 is rounded to 57 and shown as %57, where the text used
  // before the services run would be 57%.
  loader->SetProgress(0.57f);
  EXPECT_EQ(loader->percents->Text(), "%57");
  // The language is shared by the whole process and would otherwise stay Turkish for the tests
  // that follow.
  Localisation::Reset();
}

// 0.125 and 0.375 are exact in binary, so 12.5 and 37.5 are true halves: the first goes down to
// 12, the second up to 38.
TEST_F(BootTest, BarShowsHalvesToTheEvenNeighbour) {
  BootstrapLoader& loader = *OpenLoader();
  for (auto [value, text] : {std::pair(0.125f, "12%"), {0.375f, "38%"}, {1.0f, "100%"}}) {
    loader.SetProgress(value);
    EXPECT_EQ(loader.percents->Text(), text);
  }
  loader.SetProgress(0.2f);
  // A scene progress above 1 counts as 1, and the bar jumps from 0.2 to its end with no frame in
  // between.
  loader.SetSceneProgress(2);
  EXPECT_EQ(loader.GetProgress(), 1);
}

// Each stage that can fail says so once and ends a run that nobody watches with a failure.
TEST_F(BootTest, FailedStartEndsTheRunWithAFailure) {
  struct Case {
    const char *content, *stage;
  };
  // The first failure hits the content itself, the second the bundle that is loaded after it, so
  // the reported stage must differ while the error type stays the same.
  for (Case c : {Case{"content", "ContentInit"}, {"ServiceContainerData", "LoadServiceContainerData"}}) {
    engine::TheContent().FailLoadsOf(c.content, "the disk is on fire");
    engine::test::ExpectLog("ContentError: the disk is on fire");
    std::string reported;
    // Keeps a copy of the latest text with this prefix, as the view may not outlive the call.
    engine::log::Listener listener([&](engine::log::Level, std::string_view text) {
      if (text.starts_with("[Boot]")) reported = text;
    });
    StartInMenu();
    EXPECT_TRUE(running.RunUntil([] { return engine::TheApplication().IsQuitting(); }));
    EXPECT_EQ(engine::TheApplication().ExitCode(), 1);
    EXPECT_EQ(reported, std::string("[Boot] failed stage=") + c.stage + " type=ContentError");
    // Ends the quitting run; otherwise the second case would find its condition true before it had
    // failed at all.
    running.Restart();
  }
}

// A failed gameplay scene can fall back to the menu, but behind the menu there is nothing, so its
// failure ends the run.
TEST_F(BootTest, MissingMenuIsAFailedStart) {
  engine::TheContent().FailLoadsOf("MainMenu", "gone");
  engine::test::ExpectLog("ContentError: gone");
  engine::test::ExpectLog("[Startup] menu failed: gone");
  StartInMenu();
  EXPECT_TRUE(running.RunUntil([] { return engine::TheApplication().IsQuitting(); }));
  EXPECT_EQ(engine::TheApplication().ExitCode(), 1);
}

// The services that were built before the failure are taken down like all others.
TEST_F(BootTest, HalfBuiltRegistryEndsTheRunWithAFailure) {
  // Two ways to stop the building of the services: emptied segments stop it before the progression
  // provider exists, emptied season levels after it. The counters provider is there in both cases.
  for (const bool isLate : {false, true}) {
    if (isLate) {
      engine::TheContent().Find<passes::SbpSeasonData>("passes/first_summer")->levels.clear();
    } else {
      engine::TheContent().Find<shop::SegmentationSettingsData>("settings/segments")->segments.clear();
    }
    engine::test::ExpectLog(isLate ? "out_of_range" : "KeyNotFound");
    StartInMenu();
    EXPECT_TRUE(running.RunUntil([] { return engine::TheApplication().IsQuitting(); }));
    EXPECT_EQ(engine::TheApplication().ExitCode(), 1);
    // The half-built registry stays in place after the failure; only the restart below takes it
    // down.
    EXPECT_NE(ProviderContainer::Instance->CountersProvider, nullptr);
    EXPECT_EQ(ProviderContainer::Instance->ProgressionProvider != nullptr, isLate);
    running.Restart();
    EXPECT_EQ(ProviderContainer::Instance, nullptr);
  }
}

TEST_F(BootTest, WhoSeesTheFailureCanOnlyQuit) {
  // Called directly, since ShowBootFailure would quit at once if the window were not visible, and
  // there would be no button to tap.
  MakeBootFailureScreen("the start", std::make_exception_ptr(engine::IoError("gone")));
  running.Frames(2);
  engine::test::Finger(running).Tap("BootFailure/Quit");
  EXPECT_TRUE(engine::TheApplication().IsQuitting());
  EXPECT_EQ(engine::TheApplication().ExitCode(), 1);
}

// A first session opens in the game; when that fails twice there is still the menu.
TEST_F(BootTest, FirstSessionFallsBackToTheMenu) {
  StartInMenu();
  running.RunUntil([] { return ConfigProvider::IsReady; });
  ConfigProvider::Config->ShowMenuSession = 1000000;
  // The real key is read from the data, so the test still holds when the configured scene changes.
  std::string key = ProviderContainer::Instance->Data->sceneData->gameplaySceneReference.key;
  engine::TheContent().FailLoadsOf(key, "no city");
  // Announced for more than one line, because the load is tried again before the menu takes its
  // place.
  engine::test::ExpectLogs("ContentError: no city");
  EXPECT_TRUE(running.RunUntil([] { return IsIn("MainMenu"); }));
  EXPECT_FALSE(engine::TheApplication().IsQuitting());
}

// Slow or broken configurations are asked for twice, and again when somebody needs them.
TEST_F(BootTest, DeferredConfigurationsAreTriedAgain) {
  StartInMenu();
  running.RunUntil([] { return ConfigProvider::IsReady; });
  ProviderContainer& registry = *ProviderContainer::Instance;
  DeferredConfigsProvider& configs = *registry.DeferredConfigsProvider;
  std::string zones = registry.Data->zonesSettingsRef.key;
  // A delay far beyond the time limit, so the load neither arrives nor fails by itself.
  engine::TheContent().DelayLoadsOf(zones, 100000);
  engine::test::ExpectLog("Deferred configs failed to load: timeout");
  running.RunUntil([] { return IsIn("MainMenu"); });
  // Counted from the menu: still undecided after 19.5 seconds, failed within one second more. The
  // attempts together therefore give up after about 20 seconds.
  EXPECT_FALSE(running.RunUntil([&] { return configs.IsReady() || configs.IsFailed(); }, 19.5));
  EXPECT_TRUE(running.RunUntil([&] { return configs.IsFailed(); }, 1));
  // The delay has to be shortened before Begin, or the new attempt would run into the same time
  // limit.
  engine::TheContent().DelayLoadsOf(zones, 1);
  configs.Begin();
  // Begin clears the old reason at once, before the new attempt has an outcome.
  EXPECT_TRUE(configs.FailReason().empty());
  EXPECT_TRUE(running.RunUntil([&] { return configs.IsReady(); }));
  EXPECT_NE(registry.Data->ZonesSettings(), nullptr);
}

// Diagnostics are written once, when the first loader goes, and never get in the way of the start.
TEST_F(BootTest, DetailedDiagnosticsTellOfEachStage) {
  StartupTimeline::SetDetailed(true);
  // The files are empty, their presence is the switch. They must be there before the start, which
  // is when the probes run.
  engine::test::WriteFile(engine::TheApplication().DataFolder() + "/" + StartupProbes::ObjectCountFlag, "");
  engine::test::WriteFile(engine::TheApplication().DataFolder() + "/" + StartupProbes::ResidentFlag, "");
  std::string log;
  // Declared after the text it writes to, so it is destroyed first and never writes into a dead
  // string.
  engine::log::Listener listener([&](engine::log::Level, std::string_view text) { (log += text) += '\n'; });
  StartInMenu();
  EXPECT_TRUE(running.RunUntil([] { return IsIn("MainMenu"); }));
  // Switched off before the checks, as the setting is static and would reach later tests.
  StartupTimeline::SetDetailed(false);
  for (const char* part : {"[StartupFrame] ", "scope=ProviderInit", "scope=SaveLoadAll", "scope=PreScene",
                           "[StartupObjects] label=BeforeLSCD", "[StartupResident] label=LSHidden",
                           "[StartupBundleSum] key=", "[StartupOps] "}) {
    EXPECT_NE(log.find(part), std::string::npos) << part;
  }
}

// Each entry of the save may be damaged, alone or with all others. What was stored before it serves; if that is damaged
// too, the rest is there, and so is the damaged text.
TEST_F(BootTest, DamagedSaveNeverKeepsTheGameFromStarting) {
  auto boot = [&] {
    StartInMenu();
    return running.RunUntil([] { return IsIn("MainMenu"); });
  };
  ASSERT_TRUE(boot());
  // Writes the entries of the running game, so that there is something to damage.
  ProviderContainer::Instance->SaveMachine->SaveAll();
  std::vector<std::string> keys;
  for (const std::string& key : engine::ThePreferences().Keys()) {
    if (key.ends_with(".storage")) keys.push_back(key);
  }
  // Guards the loops below: with no keys found they would pass without testing anything.
  ASSERT_GT(keys.size(), 40u);
  engine::test::ExpectLogs("is damaged");
  // The text carries its key, so the copy kept under the key with ".damaged" can be matched to the
  // entry it came from.
  auto damage = [&](const std::string& key) { engine::ThePreferences().Set(key, "garbage " + key); };
  const std::string sound = engine::ThePreferences().GetText("inventory.storage");
  for (const char* text : {"garbage", ""}) {
    engine::ThePreferences().Set("inventory.storage", text);
    // This restart keeps the older state, from which the entry comes back word for word; no part
    // counts as lost.
    running.Restart();
    EXPECT_TRUE(boot());
    EXPECT_EQ(engine::ThePreferences().GetText("inventory.storage"), sound);
    EXPECT_FALSE(engine::ThePreferences().hasLostPart);
  }
  for (const std::string& key : keys) {
    damage(key);
    // Here the older state is gone too, so the game starts without this entry and puts its damaged
    // text aside.
    running.RestartWithoutOldState();
    EXPECT_TRUE(boot()) << key;
    EXPECT_EQ(engine::ThePreferences().GetText(key + ".damaged"), "garbage " + key);
    // Saves sound entries again, so that each round starts with just one damaged key.
    ProviderContainer::Instance->SaveMachine->SaveAll();
  }
  // Now all at once, which the rounds above never have.
  for (const std::string& key : keys) damage(key);
  running.RestartWithoutOldState();
  EXPECT_TRUE(boot());
}

struct GameplayLoadTest : BootTest {
  // The key is changed only after the menu stands, so the start itself runs with the shipped data
  // and only later loads get the empty scene.
  GameplayLoadTest() {
    engine::Content::AddScene("EmptyStreet", BuildEmptyStreet);
    StartInMenu();
    running.RunUntil([] { return IsIn("MainMenu"); });
    ProviderContainer::Instance->Data->sceneData->gameplaySceneReference.key = "EmptyStreet";
  }
};

TEST_F(GameplayLoadTest, LoaderStaysUntilTheWorldIsReady) {
  int started = 0, finished = 0, completed = 0;
  Scenes().OnLoadingStartedEvent.Add([&] { ++started; });
  Scenes().OnLoadingFinishedEvent.Add([&] { ++finished; });
  EXPECT_TRUE(Scenes().LoadGameplay([&] { ++completed; }));
  // Refused while another load is running; the first one goes on undisturbed.
  EXPECT_FALSE(Scenes().LoadMainMenu());
  // Ten seconds pass in vain, although the scene is built at once: the loader waits to be
  // released.
  EXPECT_FALSE(running.RunUntil([] { return IsIn("EmptyStreet"); }, 10));
  EXPECT_TRUE(Scenes().IsSceneTransition());
  Scenes().ReleaseGameplayLoader("ok", "none");
  EXPECT_TRUE(running.RunUntil([] { return IsIn("EmptyStreet"); }, 1));
  EXPECT_TRUE(Scenes().IsGameplayScene());
  // The refused call left no trace in the events: each one came once.
  EXPECT_EQ(std::tuple(started, finished, completed), std::tuple(1, 1, 1));
  // The ten seconds spent waiting count as loading, and the little time after the release is
  // rounded away.
  EXPECT_EQ(Scenes().GetLoadDurationRounded(), 10);
}

TEST_F(GameplayLoadTest, SilentWorldIsShownAfterHalfAMinute) {
  engine::test::ExpectLog("Gameplay loader gate: timeout at world after 30.0s");
  Scenes().LoadGameplay();
  // The scene is active but still hidden behind the loader, so IsIn would not do here.
  running.RunUntil([] { return engine::TheScenes().Active().Name() == "EmptyStreet"; });
  // The stage named last is the one that the timeout reports in the log.
  Scenes().SetGameplayStage("world");
  // Nothing after 29 seconds, shown by 31: the limit of 30 lies in between.
  EXPECT_FALSE(running.RunUntil([] { return IsIn("EmptyStreet"); }, 29));
  EXPECT_TRUE(running.RunUntil([] { return IsIn("EmptyStreet"); }, 2));
}

TEST_F(GameplayLoadTest, FailedLoadLeavesTheMenu) {
  engine::TheContent().FailLoadsOf("EmptyStreet", "no city");
  engine::test::ExpectLog("ContentError: no city");
  std::string failure;
  int finished = 0;
  Scenes().OnLoadingFinishedEvent.Add([&] { ++finished; });
  // The first argument, left empty, is the callback for success; the second receives the error.
  Scenes().LoadGameplay({}, [&](const std::exception_ptr& error) { failure = engine::MessageOf(error); });
  EXPECT_TRUE(running.RunUntil([&] { return !failure.empty(); }));
  EXPECT_EQ(failure, "no city");
  EXPECT_TRUE(IsIn("MainMenu"));
  // The finished event comes after a failure as well, so whoever waits for it is not left hanging.
  EXPECT_EQ(finished, 1);
}

TEST_F(GameplayLoadTest, ASceneWhoseBuilderFailsHalfWayLeavesTheMenu) {
  // Throws after a frame, when the new scene already has a node, so there is something half built
  // to get rid of.
  engine::Content::AddScene("EmptyStreet", [](engine::Scene& scene, engine::SceneProgress) -> engine::Task<> {
    engine::Node::Create("Street", scene);
    co_await engine::NextFrame();
    throw engine::ContentError("no home");
  });
  engine::test::ExpectLog("ContentError: no home");
  Scenes().LoadGameplay();
  // A fixed time instead of a condition: the menu is active from the beginning, and waiting for it
  // would end before the builder had failed.
  running.Seconds(2);
  ASSERT_NE(ProviderContainer::Instance, nullptr);
  EXPECT_TRUE(IsIn("MainMenu"));
}

TEST_F(GameplayLoadTest, AMissingPictureDoesNotHoldTheLoader) {
  engine::TheContent().Find<LoaderScreenData>("loading/screen")->heroes = {"loading/nobody.png"};
  Scenes().LoadGameplay();
  // Asks only for the active scene, since the loader is never released here and IsIn would stay
  // false.
  EXPECT_TRUE(running.RunUntil([] { return engine::TheScenes().Active().Name() == "EmptyStreet"; }, 5));
}

TEST(LostGameTest, ThePlayerIsToldThatHisSaveIsGone) {
  engine::test::TempFolder folder;
  // Both the current file and the previous one are cut short, so there is no older save to fall
  // back on.
  for (const char* file : {"preferences.json", "preferences.previous.json"})
    engine::test::WriteFile(folder / file, "{");
  engine::test::GameRun game([&](engine::EngineOptions& options) { options.dataFolder = folder.Path(); });
  BeginInMenu();
  EXPECT_EQ(game.WaitForElement("DeviceNotice").FindBelow("Text")->Require<engine::Label>().Text(),
            Ln::Get(WordIDs::notice_save_lost, folder.Path()));
}

TEST(UnsavedGameTest, ThePlayerIsToldOnce) {
  engine::test::TempFolder folder;
  // A plain file where the data folder should be: nothing can be stored below it.
  engine::test::WriteFile(folder / "file", "");
  engine::test::ExpectLogs("failed");
  engine::test::GameRun game([&](engine::EngineOptions& options) { options.dataFolder = folder / "file"; });
  BeginInMenu();
  // Held as a Ref, which turns false when the notice is destroyed.
  engine::Ref<engine::Node> notice = game.WaitForElement("DeviceNotice");
  game.Seconds(30);
  EXPECT_FALSE(notice);
  // The Ref knows only the first notice; this search would find a second one.
  EXPECT_EQ(ProviderContainer::Instance->GetNode().FindBelow("DeviceNotice"), nullptr);
}

}  // namespace
}  // namespace core
