#pragma once
// Thrown pumpkins stack on people's heads, and the fifth bursts. Every new head counts towards the hundred that open
// the stand at the Fair. The handler grants nothing: the chests under the stand's cover do.

#include <map>

#include "engine/anim/tween.h"
#include "engine/base/event.h"
#include "game/npc/spawning/unit_manager.h"
#include "game/wanted/pumpkin/pumpkin_stand.h"

namespace npc {
class HumanBotUnit;
class UnitData;
}  // namespace npc
namespace scene {
class DamageHandler;
class EffectsHandler;
}  // namespace scene
namespace state {
template <class T>
class Storage;
}

namespace wanted {

class PumpkinHandlerData;
struct PumpkinStorage;

class PumpkinHandler : public engine::Tracked {
 public:
  static constexpr int StacksToExplode = 5, MaxProgress = 100;

  PumpkinHandler(npc::UnitManager<npc::HumanBotUnit>& humans, const PumpkinHandlerData& data,
                 state::Storage<PumpkinStorage>& storage, PumpkinBindings bindings);
  void Init(state::InventoryMachine& inventory, scene::DamageHandler& damage, scene::EffectsHandler& effects);
  void Starting();

  engine::Event<npc::UnitData&, int> OnPumpkinUpdatedEvent;  // how many he has now
  engine::Event<> OnPumpkinFinishedEvent, OnPumpkinHeadExplodedEvent;

  void TryPumpkin(npc::UnitData& person, engine::Node* attacker);
  int GetPumpkinEventProgress() const;

 private:
  struct StackData {
    int Value = 0;
    engine::Ref<engine::Node> SkinObj;  // none when it could not be made
    engine::Tween Growing;
  };

  void ApplyPumpkinView(StackData& stack, engine::Node& head) const;
  void Grow(StackData& stack) const;
  void Explode(npc::HumanBotUnit& unit, engine::Node* attacker);
  void DropStack(npc::HumanBotUnit& unit);
  void OnPumpkinEventAddProgress();
  void OnPumpkinRefreshState() const;

  npc::UnitManager<npc::HumanBotUnit>& _humans;
  const PumpkinHandlerData& _data;
  state::Storage<PumpkinStorage>& _storage;
  const PumpkinBindings _bindings;
  state::InventoryMachine* _inventory = nullptr;
  scene::DamageHandler* _damage = nullptr;
  scene::EffectsHandler* _effects = nullptr;
  std::map<int, StackData> _stacks;  // by the unit's ID
};

}  // namespace wanted
