#include "engine/physics/physics.h"

namespace engine {

struct Physics::World {};

Physics::Physics() { std::fill(std::begin(_matrix), std::end(_matrix), kAllLayers); }
Physics::~Physics() = default;
void Physics::BeginSteps() {}
void Physics::Step(float) {}
void Physics::Interpolate(float) {}

}  // namespace engine
