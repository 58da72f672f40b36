#include "game/ui/animation/idle_animations.h"

#include "engine/scene/node.h"

namespace ui {

namespace ease = engine::ease;
using engine::Loop;
using engine::Vec3;
using engine::Wait;

void AniLootBox::OnEnabled() {
  Stop();
  _loop = StartCoroutine(Animate());
}

void AniLootBox::Stop() {
  StopCoroutine(_loop);
  for (engine::Tween* tween : {&_shakeAnimation, &_moveAnimation, &_rotateAnimation}) tween->Stop();
}

engine::Routine AniLootBox::Animate() {
  while (true) {
    _shakeAnimation = engine::TweenShake(*_body, {}, {Intensity, 0, Intensity},
                                         {.duration = Duration, .delay = Delay, .ease = ease::Linear});
    co_yield Wait::For(_shakeAnimation.End());
    co_yield Hop(RiseHeight, RiseDuration);
    co_yield Hop(0, FallDuration);
  }
}

Wait AniLootBox::Hop(float height, float seconds) {
  _rotateAnimation = engine::TweenRotateBy(*_body, {0, RotationAngle, 0}, false,
                                           {.duration = seconds, .ease = ease::Linear});
  _moveAnimation =
      engine::TweenLocalPosition(*_body, Vec3::Up() * height, {.duration = seconds, .ease = ease::Out});
  return Wait::For(_moveAnimation.End());
}

void AniWorldIcon::OnCreated() {
  _originalPosition = GetNode().LocalPosition();
  _originalRotation = GetNode().LocalRotation();
  _bottomPosition = _originalPosition - Vec3::Up() * paramPingPongHeight;
  _topPosition = _originalPosition + Vec3::Up() * paramPingPongHeight;
}

void AniWorldIcon::OnEnabled() {
  GetNode().SetLocalPose(_originalPosition, _originalRotation);
  IdleState();
}

// Also a pop-up that is under way: its spin would never end once another one has begun.
void AniWorldIcon::StopAll() {
  for (engine::Tween* tween :
       {&_idleMovingAnimation, &_idleRotatingAnimation, &_popupMovingAnimation, &_popupRotatingAnimation}) {
    tween->Stop();
  }
}

void AniWorldIcon::IdleState() {
  StopAll();
  _idleMovingAnimation = engine::TweenLocalPosition(GetNode(), _bottomPosition, _topPosition,
                                                    {.duration = 1, .loop = Loop::PingPong});
  _idleRotatingAnimation =
      engine::TweenRotateBy(GetNode(), {0, 180, 0}, false, {.duration = 2, .loop = Loop::Restart});
}

void AniWorldIcon::TriggeredState() {
  StopAll();
  _popupRotatingAnimation =
      engine::TweenRotateBy(GetNode(), {0, RotationDegree, 0}, false,
                            {.duration = rotationDuration, .ease = ease::Linear, .loop = Loop::Restart});
  _popupMovingAnimation = engine::TweenLocalPosition(
      GetNode(), GetNode().LocalPosition() + Vec3::Up() * paramPopupHeight,
      {.duration = popupDuration, .ease = ease::OutStrong, .onComplete = [this] { ReturnBack(); }});
}

void AniWorldIcon::ReturnBack() {
  _popupMovingAnimation = engine::TweenLocalPosition(GetNode(), _bottomPosition,
                                                     {.duration = returnBackDuration,
                                                      .delay = popupHoldDuration,
                                                      .ease = ease::Out,
                                                      .onStart = [this] { _popupRotatingAnimation.Stop(); },
                                                      .onComplete = [this] { IdleState(); }});
}

}  // namespace ui
