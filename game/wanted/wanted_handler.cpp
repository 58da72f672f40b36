/*
 * Ties the game's events and three repeating workers to the police controllers, which live
 * together in one private Police object. Init builds that object and gives the workers their work,
 * AddListeners subscribes to the game, and Starting sets off the two loops that run whether he is
 * wanted or not. The third loop runs only between OnEnterState and OnExitState. Controllers that
 * need to know about the pursuit share the handler's one WantedRuntimeState. Init has to come
 * first, since the listeners, the loops and Units use the Police object without testing it.
 */
#include "game/wanted/wanted_handler.h"

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/config/config_provider.h"
#include "game/core/config/service_container_data.h"
#include "game/core/start/provider_container.h"
#include "game/minigames/mini_game_machine.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/player/player_handler.h"
#include "game/player/player_trigger.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/victims/victims_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/modes/game_machine.h"
#include "game/story/missions/missions_handler.h"
#include "game/wanted/police/arrest_guards.h"
#include "game/wanted/police/police_pedestrian_controller.h"
#include "game/wanted/police/police_pursuit_controller.h"
#include "game/wanted/police/police_resource_controller.h"
#include "game/wanted/police/police_rider_controller.h"
#include "game/wanted/police/police_spawn_controller.h"
#include "game/wanted/police/police_unit_registry.h"
#include "game/wanted/wanted_rules_provider.h"

namespace wanted {

using engine::TheClock;
using Progression = WantedProgressionController;

namespace {

// Does its work and ends without waiting for a frame; null means nothing to do. The function is
// taken by value so that the coroutine keeps its own copy: a reference could dangle by the time
// the routine runs.
engine::Routine AtOnce(std::function<void()> work) {
  if (work) work();
  co_return;
}

// The controllers' timers lose one frame's time a turn, so at a rate of 0 a turn has to take exactly one frame. A step
// without a routine would take a frame of its own.
void RunEachTurn(core::Worker& worker, std::function<void()> body) {
  worker.SetPreProcessCallback([] { return AtOnce(nullptr); });
  worker.SetProcessCallback([body = std::move(body)] { return AtOnce(body); });
}

}  // namespace

// Members are built in the order of their declaration below, and the controllers take references
// to the ones above them. Moving a declaration can hand a constructor something that does not
// exist yet, whatever the order in the initialiser list.
struct WantedHandler::Police {
  Police(const WantedSettings& settings, WantedRuntimeState& state, const PoliceWorld& itsWorld,
         Links itsLinks)
      : world(itsWorld),
        links(std::move(itsLinks)),
        rules(settings, config),
        units(settings, world),
        pedestrians(settings, config, state, world),
        guards(units, world),
        riders(settings, state, units, guards, world),
        spawns(settings, state, units, pedestrians, riders, links.gameMachine, world),
        resources(settings, state, units, spawns),
        pursuit(settings, config, state, units, resources, links.gameMachine, world.player),
        progression({settings, config, state, rules, resources, pursuit, links.gameMachine, world.player,
                     links.paycheck, links.events, links.licence}) {}

  // What the registry is to do with units that take part in the pursuit: one order for those on
  // foot, one for riders. The lambdas hold this, so the orders must not outlive the Police object.
  PoliceOrders Join() {
    return {[this](const Officer& officer) { pedestrians.SetStartingSettings(officer); },
            [this](const Rider& rider) { riders.SetStartingSettings(rider); }};
  }
  // The counterpart of Join, given to units when the pursuit ends and they go to the reserve.
  PoliceOrders Patrol() {
    return {[this](const Officer& officer) { pedestrians.SetNeutralSettings(officer); },
            [this](const Rider& rider) { riders.SetNeutralSettings(rider); }};
  }

