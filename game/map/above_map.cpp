#include "game/map/above_map.h"

#include "engine/ui/canvas.h"
#include "game/core/screens/screen_plan.h"
#include "game/map/mini_map_module.h"

namespace map {

void KeepAboveMap(engine::Canvas& screen, MiniMapModule& map) {
  // Screens that are lifted keep their order among each other.
  constexpr int kLift = core::CanvasOrder::kWindows;
  const int usual = screen.Order();
  map.OnMapOpenedEvent.Add(&screen, [&screen, usual] { screen.SetOrder(usual + kLift); });
  map.OnMapClosedEvent.Add(&screen, [&screen, usual] { screen.SetOrder(usual); });
}

}  // namespace map
