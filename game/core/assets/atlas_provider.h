#pragma once
// Loads the atlases of the start and keeps them for the whole run. Images get theirs as soon as it is there.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/async/task.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/base/forward.h"

namespace core {

class AtlasProvider : public engine::Tracked {
 public:
  AtlasProvider();
  void Dispose();

  // Ends when all have arrived; a failure leaves none.
  engine::Task<> Initialize(AtlasServiceData* data);
  // Null when the atlas is not there or has no such sprite.
  const engine::Sprite* TryGetSprite(const std::string& atlas, const std::string& sprite) const;

 private:
  void OnAtlasRequested(const std::string& name, const engine::AtlasBinding& bind);
  void Register(const engine::SpriteAtlas& atlas);

  std::unordered_map<std::string, const engine::SpriteAtlas*> _atlases;
  std::unordered_map<std::string, std::vector<engine::AtlasBinding>> _delayedActions;
};

}  // namespace core
