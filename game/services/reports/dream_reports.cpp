// The dream machine: each stage is one report.

#include "game/core/start/provider_container.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/scene/gameplay/game_play_handler.h"
#include "game/services/reports/city_reports.h"
#include "game/services/reports/economy_reports.h"
#include "game/state/inventory/inventory_machine.h"

namespace services {
namespace {

using machines::DreamMachineEventData;
using machines::DreamMachineOperation;
using machines::DreamMachineStorage;
using Stage = machines::DreamMachineStage;
using Kind = machines::DreamMachineOperationKind;

constexpr const char* kNames[] = {"dream_vehicle_exposure",          "dream_vehicle_open",
                                  "dream_vehicle_preview",           "dream_vehicle_selection_confirm_open",
                                  "dream_vehicle_selection_confirm", "dream_vehicle_selection_cancel",
                                  "dream_vehicle_trade_open",        "dream_vehicle_trade_request",
                                  "dream_vehicle_trade_complete",    "dream_vehicle_trade_failure",
                                  "dream_vehicle_trade_cancel",      "dream_vehicle_purchase_request",
                                  "dream_vehicle_purchase_complete", "dream_vehicle_purchase_failure",
                                  "dream_vehicle_cycle_complete",    "dream_vehicle_all_complete"};

const char* SourceOf(const DreamMachineOperation& operation) {
  using enum state::InventoryGrantSource;
  if (operation.Kind == Kind::Purchase) return "dream_purchase";
  return operation.GrantSource == ShopSoft    ? "shop_soft"
         : operation.GrantSource == ShopToken ? "shop_token"
         : operation.GrantSource == Reward    ? "reward"
                                              : "other";
}

class DreamReports final : public CityReports {
 public:
  using CityReports::CityReports;

  void AddListeners() override {
    machines::DreamMachineAnalytics& dreams = _game.ProviderContainer->DreamMachineProvider->Analytics;
    Listen(dreams.OnStageEvent, &DreamReports::OnDreamMachineStage);
    Listen(dreams.OnSoftTransactionEvent, [this](const std::string& title, int amount) {
      LogTransaction(_provider, *_game.InventoryMachine, title, amount, Currency::Soft);
    });
  }

 private:
  int Money() const { return _game.InventoryMachine->GetMoneyAmount(); }

  void OnDreamMachineStage(const DreamMachineEventData& data) {
    const DreamMachineStorage& state = data.State;
    const bool isOfThisCycle = state.HasActiveDream() || state.IsExhausted() ||
                               data.Stage == Stage::PurchaseComplete || data.Stage == Stage::CycleComplete;
    std::vector<Param> params{{"placement", "dream_machine"},
                              {"step", state.UsedCycles + (isOfThisCycle ? 0 : 1)},
                              {"used_count", state.UsedCycles},
                              {"completed_count", state.CompletedCycles},
                              {"state", state.IsExhausted()      ? "exhausted"
                                        : state.HasActiveDream() ? "active"
                                                                 : "available"},
                              {"title", data.VehicleId < 0 ? None : std::to_string(data.VehicleId)}};
    if (data.Cycle.HasTarget()) params.emplace_back("cycle_id", data.Cycle.Id);
    if (!data.Screen.empty()) params.emplace_back("screen", data.Screen);
    if (data.EligibleCount) params.emplace_back("eligible_count", *data.EligibleCount);
    if (!data.Reason.empty()) params.emplace_back("reason", data.Reason);
    if (data.TradeItemId) params.emplace_back("trade_item_id", *data.TradeItemId);
    if (data.Stage == Stage::Preview && data.Amount) {
      params.emplace_back("target_id", data.Cycle.VehicleItemId);
      params.emplace_back("trade_value", *data.Amount);
    } else if (data.Stage == Stage::TradeFailure || data.Stage == Stage::PurchaseFailure) {
      AddDreamFailure(params, data);
    } else if (data.Stage == Stage::AllComplete) {
      params.emplace_back("transaction_id", state.History.at(size_t(state.CompletedCycles - 1)).OperationId);
    } else if (data.Operation) {
      AddDreamOperation(params, data);
    }
    _provider.LogEvent(kNames[int(data.Stage)], std::move(params));
  }

  void AddDreamFailure(std::vector<Param>& params, const DreamMachineEventData& data) const {
    const int money = Money(), amount = data.Amount.value_or(0);
    params.emplace_back("price", data.Cycle.FixedSoftPrice);
    params.emplace_back("balance", money);
    params.emplace_back("credit", data.Cycle.TradeInCredit);
    params.emplace_back("amount", amount);
    params.emplace_back("balance_after", money);
    params.emplace_back("credit_after", data.Cycle.TradeInCredit);
    data.Stage == Stage::PurchaseFailure ? params.emplace_back("currency", "soft")
                                         : params.emplace_back("trade_value", amount);
  }

  void AddDreamOperation(std::vector<Param>& params, const DreamMachineEventData& data) const {
    const DreamMachineOperation& operation = *data.Operation;
    const machines::DreamMachineCycle& cycle = data.Cycle;
    const bool isRequest = data.Stage == Stage::TradeRequest || data.Stage == Stage::PurchaseRequest;
    const int credit = operation.Kind == Kind::TradeIn
                           ? std::min(operation.SoftAmount, cycle.FixedSoftPrice - cycle.TradeInCredit)
                           : 0;
    // What it does to his money.
    const int change = operation.Kind == Kind::ExternalAcquisition ? operation.SoftAmount
                       : operation.Kind == Kind::Purchase          ? -operation.SoftAmount
                       : operation.Kind == Kind::TradeIn           ? operation.SoftAmount - credit
                                                                   : 0;
    params.emplace_back("transaction_id", operation.Id);
    params.emplace_back("price", cycle.FixedSoftPrice);
    params.emplace_back("balance", int64_t(operation.HasBalanceBefore ? operation.BalanceBefore
                                                                      : Money() - (isRequest ? 0 : change)));
    params.emplace_back("credit", cycle.TradeInCredit);
    params.emplace_back("amount", operation.SoftAmount);
    if (!isRequest) {
      params.emplace_back("balance_after", Money());
      params.emplace_back("credit_after", data.State.ActiveCycle.TradeInCredit);
    }
    if (operation.Kind == Kind::TradeIn) {
      params.emplace_back("trade_item_id", operation.VehicleItemId);
      params.emplace_back("trade_value", operation.SoftAmount);
      params.emplace_back("credit_delta", credit);
      params.emplace_back("refund_amount", change);
    }
    if (operation.Kind == Kind::Purchase) params.emplace_back("currency", "soft");
    if (operation.IsCompletion() && !isRequest) {
      params.emplace_back("acquisition_source", SourceOf(operation));
      params.emplace_back("refund_amount", std::max(0, change));
    }
  }
};

}  // namespace

std::unique_ptr<EventFamily> MakeDreamReports(AnalyticsProvider& provider, scene::GamePlayHandler& game) {
  return std::make_unique<DreamReports>(provider, game);
}

}  // namespace services
