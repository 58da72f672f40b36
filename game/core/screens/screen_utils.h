#pragma once

#include <unordered_map>

#include "engine/math/vec.h"
#include "engine/scene/node.h"

namespace engine {
class Camera;
}

namespace core {

// Where the mark of an object goes that may lie outside of the picture.
struct FrustumIntersection {
  bool IsIntersect = false;    // it lies outside: the mark sits at the edge
  float OffsetRadius = 0;      // given: metres before the object at which the mark stops
  engine::Vec3 WorldPosition;  // of the mark
  engine::Vec2 Pivot;          // of its picture, for the side where it sits
  float Rotation = 0;          // degrees, likewise
  float IntersectionDistance = 0,
        TargetDistance = 0;  // metres: to the mark, and to where it would like to be
};

class ScreenUtils {
 public:
  // Sides: 0 left, 1 right, 2 bottom, 3 top; any other: none.
  static engine::Vec2 GetPivot(int side);
  static float GetRotation(int side);

  using Tracked = std::unordered_map<engine::Ref<engine::Node>, FrustumIntersection>;
  // Objects that are gone leave the map.
  static void UpdateIntersections(Tracked& tracked, const engine::Camera& camera);
};

}  // namespace core
