#include "game/npc/brain/npc_pool.h"

namespace npc {

using engine::Node;

namespace {
engine::Ref<NpcPool> thePool;
}

Node* NpcPool::Root() { return thePool ? &thePool->GetNode() : nullptr; }

Node& NpcPool::Spawn(Recipe recipe, const engine::Pose& pose) {
  if (!thePool) {
    thePool = Node::Create("NPC Pool").AddComponent<NpcPool>();
    scene::RuntimePoolCleanup::Register(*thePool);
  }
  for (Item& item : thePool->_items) {
    if (item.recipe != recipe || !item.node || item.node->IsActiveSelf()) continue;
    item.idleSince.reset();
    item.node->SetPose(pose.position, pose.rotation);
    item.node->SetActive(true);
    return *item.node;
  }
  Node& made = Node::Build("Pooled", Root(), [&](Node& node) {
    node.SetPose(pose.position, pose.rotation);
    recipe(node);
  });
  thePool->_items.push_back({recipe, made, {}});
  return made;
}

void NpcPool::Despawn(Node& object) { object.SetActive(false); }

void NpcPool::ObserveIdle(float now) {
  for (Item& item : _items) {
    if (item.node && !item.node->IsActiveSelf() && !item.idleSince) item.idleSince = now;
  }
}

int NpcPool::TrimUnused(float idleBefore) {
  std::erase_if(_items, [](const Item& item) { return !item.node; });
  return int(std::erase_if(_items, [&](const Item& item) {
    bool isStale = item.idleSince && *item.idleSince <= idleBefore;
    if (isStale) item.node->Destroy();
    return isStale;
  }));
}

}  // namespace npc
