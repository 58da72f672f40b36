/*
 * Leads each officer through target modes, from Starting to a chase, a run to the last known
 * place, a search and a wander. SetStartingSettings only prepares him; the coroutine SetOff gives
 * the first order once his brain is ready. After that UpdateBrains picks the orders at intervals,
 * from the shared runtime state and the mode stored on him. Arrivals are reported back to that
 * state, so one officer's progress can change what the others do.
 */
#include "game/wanted/police/police_pedestrian_controller.h"

#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/nav/nav_agent.h"
#include "game/core/time/coroutine_handler.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/player_handler.h"
#include "game/wanted/wanted_remote_config.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Ref;
using engine::Routine;
using engine::TheRandom;
using engine::Vec3;
using npc::Behaviour;
using npc::HumanBotUnit;
using npc::MovementState;
using npc::PolicePedestrian;

namespace {

constexpr float kPedestrianSearchRadiusPercent = 0.5f;  // of the rule's vanishDistance
constexpr int kSearchPositionAttempts = 4;

// The stored mode is what UpdateBrains goes by next time: it tells an officer already on his way
// from one who still needs this order. Clearing the target also lets SetChasingSettings pick the
// player again later.
void RunTo(PolicePedestrian& officer, PoliceTargetMode mode, Vec3 position) {
  HumanBotUnit& unit = *officer.HumanBotUnit();
  officer.SetTargetMode(mode);
  unit.ClearTarget();
  unit.SetMovementType(MovementState::Run);  // without a target a brain walks
  unit.SetWanderType(npc::WanderType::Destination);
  unit.SetBehaviour(Behaviour::Aggressive);
  unit.SetDestinationPosition(position);
}

void SetWanderSettings(PolicePedestrian& officer, Vec3 position) {
  HumanBotUnit& unit = *officer.HumanBotUnit();
  officer.SetTargetMode(PoliceTargetMode::Wander);
  unit.SetMovementType(MovementState::Walk);
  unit.ClearTarget();
  unit.SetBehaviour(Behaviour::Aggressive);
  unit.SetWanderDynamic();
  unit.SetDynamicWanderPosition(position);
}

// A brain that has calmed down walks.
void KeepRunning(HumanBotUnit& unit) {
  if (unit.IsAgentActive() && unit.CurrentMovementState() == MovementState::Walk) {
    unit.SetMovementType(MovementState::Run);
  }
}

}  // namespace

PolicePedestrianController::PolicePedestrianController(const WantedSettings& settings,
                                                       const WantedRemoteConfig& config,
                                                       WantedRuntimeState& state, const PoliceWorld& world)
    : _settings(settings), _config(config), _runtimeState(state), _world(world) {}

// --- joining and leaving ---

void PolicePedestrianController::SetStartingSettings(const Officer& officer) {
  if (!_runtimeState.IsWanted) return SetNeutralSettings(officer);
  HumanBotUnit& unit = *officer->HumanBotUnit();
  officer->SetTargetMode(PoliceTargetMode::Starting);
  // Otherwise one who slowed down in an earlier pursuit would not do so in this one, as
  // TrySlowDown passes over those with the flag set.
  officer->SetSlowDownSpeedState(false);
  unit.StartReactionsOnPlayer();
  unit.SetRunSpeed(TheRandom().Range(_config.minStartingRunSpeed, _config.maxStartingRunSpeed));
  unit.SetMovementType(MovementState::Run);
  unit.SetBehaviour(Behaviour::Aggressive);
  unit.SetPlayerRelation(npc::Relation::Enemy);
  if (!officer->IsOnBoatDeck()) unit.SetWaterChase(true, true);
  _world.coroutines.StartCoroutine(SetOff(this, officer));
  _world.coroutines.StartCoroutine(ShowOnMap(this, officer));
}

// Leaving the Starting mode also calls off a SetOff that still waits, since that goes on only with
// an officer in that mode.
void PolicePedestrianController::SetNeutralSettings(const Officer& officer) {
  HumanBotUnit& unit = *officer->HumanBotUnit();
  officer->SetTargetMode(PoliceTargetMode::Neutral);
  unit.ResetBrainState();
  unit.SetBehaviour(Behaviour::Passive);
  unit.SetPlayerRelation(npc::Relation::Neutral);
  unit.SetWanderDynamic();
  unit.UpdateDynamicWanderPosition();
  unit.StopReactionsOnPlayer();
  if (!officer->IsOnBoatDeck()) unit.SetWaterChase(true, false);
  officer->HideOnMap();
}

