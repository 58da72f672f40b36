#pragma once

#include "game/weapons/projectiles/throwable_bullet.h"

namespace world {
class InteractivePlaylist;
}

namespace weapons {

// Goes off when it touches somebody, or when its time is up. It stays and plays for as long as they dance.
class DancingGrenade : public ThrowableBullet {
 public:
  static constexpr float ThrowForce = 115;                              // N s
  static constexpr float ExplosionDelay = 3, MusicFadeOutDuration = 2;  // seconds

  using ThrowableBullet::ThrowableBullet;

  void Prepare() override;
  void Fire(engine::Vec3 hitPoint) override;

  void OnCreated() override;
  void OnUpdate() override;
  void OnContactEnter(const engine::Contact& contact) override;

 protected:
  float LifeTime() const override { return _exploded ? _endOfMusic : ExplosionDelay; }
  void OnLifeEnded() override { _exploded ? Release() : Explode(); }

 private:
  void Explode();

  world::InteractivePlaylist* _playlist = nullptr;
  bool _exploded = false;
  float _endOfMusic = 0;  // its age then
};

}  // namespace weapons
