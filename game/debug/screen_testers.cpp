// One window of each kind that the screens' framework has, and the upgrades outside their usual way.

#include <fmt/core.h>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/make.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/screens/windows/screen_presenters.h"
#include "game/core/start/provider_container.h"
#include "game/debug/debug_tools.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/pets/upgrades/progression_screen_presenter.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace debug {
namespace {

using core::BaseScreenData;

// Adds nothing to the base; the presenters need a view type of their own to look for.
class TestScreenView : public core::BaseScreenView {};

// Used twice, by the template and directly for the window in the scene, so all kinds of presenter
// show the same window.
void BuildTestScreen(engine::Node& node) {
  namespace make = engine::make;
  make::Screen("Test", core::CanvasOrder::kWindows)
      .With(make::Panel("Window", "window").Width(480).Center().Pad(40).With(make::Title("A test")))
      .Build(node);
  // Without this component the Require in OnCreated would find no view.
  node.AddComponent<TestScreenView>();
}
// Registers the builder under the key by which the template and the content presenters ask for it;
// the three strings must stay equal.
ENGINE_TEMPLATE("debug/test_screen", BuildTestScreen);

// It lives as long as the scene's node that carries it.
class TestScreenManager : public engine::Component {
 public:
  using Prefab = core::BasePrefabScreenPresenter<TestScreenView, BaseScreenData>;
  using InScene = core::BaseSceneScreenPresenter<TestScreenView, BaseScreenData>;
  using FromContent = core::BaseAssetScreenPresenter<TestScreenView, BaseScreenData>;

  static TestScreenManager& Get() {
    auto* present = scene::GameObjects::GetSceneObject<TestScreenManager>();
    return present ? *present : engine::Node::Create("TestScreenManager").AddComponent<TestScreenManager>();
  }

  // Makes the two presenters that live as long as the manager. Those from content are made at each
  // opening instead.
  void OnCreated() override {
    engine::Node& view = engine::Node::Create("InScene", &GetNode());
    BuildTestScreen(view);
    // Built at once but kept out of sight until its presenter opens it.
    view.SetActive(false);
    screenInScene = std::make_unique<InScene>(view.Require<TestScreenView>());
    screenTemplate =
        std::make_unique<Prefab>(*engine::TheContent().Find<engine::Template>("debug/test_screen"));
    Listen(*screenInScene);
    Listen(*screenTemplate);
  }
  // Each call adds one more window with a presenter of its own. The id takes the number held so
  // far, so with two in the list the next is "asset_test_2".
  void OpenAssetScreen() {
    auto screen = std::make_unique<FromContent>(core::TemplateReference{"debug/test_screen"});
    // Before Open, so that this opening is logged too.
    Listen(*screen);
    screen->Open(Data(fmt::format("asset_test_{}", assets.size())));
    assets.push_back(std::move(screen));
  }
  void CloseAssetScreen(int index) {
    // The negative case is tested first, because the cast would turn it into a huge number. An
    // index outside the list is ignored.
    if (index < 0 || size_t(index) >= assets.size()) return;
    assets[size_t(index)]->Close(true, false);
    // The later ones move down: after closing 0 of three, the former 1 is the new 0.
    assets.erase(assets.begin() + index);
  }
  static BaseScreenData Data(std::string id) {
    BaseScreenData data;
    data.ScreenId = std::move(id);
    data.PlacementId = "test_button";
    return data;
  }

  std::unique_ptr<InScene> screenInScene;
  std::unique_ptr<Prefab> screenTemplate;
  std::vector<std::unique_ptr<FromContent>> assets;
  // Empty until "Show upgrades" is first run.
  std::unique_ptr<pets::ProgressionScreenPresenter> progression;

 private:
  // Takes the common interface, so one function serves all three kinds of presenter. It logs the
  // ids from Data(), which tell the windows apart.
  void Listen(core::IScreenPresenter<BaseScreenData>& screen) {
    screen.OnOpenedEvent.Add(this, [](const BaseScreenData& data) {
      engine::log::Info("[TestScreenManager] OnScreenOpened: {}, {}", data.ScreenId, data.PlacementId);
    });
    screen.OnClosedEvent.Add(this, [](const BaseScreenData& data, bool, bool) {
      engine::log::Info("[TestScreenManager] OnScreenClosed: {}, {}", data.ScreenId, data.PlacementId);
    });
  }
};

}  // namespace

void AddScreenTesters(std::vector<Tool>& tools) {
  using Manager = TestScreenManager;
  // Wraps a function for tools without arguments. The manager is fetched when the tool runs, not
  // when it is listed, so it is made at first use and again in a scene that has none.
  auto add = [&](const char* name, std::function<void(Manager&)> run) {
    tools.push_back({name, {}, [run](const Typed&) { run(Manager::Get()); }});
  };
  add("OpenTemplateScreen", [](Manager& all) { all.screenTemplate->Open(Manager::Data("prefab_test")); });
  add("CloseTemplateScreen", [](Manager& all) { all.screenTemplate->Close(true, false); });
  add("OpenSceneScreen", [](Manager& all) { all.screenInScene->Open(Manager::Data("scene_test")); });
  add("CloseSceneScreen", [](Manager& all) { all.screenInScene->Close(true, false); });
  add("OpenAssetScreen", [](Manager& all) { all.OpenAssetScreen(); });
  // Written out because it reads a typed number, which the helper above does not pass on.
  tools.push_back({"CloseAssetScreen", {"0"}, [](const Typed& typed) {
                     Manager::Get().CloseAssetScreen(typed.Whole(0));
                   }});
  add("Show upgrades", [](Manager& all) {
    // A new presenter at each run, with the services as they are at that moment; it replaces the
    // one held before.
    all.progression = std::make_unique<pets::ProgressionScreenPresenter>(
        *Services().ProgressionProvider, *Game().ProgressionScreenHandler, *Services().EventMachine,
        *Services().ProfileLevelingProvider);
    pets::ProgressionScreenData data("TestProgressionScreen", core::ProgressionTypes::None);
    data.ScreenId = "progression_hub";
    all.progression->Open(data);
  });
  add("Close upgrades", [](Manager& all) {
    // Nothing happens if the upgrades were not shown before. The presenter is kept after closing,
    // until the next showing or the manager's end.
    if (all.progression) all.progression->Close(true, false);
  });
}

}  // namespace debug
