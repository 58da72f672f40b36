#pragma once
// Verity as a body for a brain: a ball with a face, which rolls by the way that it covers. Its monster is a giant.

#include <map>
#include <optional>

#include "game/npc/beasts/beast_look.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

// The ball, with a small mesh for each face. Its node is its middle: whoever turns that rolls it.
class VerityBall : public engine::Component {
 public:
  static constexpr float kMiddle = 0.49f;  // of its size, above the ground
  // Lies on the node's ground and looks along its z.
  static VerityBall& Make(engine::Node& node, float size);
  void SetMood(Mood mood);

 private:
  std::map<Mood, engine::MeshRenderer*> _faces;
};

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
  VerityAnimator(engine::MotionPlayer& player, VerityBall& ball, float radius);

  bool rolls = true;         // off: somebody else turns the ball, and lifts it while it does not hop
  std::optional<Mood> mood;  // shown in place of its own
  engine::Node& Ball() const { return _ball.GetNode(); }

  void OnAnimate() override;

 private:
  VerityBall& _ball;
  const float _radius;         // m
  float _roll = 0, _time = 0;  // degrees, s
};

}  // namespace npc
