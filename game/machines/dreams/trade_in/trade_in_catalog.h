#pragma once
// Which of his vehicles he can give for his dream now, and for how much.

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/base/forward.h"
#include "game/machines/dreams/dream_machine_economy.h"

namespace machines {

struct DreamMachineTradeInEntry {
  state::ItemObject* Vehicle = nullptr;
  shop::ProductItemData* Product = nullptr;  // that sells it
  bool operator==(const DreamMachineTradeInEntry&) const = default;
};

struct DreamMachineTradeInQuote {
  DreamMachineTradeInEntry Entry;
  std::string CycleId;
  int Valuation = 0;
  int Credit = 0, Wallet = 0;  // its parts for the dream and for him
  int FixedPrice = 0;          // of the dream
  DreamMachineProgress Before;
};

class DreamMachineTradeInCatalog {
 public:
  using IsAvailableCheck = std::function<bool(const state::ItemObject&)>;
  DreamMachineTradeInCatalog(DreamMachineProvider& provider, state::InventoryMachine& inventory,
                             const state::InventoryMapperProvider& mapper, IsAvailableCheck isAvailable)
      : _provider(provider), _inventory(inventory), _mapper(mapper), _isAvailable(std::move(isAvailable)) {}

  std::optional<DreamMachineProgress> TryGetProgress() const;  // of the dream; none without one
  std::vector<DreamMachineTradeInEntry> GetEntries() const;    // in the shop's order
  state::ItemObject* TryGetVehicle(const shop::ProductItemData* product) const;  // the only thing it sells
  std::optional<DreamMachineTradeInQuote> TryQuote(const DreamMachineTradeInEntry& entry) const;
  bool IsAvailable(const state::ItemObject& vehicle) const { return _isAvailable(vehicle); }

 private:
  DreamMachineProvider& _provider;
  state::InventoryMachine& _inventory;
  const state::InventoryMapperProvider& _mapper;
  IsAvailableCheck _isAvailable;
};

}  // namespace machines
