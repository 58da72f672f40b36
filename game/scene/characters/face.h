#pragma once
// A face that blinks, gets angry when its owner is hurt, and closes its eyes when he dies.

#include "engine/scene/component.h"
#include "game/core/base/enums.h"

namespace engine {
class MeshRenderer;
}
namespace core {
struct FaceInfo;
class FacesCatalog;
}  // namespace core
namespace npc {
class NpcBrain;
}

namespace scene {

enum class FaceState { Opened, Closed, Rage };

class Face : public engine::Component {
 public:
  static constexpr float kSetBack = 0.02f;  // metres by which it moves its node backwards when it is created

  const core::FacesCatalog* facesCatalog = nullptr;
  core::FaceType faceType = core::FaceType::Universal;
  // One of them shows at a time. Any may be missing.
  engine::Ref<engine::MeshRenderer> openedEyesMesh, closedEyesMesh, rageMesh;
  bool disableMaterialInit = false;

  void SetFace(const core::FaceInfo& face);
  void OpenEyes() { Show(FaceState::Opened); }
  void CloseEyes() { Show(FaceState::Closed); }
  void Rage() { Show(FaceState::Rage); }
  FaceState State() const { return _state; }

  // The eyes stay shut until he wakes, whoever asks them to blink.
  void Sleep();
  void Wake();

  void StartBlinking();
  void StopBlinking();
  bool CanBlinking() const;

  void OnCreated() override;
  void OnEnabled() override { _sleeps = false, OpenEyes(); }

 private:
  void Show(FaceState state);
  bool IsDead() const;
  void OnDamaged();
  void OnDead();
  engine::Routine Blink();
  engine::Routine ShowRage();

  float _blinkInterval = 0, _blinkDuration = 0, _rageDuration = 0;  // seconds; its own, drawn once
  float _rageChance = 0;
  FaceState _state = FaceState::Opened;
  bool _sleeps = false;
  engine::Ref<npc::NpcBrain> _ai;
  engine::RoutineHandle _blinking;
};

}  // namespace scene
