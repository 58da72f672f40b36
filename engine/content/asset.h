#pragma once
// Assets: what a designer would tune. Each is one object in the process, found by its key and compared by identity.
//
//   class WorkerSettings : public engine::Asset {
//    public:
//     bool enabled = false;
//     float rate = 0;  // seconds
//     void Fields(engine::Archive& a) override { a("enabled", enabled)("rate", rate); }
//   };
//   ENGINE_ASSET(core::WorkerSettings);          // in a .cpp file
//
// and in any file content/**/*.json, keyed by type and then by key (unique in all content):
//   { "WorkerSettings": { "workers/coins": { "enabled": true, "rate": 1 } } }

#include <functional>
#include <memory>
#include <string>

#include "engine/base/object.h"
#include "engine/content/reference.h"

namespace engine {

class Archive;

class Asset : public Tracked {
 public:
  virtual ~Asset() = default;
  const std::string& Key() const { return _key; }
  virtual void Fields(Archive& archive) = 0;
  // Called once everything it refers to has been read. Throw or report what would not work in the game.
  virtual void Check(const std::function<void(std::string problem)>& report) const { (void)report; }

 private:
  friend class AssetStore;
  friend class Content;
  std::string _key;
};

class AssetTypes {
 public:
  using Factory = std::unique_ptr<Asset> (*)();
  static void Add(const char* name, Factory factory);  // the name's namespaces are left out
  static Factory Find(const std::string& name);
};

#define ENGINE_JOIN_(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)
// Makes a type of asset known to the content files.
#define ENGINE_ASSET(Type)                                                                     \
  [[maybe_unused]] static const bool ENGINE_JOIN(engineAsset, __COUNTER__) = [] {              \
    ::engine::AssetTypes::Add(                                                                 \
        #Type, []() -> std::unique_ptr<::engine::Asset> { return std::make_unique<Type>(); }); \
    return true;                                                                               \
  }()

}  // namespace engine
