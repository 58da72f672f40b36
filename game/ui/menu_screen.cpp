#include "game/ui/menu_screen.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/node.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/device/consent_provider.h"
#include "game/core/device/game_services_provider.h"
#include "game/core/device/media_provider.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/text/ln.h"
#include "game/core/time/registration_provider.h"
#include "game/passes/bp_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/profile/hamster_provider.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"

namespace ui {

constexpr float kPictureFade = 0.7f;  // s

void MenuScreen::Init(core::RegistrationProvider& registrationProvider,
                      core::GameServicesProvider& gameServicesProvider,
                      core::ConsentProvider& consentProvider, core::MediaProvider& mediaProvider,
                      core::PlatformProvider&, state::EventMachine& eventMachine,
                      shop::UniteShopProvider& uniteShopProvider, profile::HamsterProvider& hamsterProvider,
                      passes::BpProvider* bpProvider, shop::DiscountOfferProvider& discountOfferProvider,
                      passes::SbpProvider& sbpProvider) {
  _registrationProvider = &registrationProvider;
  _gameServicesProvider = &gameServicesProvider;
  _consentProvider = &consentProvider;
  _mediaProvider = &mediaProvider;
  _eventMachine = &eventMachine;
  _uniteShopProvider = &uniteShopProvider;
  for (auto& item : noiseItems) {
    if (item) item->SetActive(registrationProvider.GetSessions() > 1);
  }
  privacyButton->GetNode().SetActive(consentProvider.HasPrivacyPolicy());
  youtubeButton->GetNode().SetActive(mediaProvider.HasYoutube());
  discordButton->GetNode().SetActive(mediaProvider.HasDiscord());
  telegramButton->GetNode().SetActive(mediaProvider.HasTelegram());
  disclaimer->SetText(core::Ln::Get(mediaProvider.GetDisclaimer()));
  _hamsterButtonPresenter = hamsterProvider.CreateButton(*hamsterButtonView);
  if (bpProvider) {
    _bpEntryButtonPresenter = bpProvider->CreateEntryButtonPresenter(*battlePassEntryButton);
    _dailyQuestEntryButtonPresenter = bpProvider->CreateQuestEntryButtonPresenter(*dailyQuestEntryButton);
  } else {
    battlePassEntryButton->SetActive(false);
    dailyQuestEntryButton->SetActive(false);
  }
  _sbpEntryButtonPresenter = sbpProvider.CreateEntryButtonPresenter(*sbpEntryButton);
  _sbpDqEntryButtonPresenter = sbpProvider.CreateQuestEntryButtonPresenter(*sbpDqEntryButton);
  _discountGiftsButtonPresenter = discountOfferProvider.CreateGiftsButtonPresenter(*discountGiftsButton);
  _discountShopButtonPresenter = discountOfferProvider.CreateShopButtonPresenter(*discountShopButtonView);
}

void MenuScreen::AddListeners() {
  playButton->OnClick.Add(this, &MenuScreen::Play);
  shopButton->OnClick.Add(this, &MenuScreen::ShowShop);
  settingsButton->OnClick.Add(this, &MenuScreen::ShowSettings);
  rightsButton->OnClick.Add(this, &MenuScreen::ShowRights);
  privacyButton->OnClick.Add(this, &MenuScreen::ShowPrivacy);
}

void MenuScreen::RemoveListeners() {
  for (ButtonPresenterPtr* presenter :
       {&_hamsterButtonPresenter, &_bpEntryButtonPresenter, &_dailyQuestEntryButtonPresenter,
        &_discountGiftsButtonPresenter, &_discountShopButtonPresenter, &_sbpEntryButtonPresenter,
        &_sbpDqEntryButtonPresenter}) {
    if (*presenter) (*presenter)->Dispose();
    presenter->reset();
  }
  if (!playButton) return;  // the screen went first
  playButton->OnClick.Remove(this, &MenuScreen::Play);
  shopButton->OnClick.Remove(this, &MenuScreen::ShowShop);
  settingsButton->OnClick.Remove(this, &MenuScreen::ShowSettings);
  rightsButton->OnClick.Remove(this, &MenuScreen::ShowRights);
  privacyButton->OnClick.Remove(this, &MenuScreen::ShowPrivacy);
}

void MenuScreen::ShowWorld() {
  if (!picture->GetNode().IsActiveSelf()) return;
  engine::TweenAlpha(*picture, 0,
                     {.duration = kPictureFade, .unscaled = true, .onComplete = [picture = picture] {
                        if (picture) picture->GetNode().SetActive(false);
                      }});
}

void MenuScreen::Play() {
  if (_playOnce) return;
  _playOnce = true;
  OnPlayEvent();
  _eventMachine->FireButtonClick(BtnPlay);
}

void MenuScreen::ShowShop() { _uniteShopProvider->Show("main_menu"); }

void MenuScreen::ShowSettings() {
  _eventMachine->FireSettingsShow(state::SettingsShowContext::MainMenu);
  _eventMachine->FireButtonClick(BtnSettings);
}

void MenuScreen::OnUpdate() {
  if (rightsHoldersPage->IsActive() && engine::TheInput().WentDown("Menu"))
    rightsHoldersPage->SetActive(false);
  if (engine::TheInput().WentDown("Confirm") && core::IsUncovered(playButton->GetNode())) Play();
}

void MenuScreen::ShowRights() { rightsHoldersPage->SetActive(true); }
void MenuScreen::ShowPrivacy() { _consentProvider->OpenPrivacyPolicy(); }

void MenuScreen::ShowLeaders() {
  _gameServicesProvider->ShowLeaderboards();
  _eventMachine->FireButtonClick(BtnLeaderBoard);
}
void MenuScreen::ShowAchievements() {
  _gameServicesProvider->ShowAchievements();
  _eventMachine->FireButtonClick(BtnAchievements);
}

void MenuScreen::OpenURL(const std::string& url) { _mediaProvider->OpenURL(url); }
void MenuScreen::Youtube() { _mediaProvider->OpenYoutube(); }
void MenuScreen::Discord() { _mediaProvider->OpenDiscord(); }
void MenuScreen::Telegram() { _mediaProvider->OpenTelegram(); }

}  // namespace ui
