/*
 * Fetches the units of a spawn list from the pool, turns them against the player and counts them
 * until all are dead. Spawn starts one SpawnOne task per entry, which ends in Add, or gives the
 * unit back if Release has raised _attempt in the meantime. A member whom the pool takes back
 * moves from _members into _released, so Dead can still be compared with Total. _pending counts
 * tasks on their way and keeps AllDead false. UpdateArrows and UpdateStuck do their work only when
 * called.
 */
#include "game/adventures/enemies/adventure_enemy_group.h"

#include <cmath>

#include "engine/async/task.h"
#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "engine/scene/node.h"
#include "game/adventures/adventure_provider.h"
#include "game/adventures/adventures_config.h"
#include "game/adventures/enemies/adventure_corpses.h"
#include "game/adventures/enemies/adventure_sight.h"
#include "game/adventures/world/biome_root.h"
#include "game/npc/brain/body_area.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/spawning/spawn_tasks.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"

namespace adventures {

using engine::TheNavigation;
using engine::Vec3;
using npc::HumanBotUnit;

namespace {

bool IsGone(const HumanBotUnit& unit) { return !unit.IsSpawned() || unit.IsDead(); }

int AgentTypeOf(const HumanBotUnit& unit) {
  const engine::NavAgent* agent = unit.Agent();
  return agent ? agent->agentType : 0;
}

// The point comes in by value and the result is written only on success, so callers may pass the
// same variable for both.
bool Sample(const HumanBotUnit& unit, Vec3 at, Vec3& found) {
  engine::NavHit hit;
  if (!TheNavigation().FindNearest(at, AdventureEnemyGroup::SampleDistance, AgentTypeOf(unit),
                                   engine::kAllAreas, &hit))
    return false;
  found = hit.position;
  return true;
}

bool HasWay(const HumanBotUnit& unit, Vec3 from, Vec3 to) {
  // Only the resulting state is used. Sharing the vector avoids an allocation for each search, but
  // ties the function to one thread at a time.
  static std::vector<Vec3> corners;  // the same for every search
  // A path that gets only part of the way counts as none.
  return TheNavigation().FindPath(from, to, AgentTypeOf(unit), engine::kAllAreas, corners) ==
         engine::PathState::Complete;
}

}  // namespace

AdventureEnemyGroup::AdventureEnemyGroup(const AdventureTaskContext& context, bool withArrows,
                                         bool targetPlayer)
    : _context(context), _withArrows(withArrows), _targetPlayer(targetPlayer) {}

AdventureEnemyGroup::~AdventureEnemyGroup() = default;

void AdventureEnemyGroup::Spawn(const std::vector<EnemySpawn>& spawns) {
  auto list = std::make_shared<List>(List{.spawns = spawns, .awaited = spawns.size()});
  // Counted before anyone has arrived; SpawnOne takes back one for each who does not come.
  _total += int(spawns.size());
  for (const EnemySpawn& spawn : spawns)
    npc::SpawnTasks::Observe(SpawnOne(this, _context, spawn, list, _attempt));
}

// Arguments are held by value because the task outlives the call that started it. The group may be
// destroyed during a wait, so self is checked again after each one; the copied context still
// allows a late unit to be released then.
engine::Task<> AdventureEnemyGroup::SpawnOne(engine::Ref<AdventureEnemyGroup> self,
                                             AdventureTaskContext context, EnemySpawn spawn,
                                             std::shared_ptr<List> list, int attempt) {
  engine::Ref<engine::Node> point(context.Biome->GetPoint(spawn.pointId));
  HumanBotUnit* unit = nullptr;
  std::exception_ptr error;
  ++self->_pending;
  // Those of his last visit may still hang on balloons.
  while (self && self->_attempt == attempt && context.NpcManager->IsAnyLeaving(spawn.unit))
    co_await engine::NextFrame();
  // An entry without a point or a unit lowers the total but does not count as a failure of the
  // pool, so it alone never causes a retry.
  if (point && spawn.unit) {
    try {
      unit = co_await context.NpcManager->PoolAsync(spawn.unit, point->Position(), point->Rotation());
    } catch (...) {
      // Kept until the counters are settled and rethrown at the end; otherwise _pending would stay
      // raised and the group could never be all dead.
      error = std::current_exception();
    }
    list->hasFailed |= !unit;
  }
  // Lowered even for an outdated attempt, because Release leaves _pending alone.
  if (self) --self->_pending;
  if (self && self->_attempt == attempt) {
    list->hasCome |= unit != nullptr;
    unit ? self->Add(*unit, *point) : void(--self->_total);
    // A fight to which nobody came is not won.
    if (--list->awaited == 0 && list->hasFailed && !list->hasCome)
      npc::SpawnTasks::Observe(Retry(self, list, attempt));
  } else if (unit) {
    // The group was released or destroyed while he was on his way, so nobody here would look after
    // him.
    context.NpcManager->Release(unit);
  }
  if (error) std::rethrow_exception(error);
}

// Calls the whole list again after the delay, unless the group was released meanwhile. Holding
// _pending through the wait matters: with nobody there, 0 dead of 0 would otherwise pass as all
// dead.
engine::Task<> AdventureEnemyGroup::Retry(engine::Ref<AdventureEnemyGroup> self, std::shared_ptr<List> list,
                                          int attempt) {
  ++self->_pending;
  co_await engine::Delay(RetryDelay);
  if (!self) co_return;
  --self->_pending;
  if (self->_attempt == attempt) self->Spawn(list->spawns);
}

void AdventureEnemyGroup::Add(HumanBotUnit& unit, engine::Node& point) {
  unit.StartReactionsOnPlayer();
  unit.SetBehaviour(npc::Behaviour::Aggressive);
  unit.SetPlayerRelation(npc::Relation::Enemy);
  ApplyHealth(unit);
  npc::Quarry::Mark(*unit.Brain(), true);
  unit.ResetChaseDistance();
  HideSpawn(unit, point);
  // A dead player is not made a target.
  if (_targetPlayer && _context.PlayerHandler->GetHealth() > 0) TargetPlayer(unit);
  Member member{.unit = unit, .point = point};
  // Tells the group when the pool takes him back by another way than Release.
  unit.OnReleaseEvent.Add(this, &AdventureEnemyGroup::OnReleased);
  if (_context.Corpses) _context.Corpses->Watch(unit);
  if (_withArrows) {
    member.arrow = AdventureArrow::Create(&_context.Provider->Config()->EnemyArrow,
                                          &_context.Biome->GetNode(), unit.Model());
    member.hasArrow = true;
  }
  _members.push_back(member);
}

void AdventureEnemyGroup::ApplyHealth(HumanBotUnit& unit) const {
  float factor = _context.Provider->Config()->EnemyHealthMultiplier;
  // A factor that differs from 1 only by rounding error leaves the health untouched, as does a
  // factor or base health of 0 or less.
  bool isOne = std::fabs(1 - factor) < 1e-6f * std::max(std::fabs(factor), 1.0f);
  if (factor <= 0 || isOne || unit.BaseHealth() <= 0) return;
  unit.SetStartingHealth(int(std::nearbyint(float(unit.BaseHealth()) * factor)));  // halves to the even one
}

// --- out of the player's sight ---

void AdventureEnemyGroup::HideSpawn(HumanBotUnit& unit, const engine::Node& point) const {
  const engine::Camera* camera = _context.PlayerHandler->GetCurrentCamera();
  // He stays at his point if hiding is turned off, if the point is out of view anyway or if no
  // hidden spot turns up.
  if (!camera || _context.Provider->Config()->HiddenSpawnRadius <= 0) return;
  Vec3 spot;
  if (AdventureSight::IsInView(*camera, point.Position()) &&
      TryFindHiddenSpot(unit, point.Position(), camera, spot))
    Place(unit, spot, point);
}

// Tries random directions, first 8 times within the radius and then 8 times within twice the
// radius, in the outer half of each. A radius of 10 m gives 5 to 10 m, then 10 to 20 m, before the
// shift onto the mesh. On failure spot keeps its value, which RecoverStuck relies on.
bool AdventureEnemyGroup::TryFindHiddenSpot(HumanBotUnit& unit, Vec3 point, const engine::Camera* camera,
                                            Vec3& spot) const {
  float radius = _context.Provider->Config()->HiddenSpawnRadius;
  if (radius <= 0) return false;
  Vec3 pointOnMesh;
  // If the point itself is off the mesh, no path to it can be asked for, and the check for a way
  // is left out.
  bool isOnMesh = Sample(unit, point, pointOnMesh);
  for (int i = 0; i < 2 * HiddenTries; ++i) {
    float reach = i < HiddenTries ? radius : 2 * radius;
    Vec3 way = engine::Quat::Yaw(engine::TheRandom().Range(0.0f, 360.0f)).Forward();
    Vec3 candidate = point + way * engine::TheRandom().Range(reach / 2, reach);
    // Moved onto the mesh first, so that the view and the path are checked for the place where he
    // will really stand.
    if (!Sample(unit, candidate, candidate)) continue;
    if (camera && AdventureSight::IsInView(*camera, candidate)) continue;
    if (isOnMesh && !HasWay(unit, candidate, pointOnMesh)) continue;
    spot = candidate;
    return true;
  }
  return false;
}

void AdventureEnemyGroup::Place(HumanBotUnit& unit, Vec3 position, const engine::Node& point) const {
  Vec3 way = (_context.PlayerHandler->GetMovingTransform()->Position() - position).Flat();
  // Turns him towards the player on the level. Closer than 0.1 m the direction means little, so he
  // takes the rotation of the point.
  unit.Teleport(position, way.SqrLength() > 0.01f ? engine::Quat::LookRotation(way) : point.Rotation());
}

bool AdventureEnemyGroup::IsReachable(HumanBotUnit& unit, Vec3 from, Vec3 to) {
  return Sample(unit, from, from) && Sample(unit, to, to) && HasWay(unit, from, to);
}

// --- those who don't get through to him ---

void AdventureEnemyGroup::TargetPlayer(HumanBotUnit& unit) const {
  unit.OverrideCombatTarget(_context.PlayerHandler->GetAttacker());
}

void AdventureEnemyGroup::SetProgress(Member& member) const {
  member.hasProgress = true;
  member.progressAt = member.unit->Position();
  member.progressTime = engine::TheClock().Time();
}

void AdventureEnemyGroup::UpdateStuck() {
  if (!_targetPlayer || _context.PlayerHandler->GetHealth() <= 0) return;
  for (Member& member : _members) {
    HumanBotUnit& unit = *member.unit;
    // Whoever is knocked down is not stuck; clearing the flag makes RecoverStuck start the clock
    // afresh once he is up.
    if (IsGone(unit) || !unit.Model() || unit.IsKnockedDown()) {
      member.hasProgress = false;
    } else {
      RecoverStuck(member);
    }
  }
}

// With an attack distance of 2 m, anyone within 5 m of the player is near enough. Farther away he
// has to get more than 1 m from his last mark within 4 s, or he is brought back to his spawn
// point.
void AdventureEnemyGroup::RecoverStuck(Member& member) {
  HumanBotUnit& unit = *member.unit;
  Vec3 player = _context.PlayerHandler->GetMovingTransform()->Position();
  float reach = unit.Brain()->combat.attackDistance + StuckRange;
  if (Vec3::Distance(unit.Position(), player) <= reach || !member.hasProgress ||
      Vec3::Distance(unit.Position(), member.progressAt) > StuckProgress)
    return SetProgress(member);
  if (engine::TheClock().Time() - member.progressTime < StuckTime || !member.point) return;
  Vec3 home = member.point->Position();
  // If the player can't be reached from there either, moving him would not help; he stays and the
  // clock starts again.
  if (IsReachable(unit, home, player)) {
    const engine::Camera* camera = _context.PlayerHandler->GetCurrentCamera();
    // Home remains the answer when no hidden spot is found, so he is moved even if the player may
    // see it.
    Vec3 spot = home;
    if (camera && AdventureSight::IsInView(*camera, home)) TryFindHiddenSpot(unit, home, camera, spot);
    Place(unit, spot, *member.point);
    TargetPlayer(unit);
  }
  SetProgress(member);
}

// --- who is left ---

int AdventureEnemyGroup::Dead() const {
  // Nobody is counted twice, since OnReleased erases the member as it raises _released. With one
  // released and one dead among the members, the result is 2.
  return _released + int(std::ranges::count_if(_members, [](const Member& m) { return IsGone(*m.unit); }));
}

bool AdventureEnemyGroup::TryGetNearestAlive(Vec3 from, Vec3& position) const {
  position = {};
  float nearest = std::numeric_limits<float>::infinity();
  for (const Member& member : _members) {
    const engine::Node* model = IsGone(*member.unit) ? nullptr : member.unit->Model();
    // Someone gone or without a model gets the nearest distance so far, which the strict
    // comparison below then rejects.
    float distance = model ? (model->Position() - from).SqrLength() : nearest;
    if (distance < nearest) nearest = distance, position = model->Position();
  }
  return nearest < std::numeric_limits<float>::infinity();
}

std::vector<HumanBotUnit*> AdventureEnemyGroup::Units() const {
  std::vector<HumanBotUnit*> units;
  for (const Member& member : _members) units.push_back(member.unit.Get());
  return units;
}

void AdventureEnemyGroup::UpdateArrows() {
  for (Member& member : _members) {
    if (member.hasArrow && IsGone(*member.unit)) member.arrow.Release(), member.hasArrow = false;
  }
}

void AdventureEnemyGroup::Release() {
  // Marks the tasks still running as outdated, so that their units go back to the pool and no
  // retry fills the group.
  ++_attempt;
  auto members = std::exchange(_members, {});
  _released = _total = 0;
  for (Member& member : members) {
    member.arrow.Release();
    if (!member.unit) continue;
    HumanBotUnit& unit = *member.unit;
    // Unsubscribed before the release; otherwise OnReleased would be called for a unit that is
    // being let go on purpose.
    unit.OnReleaseEvent.Remove(this, &AdventureEnemyGroup::OnReleased);
    // A dead unit stays with the corpses, who release him once he has sunk.
    if (unit.IsSpawned() && unit.IsDead() && _context.Corpses) continue;  // they see to him
    if (_context.Corpses) _context.Corpses->Forget(unit);
    unit.ResetChaseDistance();
    _context.NpcManager->Release(&unit);
  }
}

// He leaves the list but goes on counting as dead, so a task's tally does not fall when a body is
// cleared away.
void AdventureEnemyGroup::OnReleased(HumanBotUnit& unit) {
  unit.OnReleaseEvent.Remove(this, &AdventureEnemyGroup::OnReleased);
  auto found = std::ranges::find_if(_members, [&](const Member& m) { return m.unit == &unit; });
  if (found == _members.end()) return;
  found->arrow.Release();
  _members.erase(found);
  ++_released;
}

}  // namespace adventures
