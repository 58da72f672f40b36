#pragma once
// What is seen and heard of a boat: engine, horn, sand under its keel, spray, the wind of its nitro, its propeller, and
// the splashes where it slams into the water.

#include <memory>
#include <optional>
#include <vector>

#include "game/scene/water/particle_emission_scaler.h"

namespace engine {
class AudioSource;
}
namespace scene {
class WaterImpactSplashPool;
}

namespace vehicles {

class BoatController;

// All but the float points may be missing.
struct BoatBindings {
  std::vector<engine::Vec3> floatPoints;  // in the boat's frame
  engine::Ref<engine::AudioSource> engineSound, hornSound, scrapeSound;
  engine::Ref<engine::Node> waterSplash, nitroWind;  // with particle systems at and below them
  engine::Ref<engine::Node> propeller;               // spins about its x
};

class BoatEffects {
 public:
  explicit BoatEffects(const BoatController& boat);
  ~BoatEffects();

  void DetectImpacts();  // each physics step
  void UpdateFrame(float seconds);
  void SoundHorn() const;
  void Dispose();

 private:
  void UpdateEngineSound() const;
  void UpdateScrape(float seconds);
  void UpdateBowSplash();
  void UpdateNitroWind(float seconds);
  void UpdatePropeller(float seconds);

  const BoatController& _boat;
  const BoatBindings& _view;
  std::optional<scene::ParticleEmissionScaler> _splashEmission, _windEmission;
  engine::Vec3 _splashLocalPosition;
  std::unique_ptr<scene::WaterImpactSplashPool> _impactSplashes;
  std::vector<bool> _pointsAboveWater;
  float _nextImpactSplashTime = 0, _windIntensity = 0, _scrape = 0;
  float _propellerSpeed = 0;  // degrees a second
};

}  // namespace vehicles
