#include "game/core/screens/pressed_by_key.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"

namespace core {

bool IsUncovered(engine::Node& button) {
  engine::Box* top = engine::TheUi().BoxAt(button.Require<engine::Box>().ScreenRect().Center());
  return top && top->GetNode().IsBelow(button);
}

void PressedByKey::OnEnabled() { _shownInFrame = int64_t(engine::TheClock().FrameCount()); }

void PressedByKey::OnUpdate() {
  // The key that has brought this button up is not meant for it.
  if (int64_t(engine::TheClock().FrameCount()) == _shownInFrame) return;
  if (engine::TheInput().WentDown(_action) && IsUncovered(GetNode()))
    GetNode().Require<engine::Button>().Click();
}

engine::make::Element WithKey(engine::make::Element button, const std::string& action) {
  auto cap = pieces::KeyHint(action == "AcceptCall" ? "Enter" : action == "Repair" ? "B" : "N");
  return button.Component<PressedByKey>(action).With(cap.At(engine::Place::RightTop, -12, -16));
}

}  // namespace core
