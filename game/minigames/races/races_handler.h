/*
 * Each visit keeps its state in a shared RaceFlow, while the handler holds the phase and the
 * services. The menu calls back through MenuActions; the chosen track and vehicle go to
 * StartRaceAsync, which sets the phase to Preparing, has PrepareRaceAsync make an IRaceSession and
 * then opens the countdown. A retry or the next track takes the same path again within the same
 * visit. Since a visit may end during a wait, the start's coroutines hold their own Visit and ask
 * it whether it is over before they go on.
 */
#pragma once
// Runs a visit to a race meeting, from the moment the races state is entered until it is left: the menu, the start, the
// countdown, the race and its results. Every way out goes through MiniGameMachine::RacesQuit.

#include <memory>

#include "game/core/screens/subscriptions.h"
#include "game/minigames/races/ai/races_participants_config.h"
#include "game/minigames/races/meetings/races_meetings_handler.h"
#include "game/minigames/races/race_vehicles.h"
#include "game/minigames/races/races_interactions.h"
#include "game/minigames/races/rewards/race_analytics.h"
#include "game/minigames/races/rewards/race_rewards_service.h"
#include "game/minigames/races/session/i_race_session.h"
#include "game/minigames/races/session/race_pause_controller.h"
#include "game/minigames/races/tracks/race_route_builder.h"
#include "game/scene/objects/pausable.h"
#include "game/scene/objects/updatable.h"

namespace map {
class MiniMapModule;
}  // namespace map
namespace scene {
class GamePlayScenarioHandler;
}  // namespace scene
namespace shop {
class RentProvider;
}  // namespace shop
namespace vehicles {
class VehicleScreen;
}  // namespace vehicles

namespace minigames {

class RacesUIController;
struct RaceFlow;
struct RaceMenuActions;

// Decides which buttons count: those of the menu work in Preview and Results, Leave in Countdown
// and Racing. During Preparing just Close and Pause are heard.
ENGINE_ENUM(RaceSessionPhase, Idle, Preview, Preparing, Countdown, Racing, Finishing, Results, Exiting);

class RacesHandler : public engine::Tracked, public scene::IUpdatable, public scene::IPausable {
 public:
  // The handler keeps a copy, but mostly of references, so the services behind them must outlive
  // it.
  struct Links {
    RaceSessionServices session;
    MiniGameMachine& miniGameMachine;
    core::TimeScaleProvider& timeScale;
    scene::IApplicationEventsProvider& application;
    state::EventMachine& events;
    state::SaveMachine& saveMachine;
    state::InventoryMachine& inventory;
    state::InventoryMapperProvider& inventoryMapper;
    scene::PaycheckHandler& paycheck;
    shop::GiftsProvider& gifts;
    skins::SkinCoinRewards* skinCoins;
    map::MiniMapModule* miniMap;
    engine::Ref<vehicles::VehicleScreen> vehicleScreen;
    shop::RentProvider& rent;
  };

  RacesHandler(const RacesSettings& settings, const RacesBindings& bindings, const Links& links);
  ~RacesHandler() override;

  void InitializeInteractions(core::ProviderContainer& providers, ui::SmartphoneModule& phone,
                              shop::GiftsController& gifts, scene::GamePlayScenarioHandler& scenarios);
  engine::Task<> StartingAsync();
  void UpdateFrame() override;
  void Dispose();

  void Pause() override { _pause.Pause(); }
  void Resume() override { _pause.Resume(); }
  bool IsPaused() const override { return _isPaused; }

  RaceSessionPhase Phase() const { return _phase; }
  IRaceSession* Session() const;  // of this visit, or null
  RaceRewardsService& Rewards() { return _rewards; }

 private:
  using Visit = std::shared_ptr<RaceFlow>;

  // --- races_handler.cpp: the visit ---
  void OnRaceEntered();
  void OpenMeeting(const Visit& visit);
  void PrepareNearMeeting();
  // Static, with the handler passed as a Ref: the parameter lives in the coroutine's frame, where
  // a plain this could dangle after a suspension.
  static engine::Task<> BuildRoutes(engine::Ref<RacesHandler> self, const RaceMeetingData* meeting);
  void OnRaceExited();
  void UpdatePause(const Visit& visit);
  void SetPauseInput(bool blocked);
  void UpdateCountdown(const Visit& visit, float deltaTime);
  void OnRaceFinishedEvent();
  void OnPlayerVehicleExited();
  void QuitRace(const char* reason);
  void LoseRace(const char* reason, core::WordIDs why);
  void QuitOnError(const std::function<void()>& work);
  npc::CarUnit* GetCurrentCar() const;
  void HoldVehicle(npc::CarUnit& car, bool restoreMotion);
  void SetAirSlider(float value);

  // --- races_handler_menu.cpp: the menu's buttons and the start ---
  RaceMenuActions MenuActions();
  bool CanBrowse() const;
  void SetBusy(bool busy);
  void ShowVehicles(bool fromResults);
  void ShowResults();
  void OnVehicleSelected(core::UnitSettings* model);
  void OnVehicleBack();
  void OnConfirmVehicle();
  void OnRetry();
  void OnNext();
  const RaceTrackData* GetOpenNextTrack() const;
  void RememberVehicle(const core::UnitSettings& model);
  // The source is taken by value because the callers use Forget and do not wait: a reference to
  // their temporary string would not survive the first suspension.
  engine::Task<> StartRaceAsync(const RaceTrackData* track, bool keepBotModels, std::string source);
  // False means both "failed" and "the visit ended meanwhile", so the caller has to ask IsOver
  // before it reports a failure.
  engine::Task<bool> PrepareRaceAsync(Visit visit, IRaceHandler* handler, const RaceTrackData* track,
                                      bool keepBotModels);
  RaceSessionRequest MakeRequest(const RaceTrackData& track);
  void BeginCountdown(const std::string& source);
  IRaceHandler* GetRaceHandler(RacingMeetingTransport transport) const;
  void NotifyStartFailed();

  const RacesSettings& _settings;
  const std::vector<RacingMeetingView> _meetingViews;
  const Links _links;
  // Stands before _interactions, whose guards refer to a gate: members are destroyed in reverse
  // order, so the gate goes after them.
  RaceInteractionGate _interactionGate;
  RaceAnalytics _analytics;
  RaceRouteBuilder _routeBuilder;
  RacePauseController _pause;
  RaceRewardsService _rewards;
  RaceVehicles _vehicles;
  RaceBotVehicleSelector _botSelector;
  std::vector<std::unique_ptr<IRaceHandler>> _raceHandlers;
  std::optional<RacesInteractions> _interactions;
  std::unique_ptr<RacesMeetingsHandler> _meetingsHandler;
  const RaceMeetingData* _nearMeeting = nullptr;  // whose courses are found, or being looked for
  // The menu's methods dereference it untested. CanBrowse relies on the rule that Preview and
  // Results occur only with a visit set.
  Visit _flow;
  std::vector<Visit> _ended;  // until the next frame: a visit may end from within its own buttons and gates
  engine::CancellationSource _lifetime;
  core::Subscriptions _listening;
  RaceSessionPhase _phase = RaceSessionPhase::Idle;
  bool _isPaused = false;
};

}  // namespace minigames
