#pragma once
// A key presses only what a finger could press too.

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/make.h"

namespace core {

// Whether no other screen lies over this button.
bool IsUncovered(engine::Node& button);

// Whether a window, as the full map, lies over the game: the keys then do nothing behind it. Beside the phone both
// thumbs keep their buttons, and the keys theirs.
bool IsGameCovered();

// Beside a button: clicks it when a key of the action goes down. When several wait for that key, it answers the
// one that came last.
class PressedByKey : public engine::Component {
 public:
  explicit PressedByKey(std::string action) : _action(std::move(action)) {}
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

  bool IsAnswering() const;  // and not a button that came later

  // Whether the action's key went down in this frame and belongs to one of these: it must do nothing else.
  static bool HasTaken(const std::string& action);

 private:
  static PressedByKey* Newest(const std::string& action);

  std::string _action;
  int64_t _shownInFrame = -1;
  static inline std::vector<PressedByKey*> _shown;               // the newest last
  static inline std::map<std::string, int64_t> _pressedInFrame;  // by action
};

// Only shows which key works a control; "" shows nothing. `place` is Top, LeftTop or RightTop.
engine::make::Element WithKeyCap(engine::make::Element control, const std::string& key,
                                 engine::Place place = engine::Place::RightTop);

// For those whose hands are on the keys: the action's key presses this button, and is shown at it. The actions are
// "AcceptCall", "RejectCall", "Repair", "Interact", "Choice1" to "Choice8", and F1 to F8: "Shop", "Levels", "Pass",
// "Quests", "Upgrades", "SkinMachine", "Patterns" and "Caller".
engine::make::Element WithKey(engine::make::Element button, const std::string& action,
                              engine::Place place = engine::Place::RightTop);

}  // namespace core
