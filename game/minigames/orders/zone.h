#pragma once
// A glowing ring on the ground: where a client waits, where he wants to go, or where criminals hide.

#include "engine/anim/tween.h"
#include "engine/scene/node.h"

namespace minigames {

class DrivingJobSettings;

class Zone : public engine::Component {
 public:
  static constexpr const char* kClientTemplate = "jobs/client_zone";  // yellow
  static constexpr const char* kSearchTemplate = "jobs/search_zone";

  static Zone& Create(const char* templateKey, engine::Node& parent);  // hidden

  void SetPatientMode();
  void SetHealingMode();
  // Each of these three ends a shrinking that is under way.
  void ShowAt(engine::Vec3 position, float radius);
  void Hide();
  // It is hidden at the end, unless there is something else to do then.
  void ShrinkAway(const DrivingJobSettings& settings, std::function<void()> then = nullptr);

  void OnDisabled() override { _shrinking.Stop(); }

 private:
  engine::Tween _shrinking;
};

}  // namespace minigames
