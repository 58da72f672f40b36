#pragma once

#include "engine/scene/component.h"

namespace scene {

// Read in place of the rigid body's own mass.
class VirtualMass : public engine::Component {
 public:
  float mass = 1;  // kg
};

}  // namespace scene
