#pragma once
// The player's body in flight. It passes through the vehicle that has thrown it until it is clear of it, lets the
// stick bend its way a little, and floats once it has fallen into the sea.

#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/core/base/forward.h"
#include "game/scene/water/ragdoll_buoyancy.h"

namespace engine {
class FeedbackPlayer;
class Template;
}  // namespace engine
namespace npc {
class Ragdoll;
}
namespace scene {
class WaterImpactSplashPool;
}

namespace player {

class CharacterRagdollReviveTracker;
class InputManager;
class RagdollCamera;

struct AirControlSettings {
  float Acceleration = 0.75f;  // the fastest turn, in radians a second
  float MaxAngle = 20;         // degrees off the launch
  float DeadZone = 0.05f;      // of the stick
};

struct WaterSplashSettings {
  const engine::Template* Particles = nullptr;
  float MinImpactSpeed = 2, FullImpactSpeed = 15;  // m/s downwards
  float MinScale = 0.3f, MaxScale = 0.8f;
};

class PlayerRagdoll : public engine::Component {
 public:
  using Colliders = std::vector<engine::Ref<engine::Collider>>;
  static constexpr float VehicleCollisionIgnoreMinDuration = 1, VehicleCollisionIgnoreMaxDuration = 10;  // s
  static constexpr float VehicleClearanceMargin = 0.3f;                                                  // m
  static constexpr int FlightSolverIterations = 12;

  explicit PlayerRagdoll(npc::Ragdoll& limbs);
  ~PlayerRagdoll() override;
  void Init(InputManager& inputManager, state::PlayerMachine& playerMachine, RagdollCamera& camera,
            CharacterRagdollReviveTracker& reviveTracker);

  AirControlSettings horizontalAirControl;
  scene::RagdollBuoyancySettings waterBuoyancy{.buoyancyAcceleration = 1.2f, .floatUpSpeed = 0.3f};
  WaterSplashSettings waterSplash;
  engine::Event<float> OnFall;  // he has struck something so many metres below where he fell from

  // Set both before StartRagdoll.
  engine::Vec3 Force;     // newtons on the whole body, for one physics step
  engine::Vec3 Position;  // where its hips start
  void StartRagdoll(Colliders vehicleColliders);
  void StopRagdoll();
  void LateUpdateFrame();  // the camera follows

  engine::Node& MovingTransform() const;  // the hips
  bool IsFloating() const { return _isFloating; }

  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnDestroyed() override;

 private:
  bool IsFlying() const;
  void SetVehicleIgnored(bool ignored);
  void RestoreVehicleCollisions();
  bool OverlapsVehicle() const;
  void GiveWayToVehicles();
  void SteerInTheAir(float deltaTime);
  void WatchFall();
  void PlayWaterSplash();

  npc::Ragdoll& _limbs;  // below its node
  engine::Ref<InputManager> _inputManager;
  engine::Ref<state::PlayerMachine> _playerMachine;
  engine::Ref<RagdollCamera> _camera;
  engine::Ref<CharacterRagdollReviveTracker> _reviveTracker;
  Colliders _vehicleColliders;  // as long as it passes through them
  float _ignoredFor = 0;        // seconds
  engine::Vec3 _launchDirection;
  bool _isFloating = false;
  float _fallsFrom = 0, _fallSpeed = 0;  // m, m/s upwards: the fastest since then
  std::unique_ptr<scene::WaterImpactSplashPool> _waterSplashes;
  engine::Ref<engine::FeedbackPlayer> _bump;  // on the hips
};

}  // namespace player
