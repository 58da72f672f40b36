#pragma once

#include "engine/scene/component.h"

namespace scene {

// Read in place of the rigid body's own mass where a hit is judged: its force is this times the speed, and 1000 kills.
class VirtualMass : public engine::Component {
 public:
  float mass = 1;  // kg
};

}  // namespace scene