// Waits until the brain is initialised, or not at all if it already is. The officer is taken by
// value because the coroutine outlives the call that started it.
Routine PolicePedestrianController::SetOff(Ref<PolicePedestrianController> self, Officer officer) {
  const Ref<HumanBotUnit> unit = officer->HumanBotUnit();
  while (unit && unit->IsSpawned() && !unit->IsInitialized()) co_yield engine::Wait::Frame();
  // While he waited the controller may have gone or another order may have come, which must not be
  // overwritten.
  if (!self || !officer->IsActive() || officer->TargetMode() != PoliceTargetMode::Starting) co_return;
  // The pursuit has ended before his brain could be told so; he would attack a player who is no longer wanted.
  if (!self->_runtimeState.IsWanted) {
    self->SetNeutralSettings(officer);
    co_return;
  }
  unit->ClearLookAt();
  unit->ResumeMovement();
  if (officer->IsOnBoatDeck()) {
    self->SetChasingSettings(*officer);
  } else {
    RunTo(*officer, PoliceTargetMode::LastPlayerPosition, self->_runtimeState.LastKnownPlayerPosition);
  }
}

Routine PolicePedestrianController::ShowOnMap(Ref<PolicePedestrianController> self, Officer officer) {
  const Ref<HumanBotUnit> unit = officer->HumanBotUnit();
  do {
    co_yield engine::Wait::Frame();
  } while (unit && unit->IsSpawned() && !unit->IsInitialized());
  // If the pursuit ended meanwhile, SetNeutralSettings may have hidden him already, and this would
  // bring his marker back.
  if (self && self->_runtimeState.IsWanted && officer->IsActive()) officer->ShowOnMap();
}

// --- in the pursuit ---

void PolicePedestrianController::UpdateBrains(float delta, const std::vector<Officer>& officers) {
  if (!_brainsUpdateTimer.IsDue(_settings.unitsUpdateRate, delta)) return;
  // The index counts those who can't move too, so each keeps his share of the search while the
  // list stays the same.
  for (size_t i = 0; i < officers.size(); ++i) {
    PolicePedestrian& officer = *officers[i];
    if (!officer.CanMove()) continue;
    if (!officer.IsOnBoatDeck()) TrySlowDown(officer);

    const PoliceTargetMode mode = officer.TargetMode();
    const bool isSearching = mode == PoliceTargetMode::Searching || mode == PoliceTargetMode::Wander;
    // Those on a deck are not sent to a place: they go for the player even when nobody sees him.
    if (officer.IsOnBoatDeck() || _runtimeState.IsPlayerInSearchRadius) {
      SetChasingSettings(officer);
    } else if (_runtimeState.IsManhunt() || (isSearching && !_runtimeState.IsDisengaging())) {
      // A manhunt puts the rest on the search at once. Without one, only those already searching
      // go on with it; when the player has been seen and lost again, the Disengaging phase sends
      // them to the new place instead.
      UpdateSearchTarget(officer, {i, officers.size()});
    } else {
      UpdateLastPositionTarget(officer, {i, officers.size()});
    }
  }
}

// They sprint to catch up, and from then on the player can outrun them.
void PolicePedestrianController::TrySlowDown(PolicePedestrian& officer) const {
  if (officer.TargetMode() != PoliceTargetMode::Chasing || officer.IsSlowDownSpeed()) return;
  HumanBotUnit& unit = *officer.HumanBotUnit();
  // Drawn anew at each update: with limits of 10 and 20 he surely slows down at 10, and perhaps
  // earlier, from 20 on.
  const float near =
      TheRandom().Range(_config.minDecreasingRunSpeedDistance, _config.maxDecreasingRunSpeedDistance);
  if (unit.DistanceFromTarget() > near) return;
  officer.SetSlowDownSpeedState(true);
  unit.SetRunSpeed(TheRandom().Range(_config.minStandardRunSpeed, _config.maxStandardRunSpeed));
}

