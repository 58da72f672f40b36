// Helicopters and planes as a designer tunes them (content/vehicles/aircraft.json), and how they are put together.

#include "engine/audio/audio.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/vehicles/physics/aircraft/helicopter_controller.h"
#include "game/vehicles/physics/aircraft/rotor_controller.h"
#include "game/vehicles/physics/aircraft/simple_air_plane_controller.h"
#include "game/vehicles/physics/kind_data.h"
#include "game/vehicles/physics/vehicle_fitting.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

using engine::Axis;
using engine::Node;
using engine::Vec3;

template <class Settings>
struct AircraftTuning {
  Settings flight;
  engine::AudioClip* engineSound = nullptr;
  void Fields(engine::Archive& a) { a("flight", flight)("engineSound", engineSound, engine::MayBeMissing); }
};

namespace {

constexpr float kSoundReach = 240;  // m

// It turns about its root, wherever its tail is, and takes no patch of shade up into the air.
void PrepareBody(VehicleBuild& build) {
  build.model.Body().Require<engine::MeshRenderer>().contactShade = 0;
  build.body.SetCenterOfMass({});
  build.body.SetContinuous(true);
  build.body.SetInertiaTensor(BoxInertia(build.shape.Bounds().Size(), build.data.mass));
}

RotorController& AddRotor(VehicleBuild& build, size_t index) {
  const RotorSpot& spot = build.shape.rotors[index];
  Node& hub = build.Add("Rotor hub", spot.center);
  build.model.Rotor(index).SetParent(&hub);
  return hub.AddComponent<RotorController>(spot.isFlat ? Axis::Y : spot.facesForward ? Axis::Z : Axis::X);
}

engine::AudioSource& AddEngineSound(VehicleBuild& build, const engine::AudioClip* clip) {
  engine::AudioSource& sound = AddSound(build.Add("Engine", build.shape.motor), clip, true, kSoundReach);
  sound.dopplerLevel = 0.5f;
  return sound;
}

}  // namespace

class HelicopterData : public KindData<HelicopterData, AircraftTuning<HelicopterSettings>> {
 public:
  void Check(const std::function<void(std::string)>& report) const override {
    VehicleData::Check(report);
    if (!(flight._maxEngineForce > 0)) report("flight.maxEngineForce: must be above 0");
    if (!(flight.maxHeight > 0)) report("flight.maxHeight: must be above 0");
  }

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override {
    constexpr float kBelowSkids = 0.1f;  // m
    PrepareBody(build);
    auto& helicopter = build.root.AddComponent<HelicopterController>(build, flight);
    helicopter.groundChecker = Node::Create("Ground checker", &build.root);
    helicopter.groundChecker->SetLocalPosition({0, -rootHeight - kBelowSkids, 0});
    helicopter.engineSoundSource = AddEngineSound(build, engineSound);
    for (size_t i = 0; i < build.shape.rotors.size(); ++i) {
      auto& rotors = build.shape.rotors[i].isFlat ? helicopter.mainRotors : helicopter.subRotors;
      rotors.emplace_back(AddRotor(build, i));
    }
    return &helicopter;
  }
};
ENGINE_ASSET(HelicopterData);

class PlaneData : public KindData<PlaneData, AircraftTuning<AirPlaneSettings>> {
 public:
  void Check(const std::function<void(std::string)>& report) const override {
    VehicleData::Check(report);
    if (!(flight.maxSpeed >= flight.takeOffSpeed && flight.takeOffSpeed > 0)) {
      report("flight: takeOffSpeed must lie between 0 and maxSpeed");
    }
  }

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override {
    const VehicleShape& shape = build.shape;
    PrepareBody(build);
    auto& plane = build.root.AddComponent<SimpleAirPlaneController>(build, flight);
    plane.groundChecker =
        build.Add("Ground checker", {0, flight.groundCheckDistance / 2, shape.wheels.back().center.z});
    plane.engineSoundSource = AddEngineSound(build, engineSound);
    if (!shape.rotors.empty()) plane.propeller = AddRotor(build, 0);
    for (const WheelSpot& wheel : shape.wheels) {
      plane.gear.emplace_back(
          build.collision.AddComponent<engine::SphereCollider>(shape.wheelRadius, wheel.center));
    }
    for (Vec3 exhaust : shape.exhausts) {
      Node& nozzle = build.Add("Turbine", exhaust, engine::Quat::FromEuler(-90, 0, 0));
      plane.turbineLights.emplace_back(AddParticles(nozzle, "particles/turbine"));
    }
    return &plane;
  }
};
ENGINE_ASSET(PlaneData);

}  // namespace vehicles
