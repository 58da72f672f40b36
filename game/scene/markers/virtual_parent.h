#pragma once

#include "engine/scene/node.h"

namespace scene {

// Says to whom an object belongs when that is not its parent in the tree: a rider's weapon, a detached door.
class VirtualParent : public engine::Component {
 public:
  // Changes whenever any of them may belong to somebody else; whoever keeps an answer compares it.
  static inline int Version = 0;

  engine::Node& GetParent() const { return _parent ? *_parent : GetNode(); }
  void SetParent(engine::Node* parent) {
    _parent = parent;
    ++Version;
  }
  void OnTreeChanged() override { ++Version; }
  void OnDestroyed() override { ++Version; }

 private:
  engine::Ref<engine::Node> _parent;
};

}  // namespace scene
