/*
 * Serves human bots whose brain is ready; ReadyBrainOf answers null for any other unit, and both
 * behaviours then do nothing.
 */
#include "game/npc/spawning/groups/unit_behaviours.h"

#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/units/human_bot_unit.h"

namespace npc {
namespace {

NpcBrain* ReadyBrainOf(IUnit& unit) {
  auto* human = dynamic_cast<HumanBotUnit*>(&unit);
  return human && human->IsInitialized() ? human->Brain() : nullptr;
}

}  // namespace

void EmotionLoopBehaviour::ApplyBehaviour(IUnit& unit) {
  if (NpcBrain* brain = ReadyBrainOf(unit)) brain->show.LoopEmoteAnimation(emotionId);
}

void WanderTypeBehaviour::ApplyBehaviour(IUnit& unit) {
  NpcBrain* brain = ReadyBrainOf(unit);
  if (!brain) return;
  BrainWalk& walk = brain->walk;
  // The old route goes first, so applying the behaviour twice does not double the waypoints.
  walk.Waypoints().clear();
  walk.SetDestination(brain->GetNode().Position());
  walk.ChangeWanderType(wanderType);
  if (wanderType != WanderType::Stationary)
    static_cast<HumanBotUnit&>(unit).ResumeMovement();  // his role made him idle
  // The other types end here with an empty route, even if the spot has markers; only Waypoints
  // copies their positions and starts at index 0.
  if (wanderType != WanderType::Waypoints) return;
  brain->Agent().stoppingDistance = stoppingDistance;
  for (const auto& marker : waypoints) walk.Waypoints().push_back(marker->Position());
  walk.waypointType = waypointsType;
  walk.waypointIndex = 0;
}

}  // namespace npc
