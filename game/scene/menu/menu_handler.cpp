#include "game/scene/menu/menu_handler.h"

#include "engine/anim/timeline.h"
#include "engine/audio/audio.h"
#include "engine/render/cameras/camera.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/loading/scene_provider.h"
#include "game/core/start/provider_container.h"
#include "game/core/time/time_scale_provider.h"
#include "game/passes/bp_provider.h"
#include "game/scene/objects/game_objects.h"
#include "game/services/adverts/adverts_main_menu_controller.h"
#include "game/services/adverts/break_pause_provider.h"
#include "game/services/analytics_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_popup_provider.h"
#include "game/skins/characters/skin_configuration.h"
#include "game/state/player_record/player_provider.h"
#include "game/story/tutorial/tutorial_handler.h"
#include "game/story/tutorial/tutorial_provider.h"
#include "game/ui/menu_screen.h"

namespace scene {

constexpr int kHiddenFrames = 3;

MenuHandlerAndroid::MenuHandlerAndroid() = default;
MenuHandlerAndroid::~MenuHandlerAndroid() = default;

void MenuHandlerAndroid::OnCreated() {
  _providers = core::ProviderContainer::Instance;
  if (!_providers) return;  // the scene alone, without the game
  core::ProviderContainer& p = *_providers;
  for (engine::Camera* camera : GameObjects::GetSceneObjects<engine::Camera>()) _cameras.emplace_back(camera);
  menuScreen->Init(*p.RegistrationProvider, *p.GameServicesProvider, *p.ConsentProvider, *p.MediaProvider,
                   *p.PlatformProvider, *p.EventMachine, *p.UniteShopProvider, *p.HamsterProvider,
                   p.BattlePassProvider, *p.DiscountOfferProvider, *p.SbpProvider);
  p.BreakPauseProvider->SetMode(services::BreakMode::Instant);
  _advertsController = std::make_unique<services::AdvertsMainMenuController>(*p.AdvertsProvider);
  _advertsController->AddListeners();
  menuScreen->AddListeners();
  menuScreen->OnPlayEvent.Add(this, &MenuHandlerAndroid::Play);
  p.TimeScaleProvider->OnPauseEvent.Add(this, &MenuHandlerAndroid::OnTimeScalePause);
  p.TimeScaleProvider->OnPlayEvent.Add(this, &MenuHandlerAndroid::OnTimeScalePlay);
  p.UniteShopProvider->OnShowEvent.Add(this, &MenuHandlerAndroid::OnShopShowed);
  p.UniteShopProvider->OnCloseEvent.Add(this, &MenuHandlerAndroid::OnShopClosed);
  p.PlayerProvider->OnSkinUpdatedEvent.Add(this, &MenuHandlerAndroid::SyncSkin);
}

void MenuHandlerAndroid::OnStarted() {
  if (_providers) StartCoroutine(FirstFrames());
}

engine::Routine MenuHandlerAndroid::FirstFrames() {
  _providers->AnalyticsProvider->LogEvent("main_menu");
  co_yield engine::Wait::Frame();
  _providers->TutorialProvider->RegisterHandler(
      &GetNode().AddComponent<story::TutorialHandler>());  // it has no steps
  StartAnimations();
  CreateOffers(this).Forget();
  SyncSkin();
  if (_providers->BattlePassProvider) _providers->BattlePassProvider->AutoShow("menu_autoshow");
  _providers->DiscountOfferPopupProvider->PopupMainOffer("menu_autoshow");
  while (_providers->SceneProvider->IsLoading()) co_yield engine::Wait::Frame();
  // The first picture of the world takes long: it is drawn behind the one that the loader has left.
  for (int i = 0; i < kHiddenFrames; ++i) co_yield engine::Wait::Frame();
  menuScreen->ShowWorld();
}

void MenuHandlerAndroid::OnDestroyed() {
  if (!_providers || !core::ProviderContainer::Instance) return;
  core::ProviderContainer& p = *_providers;
  p.TutorialProvider->UnregisterHandler(GetNode().GetComponent<story::TutorialHandler>());
  _advertsController->RemoveListeners();
  if (menuScreen) {
    menuScreen->RemoveListeners();
    menuScreen->OnPlayEvent.Remove(this, &MenuHandlerAndroid::Play);
  }
  p.TimeScaleProvider->OnPauseEvent.Remove(this, &MenuHandlerAndroid::OnTimeScalePause);
  p.TimeScaleProvider->OnPlayEvent.Remove(this, &MenuHandlerAndroid::OnTimeScalePlay);
  p.UniteShopProvider->OnShowEvent.Remove(this, &MenuHandlerAndroid::OnShopShowed);
  p.UniteShopProvider->OnCloseEvent.Remove(this, &MenuHandlerAndroid::OnShopClosed);
  p.PlayerProvider->OnSkinUpdatedEvent.Remove(this, &MenuHandlerAndroid::SyncSkin);
  DisposeOffers();
}

engine::Task<> MenuHandlerAndroid::CreateOffers(engine::Ref<MenuHandlerAndroid> self) {
  try {
    co_await self->_providers->UniteShopProvider->InitMainMenuOffers(*self->offersView);
    if (!self) co_return;
    self->_providers->UniteShopProvider->OnMainMenuOfferShowEvent.Add(self.Get(),
                                                                      &MenuHandlerAndroid::OnOfferShow);
    self->_providers->UniteShopProvider->OnMainMenuOfferHideEvent.Add(self.Get(),
                                                                      &MenuHandlerAndroid::OnOfferHide);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void MenuHandlerAndroid::DisposeOffers() {
  _providers->UniteShopProvider->OnMainMenuOfferShowEvent.Remove(this, &MenuHandlerAndroid::OnOfferShow);
  _providers->UniteShopProvider->OnMainMenuOfferHideEvent.Remove(this, &MenuHandlerAndroid::OnOfferHide);
  _providers->UniteShopProvider->DisposeMainMenuOffers();
}

void MenuHandlerAndroid::OnOfferShow() {
  if (!trackSource) return;
  _volume = trackSource->volume;
  trackSource->volume = 0;
}
void MenuHandlerAndroid::OnOfferHide() {
  if (trackSource) trackSource->volume = _volume;
}

void MenuHandlerAndroid::Play() {
  _providers->TimeScaleProvider->ForcePlay();
  if (trackSource) {
    _volume = trackSource->volume;
    trackSource->volume = 0;
  }
  if (headlineDirector) headlineDirector->Stop();
  for (auto& director : directors) {
    if (director) director->Stop();
  }
  engine::Ref<MenuHandlerAndroid> self(this);
  auto failed = [self](const std::exception_ptr&) {
    if (self) self->OnLoadingFailed();
  };
  if (!_providers->SceneProvider->LoadGameplay({}, failed)) RestoreMenu();
}

void MenuHandlerAndroid::OnLoadingFailed() { RestoreMenu(); }

void MenuHandlerAndroid::RestoreMenu() {
  menuScreen->AllowPlay();
  menuScreen->ShowWorld();  // the load may have stopped it half way
  if (trackSource) trackSource->volume = _volume;
  StartAnimations();
}

void MenuHandlerAndroid::StartAnimations() {
  for (auto& director : directors) {
    if (director) director->Play();
  }
  if (headlineDirector) headlineDirector->Play();
}

void MenuHandlerAndroid::OnTimeScalePause() {
  if (headlineDirector && !_isPopupOpened) headlineDirector->Pause();
}
void MenuHandlerAndroid::OnTimeScalePlay() {
  if (headlineDirector && !_isPopupOpened) headlineDirector->Play();
}

void MenuHandlerAndroid::OnShopShowed() {
  _isPopupOpened = true;
  if (headlineDirector) headlineDirector->Pause();
  menuScreen->GetNode().SetActive(false);
  GameObjects::SetStateGo(_cameras, false);
}
void MenuHandlerAndroid::OnShopClosed() {
  _isPopupOpened = false;
  menuScreen->GetNode().SetActive(true);
  GameObjects::SetStateGo(_cameras, true);
  if (headlineDirector) headlineDirector->Play();
}

void MenuHandlerAndroid::SyncSkin() { DressCharacter(this).Forget(); }

engine::Task<> MenuHandlerAndroid::DressCharacter(engine::Ref<MenuHandlerAndroid> self) {
  try {
    if (!self->skinConfiguration) co_return;
    co_await self->_providers->PlayerProvider->SyncToConfiguration(*self->skinConfiguration);
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

}  // namespace scene
