#pragma once
// Covers the screen while a scene loads: a plain bar for the menu; for the game also a hint, somebody of the city
// and pictures that drift by.

#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"

namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

namespace core {

class CollageView;

class LoaderScreenData : public engine::Asset {
 public:
  std::vector<WordIDs> hints;
  std::vector<std::string> screens;  // pictures below the content folder
  std::vector<std::string> heroes;   // the same, each of somebody who stands there
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class LoaderScreen : public engine::Component {
 public:
  engine::Ref<engine::Slider> progressSlider;
  engine::Ref<engine::Label> hintText;
  engine::Ref<engine::Image> heroImage;
  engine::Ref<engine::Node> startupLoader, complexLoader;  // the two layouts
  std::vector<engine::Ref<CollageView>> collages;          // one of them shows

  void SetProgress(float value);
  void ShowLoader(bool gameplay);
  void HideLoader();

 private:
  void ShowComplexLoader();
  engine::Ref<CollageView> _collage;
};

// The picture, the name of the game and a bar, for the start.
void MakeStartScreen(engine::Node& root, engine::Ref<engine::Slider>& progress,
                     engine::Ref<engine::Label>& percents);

}  // namespace core
