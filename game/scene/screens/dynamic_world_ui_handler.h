#pragma once
// Speech bubbles and health bars that float over people.

#include "engine/async/routine.h"
#include "game/scene/objects/pool_handler.h"

namespace core {
class ICoroutineHandler;
}
namespace state {
struct MessageBubbleData;
}
namespace ui {
class HealthSlider;
class MessageBubble;
}  // namespace ui

namespace scene {

struct DynamicWorldUIBindings {
  core::TemplateReference messageBubbleTemplate, healthSliderTemplate;
};

class DynamicWorldUIHandler : public engine::Tracked {
 public:
  static constexpr float MessageBubbleReleaseDelay = 2;  // seconds in which a bubble can fade

  DynamicWorldUIHandler(core::ICoroutineHandler& coroutines, state::EventMachine& eventMachine,
                        DynamicWorldUIBindings bindings);
  void AddListeners();
  void RemoveListeners();

  // Whoever takes it gives it back.
  PooledItem<ui::HealthSlider>& PoolHealthSlider();

 private:
  void OnMessageBubble(const state::MessageBubbleData& data);
  engine::Routine SpawnMessageBubble(engine::Ref<engine::Node> target, float duration);

  core::ICoroutineHandler& _coroutines;
  state::EventMachine& _eventMachine;
  const DynamicWorldUIBindings _bindings;
  PoolHandler<ui::MessageBubble> _bubblePool;
  PoolHandler<ui::HealthSlider> _healthPool;
};

}  // namespace scene
