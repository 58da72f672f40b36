#pragma once
// Gives one of his vehicles for his dream.

#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_provider.h"
#include "game/machines/dreams/trade_in/trade_in_catalog.h"

namespace machines {

class DreamMachineGarages;

ENGINE_ENUM(DreamMachineSaleIssue, None, NoOwnership, VehicleInWorld, OfferChanged);

class DreamMachineTradeInSale {
 public:
  struct Links {
    DreamMachineProvider& provider;
    const state::InventoryMachine& inventory;
    const DreamMachineTradeInCatalog& catalog;
    const state::InventoryMapperProvider& mapper;
    DreamMachineGarages& garages;
  };
  explicit DreamMachineTradeInSale(const Links& links) : _links(links) {}

  // Whether what he was shown still holds.
  DreamMachineSaleIssue Check(const DreamMachineTradeInQuote& shown) const;
  DreamMachineOperationResult Sell(const DreamMachineTradeInQuote& shown);

 private:
  const Links _links;
};

}  // namespace machines
