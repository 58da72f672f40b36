#pragma once
// Keeps its node above a target and turned to the player's camera. The node's forward points at the camera and
// a sheet is read from behind, so put a sheet on a child, turned round: see FacingSheet.

#include <string>

#include "engine/ui/make.h"

namespace engine {
class Box;
class Camera;
}  // namespace engine

namespace ui {

class CameraFacedSticker : public engine::Component {
 public:
  float offset = 0.7f;  // metres along the target's up
  engine::Ref<engine::Node> startTarget;
  bool blockPitchRotation = false;  // stays upright
  bool keepPosition = false;        // only turns
  float shrinksWithin = 0;          // metres; nearer, it looks no larger than from there
  // What is to be read on a sheet below: it steps aside where the display would cover it.
  engine::Ref<engine::Box> text;

  void Initialize(engine::Node* target, float targetOffset);
  void SetTarget(engine::Node* target) { _target = target; }

  void OnEnabled() override;
  void OnDisabled() override { _target.Clear(); }
  void OnLateUpdate() override;
  int UpdateOrder() const override { return 2000; }  // after the cameras have moved

 private:
  void KeepTextLegible(const engine::Camera& camera);

  engine::Ref<engine::Node> _target;
};

// A sheet to build below a sticker's node, so that it reads the right way round.
engine::make::Element FacingSheet(std::string name, float width, float height, float metresPerUnit);

}  // namespace ui
