#pragma once

#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
}  // namespace state

namespace profile {

class ICollectionsPreviewActions;
struct CollectionsStorage;

// Not built yet: nothing is collected.
class CollectionsProvider {
 public:
  CollectionsProvider(state::Storage<CollectionsStorage>&, state::Storage<state::InventoryData>&,
                      state::InventoryMachine&, CollectionsSettings*, minigames::RampageSettings*,
                      state::EventMachine&, minigames::InvasionsSettings*, core::TimeScaleProvider&,
                      ui::PreviewProvider&, state::InventoryMapperProvider&, state::CountersProvider&,
                      MemesProvider&, skins::SkinServiceData*, skins::SkinProvider&) {}
  ICollectionsPreviewActions* PreviewActions = nullptr;  // of the running scene
  void Initialize() {}
  void CloseScreen() {}
  void ShowScreen() {}
  void AddListeners() {}
  void RemoveListeners() {}
};

}  // namespace profile
