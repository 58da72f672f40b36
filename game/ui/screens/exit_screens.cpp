#include "game/ui/screens/exit_screens.h"

#include "engine/scene/node.h"
#include "engine/ui/text/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/numbers.h"
#include "game/scene/payments/paycheck_handler.h"
#include "game/shop/catalogue/unite_shop_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/modes/player_machine.h"
#include "game/ui/animation/abstract_runnable.h"
#include "game/ui/widgets/amount_text_observers.h"

namespace ui {

using state::LeaveState;

HospitalScreen::HospitalScreen()
    : ExitScreen({"hospital", core::PaymentService::Hospital, &scene::PaycheckHandler::GetHospitalPrices,
                  &state::PlayerMachine::LeaveBed}) {}

PrisonScreen::PrisonScreen()
    : ExitScreen({"prison", core::PaymentService::Prison, &scene::PaycheckHandler::GetPrisonPrices,
                  &state::PlayerMachine::LeaveCage}) {}

void ExitScreen::Init(Links links) {
  _links.emplace(links);
  _moneyObservable->item = links.inventory.GetMoneyItem();
  _moneyObservable->Init(links.inventory);
  if (IsActive()) OnEnabled();
}

void ExitScreen::OnEnabled() {
  if (!_links) return;
  _listening.Add(_links->paycheck.OnDiscountAvailabilityChangedEvent,
                 [this](bool available) { _superpowerContainer->SetActive(available); });
  _moneyObservable->AddListeners();
  InitPrices();
  engine::ShowElement(*_window);
}

void ExitScreen::OnDisabled() {
  _listening.Clear();
  if (_moneyObservable) _moneyObservable->RemoveListeners();
  if (_priceColorRunnable) _priceColorRunnable->Stop();
}

void ExitScreen::InitPrices() {
  scene::Prices prices = (_links->paycheck.*_place.getPrices)();
  int money = _links->inventory.GetMoneyAmount();
  _price = prices.SimplePrice;
  _superpowerContainer->SetActive(prices.HasDiscount);
  _escapeContainer->SetActive(money < _price);
  _priceText->SetText(core::Number(_price));
  _priceColorRunnable->Stop();
  money < _price ? _priceColorRunnable->Run() : _priceColorRunnable->SetStartState();
  _links->eventMachine.FireImprisonment(_place.name, _price, money);
}

void ExitScreen::OnSuperpower() {
  _links->paycheck.ShowRewarded(Placement(), LeaveLater(LeaveState::SuperPower, OptionSuperpower));
}

void ExitScreen::OnPayment() {
  if (_links->inventory.GetMoneyAmount() < _price) {
    _links->eventMachine.FireNotEnoughMoney();
    return core::ProviderContainer::Instance->UniteShopProvider->ShowBalance(_place.name);
  }
  _links->paycheck.ShowInterstitial(Placement(), LeaveLater(LeaveState::Payment, OptionPayment));
}

void ExitScreen::OnEscape() {
  _links->paycheck.ShowInterstitial(Placement(), LeaveLater(LeaveState::Escape, OptionEscape));
}

std::function<void()> ExitScreen::LeaveLater(LeaveState way, const char* option) {
  return [self = engine::Ref(this), way, option] {
    // Of two presses before an advert has closed only the first lets him out, and pays.
    if (!self || !self->IsActive()) return;
    Links& links = *self->_links;
    if (way == LeaveState::Payment) {
      links.paycheck.DelayServicePaycheck(-self->_price, self->_place.service, core::PaymentType::Simple);
    }
    (links.playerMachine.*self->_place.leave)(way);
    links.eventMachine.FireExitOptionSelected(self->_place.name, option);
  };
}

}  // namespace ui
