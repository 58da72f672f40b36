#include "engine/render/painters/ui_painter.h"
#include "engine/render/renderer.h"
#include "engine/testing/bench.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "game/ui/hud/busiest_display.h"

namespace ui {
namespace {

// The processor's work for the busiest display in a frame in which its numbers change: layout and painting.
ENGINE_BENCH(hud_frame) {
  engine::test::GameRun run([](engine::EngineOptions& options) { options.draws = true; });
  run.WaitFor("the street", [] {
    engine::TheRenderer().isCovered = true;
    return scene::GamePlayHandler::Instance && scene::GamePlayHandler::Instance->IsGamePlayReady();
  });
  run.Seconds(1);
  engine::TheRenderer().isCovered = true;
  ShowBusiestDisplay(run);
  run.Seconds(0.3);
  for (const char* part : {"Stars", "Toast", "Notices", "Cash", "VehicleHealth"}) run.WaitForElement(part, 0);
  auto& money = run.WaitForElement("Balances/Money", 0).Require<engine::Label>();
  auto& score = run.WaitForElement("Stunts/Score", 0).Require<engine::Label>();
  int frame = 0;
  double milliseconds = engine::test::Milliseconds([&] {
    money.SetText(std::to_string(++frame));
    score.SetText(std::to_string(frame) + " x 3");
    engine::TheUi().Layout();
    engine::UiPainter::Clear(engine::TheRenderer().Canvas());
  });
  engine::test::Figure("hud_frame", milliseconds, "ms");
}

}  // namespace
}  // namespace ui
