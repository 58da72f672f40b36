/*
 * Runs a thrown mine from the lob to the blast: OnUpdate looks for targets at intervals, and a
 * find leads through Explode to the subclass's OnExplode. The subclasses forward their scale,
 * search and blast to the weapon handlers that DamageHandler holds. BalloonMine goes another way,
 * as a contact or the end of its time leads it to Explode.
 */
#include "game/weapons/special/mines/proximity_mine.h"

#include "engine/physics/contact.h"
#include "game/scene/damage/damage_handler.h"
#include "game/weapons/projectiles/projectile_data.h"
#include "game/weapons/special/crowd/balloon_weapons_handler.h"
#include "game/weapons/special/crowd/npc_area_effects.h"
#include "game/weapons/special/mines/mine_weapons_handler.h"

namespace weapons {

using engine::Node;
using engine::Vec3;

void ProximityMine::Fire(Vec3) {
  Lob();
  // The age at the last search must start again with the throw. A leftover 50 against a new age of
  // 0 would hold the search back until the age reached 50.1.
  _lastDetection = 0;
  GetNode().SetLocalScale(Vec3::One() * FiredScale());
  GetNode().SetRotation({});
}

void ProximityMine::OnUpdate() {
  ThrowableBullet::OnUpdate();
  if (!_isFired || !UseProximityDetection() || _age - _lastDetection < DetectCollisionsUpdateTime) return;
  // Set to the age itself and not moved on by 0.1, so a long frame is followed by one search and
  // not by several to catch up.
  _lastDetection = _age;
  if (DetectTargets(GetNode().Position(), _data.detectionRadius)) Explode();
}

void ProximityMine::Explode() {
  if (!_isFired) return;
  // Read before Release, so that nothing Release resets can lose it. The position is read after
  // Release, which must therefore leave the node where it lay.
  Node* attacker = AttackerNode();
  Release();
  OnExplode(GetNode().Position(), attacker);
}

float AutoMine::FiredScale() const { return DamageHandler->MineWeaponsHandler->GetAutoMineFiredScale(); }
bool AutoMine::DetectTargets(Vec3 position, float radius) const {
  return DamageHandler->MineWeaponsHandler->DetectCollisions(position, radius);
}
void AutoMine::OnExplode(Vec3 position, Node* attacker) {
  DamageHandler->MineWeaponsHandler->Explode(position, attacker);
}

float FartMine::FiredScale() const { return DamageHandler->FartWeaponsHandler->GetFartMineFiredScale(); }
bool FartMine::DetectTargets(Vec3 position, float radius) const {
  return DamageHandler->FartWeaponsHandler->DetectCollisions(position, radius);
}
void FartMine::OnExplode(Vec3 position, Node*) { DamageHandler->FartWeaponsHandler->FartExplode(position); }

float VomitMine::FiredScale() const { return DamageHandler->VomitWeaponsHandler->GetVomitMineFiredScale(); }
bool VomitMine::DetectTargets(Vec3 position, float radius) const {
  return DamageHandler->VomitWeaponsHandler->DetectCollisions(position, radius);
}
void VomitMine::OnExplode(Vec3 position, Node*) {
  DamageHandler->VomitWeaponsHandler->VomitExplode(position);
}

float BalloonMine::FiredScale() const {
  return DamageHandler->BalloonWeaponsHandler->GetBalloonMineFiredScale();
}
bool BalloonMine::DetectTargets(Vec3 position, float radius) const {
  return DamageHandler->MineWeaponsHandler->DetectCollisions(position, radius);
}
void BalloonMine::OnExplode(Vec3 position, Node*) {
  DamageHandler->BalloonWeaponsHandler->BalloonExplode(position);
}
// A contact with something that is no explode target leaves the mine to its timer.
void BalloonMine::OnContactEnter(const engine::Contact& contact) {
  if (_isFired && DamageHandler->BalloonWeaponsHandler->IsExplodeTarget(*contact.other.collider)) Explode();
}

}  // namespace weapons
