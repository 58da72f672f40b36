#pragma once
// Lamps that burn day and night: in a box round its node, along the world's axes, they stand in for sun and sky.
// Only the room that is nearest to the camera is lit.

#include "engine/math/vec.h"
#include "engine/scene/component.h"

namespace engine {

class RoomLight : public Component {
 public:
  RoomLight(Vec3 size, Color color) : size(size), color(color) {}
  Vec3 size;  // m; let it end within the walls
  Color color;

  void OnEnabled() override;
  void OnDisabled() override;
};

// By night, a soft light from the viewer's side on whoever the node belongs to. It leaves the ground as dark as it is,
// and only the last one that was switched on shines.
class FaceLight : public Component {
 public:
  explicit FaceLight(Color color, float reach = 1) : color(color), reach(reach) {}
  Color color;      // alpha: how strong it shines
  float reach;      // m
  float share = 1;  // 0..1, to fade it in

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace engine
