#pragma once
// The foam behind a boat: points dropped at its stern, which spread and fade.

#include <deque>

#include "engine/render/trail.h"

namespace engine {
class Archive;
}

namespace vehicles {

class BoatController;

struct BoatWakeSettings {
  engine::Vec3 origin;                 // the stern, in the boat's frame
  float width = 1.5f;                  // m there
  float spread = 0.8f;                 // m that it grows each second
  float lifetime = 3;                  // s
  float minSpeed = 6, fullSpeed = 35;  // km/h
  void Fields(engine::Archive& a);
};

class BoatWake : public engine::Component {
 public:
  static constexpr size_t MaxPoints = 40;

  BoatWake(const BoatController& controller, const BoatWakeSettings& settings)
      : settings(settings), _controller(controller) {}

  BoatWakeSettings settings;

  const engine::Ribbon& GetRibbon() const { return *_ribbon; }  // from the stern backwards

  void OnCreated() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  struct WakePoint {
    engine::Vec3 Position, Right;
    float Time = 0, Strength = 0;
  };
  bool IsDue(engine::Vec3 stern) const;
  void Rebuild(const WakePoint& stern);

  const BoatController& _controller;
  std::deque<WakePoint> _points;  // the newest first
  engine::Ref<engine::Ribbon> _ribbon;
};

}  // namespace vehicles
