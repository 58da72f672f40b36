#pragma once
// The altar: a ring of stones with a cage, a heavy door and a sign. It notices when Verity comes into the ring.

#include "engine/anim/curve.h"
#include "engine/async/task.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/time/date_time.h"

namespace engine {
class AudioClip;
class AudioSource;
class Label;
}  // namespace engine

namespace adventures {

class VerityRadarTarget;

class VerityAltarView : public engine::Component {
 public:
  using Vec3 = engine::Vec3;
  // Set before it wakes; each but the point may be missing.
  engine::Ref<engine::Node> door, cage;
  engine::Ref<engine::Label> altarText;
  engine::Ref<engine::Node> verityPoint;                  // where it sits, and where the boss appears
  engine::Ref<VerityRadarTarget> radarTarget;             // while the cage stands
  Vec3 openedDoorRotation{0, 90, 0}, closedDoorRotation;  // degrees
  float doorCloseDuration = 1;                            // s
  engine::Ref<engine::AudioSource> audioSource;
  engine::Curve doorCloseCurve = engine::Curve::EaseInOut(0, 0, 1, 1);

  engine::Event<> OnFollowerTriggeredEvent;  // once, until ResetTrigger

  engine::Node* VerityPoint() const { return verityPoint.Get(); }
  void SetupAsWaitingForFollower();
  void SetupAsCaptured(core::TimeSpan remaining);
  void SetupAsBossSpawned();
  void SetupAsBossKilled() { SetupAsBossSpawned(); }
  void UpdateTimerText(core::TimeSpan remaining);
  void ResetTrigger() { _isTriggered = false; }
  static engine::Task<> AnimateCloseDoorAsync(engine::Ref<VerityAltarView> self,
                                              const engine::AudioClip* sound);

  static std::string TimerText(core::TimeSpan remaining);

  void OnCreated() override { ApplyDoorLocalRotation(openedDoorRotation); }
  void OnTriggerEnter(engine::Collider& other) override { NoteFollower(other); }
  void OnTriggerStay(engine::Collider& other) override { NoteFollower(other); }

 private:
  void NoteFollower(const engine::Collider& other);
  void ApplyDoorLocalRotation(Vec3 degrees);
  void SetCageVisible(bool visible);
  void UpdateText(const std::string& text);

  bool _isTriggered = false, _isDoorAnimating = false;
};

}  // namespace adventures
