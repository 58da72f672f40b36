#pragma once

namespace engine {
class RigidBody;
}

namespace scene {

struct RagdollBuoyancySettings {
  float buoyancyAcceleration = 3;             // m/s² upwards at full depth
  float fullBuoyancyDepth = 1;                // m
  float waterDrag = 2, waterAngularDrag = 2;  // share of its speed that it loses each second
  float floatUpSpeed = 0.8f;                  // m/s: the fastest that it rises, and sinks in water
};

class RagdollBuoyancy {
 public:
  // One physics step of a limb in the sea, or just above it. Its own gravity must be off.
  static void Apply(engine::RigidBody& body, const RagdollBuoyancySettings& settings, float deltaTime);
};

}  // namespace scene
