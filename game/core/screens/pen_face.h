#pragma once
// Eyes and a mouth for whatever shall be a character.

#include "game/core/screens/pen.h"

namespace core {

struct Mood {
  engine::Vec2 look;  // -1 to 1
  float wide = 1;     // how large the pupils are
  float laugh = 0;    // how far the mouth is open; below 0: there is none
  bool oh = false, asleep = false;
};
// Two eyes, one a little larger: that alone makes things funny.
void DrawFace(const Pen& pen, engine::Vec2 at, float size, const Mood& mood);

}  // namespace core
