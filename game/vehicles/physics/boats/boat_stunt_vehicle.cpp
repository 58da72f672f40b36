#include "game/vehicles/physics/boats/boat_stunt_vehicle.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/core/base/tags_layers.h"
#include "game/vehicles/physics/boats/boat_controller.h"

namespace vehicles {

using core::TagsLayers;
using engine::TheClock;
using engine::Vec3;

namespace {
constexpr float kMinAirTime = 0.3f, kContactMemory = 0.1f;  // s
}

bool BoatStuntVehicle::IsGrounded() const { return _airTime < kMinAirTime; }
bool BoatStuntVehicle::IsCrashing() const { return _controller.IsCapsized(); }
Vec3 BoatStuntVehicle::Position() const { return GetNode().Position(); }
float BoatStuntVehicle::Speed() const { return _controller.body.Velocity().Length(); }
Vec3 BoatStuntVehicle::LocalVelocity() const {
  return GetNode().Rotation().Inverse() * _controller.body.Velocity();
}
Vec3 BoatStuntVehicle::LocalAngularVelocity() const {
  return GetNode().Rotation().Inverse() * AngularVelocity();
}
Vec3 BoatStuntVehicle::AngularVelocity() const { return _controller.body.AngularVelocity(); }
void BoatStuntVehicle::AddBoost(float amount) { _controller.AddNitro(amount); }

void BoatStuntVehicle::OnFixedUpdate() {
  const bool isResting = _controller.IsGrounded() || _controller.IsFlipping() ||
                         TheClock().Time() - _lastContactTime < kContactMemory;
  _airTime = isResting ? 0 : _airTime + TheClock().FixedDeltaTime();
}

void BoatStuntVehicle::OnContactStay(const engine::Contact& contact) {
  static const core::LayerSet solid =
      TagsLayers::GetGroundLayers() | TagsLayers::MaskOf({TagsLayers::LayerDefault});
  if (solid.Contains(contact.other.layer)) _lastContactTime = TheClock().Time();
}

}  // namespace vehicles
