/*
 * Carries one run of the collector game from the city to the arena and back. Entering the state
 * covers the picture, and behind it Enter notes where the player stood, builds the field, borrows
 * a car and seats him in it. From then on the run lives on events: the field reports touches, the
 * worker watches the clock, and each way of ending meets in OnFinish. FinishActivity covers the
 * picture again and Leave quits the state, whose exit event undoes what Enter did. Code that waits
 * must check afterwards that the handler, the field or the state is still there.
 */
#include "game/minigames/jobs/collector/collector_handler.h"

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/map/mini_map_module.h"
#include "game/minigames/jobs/collector/collector_activity_data.h"
#include "game/minigames/jobs/collector_storage.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/orders/job_guide.h"
#include "game/npc/units/car_unit.h"
#include "game/player/player_handler.h"
#include "game/scene/damage/damage_handler.h"
#include "game/scene/damage/i_damage.h"
#include "game/scene/effects/effects_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/scene_part.h"
#include "game/scene/screens/ui_game_handler.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/modes/play_time.h"
#include "game/state/modes/player_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/ui/screens/fade_screen.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/seats/i_enterable_vehicle.h"
#include "game/world/world_module.h"

namespace minigames {

namespace {

using Self = CollectorHandler;
using engine::Node;
using engine::Task;
using state::VehicleExitReason;

constexpr engine::Vec3 kArenaPlace{-1000, 60, -2000};  // over the sea, out of the city's sight

const CollectorRemoteConfig& Rules() { return core::ConfigProvider::Config->CollectorConfig; }
JobGuide GuideOf(scene::GamePlayHandler& game) {
  return {*game.EventMachine, game.MiniMapModule->Navigator()};
}

// Rounds down, so a share of 0 gives min and a share of 1 gives max. With min 100, max 250 and
// share 0.25 it is 100 + floor(37.5) = 137.
int Between(int min, int max, float share) { return min + int(std::floor(share * float(max - min))); }

}  // namespace

Self::CollectorHandler(scene::GamePlayHandler& game, CollectorBindings bindings,
                       const CollectorManagerData& data, const CollectorActivityData& activity)
    : _game(game), _bindings(bindings), _activity(activity), _worker(&game, data.worker) {
  // The comma runs Process first and then hands the worker an empty routine, so there is nothing
  // left for it to wait on.
  _worker.SetProcessCallback([this] { return Process(), engine::Routine(); });
}

// Must run before AddListeners, which uses the pointer without a test.
void Self::Init() { _collectorState = &_game.MiniGameMachine->CollectorState; }

void Self::AddListeners() {
  _listening.Add(_collectorState->OnEnterStateEvent, this, &Self::OnEnterMiniGame);
  _listening.Add(_collectorState->OnExitStateEvent, this, &Self::OnExitMiniGame);
}

// Also drops what a run in progress holds, its listeners and its hold on the adverts, since the
// exit event can no longer reach this handler to do it.
void Self::RemoveListeners() {
  _listening.Clear();
  _duringRun.Clear();
  _withoutAdverts.Release();
}

int Self::GetRecord() const { return _game.SaveMachine->CollectorStorage->GetData().record; }

// --- behind the fade ---

ui::FadeScreen& Self::Fade() const { return *_game.UIGameHandler->Get<ui::FadeScreen>(); }

// The fade takes time and the handler may be gone when it ends, so the callback holds a Ref and
// tests it.
void Self::WhileCovered(Step step) {
  Fade().FadeIn([self = engine::Ref(this), step] {
    if (self) self->RunAndUncover(step).Forget();
  });
}

// A step that throws a std::exception is logged, and the picture is uncovered all the same.
// Without the catch the player would be left in front of a covered screen.
Task<> Self::RunAndUncover(Step step) {
  engine::Ref<ui::FadeScreen> fade = Fade();
  try {
    co_await (this->*step)();
  } catch (const std::exception&) {
    engine::LogError("the collector's arena", std::current_exception());
  }
  if (fade) fade->FadeOut();
}

// The cleanup gets a way to ask whether the picture is still covered. The answer is no as well
// once the fade screen is gone.
Task<> Self::CleanUpWorld() {
  return _game.WorldModule->CleanupWhileCovered(
      _lastPlayerWorldPose.position, [fade = engine::Ref(&Fade())] { return fade && fade->IsFaded(); });
}

// --- in ---

void Self::OnEnterMiniGame() {
  // A run that ended through FinishActivity leaves the flag set, and without this reset the next
  // run could not be left.
  _isLeaving = false;
  _withoutAdverts.Take(*_game.ProviderContainer->AdvertsProvider);
  // No way leads from the arena to the story's goal.
  JobGuide guide = GuideOf(_game);
  guide.Say("collector", _activity.description);
  guide.StopLeading();
  // One who is killed, arrested or run over as it fades stays in the city.
  _duringRun.Add(_game.PlayerMachine->ExplorationState.OnExitStateEvent, [this] {
    // The car is lent only at the end of Enter, so an empty loan means he has not been taken to
    // the arena yet. Once it is held, leaving the exploration state no longer ends the run.
    if (!_playerVehicle) _game.MiniGameMachine->CollectorQuit();
  });
  WhileCovered(&Self::Enter);
}

Task<> Self::Enter() {
  // The state may have been quit while the picture was fading, and then nothing has been set up
  // that needs undoing.
  if (!_collectorState->IsActive()) co_return;
  engine::Ref self(this);
  // He may have got into a car as the picture faded. When he comes back, he stands beside it.
  _game.PlayerMachine->TryLeaveVehicle(VehicleExitReason::MiniGameVehicleReplace);
  const Node& body = *_game.PlayerHandler->GetBodyTransform();
  _lastPlayerWorldPose = {body.Position(), body.Rotation()};

  // The field has to stand before the car is spawned at its start, or there would be no floor
  // under the wheels.
  _field.emplace(_activity, Rules(), *_bindings.map);
  if (const Node* start = _field->Start(); start && _activity.HasVehicle()) {
    _field->LayOut();
    _duringRun.Add(_field->OnItemCollected, this, &Self::OnItemCollected);
    _duringRun.Add(_field->OnObstacleTouched, this, &Self::OnObstacleTouched);
    npc::CarUnit* vehicle = co_await _game.ManualSpawnerController->SpawnVehicle(
        _activity.vehicleTemplate, start->Position(), start->Rotation());
    if (!self) co_return;
    // OnExitMiniGame resets the field, so an empty one after the wait means the run ended while
    // the car was being made. Nobody will drive that car, so it goes back at once.
    if (!_field) co_return _game.ManualSpawnerController->ReleaseVehicle(vehicle);  // over already
    if (vehicle) {
      // The loan is stored before the call below, which reads the car from it.
      _playerVehicle = npc::Loan(*vehicle);  // or it would go like any called car when he walks off
      MovePlayerToActivity();
    }
  }
  co_await CleanUpWorld();
  if (self && _field) _worker.Start();
}

// Protection comes before the seat, so there is no moment in the arena when the player or the car
// can be hurt. The two listeners repeat it whenever he starts to drive or walk, because he may
// then be in another vehicle.
void Self::MovePlayerToActivity() {
  MakeVehiclesImmortal();
  _game.PlayerHandler->SetImmortal(true);
  _game.PlayerMachine->TryEnterVehicle(_playerVehicle->EnterableVehicle());
  _duringRun.Add(_game.PlayerMachine->ExplorationState.OnDrivingEvent, this, &Self::MakeVehiclesImmortal);
  _duringRun.Add(_game.PlayerMachine->ExplorationState.OnWalkingEvent, this, &Self::MakeVehiclesImmortal);
}

// Covers both the borrowed car and whatever he sits in now. Often they are the same, and then it
// is handled twice and listed twice, which does no harm because MovePlayerToGame merely switches
// the protection off again.
void Self::MakeVehiclesImmortal() {
  vehicles::IEnterableVehicle* own = _playerVehicle->EnterableVehicle();
  for (vehicles::IEnterableVehicle* vehicle : {_game.PlayerHandler->GetCurrentVehicle(), own}) {
    scene::IDamage* damage = vehicle ? vehicle->GetDamageSystem() : nullptr;
    if (!damage) continue;
    // The borrowed car is also repaired; a different vehicle keeps the damage it has.
    if (vehicle == own) damage->ResetHealth();
    damage->SetImmortal(true);
    _immortals.emplace_back(damage);
  }
}

// --- the run ---

void Self::StartCollecting() {
  // The screen calls this when its title has been shown long enough. The limits are copied from
  // the rules here, so the state works with the numbers given at the start.
  if (!_collectorState->IsActive()) return;
  _game.MiniGameMachine->CollectorStartCollecting({.CurrentMaximum = Rules().collectiblesMaxCount,
                                                   .PlayerRecord = GetRecord(),
                                                   .TimeLimit = Rules().sessionDurationSeconds,
                                                   .StartTime = state::PlayTime()});
}

// Goes on being called while the summary is up, until the worker is stopped on exit. OnFinish
// turns those later calls away.
void Self::Process() {
  if (_collectorState->IsActive() && _collectorState->IsTimeOut()) OnFinish(true, false);
}

void Self::OnItemCollected(CollectorCollectible& item) {
  const Node& player = *_game.PlayerHandler->GetMovingTransform();
  _game.EffectsHandler->PlayEffect(_activity.collectEffect, item.GetNode().Position(),
                                   item.GetNode().Rotation());
  // Searching first keeps the collectible from being put straight back where it was just picked
  // up.
  Node* next = _field->FindSlotAhead(player);  // while its own slot is still taken
  _field->RemoveItemFromSlot(item);
  _game.MiniGameMachine->CollectorCollect({.BonusTime = Rules().bonusTimePerCollectible});
  // Asked after CollectorCollect, so that the item just taken is part of the count. The last one
  // ends the run and is not placed again.
  if (_collectorState->IsAllCollected()) return OnFinish(false, false);
  if (next) _field->PlaceCollectible(item, *next, player);
}

void Self::OnObstacleTouched(CollectorObstacle& obstacle) {
  // The explosion needs the obstacle's old position, so it comes before the move.
  _game.DamageHandler->TryDamageByBigExplosion(obstacle.GetNode().Position(), nullptr);
  _field->MoveObstacle(obstacle, *_game.PlayerHandler->GetMovingTransform());
}

// The clock, the last collectible and the leave button can all lead here. The first to arrive
// finishes the collecting and later calls return at the guard, so there is one summary and one
// check of the record. Both flags false means that everything was collected.
void Self::OnFinish(bool isTimeOut, bool isLeave) {
  if (!_collectorState->IsActive() || !_collectorState->IsCollectingActive()) return;
  if (_game.PlayerHandler->GetCurrentVehicle())
    _game.PlayerMachine->TryLeaveVehicle(VehicleExitReason::MiniGameFinished);
  _game.MiniGameMachine->CollectorFinishCollecting(CreateFinishData(isTimeOut, isLeave));
}

CollectorFinishData Self::CreateFinishData(bool isTimeOut, bool isLeave) {
  const CollectorRemoteConfig& rules = Rules();
  int count = _collectorState->CollectedCount();
  // The maximum is raised to at least 1 so that a zero in the rules cannot divide by zero, and the
  // clamp keeps the rewards between their limits. With 10 of 40 collected the progress is 0.25.
  float progress = std::clamp(float(count) / float(std::max(rules.collectiblesMaxCount, 1)), 0.0f, 1.0f);
  bool isRecord = count > GetRecord();
  if (isRecord) {
    // Stored before the result is built, so PlayerRecord below already holds the new value. With
    // 12 stored and 15 collected, the summary gets PlayerRecord 15 and IsRecord true. An equal
    // count is no new record.
    _game.SaveMachine->CollectorStorage->GetData().record = count;
    _game.SaveMachine->CollectorStorage->Flush();
  }
  return {.PlayerCount = count,
          .PlayerRecord = GetRecord(),
          .PlayerRewardXp = Between(rules.rewardXpMin, rules.rewardXpMax, progress),
          .PlayerRewardMoney = Between(rules.rewardMoneyMin, rules.rewardMoneyMax, progress),
          .Progress = progress,
          .IsRecord = isRecord,
          .IsTimeOut = isTimeOut,
          .IsLeave = isLeave,
          .RemainingTime = _collectorState->RemainingTime()};
}

// --- out ---

void Self::FinishActivity() {
  // The exchange makes a second press do nothing while the first is still under way. It is reached
  // only in an active state, so a stray call does not set the flag.
  if (!_collectorState->IsActive() || std::exchange(_isLeaving, true)) return;
  state::ExplorationState& onHisFeet = _game.PlayerMachine->ExplorationState;
  if (onHisFeet.IsActive()) return WhileCovered(&Self::Leave);
  // One who has jumped out of the car gets up where he lies, so the floor must stay until then.
  _duringRun.Add(onHisFeet.OnEnterStateEvent, [this] { WhileCovered(&Self::Leave); });
}

Task<> Self::Leave() {
  engine::Ref self(this);
  try {
    // The city is loaded before the state is quit, so that there is ground to stand on when he is
    // put back. If this fails he is still in the arena, and the arena is whole.
    co_await _game.WorldModule->Preload(_lastPlayerWorldPose.position);
  } catch (...) {
    if (self) _isLeaving = false;  // he may try again
    throw;
  }
  if (!self || !_collectorState->IsActive()) co_return;
  // Quitting leads to OnExitMiniGame, which does the actual move.
  _game.MiniGameMachine->CollectorQuit();
  co_await CleanUpWorld();
}

void Self::OnExitMiniGame() {
  _worker.Stop();
  // Cleared before he gets out of the car, or the walking listener would make vehicles immortal
  // again just as that is being undone. It also has to let go of the field's events while the
  // field exists.
  _duringRun.Clear();
  if (_playerVehicle) {
    // The player is moved first, then the car is given back, and the field with its floor goes
    // last.
    MovePlayerToGame();
    _playerVehicle.GiveBack();
  }
  _field.reset();
  GuideOf(_game).Leave();
  _withoutAdverts.Release();
}

void Self::MovePlayerToGame() {
  // Read before he leaves it, since afterwards there is no current vehicle to ask. It need not be
  // the borrowed one.
  vehicles::IEnterableVehicle* driven = _game.PlayerHandler->GetCurrentVehicle();
  _game.PlayerMachine->TryLeaveVehicle(VehicleExitReason::MiniGameFinished);
  if (driven) driven->ExitPassengers();
  // The exchange empties the list for the next run. A vehicle may have been destroyed meanwhile,
  // hence the test of each Ref.
  for (const engine::Ref<scene::IDamage>& damage : std::exchange(_immortals, {}))
    if (damage) damage->SetImmortal(false);
  _game.PlayerHandler->SetImmortal(false);
  _game.PlayerHandler->PlayerTeleport(_lastPlayerWorldPose.position, _lastPlayerWorldPose.rotation);
}

// Puts an empty node over the sea and binds it; the handler below receives it as its map binding,
// and Enter builds the field there.
static const scene::ScenePart part("CollectorArena", [](scene::SceneBuild& build) {
  Node& place = build.Add("CollectorArena");
  place.SetPosition(kArenaPlace);
  build.game.Bind(CollectorBindings{place});
});

static const scene::SceneObject<CollectorHandler> row(
    "CollectorHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<Self>(
          game, game.Bindings<CollectorBindings>(), *game.ProviderContainer->Data->collectorManagerData,
          engine::TheContent().Require<CollectorActivityData>(CollectorActivityData::kKey));
    },
    [](scene::GamePlayHandler&, Self& self) { self.Init(); }, &scene::GamePlayHandler::CollectorHandler);

}  // namespace minigames
