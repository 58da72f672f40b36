#pragma once
// One object made from a template of the content, and its component T.
//
//   LocalAssetReferenceCreator<ShopScreen> _creator{data.screen};
//   ShopScreen* screen = co_await _creator.InstantiateAsync();     // the same one while it lives
//   _creator.Release();                                            // destroys it, also one that is still
//   loading

#include "game/core/assets/instantiate.h"
#include "game/core/assets/local_asset_go_reference_creator.h"

namespace core {

template <class T>
class LocalAssetReferenceCreator : public IResourceLoader<T> {
 public:
  explicit LocalAssetReferenceCreator(TemplateReference reference) : _creator(std::move(reference)) {}

  engine::Task<T*> InstantiateAsync(const engine::Placement& placement = {}) {
    return Component(_creator.InstantiateAsync(placement), _creator.Reference().key);
  }
  T* GetResource() const override {
    engine::Node* made = _creator.GetResource();
    return made ? made->GetComponent<T>() : nullptr;
  }
  void Release() override { _creator.Release(); }

 private:
  static engine::Task<T*> Component(engine::Task<engine::Node*> making, std::string source) {
    engine::Node* made = co_await making;
    co_return &ComponentOf<T>(*made, source);
  }
  LocalAssetGOReferenceCreator _creator;
};

// The same by the template's key.
template <class T>
class LocalAssetAddressCreator : public LocalAssetReferenceCreator<T> {
 public:
  explicit LocalAssetAddressCreator(std::string address)
      : LocalAssetReferenceCreator<T>({std::move(address), {}}) {}
};

}  // namespace core
