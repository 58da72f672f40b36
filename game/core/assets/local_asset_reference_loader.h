#pragma once
// One asset of the content, kept until Release. Whoever waits for one that is released meanwhile gets a
// cancellation.
//
//   LocalAssetReferenceLoader<engine::Sprite> _flag{data.flag};
//   engine::Sprite* flag = co_await _flag.LoadAsync();

#include <string>
#include <utility>
#include <vector>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/assets/i_resource_loader.h"
#include "game/core/base/forward.h"

namespace core {

template <class T>
class LocalAssetReferenceLoader : public IResourceLoader<T> {
 public:
  explicit LocalAssetReferenceLoader(engine::ContentReference<T> reference)
      : _reference(std::move(reference)) {}

  engine::Task<T*> LoadAsync() {
    if (_operation.IsFailed()) Release();
    if (!_operation.IsValid()) _operation = engine::TheContent().Load(_reference);
    return Wait(_operation);
  }
  T* GetResource() const override { return _operation.Result(); }
  void Release() override { engine::TheContent().Release(std::exchange(_operation, {})); }

 private:
  static engine::Task<T*> Wait(engine::ContentHandle<T> operation) {
    engine::Task<T*> loading = operation.Wait();
    T* asset = co_await loading;
    if (!asset) throw engine::Cancelled();
    co_return asset;
  }
  engine::ContentReference<T> _reference;
  engine::ContentHandle<T> _operation;
};

// The same by the asset's key.
template <class T>
class LocalAssetAddressLoader : public LocalAssetReferenceLoader<T> {
 public:
  explicit LocalAssetAddressLoader(std::string address)
      : LocalAssetReferenceLoader<T>({std::move(address), {}}) {}
};

// A template whose objects carry a T; Instantiate<T> makes them.
template <class T>
class LocalAssetGOReferenceLoader : public LocalAssetReferenceLoader<engine::Template> {
 public:
  explicit LocalAssetGOReferenceLoader(const TemplateReference& reference)
      : LocalAssetReferenceLoader<engine::Template>({reference.key, {}}) {}
};

// Several assets as one load.
template <class T>
class LocalAssetsAddressLoader {
 public:
  explicit LocalAssetsAddressLoader(std::vector<std::string> addresses) : _addresses(std::move(addresses)) {}

  engine::Task<std::vector<T*>> LoadAsync() {
    if (_operation.IsFailed()) Release();
    if (!_operation.IsValid()) _operation = engine::TheContent().LoadAll<T>(_addresses);
    return Wait(_operation);
  }
  std::vector<T*> GetResources() const { return _operation.Results(); }
  void Release() { engine::TheContent().Release(std::exchange(_operation, {})); }

 private:
  static engine::Task<std::vector<T*>> Wait(engine::ContentHandle<T> operation) {
    engine::Task<T*> loading = operation.Wait();
    co_await loading;
    if (!operation.IsValid()) throw engine::Cancelled();
    co_return operation.Results();
  }
  std::vector<std::string> _addresses;
  engine::ContentHandle<T> _operation;
};

}  // namespace core
