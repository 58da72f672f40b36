#include "game/pets/upgrades/progression_provider.h"

#include <algorithm>
#include <cmath>

#include "engine/base/errors.h"
#include "game/core/time/deadline.h"
#include "game/pets/upgrades/progression_storage.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/saved_game/save_machine.h"
#include "game/state/storage/storage.h"
#include "game/state/storage/trade.h"

namespace pets {

using Self = ProgressionProvider;

static const ProgressionServiceData& Checked(const ProgressionServiceData* data) {
  if (!data) throw engine::NullReference("The upgrades have no data.");
  return *data;
}

Self::ProgressionProvider(ProgressionServiceData* data, state::SaveMachine& saveMachine,
                          shop::ShopProvider& shopProvider, state::CountersProvider& countersProvider)
    : _data(Checked(data)),
      _saveMachine(saveMachine),
      _shopProvider(shopProvider),
      _countersProvider(countersProvider),
      _storage(*saveMachine.ProgressionStorage) {}

void Self::Initialize(state::InventoryMachine& inventoryMachine, state::EventMachine& eventMachine) {
  _inventoryMachine = &inventoryMachine;
  _eventMachine = &eventMachine;
  CheckNewDay();
}

void Self::AddListeners() {
  state::ItemObject* token = _inventoryMachine->GetTokenItem();
  _inventoryMachine->State.AddOnCreatedListener(token, this, &Self::OnTokensCreated);
  _inventoryMachine->State.AddOnChangedListener(token, this, &Self::OnTokensChanged);
}
void Self::RemoveListeners() {
  if (!_inventoryMachine) return;  // the start failed before
  state::ItemObject* token = _inventoryMachine->GetTokenItem();
  _inventoryMachine->State.RemoveOnCreatedListener(token, this, &Self::OnTokensCreated);
  _inventoryMachine->State.RemoveOnChangedListener(token, this, &Self::OnTokensChanged);
}

// --- the trees ---------------------------------------------------------------------------------------------

const ProgressionData* Self::GetProgressionData(Type type) const {
  auto found = std::ranges::find(_data.Progressions, type, &ProgressionData::Type);
  return found == _data.Progressions.end() ? nullptr : *found;
}

std::vector<VariantEntry> Self::GetVariants(Type type) const {
  std::vector<VariantEntry> entries;
  const ProgressionStorage& saved = _storage.GetData();
  const ProgressionData* tree = GetProgressionData(type);
  for (const ProgressionVariant* variant : tree ? tree->Variants : std::vector<ProgressionVariant*>())
    entries.emplace_back(*variant, type, saved.GetStep(variant->ID), saved.HasToNotify(variant->ID));
  return entries;
}

VariantEntry Self::GetCurrentVariant(Type type, const std::string& id) const {
  VariantEntry last;
  for (const VariantEntry& entry : GetVariants(type)) {
    if (!id.empty() && entry.Variant->ID != id) continue;
    last = entry;
    if (!entry.Completed) break;
  }
  if (!last.Variant)
    throw engine::ArgumentError("There is no upgrade \"" + id + "\" among those of the type " +
                                std::string(engine::NameOf(type)) + ".");
  return last;
}

bool Self::UpdateProgression(Type type, const std::string& id) {
  const VariantEntry before = GetCurrentVariant(type, id);
  if (before.Completed) return false;
  const std::vector<StepData> steps = before.GetSteps();
  const int step = before.StepUnlocked + 1;
  const int price = steps[size_t(step)].UnlockPrice;
  if (_inventoryMachine->GetTokenAmount() < price) return _eventMachine->FireNotEnoughTokens(), false;

  const std::string& variant = before.Variant->ID;
  const VariantEntry after(*before.Variant, type, step, false);
  {
    // A kill never takes the tokens without the step and what it brings.
    state::Trade trade{&_storage, _saveMachine.InventoryStorage};
    _storage.GetData().SetProgress(variant, step);
    _inventoryMachine->ChangeTokenAmount(-price);
    const bool hasNext = step + 1 < int(steps.size());
    if (hasNext && _inventoryMachine->GetTokenAmount() >= steps[size_t(step) + 1].UnlockPrice)
      UpdateNotifiedStep(type, variant, step);
    if (state::ItemObject* item = steps[size_t(step)].UnlockedItemObject) _inventoryMachine->AddItem(item, 1);
    _saveMachine.SilentSave();
    trade.Done();
  }
  OnProgressionUpdatedEvent(after);
  return true;
}

// --- what he has looked at ---------------------------------------------------------------------------------

void Self::UpdateSeenStep(Type type, const std::string& id, int step) {
  const std::string& variant = GetCurrentVariant(type, id).Variant->ID;
  _storage.GetData().SetSeen(variant, step);
  _saveMachine.SilentSave();
  OnProgressStepSeenChanged();
}

void Self::UpdateNotifiedStep(Type type, const std::string& id, int step) {
  const std::string& variant = GetCurrentVariant(type, id).Variant->ID;
  if (_storage.GetData().GetNotified(variant) == step) return;  // each token that he picks up asks for it
  _storage.GetData().SetNotified(variant, step);
  _saveMachine.SilentSave();
  OnProgressStepNotifiedChanged();
}

bool Self::HasToNotify(const std::string& id) const { return _storage.GetData().HasToNotify(id); }

void Self::TryToNotifyProgressionStep() {
  if (!IsScreenOpened) _eventMachine->FireProgressionStepAvailable();
}

// --- the day's tokens --------------------------------------------------------------------------------------

int Self::GetTokensEarnedToday() const { return _storage.GetData().totalCoinsToday; }

int Self::GetTokens(int reward) {
  CheckNewDay();
  if (GetTokensEarnedToday() < _data.TokensPerDay) return reward;
  return std::max(1, int(std::floor(_data.TokensRateAfterLimit * float(reward))));
}

void Self::OnTokensCreated(state::InventorySlot& slot) {
  if (slot.Amount > 0) AddToday(slot.Amount);
}
void Self::OnTokensChanged(state::InventorySlot&, int delta) {
  if (delta > 0) AddToday(delta);
}

void Self::AddToday(int amount) {
  ProgressionStorage& saved = _storage.GetData();
  saved.totalCoinsToday += amount;
  const float limit = float(std::max(_data.TokensPerDay, 1));
  const float share = std::clamp(float(saved.totalCoinsToday) / limit, 0.0f, 1.0f);
  for (float goal : DailyGoalPercentsReport) {
    if (saved.totalPercentToday < goal && goal <= share) OnProgressGoalAchievedEvent(int(goal * 100));
  }
  saved.totalPercentToday = share;
  _storage.Flush();
  OnTokensLimitChangedEvent();
}

void Self::CheckNewDay() {
  ProgressionStorage& saved = _storage.GetData();
  const core::DateTime today = core::DateTime::Now().Date();
  if (core::MendDeadline(saved.lastResetDateTicks, today.ticks)) _storage.RequestFlush();
  if (today.ticks <= saved.lastResetDateTicks) return;
  saved.totalCoinsToday = 0;
  saved.totalPercentToday = 0;
  saved.SetLastResetDate(today);
  _storage.Flush();
  OnTokensLimitChangedEvent();
}

}  // namespace pets
