#pragma once
// How far the player has come with the pet eggs: found, in the incubator, hatched. An egg is known by its pet's item id.

#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"

namespace state {
template <class T>
class Storage;
}

namespace adventures {

struct IncubatingPetEgg;
struct PetEggSettings;
struct PetEggsStorage;

class PetEggsProvider : public engine::Tracked {
 public:
  PetEggsProvider(state::Storage<PetEggsStorage>& storage, PetEggsConfig* config,
                  AdventureProvider& adventures);
  void Initialize(state::InventoryMachine& inventory, state::SaveMachine& saves, state::EventMachine& events);

  engine::Event<> OnEggsChangedEvent;
  engine::Event<>& OnBeforeSaveEvent() const;  // of the record

  const PetEggsConfig& Config() const { return *_config; }
  bool IsCollected(const PetEggSettings& egg) const;  // however he got the pet, but not one that is only lent
  bool IsIncubating(const PetEggSettings& egg) const;
  bool IsLocked(const PetEggSettings& egg) const;
  bool IsInWorld(const PetEggSettings& egg) const;
  bool HasEggsLeft() const;
  bool IsSlotUnlocked(int slot) const;
  const std::vector<IncubatingPetEgg>& GetIncubations() const;
  IncubatingPetEgg* GetIncubation(int slot) const;  // null when it is empty; may be changed in place

  bool TryDiscover(const PetEggSettings& egg);  // false when it is locked or known
  void UnlockSlot(int slot);
  void StartIncubation(int slot, const PetEggSettings& egg);
  void StopIncubation(int slot);
  void Hatch(const PetEggSettings& egg);
  void Flush();

 private:
  void OnLoaded();
  state::Storage<PetEggsStorage>& _storage;
  PetEggsConfig* _config;
  AdventureProvider& _adventures;
  state::InventoryMachine* _inventory = nullptr;
  state::SaveMachine* _saves = nullptr;
  state::EventMachine* _events = nullptr;
};

}  // namespace adventures
