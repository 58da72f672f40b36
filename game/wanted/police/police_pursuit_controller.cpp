#include "game/wanted/police/police_pursuit_controller.h"

#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/wanted/police/police_resource_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_remote_config.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Vec3;

bool PoliceView::Sees(Vec3 target, float radius) const {
  const Vec3 way = target - Position;
  if (way.Length() >= radius * RadiusMultiplier) return false;
  if (Vec3::Angle(Forward.Flat(), way.Flat()) > Angle / 2) return false;
  return !scene::View::IsViewBlocked(Position, target, core::TagsLayers::GetEyeContactObstaclesLayers());
}

PolicePursuitController::PolicePursuitController(const WantedSettings& settings,
                                                 const WantedRemoteConfig& config, WantedRuntimeState& state,
                                                 const PoliceUnitRegistry& units,
                                                 PoliceResourceController& resources,
                                                 state::GameMachine& gameMachine,
                                                 player::PlayerHandler& player)
    : _settings(settings),
      _config(config),
      _state(state),
      _units(units),
      _resources(resources),
      _gameMachine(gameMachine),
      _player(player) {}

void PolicePursuitController::Update(float delta) {
  if (!_look.IsDue(_settings.updateDistancesRate, delta)) return;
  UpdatePlayerVisibility();
  UpdatePursuitPhase();
  UpdateDistanceStates();
}

void PolicePursuitController::ReactToIncident() {
  _resources.RequestUpdate();
  _gameMachine.LeaveVanishZone();
  if (_state.IsManhunt()) _state.ResumePursuit();
}

// --- looking ---

void PolicePursuitController::UpdatePlayerVisibility() {
  _state.ResetPlayerVisibility();
  auto look = [this](const auto& group) {
    for (const auto& unit : group) {
      if (_state.IsPlayerInArrestRadius) return;  // nobody can add to that
      if (unit->IsActive()) UpdatePlayerVisibilityState(GetView(*unit));
    }
  };
  look(_units.Pedestrians());
  look(_units.Riders());
}

PoliceView PolicePursuitController::GetView(const npc::PolicePedestrian& officer) const {
  const npc::HumanBotUnit& unit = *officer.HumanBotUnit();
  const PoliceView view{unit.Head() ? unit.Head()->Position() : unit.Position(), unit.Rotation().Forward()};
  return officer.IsOnBoatDeck() ? FromBoat(view) : view;
}

PoliceView PolicePursuitController::GetView(const npc::PoliceRider& rider) const {
  const npc::HumanActorUnit* driver = rider.Driver().Actor.Get();
  const bool isSeated = driver && driver->IsSpawned() && driver->Transform();
  const PoliceView view{isSeated ? driver->Position() : rider.GetPosition(),
                        rider.CarUnit()->Rotation().Forward()};
  return rider.IsBoat() ? FromBoat(view) : view;
}

PoliceView PolicePursuitController::FromBoat(PoliceView view) const {
  view.Angle = _settings.boats.viewAngle;
  view.RadiusMultiplier = _settings.boats.pursuitRadiusMultiplier;
  return view;
}

void PolicePursuitController::UpdatePlayerVisibilityState(const PoliceView& view) {
  const WantedRule& rule = _state.CurrentRule;
  const Vec3 target = TargetSeenFrom(view.Position);
  if (!view.Sees(target, rule.pursuitRadius)) return;
  const bool canArrest = Vec3::Distance(view.Position, target) < rule.arrestDistance &&
                         std::fabs(view.Position.y - target.y) < _settings.maxHeightDistance;
  _state.DetectPlayer(_player.GetMovingTransform()->Position(), canArrest);
}

Vec3 PolicePursuitController::TargetSeenFrom(Vec3 viewer) const {
  const player::PlayerAITarget* target = _player.GetPlayerAiTarget();
  return target ? target->GetTargetPosition(viewer) : _player.GetMovingTransform()->Position();
}

// --- what follows ---

void PolicePursuitController::UpdatePursuitPhase() {
  if (_state.IsPlayerVisible) {
    _state.PursuitPhase = PolicePursuitPhase::Chasing;
  } else if (!_state.IsSearching()) {
    const bool isLost =
        _state.IsManhunt() ? IsPlayerOutsideBreakContactDistance() : CanStartSearchWithoutPoliceUnits();
    _state.PursuitPhase = isLost ? PolicePursuitPhase::Searching : PolicePursuitPhase::Disengaging;
  }
}

// Otherwise the search begins when one of them arrives where he was seen last.
bool PolicePursuitController::CanStartSearchWithoutPoliceUnits() const {
  if (_units.Pedestrians().empty() && _units.Riders().empty())
    return HasBeenWantedFor(_config.vanishStartDelayTime);
  auto isDead = [](const auto& unit) { return unit->IsDead(); };
  return std::ranges::all_of(_units.Pedestrians(), isDead) && std::ranges::all_of(_units.Riders(), isDead);
}

bool PolicePursuitController::IsPlayerOutsideBreakContactDistance() const {
  auto isNear = [this](const auto& unit) {
    if (!unit->IsActive()) return false;
    const Vec3 position = unit->GetPosition();
    return Vec3::Distance(position, TargetSeenFrom(position)) < _state.CurrentRule.vanishDistance;
  };
  return std::ranges::none_of(_units.Pedestrians(), isNear) && std::ranges::none_of(_units.Riders(), isNear);
}

void PolicePursuitController::UpdateDistanceStates() {
  const bool mayVanish = !_state.IsManhunt() || HasBeenWantedFor(_config.vanishStartDelayTime);
  _state.IsPlayerInSearchRadius = _state.IsChasing();
  _state.IsPlayerInArrestRadius &= HasBeenWantedFor(_config.arrestStartDelayTime);
  _state.IsPlayerInVanishRadius = _state.IsSearching() && mayVanish;
  _state.IsPlayerInArrestRadius ? _gameMachine.EnterArrestZone() : _gameMachine.LeaveArrestZone();
  _state.IsPlayerInVanishRadius ? _gameMachine.EnterVanishZone() : _gameMachine.LeaveVanishZone();
}

bool PolicePursuitController::HasBeenWantedFor(float seconds) const {
  return _gameMachine.WantedState.StateEnterTime() + seconds < engine::TheClock().Time();
}

}  // namespace wanted
