#pragma once
// Shows a vehicle below its node: the body, each wheel and rotor as a node of its own, and lamps that shine at night.

#include "engine/scene/component.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace engine {
class GlowSprite;
class GroundLight;
}  // namespace engine

namespace vehicles {

class VehicleModel : public engine::Component {
 public:
  // `name` as in FindVehicleShape; throws KeyNotFound for an unknown one.
  explicit VehicleModel(const std::string& name, engine::Color color = engine::Color::Hex(0xE4572E));

  const VehicleShape& Shape() const { return _shape; }
  engine::Node& Body() const { return *_body; }
  engine::Node& Wheel(size_t index) const {
    return *_wheels[index];
  }  // its z points forwards while it goes straight
  void SetColor(engine::Color color);
  void SetLamps(bool on);  // they shine only at night
  void SetBrakes(bool on);
  void SetSiren(bool on);  // of those that have beacons

  // For whoever has no physics of his own: turns the wheels as if it had rolled so far. Degrees to the right.
  void Roll(float metres, float steering);
  float rotorSpeed = 0;  // turns a second

  // Makes its nodes now, for a builder that hangs things on them; otherwise when it comes to life.
  void Assemble();

  void OnCreated() override { Assemble(); }
  void OnUpdate() override;

 private:
  const VehicleShape& _shape;
  engine::Color _color;
  engine::Node* _body = nullptr;
  std::vector<engine::Node*> _wheels, _rotors;
  std::vector<engine::GlowSprite*> _glows;  // as the shape's lamps
  engine::GroundLight *_beam = nullptr, *_beaconLight = nullptr;
  float _rolled = 0, _rotorAngle = 0;  // degrees
  bool _lamps = true, _siren = false;
};

}  // namespace vehicles
