#pragma once
// The preview stage on a screen: its backdrop and what its camera sees. A drag on it turns the view; the
// UniteSwipeController beside it tells others of it.
//
//   StagePicture::Make(preview).Fill()

#include "engine/ui/make.h"

namespace ui {

class PreviewProvider;

class StagePicture : public engine::Component {
 public:
  // Of any shape: the stage fills its height and is cut at the sides.
  static engine::make::Element Make(PreviewProvider& preview);

  explicit StagePicture(engine::Ref<PreviewProvider> preview) : _preview(preview) {}
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  void Turn(engine::Vec2 pixels);
  engine::Ref<PreviewProvider> _preview;
};

}  // namespace ui
