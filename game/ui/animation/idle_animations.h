#pragma once
// Things in the world that move by themselves to be noticed.

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace ui {

// Rattles, hops and turns, over and over.
class AniLootBox : public engine::Component {
 public:
  static constexpr float Intensity = 0.2f, RiseHeight = 0.5f;                                   // metres
  static constexpr float Duration = 1.2f, Delay = 1, RiseDuration = 0.2f, FallDuration = 0.2f;  // seconds
  static constexpr float RotationAngle = 180;

  explicit AniLootBox(engine::Node& body) : _body(body) {}
  void OnEnabled() override;
  void OnDestroyed() override { Stop(); }

 private:
  engine::Routine Animate();
  engine::Wait Hop(float height, float seconds);
  void Stop();

  engine::Ref<engine::Node> _body;
  engine::Tween _shakeAnimation, _moveAnimation, _rotateAnimation;
  engine::RoutineHandle _loop;
};

// Its node bobs and turns; triggered, it spins up into the air and comes back.
class AniWorldIcon : public engine::Component {
 public:
  static constexpr float RotationDegree = 360;
  float rotationDuration = 0.2f, popupDuration = 1.2f;        // seconds
  float returnBackDuration = 0.3f, popupHoldDuration = 0.8f;  // seconds
  float paramPopupHeight = 0.5f, paramPingPongHeight = 0.2f;  // metres

  void IdleState();
  void TriggeredState();
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void StopAll();
  void ReturnBack();

  engine::Vec3 _originalPosition, _bottomPosition, _topPosition;
  engine::Quat _originalRotation;
  engine::Tween _idleMovingAnimation, _idleRotatingAnimation, _popupMovingAnimation, _popupRotatingAnimation;
};

}  // namespace ui
