#include "game/npc/units/unit_base.h"

#include "engine/scene/node.h"

namespace npc {

void UnitBase::Bind(engine::Node& gameObject) {
  _id = gameObject.ObjectId();
  _root = gameObject;
  _isSpawned = true;
}

}  // namespace npc
