/*
 * Decides which one button a pressed key works, and presses it much as a finger would. Enabled
 * buttons stand in a shared list; once in a frame the first of them to update ends the holds whose
 * key has come up, then asks AnswerTo about each key that went down. The chosen button takes the
 * key from the input before it acts, and a hold remembers it until the release. A control with
 * UsesKeys can claim a key for the game, and buttons of lower rank then leave it alone.
 */
#include "game/core/screens/pressed_by_key.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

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

// Only the middle of the button is tried; if no box is found there, it counts as covered.
bool IsUncovered(engine::Node& button) {
  engine::Box* top = engine::TheUi().BoxAt(button.Require<engine::Box>().ScreenRect().Center());
  return top && top->GetNode().IsBelow(button);
}

// The middle of the screen decides, so what lies at the side and leaves it free does not count.
bool IsGameCovered() {
  engine::Box* top = engine::TheUi().BoxAt(engine::TheUi().ScreenSize() * 0.5f);
  return top && top->GetCanvas()->Order() >= CanvasOrder::kWindows;
}

static bool Contains(const std::vector<engine::Key>& keys, engine::Key key) {
  return std::ranges::find(keys, key) != keys.end();
}
static int64_t ThisFrame() { return int64_t(engine::TheClock().FrameCount()); }

bool UsesKeys::Include(engine::Key key) {
  return std::ranges::any_of(_shown, [key](const UsesKeys* control) {
    auto has = [key](const std::string& action) { return Contains(engine::TheInput().KeysOf(action), key); };
    return std::ranges::any_of(control->_actions, has) && IsUncovered(control->GetNode());
  });
}

// --- whose key it is -----------------------------------------------------------------------------------------

// Who sounds his horn does not mean to talk with whom he drives past.
static bool LeavesKeyToGame(KeyFor use) { return use >= KeyFor::Turn; }

// Under an Unasked the button's own use no longer matters: it ranks last.
KeyFor PressedByKey::Use() const { return GetNode().GetInParents<Unasked>() ? KeyFor::Offer : _use; }
bool PressedByKey::Has(engine::Key key) const { return Contains(*_keys, key); }

// The key that has brought a button up is not meant for it.
bool PressedByKey::IsReady() const {
  if (_shownInFrame == ThisFrame() || !IsUncovered(GetNode())) return false;
  const KeyFor use = Use();
  const auto* unasked = GetNode().GetInParents<Unasked>();
  if (unasked && unasked->IsNew()) return false;
  // Answers and offers work even while time stands still or a window lies over the game; the other
  // uses need the game running and in view.
  const bool isInStreet = use != KeyFor::Answer && use != KeyFor::Offer;
  return !isInStreet || (engine::TheClock().TimeScale() != 0 && !IsGameCovered());
}

// The order of KeyFor is the rank. Equals give false, and as AnswerTo goes from the newest to the
// oldest, the newer one then stays.
bool PressedByKey::IsBefore(const PressedByKey& newer) const {
  const KeyFor use = Use(), other = newer.Use();
  if (use != KeyFor::Near || other != KeyFor::Near) return use < other;
  const engine::Vec2 middle = engine::TheUi().ScreenSize() * 0.5f;
  auto offMiddle = [&](const PressedByKey& key) {
    return engine::Vec2::Distance(key.GetNode().Require<engine::Box>().ScreenRect().Center(), middle);
  };
  return offMiddle(*this) < offMiddle(newer);
}

PressedByKey* PressedByKey::AnswerTo(engine::Key key) {
  PressedByKey* answer = nullptr;
  for (PressedByKey* each : std::views::reverse(_shown)) {
    if (each->Has(key) && each->IsReady() && (!answer || each->IsBefore(*answer))) answer = each;
  }
  // The best has the lowest use, so if it has to leave the key to the game, the others would have
  // to as well. Near gives way to a UsesKeys control, Sight does not.
  return answer && LeavesKeyToGame(answer->Use()) && UsesKeys::Include(key) ? nullptr : answer;
}

