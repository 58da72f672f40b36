#pragma once
// The joke of a brand in three beats: eyes look over a hill, somebody hops across it, and the answer comes while
// something goes wrong. All is a function of the seconds that have passed.

#include "game/core/screens/pen.h"
#include "game/services/adverts/house/brands.h"

namespace services {

struct BrandPlay {
  static constexpr float kHop = 3, kAnswer = 6;  // seconds
  static constexpr engine::Color kInk = engine::Color::Hex(0x14203A);

  const Brand* brand = nullptr;
  float time = 0;
  float glad = 99;  // from then on all are glad
  float hop = 0;    // how high they jump because somebody has touched them, 0 to 1

  void Draw(const core::Pen& pen, engine::Vec2 size) const;

  // An actor's head with his eyes at this place, looking that way.
  static void Peek(const core::Pen& pen, const Actor& actor, engine::Vec2 eyes, float size, engine::Vec2 look,
                   float laugh);
};

}  // namespace services
