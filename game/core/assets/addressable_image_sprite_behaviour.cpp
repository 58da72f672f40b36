/*
 * Loads a sprite when the component starts, shows it on the image, and takes it off again when the
 * component is destroyed.
 */
#include "game/core/assets/addressable_image_sprite_behaviour.h"

#include "engine/ui/graphic.h"
#include "engine/ui/pictures/sprite.h"
#include "game/core/base/component_extensions.h"

namespace core {

void AddressableImageSpriteBehaviour::OnStarted() {
  _spriteLoader = std::make_unique<LocalAssetReferenceLoader<engine::Sprite>>(spriteReference);
  Show(this).Forget();
}

engine::Task<> AddressableImageSpriteBehaviour::Show(engine::Ref<AddressableImageSpriteBehaviour> self) {
  engine::Task<engine::Sprite*> loading = self->_spriteLoader->LoadAsync();
  engine::Sprite* sprite = co_await loading;
  // Component and image may both be gone after the wait. Show is static and holds a Ref, so it can
  // find that out without touching a dead object.
  if (!self || !self->image) co_return;
  self->image->SetSprite(sprite);
  if (self->activateAfterLoad) ComponentExtensions::SetGameObjectState(self->image, true);
}

void AddressableImageSpriteBehaviour::OnDestroyed() {
  // The image lets go of the sprite before the loader releases it, so it is not left pointing at a
  // released one.
  if (image) image->SetSprite(nullptr);
  if (_spriteLoader) _spriteLoader->Release();
}

}  // namespace core
