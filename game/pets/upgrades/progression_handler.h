#pragma once
// The upgrades in the city: two models at the Fair show how far he has come, and a robot or car whose step is unlocked
// drops to the kerb beside him.

#include <map>
#include <memory>

#include "engine/async/task.h"
#include "game/core/screens/subscriptions.h"
#include "game/pets/upgrades/progression_bindings.h"
#include "game/pets/upgrades/tokens/token_amount_listener.h"
#include "game/pets/upgrades/variant_entry.h"

namespace map {
class MiniMapModule;
}
namespace vehicles {
class ManualSpawnerController;
}

namespace pets {

class Preview;

class ProgressionHandler : public engine::Tracked {
 public:
  explicit ProgressionHandler(ProgressionProvider& provider);
  ~ProgressionHandler();
  void Init(const ProgressionBindings& bindings, state::InventoryMapperProvider& mapper,
            vehicles::ManualSpawnerController& spawner, map::MiniMapModule& map,
            state::CountersProvider& counters);
  void AddListeners();
  void RemoveListeners() { _listening.Clear(); }
  void Starting();
  void Dispose();

 private:
  static engine::Task<> ShowAll(engine::Ref<ProgressionHandler> self);
  void OnProgressionUpdated(const VariantEntry& entry);
  static engine::Task<> Bring(engine::Ref<ProgressionHandler> self, core::UnitSettings* unit);

  ProgressionProvider& _provider;
  std::map<core::ProgressionTypes, std::unique_ptr<Preview>> _previews;
  TokenAmountListener _tokens;
  state::InventoryMapperProvider* _mapper = nullptr;
  vehicles::ManualSpawnerController* _spawner = nullptr;
  map::MiniMapModule* _map = nullptr;
  core::Subscriptions _listening;
};

}  // namespace pets
