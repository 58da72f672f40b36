#pragma once
// A door that sinks into the ground to open.

#include "engine/anim/tween.h"
#include "engine/scene/component.h"

namespace engine {
class AudioClip;
}

namespace adventures {

class BiomeGate : public engine::Component {
 public:
  engine::Ref<engine::Node> door;
  float openDepth = 6.5f;     // metres that it sinks
  float openDuration = 2.5f;  // seconds
  bool bossArena = false;     // it shuts while the boss is being fought
  const engine::AudioClip *moveSound = nullptr, *stopSound = nullptr;
  float soundVolume = 0.8f, soundMaxDistance = 60;  // metres

  // At first it is shut.
  void SetOpen(bool open, bool animated);
  bool IsOpen() const { return _isOpen; }
  bool IsBossArena() const { return bossArena; }
  engine::Vec3 DoorPosition() const;

 private:
  void PlaySound(const engine::AudioClip* clip) const;

  engine::Vec3 _closedPosition;
  bool _hasClosedPosition = false, _isOpen = false;
  engine::Tween _move;
};

}  // namespace adventures
