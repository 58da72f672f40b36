#pragma once
// Steps that wait until the player owns or buys something. What is only rented never counts.

#include "game/story/missions/abstract_mission.h"

namespace shop {
class FoodItem;
}
namespace state {
class InventorySlot;
}

namespace story {

class DialogueTree;
class DialogueTreeData;

ENGINE_ENUM(InventoryComparisonType, Any, All);

class MissionInventoryData : public AbstractMissionData {
 public:
  std::vector<state::ItemObject*> items;
  std::vector<MapMarkerItemObject> markersMapping;
  InventoryComparisonType comparisonType = InventoryComparisonType::Any;
  bool removeItemsOnFail = false;  // and at each start
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Find one of the items, or all.
class MissionInventory : public AbstractMission<MissionInventoryData> {
  bool IsMetOnArrival() const override { return false; }  // it may lie behind him
  std::string GetTitle() const override;
  void ResetMissionState() override;
  void StartMission() override;
  void Check();

  int _collectedCount = 0;
};

class MissionInventoryCountDialogueData : public AbstractMissionData {
 public:
  state::ItemObject* item = nullptr;
  int count = 0;
  bool decrement = false;                          // the character takes them
  core::WordIDs dialogueTitle = core::kEmptyWord;  // while the player has enough
  DialogueTreeData* dialogue = nullptr;
  map::MarkerSettings characterMarker;
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Get so many of an item, and bring them to the character.
class MissionInventoryCountDialogue : public AbstractMission<MissionInventoryCountDialogueData> {
  std::string GetTitle() const override;
  void StartMission() override;
  void CleanUp() override;
  void Check();
  void OnDialogueComplete();

  std::shared_ptr<DialogueTree> _dialogue;
  bool _isDialogueStage = false;
};

class MissionMemeCardData : public AbstractMissionData {
 public:
  std::vector<state::NonConsumableObject*> cards;
  bool removeCardsOnFail = false;  // and at each start
  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;
};

// Find all the cards.
class MissionMemeCard : public AbstractMission<MissionMemeCardData> {
  std::string GetTitle() const override { return GetTitleWithCounter(_collectedCount, Data().cards.size()); }
  void ResetMissionState() override;
  void StartMission() override;
  void Check();

  int _collectedCount = 0;
};

class MissionFoodData : public AbstractMissionData {
 public:
  shop::FoodItem* item = nullptr;
  void Fields(engine::Archive& a) override;
};

// Buy this food.
class MissionFood : public AbstractMission<MissionFoodData> {
  bool IsMetOnArrival() const override { return false; }  // there are other stands beside it
  void StartMission() override;
};

}  // namespace story
