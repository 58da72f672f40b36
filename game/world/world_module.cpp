/*
 * Keeps the city streamed in around the camera by feeding an explorer the camera's position,
 * direction and time each frame. The module and the explorer share one traverse object, so a
 * quality switch made here also changes what the explorer walks. Init has to run before
 * AddListeners, because subscriptions are skipped for sources that are still null. Preload, Settle
 * and the cleanups are coroutines that can outlive the module, so they check a Ref or work on
 * local copies after suspending.
 */
#include "game/world/world_module.h"

#include "engine/app/application.h"
#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/device/memory_observer_provider.h"
#include "game/core/loading/loading_priority_provider.h"
#include "game/core/settings/adaptive_quality_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/player/player_handler.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/objects/runtime_pool_cleanup.h"
#include "game/scene/objects/scene_object.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/modes/player_machine.h"
#include "game/world/city/pieces/city_view.h"
#include "game/world/streaming/city_cells.h"
#include "game/world/streaming/world_explorer.h"

namespace world {

using engine::Ref;
using engine::Task;
using engine::TheClock;

constexpr float kGroundAhead = 350;  // metres: about as far as a preload reaches

WorldModule::WorldModule(CityView* view, const WorldSettings* settings) : _view(view) {
  const WorldSettings defaults;
  if (!settings) settings = &defaults;
  // Owned jointly with the explorer created next; SetMinimalSiblings later switches this same
  // instance.
  _traverse = std::make_shared<WorldTraverse>(settings->worldTraverseNormalQuality,
                                              settings->worldTraverseLowQuality);
  _explorer = std::make_shared<WorldExplorer>(
      _traverse, view ? MapOf(view->GetCity(), *settings) : WorldMap(),
      view ? CityCellContent(*view) : nullptr, settings->preloadingExpiration);
}

// Settle holds its own shared pointer to the explorer, so dropping the module's pointer may not
// end it. Stop is therefore called explicitly.
WorldModule::~WorldModule() { _explorer->Stop(); }

void WorldModule::Init(player::PlayerHandler* playerHandler, state::PlayerMachine& playerMachine,
                       core::ProviderContainer& services) {
  _playerHandler = playerHandler;
  _playerMachine = playerMachine;
  _services = services;
  // Set before the quality check below, since SetMinimalSiblings activates cells at once and does
  // nothing without a camera.
  _camera = playerHandler ? playerHandler->GetCameraTransform() : nullptr;
  _explorer->SetOptimization(services.LoadingPriorityProvider->IsFastMode());
  if (services.MemoryObserverProvider->IsLowMemory() || services.AdaptiveQualityProvider->IsLowQuality()) {
    SetMinimalSiblings();
  }
}

// The single list of event and handler pairs, used for both adding and removing, so the two cannot
// drift apart. A new subscription belongs here.
template <class Use>
void WorldModule::ForEachSubscription(Use use) {
  if (_playerHandler) use(_playerHandler->OnPlayerTeleportedEvent, &WorldModule::OnPlayerTeleported);
  auto useState = [&](auto& pausable) {
    use(pausable.OnPauseEvent, &WorldModule::OnPlayerMenuOpened<state::PlayerPauseType>);
    use(pausable.OnUnPauseEvent, &WorldModule::OnPlayerMenuClosed);
    // Leaving a state counts as closing its menu, as the state may be left while still paused.
    use(pausable.OnExitStateEvent, &WorldModule::OnPlayerMenuClosed);
  };
  if (_playerMachine) {
    useState(_playerMachine->ExplorationState);
    useState(_playerMachine->PrisonState);
    useState(_playerMachine->HospitalState);
  }
  if (!_services) return;
  use(_services->MemoryObserverProvider->OnLowMemoryEvent, &WorldModule::SetMinimalSiblings);
  use(_services->AdaptiveQualityProvider->OnAdaptiveQualityProfileChanged,
      &WorldModule::OnAdaptiveQualityProfileChanged);
  use(_services->LoadingPriorityProvider->OnFastModeEvent, &WorldModule::OnFastModeEvent);
  use(_services->LoadingPriorityProvider->OnPerformantModeEvent, &WorldModule::OnPerformantModeEvent);
}

void WorldModule::AddListeners() {
  _stopped = false;
  ForEachSubscription([this](auto& event, auto handler) { event.Add(this, handler); });
}

void WorldModule::RemoveListeners() {
  // Set first, so a cleanup still in progress sees its condition turn false and UpdateFrame does
  // no more work.
  _stopped = true;
  _explorer->Stop();
  ForEachSubscription([this](auto& event, auto handler) { event.Remove(this, handler); });
}

void WorldModule::OnFastModeEvent() { _explorer->SetOptimization(true); }
void WorldModule::OnPerformantModeEvent() { _explorer->SetOptimization(false); }

void WorldModule::OnAdaptiveQualityProfileChanged(const core::QualityProfile& profile) {
  // Only the step down is handled: a profile without lowQuality leaves the traverse as it is.
  if (profile.lowQuality) SetMinimalSiblings();
}

void WorldModule::SetMinimalSiblings() {
  // Low memory and low quality can both be reported, and repeatedly; after the first switch the
  // rest end here.
  if (_traverse->IsLowQuality()) return;
  _traverse->SwitchToLowQuality();
  ActivateCells();
}

// --- each frame --------------------------------------------------------------------------------------------------

void WorldModule::UpdateFrame() {
  if (_stopped) return;
  scene::RuntimePoolCleanup::ObserveIdle(false);
  bool isOpen = IsPausedMenuOpen();
  // Acts only on the change from closed to open. With closed, open, open over three frames, the
  // cleanup is requested once, in the second.
  if (isOpen && !_menuWasOpen) CleanupInMenu([this] { return IsPausedMenuOpen(); });
  _menuWasOpen = isOpen;
  ActivateCells();
  if (!_view || !_playerHandler) return;
  // In the cell and the ward his body still lies where he fell, far from what he sees.
  bool isConfined = _playerMachine->PrisonState.IsActive() || _playerMachine->HospitalState.IsActive();
  _view->SetFocus(isConfined ? _camera.Get() : _playerHandler->GetMovingTransform());
}

void WorldModule::ActivateCells() {
  if (_camera) _explorer->ActivateCells(_camera->Position(), _camera->Forward(), TheClock().Time());
}

bool WorldModule::IsAdvertPaused() const { return _services && _services->AdvertsProvider->IsPaused(); }

bool WorldModule::IsPausedMenuOpen() const {
  // An advert pause overrides everything below, so even an open player menu does not count while
  // an advert is paused on.
  if (!_services || IsAdvertPaused()) return false;
  return _playerMenuOpen || _services->SettingsProvider->IsPaused() || _services->ShopProvider->IsPaused() ||
         (_services->TimeScaleProvider->Paused() && TheClock().TimeScale() == 0);
}

// --- for others --------------------------------------------------------------------------------------------------

Task<> WorldModule::Preload(Vec3 position) {
  // Taken before the first suspension, so that the module's survival can be tested after the
  // await.
  Ref<WorldModule> self(this);
  OnPreloadStartedEvent();
  std::exception_ptr failure;
  try {
    // The explorer asks for one cell after the other; the workers may as well make their ground side by side.
    SolidsHold ahead;
    // The hold lives in the try block, so it lasts until all the work has finished or thrown.
    // Height is dropped; only x and z matter here.
    if (_view) ahead = _view->Solids().Hold(Area::Around({position.x, position.z}, {}).Grown(kGroundAhead));
    std::vector<Task<>> work{_explorer->Preload(position)};
    if (_view) work.push_back(_view->Prepare(position));
    for (const auto& preloader : _preloaders) {
      if (preloader) work.push_back(preloader->Preload(position));
    }
    co_await engine::WhenAll(std::move(work));
  } catch (...) {
    // Kept rather than rethrown at once, so the finished event is raised on failure too and each
    // started event gets its counterpart while the module lives.
    failure = std::current_exception();
  }
  if (self) OnPreloadFinishedEvent();
  if (failure) std::rethrow_exception(failure);
}

Task<> WorldModule::Settle(engine::CancellationToken token) {
  // From here on only these copies and the token are used, so the wait does not depend on the
  // module still existing.
  std::shared_ptr<WorldExplorer> explorer = _explorer;
  Ref<engine::Node> camera = _camera;
  while (explorer->IsBusy() && !token.IsCancelled()) co_await engine::NextFrame();
  if (token.IsCancelled() || !camera) co_return;
  try {
    // Cancellation during this call ends Settle quietly, just as it does during the wait above;
    // other exceptions reach the caller.
    co_await explorer->ActivateCellsNow(camera->Position(), camera->Forward(), TheClock().Time(), token);
  } catch (const engine::Cancelled&) {
  }
}

Task<> WorldModule::CleanupWhileCovered(Vec3 position, std::function<bool()> isCovered) {
  try {
    // The condition tests self first, so isCovered, which may capture the module itself, is not
    // called once the module is gone.
    co_await _explorer->CleanupWhileCovered(position, [self = Ref<WorldModule>(this), isCovered] {
      return self && !self->_stopped && isCovered();
    });
  } catch (...) {
    engine::LogError("the world's cleanup", std::current_exception());
  }
}

void WorldModule::CleanupInMenu(std::function<bool()> isMenuOpen) {
  // One menu cleanup at a time: if the menu is closed and reopened while one is running, the
  // second request is dropped.
  if (_stopped || _menuCleanupRunning) return;
  _menuCleanupRunning = true;
  RunMenuCleanup(std::move(isMenuOpen)).Then([self = Ref<WorldModule>(this)] {
    if (self) self->_menuCleanupRunning = false;
  });
}

Task<> WorldModule::RunMenuCleanup(std::function<bool()> isMenuOpen) {
  Ref<WorldModule> self(this);
  co_await engine::NextFrame();
  co_await engine::NextFrame();
  // Two frames have passed, so everything is checked again, self before any member. A menu that
  // was closed at once costs no cleanup.
  if (!self || _stopped || !_playerHandler || !isMenuOpen() || !engine::TheApplication().HasFocus())
    co_return;
  // Focus, menu and advert are asked again whenever the explorer evaluates the condition, not just
  // at the start.
  co_await CleanupWhileCovered(_playerHandler->GetMovingTransform()->Position(), [this, isMenuOpen] {
    return isMenuOpen() && engine::TheApplication().HasFocus() && !IsAdvertPaused();
  });
}

// Creation and Init are separate steps. The machine and the container are dereferenced and must
// exist by Init, while the player handler is passed as a pointer and may be null.
static const scene::SceneObject<WorldModule> row(
    "WorldModule",
    [](scene::GamePlayHandler& game) {
      return std::make_unique<WorldModule>(scene::GameObjects::GetSceneObject<CityView>(),
                                           game.Data->worldSettings);
    },
    [](scene::GamePlayHandler& game, WorldModule& self) {
      self.Init(game.PlayerHandler, *game.PlayerMachine, *game.ProviderContainer);
    },
    &scene::GamePlayHandler::WorldModule);

}  // namespace world
