#pragma once
// Who answers a key or a button of the gamepad. It presses only what a finger could press too, and does one thing.
//
//   core::WithKey(make::Button("Accept", "Yes"), "AcceptCall")                        what he is asked
//   node.AddComponent<core::PressedByKey>("Interact", core::KeyFor::Sight)            what he looks at
//   make::Panel("Toast").Component<core::Unasked>()                                   all buttons in it
//   make::HoldButton(...).Component<core::UsesKeys>(std::vector<std::string>{"Fire"}) the game needs that key itself

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/input/keys.h"
#include "engine/scene/component.h"
#include "engine/ui/make.h"
#include "game/core/screens/new_to_fingers.h"

namespace core {

// Whether no other screen lies over this button.
bool IsUncovered(engine::Node& button);

// Whether a window, as the full map, lies over the game: the keys then do nothing behind it. Beside the phone both
// thumbs keep their buttons, and the keys theirs.
bool IsGameCovered();

// When several buttons wait for one key he means the first of these; of two questions the newer one, of two things near
// him the one in the middle of his view.
enum class KeyFor {
  Answer,   // he was asked: a call, a question, a window
  Sight,    // the cross is on it
  Turn,     // he has turned to whoever stands there
  Glimpse,  // he looked at it a moment ago; what walks about is soon beside the cross
  Near,     // it stands near him
  Offer,    // nobody has asked for it
};

// On whatever comes up by itself, as a toast or an advert: its buttons take no key that does something else now, nor
// did a moment ago.
class Unasked : public NewToFingers {
  using NewToFingers::NewToFingers;
};

// Beside a control of the game: while a finger could press it, these actions are its own.
class UsesKeys : public engine::Component {
 public:
  explicit UsesKeys(std::vector<std::string> actions) : _actions(std::move(actions)) {}
  void OnEnabled() override { _shown.push_back(this); }
  void OnDisabled() override { std::erase(_shown, this); }
  static bool Include(engine::Key key);

 private:
  std::vector<std::string> _actions;
  static inline std::vector<UsesKeys*> _shown;
};

// Beside a button, or one that is held: a key of the action presses it, and nobody else sees that key.
class PressedByKey : public engine::Component {
 public:
  explicit PressedByKey(std::string action, KeyFor use = KeyFor::Answer)
      : _action(std::move(action)), _use(use) {}
  void SetUse(KeyFor use) { _use = use; }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  int UpdateOrder() const override { return -10000; }  // before all others that listen to keys

  bool IsAnswering() const;  // and not another button
  bool IsHeld() const;       // by the key that has pressed it, even if it was away meanwhile

  // Whether a key of the action has pressed one of these in this frame.
  static bool HasTaken(const std::string& action);

 private:
  static void HandKeysOut();
  static PressedByKey* AnswerTo(engine::Key key);
  KeyFor Use() const;
  bool Has(engine::Key key) const;
  bool IsReady() const;
  bool IsBefore(const PressedByKey& newer) const;
  void Press(engine::Key key);

  std::string _action;
  KeyFor _use;
  const std::vector<engine::Key>* _keys = nullptr;
  int64_t _shownInFrame = -1;
  struct Hold {
    engine::Key key;
    engine::Ref<PressedByKey> button;
  };
  static inline std::vector<PressedByKey*> _shown;  // the newest last
  static inline std::vector<Hold> _holds;
  static inline std::map<std::string, int64_t> _pressedInFrame;  // by action
  static inline int64_t _handedOutInFrame = -1;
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
