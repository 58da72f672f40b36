#pragma once
// The preview stage on a screen: its backdrop and what its camera sees. A drag on it turns the view.
//
//   StagePicture::Make(preview).Fill()

#include "engine/ui/make.h"

namespace ui {

class PreviewProvider;

class StagePicture : public engine::Component, public engine::PointerHandler {
 public:
  // Of any shape: the stage fills its height and is cut at the sides.
  static engine::make::Element Make(PreviewProvider& preview);

  explicit StagePicture(engine::Ref<PreviewProvider> preview) : _preview(preview) {}
  engine::Vec2 DragWays() const override { return kAllWays; }
  void OnDrag(const engine::Pointer& pointer) override;
  void OnLateUpdate() override;

 private:
  engine::Ref<PreviewProvider> _preview;
};

}  // namespace ui
