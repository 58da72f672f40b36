#pragma once
// A finger on the screen of a test, which touches things by their names.
//
//   Finger finger(engine);
//   finger.Tap("Settings/Close");   // InvalidOperation, and why, when a player could not tap it either
//   finger.Press("Move"), finger.Slide({0, 150}, 2), finger.Release();   // two seconds of walking

#include <cstdint>
#include <string_view>

#include "engine/math/vec.h"

namespace engine::test {

class TestEngine;

class Finger {
 public:
  explicit Finger(TestEngine& engine, int number = 1) : _engine(engine), _number(number) {}

  void Tap(std::string_view element);
  void Tap(Vec2 pixels);
  void Press(std::string_view element);
  void Press(Vec2 pixels);
  void Slide(Vec2 pixels, double seconds = 0.2);  // evenly; the finger stays down
  void Release();

  // For several fingers at a time: what it does counts in the next frame, which the caller runs.
  void Rest(Vec2 pixels);  // comes down there, or moves there
  void Lift();
  bool IsDown() const { return _isDown; }
  Vec2 At() const { return _at; }

 private:
  TestEngine& _engine;
  int64_t _number;
  Vec2 _at;
  bool _isDown = false;
};

}  // namespace engine::test
