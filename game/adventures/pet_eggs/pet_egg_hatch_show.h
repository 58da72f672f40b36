#pragma once

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/math/vec.h"
#include "game/core/base/forward.h"

namespace engine {
class Node;
}
namespace npc {
template <class T>
class UnitManager;
}
namespace pets {
class PetBotUnit;
}

namespace adventures {

struct PetEggSettings;

// The new pet stands on its incubator for a moment.
class PetEggHatchShow : public engine::Tracked {
 public:
  static constexpr float PopDuration = 0.35f, ShowDuration = 3, HideDuration = 0.2f;  // seconds

  PetEggHatchShow(npc::UnitManager<pets::PetBotUnit>& pets, state::InventoryMapperProvider& mapper)
      : _pets(pets), _mapper(mapper) {}
  void Show(const PetEggSettings& egg, engine::Node& anchor);  // also what is left of its egg
  void Dispose() { _cancel.Cancel(); }

 private:
  static void CrackShell(const PetEggSettings& egg, engine::Node& anchor);
  bool SendTwinBehind(const pets::PetBotUnit& shown) const;  // false: there is none
  static engine::Task<> Run(engine::Ref<PetEggHatchShow> self, core::UnitSettings* unit, engine::Pose pose);

  npc::UnitManager<pets::PetBotUnit>& _pets;
  state::InventoryMapperProvider& _mapper;
  engine::CancellationSource _cancel;
};

}  // namespace adventures
