#pragma once
// Finds a place in the sleeper's room from which a window fills the picture.

#include <array>
#include <optional>

#include "engine/scene/node.h"

namespace engine {
class BoxCollider;
}

namespace story {

class BedSleepSpot;
class SleepSettings;

// Beside a box collider that covers the glass.
class SleepWindow : public engine::Component {};

class SleepWindowFinder {
 public:
  // Metres.
  static constexpr float RoomPointHeight = 1, MaxClearDistance = 40, FurnitureSize = 2;
  static constexpr float CameraRadius = 0.15f, MinCameraDistance = 0.3f, GlassOffset = 0.1f;
  static constexpr std::array<float, 3> Shifts{0, -0.3f, 0.3f};  // sideways, in widths of the window

  struct View {
    engine::Vec3 camera, outward;
    float clearDistance;  // how far one sees from it
  };

  // Of several it takes one that is near and has a wide view.
  static std::optional<engine::Pose> TryFind(const BedSleepSpot& bed, const SleepSettings& settings,
                                             float fieldOfView);
  static std::optional<View> TryGetView(const engine::BoxCollider& glass, engine::Vec3 roomPoint,
                                        const engine::Node& bed, float fill, float fieldOfView);
  // The largest float when nothing is in the way. The bed never is.
  static float ObstacleDistance(engine::Vec3 from, engine::Vec3 direction, float distance, float radius,
                                const engine::Node& bed, bool wallsOnly);
  static uint32_t SolidLayers();
};

}  // namespace story
