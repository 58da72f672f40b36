#pragma once

#include "engine/base/object.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vehicles {

// The widgets of the driving screen. Any may be missing.
struct CarUIClass {
  engine::Ref<engine::Node> tachometer;
  engine::Ref<engine::Node> tachometerNeedle;  // turned about its z
  engine::Ref<engine::Label> speedText, gearText;
  engine::Ref<engine::Node> hornButton, sirenButton;
  engine::Ref<engine::Image> exitButton;
};

// Keeps those widgets true. It touches one only when what it shows changes: each touch rebuilds the screen.
class Dashboard {
 public:
  static constexpr float TachometerUpdateInterval = 0.05f;  // s
  static constexpr float NeedleMinAngleDelta = 0.75f;       // degrees
  static constexpr const char *GearReverse = "R", *GearNeutral = "N";
  static constexpr float SpeedEdgeToAskExit = 20;

  explicit Dashboard(const CarUIClass& widgets) : _widgets(widgets) {}
  void Reset(IVehicle* vehicle);  // for another vehicle, or none
  void Refresh(IVehicle& vehicle);

 private:
  enum class GearUiState { Neutral, Reverse, Normal };
  struct CarUiState {
    bool Initialized = false;
    int Speed = 0, Gear = 0;
    float NeedleAngle = 0, NextTachometerUpdateTime = 0;
    GearUiState GearState = GearUiState::Neutral;
  };

  void ShowSpeed(float speed);
  void ShowWayOut(bool canExit);
  void ShowGear(const IVehicleTachometer& tachometer, float speed);
  void ShowNeedle(float rpm);

  const CarUIClass& _widgets;
  CarUiState _shown;
};

}  // namespace vehicles
