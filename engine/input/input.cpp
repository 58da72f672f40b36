/*
 * Turns queued events into the touches, keys, mouse and text that are read during a frame.
 * BeginFrame first drops what ended and clears the last frame's edges, then hands the queue event
 * by event to Take, holds some touch events back for the next frame, and lets MoveLook follow the
 * captured mouse. _touches and _fingers run in parallel, so whatever adds to or erases from one
 * must do the same to the other. Actions and axes are looked up by name in the bindings at each
 * call.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <set>

#include "engine/app/application.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/input/bindings.h"

namespace engine {

void AxisKeys::Fields(Archive& a) { a("negative", negative)("positive", positive)("stick", stick); }
void KeyBindings::Fields(Archive& a) { a("actions", actions)("axes", axes); }
ENGINE_ASSET(KeyBindings);

namespace {

const KeyBindings& Bindings() {
  static const KeyBindings none;
  auto* found = TheContent().Find<KeyBindings>("input/keys");
  return found ? *found : none;
}

}  // namespace

Input::Input(Application& application, Window& window)
    : _application(application),
      _window(window),
      _device(window.HasTouchScreen() ? InputDevice::Touch : InputDevice::Keys) {
  _window.AddListener(*this);
  _application.OnFocus.Add(this, &Input::OnFocusOrPause);
  _application.OnPause.Add(this, &Input::OnFocusOrPause);
}
Input::~Input() { _window.RemoveListener(*this); }

void Input::OnFocusOrPause(bool) { Clear(); }

// Finds touches that are over too, until the next BeginFrame erases them. The pointer leads into
// _touches, so it must not be kept beyond that.
const Touch* Input::FindTouch(int id) const {
  for (const Touch& touch : _touches) {
    if (touch.id == id) return &touch;
  }
  return nullptr;
}

const std::vector<Key>& Input::KeysOf(const std::string& action) const {
  static const std::vector<Key> none;
  auto found = Bindings().actions.find(action);
  if (found != Bindings().actions.end()) return found->second;
  static std::set<std::string> told;
  // insert tells whether the name is new, so a missing action is reported once and not in every
  // frame.
  if (told.insert(action).second) log::Warning("[Input] input/keys.json has no action \"{}\".", action);
  return none;
}
bool Input::IsDown(const std::string& action) const {
  return std::ranges::any_of(KeysOf(action), [&](Key key) { return IsDown(key) && IsFree(key); });
}
bool Input::WentDown(const std::string& action) const {
  return std::ranges::any_of(KeysOf(action), [&](Key key) { return WentDown(key) && IsFree(key); });
}
bool Input::WentUp(const std::string& action) const {
  return std::ranges::any_of(KeysOf(action), [&](Key key) { return WentUp(key); });
}

float Input::Axis(const std::string& name) const {
  auto found = Bindings().axes.find(name);
  if (found == Bindings().axes.end()) return 0;
  const AxisKeys& axis = found->second;
  auto down = [&](Key key) { return IsDown(key); };
  // Opposite keys held together give 1 - 1 = 0, and then the stick is asked, just as when no key
  // is down.
  float value = float(std::any_of(axis.positive.begin(), axis.positive.end(), down)) -
                float(std::any_of(axis.negative.begin(), axis.negative.end(), down));
  if (value == 0 && !axis.stick.empty()) {
    Vec2 stick = _sticks[axis.stick.starts_with("Right")];
    value = axis.stick.ends_with('Y') ? stick.y : stick.x;
  }
  return value;
}

// By the queue, so that everybody sees the ends in the next frame.
void Input::Clear() {
  // Events not yet taken are dropped, so the ends below are made from the state already applied: a
  // key whose press was still waiting gets none.
  _queue.clear();
  for (size_t i = 0; i < _touches.size(); ++i) {
    if (_touches[i].IsOver()) continue;
    InputEvent event;
    event.kind = InputEvent::Kind::TouchCancel;
    event.finger = _fingers[i];
    _queue.push_back(event);
  }
  for (size_t i = 0; i < _keys.size(); ++i) {
    if (!_keys[i].isDown) continue;
    InputEvent event;
    event.kind = InputEvent::Kind::KeyUp;
    event.key = Key(i);
    _queue.push_back(event);
  }
  // Sticks hold their last value and are not reset by BeginFrame, so they must be zeroed here.
  _sticks[0] = _sticks[1] = _mouseDelta = {};
  _wheel = 0;
}

// The same finger can stand twice in the list, once over and once begun anew in the same frame;
// only the live one counts.
Touch* Input::TouchOf(int64_t finger) {
  for (size_t i = 0; i < _touches.size(); ++i) {
    if (_fingers[i] == finger && !_touches[i].IsOver()) return &_touches[i];
  }
  return nullptr;
}

void Input::BeginFrame() {
  // Backwards, so that erasing one does not shift those still to be visited.
  for (size_t i = _touches.size(); i-- > 0;) {
    if (_touches[i].IsOver()) {
      _touches.erase(_touches.begin() + long(i));
      _fingers.erase(_fingers.begin() + long(i));
    } else {
      _touches[i].phase = TouchPhase::Stationary;
      _touches[i].delta = {};
    }
  }
  for (KeyState& key : _keys) key.wentDown = key.wentUp = false;
  _mouseDelta = {};
  _wheel = 0;
  _typed.clear();
  _typedText.clear();

  // A finger may come, slide and leave between two frames. Everybody must see where it came down, so the rest
  // waits for the next frame: a stick would else stand where the push ended, and a swipe lose its first part.
  // Likewise its last one, if the finger is lifted in the frame in which it slid.
  std::vector<InputEvent> later;
  std::vector<int64_t> waiting;
  for (InputEvent& event : std::exchange(_queue, {})) {
    // Holds only while the four touch kinds come first in InputEvent::Kind.
    bool isTouch = event.kind <= InputEvent::Kind::TouchCancel;
    if (isTouch) {
      Touch* touch = TouchOf(event.finger);
      // Once one event of a finger waits, its later ones wait too, or they would overtake it.
      bool waits = std::find(waiting.begin(), waiting.end(), event.finger) != waiting.end();
      bool isLast = event.kind == InputEvent::Kind::TouchUp && touch && touch->phase == TouchPhase::Moved;
      if (waits || isLast || (touch && touch->phase == TouchPhase::Began)) {
        if (!waits) waiting.push_back(event.finger);
        later.push_back(std::move(event));
        continue;
      }
    }
    Take(event);
  }
  _queue.insert(_queue.begin(), later.begin(), later.end());
  // Comes last, when _mouseDelta has the sum of this frame's movements.
  MoveLook();
}

void Input::MoveLook() {
  Touch* look = TouchOf(InputEvent::kLook);
  if (!look && !_captured) return;
  InputEvent event;
  event.finger = InputEvent::kLook;
  event.position = _window.Size() * Vec2(0.75f, 0.5f);
  if (!look) {
    event.kind = InputEvent::Kind::TouchDown;
    Take(event);
    TouchOf(InputEvent::kLook)->isLook = true;
  } else if (!_captured) {
    event.kind = InputEvent::Kind::TouchUp;
    Take(event);
  } else if (_mouseDelta != Vec2()) {
    look->phase = TouchPhase::Moved;
    look->delta = _mouseDelta;
  }
}

void Input::Take(const InputEvent& event) {
  using Kind = InputEvent::Kind;
  switch (event.kind) {
    case Kind::TouchDown: {
      if (TouchOf(event.finger)) break;
      Touch touch;
      // The smallest number not in the list, counting those that are over: with 1 still there and
      // 0 erased, the new touch is 0.
      for (touch.id = 0; FindTouch(touch.id); ++touch.id) {
      }
      touch.position = touch.start = event.position;
      touch.isMouse = event.finger == InputEvent::kMouse;
      if (!touch.isMouse && event.finger != InputEvent::kLook) {
        _hasMouse = false;
        _device = InputDevice::Touch;
      }
      _touches.push_back(touch);
      _fingers.push_back(event.finger);
      break;
    }
    case Kind::TouchMove:
    case Kind::TouchUp:
      if (Touch* touch = TouchOf(event.finger)) {
        // Several moves in a frame add up: from (0, 0) to (3, 0) and on to (7, 1) gives (3, 0) +
        // (4, 1) = (7, 1).
        touch->delta += event.position - touch->position;
        touch->position = event.position;
        if (event.kind == Kind::TouchUp) {
          touch->phase = TouchPhase::Ended;
        } else if (touch->phase == TouchPhase::Stationary && touch->delta != Vec2()) {
          touch->phase = TouchPhase::Moved;
        }
      }
      break;
    case Kind::TouchCancel:
      if (Touch* touch = TouchOf(event.finger)) touch->phase = TouchPhase::Cancelled;
      break;
    case Kind::KeyDown: {
      KeyState& key = _keys[size_t(event.key)];
      // A new press makes a taken key free again; a repeat of a held one does not.
      if (!key.isDown) key.isTaken = false;
      // A repeat makes no press, even when Clear has let go of a key that is still held.
      if (!event.isRepeat) key.wentDown = !key.isDown || key.wentDown;
      key.isDown = true;
      _typed.push_back(event.key);
      if (event.key >= Key::PadSouth) {
        _device = InputDevice::Gamepad;
      } else if (event.key != Key::Escape) {  // which is a phone's back button too
        _device = InputDevice::Keys;
      }
      break;
    }
    case Kind::KeyUp: {
      KeyState& key = _keys[size_t(event.key)];
      // A release without a press before it is no release; one already seen in this frame is kept.
      key.wentUp = key.isDown || key.wentUp;
      key.isDown = false;
      break;
    }
    case Kind::MouseMove:
      _hasMouse = true;
      if (event.delta != Vec2()) _device = InputDevice::Keys;
      _mousePosition = event.position;
      _mouseDelta += event.delta;
      break;
    case Kind::Wheel:
      _wheel += event.delta.y;
      break;
    case Kind::Text:
      _typedText += event.text;
      break;
  }
}

}  // namespace engine