void PolicePedestrianController::SetChasingSettings(PolicePedestrian& officer) const {
  HumanBotUnit& unit = *officer.HumanBotUnit();
  engine::Node *player = _world.player.GetAttacker(), *target = unit.CurrentTarget();
  // One who fights somebody else is left to it, and one who already chases the player needs no new
  // order. A chaser who has lost his target falls through and gets the player again.
  if (target && (target != player || officer.TargetMode() == PoliceTargetMode::Chasing)) return;
  officer.SetTargetMode(PoliceTargetMode::Chasing);
  unit.SetBehaviour(Behaviour::Aggressive);
  unit.SetMovementType(MovementState::Run);
  unit.OverrideCombatTarget(player);
}

void PolicePedestrianController::UpdateLastPositionTarget(PolicePedestrian& officer, Share share) {
  HumanBotUnit& unit = *officer.HumanBotUnit();
  const Vec3 lastSeen = _runtimeState.LastKnownPlayerPosition;
  // A new sighting moves the place, so those already running are sent on.
  if (officer.TargetMode() != PoliceTargetMode::LastPlayerPosition ||
      !IsSamePlace(unit.SingleDestination(), lastSeen)) {
    return RunTo(officer, PoliceTargetMode::LastPlayerPosition, lastSeen);
  }
  KeepRunning(unit);
  if (!HasArrived(unit)) return;
  _runtimeState.StartSearchAtLastKnownPosition();
  RunTo(officer, PoliceTargetMode::Searching, GetSearchPosition(unit, share));
}

void PolicePedestrianController::UpdateSearchTarget(PolicePedestrian& officer, Share share) const {
  HumanBotUnit& unit = *officer.HumanBotUnit();
  // He stays a wanderer here; a chase or a run to a new last place takes him out of it.
  if (officer.TargetMode() == PoliceTargetMode::Wander) return;
  if (officer.TargetMode() != PoliceTargetMode::Searching) {
    return RunTo(officer, PoliceTargetMode::Searching, GetSearchPosition(unit, share));
  }
  KeepRunning(unit);
  if (HasArrived(unit)) SetWanderSettings(officer, unit.SingleDestination());
}

bool PolicePedestrianController::HasArrived(HumanBotUnit& unit) const {
  if (unit.HasReachedDestination()) return true;
  const float reach = std::max(unit.StoppingDistance(), _settings.maxHumanSpawnDistanceError);
  // Height is left out, so a place on another floor right above him counts as reached.
  if ((unit.SingleDestination() - unit.Position()).Flat().Length() <= reach) return true;
  // As near as any way leads, under a roof for example.
  if (!unit.IsAgentReady() || unit.Agent()->IsPathPending()) return false;
  // The agent halts at its own stopping distance; with a smaller reach he would stand there and
  // never count as arrived.
  return unit.Agent()->RemainingDistance() <= std::max(reach, unit.Agent()->stoppingDistance);
}

Vec3 PolicePedestrianController::GetSearchPosition(const HumanBotUnit& unit, Share share) const {
  const Vec3 lastSeen = _runtimeState.LastKnownPlayerPosition;
  // Written by canStandAt, and good only after that has returned true.
  Vec3 found;
  auto canStandAt = [&](Vec3 point) {
    return _world.paths.GetNearestPedestrianPosition(point, found, _settings.maxHumanSpawnDistanceError);
  };
  if (!_runtimeState.IsManhunt()) {
    for (int i = 0; i < kSearchPositionAttempts; ++i) {
      if (canStandAt(GuessWhereHeWent(unit.Position(), unit.Rotation().Forward(), lastSeen))) return found;
    }
    return lastSeen;
  }
  // They share a ring round the place.
  const float radius = _runtimeState.CurrentRule.vanishDistance * kPedestrianSearchRadiusPercent;
  if (share.count < 2 || radius <= 0) return lastSeen;
  // With four officers and a radius of 40, index 0 goes 40 along x and index 1, at a quarter turn,
  // 40 along z.
  const float angle = float(share.index) * 2 * engine::kPi / float(share.count);
  return canStandAt(lastSeen + Vec3(std::cos(angle), 0, std::sin(angle)) * radius) ? found : lastSeen;
}

}  // namespace wanted
