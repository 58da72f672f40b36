/*
 * The caller's Reservation owns the boxes and the list only watches them, so an area is free once
 * its last holder lets go. Expired entries stay until the next Reserve sweeps them out; until then
 * both queries pass over them.
 */
#include "game/npc/spawning/spawn_area_reservations.h"

#include <algorithm>

namespace npc {

SpawnAreaReservations::Reservation SpawnAreaReservations::Reserve(std::vector<SpawnVolume> volumes) {
  std::erase_if(_reservations, [](const auto& old) { return old.expired(); });
  Reservation reservation;
  reservation._volumes = std::make_shared<const Boxes>(std::move(volumes));
  _reservations.push_back(reservation._volumes);
  return reservation;
}

bool SpawnAreaReservations::HasReservations() const {
  return std::ranges::any_of(_reservations, [](const auto& reservation) { return !reservation.expired(); });
}

bool SpawnAreaReservations::Overlaps(const SpawnVolume& volume) const {
  for (const auto& reservation : _reservations) {
    // Keeps the boxes alive while they are compared.
    auto boxes = reservation.lock();
    if (boxes && std::ranges::any_of(*boxes, [&](const SpawnVolume& box) { return box.Overlaps(volume); })) {
      return true;
    }
  }
  return false;
}

}  // namespace npc
