#pragma once
// Moves a beast's bones: standing, walking and running are mixed by the way that it covers, so its paws hold on to the
// ground at any size and speed, and its motions (beast_motions.h) lie over that.

#include <map>

#include "game/npc/beasts/beast_look.h"
#include "game/npc/beasts/beast_motions.h"
#include "game/npc/model/npc_animator.h"

namespace engine {
class MeshRenderer;
}

namespace npc {

class BeastAnimator : public NpcAnimator {
 public:
  BeastAnimator(engine::MotionPlayer& player, const BeastBody& body, const BeastLook& look)
      : NpcAnimator(player), _body(body), _look(look) {}

  const BeastBody& Body() const { return _body; }

  float flight = 0;  // 0: on its feet, 1: in the air
  float climb = 0;   // degrees, while it flies
  float breath = 0;  // 1: it spits fire
  void SetMood(Mood mood);

  void OnAnimate() override;

 private:
  void Stride(float delta);
  BeastPose Going() const;
  BeastPose Airborne() const;

  BeastBody _body;
  const BeastLook& _look;
  std::map<Mood, engine::MeshRenderer*> _faces;
  Mood _mood = Mood::Calm;
  float _time = 0, _cycle = 0, _beat = 0;
  float _goes = 0, _runs = 0;  // 0: stands; 0: walks, 1: runs
  std::optional<float> _lastYaw;
  engine::Vec3 _lean;  // of its head, towards where it turns
};

}  // namespace npc
