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
  _at = pixels;
  Feed(InputEvent::Kind::TouchDown, _number, _at);
  _engine.Frames(1);
}

void Finger::Slide(Vec2 pixels, double seconds) {
  int frames = std::max(1, int(std::lround(seconds / TestEngine::kFrame)));
  Vec2 from = _at;
  for (int i = 1; i <= frames; ++i) {
    _at = from + pixels * (float(i) / float(frames));
    Feed(InputEvent::Kind::TouchMove, _number, _at);
    _engine.Frames(1);
  }
}

void Finger::Release() {
  Feed(InputEvent::Kind::TouchUp, _number, _at);
  _engine.Frames(1);
}

}  // namespace engine::test
