// What the buttons of the race menu do, up to the start of the countdown.

#include <fmt/format.h>

#include "engine/base/log.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/minigames/mini_game_machine.h"
#include "game/minigames/races/race_flow.h"
#include "game/minigames/races/races_handler.h"
#include "game/minigames/races/races_settings.h"
#include "game/npc/roles/simple_roles.h"
#include "game/npc/spawning/spawn_manager.h"
#include "game/player/health/player_health.h"
#include "game/player/player_handler.h"
#include "game/shop/rent/rent_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/vehicles/features/garage/manual_spawner_controller.h"
#include "game/vehicles/features/hud/vehicle_screen.h"

namespace minigames {

using core::UnitSettings;
using enum RaceSessionPhase;
using Self = RacesHandler;

// The actions capture the handler itself, so whoever holds them must not call them after it is
// gone.
RaceMenuActions Self::MenuActions() {
  // The test is made at each press, not when the menu is built. Once a start has set Preparing and
  // Busy, a second press of Start does nothing.
  auto whileBrowsing = [this](auto action) {
    return [this, action](auto... arguments) {
      if (CanBrowse()) QuitOnError([&] { action(arguments...); });
    };
  };
  auto leave = [this] {
    if (_phase == Countdown || _phase == Racing) QuitRace(RaceAnalytics::ReasonLeave);
  };
  // Close is not wrapped like the others, so he can also leave while a race is being prepared.
  // That is why the start checks IsOver after its waits.
  return {.ChooseVehicle = whileBrowsing([this] { ShowVehicles(false); }),
          .SelectVehicle = whileBrowsing([this](UnitSettings* model) { OnVehicleSelected(model); }),
          .Start = whileBrowsing([this] { OnConfirmVehicle(); }),
          .Back = whileBrowsing([this] { OnVehicleBack(); }),
          .Retry = whileBrowsing([this] { OnRetry(); }),
          .Next = whileBrowsing([this] { OnNext(); }),
          .ChangeVehicle = whileBrowsing([this] { ShowVehicles(true); }),
          .Close = [this] { _links.miniGameMachine.RacesQuit(); },
          .Leave = leave,
          .Pause = [this](bool paused) { paused ? Pause() : Resume(); }};
}

// The phase is tested first, as it vouches for _flow before that is dereferenced.
bool Self::CanBrowse() const {
  return (_phase == Preview || _phase == Results) && _flow->Screens && !_flow->Menu.Busy;
}

void Self::SetBusy(bool busy) {
  _flow->Menu.Busy = busy;
  _flow->Screens->SetBusy(busy);
}

// The argument tells where he came from. It is stored in ChangingVehicle, which later decides
// where Back leads and what a confirmation starts.
void Self::ShowVehicles(bool fromResults) {
  RaceFlow::MenuState& menu = _flow->Menu;
  // From the results there must be a finished race, otherwise a selected track.
  if (fromResults ? !menu.Result : !_flow->Screens->SelectedTrack()) return;
  menu.ChangingVehicle = fromResults;
  const RacingMeetingTransport transport = _flow->Meeting->Transport;
  const auto [models, availability] = _vehicles.GetAvailable(transport);
  // Before a race the track list can show the reason. From the results there is no such page to
  // fall back on, so the visit ends.
  if (models.empty()) {
    if (!fromResults) return _flow->Screens->ShowTrackSelection(availability);
    core::CrashLogger::LogError(fmt::format("No vehicles available for race vehicle selection: {0} / {1}.",
                                            engine::NameOf(transport), engine::NameOf(availability)));
    return _links.miniGameMachine.RacesQuit();
  }
  // An earlier choice stays selected as long as it is listed. Otherwise the car he came in and the
  // last one saved for this transport are the hints.
  UnitSettings* selected = menu.Vehicle;
  if (std::ranges::count(models, selected) == 0) {
    const npc::CarUnit* arrival = _flow->ArrivalVehicle ? _flow->ArrivalVehicle->Car() : nullptr;
    selected = RaceVehicles::GetPreferred(models, arrival ? arrival->Template() : nullptr,
                                          _rewards.Progress().GetLastVehicleId(transport));
  }
  _flow->Screens->ShowVehicles(models, selected);
}

// Needs a Result, which is dereferenced untested. The next track and its openness go separately:
// behind the last track they are null and false, before a locked one the track and false.
void Self::ShowResults() {
  const RaceRewardReceipt& receipt = *_flow->Menu.Result;
  _flow->Screens->ShowResults(receipt, _flow->Menu.Vehicle,
                              _flow->Meeting->GetNextTrack(receipt.Result.Track),
                              GetOpenNextTrack() != nullptr);
}

// Asks for availability again, since it may have changed after the list was shown.
void Self::OnVehicleSelected(UnitSettings* model) {
  if (!_vehicles.IsAvailable(model, _flow->Meeting->Transport)) return;
  _flow->Menu.Vehicle = model;
  RememberVehicle(*model);
}

void Self::RememberVehicle(const UnitSettings& model) {
  const RacingMeetingTransport transport = _flow->Meeting->Transport;
  // Without a change nothing is written, so browsing back to the same model costs no flush of the
  // save.
  if (_rewards.Progress().GetLastVehicleId(transport) == model.id) return;
  _rewards.Progress().SetLastVehicleId(transport, model.id);
  _links.saveMachine.RacesStorage->RequestFlush();
}

void Self::OnVehicleBack() {
  // Reads the flag and clears it in one step. Left set, it would make StartRaceAsync refuse every
  // Retry and Next from the results.
  if (std::exchange(_flow->Menu.ChangingVehicle, false)) {
    UnitSettings* model = _flow->Screens->SelectedVehicle();
    // Back from the results still adopts the highlighted vehicle; one that is not available leaves
    // the former choice in place.
    if (_vehicles.IsAvailable(model, _flow->Meeting->Transport)) _flow->Menu.Vehicle = model;
    return ShowResults();
  }
  _flow->Screens->ShowTrackSelection(_vehicles.GetAvailable(_flow->Meeting->Transport).availability);
}

// From the track list this starts the selected track. From the results it starts the next track if
// that is open, and else repeats the last one.
void Self::OnConfirmVehicle() {
  RaceFlow::MenuState& menu = _flow->Menu;
  UnitSettings* model = _flow->Screens->SelectedVehicle();
  if (!_vehicles.IsAvailable(model, _flow->Meeting->Transport)) return ShowVehicles(menu.ChangingVehicle);
  menu.Vehicle = model;
  // The flag must be cleared before either call, because StartRaceAsync returns at once while it
  // is set.
  if (std::exchange(menu.ChangingVehicle, false)) return GetOpenNextTrack() ? OnNext() : OnRetry();
  StartRaceAsync(_flow->Screens->SelectedTrack(), false, RaceAnalytics::SourceActivity).Forget();
}

// Asks for the same opponents, but PrepareRaceAsync grants them only if the vehicle is the same
// too.
void Self::OnRetry() {
  if (const auto& last = _flow->Menu.Result)
    StartRaceAsync(last->Result.Track, true, RaceAnalytics::SourceRetry).Forget();
}

void Self::OnNext() {
  if (const RaceTrackData* next = GetOpenNextTrack())
    StartRaceAsync(next, false, RaceAnalytics::SourceNext).Forget();
}

// Null without a result, behind the last track and before a locked one, so callers need a single
// test. IsTrackUnlocked may be handed a null track here.
const RaceTrackData* Self::GetOpenNextTrack() const {
  const auto& last = _flow->Menu.Result;
  const RaceTrackData* next = last ? _flow->Meeting->GetNextTrack(last->Result.Track) : nullptr;
  return _rewards.IsTrackUnlocked(_flow->Meeting, next) ? next : nullptr;
}

// --- the start ---

engine::Task<> Self::StartRaceAsync(const RaceTrackData* track, bool keepBotModels, std::string source) {
  // A copy, not _flow itself: it keeps this visit's state alive through the waits, even if _flow
  // has moved on by then.
  const Visit visit = _flow;
  if (visit->Menu.ChangingVehicle) co_return;
  // These refusals come before the menu is hidden and the phase changes, so the visit goes on and
  // he can choose again.
  if (!_rewards.IsTrackUnlocked(visit->Meeting, track)) co_return NotifyStartFailed();
  if (!_vehicles.IsAvailable(visit->Menu.Vehicle, track->Transport())) {
    ShowVehicles(visit->Menu.Result.has_value());
    co_return NotifyStartFailed();
  }
  IRaceHandler* handler = GetRaceHandler(track->Transport());
  if (!handler || !handler->CanStart()) co_return NotifyStartFailed();

  SetBusy(true);
  visit->Screens->HideMenu();
  _pause.Resume();
  _phase = Preparing;
  try {
    if (co_await PrepareRaceAsync(visit, handler, track, keepBotModels)) {
      BeginCountdown(source);
      // Busy is cleared only when the phase is already Countdown, so the menu's buttons do not
      // come alive in between.
      co_return SetBusy(false);
    }
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
  // If he has left meanwhile, RacesQuit would act on whatever came after this visit, and he needs
  // no message.
  if (visit->IsOver()) co_return;
  // There may be no session, as the choice of opponents or the route can fail before one is made.
  if (visit->Session) engine::log::Info("[Races] The start failed. {}", visit->Session->PreparationFailure());
  _links.miniGameMachine.RacesQuit();
  NotifyStartFailed();
}

engine::Task<bool> Self::PrepareRaceAsync(Visit visit, IRaceHandler* handler, const RaceTrackData* track,
                                          bool keepBotModels) {
  // Stays on when this method returns, whatever the outcome.
  _links.session.Player.GetHealthManager()->SetDamageProtection(true);
  RaceFlow::MenuState& menu = visit->Menu;
  // Keeps the former session alive after visit->Session is reset, so that it can still be disposed
  // of below.
  const std::shared_ptr<IRaceSession> previous = visit->Session;
  // A rematch needs a finished race on the very same track with the same vehicle model. A retry
  // after a change from model A to B therefore draws new opponents.
  const bool isRematch = keepBotModels && previous && previous->Result() && &previous->Track() == track &&
                         previous->PlayerVehicle()->Template() == menu.Vehicle;
  std::vector<UnitSettings*> bots =
      isRematch ? previous->BotModels() : _botSelector.TrySelect(menu.Vehicle, track->OpponentsCount());
  // No race is held without opponents: an empty selection fails the start.
  if (bots.empty()) co_return false;
  RaceRouteRef route = co_await _routeBuilder.BuildAsync(*track);
  // Must come before MakeRequest, which reads _flow and not this visit.
  if (visit->IsOver() || !route) co_return false;

  visit->Session.reset();
  // The old session goes before the request is made, since MakeRequest then looks whether the
  // player's car is still spawned.
  if (previous) previous->Dispose();
  RaceSessionRequest request = MakeRequest(*track);
  request.Route = std::move(route);
  request.BotModels = std::move(bots);
  // Read now, because the request is moved away in the next step.
  const npc::CarUnit* reused = request.ExistingPlayerVehicle.Get();
  // Stored in the visit before the wait, so the session can be reached if the visit ends or the
  // start fails meanwhile. The local copy keeps it alive until this method is done.
  const std::shared_ptr<IRaceSession> session = visit->Session = handler->CreateSession(std::move(request));
  if (!session) co_return false;
  session->OnFinishedEvent.Add(this, &Self::OnRaceFinishedEvent);
  if (visit->ArrivalVehicle) visit->ArrivalVehicle->Use(reused);
  if (!co_await session->PrepareAsync() || visit->IsOver()) co_return false;

  // Released only after a successful preparation, for until then he may still be sitting in the
  // old car.
  visit->Vehicle.reset();
  npc::CarUnit* leftBehind = menu.VehicleInstance.Get();
  // A car that is raced again is the session's own and must not be cleared away.
  if (leftBehind && leftBehind->IsSpawned() && leftBehind != session->PlayerVehicle()) {
    // One that he has rented waits for him beside the ring, but behind the finish it would be in the way.
    if (previous) _links.rent.TakeBack(*leftBehind->EnterableVehicle());
    if (!leftBehind->IsLent()) _links.session.ManualSpawner.ReleaseVehicle(leftBehind);
  }
  // Only now, as the old value was needed to find the car left behind.
  menu.VehicleInstance = session->PlayerVehicle();
  menu.Result.reset();
  co_return true;
}

// Not a mere getter: it may also bring the car he sits in to a halt. The callbacks capture the
// handler and the track by reference, so both must outlive the request.
RaceSessionRequest Self::MakeRequest(const RaceTrackData& track) {
  RaceSessionRequest request;
  request.Track = &track;
  request.PlayerModel = _flow->Menu.Vehicle;
  request.CancellationToken = _flow->Lifetime.Token();
  // Lets the session ask again later, after the waits. Meeting and model are copied, so a later
  // choice in the menu does not alter the question.
  request.CanStart = [this, meeting = _flow->Meeting, &track, model = request.PlayerModel] {
    return _rewards.IsTrackUnlocked(meeting, &track) && _vehicles.IsAvailable(model, track.Transport());
  };
  request.SetPlayerAirSlider = [this](float value) { SetAirSlider(value); };
  // Clears the volumes in three passes: rented cars, those of the meeting and those he has spawned
  // by hand. The car he is in is spared in each.
  request.ReleaseObstacles = [this](std::span<const core::SpawnVolume> volumes) {
    // A car that he has left on the grid, his or a rented one, would refuse him every start.
    auto isInTheWay = [&](const npc::CarUnit* car) {
      return car && car != GetCurrentCar() && RaceMeetingPopulation::Overlaps(*car, volumes);
    };
    for (npc::CarUnit* car : _links.session.Spawns.Car.Spawned()) {
      if (isInTheWay(car) && car->EnterableVehicle()) _links.rent.TakeBack(*car->EnterableVehicle());
    }
    if (_meetingsHandler) _meetingsHandler->ReleaseIn(volumes, GetCurrentCar());
    // Walks over a copy, so that releasing a vehicle cannot disturb the loop.
    for (auto& role : std::vector(_links.session.ManualSpawner.SpawnedVehicles())) {
      npc::CarUnit* car = role->GetConcreteUnit();
      if (isInTheWay(car)) _links.session.ManualSpawner.ReleaseVehicle(car);
    }
  };

  // The car that he sits in is raced if it is of the chosen model, and else stands still until he has left it.
  npc::CarUnit* car = _flow->Menu.VehicleInstance.Get();
  if (!car || !car->IsSpawned()) return request;
  // Sitting in a living car of model A and choosing A, he races that very car. If he chooses B or
  // the car is wrecked, the request carries no existing vehicle.
  if (!car->IsDead() && car->Template() == request.PlayerModel) {
    request.ExistingPlayerVehicle = car;
    _flow->Vehicle.reset();
  } else if (!_flow->Vehicle) {
    HoldVehicle(*car, false);
  }
  return request;
}

// Needs a prepared session and a chosen vehicle. The phase is set before the event is fired, so
// listeners already find Countdown.
void Self::BeginCountdown(const std::string& source) {
  RaceFlow& visit = *_flow;
  _analytics.Prepare(*visit.Meeting, visit.Session->Track(), *visit.Menu.Vehicle, source);
  visit.Countdown = RaceSessionRequest::CountdownDuration;
  _phase = Countdown;
  _links.events.FireRacePrepared();
  visit.Screens->ShowRace(visit.Session);
  // Rounded up, so 2.2 seconds left read as 3, and 0 appears only when the time is up.
  visit.Screens->SetCountdown(int(std::ceil(visit.Countdown)));
  visit.ExitScreen = _links.vehicleScreen;
  if (visit.ExitScreen) visit.ExitScreen->SetExitControlsVisible(false);
  visit.Input->AllowDriving();
  _pause.Activate();
}

// Null if no handler serves the transport; StartRaceAsync then reports a failed start.
IRaceHandler* Self::GetRaceHandler(RacingMeetingTransport transport) const {
  auto found = std::ranges::find(_raceHandlers, transport, &IRaceHandler::Transport);
  return found == _raceHandlers.end() ? nullptr : found->get();
}

void Self::NotifyStartFailed() {
  using core::Ln, core::WordIDs;
  _links.events.FireFailNotify(Ln::Get(WordIDs::races_start_failed_message) + " " +
                               Ln::Get(WordIDs::try_again_message));
}

}  // namespace minigames
