#pragma once
// The screen of the player who drives: the controls of his kind of vehicle, the buttons that all kinds share, and
// the dashboard. It only switches its parts on and off; what they do is VehicleControlUiView's business.

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace engine {
class Box;
class Image;
}  // namespace engine
namespace ui {
class ShiftableControl;
}

namespace vehicles {

class IEnterableVehicle;
class NitroReloadWidget;
class PlayerVehicleObserver;
class ReloadShade;
class TakeOffTip;
class VehicleControlUiView;
class VehicleMusicPlayer;

class VehicleScreen : public engine::Component {
 public:
  static constexpr const char* EjectionControlName = "vehicle_ejection";

  engine::Ref<engine::Node> carControls;  // of boats too
  engine::Ref<engine::Node> helicopterControls, planeControls, robotControls, dragonControls;
  engine::Ref<engine::Box> robotCrosshair;
  std::string musicOnSprite = "music", musicOffSprite = "driving/music off";
  engine::Ref<engine::Image> musicButton;
  engine::Ref<ReloadShade> primaryReload, stompReload;
  engine::Ref<engine::Node> firePrimaryButton, fireSecondaryButton, ejectionButton, exitButton;
  std::vector<engine::Ref<ui::ShiftableControl>> secondaryFireNeighbours;
  engine::Ref<VehicleControlUiView> VehicleControlUi;
  engine::Ref<engine::Node> NitroButton;
  engine::Ref<vehicles::NitroReloadWidget> NitroReloadWidget;
  engine::Ref<TakeOffTip> takeOffTip;

  void Init(VehicleMusicPlayer& musicPlayer, PlayerVehicleObserver& playerVehicleObserver,
            state::SaveMachine& saveMachine, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();
  void OnUpdate() override;

  // Off, no button lets him out; on again, each is as it was.
  void SetExitControlsVisible(bool visible);
  bool AreExitControlsHidden() const { return _suspendedExitButton.has_value(); }
  // For the reports. Nothing before Init.
  void OnControlClick(const std::string& name);
  void OnEjectionControlClick() { OnControlClick(EjectionControlName); }

 private:
  void RefreshMusic();
  void OnMusicStateChanged(bool) { RefreshMusic(); }
  void ShowPrimary();
  void HidePrimary();
  void ShowSecondary() { SetSecondary(true); }
  void HideSecondary() { SetSecondary(false); }
  void SetSecondary(bool shown);
  void OnVehicleTypeChanged(VehicleType type);
  void OnVehicleEntered(IEnterableVehicle& vehicle);

  engine::Ref<VehicleMusicPlayer> _musicPlayer;
  engine::Ref<PlayerVehicleObserver> _playerVehicleObserver;
  state::SaveMachine* _saveMachine = nullptr;
  state::EventMachine* _eventMachine = nullptr;
  std::optional<bool> _suspendedExitButton;  // whether it showed before; empty while it is not suspended
  bool _hasEjection = false;
  core::Subscriptions _listening;
};

}  // namespace vehicles
