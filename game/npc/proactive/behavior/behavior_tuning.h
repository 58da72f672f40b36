/*
 * Holds the fixed numbers from which the trees are built, as constants that need no object. A Min
 * and Max pair gives the ends of a range; attack distance, melee chance and the damage that
 * provokes a person are drawn from theirs once, while his tree is built, and other pairs are
 * passed on whole to actions and cooldowns. A change reaches each type whose tree has the branch
 * in question.
 */
#pragma once
// The numbers of the proactive people's trees. Seconds and metres; a chance is rolled once in its `Rate`.

namespace npc {

struct BehaviorTuning {
  static constexpr float MaxPositionError = 15;  // from a point to the mesh
  static constexpr float MoveStoppingDistance = 1;
  // This is the range for fighting back at the player; to begin a fight he must be within his own
  // 30 to 60 m.
  static constexpr float MaxPlayerAttackDistance = 100;
  static constexpr float PlayerAttackTimeout = 15, NpcAttackTimeout = 20;       // for so long damage counts
  static constexpr float MinNpcDamageFromPlayer = 5, MinNpcDamageFromNpc = 10;  // less is no attack
  // One draw for each person, used for attacks and for fighting back alike.
  static constexpr float MinNpcMeleeAttackChance = 0.3f, MaxNpcMeleeAttackChance = 0.45f;
  static constexpr float NpcJumpChance = 0.2f, MinNpcJumpCooldown = 3, MaxNpcJumpCooldown = 15;
  static constexpr int MinNpcJumpCountPerMinute = 1, MaxNpcJumpCountPerMinute = 5;

  // --- how many do the same at once ---
  static constexpr int MaxPlayerAttackers = 1, MaxPlayerFollowers = 1, MaxPlayerFightBackAttackers = 2;
  static constexpr int MaxWanderersNearPlayer = 2, MaxWanderersNearNpc = 2, MaxNpcFollowers = 2;
  static constexpr int MaxNpcAttackers = 2, MaxVehicleAttackers = 3, MaxCurious = 3, MaxTreasureHunters = 3;

  // --- attacks; a short one ends when the victim has lost its health delta ---
  static constexpr float AttackPlayerChance = 0.35f, AttackPlayerChanceRate = 5;
  // Equal to AttackPlayerChance but independent of it: that one decides whether an attack begins,
  // this one is handed to the action.
  static constexpr float AttackPlayerShortChance = 0.35f;
  static constexpr int MinAttackPlayerHealthDelta = 10, MaxAttackPlayerHealthDelta = 30;
  static constexpr float MinAttackPlayerCooldown = 40, MaxAttackPlayerCooldown = 80;
  // The two must not both be 0, or the attack would have no time limit; the same holds for the
  // other time pairs.
  static constexpr float MinAttackPlayerTime = 5, MaxAttackPlayerTime = 10;
  static constexpr float MinAttackPlayerDistance = 30, MaxAttackPlayerDistance = 60;

  // At 0.2 in 5 s a roll succeeds after about 5 / 0.2 = 25 s on average, against some 14 s for the
  // player at 0.35.
  static constexpr float AttackNpcChance = 0.2f, AttackNpcChanceRate = 5, AttackNpcShortChance = 0.45f;
  static constexpr int MinAttackNpcHealthDelta = 15, MaxAttackNpcHealthDelta = 25;
  static constexpr float MinAttackNpcCooldown = 25, MaxAttackNpcCooldown = 30;
  static constexpr float MinAttackNpcTime = 5, MaxAttackNpcTime = 10;
  // The upper end is also everybody's range for fighting back, so raising it widens both.
  static constexpr float MinAttackNpcDistance = 50, MaxAttackNpcDistance = 100;

  // All four trees have the vehicle branch, even the friendly one, so these numbers touch
  // everybody.
  static constexpr float AttackVehicleChance = 0.3f, AttackVehicleChanceRate = 5;
  static constexpr float AttackVehicleShortChance = 0.25f;
  static constexpr int MinAttackVehicleHealthDelta = 15, MaxAttackVehicleHealthDelta = 25;
  static constexpr float MinAttackVehicleCooldown = 20, MaxAttackVehicleCooldown = 30;
  static constexpr float MinAttackVehicleTime = 5, MaxAttackVehicleTime = 10;
  static constexpr float MinAttackVehicleDistance = 50, MaxAttackVehicleDistance = 70;

  // --- answers to an attack ---
  static constexpr float MinFightBackPlayerDamage = 10, MaxFightBackPlayerDamage = 30;
  // Both ends are twice those of an attack that he begins himself, and the cooldown below is a
  // tenth, so once provoked he fights longer and is ready again sooner.
  static constexpr float MinFightBackPlayerTime = 10, MaxFightBackPlayerTime = 20;
  static constexpr float MinFightBackPlayerCooldown = 4, MaxFightBackPlayerCooldown = 8;

