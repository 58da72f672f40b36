#pragma once
// Turns what happens in the city into reports. Each family of them is a file of its own beside this one and listens to
// the scene's objects; Init names them all.

#include <memory>
#include <vector>

#include "game/core/base/forward.h"

namespace scene {
class GamePlayHandler;
}

namespace services {

class EventFamily;

class AnalyticsHandler {
 public:
  explicit AnalyticsHandler(AnalyticsProvider& provider);
  ~AnalyticsHandler();
  void Init(scene::GamePlayHandler& game);
  void AddListeners();
  void RemoveListeners();
  void Starting();

 private:
  AnalyticsProvider& _provider;
  std::vector<std::unique_ptr<EventFamily>> _families;
};

}  // namespace services
