#pragma once
// What beasts do besides standing and going, by the names that NpcAnimator looks for:
//
//   Emote0 calls, Emote1 hungers, Emote2 is petted, Emote3 sits, Emote4 squats (mark "Poop"), Emote5 digs
//   (mark "DigReward"); Attack1 bites or pecks at its mark "Hit"; Shoot, Hit1, Fall, Death

#include "engine/anim/motion_player.h"
#include "game/npc/beasts/beast_poses.h"

namespace npc {

const engine::MotionSet& BeastMotions();
// Lays a motion over what it does anyway. `goes`: so much of that is going, 0 to 1; then the legs go on.
void Lay(const engine::PlayingMotion& playing, const BeastShape& shape, float goes, BeastPose& pose);

}  // namespace npc
