#include "game/scene/payments/paycheck_handler.h"

#include <fmt/core.h>

#include "engine/ui/ui.h"
#include "game/core/screens/pieces/flights.h"
#include "game/core/start/provider_container.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/first_minutes.h"
#include "game/scene/gameplay/game_manager_data.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/scene/payments/paycheck_manager_data.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/shop/catalogue/shop_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/modes/game_machine.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"
#include "game/vehicles/physics/stunt_data.h"

namespace scene {

using core::PaymentType;
using state::PurchasableObject;

namespace {
std::string TitleOf(const PurchasableObject& lot) { return engine::NameOf(lot.item->itemNameID); }
}  // namespace

PaycheckHandler::PaycheckHandler(core::ICoroutineHandler& coroutines, state::GameMachine& gameMachine,
                                 state::InventoryMachine& inventory, state::AnyStorage& inventoryStorage,
                                 state::EventMachine& events, services::AdvertsProvider& adverts,
                                 const PaycheckManagerData& data)
    : OnDiscountAvailabilityChangedEvent(adverts.OnRewardedAvailabilityChangedEvent),
      _coroutines(coroutines),
      _gameMachine(gameMachine),
      _inventory(inventory),
      _inventoryStorage(inventoryStorage),
      _events(events),
      _adverts(adverts),
      _data(data) {}

void PaycheckHandler::AddListeners() {
  _gameMachine.ArrestedState.OnExitStateEvent.Add(this, &PaycheckHandler::OnReleased);
  _gameMachine.KilledState.OnExitStateEvent.Add(this, &PaycheckHandler::OnHealed);
  _gameMachine.ExplorationState.OnVanishedEvent.Add(this, &PaycheckHandler::OnVanished);
  _inventory.Loader.OnSerialize.Add(this, &PaycheckHandler::AddWaitingTo);
}

void PaycheckHandler::RemoveListeners() {
  _gameMachine.ArrestedState.OnExitStateEvent.Remove(this, &PaycheckHandler::OnReleased);
  _gameMachine.KilledState.OnExitStateEvent.Remove(this, &PaycheckHandler::OnHealed);
  _gameMachine.ExplorationState.OnVanishedEvent.Remove(this, &PaycheckHandler::OnVanished);
  _inventory.Loader.OnSerialize.Remove(this, &PaycheckHandler::AddWaitingTo);
  // The inventory outlives the scene, and may be saved again.
  for (const Paycheck& waiting : std::exchange(_paychecks, {}))
    AddMoneyPaycheck(waiting.Reason, waiting.Amount);
}

// --- booking ---

void PaycheckHandler::AddMoneyPaycheck(const std::string& title, int amount) {
  if (amount == 0) return;
  _inventory.ChangeMoneyAmount(amount);
  _inventoryStorage.RequestFlush();
  OnSoftTransactionEvent(title, amount);
}

void PaycheckHandler::AddBossPrize(const std::string& boss, int money) {
  AddMoneyPaycheck("boss_" + boss, money);
  core::Flights::Send({.sprite = "money", .count = 8, .to = engine::TheUi().FindElement("Display/Money")});
}

void PaycheckHandler::AddGoldPaycheck(const std::string& title, int amount) {
  if (amount == 0) return;
  _inventory.ChangeGoldAmount(amount);
  _inventoryStorage.RequestFlush();
  OnHardTransactionEvent(title, amount);
}

void PaycheckHandler::AddTokenPaycheck(const std::string& title, int amount) {
  if (amount == 0) return;
  _inventory.ChangeTokenAmount(amount);
  _inventoryStorage.RequestFlush();
  OnTokenTransactionEvent(title, amount);
}

bool PaycheckHandler::VerifyMoneyPayment(int amount) {
  if (_inventory.GetMoneyAmount() >= amount) return true;
  _events.FireNotEnoughMoney();
  return false;
}

bool PaycheckHandler::VerifyTokenPayment(int amount) {
  if (_inventory.GetTokenAmount() >= amount) return true;
  _events.FireNotEnoughTokens();
  return false;
}

// --- prices ---

bool PaycheckHandler::IsDiscountAvailable() const {
  return _adverts.IsRewardedAvailable() && !core::IsInFirstMinutes();
}

int PaycheckHandler::GetStuntPayment(const vehicles::StuntData& stunt) const {
  if (_data.stuntScorePerDollar < 1) return 0;
  float pay = float(stunt.GetTotalScore()) / float(_data.stuntScorePerDollar);
  return pay < float(_data.stuntMinimumPay) ? 0 : int(std::floor(pay));
}

Prices PaycheckHandler::CalculatePrices(int minimum, int maximum) const {
  return {std::max(std::min(_inventory.GetMoneyAmount(), maximum), minimum), 0, IsDiscountAvailable()};
}

Prices PaycheckHandler::GetPrisonPrices() const {
  return CalculatePrices(_data.prisonMinConstantPrice, _data.prisonMaxPriceRange);
}

Prices PaycheckHandler::GetHospitalPrices() const {
  return CalculatePrices(_data.hospitalMinConstantPrice, _data.hospitalMaxPriceRange);
}

Prices PaycheckHandler::GetVehicleRepairPrices(state::ItemRarity rarity) const {
  int price = _data.vehicleRepairSimplePrice;
  if (rarity == state::ItemRarity::Rare) price = _data.vehicleRepairRarePrice;
  if (rarity == state::ItemRarity::Legendary) price = _data.vehicleRepairLegendaryPrice;
  return {price, 0, IsDiscountAvailable()};
}

int PaycheckHandler::GetVehicleNitroPrice() const { return _data.vehicleNitroSimplePrice; }

// --- rewards ---

void PaycheckHandler::Pay(const vehicles::StuntData& stunt) {
  if (int pay = GetStuntPayment(stunt); pay > 0) AddMoneyPaycheck("stunt", pay);
}

void PaycheckHandler::AddMissionReward(int missionIndex, int money, int tokens) {
  std::string title = fmt::format("mission_{0}", missionIndex);
  if (money > 0) AddMoneyPaycheck(title, money);
  if (tokens > 0) AddTokenPaycheck(title, tokens);
}

void PaycheckHandler::AddMiniGameReward(core::MiniGameType type, const MiniGamePaymentCheck& check) {
  std::string job = engine::NameOf(type);
  if (check.HardAmount > 0) AddGoldPaycheck(job + "_pay", check.HardAmount);
  if (check.TokenAmount > 0) AddTokenPaycheck(job + "_pay", check.TokenAmount);
  int64_t money = int64_t(check.SoftAmount) + check.SoftBonus;
  if (money < 1) return;
  _inventory.ChangeMoneyAmount(int(std::min<int64_t>(money, INT32_MAX)));
  _inventoryStorage.RequestFlush();
  if (check.SoftAmount > 0) OnSoftTransactionEvent(job + "_pay", check.SoftAmount);
  if (check.SoftBonus > 0) OnSoftTransactionEvent(job + "_bonus", check.SoftBonus);
}

// --- paychecks that wait ---

void PaycheckHandler::DelayMoneyPaycheck(const std::string& reason, int amount, const std::string& message) {
  _paychecks.push_back({reason, amount, message});
  _inventoryStorage.RequestFlush();
}

int PaycheckHandler::GetWaitingMoney() const {
  int sum = 0;
  for (const Paycheck& waiting : _paychecks) sum += waiting.Amount;
  return sum;
}

void PaycheckHandler::AddWaitingTo(state::InventoryData& record) {
  if (!_paychecks.empty()) record.IncrementAmount(_inventory.GetMoneyItem()->id, GetWaitingMoney());
}

void PaycheckHandler::DelayServicePaycheck(int amount, core::PaymentService service, PaymentType type,
                                           Action onSuccess) {
  PayService(&PaycheckHandler::DelayMoneyPaycheck, -amount, {service, type}, std::move(onSuccess));
}

void PaycheckHandler::OnReleased() { _coroutines.StartCoroutine(Drain(_data.releasePayDelay)); }
void PaycheckHandler::OnHealed() { _coroutines.StartCoroutine(Drain(_data.healPayDelay)); }
void PaycheckHandler::OnVanished() { _coroutines.StartCoroutine(Drain(_data.vanishPayDelay)); }

engine::Routine PaycheckHandler::Drain(float firstWait) {
  co_yield engine::Wait::Seconds(firstWait);
  while (!_paychecks.empty()) {
    Paycheck next = std::move(_paychecks.front());
    _paychecks.pop_front();
    AddMoneyPaycheck(next.Reason, next.Amount);
    if (!next.Message.empty()) _events.FireQuickMessage(next.Message);
    co_yield engine::Wait::Seconds(_data.payDelay);
  }
}

// --- purchases ---

void PaycheckHandler::Purchase(const PurchasableObject& lot, Booking book, int price, bool withDiscount,
                               const Action& onSuccess) {
  state::Trade trade{&_inventoryStorage};
  _inventory.AddItem(lot.item, lot.count);
  (this->*book)(TitleOf(lot), -price);
  // What he takes into his hand is seen anyway; how many rounds he got is not.
  if (lot.item->stackable) {
    _events.FireQuickMessageWithIcon(fmt::format("{} x{}", lot.item->GetNameTranslation(), lot.count),
                                     lot.item->Icon());
  }
  OnItemPurchased(lot, withDiscount);
  if (onSuccess) onSuccess();
}

int PaycheckHandler::GetPrice(const PurchasableObject& lot) const {
  return PriceOf ? PriceOf(lot) : lot.price;
}

bool PaycheckHandler::TryPurchaseSimple(const PurchasableObject& lot, Action onSuccess, int customPrice) {
  const int price = GetPrice(lot);
  if (!VerifyMoneyPayment(price)) return false;
  Purchase(lot, &PaycheckHandler::AddMoneyPaycheck, customPrice > 0 ? customPrice : price, false, onSuccess);
  return true;
}

void PaycheckHandler::TryPurchaseWithDiscount(const PurchasableObject& lot, Action onSuccess) {
  if (!VerifyMoneyPayment(lot.discountPrice)) return;
  auto buy = [this, &lot, onSuccess] {
    Purchase(lot, &PaycheckHandler::AddMoneyPaycheck, lot.discountPrice, true, onSuccess);
  };
  DoRewardedAction(buy, TitleOf(lot), true);
}

bool PaycheckHandler::TryPurchaseWithTokens(const PurchasableObject& lot, Action onSuccess) {
  if (!VerifyTokenPayment(lot.tokenPrice)) return false;
  Purchase(lot, &PaycheckHandler::AddTokenPaycheck, lot.tokenPrice, false, onSuccess);
  return true;
}

void PaycheckHandler::TryPurchaseFreeForAd(const PurchasableObject& lot, Action onSuccess) {
  auto give = [this, &lot, onSuccess] {
    Purchase(lot, &PaycheckHandler::AddMoneyPaycheck, 0, true, onSuccess);
  };
  DoRewardedAction(give, TitleOf(lot), true);
}

// --- services ---

void PaycheckHandler::PayService(Booking book, int amount, PaymentInfo info, Action onSuccess) {
  std::string title = info.PaymentTitle.empty() ? engine::NameOf(info.PaymentService) : info.PaymentTitle;
  auto pay = [=, this] {
    state::Trade trade{&_inventoryStorage};  // whoever pays gets what he pays for
    (this->*book)(title, -amount);
    OnServicePayed(info);
    if (onSuccess) onSuccess();
  };
  DoRewardedAction(pay, title, info.PaymentType == PaymentType::Discount);
}

void PaycheckHandler::TryPayMoney(int amount, PaymentInfo info, Action onSuccess) {
  if (!VerifyMoneyPayment(amount)) return;
  PayService(&PaycheckHandler::AddMoneyPaycheck, amount, std::move(info), std::move(onSuccess));
}

void PaycheckHandler::TryPayToken(int amount, PaymentInfo info, Action onSuccess) {
  if (!VerifyTokenPayment(amount)) return;
  PayService(&PaycheckHandler::AddTokenPaycheck, amount, std::move(info), std::move(onSuccess));
}

// --- adverts ---

void PaycheckHandler::DoRewardedAction(Action action, const std::string& placement, bool requiredRewarded) {
  if (!requiredRewarded) return action();
  // The advert may outlast the scene.
  ShowRewarded(placement, [life = Life(), action = std::move(action)] {
    if (life.IsAlive()) action();
  });
}

void PaycheckHandler::ShowInterstitial(const std::string& placement, Action onClosed) {
  _adverts.ShowInterstitial(placement, std::move(onClosed), core::InterStyle::Instant);
}

void PaycheckHandler::ShowRewarded(const std::string& placement, Action onReward, Action onCancel) {
  _adverts.ShowRewarded(placement, std::move(onReward), std::move(onCancel));
}

static const SceneObject<PaycheckHandler> row(
    "PaycheckHandler",
    [](GamePlayHandler& game) {
      core::ProviderContainer& services = *game.ProviderContainer;
      auto handler = std::make_unique<PaycheckHandler>(
          game, *game.Machine, *game.InventoryMachine, *game.SaveMachine->InventoryStorage,
          *game.EventMachine, *services.AdvertsProvider, *game.Data->paycheckManagerData);
      handler->PriceOf = [&shop = *services.ShopProvider](const PurchasableObject& lot) {
        return shop.GetPrice(lot);
      };
      return handler;
    },
    nullptr, &GamePlayHandler::PaycheckHandler);

}  // namespace scene
