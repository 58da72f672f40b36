#pragma once
// The turning part of the ferris wheel on the pier. Its legs stand in the city like a house.

#include <vector>

#include "engine/scene/component.h"

namespace world {

class FerrisWheel : public engine::Component {
 public:
  float secondsPerTurn = 90;

  void OnCreated() override;
  void OnUpdate() override;

 private:
  void Turn();
  engine::Node* _rim = nullptr;  // below this node, like the cabins
  std::vector<engine::Node*> _cabins;
  float _angle = 0;  // degrees
};

}  // namespace world