bool PressedByKey::IsAnswering() const {
  if (!IsActive()) return false;
  const bool hasPad = engine::TheInput().Device() == engine::InputDevice::Gamepad;
  for (engine::Key key : *_keys) {
    // Relies on the pad's keys standing last in Key, from PadSouth on. Only the first key that
    // fits the device in hand is looked at.
    if ((key >= engine::Key::PadSouth) != hasPad) continue;
    if (const PressedByKey* answer = AnswerTo(key)) return answer == this;
    // No button takes the key just now, as in the frame in which this one came up; it still counts
    // as answering unless the game keeps the key.
    return !LeavesKeyToGame(Use()) || !UsesKeys::Include(key);
  }
  return true;
}

bool PressedByKey::HasTaken(const std::string& action) {
  auto pressed = _pressedInFrame.find(action);
  return pressed != _pressedInFrame.end() && pressed->second == ThisFrame();
}

bool PressedByKey::IsHeld() const {
  return std::ranges::any_of(_holds, [this](const Hold& hold) {
    return hold.button.Get() == this && engine::TheInput().IsDown(hold.key);
  });
}

// --- pressing ------------------------------------------------------------------------------------------------

void PressedByKey::OnEnabled() {
  // These lists are static and outlive an engine. A frame count that went back, say from 500 to 1,
  // means a new run, in which old entries could match by chance.
  if (ThisFrame() < _handedOutInFrame) {  // the frames of a run before this one
    _pressedInFrame.clear();
    _holds.clear();
    _handedOutInFrame = -1;
  }
  _keys = &engine::TheInput().KeysOf(_action);
  _shownInFrame = ThisFrame();
  _shown.push_back(this);
}

void PressedByKey::OnDisabled() { std::erase(_shown, this); }

void PressedByKey::OnUpdate() {
  if (std::exchange(_handedOutInFrame, ThisFrame()) != ThisFrame()) HandKeysOut();
}

void PressedByKey::HandKeysOut() {
  const engine::Input& input = engine::TheInput();
  std::vector<Hold> over;
  std::erase_if(_holds, [&](const Hold& hold) {
    // A key that went down again in this frame ends its old hold too, although it is down.
    const bool isOver = !input.IsDown(hold.key) || input.WentDown(hold.key);
    if (isOver) over.push_back(hold);
    return isOver;
  });
  // Only now, when they are out of _holds, so that OnPointerUp finds the lists up to date.
  for (const Hold& hold : over) {
    if (hold.button && hold.button->IsActive())
      hold.button->GetNode().Require<engine::Selectable>().OnPointerUp({});
  }
  // 0 stands for no key. The answer is sought anew for each key, as the press before it may have
  // shown or hidden buttons.
  for (int i = 1; i < int(engine::Key::Count); ++i) {
    const auto key = engine::Key(i);
    PressedByKey* answer = input.WentDown(key) ? AnswerTo(key) : nullptr;
    if (answer) engine::Guard(answer->GetNode().name, [&] { answer->Press(key); });
  }
}

void PressedByKey::Press(engine::Key key) {
  engine::TheInput().Take(key);
  _pressedInFrame[_action] = ThisFrame();
  _holds.push_back({key, this});
  auto& control = GetNode().Require<engine::Selectable>();
  control.OnPointerDown({});
  // A Button clicks as the key goes down; another Selectable gets only the pointer's down here,
  // and its up from HandKeysOut.
  if (auto* button = dynamic_cast<engine::Button*>(&control)) button->Click();
}

engine::make::Element WithKeyCap(engine::make::Element control, const std::string& key, engine::Place place) {
  using engine::Place;
  if (key.empty()) return control;
  engine::Vec2 offset = place == Place::Top       ? engine::Vec2(0, -20)
                        : place == Place::LeftTop ? engine::Vec2(-16, -16)
                        : place == Place::Bottom  ? engine::Vec2(0, -26)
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
  // The table gives only the text on the cap; the pressing goes by the keys bound to the action.
  // For an action that is not in it, at() throws.
  return WithKeyCap(button.Component<PressedByKey>(action), kKeys.at(action), place);
}

}  // namespace core
