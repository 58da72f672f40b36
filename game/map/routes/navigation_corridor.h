#pragma once
// A box in which routes are pulled to the middle: on a pier or a bridge the shortest way would hug the rail.
// It lies along its node's forward.

#include <vector>

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace map {

class NavigationCorridor : public engine::Component {
 public:
  engine::Vec3 size{10, 6, 100};       // metres across, up and along
  float endBlend = 15, sideBlend = 3;  // metres beyond it in which its pull fades

  // Of all that are active.
  static bool Any() { return !_corridors.empty(); }
  static bool Touches(engine::Vec3 from, engine::Vec3 to);
  static engine::Vec3 Straighten(engine::Vec3 point, float weight);

  engine::Vec3 Pull(engine::Vec3 point, float weight) const;
  engine::Bounds GetInfluenceBounds() const;
  static float Fade(float outside, float blend) {
    return outside <= 0 ? 1 : engine::Clamp01(1 - outside / blend);
  }

  void OnEnabled() override { _corridors.push_back(this); }
  void OnDisabled() override { std::erase(_corridors, this); }

 private:
  static inline std::vector<NavigationCorridor*> _corridors;
};

}  // namespace map
