/*
 * Keeps the record of what the player has collected, pays tokens for it and opens the book.
 * Initialize mends the stored record, adds what the catalogue has and it lacks, and catches up
 * with the inventory and skins; the listeners carry on from there. All progress goes through
 * ApplyItemProgression, which saves it, raises the counter and tells listeners. The screen reports
 * its previews back here, where _previewed pairs each show event with a close event.
 */
#include "game/profile/collections_provider.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "engine/async/scheduler.h"
#include "game/profile/collections/collections_screen_presenter.h"
#include "game/profile/memes_provider.h"
#include "game/skins/characters/skin_provider.h"
#include "game/skins/characters/skin_service_data.h"
#include "game/state/counters/counters_handler.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/state/storage/trade.h"

namespace profile {

using Type = CollectionsContentType;
using Entry = CollectionsContentItemData;
using state::CountersHandler;

// The settings and the skin data come as pointers but are dereferenced here, so they must not be
// null.
CollectionsProvider::CollectionsProvider(state::Storage<CollectionsStorage>& storage,
                                         state::Storage<state::InventoryData>& inventoryStorage,
                                         state::InventoryMachine& inventory, CollectionsSettings* settings,
                                         minigames::RampageSettings* rampage, state::EventMachine& events,
                                         minigames::InvasionsSettings* invasions, core::TimeScaleProvider&,
                                         ui::PreviewProvider& preview, state::InventoryMapperProvider& mapper,
                                         state::CountersProvider& counters, MemesProvider& memes,
                                         skins::SkinServiceData* skins, skins::SkinProvider& skinProvider)
    : _storage(storage),
      _inventoryStorage(inventoryStorage),
      _inventory(inventory),
      _settings(*settings),
      _events(events),
      _preview(preview),
      _counters(counters),
      _memes(memes),
      _skins(*skins),
      _skinProvider(skinProvider),
      _catalogue({*settings, inventory.Settings(), rampage, invasions, mapper, *skins}) {}
// Stands here because the presenter held by _screen is a complete type in this file, which its
// deletion needs.
CollectionsProvider::~CollectionsProvider() = default;

// --- the record ---

void CollectionsProvider::Initialize() {
  state::Trade trade{&_storage};
  CollectionsStorage& book = _storage.GetData();
  // Renames come before all else, since everything below matches entries by their names.
  CollectionsUnitRenames::Apply(book);
  const std::vector<Entry> content = _catalogue.AllContent();
  const size_t before = book.Items.size();
  // Goes before the check of validity, so that an entry with a wrong type or no step count can be
  // put right rather than thrown out.
  Mend(book, content);
  std::set<std::tuple<Type, int, std::string, std::string>> known;  // a damaged book pays nothing twice
  std::erase_if(book.Items, [&](const Entry& entry) {
    return !entry.Valid() || !known.emplace(entry.type, entry.itemId, entry.unitName, entry.skinId).second;
  });
  // Taken before the ignored skins are removed: they leave on purpose and must not count as
  // damage.
  const bool hasLostSome = book.Items.size() < before;
  std::erase_if(book.Items, [&](const Entry& entry) {
    return entry.type == Type::Skin &&
           std::ranges::any_of(_settings.IgnoreSkins,
                               [&](const engine::Asset* skin) { return skin->Key() == entry.skinId; });
  });
  // Older saves only say that he was paid: for what he had reached by then.
  for (Entry& entry : book.Items) {
    if (!entry.reward.initialized) entry.reward = {true, entry.RewardedProgress()};
  }
  AppendNewContent(content, hasLostSome);
  // Catches up with what the player already has. False keeps the unlock events quiet, though new
  // progress is still saved and can still be claimed.
  for (size_t i = 0; i < book.Items.size(); ++i) {
    if (const state::ItemObject* item = _catalogue.GetItemObject(book.Items[i]))
      UpdateFromInventory(*item, false);
    if (book.Items[i].type == Type::Skin) UpdateSkin(book.Items[i].skinId, false);
  }
  UpdateKits(false);
}

// What a thing's names say stands in the catalogue too.
void CollectionsProvider::Mend(CollectionsStorage& book, const std::vector<Entry>& content) {
  auto namesOf = [](const Entry& entry) { return std::tie(entry.itemId, entry.unitName, entry.skinId); };
  // A multimap, as one thing may stand in several groups. Its keys are references into content,
  // which must outlive it. content[0] is not evaluated inside decltype, so empty content does no
  // harm.
  std::multimap<decltype(namesOf(content[0])), const Entry*> known;
  for (const Entry& each : content) known.emplace(namesOf(each), &each);
  std::set<std::tuple<Type, int, std::string, std::string>> taken;
  for (const Entry& entry : book.Items) taken.emplace(entry.type, entry.itemId, entry.unitName, entry.skinId);
  for (Entry& entry : book.Items) {
    const auto [first, last] = known.equal_range(namesOf(entry));
    auto found = std::find_if(first, last, [&](auto& each) { return each.second->type == entry.type; });
    // One that has left a group of the catalogue stays beside what the thing is in now.
    if (found == last) {
      // Moves the entry to the first group of its thing that the book does not hold yet. The
      // emplace both tests and reserves that place, so two entries can't move to the same one. If
      // item 7 is stored under an old type and the catalogue has it under a new one, it moves
      // there, unless the book already has 7 under the new type.
      found = std::find_if(first, last, [&](auto& each) {
        return taken.emplace(each.second->type, entry.itemId, entry.unitName, entry.skinId).second;
      });
    }
    // The catalogue does not know it, or its places are taken: it stays as it is.
    if (found == last) continue;
    entry.type = found->second->type;
    if (entry.maxProgress < 1) entry.maxProgress = found->second->maxProgress;
  }
}

// Where damage has cost an entry, its thing comes in again as one that has been paid for.
void CollectionsProvider::AppendNewContent(const std::vector<Entry>& content, bool arePaid) {
  std::vector<Entry>& items = _storage.GetData().Items;
  for (Entry entry : content) {
    if (std::ranges::any_of(items, [&](const Entry& each) { return each.IsSame(entry); })) continue;
    // Of 10 steps, a paid entry starts with all 10 marked as rewarded, so progress that is
    // regained pays nothing. A truly new one starts at 0 and pays for each step.
    entry.reward = {true, arePaid ? entry.maxProgress : 0};
    items.push_back(std::move(entry));
  }
}

void CollectionsProvider::AddListeners() {
  // The extra arguments are swallowed, so that one handler fits both inventory events.
  auto update = [this](state::InventorySlot& slot, auto...) { UpdateFromInventory(*slot.Item, true); };
  _listening.Add(_inventory.State.OnCreatedEvent, update);
  _listening.Add(_inventory.State.OnChangedEvent, update);
  _listening.Add(_skinProvider.OnSkinAddedEvent, [this](const std::string& id) {
    // The new skin may be the last one that a kit lacked, so the kits are looked at again each
    // time.
    UpdateSkin(id, true);
    UpdateKits(true);
  });
  _listening.Add(_memes.OnCardOpenedEvent, [this](auto* card) { OnCardOpened(*card); });
  _listening.Add(_memes.OnCardClosedEvent, [this](auto* card) { OnCardClosed(*card); });
}
void CollectionsProvider::RemoveListeners() { _listening.Clear(); }

// --- progress ---

void CollectionsProvider::ApplyItemProgression(Entry& entry, int progress, const char* reason, bool notify) {
  // Takes the new total, not a number of steps. At 3 of 10, a total of 5 gains 2, a total of 14 is
  // cut to 10 and gains 7, and a total of 2 changes nothing, so using things up costs no progress.
  if (entry.Unlocked()) return;
  progress = std::clamp(progress, 0, entry.maxProgress);
  const int gained = progress - entry.progress;
  if (gained <= 0) return;
  // Read before the progress changes. The counter counts entries with something to claim, not
  // steps, so a second step on an unclaimed entry does not raise it.
  const bool hadReward = entry.UnrewardedProgress() > 0;
  entry.progress = progress;
  _storage.RequestFlush();
  if (!hadReward && entry.UnrewardedProgress() > 0)
    _counters.IncrementCounter(CountersHandler::CollectionsCounter, 1);
  if (notify) OnItemUnlockedEvent(entry, gained, reason);
}

void CollectionsProvider::UpdateFromInventory(const state::ItemObject& item, bool notify) {
  if (Entry* entry = _storage.GetData().FindItem(item.id))
    ApplyItemProgression(*entry, _inventory.GetItemAmount(&item), ProgressReasonInventory, notify);
}

void CollectionsProvider::UpdateSkin(const std::string& skinId, bool notify) {
  Entry* entry = _skinProvider.IsUnlocked(skinId) ? _storage.GetData().FindSkin(skinId) : nullptr;
  // An entry of one step is unlocked by the first call, and later calls for the same skin change
  // nothing.
  if (entry) ApplyItemProgression(*entry, entry->progress + 1, ProgressReasonSkin, notify);
}
void CollectionsProvider::UpdateKits(bool notify) {
  for (const skins::SkinKit* kit : _skins.allKits) {
    Entry* entry = _storage.GetData().FindSkin(kit->ID());
    // A kit has an entry of its own, which advances when all its elements are unlocked.
    if (entry && std::ranges::all_of(kit->elements, [this](const skins::SkinElement* skin) {
          return _skinProvider.IsUnlocked(skin->ID());
        }))
      ApplyItemProgression(*entry, entry->progress + 1, ProgressReasonSkin, notify);
  }
}

// By an own entry, or by that of another variant.
void CollectionsProvider::IncreaseItemObjectProgression(const state::ItemObject& item, const char* reason) {
  CollectionsStorage& book = _storage.GetData();
  Entry* entry = book.FindItem(item.id);
  if (const CollectionsItemObjectsChainData* chain =
          entry ? nullptr : _settings.TryGetItemObjectChain(&item)) {
    // Reached when the item has no entry of its own: the first variant in the chain that has one
    // takes the step. If none has, nothing is recorded.
    for (size_t i = 0; !entry && i < chain->Items.size(); ++i) entry = book.FindItem(chain->Items[i]->id);
  }
  if (entry) ApplyItemProgression(*entry, entry->progress + 1, reason, true);
}
void CollectionsProvider::IncreaseUnitProgression(const core::UnitSettings& unit) {
  // Look-alikes are turned into the unit that stands for them first, so they all advance the same
  // entry.
  if (Entry* entry = _storage.GetData().FindUnit(_catalogue.NameOf(_settings.PicturedAs(unit))))
    ApplyItemProgression(*entry, entry->progress + 1, ProgressReasonVictim, true);
}

// --- what it pays ---

int CollectionsProvider::GetItemRewardAmount(const Entry& entry) const {
  // With the default settings, 3 unpaid steps of an entry of 10 pay 3 times 5, which is 15.
  return _settings.GetItemTokenReward(entry.maxProgress) * entry.UnrewardedProgress();
}
int CollectionsProvider::GetAllItemRewardsAmount() const {
  int amount = 0;
  for (const Entry& entry : GetCompletionData()) amount += GetItemRewardAmount(entry);
  return amount;
}

void CollectionsProvider::CollectAllItemRewards() {
  // Worked out before the entries are marked, because afterwards nothing would be left to pay.
  const int amount = GetAllItemRewardsAmount();
  int paid = 0;
  {
    // The marks and the tokens belong to one trade over both storages, and its scope ends before
    // the events below go out.
    state::Trade trade{&_storage, &_inventoryStorage};
    for (Entry& entry : _storage.GetData().Items) {
      if (entry.UnrewardedProgress() == 0) continue;
      entry.MarkProgressRewarded();
      // Counts entries, not steps.
      ++paid;
    }
    _inventory.ChangeTokenAmount(amount);
  }
  if (amount > 0) OnRewardClaimedEvent(amount, paid);
  // Fired with an amount of 0 as well, unlike the claim event above.
  _events.FireCollectionsRewardReceived(_inventory.GetTokenItem(), amount);
}

float CollectionsProvider::GetProgress() const {
  const std::vector<Entry>& all = GetCompletionData();
  // The share of unlocked entries from 0 to 1; one that is partly done adds nothing. An empty book
  // gives 0 instead of a division by zero.
  return all.empty() ? 0 : float(std::ranges::count_if(all, &Entry::Unlocked)) / float(all.size());
}
const CollectionsTitleData& CollectionsProvider::GetTitle() const {
  // The first title is held from the start and the last open one wins, which needs Titles in
  // rising order. With titles at 0, 20 and 50 and a progress of 35 percent, it is the one at 20.
  const CollectionsTitleData* title = &_settings.Titles.front();
  for (const CollectionsTitleData& each : _settings.Titles) {
    if (IsTitleOpened(each)) title = &each;
  }
  return *title;
}
bool CollectionsProvider::IsTitleOpened(const CollectionsTitleData& title) const {
  // The first is known by its address, so callers must pass a title from the settings themselves
  // and not a copy.
  return &title == &_settings.Titles.front() || title.Progress <= GetProgress() * 100;
}

// --- the screen ---

void CollectionsProvider::ShowScreen() {
  if (IsOpen()) return;
  _screen = std::make_unique<CollectionsScreenPresenter>(_settings, *this, _preview, _events);
  // Subscribed before Create, so no event of the screen is missed.
  _screen->OnCloseEvent.Add(this, &CollectionsProvider::OnScreenClosed);
  _screen->OnPreviewShowEvent.Add(this, &CollectionsProvider::OpenContentPreview);
  _screen->OnPreviewCloseEvent.Add(this, [this] { CloseContentPreview(PreviewCloseReasonBack); });
  _screen->Create();
  OnScreenShowEvent();
  _counters.WatchCounter(CountersHandler::CollectionsCounter);
}
void CollectionsProvider::CloseScreen() {
  // The rest follows through the close event, which leads to OnScreenClosed.
  if (IsOpen()) _screen->Close();
}
// It is its window that speaks: it goes when it has finished.
void CollectionsProvider::OnScreenClosed() {
  CloseContentPreview(PreviewCloseReasonCollectionClosed);
  // This runs inside the presenter's own Close, so deleting it here would pull the object from
  // under that call. An empty task takes it over and frees it later, while _screen is empty at
  // once.
  engine::Scheduler::Current().Post(
      [screen = std::shared_ptr<CollectionsScreenPresenter>(std::move(_screen))] {});
  OnScreenCloseEvent();
}

void CollectionsProvider::OpenContentPreview(const Entry& entry) {
  // Showing the same thing again is no new preview. For a different one the old is closed first,
  // so listeners get shows and closes in pairs.
  if (_previewed && _previewed->IsSame(entry)) return;
  CloseContentPreview(PreviewCloseReasonReplaced);
  _previewed = entry;
  if (entry.type != Type::MemeCard) OnPreviewShowEvent();
  OnContentPreviewShowEvent(entry);
}
void CollectionsProvider::CloseContentPreview(const char* reason) {
  // Cleared before the events go out, so a handler that closes again finds nothing and no close is
  // sent twice.
  const std::optional<Entry> entry = std::exchange(_previewed, std::nullopt);
  if (!entry) return;
  if (entry->type != Type::MemeCard) OnPreviewCloseEvent();
  OnContentPreviewCloseEvent(*entry, reason);
}

// Its own view is its preview.
void CollectionsProvider::ShowMemeCard(const Entry& entry) {
  // Gives null both for an entry without an item and for an item of another kind, and then nothing
  // opens.
  auto* card = dynamic_cast<state::NonConsumableObject*>(_catalogue.GetItemObject(entry));
  if (!card) return;
  // Set just for the length of the call, so OnCardOpened can tell a card tapped in the book from
  // one opened elsewhere. This works as long as the opened event is raised within ShowMemeCard.
  _pendingMemeCard = entry;
  _memes.ShowMemeCard(card);
  _pendingMemeCard.reset();
}
void CollectionsProvider::OnCardOpened(const state::ItemObject& card) {
  if (_pendingMemeCard && _pendingMemeCard->itemId == card.id) return OpenContentPreview(*_pendingMemeCard);
  // A card that was not asked for here has opened, which ends the preview of the one from the
  // book.
  if (_previewed && _previewed->type == Type::MemeCard) CloseContentPreview(PreviewCloseReasonReplaced);
}
void CollectionsProvider::OnCardClosed(const state::ItemObject& card) {
  // The id is compared so that closing some other card leaves the preview alone.
  if (_previewed && _previewed->type == Type::MemeCard && _previewed->itemId == card.id)
    CloseContentPreview(PreviewCloseReasonBack);
}

}  // namespace profile
