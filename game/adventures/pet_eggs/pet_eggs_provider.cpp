/*
 * Answers what state an egg or an incubator slot is in and records the changes. The answers are
 * worked out on each call from the stored record, the inventory and the adventures' progress, so
 * no second copy can go stale. Changes to the incubating eggs are stored first and announced
 * through OnEggsChangedEvent afterwards, so listeners read the new state. Loaded data goes through
 * OnLoaded, which sorts out clashing slots. Initialize has to come before Hatch, which uses the
 * inventory, saves and events without testing them.
 */
#include "game/adventures/pet_eggs/pet_eggs_provider.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "game/adventures/adventure_provider.h"
#include "game/adventures/pet_eggs/pet_eggs_config.h"
#include "game/adventures/pet_eggs/pet_eggs_storage.h"
#include "game/adventures/verity/verity_timer_controller.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"

namespace adventures {

namespace {

bool Contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

}  // namespace

PetEggsProvider::PetEggsProvider(state::Storage<PetEggsStorage>& storage, PetEggsConfig* config,
                                 AdventureProvider& adventures)
    : _storage(storage), _config(config), _adventures(adventures) {
  // Progress can unlock eggs, so it is passed on as a change of the eggs.
  adventures.OnProgressChangedEvent.Add(this, [this](const std::string&) { OnEggsChangedEvent(); });
  storage.OnLoadedEvent.Add(this, &PetEggsProvider::OnLoaded);
  // Treats what the storage holds now, without waiting for its next load event.
  OnLoaded();
}

// Damage may have put two eggs into one slot, or one into two. Each keeps a slot and its own wait; what lies in none is
// on its nest again.
void PetEggsProvider::OnLoaded() {
  std::vector<IncubatingPetEgg>& lying = _storage.GetData().incubating;
  // exchange empties the stored list and the loop walks the old contents. GetIncubation therefore
  // sees only the eggs already put back, and the first to claim a slot keeps it.
  for (IncubatingPetEgg& egg : std::exchange(lying, {})) {
    if (!_config->GetEgg(egg.petId)) continue;
    if (auto same = std::ranges::find(lying, egg.petId, &IncubatingPetEgg::petId); same != lying.end()) {
      // Two entries for one pet become one with the later checkpoint and the smaller elapsed time.
      // Checkpoints 100 and 200 with 50 and 30 seconds elapsed give 200 and 30.
      same->checkpointTicks = std::max(same->checkpointTicks, egg.checkpointTicks);
      same->elapsedSeconds = std::min(same->elapsedSeconds, egg.elapsedSeconds);
      continue;
    }
    auto isFree = [this](int slot) { return slot < _config->Slots.total && !GetIncubation(slot); };
    if (!isFree(egg.slot)) {
      const auto slots = std::views::iota(0, _config->Slots.total);
      // Unlocked slots come first, then any empty one. With three slots, one of them free and none
      // bought, two eggs saved in slot 0 end up in slots 0 and 1, though slot 1 is still locked.
      auto open = std::ranges::find_if(slots, [&](int slot) { return isFree(slot) && IsSlotUnlocked(slot); });
      if (open == slots.end()) open = std::ranges::find_if(slots, isFree);
      if (open == slots.end()) continue;
      egg.slot = *open;
    }
    lying.push_back(egg);
  }
}

void PetEggsProvider::Initialize(state::InventoryMachine& inventory, state::SaveMachine& saves,
                                 state::EventMachine& events) {
  _inventory = &inventory, _saves = &saves, _events = &events;
  inventory.State.OnCreatedEvent.Add(this, [this](state::InventorySlot& slot) {
    // A lent pet does not make its egg collected, so temporary slots are ignored, in line with
    // IsCollected.
    if (!slot.IsTemporary() && dynamic_cast<state::PetObject*>(slot.Item)) OnEggsChangedEvent();
  });
}

engine::Event<>& PetEggsProvider::OnBeforeSaveEvent() const { return _storage.OnBeforeSaveEvent; }

bool PetEggsProvider::IsCollected(const PetEggSettings& egg) const {
  // The record keeps a hatched egg collected even if the pet is no longer owned; the inventory
  // covers pets got in other ways. Before Initialize the record alone decides.
  return Contains(_storage.GetData().collected, egg.pet->id) ||
         (_inventory && _inventory->HasPersistentItem(egg.pet));
}

bool PetEggsProvider::IsIncubating(const PetEggSettings& egg) const {
  return std::ranges::any_of(GetIncubations(),
                             [&](const IncubatingPetEgg& lying) { return lying.petId == egg.pet->id; });
}

bool PetEggsProvider::IsLocked(const PetEggSettings& egg) const {
  // An egg that is incubating or collected never counts as locked, whatever the adventures say, so
  // it cannot be shut away again.
  return !IsIncubating(egg) && !IsCollected(egg) && !_adventures.IsEggUnlocked(egg);
}

bool PetEggsProvider::IsInWorld(const PetEggSettings& egg) const {
  return !IsCollected(egg) && !IsIncubating(egg) && !IsLocked(egg);
}

bool PetEggsProvider::HasEggsLeft() const {
  // An egg in the incubator still counts as left until it has hatched.
  return std::ranges::any_of(
      _config->eggs, [this](const PetEggSettings& egg) { return !IsCollected(egg) && !IsLocked(egg); });
}

bool PetEggsProvider::IsSlotUnlocked(int slot) const {
  return slot < _config->Slots.free || Contains(_storage.GetData().unlockedSlots, slot);
}

const std::vector<IncubatingPetEgg>& PetEggsProvider::GetIncubations() const {
  return _storage.GetData().incubating;
}

// The pointer leads into the stored vector, so do not keep it across StartIncubation,
// StopIncubation, Hatch or a load.
IncubatingPetEgg* PetEggsProvider::GetIncubation(int slot) const {
  auto& lying = _storage.GetData().incubating;
  auto found = std::ranges::find(lying, slot, &IncubatingPetEgg::slot);
  return found == lying.end() ? nullptr : &*found;
}

bool PetEggsProvider::TryDiscover(const PetEggSettings& egg) {
  auto& discovered = _storage.GetData().discovered;
  // A locked egg is not recorded, so it can still be discovered once it is unlocked.
  if (IsLocked(egg) || Contains(discovered, egg.pet->id)) return false;
  discovered.push_back(egg.pet->id);
  _storage.RequestFlush();
  return true;
}

void PetEggsProvider::UnlockSlot(int slot) {
  if (IsSlotUnlocked(slot)) return;
  _storage.GetData().unlockedSlots.push_back(slot);
  _storage.Flush();
}

// Neither the slot nor the egg is checked here: the caller makes sure that the slot is empty and
// the egg is not already in another.
void PetEggsProvider::StartIncubation(int slot, const PetEggSettings& egg) {
  _storage.GetData().incubating.push_back(
      {.slot = slot, .petId = egg.pet->id, .checkpointTicks = VerityTimerController::UtcNow().ticks});
  _storage.Flush();
  OnEggsChangedEvent();
}

// The entry goes together with the time it had gathered, so a later start begins the wait anew.
void PetEggsProvider::StopIncubation(int slot) {
  std::erase_if(_storage.GetData().incubating,
                [slot](const IncubatingPetEgg& lying) { return lying.slot == slot; });
  _storage.Flush();
  OnEggsChangedEvent();
}

void PetEggsProvider::Hatch(const PetEggSettings& egg) {
  {
    // The block ends the trade over both storages before the event and the toast go out.
    state::Trade trade{&_storage, _saves->InventoryStorage};
    PetEggsStorage& record = _storage.GetData();
    // The record is changed before AddItem, because a newly created slot raises the change event
    // at once through the listener from Initialize. Listeners then already find the egg collected
    // and out of the incubator.
    if (!Contains(record.collected, egg.pet->id)) record.collected.push_back(egg.pet->id);
    std::erase_if(record.incubating,
                  [&](const IncubatingPetEgg& lying) { return lying.petId == egg.pet->id; });
    _inventory->AddItem(egg.pet, 1);
  }
  // Raised here too, since AddItem need not create a new slot.
  OnEggsChangedEvent();
  _events->FireRewardUnlockToast({.Icon = egg.pet->Icon(),
                                  .HeadlineText = core::Ln::Get(core::WordIDs::progression_pet_given),
                                  .SubtitleText = egg.pet->GetNameTranslation()});
}

void PetEggsProvider::Flush() { _storage.Flush(); }

}  // namespace adventures
