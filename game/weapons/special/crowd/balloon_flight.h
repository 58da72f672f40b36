#pragma once
// One unit on a balloon: it rises to a ceiling, hangs there until the balloon is gone, falls, and comes to rest.

#include <vector>

#include "engine/scene/node.h"
#include "game/npc/spawning/loan.h"
#include "game/vehicles/physics/simulation/vehicle_physics_bridge.h"
#include "game/weapons/special/special_links.h"

namespace npc {
class CarUnit;
class HumanBotUnit;
}  // namespace npc

namespace weapons {

// While it lives its unit is kept in the world.
class BalloonFlight {
 public:
  static constexpr float MaxLiftAcceleration = 15,
                         LiftSpeedGain = 5;                         // m/s², and for each m/s that is missing
  static constexpr float MaxFallSpeed = 30;                         // m/s
  static constexpr float DropTimeout = 30, LandedStillTime = 0.5f;  // seconds

  // The acceleration upwards that brings a body to the ceiling and holds it there. It never pulls down.
  static float LiftAcceleration(float verticalSpeed, float belowCeiling, float liftSpeed, float gravity);

  virtual ~BalloonFlight() = default;
  bool Update();                        // every frame; false once it is down
  virtual void End();                   // hands the unit back, wherever it is
  virtual bool Land() { return true; }  // when it is down; false: there is no place for it here

 protected:
  BalloonFlight(const FunGunsManagerData& data, npc::IUnit& unit, float duration);
  void Start(engine::Node& topPoint, engine::Vec3 position, float liftHeight);
  engine::Vec3 LiftImpulse(float mass, float verticalSpeed, float height, float liftSpeed) const;

  virtual bool IsValid() const = 0;  // else it counts as down
  virtual void Lift() = 0;
  virtual bool MayRest() const = 0;

  const FunGunsManagerData& _data;
  std::vector<engine::Ref<engine::RigidBody>> Bodies;

 private:
  void DetachBalloon();
  bool Fall(float now);

  npc::Loan<npc::IUnit> _unit;
  engine::Ref<engine::Node> _balloonObject;
  float _endForceApplyTimestamp, _stillTimestamp;  // game time
  float _ceilingY = 0;
};

// He hangs limp by his head.
class HumanFlight : public BalloonFlight {
 public:
  static std::unique_ptr<BalloonFlight> TryStart(const FunGunsManagerData& data, npc::HumanBotUnit& unit);
  void End() override;
  bool Land() override;

 private:
  HumanFlight(const FunGunsManagerData& data, npc::HumanBotUnit& unit, engine::Node& topPoint);
  bool IsValid() const override;
  void Lift() override;
  bool MayRest() const override;

  engine::Ref<npc::HumanBotUnit> _human;
  engine::Ref<engine::RigidBody> _head;
};

class VehicleFlight : public BalloonFlight {
 public:
  static std::unique_ptr<BalloonFlight> TryStart(const FunGunsManagerData& data, npc::CarUnit& unit);
  void End() override;

 private:
  VehicleFlight(const FunGunsManagerData& data, npc::CarUnit& unit, engine::RigidBody& body,
                const vehicles::VehiclePhysicsInteraction& interaction);
  bool IsValid() const override { return _interaction.IsCurrent() && Bodies[0]; }
  void Lift() override;
  bool MayRest() const override;

  engine::Ref<engine::Node> _topPoint;
  vehicles::VehiclePhysicsInteraction _interaction;
};

}  // namespace weapons
