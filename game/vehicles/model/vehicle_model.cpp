#include "game/vehicles/model/vehicle_model.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"

namespace vehicles {

using engine::Color;
using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

const VehicleShape& Known(const std::string& name) {
  if (const VehicleShape* shape = FindVehicleShape(name)) return *shape;
  throw engine::KeyNotFound("There is no vehicle \"" + name + "\".");
}

struct Shine {
  Color color;
  float radius;  // m
};
Shine ShineOf(LampSpot::Kind kind) {
  switch (kind) {
    case LampSpot::Kind::Head:
      return {Color::Hex(0xFFF0C8, 0.8f), 0.55f};
    case LampSpot::Kind::Tail:
      return {Color::Hex(0xFF3A2E, 0.6f), 0.4f};
    case LampSpot::Kind::BlueBeacon:
      return {Color::Hex(0x3F7FFF, 1), 1};
    default:
      return {Color::Hex(0xFF3A3A, 1), 1};
  }
}
bool IsBeacon(LampSpot::Kind kind) {
  return kind == LampSpot::Kind::BlueBeacon || kind == LampSpot::Kind::RedBeacon;
}

}  // namespace

VehicleModel::VehicleModel(const std::string& name, Color color) : _shape(Known(name)), _color(color) {}

void VehicleModel::Assemble() {
  if (_body) return;
  _body = &Node::Create("Body", &GetNode());
  auto& body = _body->AddComponent<engine::MeshRenderer>(_shape.body, _color);
  body.contactShade = _shape.Width() * 0.85f;
  for (size_t i = 0; i < _shape.wheels.size(); ++i) {
    Node& wheel = Node::Create("Wheel " + std::to_string(i + 1), &GetNode());
    wheel.SetLocalPosition(_shape.wheels[i].center);
    wheel.AddComponent<engine::MeshRenderer>(_shape.wheel);
    _wheels.push_back(&wheel);
  }
  for (const RotorSpot& spot : _shape.rotors) {
    Node& rotor = Node::Create("Rotor", _body);
    rotor.SetLocalPose(spot.center, spot.Turn());
    rotor.SetLocalScale({spot.radius, spot.radius, spot.radius});
    rotor.AddComponent<engine::MeshRenderer>(_shape.rotor);
    _rotors.push_back(&rotor);
  }
  for (const LampSpot& lamp : _shape.lamps) {
    Node& node = Node::Create("Lamp", _body);
    node.SetLocalPosition(lamp.position);
    Shine shine = ShineOf(lamp.kind);
    _glows.push_back(&node.AddComponent<engine::GlowSprite>(shine.color, shine.radius, !IsBeacon(lamp.kind)));
  }
  Node& front = Node::Create("Beam", _body);
  front.SetLocalPosition({0, 0.5f, _shape.Length() / 2});
  _beam = &front.AddComponent<engine::GroundLight>(Color::Hex(0xFFE6B0, 0.7f), 3.4f, 11.0f);
  Node& round = Node::Create("Beacon light", _body);
  _beaconLight = &round.AddComponent<engine::GroundLight>(Color::Hex(0x3F7FFF, 0.9f), 9.0f, 9.0f);
  Roll(0, 0);
  SetLamps(_lamps);
  SetSiren(_siren);
}

void VehicleModel::SetColor(Color color) {
  _color = color;
  if (_body) _body->Require<engine::MeshRenderer>().tint = color;
}

void VehicleModel::SetLamps(bool on) {
  _lamps = on;
  if (!_body) return;
  _body->Require<engine::MeshRenderer>().glow = on ? 1.0f : 0.0f;
  _beam->SetEnabled(on);
  for (size_t i = 0; i < _glows.size(); ++i) {
    if (!IsBeacon(_shape.lamps[i].kind)) _glows[i]->SetEnabled(on);
  }
}

void VehicleModel::SetBrakes(bool on) {
  for (size_t i = 0; i < _glows.size(); ++i) {
    if (_shape.lamps[i].kind != LampSpot::Kind::Tail) continue;
    _glows[i]->atNightOnly = !on;
    _glows[i]->color.a = on ? 1.0f : ShineOf(LampSpot::Kind::Tail).color.a;
    _glows[i]->SetEnabled(on || _lamps);
  }
}

void VehicleModel::SetSiren(bool on) {
  _siren = on;
  if (!_body) return;
  _beaconLight->SetEnabled(on);
  for (size_t i = 0; i < _glows.size(); ++i) {
    if (IsBeacon(_shape.lamps[i].kind)) _glows[i]->SetEnabled(on);
  }
}

void VehicleModel::OnUpdate() {
  if (rotorSpeed != 0) {
    _rotorAngle = std::fmod(_rotorAngle + rotorSpeed * 360 * engine::TheClock().DeltaTime(), 360.0f);
    for (size_t i = 0; i < _rotors.size(); ++i) {
      _rotors[i]->SetLocalRotation(_shape.rotors[i].Turn() * Quat::Yaw(_rotorAngle));
    }
  }
  if (!_siren) return;
  constexpr float flashesPerSecond = 3.2f;
  bool left = std::fmod(engine::TheClock().Time() * flashesPerSecond, 2.0f) < 1;
  for (size_t i = 0; i < _glows.size(); ++i) {
    const LampSpot& lamp = _shape.lamps[i];
    if (!IsBeacon(lamp.kind)) continue;
    bool shines = (lamp.position.x < 0) == left;
    _glows[i]->color.a = shines ? 1.0f : 0.08f;
    if (shines) _beaconLight->color = ShineOf(lamp.kind).color;
  }
}

void VehicleModel::Roll(float metres, float steering) {
  _rolled = std::fmod(_rolled + metres / _shape.wheelRadius * engine::kRadToDeg, 360.0f);
  for (size_t i = 0; i < _wheels.size(); ++i) {
    // The outer side of the mesh is +x; wheels on the left are turned round.
    bool turned = _shape.wheels[i].center.x < 0;
    Quat steer = Quat::Yaw(_shape.wheels[i].steers ? steering : 0);
    _wheels[i]->SetLocalRotation(steer * Quat::FromEuler(_rolled, 0, 0) * Quat::Yaw(turned ? 180.0f : 0.0f));
  }
}

}  // namespace vehicles
