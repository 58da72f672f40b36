/*
 * Connects the views of the gameplay screen to the player, inventory, missions, shop and events,
 * and hides the whole screen while a race is prepared. Init must come first, since it creates the
 * presenters that AddListeners and RemoveListeners use without asking; those two then go in pairs,
 * and Dispose ends the presenters. The race's listeners are held apart from the others, so that
 * Dispose can drop them and bring the screen back by itself. Hiding works through the root's
 * CanvasGroup, whose former values a HiddenPresentation keeps.
 */
#include "game/ui/hud/game_play_screen.h"

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "game/passes/sbp_provider.h"
#include "game/player/hud/busy_hands.h"
#include "game/player/hud/player_damage_screen_gfx.h"
#include "game/player/hud/player_immortal_controller.h"
#include "game/player/player_handler.h"
#include "game/profile/cards/meme_widget.h"
#include "game/profile/leveling/profile_leveling_rewards_button_presenter.h"
#include "game/profile/leveling/profile_leveling_rewards_button_view.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/shop/offers/discount_offer_provider.h"
#include "game/shop/rent/hud/rent_gameplay_screen.h"
#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/story/missions/widget/target_controller.h"
#include "game/ui/hud/hit_sides.h"
#include "game/ui/hud/locked_feature_keys.h"
#include "game/ui/hud/low_health.h"
#include "game/ui/hud/status_views.h"
#include "game/ui/widgets/amount_text_observers.h"
#include "game/ui/widgets/animated_slider.h"

