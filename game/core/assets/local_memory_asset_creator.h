#pragma once

#include "game/core/assets/i_resource_loader.h"
#include "game/core/assets/instantiate.h"

namespace core {

// One component made at once, with its object, from a template that is in memory.
template <class T>
class LocalMemoryAssetCreator : public IResourceLoader<const engine::Template> {
 public:
  explicit LocalMemoryAssetCreator(const engine::Template& source) : _template(source) {}

  T* Instantiate() {  // the same one while it lives
    if (!_cached) _cached = core::Instantiate<T>(_template);
    return _cached.Get();
  }
  const engine::Template* GetResource() const override { return &_template; }  // not what was made from it
  void Release() override {
    if (_cached) _cached->GetNode().Destroy();
    _cached.Clear();
  }

 private:
  const engine::Template& _template;
  engine::Ref<T> _cached;
};

}  // namespace core
