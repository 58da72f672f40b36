#pragma once
// Putting a stuck or wrecked racer back on the route: when, and where there is room.

#include <functional>
#include <optional>
#include <vector>

#include "engine/content/asset.h"
#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "game/core/base/tags_layers.h"

namespace minigames {

// Metres and seconds.
struct RaceRecoverySettings {
  float MissedDistance = 25;    // behind a gate, from where it counts as missed
  float RecoveryDistance = 15;  // kept from both gates of a section
  float SpeedSampleInterval = 1;
  float StuckSpeedKmh = 5, MovingSpeedKmh = 10;
  float StuckDuration = 2, DestroyedDelay = 1;
  float CollisionProtectionDuration = 2, CollisionRetryInterval = 0.5f;
  core::LayerSet IgnoredCollisionLayers;  // while it is protected
  float RecoverySearchStep = 7.5f;
  float DirectionSampleDistance = 2;
  float PenetrationTolerance = 0.01f;
  void Fields(engine::Archive& a);
};

class RacesRecoveryConfig : public engine::Asset {
 public:
  RaceRecoverySettings Settings;
  void Fields(engine::Archive& a) override;
  void Check(const std::function<void(std::string)>& report) const override;
};

class RaceRecoveryState {
 public:
  explicit RaceRecoveryState(const RaceRecoverySettings& settings) : _settings(&settings) {}

  // True when a recovery is to be tried now. A player who is only stuck has to ask for it.
  bool Update(float deltaTime, float speedKmh, bool destroyed, bool isBot);
  void Retry();  // there was no room
  void Reset() { *this = RaceRecoveryState(*_settings); }
  bool IsStuck() const { return _isStuck; }

 private:
  void Sample(float speedKmh);

  const RaceRecoverySettings* _settings;
  float _sampleTime = 0, _slowTime = 0, _destroyedTime = 0, _retryTime = 0;
  bool _requested = false, _isStuck = false;
};

// On a racing vehicle. Knows where it would fit, and lets it pass through others until it has driven clear of them.
class RaceRecoveryProtection : public engine::Component {
 public:
  void RefreshGeometry(float penetrationTolerance);
  engine::Bounds GetBounds(const engine::Pose& pose) const;
  bool IsClear(const engine::Pose& pose, engine::LayerMask layers) const;
  bool Overlaps(const RaceRecoveryProtection& other,
                const engine::Pose& pose) const;  // the other where he is now

  void Begin(const RaceRecoverySettings& settings, std::function<bool()> canRestore);
  void Restore();
  void Detach();  // from its race: it ends as soon as it is clear
  bool IsProtected() const { return _protection.has_value(); }

  void OnUpdate() override;
  void OnDisabled() override { Restore(); }

 private:
  struct BodyShape {
    engine::Ref<engine::RigidBody> Body;
    engine::LayerMask ExcludedLayers;  // its own
  };
  struct Protection {
    float Remaining, RetryInterval;
    engine::LayerMask IgnoredLayers;
    std::function<bool()> CanRestore;
  };

  bool Intersects(const engine::Pose& pose, const engine::Collider& other) const;

  float _penetrationTolerance = 0;
  std::vector<engine::Ref<engine::Collider>> _volumes;
  std::vector<BodyShape> _bodies;
  std::optional<Protection> _protection;
};

}  // namespace minigames
