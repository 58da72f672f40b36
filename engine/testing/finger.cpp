#include "engine/testing/finger.h"

#include <algorithm>
#include <cmath>

#include "engine/input/input.h"
#include "engine/testing/test_engine.h"
#include "engine/ui/ui.h"

namespace engine::test {
namespace {

void Feed(InputEvent::Kind kind, int64_t finger, Vec2 at) {
  InputEvent event;
  event.kind = kind;
  event.finger = finger;
  event.position = at;
  TheInput().Feed(event);
}

}  // namespace

void Finger::Tap(std::string_view element) { Tap(TheUi().TapPoint(element)); }
void Finger::Tap(Vec2 pixels) {
  Press(pixels);
  Release();
}

void Finger::Press(std::string_view element) { Press(TheUi().TapPoint(element)); }
void Finger::Press(Vec2 pixels) {
  Rest(pixels);
  _engine.Frames(1);
}

void Finger::Slide(Vec2 pixels, double seconds) {
  int frames = std::max(1, int(std::lround(seconds / TestEngine::kFrame)));
  Vec2 from = _at;
  for (int i = 1; i <= frames; ++i) {
    Rest(from + pixels * (float(i) / float(frames)));
    _engine.Frames(1);
  }
}

void Finger::Release() {
  Lift();
  _engine.Frames(1);
}

void Finger::Rest(Vec2 pixels) {
  Feed(_isDown ? InputEvent::Kind::TouchMove : InputEvent::Kind::TouchDown, _number, pixels);
  _at = pixels;
  _isDown = true;
}

void Finger::Lift() {
  if (_isDown) Feed(InputEvent::Kind::TouchUp, _number, _at);
  _isDown = false;
}

}  // namespace engine::test
