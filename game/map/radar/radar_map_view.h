#pragma once
// A window onto the map, small or large. It turns fingers and the wheel into requests.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace engine {
class Box;
class Image;
}  // namespace engine

namespace map {

class RadarMapView : public engine::Component, public engine::PointerHandler {
 public:
  static constexpr float ZoomPerInch = 2.5f, ZoomPerScroll = 0.1f, DefaultDpi = 160;
  static constexpr float kScrollsANotch = 5;

  engine::Ref<engine::Image> Background;
  engine::Ref<engine::Box> Root;  // takes the map's content, and is turned with the camera on the mini map
  engine::Ref<engine::Box> Viewport;  // what is seen of it

  engine::Event<engine::Vec2> PanRequestedEvent;  // in the view's units
  engine::Event<float> ZoomRequestedEvent;        // above 0: nearer
  engine::Event<> ClickRequestedEvent;
  engine::Event<engine::Vec2> TappedEvent;  // where, in pixels

  // A view that nobody pans keeps a tap that wobbles a little.
  engine::Vec2 DragWays() const override { return PanRequestedEvent.IsEmpty() ? engine::Vec2() : kAllWays; }
  void OnDragBegin(const engine::Pointer& pointer) override;
  void OnDrag(const engine::Pointer& pointer) override;
  void OnDragEnd(const engine::Pointer& pointer) override;
  void OnWheel(float steps) override { ZoomRequestedEvent(steps * kScrollsANotch * ZoomPerScroll); }
  void OnPointerClick(const engine::Pointer& pointer) override {
    ClickRequestedEvent();
    TappedEvent(pointer.position);
  }
  void OnUpdate() override;

 private:
  engine::Vec2 _draggedTo;           // pixels
  bool _isPanBlockedByZoom = false;  // from a pinch until all fingers are lifted
};

}  // namespace map
