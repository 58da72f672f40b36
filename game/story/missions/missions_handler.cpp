#include "game/story/missions/missions_handler.h"

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/worker.h"
#include "game/map/navigation/mission_arrow_module.h"
#include "game/npc/roles/victim_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/player/rigs/rig_animator.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/screens/dynamic_world_ui_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/trade.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_enemies_controller.h"
#include "game/story/missions/cast/mission_inventory_controller.h"
#include "game/story/missions/cast/mission_vehicles_controller.h"
#include "game/story/missions/i_mission.h"
#include "game/story/missions/mission_context.h"
#include "game/story/missions/mission_factory.h"
#include "game/story/missions/missions_provider.h"
#include "game/story/missions/missions_service_data.h"
#include "game/story/missions/missions_storage.h"
#include "game/story/missions/places/missions_bindings.h"
#include "game/story/missions/places/missions_lifetime_actions.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"

namespace story {

using engine::Routine;
using engine::Wait;

struct MissionsHandler::Parts {
  Parts(MissionsHandler& handler, scene::GamePlayHandler& root, const MissionsBindings& bindings)
      : game(root),
        services(*root.ProviderContainer),
        storage(services.MissionsProvider->GetStorage()),
        data(*services.MissionsProvider->GetData()),
        units(*root.Find<npc::SpawnManager>()),
        points(*bindings.meetingPointsContainer),
        items(data),
        stage{handler.OnUpdateLoopEvent,     data, points, items, *root.PlayerHandler,
              *root.Find<npc::PathHandler>()},
        characters(stage, {handler, *bindings.audioSource, *root.DialogueController, units.Npc, units.Actor,
                           *root.Find<player::RigAnimator>(), *bindings.fastTravel, *root.Machine,
                           services.TutorialProvider}),
        enemies(stage, root, units.Npc, *root.Find<scene::DynamicWorldUIHandler>()),
        vehicles(stage, root, units.Car, bindings.solids.Get()),
        inventory(*root.Find<vehicles::ManualSpawnerController>(), *services.InventoryMapperProvider,
                  *root.InventoryMachine->Settings().inventory, *root.EventMachine),
        actions(handler, data, points),
        factory(context),
        context{root,
                *root.Machine,
                *root.PlayerMachine,
                *root.EventMachine,
                root.MiniGameMachine,
                handler,
                factory,
                *root.InventoryMachine->Settings().inventory,
                points,
                characters,
                enemies,
                vehicles,
                inventory,
                *services.MemesProvider,
                items,
                *root.Find<map::MissionArrowModule>(),
                *root.EffectsHandler,
                *root.PlayerHandler,
                core::ConfigProvider::Config->MissionsConfig},
        worker(&root, data.missionWorker) {}

