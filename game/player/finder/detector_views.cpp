/*
 * Holds small components for things the player finds: a detector that enters itself with the
 * finder module and leaves it when destroyed, a hint, a switch for a blinking face, and a pickup
 * that draws an item to the player. The pickup has the longest path: TryPick starts a routine that
 * waits, pulls the body along in physics steps, interacts once it is near and finishes through
 * EndAttempt.
 */
#include "game/player/finder/detector_views.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "game/player/finder/player_finder_module.h"
#include "game/player/player_handler.h"
#include "game/scene/characters/face.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/ui/animation/animations.h"
#include "game/world/interactables/pickup_item.h"

namespace player {

using engine::TheClock;
using engine::Vec3;

void DetectorView::OnCreated() {
  // Without a finder that is ready nothing happens here, and Register is left for a later call.
  auto* game = scene::GamePlayHandler::Instance;
  if (game && game->PlayerFinderModule && game->PlayerFinderModule->IsReady())
    Register(*game->PlayerFinderModule);
}

void DetectorView::Register(PlayerFinderModule& finder) {
  // Only the first finder counts, so a second call cannot add the detector twice.
  if (_finder) return;
  _finder = finder;
  finder.AddDetector(*this, GetDetectorType());
}

void DetectorView::OnDestroyed() {
  if (_finder) _finder->RemoveDetector(*this, GetDetectorType());
}

void Hint::SetCanShow(bool value) {
  _canShow = value;
  // Taking the permission away hides the hint at once; giving it back shows nothing until the next
  // Show.
  if (!value) Hide();
}

void Hint::Show() {
  if (!_canShow) return;
  GetNode().SetActive(true);
  if (universalAnimation) universalAnimation->Run();
}

void Hint::Hide() {
  if (!GetNode().IsActiveSelf()) return;
  if (universalAnimation) universalAnimation->Stop();
  GetNode().SetActive(false);
}

FaceBlinking::FaceBlinking(scene::Face& face, bool autostart) : _face(face), _autostart(autostart) {}

void FaceBlinking::OnEnabled() {
  if (_autostart) StartBlinking();
}

void FaceBlinking::StartBlinking() {
  // The flag tells whether blinking really began: it stays false without a face or with one that
  // cannot blink.
  _isBlinking = _face && _face->CanBlinking();
  if (_isBlinking) _face->StartBlinking();
}

void FaceBlinking::StopBlinking() {
  _isBlinking = false;
  if (_face) _face->StopBlinking();
}

ItemAutoPick::ItemAutoPick(world::PickupItem& pickup) : _pickup(pickup) {}

void ItemAutoPick::Init(PlayerHandler& playerHandler) { _playerHandler = playerHandler; }

void ItemAutoPick::OnEnabled() {
  // The delay counts from each enabling, so an item that has just appeared is not drawn in right
  // away.
  _pickingStart = TheClock().Time();
  _pickingDelay = engine::TheRandom().Range(PickingDelayMin, PickingDelayMax);
}

void ItemAutoPick::TryPick() {
  // A call during an attempt changes nothing, neither its delay nor its way.
  if (_isTrying) return;
  StopCoroutine(_pickingRoutine);
  _isTrying = true;
  _pickingRoutine = StartCoroutine(Picking());
}

void ItemAutoPick::EndAttempt() {
  _isTrying = false;
  OnResetEvent();
}

engine::Routine ItemAutoPick::Picking() {
  // The later of two moments: a short delay from now, or the end of the delay since enabling. At
  // time 10 with 0.5 drawn, and enabled at 9 with a delay of 2, it starts at 11.
  float start =
      std::max(TheClock().Time() + engine::TheRandom().Range(PickStartingDelayMin, PickStartingDelayMax),
               _pickingStart + _pickingDelay);
  auto& body = _pickup->GetNode().Require<engine::RigidBody>();
  while (_isTrying) {
    co_yield engine::Wait::Step();
    // Asked again after each step, because he may start driving while the item waits or is on its
    // way.
    if (!_playerHandler || _playerHandler->IsDriver()) break;
    if (TheClock().Time() < start) continue;
    // Leads to a point in front of the player, worked out anew in each step, so the item follows
    // him when he walks or turns.
    Vec3 way =
        _playerHandler->GetPosition() + _playerHandler->GetDirection() * ForwardOffset - body.Position();
    if (way.Length() <= PickupDistance) {
      _pickup->Interact();
      break;
    }
    body.SetVelocity({});  // or it would fall faster and faster on its way
    body.MovePosition(body.Position() + way.Normalized() * (MovingSpeed * TheClock().FixedDeltaTime()));
  }
  EndAttempt();
}

}  // namespace player
