#pragma once
// The measurements of how a car drives. Who derives from it says where the car is and how its controls are worked.
// Each measurement wants a fresh start, with level ground ahead. Speeds are km/h.

#include <functional>

#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "engine/testing/test_engine.h"
#include "game/vehicles/physics/dynamics/vehicle_parent.h"

namespace vehicles::test {

class HandlingTrial {
 public:
  virtual ~HandlingTrial() = default;

  ::engine::Node& Root() const { return *_car; }
  ::engine::RigidBody& Body() const { return *Chassis().rb; }
  VehicleParent& Chassis() const { return _car->Require<VehicleParent>(); }
  float Speed() const { return Body().Velocity().Length() * 3.6f; }
  float Heading() const { return _heading; }  // degrees to the right since the start, whole turns included
  // Level on top, or rising along its z. So many metres ahead of the car.
  ::engine::Node& AddSlab(float ahead, ::engine::Vec3 size, bool rises, float yaw = 0);
  // It goes on from there at the speed that it has, and that is its start from now on.
  void CarryTo(::engine::Vec3 ground, float yaw);

  void Run(float seconds, const std::function<void()>& eachStep = nullptr);
  // How long it took; infinite if too long.
  float RunUntil(const std::function<bool()>& condition, float seconds);
  virtual void Cruise(float speed);  // brings it there
  void HoldSpeed(float speed);       // for one step

  // --- measurements ---
  float SecondsTo(float speed);
  float TopSpeed(bool withNitro);  // one tank of it, once the engine alone gives no more
  float BrakingDistance(float speed);
  float SecondsToRollOut(float speed);  // from there to a stand with no pedal touched
  float ReverseSpeed();
  float HillClimb(float degrees);  // metres in six seconds, from standing
  float Creep(float seconds);      // metres, with nobody at the controls
  struct Circle {
    float radius, lean, slide;  // m; degrees outwards; most degrees between heading and course
  };
  Circle FullLock(float speed, float seconds = 6);  // speed 0: as fast as it goes with nitro
  float HandBrakeTurn(float speed);
  struct Jolt {
    float speedLost, turned;
  };
  Jolt OverKerb(float speed, float yaw);
  Jolt OverWhatIsAhead(float speed, float metres);
  struct Jump {
    float length, landingSpeed, turned;
  };
  Jump OverRamp(float speed, float length, float height, float steeringInAir = 0);
  Jump OverEdge(float ahead, float steeringInAir);  // of a ramp that is there
  float SecondsOffItsRoof();
  int CountStunts(const std::function<void()>& driving);  // of the longest combo that was scored

 protected:
  void Begin(::engine::test::TestEngine& engine, ::engine::Node& car, float groundHeight, float step);

  virtual void SetPedal(float pedal) = 0;  // -1 to 1
  virtual void SetSteering(float steering) = 0;
  virtual void SetHandBrake(bool isPulled) = 0;
  virtual void SetNitro(bool isPressed) = 0;
  virtual void BeforeStep() {}
  void LetGo();

 private:
  float Along() const;  // metres from the start, in the way that it faced there
  bool IsGrounded() const { return Chassis().groundedWheels > 0; }
  void KeepNearStart();

  ::engine::test::TestEngine* _engine = nullptr;
  ::engine::Ref<::engine::Node> _car;
  ::engine::Vec3 _start;
  float _step = 0, _startYaw = 0, _heading = 0;
};

}  // namespace vehicles::test
