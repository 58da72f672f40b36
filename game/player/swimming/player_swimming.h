#pragma once
// In water up to his chest the walking player swims: his other ways of moving rest, and this one feeds the controller.

#include <optional>

#include "engine/base/event.h"
#include "game/player/movement/player_controller.h"
#include "game/player/swimming/player_swim_settings.h"
#include "game/scene/water/swim_splash.h"

namespace engine {
class AudioSource;
}
namespace scene {
class WaterEffectsConfig;
}

namespace player {

class PlayerSwimming : public engine::Component {
 public:
  static constexpr float DiveSpeedForFullSplash = 8;  // m/s

  explicit PlayerSwimming(const PlayerSwimSettings& settings = {}) : settings(settings) {}
  PlayerSwimSettings settings;

  // Both may be missing.
  void Init(engine::Node* cameraTransform, const scene::WaterEffectsConfig* effects);

  engine::Event<> OnEnterSwimEvent, OnExitSwimEvent, OnEnterUnderwaterEvent, OnExitUnderwaterEvent;

  bool IsSwimming() const { return _isSwimming; }
  bool IsUnderwater() const { return _isUnderwater; }  // with his head
  bool HasMoveInput() const;
  static float GetWaterSurfaceHeight();
  void ForceExit();

  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  void OnDisabled() override;
  int UpdateOrder() const override { return kRigMechanics - 1; }

 private:
  struct Climb {
    float ledge;     // its height
    float timeLeft;  // seconds after which something must be in his way
  };

  float HalfHeight() const;
  float ChestHeight() const;
  float HeadHeight() const;
  const engine::Node& Reference() const;
  bool WantsToSwim() const;
  void SetSwimming(bool swimming);
  void SetGroundMechanics(bool enabled);
  void UpdateUnderwater();
  void UpdateClimb(float seconds);
  std::optional<float> FindLedge() const;
  engine::Vec3 Velocity(float seconds);
  engine::Vec3 SwimVelocity(float seconds) const;
  engine::Vec3 SwimForward() const;
  void PlaySplashSound(float speed) const;
  void ShowWake(engine::Vec3 velocity);

  PlayerController* _playerController = nullptr;
  engine::Ref<engine::Node> _cameraTransform;
  std::optional<scene::SwimSplash> _splash;
  engine::Ref<engine::AudioSource> _swimSound;
  int _velocityIndex = -1;
  bool _isSwimming = false, _isUnderwater = false;
  engine::Vec3 _enterVelocity;
  float _enterBlendTimer = 0;
  std::optional<Climb> _climb;
};

}  // namespace player
