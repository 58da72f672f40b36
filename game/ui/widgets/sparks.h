#pragma once
// A burst of little stars from the middle of its box, in the graphic's colour.

#include <vector>

#include "engine/anim/tween.h"
#include "engine/ui/graphic.h"

namespace ui {

class Sparks : public engine::Graphic {
 public:
  int count = 16;
  float reach = 160, size = 20;  // units
  float lifeTime = 0.7f;         // seconds of game time

  // From where the box stands now. Earlier bursts fly on.
  void Play();
  bool IsPlaying() const { return !_bursts.empty(); }

 private:
  struct Burst {
    engine::Vec2 from;  // the box's position when it began
    float turn;         // radians
    float age = 0;      // 0 to 1
  };
  void Draw(engine::Painter& painter, engine::Rect area) override;
  std::vector<std::shared_ptr<Burst>> _bursts;
};

}  // namespace ui
