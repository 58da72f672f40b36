/*
 * Runs the steps that wait for items, cards or a food purchase, driven by events rather than by a
 * tick. The item and card steps recount their whole list on such an event instead of adding up
 * changes. StartMission subscribes, announces the start and, except for food, calls Check once,
 * since the player may already have what is asked. The amount step goes back and forth between
 * gathering and talking until the dialogue is over. Food waits for a purchase made after the
 * start.
 */
#include "game/story/missions/kinds/collection_missions.h"

#include "engine/data/archive.h"
#include "game/core/text/ln.h"
#include "game/core/text/word_ids.h"
#include "game/map/navigation/target_list.h"
#include "game/profile/memes_provider.h"
#include "game/shop/catalogue/food_list.h"
#include "game/state/events/event_machine.h"
#include "game/state/inventory/inventory_object.h"
#include "game/story/dialogues/dialogue_tree.h"
#include "game/story/missions/cast/mission_character_controller.h"
#include "game/story/missions/cast/mission_inventory_controller.h"
#include "game/story/missions/mission_factory.h"

namespace story {

using state::InventorySlot;

MISSION_KIND(MissionInventory, MissionInventoryData);
MISSION_KIND(MissionInventoryCountDialogue, MissionInventoryCountDialogueData);
MISSION_KIND(MissionMemeCard, MissionMemeCardData);
MISSION_KIND(MissionFood, MissionFoodData);

namespace {

// Subscribes one handler to the creation, removal and change of slots, and passes on just those of
// slots that are not temporary. The pack after the slot lets the same handler fit events with
// different further arguments. onChange is copied into it, so the caller's lambda need not outlive
// this call.
void ListenToOwnedItems(core::Subscriptions& listening, state::InventoryObject& inventory,
                        const std::function<void()>& onChange) {
  auto tell = [onChange](InventorySlot& slot, auto...) {
    if (!slot.IsTemporary()) onChange();
  };
  listening.Add(inventory.OnCreated, tell);
  listening.Add(inventory.OnRemoved, tell);
  listening.Add(inventory.OnChanged, tell);
}

}  // namespace

// --- items ---

void MissionInventoryData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("items", items)("markersMapping", markersMapping)("comparisonType", comparisonType);
  a("removeItemsOnFail", removeItemsOnFail);
}

void MissionInventoryData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (items.empty()) report("items is empty");
}

std::string MissionInventory::GetTitle() const {
  bool needsAll = Data().comparisonType == InventoryComparisonType::All;
  return GetTitleWithCounter(_collectedCount, needsAll ? Data().items.size() : 1);
}

void MissionInventory::StartMission() {
  // The reset comes before the subscriptions, so items that removeItemsOnFail takes away do not
  // set off Check.
  ResetMissionState();
  ListenToOwnedItems(Listening, Context().InventoryObject, [this] { Check(); });
  OnStartedEvent(this);
  Check();
}

void MissionInventory::Check() {
  auto isHeld = [this](const state::ItemObject* item) {
    return Context().InventoryObject.HasPersistentItem(item);
  };
  // Markers go as soon as their item is held, in both comparison modes, and Check does not bring
  // them back if the item is lost.
  for (const MapMarkerItemObject& mapping : Data().markersMapping) {
    if (isHeld(mapping.item)) HideMapMarker(mapping.marker);
  }
  int count = int(std::ranges::count_if(Data().items, isHeld));
  // One item is enough here. The count is not stored in this mode, so no update is sent before
  // completion.
  if (Data().comparisonType == InventoryComparisonType::Any) {
    if (count > 0) CompleteMission();
    return;
  }
  // Stores the new count and stops if it equals the old one, as after a change to some other item.
  // With three items asked and two held, finding the third goes from 2 to 3, sends an update and
  // completes; losing one goes from 2 to 1 and sends just the update.
  if (std::exchange(_collectedCount, count) == count) return;
  if (Data().items.size() > 1) OnUpdatedEvent(this, "check_inventory");
  if (count == int(Data().items.size())) CompleteMission();
}

void MissionInventory::ResetMissionState() {
  MissionBase::ResetMissionState();
  // With the flag set, the whole list is gone through, whether or not an item was found during
  // this mission.
  if (!Data().removeItemsOnFail) return;
  for (const state::ItemObject* item : Data().items)
    Context().MissionInventoryController.RemoveFromInventory(item);
}

// --- an amount for the character ---

void MissionInventoryCountDialogueData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("item", item)("count", count)("decrement", decrement)("dialogueTitle", dialogueTitle)("dialogue",
                                                                                          dialogue);
  a("characterMarker", characterMarker);
}

void MissionInventoryCountDialogueData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (character == MissionCharacterId::None) report("character is missing");
  if (!item) report("item is missing");
  if (!dialogue || dialogue->items.empty()) report("dialogue is missing or has no lines");
}

