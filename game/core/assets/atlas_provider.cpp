/*
 * Hands out sprite atlases to those who ask by name. A request for a registered atlas is answered
 * at once; others wait in _delayedActions until Register brings it. The constructor subscribes to
 * the requests, and Dispose has to be called to end that.
 */
#include "game/core/assets/atlas_provider.h"

#include <utility>

#include "engine/base/errors.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/assets/atlas_service_data.h"

namespace core {

AtlasProvider::AtlasProvider() { engine::AtlasRequested().Add(this, &AtlasProvider::OnAtlasRequested); }
void AtlasProvider::Dispose() { engine::AtlasRequested().Remove(this, &AtlasProvider::OnAtlasRequested); }

engine::Task<> AtlasProvider::Initialize(AtlasServiceData* data) {
  engine::Ref<AtlasProvider> self(this);
  std::vector<engine::ContentHandle<engine::SpriteAtlas>> loads;
  for (auto& reference : data->atlases) loads.push_back(engine::TheContent().Load(reference));
  // All loads are already under way, so they run side by side. A failed one throws here, before
  // any atlas is registered.
  for (auto& load : loads) co_await load.Wait();
  if (!self) co_return;
  for (auto& load : loads) Register(*load.Result());
}

void AtlasProvider::Register(const engine::SpriteAtlas& atlas) {
  if (!_atlases.emplace(atlas.Key(), &atlas).second) {
    throw engine::ArgumentError("The atlas " + atlas.Key() + " is loaded twice.");
  }
  // The list is taken out before it is walked, so a binding that asks for another atlas can't
  // change it meanwhile. This atlas is already registered, so asking for it again is answered
  // directly.
  for (auto& bind : std::exchange(_delayedActions[atlas.Key()], {})) bind(atlas);
}

void AtlasProvider::OnAtlasRequested(const std::string& name, const engine::AtlasBinding& bind) {
  if (auto found = _atlases.find(name); found != _atlases.end()) {
    bind(*found->second);
  } else {
    _delayedActions[name].push_back(bind);
  }
}

const engine::Sprite* AtlasProvider::TryGetSprite(const std::string& atlas, const std::string& sprite) const {
  auto found = _atlases.find(atlas);
  return found == _atlases.end() ? nullptr : found->second->Find(sprite);
}

}  // namespace core
