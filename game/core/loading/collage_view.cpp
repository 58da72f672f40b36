/*
 * Fills image slots with pictures read on a worker and lets them drift. Init hides each slot and
 * starts its load, PlayAnimation starts one endless tween for each slot and keeps it, and
 * StopAnimation ends these tweens and forgets them.
 */
#include "game/core/loading/collage_view.h"

#include "engine/async/task.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/graphic.h"

namespace core {
namespace {

constexpr float kOffset = 50;    // units to each side
constexpr float kDuration = 10;  // seconds from one side to the other

// Both arguments are taken by value, because the coroutine goes on after its caller has returned.
engine::Task<> ShowOnceRead(engine::Ref<engine::Image> image, std::string path) {
  try {
    engine::TextureRef texture =
        co_await engine::OnWorker([path] { return engine::Texture::FromFile(path); });
    // The image may be gone by the time the worker has read the file.
    if (!image) co_return;
    image->texture = std::move(texture);
    image->GetNode().SetActive(true);
  } catch (const engine::IoError& error) {
    engine::log::Warning("[Loader] A picture is left out: {}", error.what());
  }
}

}  // namespace

void ShowLoaderPicture(engine::Image& image, const std::string& file) {
  image.GetNode().SetActive(false);
  if (!file.empty()) ShowOnceRead(image, engine::TheContent().Folder() + "/" + file).Forget();
}

void CollageView::Init(const std::vector<std::string>& pictures) {
  // A slot without a picture gets an empty name and stays hidden; pictures beyond the last slot
  // are not used.
  for (size_t i = 0; i < images.size(); ++i)
    ShowLoaderPicture(*images[i], i < pictures.size() ? pictures[i] : "");
}

void CollageView::PlayAnimation() {
  for (engine::Ref<engine::Image> image : images) {
    // Sets the whole position, so y is held at 0. From -50 to 50 in 10 seconds makes 10 units a
    // second, then the same way back.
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