std::string MissionInventoryCountDialogue::GetTitle() const {
  return _isDialogueStage ? core::Ln::Get(Data().dialogueTitle) : MissionBase::GetTitle();
}

void MissionInventoryCountDialogue::StartMission() {
  // Made before the subscriptions, because OnCompleteEvent belongs to this object, and Check later
  // hands the same one to the character.
  _dialogue = DialogueTree::CreateFromData(*Data().dialogue);
  ListenToOwnedItems(Listening, Context().InventoryObject, [this] { Check(); });
  Listening.Add(_dialogue->OnCompleteEvent, this, &MissionInventoryCountDialogue::OnDialogueComplete);
  Context().CharacterController.PlayRole(Data().character);
  map::TargetOptions marker = OptionsFor(Data().characterMarker);
  // Hidden at first, to match _isDialogueStage being false; Check shows it once there is enough.
  marker.Visible = false;
  Targets->AddTarget(Point(Data().meetingPointId), marker);
  OnStartedEvent(this);
  Check();
}

void MissionInventoryCountDialogue::Check() {
  auto slot = Context().InventoryObject.GetSlot(Data().item);
  // No slot and a temporary slot both count as 0. With a count of 5, holding 4 is not enough and
  // holding 5 is.
  bool isEnough = (slot && !slot->IsTemporary() ? slot->Amount : 0) >= Data().count;
  // Acts on a change of stage alone, so going from 6 to 7 when 5 are asked does not set the
  // dialogue again. A first call with too few also ends here, as the flag is still false.
  if (std::exchange(_isDialogueStage, isEnough) == isEnough) return;
  MissionCharacterController& characters = Context().CharacterController;
  if (isEnough) {
    Targets->Show(Point(Data().meetingPointId));
    characters.SetCharacterDialogue(Data().character, _dialogue, MissionIconType::Exclamation);
  } else {
    Targets->Hide(Point(Data().meetingPointId));
    characters.UnsetCharacterDialogue(Data().character);
    characters.ActivateCharacterBot(Data().character, Data().meetingPointId, GetID());
  }
  OnUpdatedEvent(this, isEnough ? "valid" : "not_valid");
}

// Taken first, so that the save that comes with the reward has both.
void MissionInventoryCountDialogue::OnDialogueComplete() {
  // Otherwise taking the items would call Check through the inventory events, and with too few
  // left it would switch back to gathering in the middle of completion.
  Listening.Clear();
  if (Data().decrement) Context().InventoryObject.AddItem(Data().item, -Data().count);
  CompleteMission();
}

void MissionInventoryCountDialogue::CleanUp() {
  // The character holds the dialogue in this stage alone. Emptying _dialogue makes a second call
  // do nothing.
  if (_isDialogueStage && std::exchange(_dialogue, nullptr)) {
    Context().CharacterController.UnsetCharacterDialogue(Data().character);
  }
}

// --- cards ---

void MissionMemeCardData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("cards", cards)("removeCardsOnFail", removeCardsOnFail);
}

void MissionMemeCardData::Check(const Report& report) const {
  AbstractMissionData::Check(report);
  if (cards.empty()) report("cards is empty");
}

void MissionMemeCard::StartMission() {
  // Cards are removed before the pick event is listened to, and the first Check then counts what
  // is left.
  ResetMissionState();
  Listening.Add(Context().MemesService.OnMemeCardPickedEvent, [this](auto*) { Check(); });
  OnStartedEvent(this);
  Check();
}

void MissionMemeCard::Check() {
  int count = int(std::ranges::count_if(
      Data().cards, [this](auto* card) { return Context().MemesService.IsCollected(card); }));
  // An unchanged count ends here, which includes a first Check that finds no cards. When a single
  // card is asked, no update is sent, as completion follows directly.
  if (std::exchange(_collectedCount, count) == count) return;
  if (Data().cards.size() > 1) OnUpdatedEvent(this, "check_card");
  if (count == int(Data().cards.size())) CompleteMission();
}

void MissionMemeCard::ResetMissionState() {
  MissionBase::ResetMissionState();
  if (Data().removeCardsOnFail) Context().MemesService.RemoveCards(Data().cards);
}

// --- food ---

void MissionFoodData::Fields(engine::Archive& a) {
  AbstractMissionData::Fields(a);
  a("item", item);
}

void MissionFood::StartMission() {
  Listening.Add(Context().EventCore.OnFoodPurchased, [this](shop::FoodItem* item) {
    // Compared by pointer, so it has to be the very same object; other food leaves the mission
    // waiting.
    if (item == Data().item) CompleteMission();
  });
  OnStartedEvent(this);
}

}  // namespace story
