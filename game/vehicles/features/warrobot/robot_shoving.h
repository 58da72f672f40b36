#pragma once

namespace engine {
struct CapsuleHit;
}

namespace vehicles::warrobot {

class WarRobotController;

// A capsule pushes nothing by itself. This breaks what the robot walks into, or pushes it along, also a car in traffic.
void Shove(const WarRobotController& robot, const engine::CapsuleHit& hit);

}  // namespace vehicles::warrobot
