#include "engine/ui/finger_rules.h"

#include "engine/app/window.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

namespace engine {

float Millimetre() {
  constexpr float kInch = 25.4f, kLeastDpi = 70, kMostDpi = 800;  // others are what a driver makes up
  const float dpi = TheWindow().Dpi();
  if (dpi >= kLeastDpi && dpi <= kMostDpi) return dpi / kInch;
  // Nothing as wide as 3:2 or narrower is a phone: a tablet is 197 mm wide.
  constexpr float kTablet = 1.5f, kUnitsOfPhone = 14.2f, kUnitsOfTablet = 7.3f;
  const Vec2 screen = TheUi().ScreenSize();
  return Canvas::Scale() * (screen.x / screen.y <= kTablet ? kUnitsOfTablet : kUnitsOfPhone);
}

bool NeedsRest(const Node& button) {
  const auto* rest = button.GetInParents<PressedAtRest>();
  return rest && rest->IsActive();
}

bool HasSlid(const Touch& touch, bool needsRest) {
  constexpr float kSlide = 3, kSlip = 1.3f;  // mm: a thumb rolls when it presses
  return Vec2::Distance(touch.position, touch.start) >= (needsRest ? kSlip : kSlide) * Millimetre();
}

}  // namespace engine
