#pragma once
// Flies a helicopter: its height by its own lever, everything else by an autopilot that pushes and turns it.

#include "engine/scene/component.h"
#include "game/minigames/races/ai/race_air_driver_brain.h"

namespace scene {
class IDamage;
}  // namespace scene
namespace vehicles {
class HelicopterController;
}  // namespace vehicles

namespace minigames {

class RaceHelicopterAutopilot : public engine::Component {
 public:
  using Settings = RacesHelicopterDriverConfig::ControlSettings;

  void Initialize(engine::RigidBody& body, scene::IDamage* damage, const Settings& settings);
  void SetVelocity(engine::Vec3 velocity, engine::Vec3 heading);  // both level; it holds them until Clear
  void Clear();
  void OnFixedUpdate() override;

 private:
  engine::Ref<engine::RigidBody> _body;
  engine::Ref<scene::IDamage> _damage;
  const Settings* _settings = nullptr;
  engine::Vec3 _velocity, _heading;
  engine::Vec2 _tilt;  // pitch and roll, degrees
};

class RaceHelicopterDriverBrain final : public RaceAirDriverBrain {
 public:
  static constexpr int VerticalPreviewSteps = 6;

  RaceHelicopterDriverBrain(const RaceAirTrackData& track, const RacesHelicopterDriverConfig& config,
                            int seed, float gateRadiusMargin)
      : RaceAirDriverBrain(track, config, seed, gateRadiusMargin), _control(config.Control) {}

  void PrepareFlight(float speed) override;

 private:
  bool CanFly(vehicles::IVehicle& vehicle) const override;
  void OnBound(vehicles::IVehicle& vehicle) override;
  void OnUnbound() override;
  void OnStopped() override;
  void OnMoved() override;
  void Fly(float deltaTime) override;

  float GetRaceSpeed(engine::Vec3 aim) const;
  float GetVerticalSpeed(engine::Vec3 aim, engine::Vec3 velocity) const;
  void ApplyControls(engine::Vec3 aim, float speed, float deltaTime);

  const RaceHelicopterAutopilot::Settings& _control;
  engine::Ref<vehicles::HelicopterController> _controller;
  engine::Ref<RaceHelicopterAutopilot> _autopilot;
  engine::Vec3 _holdPosition;  // where he hovers while he does not race
  float _verticalSpeed = 0;    // that he wants, m/s
};

}  // namespace minigames
