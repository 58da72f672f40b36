#pragma once

#include "engine/scene/node.h"

namespace scene {

// Keeps its node above another one: the arrow over an enemy. It stays where it is when the target is gone.
class Follower : public engine::Component {
 public:
  void SetTarget(engine::Node* target) { _target = target; }
  void SetOffset(float metres) { _offset = metres; }

  void OnLateUpdate() override {
    if (_target) GetNode().SetPosition(_target->Position() + engine::Vec3::Up() * _offset);
  }

 private:
  engine::Ref<engine::Node> _target;
  float _offset = 0;
};

}  // namespace scene
