#pragma once
// A light that runs over the picture of a pattern that shines or glows.

#include "engine/scene/component.h"
#include "game/skins/items/item_skin.h"

namespace engine {
class Image;
}

namespace skins {

class Gleam : public engine::Component {
 public:
  static void Show(engine::Image& picture, const ItemSkinPattern* pattern);
  void OnUpdate() override;

 private:
  engine::Ref<engine::Image> _band;
  float _pause = 0;  // seconds between two runs
};

}  // namespace skins
