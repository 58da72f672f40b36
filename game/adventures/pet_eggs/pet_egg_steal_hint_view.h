#pragma once

#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Canvas;
class Label;
}  // namespace engine

namespace adventures {

// One line at the top of the display: what to do with the egg.
class PetEggStealHintView : public engine::Component {
 public:
  static PetEggStealHintView& Build(engine::Node& node);
  void Show(core::WordIDs message);
  void Hide();

 private:
  engine::Ref<engine::Canvas> _canvas;
  engine::Ref<engine::Label> _text;
  core::WordIDs _shown = core::kEmptyWord;
};

}  // namespace adventures
