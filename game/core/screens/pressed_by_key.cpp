#include "game/core/screens/pressed_by_key.h"

#include <algorithm>
#include <ranges>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/ui.h"
#include "game/core/screens/pieces.h"
#include "game/core/screens/screen_plan.h"

namespace core {

bool IsUncovered(engine::Node& button) {
  engine::Box* top = engine::TheUi().BoxAt(button.Require<engine::Box>().ScreenRect().Center());
  return top && top->GetNode().IsBelow(button);
}

bool IsGameCovered() {
  engine::Box* top = engine::TheUi().BoxAt(engine::TheUi().ScreenSize() * 0.5f);
  return top && top->GetCanvas()->Order() >= CanvasOrder::kWindows;
}

static int64_t ThisFrame() { return int64_t(engine::TheClock().FrameCount()); }

void PressedByKey::OnEnabled() {
  if (_shown.empty()) _pressedInFrame.clear();  // the frames of a run before this one
  _shownInFrame = ThisFrame();
  _shown.push_back(this);
}

void PressedByKey::OnDisabled() { std::erase(_shown, this); }

PressedByKey* PressedByKey::Newest(const std::string& action) {
  for (PressedByKey* key : std::views::reverse(_shown)) {
    // The key that has brought a button up is not meant for it.
    if (key->_action == action && key->_shownInFrame != ThisFrame() && IsUncovered(key->GetNode()))
      return key;
  }
  return nullptr;
}

bool PressedByKey::IsAnswering() const {
  auto waits = [this](const PressedByKey* key) { return key->_action == _action; };
  return std::ranges::count_if(_shown, waits) < 2 || Newest(_action) == this;
}

bool PressedByKey::HasTaken(const std::string& action) {
  if (!engine::TheInput().WentDown(action)) return false;
  auto pressed = _pressedInFrame.find(action);
  return (pressed != _pressedInFrame.end() && pressed->second == ThisFrame()) || Newest(action);
}

void PressedByKey::OnUpdate() {
  if (!engine::TheInput().WentDown(_action) || Newest(_action) != this) return;
  // Its click may take it away, and then another is the newest.
  if (std::exchange(_pressedInFrame[_action], ThisFrame()) == ThisFrame()) return;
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
      {"AcceptCall", "Enter"}, {"RejectCall", "N"},   {"Repair", "B"},    {"Interact", "E"},
      {"Choice1", "1"},        {"Choice2", "2"},      {"Choice3", "3"},   {"Choice4", "4"},
      {"Choice5", "5"},        {"Choice6", "6"},      {"Choice7", "7"},   {"Choice8", "8"},
      {"Shop", "F1"},          {"Levels", "F2"},      {"Pass", "F3"},     {"Quests", "F4"},
      {"Upgrades", "F5"},      {"SkinMachine", "F6"}, {"Patterns", "F7"}, {"Caller", "F8"},
      {"ExtendRent", "0"}};
  return WithKeyCap(button.Component<PressedByKey>(action), kKeys.at(action), place);
}

}  // namespace core
