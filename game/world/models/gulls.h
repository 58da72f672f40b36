#pragma once
// Gulls that circle over the beach.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace world {

class Gulls : public engine::Component {
 public:
  // They keep around places along the line from here to there.
  Gulls(engine::Vec3 from, engine::Vec3 to, int count) : _from(from), _to(to), _count(count) {}

  void OnCreated() override;
  void OnUpdate() override;

 private:
  struct Bird {
    engine::Node *body = nullptr, *wings[2] = {};
    engine::Vec3 center;
    float radius = 0, angle = 0, speed = 0, phase = 0;  // m, radians, m/s (below 0: the other way round)
  };
  engine::Vec3 _from, _to;
  int _count;
  std::vector<Bird> _birds;
};

}  // namespace world
