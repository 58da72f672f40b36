#include "game/adventures/world/biome_environment_streamer.h"

#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/adventures/world/biome_root.h"
#include "game/core/assets/local_asset_go_reference_creator.h"
#include "game/core/diagnostics/crash_logger.h"

namespace adventures {

using engine::Task;

BiomeEnvironmentStreamer::BiomeEnvironmentStreamer(BiomeRoot& biome, std::function<void(BiomeRoot&)> onLoaded)
    : _biome(biome), _onLoaded(std::move(onLoaded)) {}

BiomeEnvironmentStreamer::~BiomeEnvironmentStreamer() = default;

bool BiomeEnvironmentStreamer::HasEnvironment() const { return _biome.Environment.IsValid(); }

void BiomeEnvironmentStreamer::Update(engine::Vec3 player, float time, bool keepLoaded) {
  float distance = _biome.DistanceToEnvironment(player);
  if (distance <= _biome.LoadDistance) {
    _farSince = -1;
    if (!_loader) Load().Forget();
  } else if (!_loader || keepLoaded || distance <= _biome.UnloadDistance) {
    _farSince = -1;
  } else if (_farSince < 0) {
    _farSince = time;
  } else if (time - _farSince >= _biome.UnloadDelay) {
    Unload();
  }
}

Task<> BiomeEnvironmentStreamer::Load() {
  if (_loader) return _loading;
  if (engine::TheClock().Time() < _retryAt) return Task<>::Done();
  _loader = std::make_shared<core::LocalAssetGOReferenceCreator>(_biome.Environment);
  Loader loader = _loader;
  Task<> loading = Run(this, loader);
  if (_loader == loader) _loading = loading;
  return loading;
}

Task<> BiomeEnvironmentStreamer::Run(engine::Ref<BiomeEnvironmentStreamer> self, Loader loader) {
  try {
    engine::Node* made = co_await loader->InstantiateAsync({.parent = &self->_biome.GetNode()});
    if (!self || self->_loader != loader || !made) co_return;
    made->name = "Environment";
    self->_onLoaded(self->_biome);
  } catch (const engine::Cancelled&) {
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
    if (self) self->Fail(loader);
  }
}

void BiomeEnvironmentStreamer::Fail(const Loader& loader) {
  _retryAt = engine::TheClock().Time() + RetryDelay;
  if (_loader != loader) return;
  _loader.reset();
  _loading = {};
}

void BiomeEnvironmentStreamer::Unload() {
  _farSince = -1;
  _loading = {};
  if (Loader loader = std::move(_loader)) loader->Release();
}

Task<> BiomeEnvironmentStreamer::Preload(engine::Vec3 position) {
  return _biome.DistanceToEnvironment(position) <= _biome.LoadDistance ? Load() : Task<>::Done();
}

}  // namespace adventures
