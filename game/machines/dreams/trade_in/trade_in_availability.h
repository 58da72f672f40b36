#pragma once

#include "game/core/base/forward.h"

namespace player {
class PlayerHandler;
}
namespace vehicles {
class GarageHandler;
class ManualSpawnerController;
}  // namespace vehicles

namespace machines {

// Whether one of his vehicles can be sold now: not while it stands in the world, or is about to.
class DreamMachineTradeInAvailability {
 public:
  DreamMachineTradeInAvailability(const state::InventoryMapperProvider& mapper,
                                  const player::PlayerHandler& player,
                                  const vehicles::ManualSpawnerController& spawner,
                                  const vehicles::GarageHandler& garages)
      : _mapper(mapper), _player(player), _spawner(spawner), _garages(garages) {}
  bool IsAvailable(const state::ItemObject& vehicle) const;

 private:
  const state::InventoryMapperProvider& _mapper;
  const player::PlayerHandler& _player;
  const vehicles::ManualSpawnerController& _spawner;
  const vehicles::GarageHandler& _garages;
};

}  // namespace machines
