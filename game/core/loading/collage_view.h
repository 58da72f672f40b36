#pragma once
// Pictures that drift slowly from side to side.

#include <string>
#include <vector>

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
}

namespace core {

// Shows a picture of the content folder once a worker has read it. Without it the image stays hidden, and the load goes on.
void ShowLoaderPicture(engine::Image& image, const std::string& file);

class CollageView : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Image>> images;

  // As many as there is room for; files below the content folder.
  void Init(const std::vector<std::string>& pictures);
  void PlayAnimation();
  void StopAnimation();

 private:
  std::vector<engine::Tween> _animations;
};

}  // namespace core
