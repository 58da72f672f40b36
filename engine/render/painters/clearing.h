#pragma once
// Still things that stand between a camera and what it is there to show, as a tree before a driver's car: they turn
// see-through for as long as they hide it. Only for the renderer.

#include <vector>

#include "engine/math/vec.h"
#include "engine/render/painters/model_level.h"

namespace engine {

struct Sphere;

class Clearing {
 public:
  // Once a frame, before the things are asked about. A radius of 0: nothing is to be kept in sight.
  void Begin(Vec3 eye, Vec3 subject, float radius, float seconds);
  // From 1, as it is, to nearly clear, or to 0 around the eye itself. Houses stay as they are. The address of the
  // thing is only there to know it again.
  float OpacityOf(const void* thing, const Model& model, const Instance& instance, const Sphere& sphere);

 private:
  struct Thinned {
    const void* thing;
    float opacity;
    bool isAsked;
  };
  bool Hides(const Model& model, const Instance& instance, const Sphere& sphere) const;

  std::vector<Thinned> _thinned;
  Vec3 _eye;
  std::vector<Vec3> _sights;  // from the eye to the subject: its middle first
  float _step = 0;
};

}  // namespace engine
