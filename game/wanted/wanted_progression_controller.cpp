/*
 * Weighs the player's kills against the rule of the present level and asks the game machine for
 * stars, then measures arrest and escape against the same rule's times. The game machine holds the
 * level; its change comes back through UpdateLevel, which sets the new rule and clears the scores.
 * While he is not wanted, a kill can begin a pursuit whatever its score; after that, the scores
 * decide.
 */
#include "game/wanted/wanted_progression_controller.h"

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/npc/roles/victim_roles.h"
#include "game/player/player_handler.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/wanted/police/police_pursuit_controller.h"
#include "game/wanted/police/police_resource_controller.h"
#include "game/wanted/wanted_rules_provider.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using core::UnitType;
using engine::TheClock;
using engine::TheRandom;

namespace {

// From 10 with a total of 5, the time 12 gives 0.4. A total of 0 gives NaN at the very start,
// which counts as 0, and infinity afterwards, which is clamped to 1: such a time is up at the next
// later moment.
float CalculateDurationPercent(float now, float start, float total) {
  const float share = (now - start) / total;
  return std::isnan(share) ? 0 : engine::Clamp01(share);
}

}  // namespace

WantedProgressionController::WantedProgressionController(Links links)
    : _links(std::move(links)),
      _runtimeState(_links.state),
      _gameMachine(_links.gameMachine),
      _wantedState(_gameMachine.WantedState) {}

// Points never carry over to another level. Units are requested only while he is wanted, so
// setting level 0 sends nobody.
void WantedProgressionController::UpdateLevel(int level) {
  _killsScore = _totalLevelScore = 0;
  _runtimeState.SetRule(_links.rules.GetRule(level), level, TheClock().Time());
  if (_runtimeState.IsWanted) _links.resources.RequestUpdate();
}

// During a pursuit the level is not set again, as that would wipe the scores; the next change of
// level takes its rule from the new list.
void WantedProgressionController::RefreshRules() {
  _links.rules.Refresh();
  if (_wantedState.Level() < 1) UpdateLevel(0);
}

// --- crimes ---

bool WantedProgressionController::CanBeBlamed() const {
  return !_links.events.HasPreparedRace() && !_links.licence.isRampage();
}

bool WantedProgressionController::IsCrime(const npc::IRoleVictim& victim) const {
  if (victim.GetUnitCategory() == core::UnitCategory::Creature) return false;
  if (victim.GetUnitType() == UnitType::Military) return false;  // the army looks after itself
  if (victim.GetUnitType() == UnitType::Prisoner && _links.licence.hasHunterOrder()) return false;
  return !_links.licence.isStoryEnemy(victim);
}

void WantedProgressionController::ProcessVictim(npc::IRoleVictim& victim) {
  if (CanBeBlamed() && IsCrime(victim) && _links.player.IsPlayerDamageSource(victim.GetLastAttacker())) {
    ProcessCounters(victim);
  }
}

void WantedProgressionController::ProcessCounters(const npc::IRoleVictim& victim) {
  const WantedRule& rule = _runtimeState.CurrentRule;
  const float now = TheClock().Time();
  // The quick score starts again if the last kill is too old, or if a star was gained only just
  // now. With an expireTime of 10, kills at 0, 8 and 20 count as a pair and a single one. The
  // total score is not reset here.
  if (_lastKillTime + rule.expireTime < now ||
      now < _runtimeState.LastLevelUpTime + _links.settings.levelUpdateDelay) {
    _killsScore = 0;
  }
  const int score = _links.rules.GetScore(victim.GetUnitType());
  _killsScore += score;
  _totalLevelScore += score;
  _lastKillTime = now;
  RememberWhereHeIs();

  if (!_runtimeState.IsWanted) {
    const WantedRemoteConfig& config = _links.config;
    // The first wantedForceKillsCount such kills bring the police for certain. After that a draw
    // above wantedChance lets him off: at 0.3, about seven times in ten.
    if (_wantedKills >= config.wantedForceKillsCount && TheRandom().Value() > config.wantedChance) return;
    ++_wantedKills;
    _gameMachine.Wanted();
    return;
  }
  _links.pursuit.ReactToIncident();
  // Either score is enough, and it brings one star however far it was passed.
  if (_killsScore >= rule.score || _totalLevelScore >= rule.totalScore) {
    _gameMachine.IncrementWantedLevel(1);
    _links.pursuit.ReactToIncident();
  }
}

void WantedProgressionController::EnterRestrictedArea() {
  if (!CanBeBlamed()) return;
  RememberWhereHeIs();
  if (!_runtimeState.IsWanted) _gameMachine.Wanted();
  if (!_runtimeState.IsWanted) return;  // the police are switched off, or he is dead or under arrest
  // Raises him to three stars rather than by a fixed number: 2 are missing at one star, 1 at two,
  // and none from three up, when no message appears either.
  const int missing = 1 + RestrictedAreaWantedLevelIncrement - _wantedState.Level();
  if (missing > 0) {
    _gameMachine.IncrementWantedLevel(missing);
    _links.events.FireQuickMessage(core::Ln::Get(core::WordIDs::wanted_restricted_area));
  }
  _links.pursuit.ReactToIncident();
}

void WantedProgressionController::RememberWhereHeIs() {
  _runtimeState.SetLastKnownPlayerPosition(_links.player.GetMovingTransform()->Position());
}

// --- the two ends ---

void WantedProgressionController::UpdateArrestPercent(float now) {
  // Forgets a pause when the arrest breaks off, so it cannot shift the next one.
  if (!_wantedState.IsArrestActive()) {
    _lastPauseTime = 0;
    return;
  }
  if (_links.player.IsPaused() || _links.player.IsProtected()) {
    if (_lastPauseTime <= 0) _lastPauseTime = now;
    return;
  }
  // Moves the start of the arrest forward by the length of the pause. Begun at 100 and paused from
  // 103 to 110, it counts from 107, so at 111 four seconds have passed.
  if (_lastPauseTime > 0) _wantedState.IncrementArrestEnterTime(now - std::exchange(_lastPauseTime, 0.0f));

  const float progress =
      CalculateDurationPercent(now, _wantedState.ArrestEnterTime(), _runtimeState.CurrentRule.arrestTime);
  _gameMachine.UpdateArrestPercent(progress);
  if (progress >= 1) _gameMachine.Arrest();
}

void WantedProgressionController::UpdateVanishPercent(float now) {
  if (!_wantedState.IsVanishActive()) return;
  const WantedRule& rule = _runtimeState.CurrentRule;
  const float progress = CalculateDurationPercent(now, _wantedState.VanishEnterTime(), rule.vanishTime);
  _gameMachine.UpdateVanishPercent(progress);
  if (progress < 1) return;
  // The reward is drawn and booked before Vanish, which may bring a new level and with it another
  // rule.
  const int reward = TheRandom().Range(rule.vanishMinReward, rule.vanishMaxReward + 1);
  _links.paycheck.DelayMoneyPaycheck("wanted", reward, core::Ln::Get(core::WordIDs::wanted_reward, reward));
  _gameMachine.Vanish(false);
}

}  // namespace wanted