  // Has to stay above rules, whose constructor already reads it. It is a reference into the shared
  // config, so that object must outlive the police, and values changed in it are seen here without
  // copying.
  const WantedRemoteConfig& config = core::ConfigProvider::Config->WantedConfig;
  const PoliceWorld world;
  const Links links;
  WantedRulesProvider rules;
  PoliceUnitRegistry units;
  PolicePedestrianController pedestrians;
  ArrestGuards guards;
  PoliceRiderController riders;
  PoliceSpawnController spawns;
  PoliceResourceController resources;
  PolicePursuitController pursuit;
  Progression progression;
};

// The workers take their settings from _settings, which the class declares before them. The
// settings are kept by reference and must outlive the handler. There are no police until Init.
WantedHandler::WantedHandler(core::ICoroutineHandler& coroutines, WantedBindings bindings,
                             const WantedManagerData& data)
    : _settings(*data.settings),
      _bindings(std::move(bindings)),
      _backgroundWorker(&coroutines, _settings.backgroundWorker),
      _ridersLifeCycleWorker(&coroutines, _settings.ridersLifeCycleWorker),
      _wantedLifeCycleWorker(&coroutines, _settings.wantedLifeCycleWorker) {}

// Defined here because the unique_ptr can only delete Police where the struct is complete.
WantedHandler::~WantedHandler() = default;

const PoliceUnitRegistry& WantedHandler::Units() const { return _police->units; }

void WantedHandler::Init(const PoliceWorld& world, Links links) {
  _police = std::make_unique<Police>(_settings, _runtimeState, world, std::move(links));
  // Sets the rule for level 0, so that the first kill already finds a current rule to be measured
  // against.
  _police->progression.UpdateLevel(0);
  RunEachTurn(_backgroundWorker, [this] { ProcessBackground(); });
  RunEachTurn(_ridersLifeCycleWorker, [this] { ProcessRiders(); });
  RunEachTurn(_wantedLifeCycleWorker, [this] { ProcessWanted(); });
}

void WantedHandler::AddListeners() {
  const Links& links = _police->links;
  Progression* progression = &_police->progression;
  state::WantedState& wanted = links.gameMachine.WantedState;
  wanted.OnEnterStateEvent.Add(this, &WantedHandler::OnEnterState);
  wanted.OnExitStateEvent.Add(this, &WantedHandler::OnExitState);
  links.gameMachine.ArrestedState.OnEnterStateEvent.Add(&_police->guards, &ArrestGuards::Gather);
  links.gameMachine.ArrestedState.OnExitStateEvent.Add(&_police->guards, &ArrestGuards::Dismiss);
  wanted.OnLevelUpdated.Add(progression, &Progression::UpdateLevel);
  links.victims.OnVictimDetectedEvent.Add(progression, &Progression::ProcessVictim);
  links.configProvider.OnConfigUpdatedEvent.Add(progression, &Progression::RefreshRules);
  for (const auto& area : _bindings.restrictedAreas) {
    area->onTriggerEnter.Add(progression, &Progression::EnterRestrictedArea);
  }
  links.events.OnRacePrepared.Add(this, &WantedHandler::OnRacePrepared);
  // A race may have been prepared before this subscription, and its event would then be missed. So
  // it is handled now.
  if (links.events.HasPreparedRace()) OnRacePrepared();
}

// Undoes each subscription of AddListeners; a listener added there needs its line here too. If
// Init never ran, there is nothing to undo.
void WantedHandler::RemoveListeners() {
  if (!_police) return;
  const Links& links = _police->links;
  Progression* progression = &_police->progression;
  state::WantedState& wanted = links.gameMachine.WantedState;
  links.events.OnRacePrepared.Remove(this, &WantedHandler::OnRacePrepared);
  wanted.OnEnterStateEvent.Remove(this, &WantedHandler::OnEnterState);
  wanted.OnExitStateEvent.Remove(this, &WantedHandler::OnExitState);
  links.gameMachine.ArrestedState.OnEnterStateEvent.Remove(&_police->guards, &ArrestGuards::Gather);
  links.gameMachine.ArrestedState.OnExitStateEvent.Remove(&_police->guards, &ArrestGuards::Dismiss);
  wanted.OnLevelUpdated.Remove(progression, &Progression::UpdateLevel);
  links.victims.OnVictimDetectedEvent.Remove(progression, &Progression::ProcessVictim);
  links.configProvider.OnConfigUpdatedEvent.Remove(progression, &Progression::RefreshRules);
  for (const auto& area : _bindings.restrictedAreas) {
    // A trigger that no longer exists needs no removal, so the Ref is tested first.
    if (area) area->onTriggerEnter.Remove(progression, &Progression::EnterRestrictedArea);
  }

  // The loops stop before anything is disposed, because their turns call into the spawns, riders
  // and units.
  _backgroundWorker.Stop();
  _ridersLifeCycleWorker.Stop();
  _wantedLifeCycleWorker.Stop();
  _police->resources.CancelUpdate();
  _police->spawns.Dispose();
  _police->riders.Dispose();
  _police->units.Dispose();
}

// The wanted loop is left out on purpose: OnEnterState starts it.
void WantedHandler::Starting() {
  _backgroundWorker.Start();
  _ridersLifeCycleWorker.Start();
}

// Enter comes first, since RestoreReservedUnits is told IsWanted as it stands afterwards. Units
// kept from an earlier pursuit rejoin this one with the Join orders.
void WantedHandler::OnEnterState() {
  _runtimeState.Enter(_police->world.PlayerPosition());
  _police->resources.RequestUpdate();
  _police->units.RestoreReservedUnits(_runtimeState.IsWanted, _police->Join());
  _wantedLifeCycleWorker.Start();
}

// Pending requests are cancelled and the loop stopped, then the active units go to the reserve
// with their neutral settings. From there the next OnEnterState can call them back.
void WantedHandler::OnExitState() {
  _runtimeState.Exit();
  _police->resources.CancelUpdate();
  _wantedLifeCycleWorker.Stop();
  _police->units.ReserveActiveUnits(_police->Patrol());
}

// Ends a running pursuit without the reward that UpdateVanishPercent pays before its own Vanish.
// The update is cancelled even if he was not wanted.
void WantedHandler::OnRacePrepared() {
  state::GameMachine& machine = _police->links.gameMachine;
  if (machine.WantedState.IsActive()) machine.Vanish(true);
  _police->resources.CancelUpdate();
}

// Runs outside pursuits as well, so the registry is told each turn whether he is wanted.
void WantedHandler::ProcessBackground() {
  _police->units.ProcessBackground(_runtimeState.IsWanted, _police->Join());
  _police->units.ReleaseStrandedBoats(_police->spawns.ShouldSpawnBoats(), TheClock().Time());
}

void WantedHandler::ProcessRiders() {
  _police->riders.UpdateBrains(TheClock().DeltaTime());
  _police->riders.UpdateChasingPaths(TheClock().DeltaTime());
}

// One turn of the pursuit. The time is read once, so that arrest, escape and respawn are measured
// at the same moment. The arrest and vanish steps can call Arrest or Vanish, so the later steps
// may find the pursuit already over.
void WantedHandler::ProcessWanted() {
  const float now = TheClock().Time(), delta = TheClock().DeltaTime();
  _police->pursuit.Update(delta);
  _police->progression.UpdateArrestPercent(now);
  _police->progression.UpdateVanishPercent(now);
  _police->pedestrians.UpdateBrains(delta, _police->units.Pedestrians());
  // Outside a manhunt the && skips UpdateDynamicRespawn altogether, so nobody is let go by it
  // then.
  const bool haveGone = _runtimeState.IsManhunt() && _police->units.UpdateDynamicRespawn(now, _runtimeState);
  // Also when he is out of sight just then: else nobody would be left to chase him.
  if (haveGone && _runtimeState.IsCarChase) _police->resources.ReplaceReleased();
  _police->resources.Update(delta);
}

// Registers the handler with the scene in two steps: the first function only constructs it, the
// second finds the other handlers and passes them to Init.
static const scene::SceneObject<WantedHandler> row(
    "WantedHandler",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<WantedHandler>(game, game.Bindings<WantedBindings>(),
                                             *game.ProviderContainer->Data->wantedManagerData);
    },
    [](scene::GamePlayHandler& game, WantedHandler& self) {
      npc::SpawnManager& pools = *game.Find<npc::SpawnManager>();
      minigames::MiniGameMachine& jobs = *game.MiniGameMachine;
      // These are questions, not answers: they are asked anew for each victim, so a job or mission
      // that starts or ends later counts at once. They hold references to the game and its jobs,
      // which must outlive the police.
      LicensedViolence licence{[&jobs] { return jobs.HunterState.IsOrder(); },
                               [&jobs] { return jobs.RampageState.IsActive(); },
                               [&game](const npc::IRoleVictim& victim) {
                                 // Without a missions handler nobody is a story enemy.
                                 return game.MissionsHandler && game.MissionsHandler->IsFairGame(victim);
                               }};
      // Both lists fill PoliceWorld and Links by position, so their order has to follow the
      // members of those structs.
      self.Init({game, *game.PlayerHandler, *game.Find<npc::PathHandler>(), pools.Npc, pools.Actor, pools.Car,
                 *game.DamageHandler, *game.EffectsHandler},
                {*game.Machine, *game.EventMachine, *game.Find<scene::VictimsHandler>(),
                 *game.PaycheckHandler, *game.ProviderContainer->ConfigProvider, licence});
    });

}  // namespace wanted
