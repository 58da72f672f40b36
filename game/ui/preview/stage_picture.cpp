#include "game/ui/preview/stage_picture.h"

#include "engine/render/cameras/camera.h"
#include "game/ui/preview/preview_provider.h"
#include "game/ui/preview/preview_showcase_view.h"
#include "game/ui/preview/unite_swipe_controller.h"

namespace ui {

namespace make = engine::make;

make::Element StagePicture::Make(PreviewProvider& preview) {
  return make::Element("Stage")
      .Component<engine::Image>()
      .Component<engine::Mask>()
      .Component<UniteSwipeController>()
      .Component<StagePicture>(engine::Ref(preview))
      .With(make::Picture("Seen", 0, 0).Center().Hidden());
}

void StagePicture::OnCreated() {
  GetNode().Require<UniteSwipeController>().OnPointerDeltaEvent.Add(this, &StagePicture::Turn);
}

// A release says (0, 0): the view coasts on.
void StagePicture::Turn(engine::Vec2 pixels) {
  if (_preview && pixels != engine::Vec2())
    _preview->SetCameraDeltaPosition(pixels / engine::Canvas::Scale());
}

void StagePicture::OnLateUpdate() {
  const PreviewShowcaseView* view = _preview ? _preview->View() : nullptr;
  auto& seen = GetNode().Child(0).Require<engine::Image>();
  seen.GetNode().SetActive(view);
  seen.texture = view ? view->overlayCamera->target : nullptr;
  if (!view) return;
  auto& backdrop = GetNode().Require<engine::Image>();
  backdrop.hasGradient = true;
  backdrop.color = view->backdropBottom;
  backdrop.gradient = view->backdropTop;
  float height = backdrop.GetBox().ActualSize().y;
  seen.GetBox().SetSize({height * float(seen.texture->Width()) / float(seen.texture->Height()), height});
}

}  // namespace ui
