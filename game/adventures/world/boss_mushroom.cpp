/*
 * Remembers where a mushroom grew and puts it back there, visible again.
 */
#include "game/adventures/world/boss_mushroom.h"

namespace adventures {

void BossMushroom::Take() {
  const engine::Node& node = GetNode();
  // Only the first call stores the place, so taking a mushroom that was already moved can't
  // overwrite it.
  if (!_grew) _grew = {node.LocalPosition(), node.LocalScale(), node.LocalRotation()};
}

void BossMushroom::Restore() {
  engine::Node& node = GetNode();
  if (_grew) {
    node.SetLocalPose(_grew->position, _grew->rotation);
    node.SetLocalScale(_grew->scale);
  }
  node.SetActive(true);
}

}  // namespace adventures
