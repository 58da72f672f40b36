#pragma once
// Verity as a body for a brain: a ball with a face, which rolls by the way that it covers. Its monster is a giant.

#include <map>

#include "game/npc/beasts/beast_look.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

class VerityLook : public BodyRecipe {
 public:
  float size = 1;  // m across
  MadeBody Make(engine::Node& model) const override;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

// It hops for joy at an emote, hangs its face when it is hungry, and lies with its eyes shut when it is dead.
class VerityAnimator : public NpcAnimator {
 public:
  VerityAnimator(engine::MotionPlayer& player, engine::Node& ball, float radius);

  bool rolls = true;  // off: somebody else turns the ball
  engine::Node& Ball() const { return _ball; }
  void SetMood(Mood mood);

  void OnAnimate() override;

 private:
  engine::Node& _ball;
  const float _radius;  // m
  std::map<Mood, engine::MeshRenderer*> _faces;
  float _roll = 0, _time = 0;  // degrees, s
};

}  // namespace npc
