#include "game/scene/screens/dynamic_world_ui_handler.h"

#include "game/scene/gameplay/game_play_handler.h"
#include "game/state/events/event_machine.h"
#include "game/state/events/event_payloads.h"
#include "game/ui/world/health_slider.h"
#include "game/ui/world/message_bubble.h"

namespace scene {

DynamicWorldUIHandler::DynamicWorldUIHandler(core::ICoroutineHandler& coroutines,
                                             state::EventMachine& eventMachine,
                                             DynamicWorldUIBindings bindings)
    : _coroutines(coroutines), _eventMachine(eventMachine), _bindings(std::move(bindings)) {}

void DynamicWorldUIHandler::AddListeners() {
  _eventMachine.OnMessageBubble.Add(this, &DynamicWorldUIHandler::OnMessageBubble);
}

void DynamicWorldUIHandler::RemoveListeners() {
  _eventMachine.OnMessageBubble.Remove(this, &DynamicWorldUIHandler::OnMessageBubble);
}

PooledItem<ui::HealthSlider>& DynamicWorldUIHandler::PoolHealthSlider() {
  return _healthPool.Pool(_bindings.healthSliderTemplate);
}

void DynamicWorldUIHandler::OnMessageBubble(const state::MessageBubbleData& data) {
  _coroutines.StartCoroutine(SpawnMessageBubble(data.Transform, data.Duration));
}

engine::Routine DynamicWorldUIHandler::SpawnMessageBubble(engine::Ref<engine::Node> target, float duration) {
  engine::Ref<PooledItem<ui::MessageBubble>> bubble = _bubblePool.Pool(_bindings.messageBubbleTemplate);
  bubble->GetItem().Show(target.Get(), duration);
  co_yield engine::Wait::Seconds(duration + MessageBubbleReleaseDelay);
  if (bubble) bubble->Release();
}

static const SceneObject<DynamicWorldUIHandler> row("DynamicWorldUIHandler", [](GamePlayHandler& game) {
  return std::make_unique<DynamicWorldUIHandler>(
      game, *game.EventMachine, DynamicWorldUIBindings{{"ui/message_bubble"}, {"ui/health_slider"}});
});

}  // namespace scene
