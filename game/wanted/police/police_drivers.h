#pragma once
// Who sits at the wheel of which kind of police vehicle.

#include <functional>

#include "game/wanted/police/police_world.h"

namespace wanted {

const vehicles::DriverSettings* ChasingSettingsFor(const core::UnitSettings& vehicle,
                                                   const WantedSettings& settings);

// What the player sits in, while it stands or all but does; null otherwise.
const engine::Node* StandingVehicleOf(player::PlayerHandler& player);

struct PoliceDriver {
  std::shared_ptr<vehicles::DriverBrain> brain;  // not yet in his seat
  bool mayLeave = false;                         // he gets out to go on on foot
};
PoliceDriver CreateDriverBrain(npc::CarUnit& vehicle, const WantedSettings& settings,
                               const PoliceWorld& world, std::function<bool()> isPlayerSeen);

}  // namespace wanted
