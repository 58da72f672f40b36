#pragma once
// The remote mine: the first press throws it, the next one sets it off. One is out at a time, and one that gets
// lost comes back to the inventory.

#include <string>

#include "engine/base/event.h"
#include "game/weapons/kit/throwable.h"
#include "game/weapons/kit/throwing.h"

namespace weapons {

class RemoteMine;

class RemoteMineThrowable : public Throwable {
 public:
  using Throwable::Throwable;
  engine::Event<RemoteMine&> OnMineFiredEvent;

 protected:
  void OnFired(ThrowableBullet& bullet) override;
};

// Stands behind the MotionPlayer that pushes its button.
class RemoteMineDetonator : public engine::Component {
 public:
  engine::Event<> OnButtonPushedEvent, OnButtonReleasedEvent;
  void Push();  // nothing while it is not in the hand

  void OnCreated() override;

 private:
  void OnMark(const std::string& mark);
};

class RemoteMineThrowing : public Throwing {
 public:
  static constexpr float DetonatorFireDelay = 0.2f, MineActivationDelay = 0.2f;  // seconds

  engine::Ref<RemoteMineDetonator> detonator;
  engine::Ref<engine::Node> mineHand, detonatorHand;
  const engine::Sprite *mineButtonIcon = nullptr, *detonatorButtonIcon = nullptr;

  void Subscribe() override;
  void Unsubscribe() override;

  void OnEnabled() override;
  void OnUpdate() override;

 protected:
  void Fire() override;
  void Release() override;

 private:
  RemoteMineThrowable& Launcher() const { return static_cast<RemoteMineThrowable&>(*throwable); }
  void OnMinePlaced(RemoteMine& mine);
  void Detonate();
  void TakeBack();
  void SetPlacedMine(RemoteMine* mine);
  void ChooseHand();

  engine::Ref<RemoteMine> _placedMine;
  float _placedTime = 0;
};

}  // namespace weapons
