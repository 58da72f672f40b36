#pragma once
// The red glow in which a gang waits. Whoever steps into it begins the fight; while it rests a sign over it counts down.

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/tags_layers.h"

namespace engine {
class Collider;
}
namespace ui {
class WorldSign;
}

namespace minigames {

class RampageTriggerView : public engine::Component {
 public:
  static constexpr float kRadius = 3;  // metres
  static void Build(engine::Node& node);

  core::LayerSet targetLayer;
  engine::Ref<engine::Collider> triggerCollider;
  engine::Ref<engine::Node> zone, awake;  // the ring, and what burns over it unless it rests

  engine::Event<RampageTriggerView&> OnTriggered, OnEnabledEvent, OnDisabledEvent;

  int Id() const { return ObjectId(); }
  bool IsActiveNow() const { return _isActive; }  // near enough to the player
  bool IsLocked() const { return _isLocked; }     // between two levels
  void Enable();
  void Disable();
  void SetLocked(bool locked);
  void UpdateTimer(int64_t remainingSeconds);

  void OnTriggerEnter(engine::Collider& other) override;

 private:
  engine::Ref<ui::WorldSign> _timer;
  bool _isActive = false, _isLocked = false;
};

}  // namespace minigames
