#pragma once
// The place of a lasting particle effect, such as the smoke of a wreck. It borrows the particles while it plays, takes
// them along, and gives them back when the last one has died.

#include "engine/scene/component.h"

namespace engine {
class ParticleSystem;
class Template;
}  // namespace engine

namespace scene {

class PooledObject;

class PooledEffectSocket : public engine::Component {
 public:
  explicit PooledEffectSocket(const engine::Template* source = nullptr) : Template(source) {}

  const engine::Template* Template;  // its root carries a particle system
  bool PlayOnEnable = false;
  bool OverrideStartColor = false;
  engine::Color StartColor;

  void Play();
  void Stop();  // what is under way lives on
  bool IsPlaying() const { return _effect && !_stopping; }
  engine::Vec3 Position() const;
  void SetStartColor(engine::Color color);  // of the borrowed effect

  void OnEnabled() override;
  void OnDisabled() override { Release(); }
  void OnLateUpdate() override;

 private:
  void Acquire();
  void Follow();
  void Release();

  engine::Ref<PooledObject> _item;
  engine::Ref<engine::ParticleSystem> _effect;
  engine::Color _templateColor;
  bool _stopping = false;
  double _nextLook = 0;  // for the ground, which it may have left
};

}  // namespace scene
