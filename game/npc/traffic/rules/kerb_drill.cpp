/*
 * Keeps people on foot clear of the cars, in two separate parts. WaitAtKerbs asks MustWait about
 * the walkers, stops them or lets them go, and keeps in _waiting whom it stopped. ClearLanes notes
 * which way leads out of the lane for those who stand in one, and StepAside moves them that way
 * until the next ClearLanes. Both go by what RoadManners knows of the cars.
 */
#include "game/npc/traffic/rules/kerb_drill.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "engine/nav/nav_agent.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/traffic/rules/road_manners.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/world/city/streets.h"

namespace npc {

using engine::Vec3;

namespace {

constexpr float kNextStep = 1;                       // m, of a walker
constexpr float kLane = 5;                           // m
constexpr float kRoadWidth = 14;                     // m from the kerb to beyond the far lane
constexpr float kCycle = 40, kPeoplesTurn = 3;       // s; in their turn they heed only the cars that move
constexpr float kStanding = 0.3f, kSideStep = 1.3f;  // m/s

bool CanStep(const HumanBotUnit& person) {
  return person.IsActive() && person.IsAgentReady() && !person.IsControlledByEffect() &&
         !person.IsKnockedDown();
}

// Whoever runs has to look ahead.
float StoppingDistance(const engine::NavAgent& agent) {
  constexpr float kReaction = 0.2f;  // s
  const float speed = agent.Velocity().Length();
  // At 4 m/s and 8 m/s² this is 0.8 + 1 = 1.8 m.
  return speed * kReaction + speed * speed / (2 * agent.acceleration);
}

bool MustWait(const HumanBotUnit& walker, const world::Streets& streets, const RoadManners& traffic) {
  if (!walker.IsAgentReady() || walker.Brain()->IsInCombat() || !walker.Brain()->heedsTraffic) return false;
  const Vec3 feet = walker.Position();
  const Vec3 leg = (walker.Agent()->SteeringTarget() - feet).Flat(), way = leg.Normalized();
  if (streets.Find(engine::OnMap(feet))) {  // whoever stands between two lanes stays there
    // He stays only if he has stopped already, no moving car comes over his own place and one
    // comes across the next 5 m.
    return walker.Agent()->Velocity().Length() < kStanding && !traffic.IsCarComing(feet, feet, true) &&
           traffic.IsCarComing(feet, feet + way * kLane, true);
  }
  // A runner who needs 4 m to stop looks 4 m ahead, but only 3 m if his leg ends after 2.
  const float step =
      std::max(kNextStep, std::min(StoppingDistance(*walker.Agent()), leg.Length() + kNextStep));
  // All go by one clock, so they set off together: at 82 s it is their turn, at 83 s no longer.
  const bool isHisTurn = std::fmod(engine::TheClock().Time(), kCycle) < kPeoplesTurn;
  return streets.Find(engine::OnMap(feet + way * step)) &&
         traffic.IsCarComing(feet, feet + way * kRoadWidth, isHisTurn);
}

}  // namespace

void KerbDrill::WaitAtKerbs(std::span<HumanBotUnit* const> walkers, const world::Streets& streets,
                            const RoadManners& traffic) {
  // Built anew in each call: a walker skipped below drops out, and is not resumed from here later.
  const std::vector<engine::Ref<HumanBotUnit>> before = std::exchange(_waiting, {});
  for (HumanBotUnit* walker : walkers) {
    if (!walker->IsActive() || walker->IsControlledByEffect()) continue;  // its end sets him going again
    BrainWalk& legs = walker->Brain()->walk;
    const bool hasWaited = std::ranges::any_of(before, [&](const auto& one) { return one.Get() == walker; });
    if (!hasWaited && legs.IsStopped()) continue;  // for a reason of his own
    if (MustWait(*walker, streets, traffic)) {
      legs.StopMovement();
      _waiting.emplace_back(walker);
    } else if (hasWaited) {
      legs.ResumeMovement();
    }
  }
}

void KerbDrill::ClearLanes(std::span<HumanBotUnit* const> people, const RoadManners& traffic) {
  _sideSteps.clear();
  for (HumanBotUnit* person : people) {
    if (!CanStep(*person) || person->Agent()->Velocity().Length() > kStanding) continue;
    if (const std::optional<Vec3> way = traffic.WayOutOfLane(person->Position()))
      _sideSteps.push_back({person, *way});
  }
}

void KerbDrill::StepAside(float deltaTime) {
  for (const auto& [person, direction] : _sideSteps) {
    // Asked again, for he may be gone or knocked down since ClearLanes.
    if (person && CanStep(*person)) person->Agent()->Move(direction * (kSideStep * deltaTime));
  }
}

}  // namespace npc
