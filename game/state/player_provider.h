#pragma once

#include "game/core/forward.h"
#include "game/state/save_machine.h"

namespace state {

// Not built yet: the player has no record.
class PlayerProvider {
 public:
  PlayerProvider(InventoryMachine&, InventoryMapperProvider&, skins::SkinProvider&, Storage<PlayerData>&,
                 Storage<SkinStorage>&, Storage<InventoryData>&) {}
  void Initialize() {}
};

}  // namespace state
