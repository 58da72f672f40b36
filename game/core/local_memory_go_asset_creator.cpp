/*
 * Builds one node from a template on the first call and hands out that same node until Release
 * destroys it.
 */
#include "game/core/local_memory_go_asset_creator.h"

namespace core {

engine::Node* LocalMemoryGOAssetCreator::Instantiate(const engine::Placement& placement) {
  // The placement counts only for the call that builds; later calls ignore theirs.
  if (_cached) return _cached.Get();
  _cached = engine::Node::Build(_template.Key(), placement.parent, [&](engine::Node& node) {
    if (placement.parent && !placement.inWorldSpace) {
      node.SetLocalPose(placement.pose.position, placement.pose.rotation);
    } else {
      node.SetPose(placement.pose.position, placement.pose.rotation);
    }
    _template.build(node);
  });
  return _cached.Get();
}

void LocalMemoryGOAssetCreator::Release() {
  if (_cached) _cached->Destroy();
  _cached.Clear();
}

}  // namespace core
