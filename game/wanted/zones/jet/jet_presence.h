#pragma once
// What the player hears and sees of the jet that hunts him: the radio, its arrival, its engine from far away, its
// fly-by and lock-on, and two contrails.

#include <limits>
#include <vector>

#include "engine/scene/node.h"

namespace engine {
class AudioClip;
class AudioSource;
class TrailRenderer;
}  // namespace engine

namespace wanted {

struct ZoneJetSettings;

class JetPresence {
 public:
  explicit JetPresence(const ZoneJetSettings& settings) : _settings(settings) {}
  void Dispose();

  void Rig(engine::Node& jet);
  void Clear(bool fadesContrails);
  void UpdateFlyby(float distanceToPlayer);
  void PlayRadio();
  void PlayLockOn();

 private:
  void AddContrail(engine::Node& jet, engine::Vec3 offset);
  void PlayOneShot(const engine::AudioClip* clip, float volume);

  const ZoneJetSettings& _settings;
  engine::Ref<engine::AudioSource> _audio, _engine;
  std::vector<engine::Ref<engine::TrailRenderer>> _contrails;
  float _engineMinDistance = 0;  // its own
  float _playerDistance = std::numeric_limits<float>::max(), _nextFlybyTime = 0;
};

}  // namespace wanted
