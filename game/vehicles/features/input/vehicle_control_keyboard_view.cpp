/*
 * Turns keys and the left stick into the shared vehicle controls once per frame. Held keys are
 * gathered into one record and written to the input hub, with the last record kept for comparison;
 * single presses then raise the hub's commands. The keyboard writes only while a key is in use or
 * has just been let go, which leaves the controls free for other writers the rest of the time.
 */
#include "game/vehicles/features/input/vehicle_control_keyboard_view.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/windows/yes_no_dialog.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/game_objects.h"
#include "game/vehicles/features/hud/vehicle_screen.h"
#include "game/vehicles/features/input/vehicle_input_system.h"
#include "game/vehicles/features/weapons/i_vehicle_weapon.h"

namespace vehicles {

using engine::TheInput;
using Hub = VehicleInputSystem;

namespace {

// Writes while the key is in use, and once more on release. With 1 before and 0 now the control
// gets its 0; in the next frame both are 0 and it is left alone.
template <class T>
void Write(T& control, T& before, T now) {
  if (now != T() || before != T()) control = now;
  before = now;
}

// 1 for the first action, else -1 for the second.
float Either(const char* first, const char* second) {
  // With both keys down the first one wins; they do not cancel out.
  return TheInput().IsDown(first) ? 1.0f : TheInput().IsDown(second) ? -1.0f : 0.0f;
}

float Sideways(const char* left, const char* right, float stick = 0) {
  // Either gives 1 for left, but left is -1 on the controls, hence the minus. A pressed key
  // overrides the stick.
  float keys = -Either(left, right);
  return keys != 0 ? keys : stick;
}

// A race hides the buttons that let him out, and then the key must not drop him from the sky either.
bool MayGetOut() {
  const auto* screen = scene::GameObjects::GetSceneObject<VehicleScreen>();
  return !screen || !screen->AreExitControlsHidden();
}

}  // namespace

void VehicleControlKeyboardView::OnEnabled() {
  // Starts with nothing noted as held, so idle keys do not overwrite the controls on the first
  // update.
  _held = {};
  _enabledInFrame = engine::TheClock().FrameCount();
}

void VehicleControlKeyboardView::OnUpdate() {
  // A screen that stops the game has the keys; and the key that has let him in must not let him out again.
  if (engine::TheClock().TimeScale() == 0 || engine::TheClock().FrameCount() == _enabledInFrame) return;
  // An empty record lets go of whatever was held, so the vehicle does not drive on behind a
  // dialog. Commands are skipped, too.
  if (core::YesNoDialog::IsOpen() || core::IsGameCovered()) return WriteHeld({});
  auto* game = scene::GamePlayHandler::Instance;
  bool isOnPlane = game && game->PlayerHandler && game->PlayerHandler->IsOnPlane();
  WriteHeld(ReadHeldKeys(isOnPlane));
  ReadCommands(isOnPlane);
}

VehicleControlKeyboardView::Held VehicleControlKeyboardView::ReadHeldKeys(bool isOnPlane) {
  const engine::Input& keys = TheInput();
  // On a plane the steering keys and the stick move to horizontalAir, and the roll keys take over
  // horizontal: SteerLeft alone gives -1 there and 0 here.
  float steering = Sideways("SteerLeft", "SteerRight", keys.LeftStick().x);
  return {.vertical = Either("Throttle", "Reverse"),
          .horizontal = isOnPlane ? Sideways("RollLeft", "RollRight") : steering,
          .horizontalAir = isOnPlane ? steering : 0,
          .verticalSecondary = Either("SecondUp", "SecondDown"),
          .horizontalSecondary = Sideways("SecondLeft", "SecondRight"),
          .secondaryFire = keys.IsDown("VehicleGun"),
          .braking = keys.IsDown("Jump"),
          .shifting = keys.IsDown("Nitro"),
          .speedUp = keys.WentDown("GearUp"),
          .speedDown = keys.WentDown("GearDown")};
}

void VehicleControlKeyboardView::WriteHeld(const Held& now) {
  Write(Hub::Braking, _held.braking, now.braking);
  Write(Hub::Shifting, _held.shifting, now.shifting);
  Write(Hub::SecondaryFire, _held.secondaryFire, now.secondaryFire);
  // True for just the frame of the press; the next frame writes false again.
  Write(Hub::SpeedUp, _held.speedUp, now.speedUp);
  Write(Hub::SpeedDown, _held.speedDown, now.speedDown);
  Write(Hub::Vertical, _held.vertical, now.vertical);
  Write(Hub::Horizontal, _held.horizontal, now.horizontal);
  Write(Hub::HorizontalAir, _held.horizontalAir, now.horizontalAir);
  Write(Hub::VerticalSecondary, _held.verticalSecondary, now.verticalSecondary);
  Write(Hub::HorizontalSecondary, _held.horizontalSecondary, now.horizontalSecondary);
}

void VehicleControlKeyboardView::ReadCommands(bool isOnPlane) {
  const engine::Input& keys = TheInput();
  if (keys.WentDown("ResetVehicle")) Hub::ResetVehicle();
  if (keys.WentDown("Horn") && !isOnPlane) Hub::ActivateHorn();
  if (keys.WentDown("SwitchCamera")) Hub::SwitchCamera();
  if (keys.WentDown("Radio")) Hub::ToggleVehicleMusic();
  if (keys.WentDown("SirenOn")) Hub::ActivateSiren();
  if (keys.WentDown("SirenOff")) Hub::DeactivateSiren();
  if (keys.WentDown("Siren")) Hub::ToggleSiren();
  // One key serves both kinds of weapon on the primary button.
  if (keys.WentDown("VehicleRocket")) {
    Hub::FirePrimary();
    Hub::FireExtraSecondary(IVehicleWeapon::kOnPrimaryButton);
  }
  if (keys.WentDown("VehicleStomp")) Hub::FireExtraSecondary(IVehicleWeapon::kOnOwnButton);
  if (keys.WentDown("ExitVehicle") && MayGetOut()) Hub::ExitVehicle();
}

}  // namespace vehicles
