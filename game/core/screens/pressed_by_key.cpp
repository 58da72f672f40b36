#include "game/core/screens/pressed_by_key.h"

#include <map>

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

engine::make::Element WithKeyCap(engine::make::Element control, const std::string& key, engine::Place place) {
  using engine::Place;
  if (key.empty()) return control;
  engine::Vec2 offset = place == Place::Top       ? engine::Vec2(0, -20)
                        : place == Place::LeftTop ? engine::Vec2(-16, -16)
                                                  : engine::Vec2(-12, -16);
  return control.With(pieces::KeyHint(key).At(place, offset.x, offset.y));
}

engine::make::Element WithKey(engine::make::Element button, const std::string& action, engine::Place place) {
  static const std::map<std::string, std::string> kKeys = {
      {"AcceptCall", "Enter"}, {"RejectCall", "N"}, {"Repair", "B"},  {"Interact", "E"}, {"Choice1", "1"},
      {"Choice2", "2"},        {"Choice3", "3"},    {"Choice4", "4"}, {"Choice5", "5"}};
  return WithKeyCap(button.Component<PressedByKey>(action), kKeys.at(action), place);
}

}  // namespace core
