#pragma once
// Turns one entry of the shop into what it does: items, clothes, health or levels of the pass. Whoever calls it has
// made sure that it is due, and saves.

#include <map>
#include <memory>

#include "game/core/base/forward.h"
#include "game/state/inventory/inventory_grant_source.h"

namespace state {
enum class PurchasableType : int;
}

namespace shop {

struct PurchaseOptions {
  int Multiplier = 1;
  state::InventoryGrantSource Source = state::InventoryGrantSource::Reward;
};

class IPurchaseDirector {
 public:
  virtual ~IPurchaseDirector() = default;
  virtual void Apply(const state::PurchasableObject* purchasable, const PurchaseOptions& options) = 0;
};

class PurchaseDirector : public IPurchaseDirector {
 public:
  PurchaseDirector(state::InventoryMachine& inventory, state::InventoryMapperProvider& mapper,
                   state::PlayerProvider& player, state::EventMachine& events);
  void Apply(const state::PurchasableObject* purchasable, const PurchaseOptions& options = {}) override;

 private:
  std::map<state::PurchasableType, std::unique_ptr<IPurchaseDirector>> _directors;
  std::unique_ptr<IPurchaseDirector> _defaultDirector;
};

}  // namespace shop
