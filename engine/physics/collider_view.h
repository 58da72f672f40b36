#pragma once
// Draws the colliders around its node as lines, for looking for faults: put it on the camera's node. Green stands
// still, orange moves, blue sleeps, pink is a trigger.

#include <vector>

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

namespace engine {

class LineRenderer;

class ColliderView : public Component {
 public:
  explicit ColliderView(float radius = 30) : radius(radius) {}
  float radius;  // m
  LayerMask layers = kAllLayers;

  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  std::vector<Ref<LineRenderer>> _lines;
};

}  // namespace engine
