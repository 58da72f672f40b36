/*
 * Builds the figure that flies for the player, launches it and ends the flight in one of two ways.
 * When the tracker reports rest, the figure is hidden and the stored callback runs with the place.
 * When the ragdoll state is left before that, the callback is dropped and the figure just hidden.
 * Init() must come first, since showing and throwing use the view without a test.
 */
#include "game/player/ragdoll/player_model_handler.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/player/input/player_input_manager.h"
#include "game/player/player_manager_data.h"
#include "game/player/player_rig.h"
#include "game/player/ragdoll/character_ragdoll_revive_tracker.h"
#include "game/player/ragdoll/player_model_view.h"
#include "game/player/ragdoll/player_ragdoll.h"
#include "game/player/ragdoll/ragdoll_camera.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/modes/player_machine.h"

namespace player {

using Self = PlayerModelHandler;

void PlayerModelHandler::Init(InputManager& inputManager, state::PlayerMachine& playerMachine) {
  auto* source = engine::TheContent().Find<engine::Template>(_data.ModelViewPrefab.key);
  // A missing template is reported before anything is built or subscribed, so a failed Init()
  // leaves nothing to undo.
  if (!source) throw engine::ContentError(_data.Key() + ".ModelViewPrefab: there is no such template.");
  _playerMachine = playerMachine;
  _modelView = engine::Node::Build("PlayerRagdoll", nullptr, source->build).Require<PlayerModelView>();
  _modelView->Ragdoll->Init(inputManager, playerMachine, *_modelView->Camera, *_modelView->ReviveTracker);
  _modelView->ReviveTracker->OnRevivedEvent.Add(this, &Self::OnRagdollRevived);
  playerMachine.RagdollState.OnExitStateEvent.Add(this, &Self::OnRagdollStateExited);
  DisableView();
}

// Both references are tested, so this also works after an Init() that failed. Dropping the
// callback lets go of whatever it has captured.
void PlayerModelHandler::Dispose() {
  if (_playerMachine) _playerMachine->RagdollState.OnExitStateEvent.Remove(this, &Self::OnRagdollStateExited);
  if (_modelView) _modelView->ReviveTracker->OnRevivedEvent.Remove(this, &Self::OnRagdollRevived);
  _ejectionEndCallback = nullptr;
}

void PlayerModelHandler::LateUpdateFrame() {
  if (_modelView) _modelView->Ragdoll->LateUpdateFrame();
}

void PlayerModelHandler::EnableView() { _modelView->GetNode().SetActive(true); }
void PlayerModelHandler::DisableView() { _modelView->GetNode().SetActive(false); }

void PlayerModelHandler::RagdollEject(const engine::Pose& start, engine::Vec3 force,
                                      std::vector<engine::Ref<engine::Collider>> vehicleColliders,
                                      const skins::SkinDresser& skin, EndCallback onRest) {
  _ejectionEndCallback = std::move(onRest);
  _modelView->Wear(skin);
  // The pose must be struck before StartRagdoll(), because the limbs go limp from wherever the
  // bones are then.
  _modelView->StrikePose(start);
  PlayerRagdoll& ragdoll = *_modelView->Ragdoll;
  // StartRagdoll() reads these two fields and takes just the colliders as an argument, so they
  // have to be set before it.
  ragdoll.Force = force;
  ragdoll.Position = start.position;
  ragdoll.StartRagdoll(std::move(vehicleColliders));
}

void PlayerModelHandler::StopRagdollPresentation() {
  // Without the reset the tracker would stay silent in the next flight, as it reports once.
  _modelView->ReviveTracker->ResetTracking();
  _modelView->Ragdoll->StopRagdoll();
  DisableView();
}

void PlayerModelHandler::OnRagdollRevived(engine::Vec3 position, bool isFrontUp) {
  // The callback is moved out before it runs: it may make the player walk, which leaves the
  // ragdoll state, and OnRagdollStateExited() would then clear the function in the middle of its
  // own call.
  EndCallback callback = std::exchange(_ejectionEndCallback, nullptr);
  StopRagdollPresentation();
  if (callback) callback(position, isFrontUp);
}

void PlayerModelHandler::OnRagdollStateExited() {
  _ejectionEndCallback = nullptr;
  // After a normal end the figure is already hidden when the state is left, and this test keeps it
  // from being stopped twice.
  if (_modelView && _modelView->IsActive()) StopRagdollPresentation();
}

static const scene::SceneObject<PlayerModelHandler> row(
    "PlayerModelHandler",
    [](scene::GamePlayHandler& game) { return std::make_unique<Self>(*game.Data->playerManagerData); },
    [](scene::GamePlayHandler& game, Self& self) {
      self.Init(*game.Bindings<PlayerRig>().inputManager, *game.PlayerMachine);
    },
    &scene::GamePlayHandler::PlayerModelHandler);

}  // namespace player
