#pragma once

namespace map {
class NavigatorModule;
}
namespace scene {
class GamePlayHandler;
}

namespace passes {

class DailyQuestsProvider;

// What trackers may use of the running city. It has all handlers and services.
struct QuestContext {
  scene::GamePlayHandler& Game;
  map::NavigatorModule& Navigator;
  DailyQuestsProvider& Quests;
};

}  // namespace passes
