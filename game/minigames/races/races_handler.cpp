/*
 * Runs the player's visits to race meetings from the menu to the results. The races state of the
 * mini game machine opens and closes a visit: OnRaceEntered creates its RaceFlow and OnRaceExited
 * takes it apart, so whatever ends a race early asks the machine to quit. In between, UpdateFrame
 * drives pause, countdown, session and screens according to _phase. InitializeInteractions has to
 * come before meetings start or a visit opens, since both use _interactions. Almost any call may
 * end the visit, so methods work on their own shared copy and ask IsOver before going on.
 */
#include "game/minigames/races/races_handler.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "engine/math/measures.h"
#include "game/core/config/service_container_data.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/races/race_flow.h"
#include "game/minigames/races/races_settings.h"
#include "game/minigames/races/session/race_air_session.h"
#include "game/minigames/races/session/race_session.h"
#include "game/minigames/races/session/races_session_config.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/npc/traffic/path_handler.h"
#include "game/npc/traffic/riders_handler.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/gameplay/time_scale_handler.h"
#include "game/scene/scenarios/game_play_scenario_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/phone/smartphone_module.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/hud/vehicle_screen.h"
#include "game/vehicles/features/input/vehicle_control_ui_view.h"

namespace minigames {

using core::CrashLogger;
using enum RaceSessionPhase;
using Self = RacesHandler;

namespace {

int PassedGates(const IRaceSession* session) {
  // Zero before there is a session or any progress, as when he leaves from the menu.
  return session && session->PlayerProgress() ? session->PlayerProgress()->PassedGates() : 0;
}

}  // namespace

Self::RacesHandler(const RacesSettings& settings, const RacesBindings& bindings, const Links& links)
    : _settings(settings),
      _meetingViews(bindings.Meetings),
      _links(links),
      _analytics(links.events),
      _routeBuilder(links.session.Paths, bindings.GroundHeight),
      _pause(links.application, links.timeScale, settings.SessionConfig->ResumeCountdownDuration,
             [this](bool blocked) { SetPauseInput(blocked); }),
      _rewards(settings.Rewards,
               {links.saveMachine, links.inventory, links.paycheck, links.gifts, links.skinCoins,
                [this](const RaceRewardReceipt& receipt) { _analytics.Reward(receipt); },
                [this](const RaceSeriesRewardOperation& operation) { _analytics.SeriesReward(operation); }}),
      _vehicles(links.inventory, links.inventoryMapper, *settings.SessionConfig->ParticipantsConfig),
      _botSelector(*settings.SessionConfig->ParticipantsConfig) {
  _raceHandlers.push_back(std::make_unique<RacesCarHandler>(links.session));
  _raceHandlers.push_back(std::make_unique<RacesAirHandler>(links.session));
  _listening.Add(links.miniGameMachine.RacesState.OnEnterStateEvent, this, &Self::OnRaceEntered);
  _listening.Add(links.miniGameMachine.RacesState.OnExitStateEvent, this, &Self::OnRaceExited);
  _listening.Add(links.session.Player.OnPlayerVehicleExitEvent,
                 [this](state::VehicleExitReason) { OnPlayerVehicleExited(); });
}

// Stops only what waits on the token; the orderly end is Dispose.
Self::~RacesHandler() { _lifetime.Cancel(); }

void Self::InitializeInteractions(core::ProviderContainer& providers, ui::SmartphoneModule& phone,
                                  shop::GiftsController& gifts, scene::GamePlayScenarioHandler& scenarios) {
  _interactions.emplace(
      RacesInteractions::Links{_links.session.Player, providers, phone, gifts, _links.miniGameMachine},
      _interactionGate);
  // One gate is shared by the interactions, the manual spawner, the scenarios and each visit's
  // RaceFlow.
  _links.session.ManualSpawner.RaceInteractions = _interactionGate;
  scenarios.RaceInteractions = _interactionGate;
}

engine::Task<> Self::StartingAsync() {
  // A second call does nothing while meetings exist. After a failed start the member is null
  // again, so another call may try once more.
  if (_lifetime.IsCancelled() || _meetingsHandler) co_return;
  _rewards.RecoverPendingRewards();
  const RacesMeetingsHandler::Links links{_links.miniGameMachine,
                                          _links.session.Player,
                                          _links.events,
                                          {_links.session.Spawns, _links.inventoryMapper,
                                           *_links.inventory.Settings().inventory, _links.session.Solids}};
  _meetingsHandler =
      std::make_unique<RacesMeetingsHandler>(*_settings.MeetingsConfig, _meetingViews, links,
                                             [this] { return _phase == Idle && _interactions->CanEnter(); });

  const engine::CancellationToken token = _lifetime.Token();
  bool started = false;
  try {
    started = co_await _meetingsHandler->TryStartAsync(token);
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
  }
  // When cancelled, Dispose has seen to the meetings already, and doing it here would dispose of
  // them twice.
  if (!started && !token.IsCancelled()) std::exchange(_meetingsHandler, nullptr)->Dispose();
}

void Self::Dispose() {
  if (_lifetime.IsCancelled()) return;
  // Cancelled first: this is also the mark by which a second Dispose and a late StartingAsync turn
  // back.
  _lifetime.Cancel();
  _links.miniGameMachine.RacesQuit();
  _pause.Dispose();
  _listening.Clear();
  // The listeners are gone by now, so a visit that is still open is closed directly. If quitting
  // has closed it already, _flow is null and this returns at once.
  OnRaceExited();
  _ended.clear();
  if (_meetingsHandler) _meetingsHandler->Dispose();
  if (_interactions) _interactions->Dispose();
  _routeBuilder.Dispose();
}

IRaceSession* Self::Session() const { return _flow ? _flow->Session.get() : nullptr; }

// --- coming and going ---

void Self::OnRaceEntered() {
  // A visit that is still open or being closed keeps a second one from starting over it.
  if (_phase != Idle || !_links.miniGameMachine.RacesState.IsActive()) return;
  _phase = Preview;
  // The local copy keeps the flow alive if OpenMeeting quits and OnRaceExited empties _flow
  // meanwhile.
  const Visit visit = _flow = std::make_shared<RaceFlow>(_interactionGate);
  QuitOnError([&] { OpenMeeting(visit); });
}

void Self::OpenMeeting(const Visit& visit) {
  MiniGameMachine& machine = _links.miniGameMachine;
  _rewards.RecoverPendingRewards();
  if (_interactions->HasWindow() || _links.session.Player.IsPaused()) return machine.RacesQuit();
  _interactions->ClosePhone();
  visit->Input.emplace(_links.session.Player);
  if (npc::CarUnit* car = GetCurrentCar()) {
    // Kept apart from the hold on the vehicle, because the finish restores the arrival vehicle
    // while the visit goes on.
    visit->ArrivalVehicle.emplace(*car);
    HoldVehicle(*car, true);
    visit->Menu.VehicleInstance = car;
  }

  const RacesState& state = machine.RacesState;
  visit->Meeting = _settings.GetMeeting(state.Place(), state.Transport());
  if (!visit->Meeting) {
    CrashLogger::LogError(fmt::format("Race meeting is not configured for {0} / {1}.",
                                      engine::NameOf(state.Place()), engine::NameOf(state.Transport())));
    return machine.RacesQuit();
  }
  visit->Screens = std::make_unique<RacesUIController>(
      RaceMenuLinks{*_settings.UIConfig, _routeBuilder, _vehicles, _rewards, MenuActions()}, _links.miniMap,
      _links.session.Player);
  const RaceVehicles::Choice choice = _vehicles.GetAvailable(state.Transport());
  visit->Screens->ShowMeeting(*visit->Meeting, choice.availability);
  // Showing the meeting may already have ended the visit, and then no opening may be recorded for
  // it.
  if (visit->IsOver()) return;
  _analytics.Open(*visit->Meeting, visit->Screens->SelectedTrack(),
                  std::ranges::any_of(choice.models, [&](auto* model) { return _vehicles.IsOwned(model); }));
}

void Self::OnRaceExited() {
  if (!_flow) return;
  // Until Idle is set at the very end, OnRaceEntered refuses a new visit, so nothing new mixes
  // with what is being released here.
  _phase = Exiting;
  // With _flow empty, a vehicle exit caused by the clearing up is no longer taken for a lost race.
  // The flow itself waits in _ended until the next frame, as this may run inside one of its own
  // callbacks.
  const Visit visit = _ended.emplace_back(std::exchange(_flow, nullptr));
  _analytics.Cancel(RaceAnalytics::ReasonInterrupted, PassedGates(visit->Session.get()));
  visit->Lifetime.Cancel();
  _pause.Deactivate();
  // Whoever leaves in flight must not drop out of the sky.
  auto* flight = dynamic_cast<const RaceAirSession*>(visit->Session.get());
  // Aircraft and lever are read now because the session is disposed of before they are used.
  const npc::CarUnit* aircraft = flight ? flight->PlayerVehicle() : nullptr;
  const float lever = flight ? flight->PlayerAirInput() : 0;
  if (visit->Session) engine::Guard("Race session", [&] { visit->Session->Dispose(); });
  if (visit->Screens) engine::Guard("Race screens", [&] { visit->Screens->Dispose(); });
  engine::Guard("Race flow", [&] {
    visit->PauseInput.reset();
    visit->Input.reset();
    visit->ArrivalVehicle.reset();
    visit->Vehicle.reset();
    if (visit->ExitScreen) visit->ExitScreen->SetExitControlsVisible(true);
    // The lever is handed back only if he still sits in that same aircraft and it is in one piece.
    if (!aircraft || aircraft != GetCurrentCar() || aircraft->IsDead()) return;
    // Input and slider get the same value, so that the screen shows what the aircraft does.
    vehicles::VehicleInputSystem::SetVerticalAir(lever);
    SetAirSlider(lever);
  });
  visit->Interactions.Dispose();
  // Done whatever phase the visit ended in, so that no protection outlasts a race.
  if (auto* health = _links.session.Player.GetHealthManager()) health->SetDamageProtection(false);
  _phase = Idle;
}

void Self::OnPlayerVehicleExited() {
  // Putting him into another vehicle for the race makes him leave the present one, which must not
  // cost him the race.
  if (_flow && !(Session() && Session()->IsReplacingPlayerVehicle()))
    LoseRace(RaceAnalytics::ReasonVehicleExit, core::WordIDs::races_lost_vehicle);
}

// Who has not begun, or has his result already, loses nothing.
void Self::LoseRace(const char* reason, core::WordIDs why) {
  // Read before quitting, since OnRaceExited sets the phase back to Idle and the message would be
  // lost.
  const bool isRacing = _phase == Countdown || _phase == Racing;
  QuitRace(reason);
  if (isRacing) _links.events.FireFailNotify(why);
}

void Self::QuitRace(const char* reason) {
  // Reported before quitting, so that the particular reason comes ahead of the ReasonInterrupted
  // from OnRaceExited.
  _analytics.Cancel(reason, PassedGates(Session()));
  _links.miniGameMachine.RacesQuit();
}

// An exception in a race is logged and ends the visit; it does not reach the frame loop or the
// event that led here.
void Self::QuitOnError(const std::function<void()>& work) {
  try {
    work();
  } catch (...) {
    CrashLogger::LogException(std::current_exception());
    _links.miniGameMachine.RacesQuit();
  }
}

npc::CarUnit* Self::GetCurrentCar() const {
  vehicles::IEnterableVehicle* seat = _links.session.Player.GetCurrentVehicle();
  npc::CarUnit* car =
      seat ? _links.session.Spawns.Car.GetInstanceById(seat->GetVehicleGo()->ObjectId()) : nullptr;
  // A car found by id counts only if this very seat is its own; otherwise he is treated as having
  // no car.
  return car && car->EnterableVehicle() == seat ? car : nullptr;
}

void Self::HoldVehicle(npc::CarUnit& car, bool restoreMotion) {
  // Needs an open visit. The emplace drops the hold on an earlier vehicle before it takes the new
  // one.
  _flow->Vehicle.emplace(
      car, [&player = _links.session.Player] { return player.GetVehicleInput(); }, restoreMotion);
}

void Self::SetAirSlider(float value) {
  if (_links.vehicleScreen) _links.vehicleScreen->VehicleControlUi->SetAirSliderValue(value);
}

// Finding a course takes a second or two: begun before he is there, it is on the menu's map at once.
void Self::PrepareNearMeeting() {
  constexpr float kNear = 90;  // m
  const engine::Node* player = _links.session.Player.GetMovingTransform();
  if (!player || !_meetingsHandler) return;
  for (const RacingMeetingView& view : _meetingViews) {
    if (engine::FlatDistance(view.MeetingSpawnPosition, player->Position()) > kNear) continue;
    const RaceMeetingData* meeting = _settings.GetMeeting(view.Place, view.Transport);
    // The exchange starts the work once per approach: while he stays near, the next frame finds
    // the same meeting in _nearMeeting and does nothing.
    if (meeting && std::exchange(_nearMeeting, meeting) != meeting) BuildRoutes(this, meeting).Forget();
  }
}

// The tracks are taken one after another in the menu's order, so the first listed are ready first.
engine::Task<> Self::BuildRoutes(engine::Ref<Self> self, const RaceMeetingData* meeting) {
  for (const NumberedRaceTrack& entry : meeting->GetOrderedTracks()) {
    co_await self->_routeBuilder.BuildAsync(*entry.Track);
    // The handler may have gone during the wait, so the reference is tested before it is used for
    // the next track.
    if (!self) co_return;
  }
}

// --- the race ---

void Self::UpdateFrame() {
  const float deltaTime = engine::TheClock().DeltaTime();
  // Flows that ended since the last frame are released here, where none of their own calls is
  // still running.
  _ended.clear();
  if (_meetingsHandler) _meetingsHandler->UpdateFrame(deltaTime);
  const Visit visit = _flow;
  if (!visit) return PrepareNearMeeting();
  QuitOnError([&] {
    UpdatePause(visit);
    // This resets the held object for the frame. The optional's own reset, with a dot, would end
    // the hold.
    if (visit->Input) visit->Input->Reset();
    if (visit->PauseInput) visit->PauseInput->Reset();
    // If UpdatePause has ended the visit, the phase is Idle and neither branch runs.
    if (!_isPaused && _phase == Countdown) {
      UpdateCountdown(visit, deltaTime);
    } else if (!_isPaused && (_phase == Racing || _phase == Results)) {
      // Goes on during the results, so that the session still moves behind them.
      visit->Session->UpdateFrame(deltaTime);
      if (visit->Session->HasRouteExpired())
        LoseRace(RaceAnalytics::ReasonOffRoute, core::WordIDs::races_lost_route);
    }
    // During a pause the screens are still updated, but with no time passing.
    if (!visit->IsOver() && visit->Screens) visit->Screens->UpdateFrame(_isPaused ? 0 : deltaTime);
  });
}

void Self::UpdatePause(const Visit& visit) {
  // Taken before the update, as the frame in which the resume countdown ends can only be told by
  // comparing before and after.
  const bool wasResuming = _pause.IsResuming();
  // The pause stops the scaled clock, so its own countdown would never end on scaled time.
  _pause.UpdateFrame(engine::TheClock().UnscaledDeltaTime());
  if (_phase != Countdown && _phase != Racing) return;
  visit->Screens->SetResumeCountdown(_pause.IsResuming() ? int(std::ceil(_pause.RemainingTime())) : 0);
  // He has just watched one countdown; only aircraft need their own to get up to the line.
  const bool hasResumed = wasResuming && !_pause.IsResuming() && !_isPaused;
  // Passing all that is left as the elapsed time brings the countdown to zero at once: with 2.4 s
  // left, 2.4 - 2.4 = 0, and the race begins in this frame.
  if (hasResumed && _phase == Countdown && visit->Session->Track().Transport() != RacingMeetingTransport::Air)
    UpdateCountdown(visit, visit->Countdown);
}

// Called by the pause controller. Without a visit only the flag is kept; with one, the old hold
// goes before a new one is taken, so there is never more than one.
void Self::SetPauseInput(bool blocked) {
  _isPaused = blocked;
  if (!_flow) return;
  _flow->PauseInput.reset();
  if (blocked) _flow->PauseInput.emplace(_links.session.Player);
}

void Self::UpdateCountdown(const Visit& visit, float deltaTime) {
  // A negative step counts as none, and the last step stops at zero: 0.02 - 0.05 gives 0.
  visit->Countdown = std::max(visit->Countdown - std::max(deltaTime, 0.0f), 0.0f);
  visit->Session->UpdateCountdown(visit->Countdown);
  // Rounded up, so 2.1 s shows 3, and 0 appears only when the race begins.
  visit->Screens->SetCountdown(int(std::ceil(visit->Countdown)));
  if (visit->Countdown > 0) return;
  // The controls are still held here and are let go only after the grid has been released.
  if (!visit->Session->BeginRace()) {
    CrashLogger::LogError("Failed to release the race starting grid.");
    return _links.miniGameMachine.RacesQuit();
  }
  RememberVehicle(*visit->Session->PlayerVehicle()->Template());
  visit->Input->ReleaseForRace();
  visit->Input.reset();
  _phase = Racing;
  _analytics.Start();
  visit->Screens->ShowStartTitle();
}

void Self::OnRaceFinishedEvent() {
  // The phase leaves Racing at once, so a repeated event cannot pay the reward twice.
  if (_phase != Racing || !Session()->Result()) return;
  _phase = Finishing;
  QuitOnError([this, visit = _flow] {
    const RaceResult result = *visit->Session->Result();
    _analytics.Finish(result, RaceRewardsSettings::GetStars(result.Position));
    _pause.Deactivate();
    // The arrival vehicle is restored before the rewards, so even a failure there leaves it as it
    // should be.
    if (visit->ArrivalVehicle) visit->ArrivalVehicle->Restore();
    visit->Input.emplace(_links.session.Player);

    visit->Menu.Result = _rewards.Complete(*visit->Meeting, result);
    // Paying may end the visit, and then there is no menu to show the result in.
    if (visit->IsOver()) return;
    if (!visit->Menu.Result) {
      CrashLogger::LogError(fmt::format("Failed to complete race rewards for track {0}.", result.Track->id));
      return _links.miniGameMachine.RacesQuit();
    }
    // From here the menu shows the vehicle he raced, in place of the one he arrived in.
    visit->Menu.VehicleInstance = visit->Session->PlayerVehicle();
    visit->Menu.Vehicle = visit->Menu.VehicleInstance->Template();
    ShowResults();
    // Set last: while the phase is Finishing, UpdateFrame leaves the session alone.
    _phase = Results;
  });
}

// Registers the handler with the gameplay scene. The first function builds it from the scene's
// services; the second, given the finished handler, connects interactions and time scale.
static const scene::SceneObject<RacesHandler> row(
    "RacesHandler",
    [](scene::GamePlayHandler& game) {
      core::ProviderContainer& providers = *game.ProviderContainer;
      const RacesSettings& settings = *providers.Data->RacesSettings;
      const auto& bindings = game.Bindings<RacesBindings>();
      const RaceSessionServices session{*settings.SessionConfig,
                                        *game.PlayerMachine,
                                        *game.PlayerHandler,
                                        *game.Find<npc::SpawnManager>(),
                                        *game.ManualSpawnerController,
                                        *game.Find<npc::PathHandler>(),
                                        *game.Find<npc::RidersHandler>(),
                                        *bindings.Solids};
      return std::make_unique<RacesHandler>(
          settings, bindings,
          Self::Links{session, *game.MiniGameMachine, *providers.TimeScaleProvider, game, *game.EventMachine,
                      *game.SaveMachine, *game.InventoryMachine, *providers.InventoryMapperProvider,
                      *game.PaycheckHandler, *providers.GiftsProvider, providers.SkinCoinRewards,
                      game.MiniMapModule, scene::GameObjects::GetSceneObject<vehicles::VehicleScreen>(),
                      *game.RentProvider});
    },
    [](scene::GamePlayHandler& game, RacesHandler& self) {
      // Comes before the time scale registration, so that the interactions exist by then.
      self.InitializeInteractions(*game.ProviderContainer, *game.Find<ui::SmartphoneModule>(),
                                  *game.GiftsController, *game.GamePlayScenarioHandler);
      game.TimeScaleHandler->Register(&self);
    });

}  // namespace minigames
