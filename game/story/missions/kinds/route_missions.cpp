/*
 * Runs a drive through a row of gates, and a simpler mission that ends when the player enters a
 * trigger. PlanCourse turns the gate nodes into one flat list of positions, and _positionIndex
 * marks the next to pass. A few pooled views take turns at showing the coming positions;
 * LayOutGates keeps the view at _viewIndex on the next gate. Before the start, one tick handler
 * leads the player to a car and another starts him if he is already inside the first gate.
 * OnGateEntered decides whether a pass counts.
 */
#include "game/story/missions/kinds/route_missions.h"

#include "engine/data/archive.h"
#include "game/core/catalogues/catalogues.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/mission_arrow_module.h"
#include "game/map/navigation/target_list.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/units/car_unit.h"
#include "game/npc/units/unit_data.h"
#include "game/player/player_handler.h"
#include "game/player/player_trigger.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_handler.h"
#include "game/story/missions/missions_service_data.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace story {

using core::CrashLogger;
using core::Ln;
using core::WordIDs;
using engine::Node;
using engine::Vec3;

MISSION_KIND(MissionCheckpoints, MissionCheckpointsData);
MISSION_KIND(MissionPlayerTrigger, MissionPlayerTriggerData);

// --- gates ---

void MissionCheckpointsData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("checkpoints", checkpoints)("loopsCount", loopsCount)("width", width);
}

void MissionCheckpointsData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (!checkpoints) report("checkpoints is missing");
  if (width <= 0) report("width must be above 0");
}

bool MissionCheckpoints::PlanCourse() {
  if (!Data().checkpoints) {
    CrashLogger::Log("Can't initialize checkpoints mission without map points");
    return false;
  }
  Node* start = Point(Data().checkpoints);
  if (!start) {
    CrashLogger::Log("Can't find point to start checkpoints mission - " +
                     std::to_string(Data().checkpoints->id));
    return false;
  }
  // Each lap is the start followed by its children. With three children, two laps give 4 + 4
  // positions and the start once more as the finish, 9 in all. A loopsCount of 0 gives one open
  // run of 4 that ends at the last child.
  for (int lap = 0; lap < std::max(Data().loopsCount, 1); ++lap) {
    _positions.emplace_back(start);
    for (const auto& gate : start->Children()) _positions.emplace_back(gate.get());
  }
  if (Data().loopsCount >= 1) _positions.emplace_back(start);
  return true;
}

void MissionCheckpoints::StartMission() {
  // Fails before a view is taken from the pool, so CleanUp finds an empty list and leaves at once.
  if (!PlanCourse()) return FailMission(core::kEmptyWord);
  for (size_t slot = 0; slot < size_t(Context().MissionsManager.GetData().countCheckpointsOnTrack); ++slot) {
    MissionItemPools::Gate& view = Context().ItemsPool.PoolTrackCheckpoint();
    view.GetItem().SetWidth(Data().width);
    view.Hide();
    // The handler keeps the slot and not a gate, because the same view moves on to later
    // positions.
    Listening.Add(view.GetItem().OnTriggerEnterEvent(), [this, slot] { OnGateEntered(slot); });
    _checkpointsView.emplace_back(view);
  }
  LayOutGates();
  Listening.Add(Context().MissionsManager.OnUpdateLoopEvent, this, &MissionCheckpoints::StartFromInside);
  // LeadToCar reads the first target, so it runs only if there is one.
  if (!BaseData().targets.empty())
    Listening.Add(Context().MissionsManager.OnUpdateLoopEvent, this, &MissionCheckpoints::LeadToCar);
  OnStartedEvent(this);
}

// In a taxi he would be at work, and led to passengers.
static bool IsPlainCar(const core::UnitSettings& unit) {
  return core::UnitCategoryExtensions::IsCarGroup(unit.unitCategory) && !unit.IsSpecializedVehicle();
}

// Who stands at the first gate without his car would have to go back for it.
void MissionCheckpoints::LeadToCar() {
  // Once the start is passed, the targets are released and there is nowhere left to lead him.
  if (_positionIndex > 0) return;
  const npc::UnitData* driven = Context().PlayerManager.GetCurrentVehicleData();
  // Remembered after he gets out, until he drives another plain car, so that he can be led back to
  // it.
  if (driven && IsPlainCar(*driven->settings)) _lastCar = &driven->GetNode();
  Node& start = *Point(BaseData().targets[0]);
  Node* car = Context().PlayerManager.IsDriver() ? nullptr : FindCar();
  LeadTo(car ? *car : start, start);
}

