// The first scene, and the template of the registry that it creates.

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "game/core/base/tags_layers.h"
#include "game/core/diagnostics/startup_probes.h"
#include "game/core/loading/loader_screen.h"
#include "game/core/start/bootstrap_loader.h"
#include "game/core/start/provider_container.h"
#include "game/services/adverts/house/house_adverts.h"
#include "game/services/adverts/max_sdk_service_component.h"
#include "game/services/outside/appmetica_service_component.h"
#include "game/services/outside/apps_flyer_service_component.h"
#include "game/services/outside/facebook_service_component.h"
#include "game/services/outside/tik_tok_service_component.h"
#include "game/ui/toasts/receive_item_screen.h"
#include "game/ui/toasts/reward_unlock_toast_screen.h"

namespace core {
namespace {

engine::Task<> BuildBootstrapScene(engine::Scene& scene, engine::SceneProgress) {
  TagsLayers::ApplyTo(engine::ThePhysics());
  StartupProbes::EarlyInit();
  StartupFrameProbe::Install();
  auto& loader = engine::Node::Create("Bootstrap", scene).AddComponent<BootstrapLoader>();
  engine::Node& root = engine::Node::Create("Loader", scene);
  loader.screen = &root;
  MakeStartScreen(root, loader.progress, loader.percents);
  return engine::Task<>::Done();
}
ENGINE_SCENE("Bootstrap", BuildBootstrapScene);

void BuildServiceContainer(engine::Node& node) {
  node.AddComponent<services::AppsFlyerServiceComponent>();
  node.AddComponent<services::FacebookServiceComponent>();
  node.AddComponent<services::HouseAdverts>();
  node.AddComponent<services::MaxSdkServiceComponent>();
  node.AddComponent<services::TikTokServiceComponent>();
  node.AddComponent<services::AppmeticaServiceComponent>();
  auto& screens = node.AddComponent<ProviderContainer>().uiBindings;
  screens.receiveItemScreen = &ui::ReceiveItemScreen::Build(engine::Node::Create("ReceiveItemScreen", &node));
  screens.rewardUnlockToastScreen =
      &ui::RewardUnlockToastScreen::Build(engine::Node::Create("ToastScreen", &node));
}
ENGINE_TEMPLATE("ServiceContainer", BuildServiceContainer);

}  // namespace
}  // namespace core
