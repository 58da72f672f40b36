#pragma once

#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace weapons {

// Marks a child of the item manager as something that the player can hold.
class ItemSettings : public engine::Component {
 public:
  engine::Ref<engine::Node> leftArm, rightArm;  // where his arms go; none: that arm is not seen
  state::ItemObject* item = nullptr;
  state::InventoryObject* playerInventory = nullptr;

  engine::Node* LeftArm() const { return leftArm.Get(); }
  engine::Node* RightArm() const { return rightArm.Get(); }
};

}  // namespace weapons
