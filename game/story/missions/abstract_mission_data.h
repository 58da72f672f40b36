#pragma once
// What a designer says about a mission, or about one step of it, whatever its kind. The story lies in content/story.

#include <string>
#include <vector>

#include "game/map/navigation/target_options.h"
#include "game/state/inventory/items.h"
#include "game/story/missions/mission_records.h"
#include "game/story/missions/mission_reward.h"

namespace story {

class AbstractMissionData : public engine::Asset {
 public:
  using Report = std::function<void(std::string)>;

  std::string id;  // unique among missions and steps
  core::WordIDs title = core::kEmptyWord;
  bool isSilent = false;        // no widget, no closing show
  bool closingMission = false;  // it ends with the show that pays the reward
  MissionReward reward;

  // --- how the player is led ---
  bool useMarkers = false;          // the targets are on the map
  bool hideCloseupMarkers = false;  // but not while he is near
  std::vector<core::WorldId*> targets;
  std::vector<map::ZoneData> zones;  // to be searched

  // --- what is there while it runs ---
  std::vector<core::WorldId*> objects;
  std::vector<BotSpawnSettings> guards;
  std::vector<state::ItemObject*> inventoryToRemove;  // at its start
  std::vector<state::ItemCollection> inventoryToAdd;  // at its completion, topped up to these amounts
  std::vector<state::ItemCollection>
      inventoryIfOwned;  // all of this too, if he has one of those weapons already

  // --- how it is lost ---
  bool failOnArrest = false, failOnDeath = false;
  bool limitedByTimer = false, timerAutostart = false;
  float timerTime = 0;  // seconds

  // --- who takes part ---
  MissionCharacterId character = MissionCharacterId::None;
  core::WorldId* meetingPointId = nullptr;
  bool useFastTraveling = false;
  core::WorldId* fastTravelingDestinationPointId = nullptr;
  float fastTravelingSpawnDistance = 15;  // metres from the destination at which the player arrives
  float fastTravelingErrorDistance = 10;  // metres around there in which ground is looked for

  void Fields(engine::Archive& a) override;
  void Check(const Report& report) const override;

 protected:
  void CheckShown(const core::WorldId* target, const char* field, const Report& report) const;
  static void CheckBots(const std::vector<BotSpawnSettings>& bots, const char* field, const Report& report);
};

}  // namespace story
