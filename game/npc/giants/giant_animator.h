#pragma once
// Moves a giant's parts from one of its poses to the next: steps by the way that it covers, blows with a swing, breath
// in between. NpcAnimator's names:
//
//   Attack1 "Strike", Attack2 "Slam", Attack3 "Summon", Emote0 and Emote1 "Special" or "Summon"
//
// A foot that comes down gives the mark "Footstep".

#include <map>

#include "game/npc/giants/giant_body.h"
#include "game/npc/model/npc_animator.h"

namespace npc {

const engine::MotionSet& GiantMotions();

class GiantAnimator : public NpcAnimator {
 public:
  GiantAnimator(engine::MotionPlayer& player, GiantBody& body) : NpcAnimator(player), _body(body) {}
  GiantBody& Body() const { return _body; }

  void OnAnimate() override;

 private:
  const GiantPosture& Posture(const std::string& pose, bool mirrored = false);
  void Lay(const engine::PlayingMotion& playing, float weight, GiantPosture& posture);

  GiantBody& _body;
  std::map<std::pair<std::string, bool>, GiantPosture> _postures;
  float _time = 0, _cycle = 0, _goes = 0;
};

}  // namespace npc
