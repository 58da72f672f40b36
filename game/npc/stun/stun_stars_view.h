#pragma once
// Stars that circle over the head of one who is out. The template "npc/stun_stars" makes them, switched off.

#include "engine/scene/component.h"

namespace engine {
class ParticleSystem;
}

namespace npc {

class StunStarsView : public engine::Component {
 public:
  // The ring is turned; it carries the stars.
  StunStarsView(engine::Node& ring, engine::ParticleSystem& particles) : _ring(ring), _particles(particles) {}

  void Show(engine::Node* target, float height);
  void Follow();  // they stay where they are once the target is gone
  void Hide();

  void OnLateUpdate() override;
  int UpdateOrder() const override { return 100; }  // after the ragdoll has posed the head

 private:
  engine::Node& _ring;
  engine::ParticleSystem& _particles;
  engine::Ref<engine::Node> _target;
  float _height = 0, _time = 0;
};

}  // namespace npc
