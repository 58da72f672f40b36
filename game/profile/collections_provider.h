#pragma once
// The collector's book. What he owns, wears, drives or defeats moves its entries on; each step pays tokens once.
//
//   collections.ShowScreen();
//   collections.IncreaseUnitProgression(*unit.settings);

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/profile/collections/collections_catalogue.h"
#include "game/state/storage/storage.h"

namespace state {
struct InventoryData;
class InventorySlot;
}  // namespace state

namespace profile {

class CollectionsScreenPresenter;
class ICollectionsPreviewActions;

class CollectionsProvider : public engine::Tracked {
 public:
  using Entry = CollectionsContentItemData;

  // Why a preview has closed, and why an entry has moved on: for the reports.
  static constexpr const char* PreviewCloseReasonBack = "back";
  static constexpr const char* PreviewCloseReasonReplaced = "replaced";
  static constexpr const char* PreviewCloseReasonCollectionClosed = "collection_closed";
  static constexpr const char* ProgressReasonInventory = "inventory";
  static constexpr const char* ProgressReasonVictim = "victim";
  static constexpr const char* ProgressReasonSkin = "skin";

  CollectionsProvider(state::Storage<CollectionsStorage>& storage,
                      state::Storage<state::InventoryData>& inventoryStorage,
                      state::InventoryMachine& inventory, CollectionsSettings* settings,
                      minigames::RampageSettings* rampage, state::EventMachine& events,
                      minigames::InvasionsSettings* invasions, core::TimeScaleProvider& time,
                      ui::PreviewProvider& preview, state::InventoryMapperProvider& mapper,
                      state::CountersProvider& counters, MemesProvider& memes, skins::SkinServiceData* skins,
                      skins::SkinProvider& skinProvider);
  ~CollectionsProvider();
  ICollectionsPreviewActions* PreviewActions = nullptr;  // of the running scene

  // Takes over new content and what he owns already.
  void Initialize();
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnScreenShowEvent, OnScreenCloseEvent;
  engine::Event<> OnPreviewShowEvent, OnPreviewCloseEvent;  // of a model
  engine::Event<const Entry&> OnContentPreviewShowEvent;    // of cards, too
  engine::Event<const Entry&, const char*> OnContentPreviewCloseEvent;
  engine::Event<const Entry&, int, const char*> OnItemUnlockedEvent;  // by how much, and why
  engine::Event<const Entry&> OnItemLockedClickEvent;
  engine::Event<int, int> OnRewardClaimedEvent;  // tokens, and for how many entries

  void ShowScreen();
  void CloseScreen();
  bool IsOpen() const { return _screen != nullptr; }

  const std::vector<Entry>& GetCompletionData() const { return _storage.GetData().Items; }
  const CollectionsCatalogue& Catalogue() const { return _catalogue; }
  int GetItemRewardAmount(const Entry& entry) const;
  int GetAllItemRewardsAmount() const;
  float GetProgress() const;  // the share of entries that he has, 0 to 1
  const CollectionsTitleData& GetTitle() const;
  bool IsTitleOpened(const CollectionsTitleData& title) const;

  void IncreaseItemObjectProgression(const state::ItemObject& item, const char* reason);
  void IncreaseUnitProgression(const core::UnitSettings& unit);
  // Pays for all steps at once.
  void CollectAllItemRewards();

  void OpenContentPreview(const Entry& entry);
  void CloseContentPreview(const char* reason);
  void ShowMemeCard(const Entry& entry);

 private:
  void ApplyItemProgression(Entry& entry, int progress, const char* reason, bool notify);
  void UpdateFromInventory(const state::ItemObject& item, bool notify);
  void UpdateSkin(const std::string& skinId, bool notify);
  void UpdateKits(bool notify);
  static void Mend(CollectionsStorage& book, const std::vector<Entry>& content);
  void AppendNewContent(const std::vector<Entry>& content, bool arePaid);
  void OnScreenClosed();
  void OnCardOpened(const state::ItemObject& card);
  void OnCardClosed(const state::ItemObject& card);

  state::Storage<CollectionsStorage>& _storage;
  state::Storage<state::InventoryData>& _inventoryStorage;
  state::InventoryMachine& _inventory;
  const CollectionsSettings& _settings;
  state::EventMachine& _events;
  ui::PreviewProvider& _preview;
  state::CountersProvider& _counters;
  MemesProvider& _memes;
  skins::SkinServiceData& _skins;
  skins::SkinProvider& _skinProvider;
  CollectionsCatalogue _catalogue;
  std::unique_ptr<CollectionsScreenPresenter> _screen;
  std::optional<Entry> _previewed, _pendingMemeCard;
  core::Subscriptions _listening;
};

}  // namespace profile
