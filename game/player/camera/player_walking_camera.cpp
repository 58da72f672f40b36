/*
 * Ties the parts of the walking camera rig together: hands them what they depend on, subscribes
 * and unsubscribes them as a group, and passes the frame updates on. The row at the end holds the
 * wiring for the scene: it takes everything from the game handler and calls Init first and
 * InitSelfie last. Both must have run before AddListeners.
 */
#include "game/player/camera/player_walking_camera.h"

#include "engine/render/cameras/camera.h"
#include "game/core/start/provider_container.h"
#include "game/player/camera/camera_look.h"
#include "game/player/camera/camera_ray_cast.h"
#include "game/player/camera/field_of_view.h"
#include "game/player/camera/player_selfie_controller.h"
#include "game/player/grabbing/grabber.h"
#include "game/player/hud/ui_manager.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_rig.h"
#include "game/player/rigs/rig_universal.h"
#include "game/player/sounds/footstep_sfx_trigger.h"
#include "game/player/sounds/sfx_manager.h"
#include "game/player/swimming/player_swim_arms.h"
#include "game/player/swimming/player_swimming.h"
#include "game/player/swimming/player_underwater_view.h"
#include "game/scene/effects/effects_manager_data.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/weapons/hud/player_ui_controls_state_manager.h"
#include "game/weapons/kit/item_manager.h"

namespace player {

// Constructor and destructor are defined here because the unique_ptr member needs the complete
// PlayerSelfieController to delete it, and the header only declares that class.
PlayerWalkingCamera::PlayerWalkingCamera() = default;
PlayerWalkingCamera::~PlayerWalkingCamera() = default;

void PlayerWalkingCamera::Init(PlayerController& playerController, state::PlayerMachine& playerMachine,
                               InputManager& inputManager, engine::Camera& camera, UIManager& uiManager,
                               SFXManager& sfxManager, core::SettingsProvider& settingsProvider) {
  cameraFieldOfView->Init(*headCamera);
  cameraRayCast->Init(camera, playerMachine, inputManager, uiManager);
  cameraLook->Init(playerController, inputManager, settingsProvider, GetNode());
  // The swimming component is looked up on the player's node, not on this rig, so it has to be
  // there by now.
  footstepSfxTrigger->Init(sfxManager, playerController.GetNode().Require<PlayerSwimming>());
}

void PlayerWalkingCamera::InitSelfie(PlayerHandler& playerHandler, state::PlayerMachine& playerMachine,
                                     state::EventMachine& eventMachine) {
  // The controller's constructor already sets the phone camera's field of view, so phoneCamera
  // must be in place as well as selfieRig. A second call replaces the controller together with its
  // subscriptions.
  _playerSelfieController =
      std::make_unique<PlayerSelfieController>(*this, playerHandler, playerMachine, eventMachine, *selfieRig);
}

// Uses each part without a check: the references must be filled and the selfie controller made.
void PlayerWalkingCamera::AddListeners() {
  cameraRayCast->Subscribe();
  itemManager->Subscribe();
  cameraLook->Subscribe();
  grabber->AddListeners();
  _playerSelfieController->AddListeners();
}
// Checks each part, unlike AddListeners, so it also works on a rig that was only partly set up.
void PlayerWalkingCamera::RemoveListeners() {
  if (cameraRayCast) cameraRayCast->Unsubscribe();
  if (itemManager) itemManager->Unsubscribe();
  if (cameraLook) cameraLook->Unsubscribe();
  if (grabber) grabber->RemoveListeners();
  if (_playerSelfieController) _playerSelfieController->RemoveListeners();
}

void PlayerWalkingCamera::UpdateFrame() {
  // An inactive rig does no work at all: no ray cast, no item update, no look. The late update
  // keeps the same rule.
  if (!IsActive()) return;
  cameraRayCast->UpdateFrame();
  itemManager->UpdateFrame();
  cameraLook->UpdateFrame();
}
void PlayerWalkingCamera::LateUpdateFrame() {
  if (IsActive()) cameraLook->LateUpdateFrame();
}

namespace {
const auto row = scene::SceneObject<PlayerWalkingCamera>::InScene(
    "PlayerWalkingCamera",
    [](scene::GamePlayHandler& game, PlayerWalkingCamera& self) {
      const PlayerRig& rig = game.Bindings<PlayerRig>();
      self.Init(*rig.playerController, *game.PlayerMachine, *rig.inputManager, *rig.camera, *game.UIManager,
                *game.SFXManager, *game.ProviderContainer->SettingsProvider);
      // Swimming and skin are dereferenced on the spot, so the player handler must already have
      // both when this wiring runs.
      PlayerSwimming& swimming = *game.PlayerHandler->GetPlayerSwimming();
      self.swimArms->Init(swimming, *game.PlayerHandler->GetPlayerSkin());
      self.underwaterView->Init(swimming);
      weapons::WeaponLinks links{*game.PlayerHandler, *game.DamageHandler, *game.EffectsHandler,
                                 *game.Find<weapons::PlayerUIControlsStateManager>()};
      state::InventoryMachine& inventory = *game.InventoryMachine;
      self.itemManager->Init(self, *game.UIManager, links, *inventory.Settings().inventory, inventory.Loader);
      self.grabber->onEffectEvent = game.Data->effectsManagerData->effectEvent;
      self.grabber->Init(*game.PlayerHandler, *game.PlayerMachine);
      self.InitSelfie(*game.PlayerHandler, *game.PlayerMachine, *game.EventMachine);
    },
    &scene::GamePlayHandler::PlayerWalkingCamera);
}  // namespace

}  // namespace player
