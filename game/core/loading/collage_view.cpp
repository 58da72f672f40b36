#include "game/core/loading/collage_view.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"

namespace core {
namespace {

constexpr float kOffset = 50;    // units to each side
constexpr float kDuration = 10;  // seconds from one side to the other

}  // namespace

void CollageView::Init(const std::vector<std::string>& pictures) {
  for (size_t i = 0; i < std::min(images.size(), pictures.size()); ++i) {
    images[i]->texture = engine::Texture::FromFile(engine::TheContent().Folder() + "/" + pictures[i]);
  }
}

void CollageView::PlayAnimation() {
  for (engine::Ref<engine::Image> image : images) {
    auto move = [box = engine::Ref(image->GetBox())](float x) { box->SetPosition({x, 0}); };
    _animations.push_back(engine::TheTweens().Float(
        image.Get(), -kOffset, kOffset, move,
        {.duration = kDuration, .ease = engine::ease::Linear, .loop = engine::Loop::PingPong}));
  }
}

void CollageView::StopAnimation() {
  for (engine::Tween& animation : _animations) animation.Stop();
  _animations.clear();
}

}  // namespace core
