/*
 * Gathers the scene's handlers into one JobWorld and puts on top of them what the jobs share:
 * rates, pooled people, icons, and the spacing of places and calls. JobWorld holds references
 * only, so it must not outlive the scene it was made from. SpawnHistory and CallClock keep state
 * of their own, which changes through Remember and Restart and is read by their questions.
 */
#include "game/minigames/jobs/job_world.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/map/targets/radar_target.h"
#include "game/minigames/jobs/adaptive_difficulty_provider.h"
#include "game/minigames/jobs/job_manager_data.h"
#include "game/minigames/orders/job_places.h"
#include "game/minigames/rewards/mastering_handler.h"
#include "game/minigames/rewards/mini_game_handler.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/spawning/spawn_utils.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/player/player_handler.h"
#include "game/player/rigs/rig_animator.h"
#include "game/profile/game_service_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/dynamic_world_ui_handler.h"
#include "game/state/modes/play_time.h"

namespace minigames {

using engine::Vec3;
using Job = core::MiniGameType;

// Any job other than the three driving ones is counted as kitchen work.
static profile::AchievementCounterType CounterOf(Job job) {
  using enum profile::AchievementCounterType;
  switch (job) {
    case Job::Taxi:
      return MissionTaxi;
    case Job::Ambulance:
      return MissionAmbulance;
    case Job::Hunter:
      return MissionHunter;
    default:
      return MissionKitchen;
  }
}

// Everything looked up here is dereferenced at once, so the handlers must already exist. The
// initialisers have to keep the order in which the members are declared.
JobWorld JobWorld::Of(scene::GamePlayHandler& game) {
  npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
  return {.root = game.GetNode(),
          .machine = *game.MiniGameMachine,
          .rewards = *game.MiniGameHandler,
          .places = *scene::GameObjects::GetSceneObject<JobPlaces>(),
          .events = *game.EventMachine,
          .player = *game.PlayerHandler,
          .navigator = game.MiniMapModule->Navigator(),
          .paths = *game.Find<npc::PathHandler>(),
          .people = pools.Npc,
          .actors = pools.Actor,
          .stuns = *game.PedestrianStunHandler,
          .rigAnimator = *game.Find<player::RigAnimator>(),
          .effects = *game.EffectsHandler,
          .worldUI = *game.Find<scene::DynamicWorldUIHandler>(),
          .adaptiveDifficulty = *game.ProviderContainer->AdaptiveDifficultyProvider,
          .progression = *game.ProviderContainer->ProgressionProvider};
}

float JobWorld::Now() { return state::PlayTime(); }
Vec3 JobWorld::PlayerPosition() const { return player.GetMovingTransform()->Position(); }
bool JobWorld::HasAutoOrder(Job job) const { return rewards.Mastering().GetConfig(job)->autoOrder; }

// Pay follows the job's level, with a default LevelModel where there is none; time follows the
// adaptive difficulty through the job's counter.
OrderRates JobWorld::RatesOf(Job job, int tokensReward) const {
  return {.pay = rewards.Mastering().GetLevel(job).value_or(LevelModel()).Multiplier,
          .time = adaptiveDifficulty.GetOrderTimeMultiplier(CounterOf(job)),
          .tokens = progression.GetTokens(tokensReward)};
}

engine::Task<npc::HumanBotUnit*> JobWorld::PoolPerson(core::UnitSettings* kind, Vec3 ground,
                                                      float yaw) const {
  // The ground point is raised by the foot offset, so the caller passes the ground itself and must
  // not add the height again.
  return people.PoolAsync(kind, ground + Vec3::Up() * npc::SpawnUtils::FootHeightOffset,
                          engine::Quat::Yaw(yaw), root.DestroyToken());
}

map::RadarTargetBehaviour& JobWorld::AddIcon(const std::string& key) const {
  engine::Node& node = engine::Node::Create("Job icon", &root);
  // Switched off before the component is added, so the icon doesn't show until somebody activates
  // its node.
  node.SetActive(false);
  return node.AddComponent<map::RadarTargetEntity>(key);
}

// A point at exactly the given distance still counts as near. With nothing remembered yet, no
// point is near.
bool SpawnHistory::IsNear(Vec3 point, float distance) const {
  return std::ranges::any_of(_points,
                             [&](Vec3 earlier) { return Vec3::Distance(earlier, point) <= distance; });
}

void SpawnHistory::Remember(Vec3 point) {
  _points.push_back(point);
  // The sixth point pushes out the oldest, so five remain.
  if (_points.size() > HistoryCount) _points.pop_front();
}

void CallClock::Restart(bool autoOrder, float usualDelay) {
  _lastTime = engine::TheClock().Time();
  // The first rejection costs nothing. With the default of 30 s, three rejections add 60 s, so a
  // usual delay of 20 becomes 80. The max keeps a count of 0 from giving -30.
  float penalty = _settings.extraRejectTimeDelay * float(std::max(1, rejectCount) - 1);
  // With automatic orders the first call comes after half a second, whatever the usual delay or
  // penalty. Restart changes neither the flag nor the count; both are left to the owner.
  _delay = autoOrder && !isFirstOrderCreated ? kFirstCallDelay : usualDelay + penalty;
}

// Before any Restart both time and delay are 0, so a call is due at once.
bool CallClock::IsCallDue() const { return engine::TheClock().Time() >= _lastTime + _delay; }

bool CallClock::IsCallExpired() const {
  // Counts from the same moment as IsCallDue, so Restart must also be called when a call begins,
  // or its life would include the wait before it.
  return engine::TheClock().Time() >= _lastTime + _settings.incomeCallExpireTime;
}

}  // namespace minigames
