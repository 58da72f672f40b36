#pragma once
// Covers the screen while a scene loads: a plain bar for the menu; for the game also a hint and pictures that
// drift by.

#include <string>

#include "engine/scene/component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace core {

class LoaderScreen : public engine::Component {
 public:
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<engine::Label> hintText;
  engine::Ref<engine::Node> startupLoader, complexLoader;  // the two layouts

  void SetProgress(float value);
  void ShowLoader(bool gameplay);
  void HideLoader() {}
};

// The picture, the name of the game and a bar, for the start.
void MakeStartScreen(engine::Node& root, engine::Ref<engine::Slider>& progress,
                     engine::Ref<engine::Label>& percents);

}  // namespace core
