// How the player gets to other places, and which loose things count as his for a while.

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/player/health/player_health.h"
#include "game/player/health/player_respawn_point.h"
#include "game/player/movement/player_controller.h"
#include "game/player/player_handler.h"
#include "game/player/player_manager_data.h"
#include "game/state/player_record/player_provider.h"

namespace player {

using engine::Node;
using engine::Quat;
using engine::Vec3;

// Moves him without telling anyone; PlayerTeleport is the one that also raises the event.
void PlayerHandler::Teleport(Vec3 position, const Quat& rotation) {
  // Only the turn about the vertical axis is kept: a pitch of 20 and a yaw of 90 degrees leave him
  // upright, facing 90.
  Quat heading = Quat::Yaw(rotation.Euler().y);
  if (_bindings.playerCamera) _bindings.playerCamera->SetRotation(heading);
  if (!_playerTransform) return;
  _playerTransform->SetPose(position, heading);
  // No fall, jump or platform of the old place goes on here.
  _bindings.playerController->OnTeleported();
}

void PlayerHandler::PlayerTeleport(Vec3 position, const Quat& rotation) {
  Teleport(position, rotation);
  OnPlayerTeleportedEvent(position);
}

void PlayerHandler::Respawn(PlayerRespawnPoint& point) {
  PlayerTeleport(point.GetNode().Position(), point.GetNode().Rotation());
}

// Nearest point of the type, measured from what moves now, which may be his vehicle. Null if none
// fits or nothing moves; of two equally near the first in the list wins.
PlayerRespawnPoint* PlayerHandler::FindRespawnPoint(RespawnType type) {
  Node* moving = GetMovingTransform();
  PlayerRespawnPoint* nearest = nullptr;
  float least = 0;
  for (auto& point : _links->respawnPoints) {
    if (!point || point->respawnType != type || !moving) continue;
    float distance = Vec3::Distance(point->GetNode().Position(), moving->Position());
    if (nearest && distance >= least) continue;
    nearest = point.Get();
    least = distance;
  }
  return nearest;
}

// If there is no such point he stays where he is, and no teleport is reported.
void PlayerHandler::Respawn(RespawnType type) {
  if (PlayerRespawnPoint* point = FindRespawnPoint(type)) Respawn(*point);
}

void PlayerHandler::OnPrisonRelease() { LeaveConfinement(RespawnType::Prison); }
void PlayerHandler::OnHospitalHeal() { LeaveConfinement(RespawnType::Hospital); }

// The common end of prison and hospital: heal, save, leave the vehicle, then move.
void PlayerHandler::LeaveConfinement(RespawnType type) {
  if (_health) _health->Heal();
  _links->playerProvider.Save();  // who quits now shall not wake up with the wounds that he paid for
  // He may still sit in a vehicle that had no room to let him out.
  Vec3 here = _currentVehicle ? _currentVehicle->GetExitPosition() : GetMovingTransform()->Position();
  // The place was read above because the exit position comes from the vehicle that he leaves here.
  // The reason matches the one given when he was arrested or killed.
  ExitVehicleVirtually(type == RespawnType::Prison ? state::VehicleExitReason::Arrested
                                                   : state::VehicleExitReason::Killed);
  // Normally he goes to the nearest prison or hospital point. With the flag set he is put down at
  // the remembered place instead, and the flag is used up.
  if (!_isRespawn) return Respawn(type);
  _isRespawn = false;
  PlayerTeleport(here, {});
}

// --- scenes that he only watches ---------------------------------------------------------------------------------

void PlayerHandler::SetCutSceneMode() {
  if (_isCutSceneActive) return;
  SetPaused(true);
  _isCutSceneActive = true;
  ShowAITarget();
  DisablePlayerElements();
}
void PlayerHandler::UnsetCutSceneMode() {
  if (!_isCutSceneActive) return;
  SetPaused(false);
  // Cleared before the elements are enabled, because EnablePlayerElements does nothing while it is
  // set.
  _isCutSceneActive = false;
  EnablePlayerElements();
  ShowAITarget();
}

// --- loose things ------------------------------------------------------------------------------------------------

TemporaryOwningInfo* PlayerHandler::FindOwned(const Node* item) {
  auto found =
      std::find_if(_owningItems.begin(), _owningItems.end(), [&](auto& info) { return info.Item == item; });
  // Asking for null finds nothing, even if an entry's own item should compare equal to null.
  return item && found != _owningItems.end() ? &*found : nullptr;
}

// An item already listed keeps its place, so the order is that of the first grab, not of the
// latest.
void PlayerHandler::OwnItem(Node& item) {
  TemporaryOwningInfo* info = FindOwned(&item);
  bool isNew = !info;
  if (info) {
    info->Own();
  } else {
    info = &_owningItems.emplace_back(item);
  }
  IsGrab = true;
  OnOwnItemEvent(*info);
  // The oldest entry goes only after the event, which still uses a reference into the list. With a
  // limit of 5, the sixth different item pushes out the first.
  if (isNew && int(_owningItems.size()) > _data.maxTmpOwningItems) _owningItems.pop_front();
}

void PlayerHandler::UnOwnItem(Node& item) {
  TemporaryOwningInfo* info = FindOwned(&item);
  if (!info) return;
  // The entry stays listed with its time of release, from which IsOwner counts.
  info->UnOwn(engine::TheClock().Time());
  IsGrab = false;
  OnUnOwnItemEvent(*info);
}

// What he holds is his without limit. Let go at 10 s with an expiry of 3, it is his until just
// before 13 s.
bool PlayerHandler::IsOwner(const Node* node) const {
  const TemporaryOwningInfo* info = const_cast<PlayerHandler*>(this)->FindOwned(node);
  return info && (info->IsOwner || engine::TheClock().Time() < info->UnOwnTime + _data.unOwningExpireTime);
}

}  // namespace player