// The nearest that he has left or called. One that he has called counts as his own, and may stand further away.
Node* MissionCheckpoints::FindCar() const {
  // A car is of use if it is active, can be entered, has no driver and is a plain one. A null car
  // fails here too, so callers need not check.
  auto waits = [](Node* car) {
    auto* seats = car && car->IsActive() ? car->GetComponent<vehicles::IEnterableVehicle>() : nullptr;
    return seats && seats->CanEnter() && !seats->HasDriver() &&
           IsPlainCar(*car->Require<npc::UnitData>().settings);
  };
  const Vec3 player = Context().PlayerManager.GetMovingTransform()->Position();
  Node* nearest = nullptr;
  float least = 0;
  auto consider = [&](Node* car, float headStart) {
    if (!waits(car)) return;
    // With a head start of 50, say, a called car 120 metres away counts as 70 and beats a left one
    // at 80. The result may be negative, which is why nearest, and not least, tells whether there
    // is a candidate yet.
    const float way = Vec3::Distance(car->Position(), player) - headStart;
    if (!nearest || way < least) nearest = car, least = way;
  };
  consider(_lastCar.Get(), 0);
  for (const auto& called : Context().GameManager.ManualSpawnerController->SpawnedVehicles()) {
    if (const npc::CarUnit* unit = called->GetConcreteUnit())
      consider(unit->Transform(), vehicles::ManualSpawnerController::MaxSpawnOnRoadDistance);
  }
  return nearest;
}

bool MissionCheckpoints::IsRolling() const {
  constexpr float kRolls = 4;  // km/h
  vehicles::IEnterableVehicle* driven = Context().PlayerManager.GetCurrentVehicle();
  // On foot there is no vehicle and the answer is false. The absolute value lets reversing count
  // as well.
  return driven && driven->GetVehicle() && std::fabs(driven->GetVehicle()->GetSpeed()) > kRolls;
}

// Who drives for somebody through the start has his eyes on another clock, and another way. This he has to do first.
WordIDs MissionCheckpoints::FirstErrand() const {
  // Without the job machine there is no errand, and the empty word means that he is free to start.
  const minigames::MiniGameMachine* jobs = Context().MiniGameCore;
  if (jobs && jobs->TaxiState.IsOrder()) return WordIDs::take_client_to_destination;
  if (jobs && jobs->AmbulanceState.IsOrder()) return WordIDs::take_patient_to_hospital;
  if (jobs && jobs->HunterState.IsOrder()) return WordIDs::eliminate_criminals;
  return core::kEmptyWord;
}

// The start may appear around his car, as on the next try, or he gets in below it: the clock waits until he drives off.
void MissionCheckpoints::StartFromInside() {
  constexpr float kReach = 3;  // metres before, behind and above a gate, where a car touches it
  if (_positionIndex > 0 || !GetNextGate() || !IsRolling() || FirstErrand() != core::kEmptyWord) return;
  // In the gate's own coordinates the box below turns with the gate, so it fits whichever way the
  // road runs.
  const Vec3 player = GetNextGate()->ToLocal(Context().PlayerManager.GetMovingTransform()->Position());
  // With a width of 10, he is inside up to 5 metres to either side and 3 metres along the other
  // two axes.
  const bool isInside =
      std::fabs(player.x) < Data().width / 2 && std::fabs(player.y) < kReach && std::fabs(player.z) < kReach;
  // Goes the same way as a real entry, so the rules of the start are kept in one place.
  if (isInside) OnGateEntered(_viewIndex);
}

const Node* MissionCheckpoints::GetNextGate() const {
  // Null once the last gate is passed, which makes late reports end early.
  return _positionIndex < _positions.size() ? _positions[_positionIndex].Get() : nullptr;
}

