#pragma once
// Counts what happens in the gameplay scene: quests that were looked at, missions that open something in the
// shop.

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "game/core/screens/subscriptions.h"

namespace passes {
struct QuestNews;
class IQuestTracker;
}  // namespace passes
namespace story {
class IMission;
class MissionsHandler;
}  // namespace story

namespace state {

class CountersProvider;
class EventMachine;

class CountersHandler : public engine::Tracked {
 public:
  static constexpr const char* NoneCounter = "none";
  static constexpr const char* DailyQuestsCounter = "quests.cnt";
  static constexpr const char* AvailableProgressionsCounter = "progressions.cnt";
  static constexpr const char* CollectionsCounter = "collections.cnt";
  static constexpr const char* GiftsCounter = "gifts.cnt";
  static constexpr const char* ShopPrefixCounter = "Shop";
  static constexpr const char* IdsSplitter = ".";
  static const std::unordered_map<std::string, std::string>& MissionCounters();  // mission id to counter id
  static const std::vector<std::string>& PhoneCounters();  // summed on the phone's button

  explicit CountersHandler(CountersProvider& provider) : _provider(provider) {}
  void Init(EventMachine& eventMachine, passes::QuestNews* dailyQuests, story::MissionsHandler& missions);
  void AddListeners();
  void RemoveListeners();

 private:
  void OnDailyQuestsShow(const std::string&) { WatchDailyQuests(); }
  void OnQuest(passes::IQuestTracker&) { WatchDailyQuests(); }
  void WatchDailyQuests();
  void OnMissionComplete(story::IMission* mission);

  CountersProvider& _provider;
  EventMachine* _eventMachine = nullptr;
  engine::Ref<passes::QuestNews> _dailyQuests;
  engine::Ref<story::MissionsHandler> _missions;
  core::Subscriptions _listening;
};

}  // namespace state