namespace ui {

// Saves the group's values while it overwrites them, so that Dispose can put back exactly what was
// there. The nodes stay active; they are only unseen and untouchable. A group added here remains
// on the root afterwards.
GamePlayScreen::HiddenPresentation::HiddenPresentation(engine::Node& root) {
  auto* found = root.GetComponent<engine::CanvasGroup>();
  _group = found ? found : &root.AddComponent<engine::CanvasGroup>();
  _alpha = std::exchange(_group->alpha, 0);
  _blocksRaycasts = std::exchange(_group->blocksTouches, false);
  _interactable = _group->interactable;
  _enabled = _group->IsEnabled();
  // Its former state is saved above, because a group that was switched off has to be on for the
  // hiding to work.
  _group->SetEnabled(true);
  _group->SetInteractable(false);
}

void GamePlayScreen::HiddenPresentation::Dispose() {
  // Clear at the end makes a second Dispose do nothing, so the screen and a holder of the shared
  // pointer may both call it.
  if (!_group) return;
  _group->alpha = _alpha;
  _group->blocksTouches = _blocksRaycasts;
  _group->SetInteractable(_interactable);
  _group->SetEnabled(_enabled);
  _group.Clear();
}

// Defined here, where the presenters' types are complete, as deleting them through a unique_ptr
// requires.
GamePlayScreen::GamePlayScreen() = default;
GamePlayScreen::~GamePlayScreen() = default;

void GamePlayScreen::Init(const Links& links) {
  _airBar->Init(links.mapLimiter);
  _playerImmortalController = std::make_unique<player::PlayerImmortalController>(
      links.immortality, *_healthContainer, *_immortalContainer, *_immortalSlider);
  _shopProvider = &links.shop;
  _eventMachine = &links.eventMachine;

  _root->AddComponent<LockedFeatureKeys>(links.levels, links.eventMachine);
  // FeatureDock gives its nodes these names, so a rename there must be repeated here. All three
  // must exist below the root by now.
  for (const char* windows : {"Features", "Callers", "SkinCoins"})
    _root->FindBelow(windows)->AddComponent<player::BusyHands>(links.playerHandler);
  GetNode().GetFirstBelow<PlayerPointOfInterestView>(true)->Init(links.sights);
  _playerHealthView->Init(links.playerHandler);
  _vehicleHealthView->Init(links.playerMachine, links.playerHandler);
  _vehicleNitroView->Init(links.playerMachine, links.playerHandler);
  _damageGfx->Init(*links.playerHandler.GetHealthManager());
  _hitSides->Init(links.playerHandler, links.playerMachine);
  _lowHealth->Init(*links.playerHandler.GetHealthManager(), links.eventMachine,
                   *_healthContainer->Find("Badge"));
  _moneyObserver->item = links.inventory.GetMoneyItem();
  _moneyObserver->Init(links.inventory);
  _tokenObserver->item = links.inventory.GetTokenItem();
  _tokenObserver->Init(links.inventory);
  _targetController->Init(links.missions, links.navigator, links.eventMachine, links.playerMachine);
  // Card hints and rents are optional: without their links nothing is built, and the listener
  // methods test the pointers before they use them.
  if (links.cardHints) {
    _cardHint = profile::MemeWidget::Make().Build(StatusColumn()).Require<profile::MemeWidget>();
    _cardHint->Init(*links.cardHints);
  }
  if (links.rent && links.rentOffers) {
    _rents = std::make_unique<shop::RentGameplayScreenPresenter>(
        *links.rent, *links.rentOffers, shop::RentGameplayScreenView::Build(GetNode()), links.playerHandler);
  }

  _shopCounter = links.counters.CreatePrefixCounter(*_shopCounterWidget, "Shop");
  _discountGiftsButtonPresenter = links.discounts.CreateGiftsButtonPresenter(*_discountGiftsButton);
  _discountShopButtonPresenter = links.discounts.CreateShopButtonPresenter(*_discountShopButton);
  engine::Node& levelButton = *_root->FindBelow("ProfileLevel");
  _levelButtonPresenter = std::make_unique<profile::ProfileLevelingRewardsButtonPresenter>(
      links.levels, profile::ProfileLevelingRewardsButtonView::Build(levelButton), links.eventMachine);
  levelButton.SetActive(true);
  _sbpEntryButtonPresenter = links.starterPass.CreateEntryButtonPresenter(*_sbpEntryButtonView);
}

void GamePlayScreen::AddListeners() {
  for (StatusView* view : GetNode().GetBelow<StatusView>(true)) view->AddListeners();
  _damageGfx->Subscribe();
  _hitSides->AddListeners();
  _lowHealth->AddListeners();
  _moneyObserver->AddListeners();
  _tokenObserver->AddListeners();
  _targetController->AddListeners();
  _levelButtonPresenter->AddListeners();
  _playerImmortalController->AddListeners();
  if (_rents) _rents->AddListeners();
  if (_cardHint) _cardHint->AddListeners();
  _listening.Add(_pauseButton->OnClick,
                 [this] { _eventMachine->FireSettingsShow(state::SettingsShowContext::Gameplay); });
  _shopButton->GetNode().SetActive(true);
  _listening.Add(_shopButton->OnClick, [this] { _shopProvider->Show("game_screen"); });

  _listeningToRaces.Add(_eventMachine->OnRacePrepared, [this] { AcquireHiddenPresentation(); });
  _listeningToRaces.Add(_eventMachine->OnRacesExited, this, &GamePlayScreen::ShowAgain);
  // A race prepared before this call sent its event when nobody here listened, so the state is
  // asked for as well.
  if (_eventMachine->HasPreparedRace()) AcquireHiddenPresentation();
}

// The race part goes first and also ends a hiding in progress, so a screen that stops listening
// during a race is not left invisible.
void GamePlayScreen::RemoveListeners() {
  RemoveRaceListeners();
  for (StatusView* view : GetNode().GetBelow<StatusView>(true)) view->RemoveListeners();
  _damageGfx->Unsubscribe();
  _hitSides->RemoveListeners();
  _lowHealth->RemoveListeners();
  _moneyObserver->RemoveListeners();
  _tokenObserver->RemoveListeners();
  _targetController->RemoveListeners();
  _levelButtonPresenter->RemoveListeners();
  _playerImmortalController->RemoveListeners();
  if (_rents) _rents->RemoveListeners();
  if (_cardHint) _cardHint->RemoveListeners();
  _listening.Clear();
}

void GamePlayScreen::Starting() { _playerHealthView->Starting(); }

void GamePlayScreen::Dispose() {
  RemoveRaceListeners();
  if (_rents) _rents->Dispose();
  // The presenters are tested because they are still empty if Init has not run.
  if (_shopCounter) _shopCounter->Dispose();
  for (auto* presenter :
       {&_discountGiftsButtonPresenter, &_discountShopButtonPresenter, &_sbpEntryButtonPresenter}) {
    if (*presenter) (*presenter)->Dispose();
  }
}

void GamePlayScreen::RecoverTargetState() { _targetController->RecoverState(); }

engine::Node& GamePlayScreen::StatusColumn() const { return *_radarSlot->Parent(); }

void GamePlayScreen::OnEnabled() {
  // The node can be enabled before Init has run. This controller is created there, so its absence
  // tells that the views have no player yet either.
  if (!_playerImmortalController) return;
  _playerImmortalController->OnEnable();
  _playerHealthView->Starting();  // health can be set without an event, as by loading
}

// The earlier hiding has to be undone first. With alpha 1, the first one saves 1 and sets 0; a
// second on top of it would save 0 as the former value, and its Dispose would leave the screen
// invisible.
std::shared_ptr<GamePlayScreen::HiddenPresentation> GamePlayScreen::AcquireHiddenPresentation() {
  ShowAgain();
  return _hiddenPresentation = std::make_shared<HiddenPresentation>(*_root);
}

void GamePlayScreen::ShowAgain() {
  // The member is emptied before Dispose is called, so calling this again, or with nothing hidden,
  // has no effect.
  if (auto hidden = std::exchange(_hiddenPresentation, nullptr)) hidden->Dispose();
}

void GamePlayScreen::RemoveRaceListeners() {
  // The listeners go before the screen returns, so no later race event can hide it again.
  _listeningToRaces.Clear();
  ShowAgain();
}

}  // namespace ui
