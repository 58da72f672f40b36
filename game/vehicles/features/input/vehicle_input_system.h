#pragma once
// Where the player's driving controls meet: buttons, sticks and keys write here; PlayerVehicleInput and the
// vehicle camera read. A value stays until somebody writes it again, also from one vehicle to the next.

#include "engine/base/event.h"
#include "engine/math/vec.h"

namespace vehicles {

class VehicleInputSystem {
 public:
  static inline float Horizontal = 0, Vertical = 0;  // steering and throttle, -1 to 1
  static inline float HorizontalSecondary = 0, VerticalSecondary = 0;
  static inline float HorizontalAir = 0, VerticalAir = 0;  // rudder; lift or a plane's throttle
  static inline bool Braking = false, Shifting = false;    // hand brake and nitro
  static inline bool SpeedUp = false, SpeedDown = false;   // gears
  static inline bool SecondaryFire = false;
  static inline float CameraDeltaX = 0, CameraDeltaY = 0;  // pitch and yaw of this frame
  static inline engine::Vec2 CrosshairPosition;            // pixels

  static void SetHorizontal(float value) { Horizontal = value; }
  static void SetVertical(float value) { Vertical = value; }
  static void SetHorizontalSecondary(float value) { HorizontalSecondary = value; }
  static void SetVerticalSecondary(float value) { VerticalSecondary = value; }
  static void SetHorizontalAir(float value) { HorizontalAir = value; }
  static void SetVerticalAir(float value) { VerticalAir = value; }
  static void SetBraking(bool value) { Braking = value; }
  static void SetShifting(bool value) { Shifting = value; }
  static void SetSpeedUp(bool value) { SpeedUp = value; }
  static void SetSpeedDown(bool value) { SpeedDown = value; }
  static void SetSecondaryFire(bool value) { SecondaryFire = value; }
  static void SetCameraDeltaX(float value) { CameraDeltaX = value; }
  static void SetCameraDeltaY(float value) { CameraDeltaY = value; }
  static void SetCrosshairPosition(engine::Vec2 pixels) { CrosshairPosition = pixels; }

  static inline engine::Event<> OnResetVehicle, OnActivateHorn, OnSwitchCamera, OnExitVehicle;
  static inline engine::Event<> OnActivateSiren, OnDeactivateSiren, OnToggleSiren, OnToggleVehicleMusic;
  static inline engine::Event<> OnPrimaryFire, OnEjectionExitVehicle;
  static inline engine::Event<int> OnExtraSecondaryFire;

  static void ResetVehicle() { OnResetVehicle(); }
  static void ActivateHorn() { OnActivateHorn(); }
  static void SwitchCamera() { OnSwitchCamera(); }
  static void ExitVehicle() { OnExitVehicle(); }
  static void ActivateSiren() { OnActivateSiren(); }
  static void DeactivateSiren() { OnDeactivateSiren(); }
  static void ToggleSiren() { OnToggleSiren(); }
  static void ToggleVehicleMusic() { OnToggleVehicleMusic(); }
  static void FirePrimary() { OnPrimaryFire(); }
  static void FireExtraSecondary(int typeId) { OnExtraSecondaryFire(typeId); }
  static void EjectionExitVehicle() { OnEjectionExitVehicle(); }

  // Lets go of everything; the crosshair stays where it is.
  static void ResetInput();
  // At the start of a run.
  static void Init();
};

}  // namespace vehicles
