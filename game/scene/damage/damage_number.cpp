#include "game/scene/damage/damage_number.h"

#include "engine/anim/ease.h"
#include "engine/base/clock.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/cameras/camera.h"
#include "engine/ui/make.h"

#include "game/core/text/numbers.h"

namespace scene {
namespace {

using engine::Vec3;

// A number is as large on the screen at any distance from the near one on; these lengths hold one metre from the eye.
constexpr float kNearDistance = 2;
constexpr float kMetresPerUnit = 0.0011f;
// Up, and when hits follow each other quickly fanned out, so that each can be read.
constexpr engine::Vec2 kWays[] = {{0, 0.08f},      {0.14f, 0.05f}, {-0.14f, 0.05f}, {0.07f, 0.16f},
                                  {-0.07f, 0.16f}, {0.2f, 0.13f},  {-0.2f, 0.13f}};
constexpr float kTowardsEye = 0.25f;                   // of the way: clear of whoever was hit
constexpr float kPopShare = 0.2f, kFadeShare = 0.35f;  // of its life
constexpr float kStressedSize = 1.35f;

void Build(engine::Node& node) {
  namespace make = engine::make;
  auto& number = node.AddComponent<DamageNumber>();
  make::Sheet("Sheet", 320, 90, kMetresPerUnit)
      .Component<engine::CanvasGroup>()
      .Keep(number.fade)
      .With(make::Text("", "hud").FontSize(52).Fill().Align(engine::Place::Center).Keep(number.label))
      .Build(node);
}
ENGINE_TEMPLATE("effects/damage_number", Build);

}  // namespace

void DamageNumber::Show(PooledObject& item, Vec3 position, engine::Vec2 way, int number, engine::Color color,
                        bool stressed) {
  _item = item;
  _start = position;
  _way = way;
  _size = stressed ? kStressedSize : 1;
  label->SetText(core::Number(number) + (stressed ? "!" : ""));
  label->color = color;
  GetNode().SetPosition(position);
}

void DamageNumber::OnLateUpdate() {
  if (!_item) return GetNode().Destroy();
  float share = _item->GetLifeTime() / kLifetime;
  if (share >= 1) return _item->Release();
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  const engine::Node& eye = camera->GetNode();
  Vec3 place = Vec3::Lerp(_start, eye.Position(), kTowardsEye);
  float distance = std::max(Vec3::Distance(place, eye.Position()), kNearDistance * (1 - kTowardsEye));
  Vec3 way = (eye.Up() * _way.y + eye.Right() * _way.x) * engine::ease::Out(share);
  GetNode().SetPose(place + way * distance, eye.Rotation());
  float pop = engine::LerpUnclamped(0.4f, 1, engine::ease::OutBack(std::min(share / kPopShare, 1.0f)));
  GetNode().SetLocalScale(Vec3::One() * (distance * _size * pop));
  fade->alpha = engine::Clamp01((1 - share) / kFadeShare);
}

void DamageNumbers::Spawn(Vec3 position, int number, engine::Color color, bool stressed) {
  const float now = engine::TheClock().Time();
  _lastWay = now - _lastTime < DamageNumber::kLifetime ? (_lastWay + 1) % std::size(kWays) : 0;
  _lastTime = now;
  PooledItem<DamageNumber>& item = _pool.Pool(_source);
  item.GetItem().Show(item, position, kWays[_lastWay], number, color, stressed);
}

}  // namespace scene
