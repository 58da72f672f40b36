#pragma once
// Those who arrest the player stay until he is led away: officers stand at his sides and look at him, and cars wait.

#include <optional>

#include "game/wanted/police/police_world.h"

namespace wanted {

class PoliceUnitRegistry;

class ArrestGuards : public engine::Tracked {
 public:
  ArrestGuards(const PoliceUnitRegistry& units, const PoliceWorld& world) : _units(units), _world(world) {}
  void Gather();   // once his figure stands where the camera sees it
  void Dismiss();  // they go on
  bool KeepsWaiting(const npc::PoliceRider& rider) const;

 private:
  std::vector<engine::Vec3> FindPlaces(const engine::Node& player) const;

  const PoliceUnitRegistry& _units;
  const PoliceWorld& _world;
  std::vector<std::weak_ptr<npc::PolicePedestrian>> _guards;
  std::optional<engine::Vec3> _place;  // of the arrest
};

}  // namespace wanted
