#include "game/world/interactables/mechanisms/shuttles.h"

#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"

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
  _tween = engine::TweenLocalPosition(GetNode(), _state ? _otherPosition : _initialLocalPosition,
                                      {.duration = duration, .onStart = start, .onComplete = arrive});
}

}  // namespace world
