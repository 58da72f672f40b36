#pragma once
// For an advert, a circle on the map in which a card lies that he hasn't found. It goes with the card, or in time.

#include <map>
#include <string>

#include "engine/base/event.h"
#include "engine/math/vec.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "game/core/base/forward.h"
#include "game/core/screens/subscriptions.h"
#include "game/core/time/worker.h"

namespace map {
class MissionArrowModule;
class RadarTargetEntity;
}  // namespace map
namespace player {
class PlayerHandler;
}

namespace profile {

class MemesProvider;

// What the scene gives it: where the cards lie, and the circle.
class MemesHintBindings : public engine::Component {
 public:
  std::map<std::string, engine::Vec3> cards;  // by the items' names
  engine::Ref<engine::Node> hintZone;
  engine::Ref<map::RadarTargetEntity> hintIcon;
};

class MemesHintController : public engine::Tracked {
 public:
  MemesHintController(core::ICoroutineHandler& host, MemesProvider& memes, MemesHintBindings& scene);
  void Init(player::PlayerHandler& player, map::MissionArrowModule& arrow);
  void AddListeners();
  void RemoveListeners();

  engine::Event<> OnHintShowEvent, OnHintHideEvent;
  engine::Event<float> OnHintTimeUpdatedEvent;  // seconds that are left

  bool IsShown() const { return _scene.hintZone->IsActiveSelf(); }
  engine::Vec3 Target() const { return _target; }

 private:
  void OnShowHint(state::NonConsumableObject* card);
  void OnPicked(state::NonConsumableObject* card);
  void SetPoint(engine::Vec3 spot);
  void ProcessHint();
  void End();

  MemesProvider& _memes;
  MemesHintBindings& _scene;
  core::Worker _hintWorker;
  state::NonConsumableObject* _lastCard = nullptr;
  engine::Vec3 _target;
  float _startTime = 0;  // game time
  player::PlayerHandler* _player = nullptr;
  map::MissionArrowModule* _arrow = nullptr;
  core::Subscriptions _listening;
};

}  // namespace profile
