/*
 * Declares the vehicle's instruments and a frame counter, both components that refresh their
 * labels in OnUpdate. The labels and meters are to be set from outside before use, while the
 * vehicle's parts are found by Initialize.
 */
#pragma once

#include "engine/scene/node.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace vehicles {

class Motor;
class PropertyToggleSetter;
class StuntDetect;
class Transmission;
class VehicleParent;

// The instruments of the proving ground.
class VehicleHud : public engine::Component {
 public:
  engine::Ref<engine::Label> speedText, gearText, propertySetterText, stuntText, scoreText;
  engine::Ref<engine::Slider> rpmMeter, boostMeter;
  // Read by Initialize, so a later change counts from the next vehicle on.
  bool stuntMode = true;

  void Initialize(engine::Node& newVehicle);
  void OnUpdate() override;

 private:
  std::string GearText() const;
  void ShowStunts();

  engine::Ref<VehicleParent> _vp;
  engine::Ref<Motor> _engine;
  engine::Ref<Transmission> _trans;
  // Empty when stuntMode was off or the vehicle has no detector.
  engine::Ref<StuntDetect> _stunter;
  engine::Ref<PropertyToggleSetter> _propertySetter;
  float _stuntEndTime = -1;  // s that the last title is still shown
};

class PerformanceStats : public engine::Component {
 public:
  engine::Ref<engine::Label> fpsText;
  void Restart();  // the scene
  void OnUpdate() override;

 private:
  float _fpsUpdateTime = 1;
  int _frames = 0;
};

}  // namespace vehicles
