#pragma once

namespace engine {
class Node;
class Scene;
}  // namespace engine

namespace vehicles {

// What a scene needs before a vehicle can drive in it: the step's factors, the masks, the kinds of ground and the
// rules of stunts, from content/vehicles/world.json. The gameplay scene has it by itself.
engine::Node& AddVehicleWorld(engine::Scene& scene, bool quickRestart = false);

}  // namespace vehicles
