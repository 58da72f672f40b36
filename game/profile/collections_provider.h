#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
}  // namespace state

namespace profile {

struct CollectionsStorage;

// Not built yet: nothing is collected.
class CollectionsProvider {
 public:
  CollectionsProvider(state::Storage<CollectionsStorage>&, state::Storage<state::InventoryData>&,
                      state::InventoryMachine&, CollectionsSettings*, minigames::RampageSettings*,
                      state::EventMachine&, minigames::InvasionsSettings*, core::TimeScaleProvider&,
                      ui::PreviewProvider&, state::InventoryMapperProvider&, state::CountersProvider&,
                      MemesProvider&, skins::SkinServiceData*, skins::SkinProvider&) {}
  void Initialize() {}
  void ShowScreen() {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace profile
