// How soon the menu stands, and what a frame there costs, drawn off screen.

#include <chrono>

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/testing/bench.h"
#include "engine/testing/temp_folder.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/start/start_in_menu.h"

namespace core {
namespace {

constexpr double kFrame = 1.0 / 60;  // seconds
// At kFrame each this is 1200 / 60 = 20 simulated seconds, then the wait gives up.
constexpr int kMostFrames = 1200;

// The registry and its scene provider are tested before use, since early frames run without them.
bool IsMenuReady() {
  ProviderContainer* registry = ProviderContainer::Instance;
  return registry && registry->SceneProvider && !registry->SceneProvider->IsLoading() &&
         engine::TheScenes().Active().Name() == "MainMenu";
}

ENGINE_BENCH(menu) {
  auto start = std::chrono::steady_clock::now();
  engine::test::TempFolder folder;
  engine::Engine running({.dataFolder = folder.Path(), .draws = true, .simulatedClock = true});
  StartInMenu();
  for (int i = 0; i < kMostFrames && !IsMenuReady(); ++i) running.Frame(kFrame);
  if (!IsMenuReady()) return;  // no figure: the log says why
  // Real time, although the engine's clock is simulated; it includes bringing up the engine,
  // because start was taken before that.
  double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  engine::test::Figure("menu_ready", seconds, "s");
  // Times one further frame, after the menu stands, so no loading is counted in it.
  engine::test::Figure("menu_frame", engine::test::Milliseconds([&] { running.Frame(kFrame); }), "ms");
}

}  // namespace
}  // namespace core
