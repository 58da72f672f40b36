#pragma once
// Loose things near the player float: they are looked for a few times a second, and carried at every physics step.

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/node.h"
#include "game/scene/objects/updatable.h"
#include "game/scene/water/water_configs.h"

namespace engine {
class RigidBody;
}

namespace scene {

class WaterImpactSplashPool;

class FloatingBodiesHandler : public IUpdatable, public IFixedUpdatable {
 public:
  static constexpr int ScanBufferSize = 64;
  static constexpr float EntryMargin = 1.5f;  // metres above the surface from which on a body is watched
  static constexpr float KeepRadiusPercent = 1.5f;  // of the scan's radius
  static constexpr float MinBodyHeight = 0.1f, MinSplashWidth = 0.5f, MaxSplashWidth = 2.5f;  // metres

  explicit FloatingBodiesHandler(const FloatingBodiesSettings& settings);
  ~FloatingBodiesHandler() override;
  // `player` may answer null. What `isHeld` accepts is left to the hand that holds it.
  void Init(std::function<engine::Node*()> player, std::function<bool(const engine::RigidBody&)> isHeld);

  void UpdateFrame() override;
  void FixedUpdateFrame() override;

 private:
  struct FloatingBody {
    engine::Ref<engine::RigidBody> Body;
    engine::Ref<engine::Collider> Collider;  // through which it was found
    float BobPhase, Density;
    bool IsAboveWater;
  };

  const engine::Node* Player() const;
  void Scan(engine::Vec3 player);
  bool Step(FloatingBody& floating, engine::Vec3 player);
  void Carry(const FloatingBody& floating, const engine::Bounds& bounds) const;
  void Splash(const engine::RigidBody& body, const engine::Bounds& bounds);

  const FloatingBodiesSettings _settings;
  std::function<engine::Node*()> _player;
  std::function<bool(const engine::RigidBody&)> _isHeld;
  std::vector<FloatingBody> _bodies;
  float _scanTimer = 0;
  std::unique_ptr<WaterImpactSplashPool> _splashes;  // made at the first splash
};

}  // namespace scene
