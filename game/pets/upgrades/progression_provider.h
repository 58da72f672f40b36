#pragma once
// The trees of upgrades: what each variant has reached, and its next step for tokens. After so many tokens in a day it
// cuts the token rewards of jobs and missions. Lives as long as the application.
//
//   if (progression.UpdateProgression(core::ProgressionTypes::Robot, "ironpal")) ...   // its next step is paid
//   int tokens = progression.GetTokens(25);                                            // what a reward gives today

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/pets/upgrades/variant_entry.h"

namespace state {
class InventorySlot;
template <class T>
class Storage;
}  // namespace state

namespace pets {

struct ProgressionStorage;

class ProgressionProvider : public engine::Tracked {
 public:
  using Type = core::ProgressionTypes;
  static constexpr float DailyGoalPercentsReport[] = {0.25f, 0.5f, 1.0f};

  ProgressionProvider(ProgressionServiceData* data, state::SaveMachine& saveMachine,
                      shop::ShopProvider& shopProvider, state::CountersProvider& countersProvider);
  void Initialize(state::InventoryMachine& inventoryMachine, state::EventMachine& eventMachine);
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnTokensLimitChangedEvent;
  engine::Event<const VariantEntry&> OnProgressionUpdatedEvent;  // a step was unlocked
  engine::Event<int> OnProgressGoalAchievedEvent;                // percent of the day's tokens: 25, 50, 100
  engine::Event<> OnProgressStepSeenChanged, OnProgressStepNotifiedChanged;

  const ProgressionServiceData& GetData() const { return _data; }
  const std::vector<ProgressionData*>& GetTypes() const { return _data.Progressions; }
  const ProgressionData* GetProgressionData(Type type) const;  // null: no tree
  state::InventoryMachine& GetInventoryMachine() const { return *_inventoryMachine; }
  shop::ShopProvider& GetShopProvider() const { return _shopProvider; }
  state::CountersProvider& GetCountersProvider() const { return _countersProvider; }
  state::Storage<ProgressionStorage>& GetStorage() const { return _storage; }
  bool IsScreenOpened = false;

  // A type without a tree has no variants.
  std::vector<VariantEntry> GetVariants(Type type) const;
  // Without an id the first that isn't complete, or the last.
  VariantEntry GetCurrentVariant(Type type, const std::string& id = {}) const;
  // Pays and unlocks the variant's next step, and gives what it brings. False, and nothing taken, when there is none or
  // too few tokens, which the player is told.
  bool UpdateProgression(Type type, const std::string& id);
  // The step that he had reached when he last looked; and when the next one could last be paid.
  void UpdateSeenStep(Type type, const std::string& id, int step);
  void UpdateNotifiedStep(Type type, const std::string& id, int step);
  bool HasToNotify(const std::string& id) const;

  bool HasTokensToEarn() const { return true; }
  int GetTokensLimit() const { return _data.TokensPerDay; }
  int GetTokensEarnedToday() const;
  int GetTokens(int reward);
  void TryToNotifyProgressionStep();

 private:
  void OnTokensCreated(state::InventorySlot& slot);
  void OnTokensChanged(state::InventorySlot& slot, int delta);
  void AddToday(int amount);
  void CheckNewDay();

  const ProgressionServiceData& _data;
  state::SaveMachine& _saveMachine;
  shop::ShopProvider& _shopProvider;
  state::CountersProvider& _countersProvider;
  state::Storage<ProgressionStorage>& _storage;
  state::InventoryMachine* _inventoryMachine = nullptr;
  state::EventMachine* _eventMachine = nullptr;
};

}  // namespace pets
