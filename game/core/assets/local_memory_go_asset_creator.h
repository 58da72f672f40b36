#pragma once
// One object made at once, from a template that is in memory.

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "game/core/assets/i_resource_loader.h"

namespace core {

class LocalMemoryGOAssetCreator : public IResourceLoader<engine::Node> {
 public:
  explicit LocalMemoryGOAssetCreator(const engine::Template& source) : _template(source) {}

  engine::Node* Instantiate(const engine::Placement& placement = {});  // the same one while it lives
  engine::Node* GetResource() const override { return _cached.Get(); }
  void Release() override;

 private:
  const engine::Template& _template;
  engine::Ref<engine::Node> _cached;
};

}  // namespace core
