/*
 * Splits a mine into a shared course and the parts that differ. ProximityMine decides when to
 * search, explode or give up, and asks its subclasses through the protected virtuals how large the
 * mine is, what counts as a target and what the blast does. A fixed delay turns a waiting mine
 * into one with a fuse.
 */
#pragma once
// Mines that are thrown, lie in wait, and go off by themselves.

#include <optional>

#include "game/weapons/projectiles/throwable_bullet.h"

namespace weapons {

class ProximityMine : public ThrowableBullet {
 public:
  static constexpr float DetectCollisionsUpdateTime = 0.1f, Lifetime = 180;  // seconds

  using ThrowableBullet::ThrowableBullet;
  bool IsArmed() const { return _isFired; }

  void Fire(engine::Vec3 hitPoint) override;
  void Explode();  // once
  void OnUpdate() override;

 protected:
  virtual float FiredScale() const = 0;
  virtual bool DetectTargets(engine::Vec3 position, float radius) const = 0;
  virtual void OnExplode(engine::Vec3 position, engine::Node* attacker) = 0;
  virtual bool UseProximityDetection() const { return true; }
  // Empty for a mine that waits. A value both replaces the lifetime and makes its end a blast.
  virtual std::optional<float> FixedExplodeDelay() const { return {}; }

  float LifeTime() const override { return FixedExplodeDelay().value_or(Lifetime); }
  // The test is whether a delay exists, not whether it is above zero. A BalloonMine explodes after
  // 3 seconds, while an AutoMine that has found nothing is released after 180 without a blast.
  void OnLifeEnded() override { FixedExplodeDelay() ? Explode() : Release(); }

 private:
  float _lastDetection = 0;  // its age then
};

class AutoMine : public ProximityMine {
 public:
  using ProximityMine::ProximityMine;

 protected:
  float FiredScale() const override;
  bool DetectTargets(engine::Vec3 position, float radius) const override;
  void OnExplode(engine::Vec3 position, engine::Node* attacker) override;
};

class FartMine : public ProximityMine {
 public:
  using ProximityMine::ProximityMine;

 protected:
  float FiredScale() const override;
  bool DetectTargets(engine::Vec3 position, float radius) const override;
  void OnExplode(engine::Vec3 position, engine::Node* attacker) override;
};

class VomitMine : public ProximityMine {
 public:
  using ProximityMine::ProximityMine;

 protected:
  float FiredScale() const override;
  bool DetectTargets(engine::Vec3 position, float radius) const override;
  void OnExplode(engine::Vec3 position, engine::Node* attacker) override;
};

// Does not wait: it goes off when it touches a unit, or when its time is up.
class BalloonMine : public ProximityMine {
 public:
  static constexpr float ExplodeDelay = 3;  // seconds
  using ProximityMine::ProximityMine;
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float FiredScale() const override;
  bool DetectTargets(engine::Vec3 position, float radius) const override;
  void OnExplode(engine::Vec3 position, engine::Node* attacker) override;
  // Makes OnUpdate return before it reaches DetectTargets, so a unit that is merely near does not
  // set it off.
  bool UseProximityDetection() const override { return false; }
  std::optional<float> FixedExplodeDelay() const override { return ExplodeDelay; }
};

}  // namespace weapons