void MissionCheckpoints::OnGateEntered(size_t slot) {
  const Node* gate = GetNextGate();
  // Views further down the course are visible too, and driving into one of them must not skip the
  // gates between.
  if (slot != _viewIndex || !gate) return;
  // Each collider of a car reports by itself, also when the view has just moved on to the next gate.
  constexpr float kLongestVehicle = 10;  // metres
  Vec3 player = Context().PlayerManager.GetMovingTransform()->Position();
  // With a width of 12 the limit is 6 + 10 = 16 metres from the middle of the gate.
  if (Vec3::Distance(player, gate->Position()) > Data().width / 2 + kLongestVehicle) return;
  // The courses are laid out for vehicles, and so is their time: a walker would start the clock far from his car.
  if (!Context().PlayerManager.IsDriver())
    return Context().EventCore.FireFailNotify(WordIDs::mission_gate_needs_vehicle);
  // The start asks more than later gates do. One who stands still is turned away without a
  // message, since StartFromInside lets him through when he moves off.
  if (_positionIndex == 0) {
    if (!IsRolling()) return;
    if (FirstErrand() != core::kEmptyWord) return Context().EventCore.FireFailNotify(FirstErrand());
    // Jobs stay paused for the rest of the course; CleanUp lets them go on.
    if (Context().MiniGameCore) Context().MiniGameCore->PauseDrivingJobs(true);
  }

  Context().EffectsManager.PlayEffect(core::EffectName::TrackCheckpoint, gate->Position());
  // The index moves before anything is laid out, so from here on it names the gate after this one.
  // At the end it equals the size, and GetNextGate gives null.
  if (++_positionIndex == _positions.size()) {
    // The remaining time is read and reported before CompleteMission ends the mission.
    if (Data().limitedByTimer) Context().MissionsManager.OnRaceWonEvent(GetRemainingTime());
    return CompleteMission();
  }
  LayOutGates();
  Node& next = *_positions[_positionIndex];
  // The arrow is for long gaps; when the next gate is nearer than the limit, it is switched off.
  bool isFar = Vec3::Distance(gate->Position(), next.Position()) >=
               Context().MissionsManager.GetData().checkpointNavigationDistance;
  isFar ? Context().ArrowManager.Activate(next) : Context().ArrowManager.Deactivate();
}

void MissionCheckpoints::LayOutGates() {
  size_t slots = _checkpointsView.size();
  // Before the start a single gate is shown, so that nobody enters the course in the middle.
  if (_positionIndex == 0) return ShowGate(0, _viewIndex);
  if (_positionIndex == 1) {
    Targets->Release();  // they have led to the start
    if (Data().limitedByTimer) StartTimer();
    // With three slots, positions 1, 2 and 3 go to slots 0, 1 and 2. The clock has just started,
    // as the start was passed.
    for (size_t k = 0; k < slots; ++k) ShowGate(_positionIndex + k, (_viewIndex + k) % slots);
    return;
  }
  // The view of the passed gate jumps to the far end of the row. With three slots and
  // _positionIndex 2, slot 0 takes position 4 and _viewIndex becomes 1, which already shows
  // position 2.
  ShowGate(_positionIndex + slots - 1, _viewIndex);
  _viewIndex = (_viewIndex + 1) % slots;
}

void MissionCheckpoints::ShowGate(size_t position, size_t slot) {
  MissionItemPools::Gate& view = *_checkpointsView[slot];
  // Near the finish there are more views than gates left, and the spare ones are hidden.
  if (position >= _positions.size()) return view.Hide();
  // Numbers run from 1 over the whole course, not per lap. Of 9 positions the first is the start
  // and the ninth the finish, while the start node passed again at position 4 is titled checkpoint
  // 5 of 9.
  int number = int(position) + 1, count = int(_positions.size());
  view.GetItem().SetTitle(number == 1       ? Ln::Get(WordIDs::track_start)
                          : number == count ? Ln::Get(WordIDs::track_finish)
                                            : Ln::Get(WordIDs::track_checkpoint, number, count));
  view.GetTransform().SetPose(_positions[position]->Position(), _positions[position]->Rotation());
  view.Show();
}

void MissionCheckpoints::CleanUp() {
  // No views means that the course was never set up or has been cleared already, so there is
  // nothing to undo.
  if (_checkpointsView.empty()) return;
  if (Context().MiniGameCore) Context().MiniGameCore->PauseDrivingJobs(false);
  Context().ArrowManager.Deactivate();
  for (auto& view : _checkpointsView) MissionItemPools::GiveBack(view);
  _checkpointsView.clear();
}

// --- a place ---

void MissionPlayerTriggerData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("playerTrigger", playerTrigger);
}

void MissionPlayerTriggerData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (!playerTrigger) report("playerTrigger is missing");
  CheckShown(playerTrigger, "playerTrigger", report);
}

void MissionPlayerTrigger::StartMission() {
  Node* point = Point(Data().playerTrigger);
  if (auto* trigger = point ? point->GetComponent<player::PlayerTrigger>() : nullptr) {
    // The first entry completes the mission, whether the player comes on foot or in a vehicle, as
    // far as the trigger reports it.
    Listening.Add(trigger->onTriggerEnter, [this] { CompleteMission(); });
  } else {
    CrashLogger::Log("Can't get point in Player Trigger mission - " +
                     std::to_string(Data().playerTrigger->id));
  }
  OnStartedEvent(this);
}

}  // namespace story
