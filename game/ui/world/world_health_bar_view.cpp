#include "game/ui/world/world_health_bar_view.h"

#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/make.h"

namespace ui {

namespace make = engine::make;

void WorldHealthBarView::Setup(engine::Node& target, float height, int maxHealth) {
  _target = target;
  _height = height;
  _health = _chip = 1;
  _hideTime = 0;
  group->alpha = 0;
  canvas->SetEnabled(false);
  BuildTicks(maxHealth);
  Apply();
}

void WorldHealthBarView::BuildTicks(int maxHealth) {
  for (auto& old : ticks->Children()) old->Destroy();
  for (float health = healthPerTick; health > 0 && health < float(maxHealth); health += healthPerTick) {
    float share = health / float(maxHealth);
    auto& tick = make::Picture("Tick", 3, 0).Tint("panel").Build(*ticks).Require<engine::Box>();
    tick.SetAnchors({share, 0}, {share, 1});
  }
}

void WorldHealthBarView::SetHealth(float fraction, bool isHit) {
  if (isHit) {
    _chipStartTime = engine::TheClock().Time() + chipDelay;
    _hideTime = engine::TheClock().Time() + hideDelay;
  }
  _health = engine::Clamp01(fraction);
  _chip = std::max(_chip, _health);
  Apply();
}

void WorldHealthBarView::OnLateUpdate() {
  if (!_target) return;
  float now = engine::TheClock().Time(), delta = engine::TheClock().DeltaTime();
  if (now >= _chipStartTime) _chip = engine::MoveTowards(_chip, _health, chipSpeed * delta);
  group->alpha = engine::MoveTowards(group->alpha, now < _hideTime ? 1 : 0, delta / fadeSeconds);
  canvas->SetEnabled(group->alpha > 0);
  if (!canvas->IsEnabled()) return;
  if (engine::Camera* camera = engine::Camera::Main()) {
    engine::Vec3 place = _target->Position() + engine::Vec3::Up() * _height;
    GetNode().SetPose(place, engine::Quat::LookRotation(place - camera->GetNode().Position()));
  }
  Apply();
}

void WorldHealthBarView::Apply() {
  if (fill->AnchorMax().x != _health) fill->SetAnchors({0, 0}, {_health, 1});
  if (chip->AnchorMax().x != _chip) chip->SetAnchors({0, 0}, {_chip, 1});
}

namespace {

void BuildWorldHealthBar(engine::Node& node) {
  auto& bar = node.AddComponent<WorldHealthBarView>();
  auto strip = [](const char* name, const char* color) {
    return make::Picture(name, 0, 0).Fill().Tint(color).Do([](engine::Node& part) {
      part.Require<engine::Image>().radius = 8;
    });
  };
  make::Sheet("Sheet", 240, 28, 0.005f)
      .Component<engine::CanvasGroup>()
      .Keep(bar.canvas)
      .Keep(bar.group)
      .With(strip("Back", "panel"), make::Layer().Fill(4).With(strip("Chip", "text").Keep(bar.chip),
                                                               strip("Fill", "danger").Keep(bar.fill),
                                                               make::Layer("Ticks").Keep(bar.ticks)))
      .Build(node);
}
ENGINE_TEMPLATE("ui/world_health_bar", BuildWorldHealthBar);

}  // namespace
}  // namespace ui
