/*
 * Turns changes of the token balance into marks on variants and one counter for the player. A
 * change first updates the notified step of each unlocked variant, then CheckConditions compares
 * the marks; a change of the seen step runs only that second part.
 */
#include "game/pets/upgrades/tokens/token_amount_listener.h"

#include "game/pets/upgrades/progression_provider.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/inventory/inventory_object.h"
#include "game/state/inventory/items.h"

namespace pets {

void TokenAmountListener::Init(state::InventorySettings& settings, ProgressionProvider& progression,
                               state::CountersProvider& counters) {
  _settings = &settings;
  _progression = &progression;
  _counters = &counters;
  _listening.Add(settings.inventory->OnChanged,
                 [this](state::InventorySlot& slot, int) { OnInventoryChanged(slot); });
  _listening.Add(progression.OnProgressStepSeenChanged, this, &TokenAmountListener::CheckConditions);
}

void TokenAmountListener::OnInventoryChanged(state::InventorySlot& slot) {
  if (slot.Item != _settings->tokenItem) return;
  for (const ProgressionData* tree : _progression->GetTypes()) {
    for (const VariantEntry& entry : _progression->GetVariants(tree->Type)) {
      if (!entry.Unlocked) continue;
      const bool isAffordable = slot.Amount >= entry.GetNextStep().UnlockPrice;
      // With step 0 unlocked and the next at 120, a balance of 120 marks 0 and one of 10 marks -1,
      // which withdraws the call.
      _progression->UpdateNotifiedStep(tree->Type, entry.Variant->ID,
                                       isAffordable ? entry.StepUnlocked : entry.StepUnlocked - 1);
    }
  }
  CheckConditions();
}

void TokenAmountListener::CheckConditions() {
  bool isPending = false;
  for (const ProgressionData* tree : _progression->GetTypes()) {
    for (const VariantEntry& entry : _progression->GetVariants(tree->Type))
      isPending |= entry.Unlocked && !entry.Completed && _progression->HasToNotify(entry.Variant->ID);
  }
  // Comes before the early return, so that an old call is cleared when nothing is pending. The
  // count is 1 however many variants wait.
  _counters->WatchCounter(CounterId);
  if (!isPending) return;
  _progression->TryToNotifyProgressionStep();
  _counters->IncrementCounter(CounterId, 1);
}

}  // namespace pets
