#pragma once
// Brings an island's heavy scenery when the player comes near, and takes it away some time after he has left.

#include <functional>
#include <memory>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"

namespace core {
class LocalAssetGOReferenceCreator;
}

namespace adventures {

class BiomeRoot;

class BiomeEnvironmentStreamer : public engine::Tracked {
 public:
  static constexpr float RetryDelay = 5;  // seconds after a load that failed

  BiomeEnvironmentStreamer(BiomeRoot& biome, std::function<void(BiomeRoot&)> onLoaded);
  ~BiomeEnvironmentStreamer();

  BiomeRoot& Biome() const { return _biome; }
  bool HasEnvironment() const;
  bool IsLoaded() const { return _loader != nullptr; }  // or on its way
  // Every frame. One that must be kept is not unloaded however far he is.
  void Update(engine::Vec3 player, float time, bool keepLoaded);
  engine::Task<> Load();
  void Unload();
  // Done when what belongs to this place is there.
  engine::Task<> Preload(engine::Vec3 position);

 private:
  using Loader = std::shared_ptr<core::LocalAssetGOReferenceCreator>;
  static engine::Task<> Run(engine::Ref<BiomeEnvironmentStreamer> self, Loader loader);
  void Fail(const Loader& loader);

  BiomeRoot& _biome;
  std::function<void(BiomeRoot&)> _onLoaded;
  Loader _loader;
  engine::Task<> _loading;
  float _farSince = -1, _retryAt = 0;  // game time; -1: he is not far
};

}  // namespace adventures
