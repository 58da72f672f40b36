#pragma once
// Places a stage's camera for its model, and a vehicle on the pedestal.

#include <optional>
#include <vector>

#include "engine/math/vec.h"

namespace engine {
class Node;
}

namespace ui {

class PreviewShowcaseView;

class PreviewFraming {
 public:
  static constexpr float StageMargin = 1, StageLookRadiusPercent = 0.5f, StageFitMargin = 0.95f;
  static constexpr float GlideTime = 0.25f, GlideMaxDuration = 0.6f;  // seconds of real time
  static constexpr float GlideStopDistance = 0.005f;                  // metres
  static constexpr int ScreenCenterPasses = 2;
  static constexpr float ScreenCenterFadeAngle = 30;  // degrees

  // For a new model: the offsets of its record. With a point, that is framed in place of the model's bounds.
  void Begin(engine::Vec3 positionOffset, float distanceOffset, std::optional<engine::Vec3> point = {});
  void RepositionCamera(const PreviewShowcaseView& view, const engine::Node& model);
  // The camera glides from here to the next model.
  void FrameEmptyStage(const PreviewShowcaseView& view, float distance, float centerHeight);

  // Not a model that has a body.
  static void PutOnGround(const PreviewShowcaseView& view, engine::Node& model);
  // Makes it smaller, and says so, when the camera could not get far enough from it.
  bool FitOnStage(const PreviewShowcaseView& view, engine::Node& model) const;
  // Shifts the camera until the model's two edges lie evenly about the middle. It wears off as the view is turned.
  void CenterOnScreen(const PreviewShowcaseView& view, const engine::Node& model);
  // Comes so near that these points just fill the room from all sides to which the view turns by itself. They count from
  // `foot`, and the room in half a picture at a distance of 1.
  static void Fill(PreviewShowcaseView& view, engine::Vec3 foot, const std::vector<engine::Vec3>& points,
                   engine::Vec2 room);

 private:
  struct Shot {
    engine::Vec3 center;
    float distance;
  };
  Shot ShotOf(const PreviewShowcaseView& view, const engine::Node& model) const;
  static Shot KeepInsideStage(const PreviewShowcaseView& view, Shot shot);
  float GetScreenCenterWeight(engine::Vec3 angles);
  engine::Vec3 Glide(engine::Vec3 from, engine::Vec3 to);

  engine::Vec3 _cameraPositionOffset;
  float _cameraDistance = 0;
  std::optional<engine::Vec3> _point;
  bool _glide = false;
  engine::Vec3 _glideVelocity;
  float _glideEndTime = 0;
  engine::Vec3 _screenCenterShift, _screenCenterAngles;
  float _screenCenterTurned = 0;
};

}  // namespace ui
