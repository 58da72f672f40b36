/*
 * Works out from where the police stand and look whether the player is seen, can be arrested or
 * has got away, and writes that to the shared runtime state and the game machine's zones. It moves
 * no unit itself; PolicePedestrianController reads the state and gives orders. The steps of Update
 * build on each other: the car chase stretches the distances, the looks use them, the phase
 * follows from the looks and the zones from the phase.
 */
#include "game/wanted/police/police_pursuit_controller.h"

#include "game/npc/units/human_actor_unit.h"
#include "game/npc/units/human_bot_unit.h"
#include "game/player/health/player_ai_target.h"
#include "game/player/player_handler.h"
#include "game/state/modes/game_machine.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"
#include "game/wanted/police/police_resource_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_remote_config.h"
#include "game/wanted/wanted_runtime_state.h"

namespace wanted {

using engine::Vec3;

bool PoliceView::Sees(Vec3 target, float radius) const {
  const Vec3 way = target - Position;
  if (way.Length() >= radius * RadiusMultiplier) return false;
  // Half the angle to each side: with 120 he sees up to 60 to the left or right. Height plays no
  // part in it.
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
      _runtimeState(state),
      _unitRegistry(units),
      _resourceController(resources),
      _gameMachine(gameMachine),
      _player(player) {}

void PolicePursuitController::Update(float delta) {
  if (!_updateDistancesTimer.IsDue(_settings.updateDistancesRate, delta)) return;
  _runtimeState.IsCarChase = _runtimeState.CurrentLevel >= _settings.carChase.level && HasRacedLately();
  UpdatePlayerVisibility();
  UpdatePursuitPhase();
  UpdateDistanceStates();
}

// Acts at once instead of at the next due Update, so the player doesn't linger in the vanish zone
// after an incident.
void PolicePursuitController::ReactToIncident() {
  _resourceController.RequestUpdate();
  _gameMachine.LeaveVanishZone();
  if (_runtimeState.IsManhunt()) _runtimeState.ResumePursuit();
}

// Keeps a car chase going through short stops. With a duration of 10 s, one who drops below
// minSpeed at 100 s counts as racing until 110 s, but without a vehicle he doesn't count at all.
bool PolicePursuitController::HasRacedLately() {
  vehicles::IEnterableVehicle* seat = _player.GetCurrentVehicle();
  const vehicles::IVehicle* vehicle = seat ? seat->GetVehicle() : nullptr;
  const float now = engine::TheClock().Time();
  if (vehicle && vehicle->GetSpeed() >= _settings.carChase.minSpeed) _lastRaceTime = now;
  return vehicle && now - _lastRaceTime < _settings.carChase.duration;
}

// --- looking ---

void PolicePursuitController::UpdatePlayerVisibility() {
  _runtimeState.ResetPlayerVisibility();
  // Once one of them can arrest him, nobody can add to that.
  auto looks = [this](const auto& unit) { return !_runtimeState.IsPlayerInArrestRadius && unit->IsActive(); };
  // Being seen doesn't end the round, since a later unit may be near enough to arrest him.
  for (const Officer& officer : _unitRegistry.Pedestrians()) {
    if (looks(officer)) UpdatePlayerVisibilityState(GetPedestrianView(*officer));
  }
  for (const Rider& rider : _unitRegistry.Riders()) {
    if (looks(rider)) UpdatePlayerVisibilityState(GetRiderView(*rider));
  }
}

PoliceView PolicePursuitController::GetPedestrianView(const npc::PolicePedestrian& officer) const {
  const npc::HumanBotUnit& unit = *officer.HumanBotUnit();
  const PoliceView view{unit.Head() ? unit.Head()->Position() : unit.Position(), unit.Rotation().Forward()};
  return officer.IsOnBoatDeck() ? FromBoat(view) : view;
}

PoliceView PolicePursuitController::GetRiderView(const npc::PoliceRider& rider) const {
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
  const WantedRule& rule = _runtimeState.CurrentRule;
  const Vec3 target = TargetSeenFrom(view.Position);
  // The multipliers combine: a pursuitRadius of 50, times 1.5 in a car chase, times 2 from a boat,
  // reaches 150. The arrest distance is not stretched.
  if (!view.Sees(target, rule.pursuitRadius * ReachMultiplier())) return;
  // Height is checked on its own: with a limit of 3 m, an officer on a bridge 5 m above can't
  // arrest him, though an arrestDistance of 6 m would do.
  const bool canArrest = Vec3::Distance(view.Position, target) < rule.arrestDistance &&
                         std::fabs(view.Position.y - target.y) < _settings.maxHeightDistance;
  _runtimeState.DetectPlayer(_player.GetMovingTransform()->Position(), canArrest);
}

Vec3 PolicePursuitController::TargetSeenFrom(Vec3 viewer) const {
  const player::PlayerAITarget* target = _player.GetPlayerAiTarget();
  return target ? target->GetTargetPosition(viewer) : _player.GetMovingTransform()->Position();
}

// --- what follows ---

void PolicePursuitController::UpdatePursuitPhase() {
  // A search, once begun, goes on here until somebody sees him. Before that he counts as
  // Disengaging, which outside a manhunt sends officers on foot to the last known place.
  if (_runtimeState.IsPlayerVisible) {
    _runtimeState.PursuitPhase = PolicePursuitPhase::Chasing;
  } else if (!_runtimeState.IsSearching()) {
    const bool isLost = _runtimeState.IsManhunt() ? IsPlayerOutsideBreakContactDistance()
                                                  : CanStartSearchWithoutPoliceUnits();
    _runtimeState.PursuitPhase = isLost ? PolicePursuitPhase::Searching : PolicePursuitPhase::Disengaging;
  }
}

// Otherwise the search begins when one of them arrives where he was seen last.
bool PolicePursuitController::CanStartSearchWithoutPoliceUnits() const {
  // all_of holds for empty lists, so without this case the search would begin at once, before the
  // first unit has come. When all units are dead there is no such delay.
  if (_unitRegistry.Pedestrians().empty() && _unitRegistry.Riders().empty())
    return HasBeenWantedFor(_config.vanishStartDelayTime);
  auto isDead = [](const auto& unit) { return unit->IsDead(); };
  return std::ranges::all_of(_unitRegistry.Pedestrians(), isDead) &&
         std::ranges::all_of(_unitRegistry.Riders(), isDead);
}

float PolicePursuitController::ReachMultiplier() const {
  return _runtimeState.IsCarChase ? _settings.carChase.reachMultiplier : 1;
}

bool PolicePursuitController::IsPlayerOutsideBreakContactDistance() const {
  const float distance = _runtimeState.CurrentRule.vanishDistance * ReachMultiplier();
  auto isNear = [this, distance](const auto& unit) {
    // Inactive units hold no contact, so with no active one left he is outside at any distance.
    if (!unit->IsActive()) return false;
    const Vec3 position = unit->GetPosition();
    return Vec3::Distance(position, TargetSeenFrom(position)) < distance;
  };
  return std::ranges::none_of(_unitRegistry.Pedestrians(), isNear) &&
         std::ranges::none_of(_unitRegistry.Riders(), isNear);
}

void PolicePursuitController::UpdateDistanceStates() {
  // The delay for vanishing counts only in a manhunt; otherwise a search opens the vanish zone at
  // once.
  const bool mayVanish = !_runtimeState.IsManhunt() || HasBeenWantedFor(_config.vanishStartDelayTime);
  _runtimeState.IsPlayerInSearchRadius = _runtimeState.IsChasing();
  // The looks have set this already; in the first seconds of being wanted it is taken back, so he
  // can be seen but not arrested.
  _runtimeState.IsPlayerInArrestRadius &= HasBeenWantedFor(_config.arrestStartDelayTime);
  _runtimeState.IsPlayerInVanishRadius = _runtimeState.IsSearching() && mayVanish;
  _runtimeState.IsPlayerInArrestRadius ? _gameMachine.EnterArrestZone() : _gameMachine.LeaveArrestZone();
  _runtimeState.IsPlayerInVanishRadius ? _gameMachine.EnterVanishZone() : _gameMachine.LeaveVanishZone();
}

// Counted from when the game machine entered its wanted state, so entering it anew starts the
// delays afresh.
bool PolicePursuitController::HasBeenWantedFor(float seconds) const {
  return _gameMachine.WantedState.StateEnterTime() + seconds < engine::TheClock().Time();
}

}  // namespace wanted