  scene::GamePlayHandler& game;
  core::ProviderContainer& services;
  state::Storage<MissionsStorage>& storage;
  const MissionsServiceData& data;
  npc::SpawnManager& units;
  MissionsPoints points;
  MissionItemPools items;
  MissionStage stage;
  MissionCharacterController characters;
  MissionEnemiesController enemies;
  MissionVehiclesController vehicles;
  MissionInventoryController inventory;
  MissionsLifetimeActions actions;
  MissionFactory factory;
  MissionContext context;
  core::Worker worker;
};

MissionsHandler::MissionsHandler() = default;
MissionsHandler::~MissionsHandler() = default;

void MissionsHandler::Init(scene::GamePlayHandler& game, const MissionsBindings& bindings) {
  _parts = std::make_unique<Parts>(*this, game, bindings);
  _currentMissionIndex = Progress().GetMission();
  _parts->worker.SetStartedCallback([this] {
    const int unfinished = Progress().unfinished;
    const bool isOwed = unfinished >= 0 && unfinished < int(_parts->data.missions.size()) &&
                        unfinished == _currentMissionIndex - 1;  // another one is damage
    return isOwed ? CompleteUnfinished(unfinished) : RunMission(_currentMissionIndex);
  });
  _parts->worker.SetProcessCallback([this] {
    OnUpdateLoopEvent();
    return Routine();
  });
}

engine::Task<> MissionsHandler::RegisterCharacters() { return _parts->characters.RegisterCharacters(); }

void MissionsHandler::AddListeners() {
  _parts->characters.AddListeners();
  _parts->enemies.AddListeners();
  _parts->vehicles.AddListeners();
  _parts->actions.AddListeners();
  _parts->actions.PrepareWorld(_currentMissionIndex);
}

void MissionsHandler::RemoveListeners() {
  if (!_parts) return;
  _parts->characters.RemoveListeners();
  _parts->enemies.RemoveListeners();
  _parts->vehicles.RemoveListeners();
  _parts->actions.RemoveListeners();
  LeaveMission();
  _lastMission.reset();  // it must not hear of the scene's end
}

void MissionsHandler::Starting(bool force) {
  if (!_parts || _parts->worker.IsActive()) return;
  bool isDue = _parts->services.RegistrationProvider->GetSessions() >= _parts->context.Config.sessionStart;
  if (isDue || _currentMissionIndex != 0 || force) _parts->worker.Start();
}

Routine MissionsHandler::RunMission(int index) {
  const MissionsServiceData& data = _parts->data;
  if (index < 0 || index >= int(data.missions.size())) co_return;
  co_yield Wait::Seconds(_ready ? data.startupMissionDelay : data.readyMissionDelay);

  std::shared_ptr<IMission> mission = _currentMission = _parts->factory.Create(*data.missions[index]);
  _listeningToMission.Add(mission->OnStartedEvent, [this](IMission* started) { OnStartedEvent(started); });
  _listeningToMission.Add(mission->OnUpdatedEvent, [this](IMission* updated, const std::string& stage) {
    OnUpdatedEvent(updated, stage);
  });
  _listeningToMission.Add(mission->OnTitleChangedEvent,
                          [this](IMission* told) { OnTitleChangedEvent(told); });
  _listeningToMission.Add(mission->OnTimerUpdatedEvent,
                          [this](IMission* timed, float seconds) { OnTimerUpdatedEvent(timed, seconds); });
  _listeningToMission.Add(mission->OnCompleteEvent, this, &MissionsHandler::OnMissionComplete);
  _listeningToMission.Add(mission->OnClosingEvent, this, &MissionsHandler::OnMissionClosing);
  _listeningToMission.Add(mission->OnFailEvent, this, &MissionsHandler::OnMissionFailed);
  _ready = true;
  mission->Start();
}

// He left during the show of its reward: what follows upon a mission comes now.
Routine MissionsHandler::CompleteUnfinished(int index) {
  co_yield Wait::Seconds(_parts->data.readyMissionDelay);
  _currentMissionIndex = index;
  _currentMission = _parts->factory.Create(*_parts->data.missions[size_t(index)]);
  OnMissionComplete(_currentMission.get());
}

// The reward is paid now. Whoever leaves during its show must not play the mission, and be paid, again.
void MissionsHandler::OnMissionClosing(const MissionReward& reward) {
  const state::Trade trade;
  Progress().unfinished = _currentMissionIndex;
  StoreCompletion();
  OnClosingEvent(_currentMissionIndex, reward);
}

void MissionsHandler::OnMissionComplete(IMission* mission) {
  Progress().unfinished = -1;
  StoreCompletion();
  auto tell = [mission](auto raise) {
    try {
      raise();
    } catch (...) {  // the story goes on
      core::CrashLogger::Log("Problem while complete mission " + mission->GetID());
      core::CrashLogger::LogException(std::current_exception());
    }
  };
  tell([&] { OnCompleteEvent(mission); });
  tell([&] { _parts->context.EventCore.FireMissionCompleted(mission); });
  LeaveMission();
  _parts->game.StartCoroutine(SaveLater());
  _parts->game.StartCoroutine(RunMission(++_currentMissionIndex));
}

void MissionsHandler::OnMissionFailed(IMission* mission) {
  try {
    OnFailedEvent(mission);
  } catch (...) {  // of a listener: the next try comes all the same
    core::CrashLogger::LogException(std::current_exception());
  }
  LeaveMission();
  _parts->game.StartCoroutine(RunMission(_currentMissionIndex));
}

void MissionsHandler::LeaveMission() {
  _listeningToMission.Clear();
  _lastMission = std::move(_currentMission);
}

void MissionsHandler::StoreCompletion() {
  Progress().SetMission(_currentMissionIndex + 1);
  _parts->storage.RequestFlush();
}

Routine MissionsHandler::SaveLater() {
  co_yield Wait::Seconds(_parts->data.startupMissionDelay);
  _parts->game.AutoSave();
}

void MissionsHandler::FireMissionComplete() {
  if (_currentMission) _currentMission->ForceComplete();
}

void MissionsHandler::FireMissionFail() {
  if (_currentMission) _currentMission->ForceFail();
}

bool MissionsHandler::IsFairGame(const npc::IRoleVictim& victim) const {
  return _parts && _parts->enemies.IsFairGame(victim.GetUnitID());
}

MissionsStorage& MissionsHandler::Progress() const { return _parts->storage.GetData(); }
const MissionsServiceData& MissionsHandler::GetData() const { return _parts->data; }
const MissionContext& MissionsHandler::GetContext() const { return _parts->context; }
MissionCharacterController& MissionsHandler::GetCharacterController() const { return _parts->characters; }
const std::string& MissionsHandler::GetLastDialogId() const { return Progress().GetLastDialogId(); }
void MissionsHandler::SetLastDialogId(std::string id) {
  Progress().SetLastDialogId(std::move(id));
  _parts->storage.RequestFlush();  // whoever quits now need not hear it again
}

static const scene::SceneObject<MissionsHandler> row(
    "MissionsHandler", [](scene::GamePlayHandler&) { return std::make_unique<MissionsHandler>(); },
    [](scene::GamePlayHandler& game, MissionsHandler& self) {
      self.Init(game, game.Bindings<MissionsBindings>());
    },
    &scene::GamePlayHandler::MissionsHandler);

}  // namespace story
