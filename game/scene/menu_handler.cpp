#include "game/scene/menu_handler.h"

#include "engine/anim/timeline.h"
#include "engine/audio/audio.h"
#include "engine/render/camera.h"
#include "game/core/provider_container.h"
#include "game/core/scene_provider.h"
#include "game/core/time_scale_provider.h"
#include "game/scene/game_objects.h"
#include "game/services/analytics_provider.h"
#include "game/shop/discount_offer_popup_provider.h"
#include "game/shop/unite_shop_provider.h"
#include "game/state/player_provider.h"
#include "game/ui/menu_screen.h"

namespace scene {

void MenuHandlerAndroid::OnCreated() {
  _providers = core::ProviderContainer::Instance;
  if (!_providers) return;  // the scene alone, without the game
  core::ProviderContainer& p = *_providers;
  for (engine::Camera* camera : GameObjects::GetSceneObjects<engine::Camera>()) _cameras.emplace_back(camera);
  menuScreen->Init(*p.RegistrationProvider, *p.GameServicesProvider, *p.ConsentProvider, *p.MediaProvider,
                   *p.PlatformProvider, *p.EventMachine, *p.UniteShopProvider, *p.HamsterProvider, p.BattlePassProvider,
                   *p.DiscountOfferProvider, *p.SbpProvider);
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
  _providers->AnalyticsProvider->LogMainMenu();
  co_yield engine::Wait::Frame();
  StartAnimations();
  SyncSkin();
  _providers->DiscountOfferPopupProvider->PopupMainOffer("menu_autoshow");
}

void MenuHandlerAndroid::OnDestroyed() {
  if (!_providers || !core::ProviderContainer::Instance) return;
  core::ProviderContainer& p = *_providers;
  if (menuScreen) {
    menuScreen->RemoveListeners();
    menuScreen->OnPlayEvent.Remove(this, &MenuHandlerAndroid::Play);
  }
  p.TimeScaleProvider->OnPauseEvent.Remove(this, &MenuHandlerAndroid::OnTimeScalePause);
  p.TimeScaleProvider->OnPlayEvent.Remove(this, &MenuHandlerAndroid::OnTimeScalePlay);
  p.UniteShopProvider->OnShowEvent.Remove(this, &MenuHandlerAndroid::OnShopShowed);
  p.UniteShopProvider->OnCloseEvent.Remove(this, &MenuHandlerAndroid::OnShopClosed);
  p.PlayerProvider->OnSkinUpdatedEvent.Remove(this, &MenuHandlerAndroid::SyncSkin);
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

// Not built yet: no character stands in the menu who could be dressed.
void MenuHandlerAndroid::SyncSkin() {}

}  // namespace scene
