#pragma once
// Gives one of his vehicles for his dream.

#include <optional>
#include <string>

#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/trade_in/trade_in_catalog.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
}

namespace machines {

class DreamMachineGarages;

ENGINE_ENUM(DreamMachineSaleIssue, None, NoOwnership, VehicleInWorld, OfferChanged);

class DreamMachineTradeInSale {
 public:
  struct Links {
    DreamMachineProvider& provider;
    state::InventoryMachine& inventory;
    const DreamMachineTradeInCatalog& catalog;
    const state::InventoryMapperProvider& mapper;
    state::Storage<state::InventoryData>& storage;
    DreamMachineGarages& garages;
  };
  explicit DreamMachineTradeInSale(const Links& links) : _links(links) {}

  // Whether what he was shown still holds.
  DreamMachineSaleIssue Check(const DreamMachineTradeInQuote& shown) const;
  DreamMachineOperationResult Sell(const DreamMachineTradeInQuote& shown);
  // One that was begun and has not come to its end.
  bool HasPendingSale() const;
  DreamMachineOperationResult Recover();

 private:
  // Why a sale can never come about; empty when it may only have to wait.
  using Reason = std::string;
  DreamMachineOperationResult ExecuteSale(const DreamMachineTradeInQuote& shown);
  DreamMachineOperationResult Apply(const DreamMachineOperation& op, Reason& reason);
  bool TryExchangeVehicle(const DreamMachineOperation& op, state::ItemObject& item, int unitId, int wallet,
                          Reason& reason);

  const Links _links;
  bool _busy = false;
};

}  // namespace machines
