#pragma once
// The words in which brains are told what to do. Content files and missions hold their numbers and names.

#include "engine/data/enum.h"

namespace npc {

// Dynamic: from one random point round a centre to the next. Destination: to where it is sent, and no farther.
ENGINE_ENUM(WanderType, Dynamic, Waypoints, Stationary, Destination);
ENGINE_ENUM(WaypointType, Loop, Reverse, Random);
ENGINE_ENUM(MovementState, Walk, Run);

// Passive starts nothing. Cautious warns an enemy before it attacks, Aggressive attacks on sight. Companion and Pet
// follow somebody, and only Companion fights. Tutorial_Active_01 goes for the player whatever it thinks of him;
// Tutorial_Active_02 puts up with everything. ControlledByEffect does not think at all.
ENGINE_ENUM(Behaviour, Passive, Cautious, Companion, Aggressive, Pet, Tutorial_Active_01, Tutorial_Active_02,
            ControlledByEffect);
// A coward always flees, a brave one when it is badly hurt, a foolhardy one never.
ENGINE_ENUM(Confidence, Coward, Brave, Foolhardy);
ENGINE_ENUM(Relation, Enemy, Neutral, Friendly);

ENGINE_ENUM(CombatState, NotActive, Active);
ENGINE_ENUM(WeaponType, Melee, Ranged, Both);
// Whether an attacker is the player.
ENGINE_ENUM(TargetType, None, Player);
// Whether it thinks on when it is far away and unseen.
ENGINE_ENUM(OptimizedState, Active, Inactive);

}  // namespace npc
