/*
 * Stops a timeline by setting its speed to 0 and remembers it, so that Resume can tell the
 * listeners and then set it to 1.
 */
#include "game/scene/scenarios/timeline_handler.h"

#include "game/scene/gameplay/game_play_handler.h"

namespace scene {

void TimelineHandler::Pause(engine::TimelineDirector& playable, PauseType type) {
  _playable = playable;
  playable.SetSpeed(0);
  OnPause(type);
}

void TimelineHandler::Resume() {
  if (_playable.IsEmpty()) return;
  // Emptied before the event, so a listener that calls Resume again returns at once.
  engine::Ref<engine::TimelineDirector> held = std::exchange(_playable, nullptr);
  OnResume();
  if (held) held->SetSpeed(1);
}

static const SceneObject<TimelineHandler> row(
    "TimelineHandler", [](GamePlayHandler&) { return std::make_unique<TimelineHandler>(); }, nullptr,
    &GamePlayHandler::TimelineHandler);

}  // namespace scene
