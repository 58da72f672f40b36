#pragma once
// The star that turns above the collector's booth as long as its quest of the day waits.

#include "engine/scene/node.h"
#include "game/core/base/forward.h"

namespace passes {

struct EventActionSceneBindings {
  engine::Ref<engine::Node> attractorPosition;  // of the booth
};

class EventActionHandler : public engine::Tracked {
 public:
  EventActionHandler(EventActionProvider& data, engine::Ref<engine::Node> place)
      : _data(data), _place(place) {}
  ~EventActionHandler() { Dispose(); }
  void Starting();
  void Dispose();

  engine::Ref<engine::Node> attractor;  // empty while it is away

 private:
  EventActionProvider& _data;
  engine::Ref<engine::Node> _place;
};

}  // namespace passes
