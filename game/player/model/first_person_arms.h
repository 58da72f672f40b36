#pragma once
// The player's own arms, as he sees them. Sits on a node below the camera, with an arm on each side.

#include "engine/render/mesh_renderer.h"

namespace npc {
class Outfit;
}

namespace player {

class FirstPersonArms : public engine::Component {
 public:
  float speed = 0;  // m/s on the ground
  bool inAir = false;
  bool swingsItself = true;  // off: whoever holds something moves the arms

  void Wear(const npc::Outfit& outfit);
  engine::Node* LeftArm() const { return _arms[0]; }  // from the elbow along z
  engine::Node* RightArm() const { return _arms[1]; }

  void OnCreated() override;
  void OnAnimate() override;

 private:
  engine::Node* _arms[2] = {};
  float _time = 0, _step = 0, _pace = 0, _lift = 0;
};

}  // namespace player
