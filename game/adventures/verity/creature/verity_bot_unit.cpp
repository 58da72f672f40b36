/*
 * Lets the pool handle the follower like other units, by passing spawning, release and radar state
 * on to its view and node. Position and rotation fall back to default values while there is no
 * node.
 */
#include "game/adventures/verity/creature/verity_bot_unit.h"

#include "engine/scene/node.h"

namespace adventures {

using engine::Quat;
using engine::Vec3;

void VerityBotUnit::Init(engine::Node& gameObject) {
  Bind(gameObject);
  _view = gameObject.Require<VerityFollowerView>();
  _isSpawned = _view->Activate();
}

void VerityBotUnit::Respawn(Vec3 position, const Quat& rotation) {
  if (!_view) return;
  // Switched off before it is moved and on again afterwards, so activation starts at the new pose.
  // Its result decides whether the unit counts as spawned.
  _view->Deactivate();
  _root->SetPose(position, rotation);
  _isSpawned = _view->Activate();
}

void VerityBotUnit::Release() {
  _isSpawned = false;
  if (_root) _root->SetActive(false);
}

Vec3 VerityBotUnit::Position() const { return _root ? _root->Position() : Vec3(); }
Quat VerityBotUnit::Rotation() const { return _root ? _root->Rotation() : Quat(); }

void VerityBotUnit::SetRadarState(VerityRadarState state) {
  if (_view) _view->SetRadarState(state);
}

}  // namespace adventures
