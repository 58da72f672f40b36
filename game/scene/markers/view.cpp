#include "game/scene/markers/view.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/node.h"
#include "engine/ui/ui.h"
#include "game/scene/markers/ui_propagate_over_touch.h"

namespace scene {

using engine::Vec3;

bool View::IsTargetInView(Vec3 position, Vec3 viewDirection, Vec3 target, float frontDistance,
                          float backDistance) {
  Vec3 way = target - position;
  bool isAhead = Vec3::Dot(viewDirection, way.Normalized()) > 0.01f;
  return way.Length() < (isAhead ? frontDistance : backDistance);
}

bool View::IsFacingInAngle(Vec3 viewer, Vec3 viewDirection, Vec3 target, float angle) {
  return Vec3::Angle(viewDirection, target - viewer) < angle;
}

bool View::IsNoticed(const engine::Node& camera, Vec3 target) {
  constexpr float kClose = 8, kFar = 100, kSight = 65;  // m, m, degrees to each side
  const float away = Vec3::Distance(camera.Position(), target);
  return away < kClose ||
         (away < kFar && IsFacingInAngle(camera.Position(), camera.Forward(), target, kSight));
}

bool View::IsViewBlocked(Vec3 viewer, Vec3 target, core::LayerMask layers) {
  return engine::ThePhysics().Linecast(viewer, target, engine::LayerMask(layers));
}

bool UIView::IsOverUI(int finger) {
  if (!engine::TheUi().IsOver(finger)) return false;
  const engine::Node* selected = engine::TheUi().Selected();
  return !selected || !selected->GetComponent<UIPropagateOverTouch>();
}

bool UIView::ComesToGame(const engine::Touch& touch) {
  return touch.phase == engine::TouchPhase::Began ? !IsOverUI(touch.id)
                                                  : engine::TheUi().HasSlidOff(touch.id);
}

}  // namespace scene
