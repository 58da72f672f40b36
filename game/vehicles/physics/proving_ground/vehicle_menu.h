#pragma once

#include <vector>

#include "engine/scene/node.h"

namespace engine {
class Toggle;
}

namespace vehicles {

class CameraControl;
class CarData;
class MobileInput;
class VehicleHud;

// Puts vehicles on the proving ground. They are bare: wheels, engine and assists, without the game's car around them.
class VehicleMenu : public engine::Component {
 public:
  CameraControl* cam = nullptr;
  VehicleHud* hud = nullptr;
  MobileInput* touchControls = nullptr;
  engine::Vec3 spawnPoint, spawnRot{0, 0, 1};  // the latter is where they look
  std::vector<const CarData*> vehicles;
  const CarData* chaseVehicle = nullptr;        // takes no dents
  const CarData* chaseVehicleDamage = nullptr;  // does
  engine::Ref<engine::Toggle> autoShiftToggle, assistToggle, stuntToggle, camToggle, tiltToggle;
  engine::Ref<engine::Node> newVehicle;
  float chaseCarSpawnTime = 0;  // s until another may come

  static engine::Node& SpawnBare(const CarData& data, engine::Vec3 ground, engine::Vec3 forward);
  void SpawnVehicle(size_t index);
  void SpawnNextVehicle() { SpawnVehicle((_index + 1) % vehicles.size()); }
  void SpawnChaseVehicle() { SpawnChaser(*chaseVehicle, false); }
  void SpawnChaseVehicleDamage() { SpawnChaser(*chaseVehicleDamage, true); }
  void ApplyToggles();
  void ChangeSteering();
  void ResetVehicle();

  void OnStarted() override { SpawnVehicle(0); }
  void OnUpdate() override;

 private:
  void SpawnChaser(const CarData& data, bool takesDents);
  void AddControls(engine::Node& vehicle);

  size_t _index = 0;
  std::vector<engine::Ref<engine::Node>> _chasers;
};

}  // namespace vehicles
