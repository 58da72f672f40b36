#pragma once

#include "engine/scene/component.h"
#include "game/core/assets/local_asset_reference_loader.h"

namespace engine {
class Image;
}

namespace core {

// Shows a sprite of the content on an image for as long as it lives.
class AddressableImageSpriteBehaviour : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  bool activateAfterLoad = true;  // the image's object sleeps until then
  SpriteReference spriteReference;

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  static engine::Task<> Show(engine::Ref<AddressableImageSpriteBehaviour> self);
  std::unique_ptr<LocalAssetReferenceLoader<engine::Sprite>> _spriteLoader;
};

}  // namespace core
