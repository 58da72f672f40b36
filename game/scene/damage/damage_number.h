#pragma once
// The numbers that rise from a hit.

#include "game/scene/objects/pool_handler.h"

namespace engine {
class CanvasGroup;
class Label;
}  // namespace engine

namespace scene {

class DamageNumber : public engine::Component {
 public:
  static constexpr float kLifetime = 0.8f;  // seconds

  engine::Ref<engine::Label> label;
  engine::Ref<engine::CanvasGroup> fade;

  // It goes this way and gives itself back to the pool at its end.
  void Show(PooledObject& item, engine::Vec3 position, engine::Vec2 way, int number, engine::Color color,
            bool stressed);

  void OnLateUpdate() override;
  int UpdateOrder() const override { return 2000; }  // after the camera has moved

 private:
  engine::Ref<PooledObject> _item;
  engine::Vec3 _start;
  engine::Vec2 _way;  // in metres at one metre from the eye
  float _size = 1;
};

class DamageNumbers {
 public:
  explicit DamageNumbers(core::TemplateReference source) : _source(std::move(source)) {}
  void Spawn(engine::Vec3 position, int number, engine::Color color, bool stressed);

 private:
  core::TemplateReference _source;
  PoolHandler<DamageNumber> _pool;
  float _lastTime = -DamageNumber::kLifetime;
  size_t _lastWay = 0;
};

}  // namespace scene