  // He bears less from other people than from the player, whose range is 10 to 30.
  static constexpr float MinFightBackNpcDamage = 5, MaxFightBackNpcDamage = 10;
  static constexpr float MinFightBackNpcTime = 5, MaxFightBackNpcTime = 15;
  static constexpr float MinFightBackNpcCooldown = 3, MaxFightBackNpcCooldown = 5;

  // Shared by both flee branches, which have neither a duration nor a cooldown.
  static constexpr float FleePositionRefreshRate = 5, MaxFleeDistance = 80;

  // --- pastimes ---
  static constexpr float IdleChance = 0.2f, IdleChanceRate = 5;
  static constexpr float IdleTargetDistance = 15, IdleTargetRefreshRate = 10, IdleTargetNpcChance = 0.45f;
  static constexpr float MinIdleCooldown = 10, MaxIdleCooldown = 30, MinIdleTime = 3, MaxIdleTime = 10;

  // The aggressive tree has no branch for following the player, so these serve the other three
  // types.
  static constexpr float FollowPlayerChance = 0.3f, FollowPlayerChanceRate = 5;
  static constexpr float MinFollowPlayerTime = 10, MaxFollowPlayerTime = 30;
  static constexpr float MinFollowPlayerCooldown = 10, MaxFollowPlayerCooldown = 30;
  static constexpr float MinFollowPlayerLookDuration = 5, MaxFollowPlayerLookDuration = 7;

  static constexpr float FollowNpcChance = 0.3f, FollowNpcChanceRate = 5, FollowNpcSearchRadius = 30;
  static constexpr float MinFollowNpcTime = 5, MaxFollowNpcTime = 20;
  static constexpr float MinFollowNpcCooldown = 20, MaxFollowNpcCooldown = 35;
  static constexpr float MinFollowNpcLookDuration = 3, MaxFollowNpcLookDuration = 5;

  static constexpr float CuriousChance = 0.3f, CuriousChanceRate = 5;
  static constexpr float CuriousInterestOffset = 2, CuriousSearchRadius = 30;
  static constexpr float MinCuriousTime = 3, MaxCuriousTime = 5;
  static constexpr float MinCuriousObserverTime = 3, MaxCuriousObserveTime = 5;
  static constexpr float MinCuriousCooldown = 20, MaxCuriousCooldown = 30;

  // The highest chance and the shortest rate of all branches: once the other guards agree, he sets
  // out after about 3 / 0.65 = 4.6 s on average.
  static constexpr float TreasureHuntChance = 0.65f, TreasureHuntChanceRate = 3;
  static constexpr float TreasureHuntSearchRadius = 100;
  // One run takes in coin after coin, each with its pause of 0.55 s, so it lasts far longer than
  // an idle.
  static constexpr float MinTreasureHuntTime = 30, MaxTreasureHuntTime = 50;
  static constexpr float MinTreasureHuntCooldown = 5, MaxTreasureHuntCooldown = 10;

  static constexpr float WanderNearPlayerChance = 0.2f, WanderNearPlayerChanceRate = 5;
  static constexpr int MinWanderNearPlayerSegments = 3, MaxWanderNearPlayerSegments = 7;
  static constexpr float MinWanderNearPlayerRadius = 8, MaxWanderNearPlayerRadius = 14;
  static constexpr float MinWanderNearPlayerRefreshTime = 3, MaxWanderNearPlayerRefreshTime = 5;
  static constexpr float MinWanderNearPlayerCooldown = 15, MaxWanderNearPlayerCooldown = 25;
  static constexpr float MinWanderNearPlayerTime = 15, MaxWanderNearPlayerTime = 30;

  // About 5 / 0.25 = 20 s of waiting on average, against 25 s near the player.
  static constexpr float WanderNearNpcChance = 0.25f, WanderNearNpcChanceRate = 5;
  static constexpr float WanderNearNpcSearchRadius = 30;
  static constexpr int MinWanderNearNpcSegments = 3, MaxWanderNearNpcSegments = 7;
  static constexpr float MinWanderNearNpcRadius = 8, MaxWanderNearNpcRadius = 14;
  static constexpr float MinWanderNearNpcRefreshTime = 3, MaxWanderNearNpcRefreshTime = 5;
  static constexpr float MinWanderNearNpcCooldown = 15, MaxWanderNearNpcCooldown = 30;
  static constexpr float MinWanderNearNpcTime = 15, MaxWanderNearNpcTime = 30;

  // Plain wandering is the fallback without chance, cooldown or duration, so these two are its
  // only settings.
  static constexpr float WanderRefreshTime = 10;
  static constexpr bool WanderRefreshRequired = true;
};

}  // namespace npc
