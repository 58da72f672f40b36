#pragma once
// Keeps a garage empty whose vehicle was sold, until the player leaves another one there.

#include <set>

#include "engine/base/object.h"
#include "game/core/base/forward.h"
#include "game/state/storage/storage.h"

namespace npc {
class IGroup;
}
namespace state {
struct GarageData;
}

namespace machines {

class DreamMachineGarages : public engine::Tracked {
 public:
  static constexpr int EmptyVehicle = -1;  // stands in the record in place of the sold one

  explicit DreamMachineGarages(state::Storage<state::GarageData>& storage);
  void Dispose();

  bool CanSpawn(const npc::IGroup* group, const core::UnitSettings* unit) const;  // for the garages' spawner
  void ClearAssignments(int unitId);

 private:
  void ReadCleared();

  state::Storage<state::GarageData>& _storage;
  std::set<int> _cleared;
};

}  // namespace machines
