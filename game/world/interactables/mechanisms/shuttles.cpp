/*
 * Moves a node between its first position and another with a tween, each Interact swapping the
 * goal. The steps go through MoveTo, which a plain shuttle applies at once, while InteractiveLift
 * keeps the latest for its own OnUpdate.
 */
#include "game/world/interactables/mechanisms/shuttles.h"

#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/player/movement/player_controller.h"

namespace world {

void Shuttle::OnCreated() { _initialLocalPosition = GetNode().LocalPosition(); }

void Shuttle::Interact() {
  _tween.Stop();
  _state = !_state;
  auto start = [this] {
    if (feedback) feedback->PlayFeedbacks(GetNode().Position(), 1);
  };
  auto arrive = [this] {
    if (feedback) feedback->StopFeedbacks();
  };
  // Starts from where it is now, so turning back makes no jump. The rest of the way still takes
  // the whole `duration`.
  _tween = engine::TheTweens().Value<engine::Vec3>(
      this, GetNode().LocalPosition(), _state ? _otherPosition : _initialLocalPosition,
      [this](engine::Vec3 position) { MoveTo(position); },
      {.duration = duration, .onStart = start, .onComplete = arrive});
}

void Shuttle::MoveTo(engine::Vec3 localPosition) { GetNode().SetLocalPosition(localPosition); }

int InteractiveLift::UpdateOrder() const { return player::kRigPlatforms; }

void InteractiveLift::OnUpdate() {
  // Without a new step the node is left alone.
  if (_next) GetNode().SetLocalPosition(*_next);
  _next.reset();
}

}  // namespace world
