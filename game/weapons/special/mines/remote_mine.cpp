/*
 * Lobs a mine that sticks to the first thing it touches apart from its thrower, and then follows
 * that carrier by a pose kept in the carrier's space. Explode ends it with the blast of
 * MineWeaponsHandler.
 */
#include "game/weapons/special/mines/remote_mine.h"

#include "engine/physics/collider.h"
#include "engine/physics/contact.h"
#include "engine/physics/rigid_body.h"
#include "game/scene/damage/damage_handler.h"
#include "game/weapons/special/mines/mine_weapons_handler.h"
#include "game/weapons/special/mines/remote_mine_weapons_handler.h"

namespace weapons {

using engine::Node;
using engine::Vec3;

void RemoteMine::Prepare() {
  ThrowableBullet::Prepare();
  _exploded = false;
  _carrier.Clear();
}

void RemoteMine::Fire(Vec3) {
  Lob();
  GetNode().SetLocalScale(Vec3::One() * DamageHandler->RemoteMineWeaponsHandler->GetRemoteMineFiredScale());
  GetNode().SetRotation({});
}

void RemoteMine::Explode() {
  if (!_isFired) return;
  _exploded = true;
  Node* attacker = AttackerNode();
  Release();
  DamageHandler->MineWeaponsHandler->Explode(GetNode().Position(), attacker);
}

void RemoteMine::OnContactEnter(const engine::Contact& contact) {
  // After the first hit _isCollided turns further contacts away, so the carrier cannot be
  // exchanged for another.
  if (!_isFired || _isCollided || !HasAttacker() || IsAttacker(contact.other.node)) return;
  _isCollided = true;
  StickAt(contact);
  Node& node = GetNode();
  node.SetRotation(engine::Quat::FromToRotation(Vec3::Up(), contact.points[0].normal));  // flat on it
  _carrier = contact.other.collider->GetNode();
  _onCarrier = {_carrier->ToLocal(node.Position()), _carrier->Rotation().Inverse() * node.Rotation()};
}

void RemoteMine::OnLateUpdate() {
  if (!_isCollided) return;
  if (_carrier && _carrier->IsActive()) {
    GetNode().SetPose(_carrier->ToWorld(_onCarrier.position), _carrier->Rotation() * _onCarrier.rotation);
    return;
  }
  // The carrier is gone or inactive, so the mine becomes solid and falls again. With _isCollided
  // cleared, its next contact can stick it to something else.
  _carrier.Clear();
  _isCollided = false;
  SetSolid(true);
  rb->SetUsesGravity(true);
}

}  // namespace weapons
