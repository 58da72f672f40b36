#pragma once
// Places that a feature needs clear, such as a starting grid: no ambient unit appears in them.

#include <memory>
#include <vector>

#include "game/core/catalogues/spawn_volume.h"

namespace npc {

using core::SpawnVolume;

class SpawnAreaReservations {
  using Boxes = std::vector<SpawnVolume>;

 public:
  // Holds until it is disposed or dropped.
  class [[nodiscard]] Reservation {
   public:
    Reservation() = default;
    void Dispose() { _volumes.reset(); }

   private:
    friend class SpawnAreaReservations;
    std::shared_ptr<const Boxes> _volumes;
  };

  Reservation Reserve(std::vector<SpawnVolume> volumes);
  bool HasReservations() const;
  bool Overlaps(const SpawnVolume& volume) const;

 private:
  std::vector<std::weak_ptr<const Boxes>> _reservations;
};

}  // namespace npc
