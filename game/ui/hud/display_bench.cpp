#include <algorithm>

#include "engine/anim/tween.h"
#include "engine/render/painters/ui_painter.h"
#include "engine/render/renderer.h"
#include "engine/testing/bench.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/map/mini_map_module.h"
#include "game/testing/street_ready.h"
#include "game/ui/hud/busiest_display.h"

namespace ui {
namespace {

// All that is switched on in the screens, each once.
std::vector<engine::Component*> ComponentsOfScreens() {
  std::vector<engine::Component*> all;
  for (auto* canvas : scene::GameObjects::GetSceneObjects<engine::Canvas>()) {
    if (canvas->IsInWorld() || !canvas->IsActive()) continue;
    // A screen's own logic stands on the node above its canvas.
    engine::Node& top = canvas->GetNode().Parent() ? *canvas->GetNode().Parent() : canvas->GetNode();
    for (auto* component : top.GetBelow<engine::Component>()) all.push_back(component);
  }
  std::ranges::sort(all);
  all.erase(std::unique(all.begin(), all.end()), all.end());
  std::erase_if(all, [](auto* component) { return !component->IsActive(); });
  return all;
}

void UpdateScreens(const std::vector<engine::Component*>& components) {
  engine::TheUi().HandleInput();
  for (engine::Component* component : components) component->OnUpdate();
  engine::TheTweens().Run();  // the world's too
  for (engine::Component* component : components) component->OnLateUpdate();
  scene::GamePlayHandler::Instance->MiniMapModule->LateUpdateFrame();
}

// The processor's work for the busiest display in a frame in which its numbers change: update, layout and painting.
// In a frame of the game these are mixed with the world's work, so after each frame they are run once more, alone.
ENGINE_BENCH(hud_frame) {
  engine::test::GameRun run([](engine::EngineOptions& options) { options.draws = true; });
  engine::TheRenderer().skipsFrames = true;
  game::test::WaitForStreet(run);
  run.Seconds(1);
  ShowBusiestDisplay(run);
  run.Seconds(0.1);
  auto& money = run.WaitForElement("Balances/Money", 0).Require<engine::Label>();
  auto& score = run.WaitForElement("Stunts/Score", 0).Require<engine::Label>();

  std::vector<double> times;
  for (int frame = 0; frame < 15; ++frame) {
    run.engine.Frames(1);
    const std::vector<engine::Component*> components = ComponentsOfScreens();
    times.push_back(engine::test::MillisecondsOnce([&] {
      UpdateScreens(components);
      money.SetText(std::to_string(frame));
      score.SetText(std::to_string(frame) + " x 3");
      engine::TheUi().Layout();
      engine::UiPainter::Clear(engine::TheRenderer().Canvas());
    }));
  }
  for (const char* part : {"Stars", "Mission", "Notices/Badge", "Cash", "VehicleHealth"})
    run.WaitForElement(part, 0);
  engine::test::Figure("hud_frame", engine::test::Median(times), "ms");
}

}  // namespace
}  // namespace ui
