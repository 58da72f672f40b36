#pragma once
// What a car in traffic asks of the physics: where the road is, how far it is free, and whether the car would fit
// somewhere. A query that finds more than it has room for counts as blocked.

#include <array>
#include <vector>

#include "engine/physics/physics.h"
#include "game/vehicles/physics/traffic/traffic_motor_parts.h"

namespace vehicles {

class TrafficRoadProbe final : public ITrafficRoadProbe {
 public:
  // With `observeDynamicObjects`, bodies and people are left to the observer.
  TrafficRoadProbe(engine::RigidBody& body, const TrafficVehicleSettings& settings,
                   engine::LayerMask groundMask, engine::LayerMask obstacleMask,
                   const TrafficVehicleSize& size, bool observeDynamicObjects);

  bool TryGetGround(engine::Vec3 routePosition, const engine::Quat& heading,
                    TrafficGroundPose& ground) override;
  float GetClearDistance(engine::Vec3 position, const engine::Quat& rotation, float distance) override;

 private:
  bool TryCastGround(engine::Vec3 position, engine::Vec3& point) const;
  bool IsObstacle(const engine::Hit& hit) const;

  engine::RigidBody& _body;
  const TrafficVehicleSettings& _settings;
  const engine::LayerMask _groundMask, _obstacleMask;
  const engine::Vec3 _dimensions;  // half sizes of the box that is swept ahead
  const float _front, _rear;
  const bool _observeDynamicObjects;
};

class TrafficRecoveryProbe final : public ITrafficRecoveryProbe {
 public:
  TrafficRecoveryProbe(engine::RigidBody& body, engine::LayerMask groundMask, engine::LayerMask obstacleMask)
      : _body(body), _groundMask(groundMask), _obstacleMask(obstacleMask) {}

  bool IsClear(engine::Vec3 position, const engine::Quat& rotation) override;

 private:
  bool IsInTheWay(const engine::Found& neighbor, engine::Vec3 position, const engine::Quat& turn) const;

  engine::RigidBody& _body;
  const engine::LayerMask _groundMask, _obstacleMask;
};

}  // namespace vehicles
