#pragma once
// A health bar in the world that shows only after a hit, with marks for the size of the health and a light
// piece that trails what was lost. The template "ui/world_health_bar" makes one.

#include "engine/scene/component.h"

namespace engine {
class Box;
class Canvas;
class CanvasGroup;
}  // namespace engine

namespace ui {

class WorldHealthBarView : public engine::Component {
 public:
  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::CanvasGroup> group;
  engine::Ref<engine::Box> fill, chip;
  engine::Ref<engine::Node> ticks;
  float healthPerTick = 100;
  float chipDelay = 0.4f;                    // seconds
  float chipSpeed = 1.2f;                    // widths of the bar a second
  float hideDelay = 3, fadeSeconds = 0.25f;  // seconds

  void Setup(engine::Node& target, float height, int maxHealth);
  void SetHealth(float fraction, bool isHit);

  void OnLateUpdate() override;
  int UpdateOrder() const override { return 2000; }  // after the cameras have moved

 private:
  void BuildTicks(int maxHealth);
  void Apply();

  engine::Ref<engine::Node> _target;
  float _height = 0, _health = 1, _chip = 1, _chipStartTime = 0, _hideTime = 0;
};

}  // namespace ui
