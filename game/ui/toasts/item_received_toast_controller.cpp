#include "game/ui/toasts/item_received_toast_controller.h"

#include "engine/engine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/core/screens/pressed_by_key.h"
#include "game/core/screens/screen_plan.h"
#include "game/core/text/ln.h"
#include "game/core/text/numbers.h"
#include "game/core/text/strings.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/first_minutes.h"
#include "game/machines/arcade/arcade_provider.h"
#include "game/pets/upgrades/progression_provider.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/loot_data.h"
#include "game/state/events/reward_unlock_toast_data.h"
#include "game/state/inventory/inventory_machine.h"
#include "game/state/inventory/items.h"
#include "game/ui/toasts/receive_item_screen.h"

namespace ui {
namespace {

using core::Ln;
using core::WordIDs;

template <class Kind>
bool Is(const state::ItemObject* item) {
  return dynamic_cast<const Kind*>(item) != nullptr;
}

}  // namespace

ItemReceivedToastController::ItemReceivedToastController(
    ReceiveItemScreen& window, state::EventMachine& eventMachine, state::InventoryMachine& inventory,
    services::AdvertsProvider& adverts, pets::ProgressionProvider& upgrades, machines::ArcadeProvider& arcade)
    : _window(window),
      _eventMachine(eventMachine),
      _inventory(inventory),
      _adverts(adverts),
      _upgrades(upgrades),
      _arcade(arcade) {}

void ItemReceivedToastController::AddListeners(bool showsItems) {
  _listening.Add(_eventMachine.OnLootPresent, this, &ItemReceivedToastController::OnLootPresent);
  if (!showsItems) return;
  _listening.Add(_inventory.State.OnCreatedEvent, this, &ItemReceivedToastController::OnItemGiven);
  for (auto* channel : {&_eventMachine.OnMissionItemPicked, &_eventMachine.OnZoneWeaponPicked,
                        &_eventMachine.OnRampageItemReceived, &_eventMachine.OnCollectionsRewardReceived}) {
    _listening.Add(*channel, this, &ItemReceivedToastController::ShowItem);
  }
  _listening.Add(_arcade.OnItemWon, [this](state::ItemObject* item) { ShowItem(item, 0); });
  _listening.Add(_upgrades.OnProgressionUpdatedEvent, this, &ItemReceivedToastController::OnUpgraded);
}

void ItemReceivedToastController::OnUpgraded(const pets::VariantEntry& entry) {
  const WordIDs caption = entry.Type == core::ProgressionTypes::Pet     ? WordIDs::progression_pet_given
                          : entry.Type == core::ProgressionTypes::Robot ? WordIDs::progression_robot_given
                                                                        : WordIDs::progression_car_given;
  if (state::ItemObject* item = entry.GetCurrentStep().UnlockedItemObject) ShowGranted({item, 0, caption});
}

void ItemReceivedToastController::ShowItem(state::ItemObject* item, int amount) {
  if (item) Grant({item, amount, WordIDs::inventory_item_got});
}

// A window below it would stop the game, and with it the wipe: nobody could close it.
static bool IsBehindWipe() {
  engine::Box* top = engine::TheUi().BoxAt(engine::TheUi().ScreenSize() * 0.5f);
  return top && top->GetCanvas()->Order() == core::CanvasOrder::kWipe;
}

void ItemReceivedToastController::OnLootPresent(const state::LootData& loot) {
  // What an advert brings is small; its card still covers the game.
  if (!loot.Headline && core::IsGameCovered() && !IsBehindWipe() && _window && !_window->IsPaused())
    return _window->ShowLootData(loot);
  state::RewardUnlockToastData toast{
      .Icon = loot.Icon,
      .HeadlineText = Ln::Get(loot.Headline.value_or(WordIDs::inventory_item_got)),
      .SubtitleText = loot.Title,
      .BadgeIcon = loot.BadgeIcon,
      .BadgeText = loot.BadgeText,
      .OnDismissed = loot.OnComplete};
  if (loot.HasBonus && !core::IsInFirstMinutes()) {
    toast.GoButtonText = core::Strings::GetXMultiplier(loot.Multiplier);
    toast.ShowAdsIcon = true;
    toast.OnGoClicked = [adverts = engine::Ref(_adverts), loot] {
      if (adverts) adverts->ShowRewarded(loot.Placement, loot.OnCompleteWithBonus, loot.OnComplete);
    };
  }
  _eventMachine.FireRewardUnlockToast(toast);
}

// Only what is lent; whoever gives something for good says so himself.
void ItemReceivedToastController::OnItemGiven(state::InventorySlot& slot) {
  if (!slot.IsTemporary()) return;
  if (Is<state::WeaponObject>(slot.Item)) {
    Grant({slot.Item, 0, WordIDs::inventory_item_weapon_rent});
  } else if (Is<state::AmmunitionObject>(slot.Item)) {
    ShowItem(slot.Item, slot.Amount);
  } else if (Is<state::VehicleObject>(slot.Item)) {
    ShowGranted({slot.Item, 0, WordIDs::inventory_item_got});
  }
}

void ItemReceivedToastController::Grant(GrantedItem granted) {
  _granted.push_back(granted);
  if (_granted.size() == 1) FlushLater(this).Forget();
}

engine::Task<> ItemReceivedToastController::FlushLater(engine::Ref<ItemReceivedToastController> self) {
  co_await engine::EndOfFrame();
  try {
    if (self) self->Flush();
  } catch (...) {
    core::CrashLogger::LogException(std::current_exception());
  }
}

void ItemReceivedToastController::Flush() {
  Batch batch = std::exchange(_granted, {});
  for (const GrantedItem& granted : Batch(batch)) {
    auto* weapon = dynamic_cast<state::WeaponObject*>(granted.Item);
    if (!weapon) continue;
    auto companion = FindCompanion(batch, *weapon);
    ShowGranted(granted, companion == batch.end() ? nullptr : &*companion);
    if (companion != batch.end()) batch.erase(companion);
  }
  for (const GrantedItem& granted : batch) {
    if (Is<state::WeaponObject>(granted.Item)) continue;
    if (granted.Item->type == state::ItemType::Ammunition) {
      _eventMachine.FireQuickMessageWithIcon(NameOf(granted), granted.Item->Icon());
    } else {
      ShowGranted(granted);
    }
  }
}

// Its ammunition; else, where it cannot be mistaken, the one consumable that came with it.
auto ItemReceivedToastController::FindCompanion(Batch& batch, const state::WeaponObject& weapon)
    -> Batch::iterator {
  auto ammunition =
      std::ranges::find(batch, static_cast<state::ItemObject*>(weapon.ammunitionType), &GrantedItem::Item);
  if (ammunition != batch.end()) return ammunition;
  bool isPlain = std::ranges::count_if(batch, Is<state::WeaponObject>, &GrantedItem::Item) == 1 &&
                 std::ranges::count_if(batch, Is<state::ConsumableObject>, &GrantedItem::Item) == 1;
  return isPlain ? std::ranges::find_if(batch, Is<state::ConsumableObject>, &GrantedItem::Item) : batch.end();
}

std::string ItemReceivedToastController::NameOf(const GrantedItem& granted) {
  std::string name = granted.Item->GetNameTranslation();
  return granted.Amount >= 2 ? name + " " + core::Strings::GetXMultiplier(granted.Amount) : name;
}

void ItemReceivedToastController::ShowGranted(const GrantedItem& granted, const GrantedItem* badge) {
  _eventMachine.FireRewardUnlockToast({.Icon = granted.Item->Icon(),
                                       .HeadlineText = Ln::Get(granted.Caption),
                                       .SubtitleText = NameOf(granted),
                                       .BadgeIcon = badge ? badge->Item->Icon() : core::IconSource(),
                                       .BadgeText = badge ? core::Number(badge->Amount) : ""});
}

}  // namespace ui
