#include "game/core/assets/local_memory_go_asset_creator.h"

#include "game/core/assets/instantiate.h"

namespace core {

engine::Node* LocalMemoryGOAssetCreator::Instantiate(const engine::Placement& placement) {
  if (!_cached) _cached = core::Instantiate(_template, placement);
  return _cached.Get();
}

void LocalMemoryGOAssetCreator::Release() {
  if (_cached) _cached->Destroy();
  _cached.Clear();
}

}  // namespace core
