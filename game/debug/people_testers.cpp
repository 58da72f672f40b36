// What can be tried with people and vehicles: it acts on the nearest person, and on the cars within 60 m.

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/debug/debug_tools.h"
#include "game/debug/rigs.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/proactive/npc_proactive_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"

namespace debug {
namespace {

using engine::Node;
using engine::Vec3;
using npc::HumanBotUnit;

// Straight-line distance to the player, so a difference in height counts too.
float Distance(const npc::IUnit& unit) {
  return Vec3::Distance(unit.Position(), Game().PlayerHandler->GetPosition());
}

// Goes once through the people now spawned and keeps the closest. There is no limit of distance
// here, and of two equally near the one met first stays. The tools below call this each time they
// run, so two calls in a row may act on different people.
HumanBotUnit& Nearest() {
  HumanBotUnit* nearest = nullptr;
  for (HumanBotUnit* unit : Game().Find<npc::SpawnManager>()->Npc.Spawned()) {
    if (!nearest || Distance(*unit) < Distance(*nearest)) nearest = unit;
  }
  // An empty pool ends here, and so does a nearest person without a brain; the next nearest is not
  // tried. That is why the callers may use the reference and its Brain() without asking again.
  if (!nearest || !nearest->Brain()) throw engine::InvalidOperation("Nobody is near.");
  return *nearest;
}

std::string Text(Vec3 at) { return fmt::format("({:.1f}, {:.1f}, {:.1f})", at.x, at.y, at.z); }

// Gathers the state of the nearest person's brain and agent into one text and logs it as a single
// message, so that other lines can't come between. It changes nothing in him.
void Print(const Typed&) {
  const HumanBotUnit& unit = Nearest();
  const npc::NpcBrain& ai = *unit.Brain();
  const engine::NavAgent& agent = ai.Agent();
  const Node* target = ai.CurrentTarget();
  // True between blows: the agent is active and there is a target, but no attack is running at
  // this moment.
  const bool isAttackState = agent.IsActive() && !ai.combat.IsAttacking() && target;
  std::string text =
      fmt::format("[AI {}] Is Attack State: {}, Can Attack: {} \n", ai.GetNode().name, isAttackState,
                  ai.GetCombatState() == npc::CombatState::Active && !ai.IsDead());
  // Without a target the distance is printed as 0.0, which is not to be read as standing on top of
  // one.
  text += fmt::format("Distance: {}, Remaining Distance: {}\n",
                      target ? Vec3::Distance(target->Position(), ai.GetNode().Position()) : 0.0f,
                      agent.RemainingDistance());
  // The line is cast here just to learn the name of what stands between. Whether the target counts
  // as obstructed is asked of the senses, and the name is printed when they say yes and the line
  // has also hit a node.
  engine::Hit wall;
  engine::ThePhysics().Linecast(ai.senses.Eyes(), ai.senses.TargetPoint(),
                                engine::LayerMask(core::TagsLayers::GetEyeContactObstaclesLayers()), &wall);
  const bool isObstructed = ai.senses.IsTargetObstructed();
  text += fmt::format("Obstructed: {} ({}) \nStates: {} (Behaviour), {} (Combat) \nTargets: ", isObstructed,
                      isObstructed && wall.node ? wall.node->name : "", engine::NameOf(ai.behaviour),
                      engine::NameOf(ai.GetCombatState()));
  // Four places where the person may hold a node of interest, side by side to show where they
  // disagree. An empty one is printed as "Empty".
  const std::pair<const Node*, const char*> targets[] = {{target, "CurrentTarget"},
                                                         {unit.CurrentFollowTarget(), "ForceTransform"},
                                                         {ai.LastAttacker(), "LastAttacker"},
                                                         {ai.show.lookAtTarget.Get(), "LookAtTarget"}};
  for (auto [node, key] : targets) text += fmt::format("{} ({})\n", node ? node->name : "Empty", key);
  text += fmt::format(" \nWander: {}\nTiming: Wait: {}, Timer: {} Max: {}, Min: {}\n",
                      engine::NameOf(ai.walk.wanderType), ai.walk.waitTime, ai.walk.waypointTimer,
                      ai.walk.maxWaitTime, ai.walk.minWaitTime);
  text += fmt::format("Idle: Activated: {}, IsMoving: {}\nMovement: {}, Speed: {}\n", ai.IsActivated(),
                      ai.walk.isMoving, engine::NameOf(ai.walk.movementState), agent.speed);
  text += fmt::format("Destination: {}, DesVel: {}\nHas Path: {}", Text(agent.Destination()),
                      Text(agent.DesiredVelocity()), agent.HasPath());
  engine::log::Info("{}", text);
}

// Makes him stand where he is: the idle animation is overridden, the present place becomes his
// starting position and the movement stops. The last two lines write to the brain's walking state
// directly.
void BotDoIdle(const Typed&) {
  HumanBotUnit& bot = Nearest();
  bot.OverrideIdleAnimation(2);
  bot.UpdateStartingPosition();
  bot.StopMovement();
  bot.Brain()->walk.stationaryIdleTimer = 9999;
  bot.Brain()->walk.isMoving = false;
}

// The old target and waypoints go first, so that the new points are his whole route. The points
// are offsets from where he stands: from (5, 0, 5) they are (15, 0, 5), (15, 0, 15) and (5, 0,
// 15), which with his own place make a square with sides of 10.
void Waypoints(const Typed&) {
  HumanBotUnit& unit = Nearest();
  unit.ClearTarget();
  unit.ClearWaypoints();
  unit.SetWanderWaypoints();
  for (Vec3 way : {Vec3(10, 0, 0), Vec3(10, 0, 10), Vec3(0, 0, 10)}) unit.AddWaypoint(unit.Position() + way);
}

// Sends him to the ground under the player. The place is read once, so running the tool again is
// the way to send him after a player who has moved on.
void Destination(const Typed&) {
  HumanBotUnit& unit = Nearest();
  unit.ClearTarget();
  unit.SetWanderType(npc::WanderType::Destination);
  unit.SetDestinationPosition(Game().PlayerHandler->GetGroundPosition());
  unit.ResumeMovement();
}

}  // namespace

void AddPeopleTesters(std::vector<Tool>& tools) {
  tools.push_back({"Print", {}, Print});
  tools.push_back({"BotDoIdle", {}, BotDoIdle});
  // Switches nothing: it looks up the tree with the typed number and says whether there is one.
  // Without a handler the answer is the same as for an unknown number.
  tools.push_back({"ChangeDebugTree", {"0"}, [](const Typed& typed) {
                     const auto* strangers = Game().NpcProactiveHandler;
                     const bool exists = strangers && strangers->GetBehaviorTree(size_t(typed.Whole(0)));
                     Say(exists ? "It thinks" : "There is no such tree");
                   }});
  tools.push_back({"Waypoints", {}, Waypoints});
  tools.push_back({"Destination", {}, Destination});
  tools.push_back({"Replace", {}, [](const Typed&) { NpcPoserTest::Get().Replace(Nearest()); }});
  // Get() makes the rig if there is none; Restore() then finds neither a person nor an actor and
  // has nothing to undo.
  tools.push_back({"Restore", {}, [](const Typed&) { NpcPoserTest::Get().Restore(); }});
  // The whole number picks the overload that takes an index and goes round at the ends. With three
  // cars, 4 gives the second one, index 1.
  tools.push_back(
      {"SetCar", {"0"}, [](const Typed& typed) { VehicleControllerTest::Get().SetCar(typed.Whole(0)); }});
}

}  // namespace debug
