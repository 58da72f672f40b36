#include "game/ui/world/health_slider.h"

#include "engine/content/content.h"
#include "game/core/screens/pieces.h"
#include "game/ui/widgets/animated_slider.h"
#include "game/ui/world/camera_faced_sticker.h"

namespace ui {

void HealthSlider::Init(engine::Node* target, float health) {
  sticker->SetTarget(target);
  slider->InitValue(health);
}

void HealthSlider::SetHealth(float health) { slider->SetValue(health); }

namespace {

void BuildHealthSlider(engine::Node& node) {
  auto& bar = node.AddComponent<HealthSlider>();
  bar.sticker = node.AddComponent<CameraFacedSticker>();
  bar.sticker->shrinksWithin = 3.5f;  // in a fight it would hide his face and half the street
  FacingSheet("Sheet", 240, 48, 0.004f)
      .With(
          core::pieces::Gauge("Health", "heart", "danger", 240).Component<AnimatedSlider>().Keep(bar.slider))
      .Build(node);
}
ENGINE_TEMPLATE("ui/health_slider", BuildHealthSlider);

}  // namespace
}  // namespace ui
