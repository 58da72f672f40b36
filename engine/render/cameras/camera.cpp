#include "engine/render/cameras/camera.h"

#include "engine/engine.h"
#include "engine/render/painters/scene_lists.h"
#include "engine/render/renderer.h"
#include "engine/scene/node.h"

namespace engine {

Camera* Camera::Main() {
  for (Camera* camera : TheSceneLists().cameras) {
    if (camera->GetNode().tag == "MainCamera") return camera;
  }
  return nullptr;
}

Vec2 Camera::TargetSize() const {
  Vec2 size = target ? Vec2(float(target->Width()), float(target->Height())) : TheRenderer().Size();
  return {std::max(1.0f, size.x), std::max(1.0f, size.y)};
}

Matrix Camera::ViewMatrix() const { return Matrix::View(GetNode().Position(), GetNode().Rotation()); }

Matrix Camera::Projection() const {
  Vec2 size = TargetSize() * Vec2(view.width, view.height);
  return Matrix::Perspective(fieldOfView, size.x / std::max(size.y, 1.0f), near, far);
}

Vec3 Camera::ToScreen(Vec3 worldPoint) const {
  Vec2 size = TargetSize();
  Vec3 p = ViewMatrix().Point(worldPoint);
  Matrix projection = Projection();
  float depth = std::max(std::fabs(p.z), 1e-4f);
  Vec2 at(p.x * projection.At(0, 0) / depth, p.y * projection.At(1, 1) / depth);
  return {(view.x + (at.x * 0.5f + 0.5f) * view.width) * size.x,
          (view.y + (at.y * 0.5f + 0.5f) * view.height) * size.y, p.z};
}

Ray Camera::ScreenRay(Vec2 pixel) const {
  Vec2 size = TargetSize();
  Matrix projection = Projection();
  float x = ((pixel.x / size.x - view.x) / view.width * 2 - 1) / projection.At(0, 0);
  float y = ((pixel.y / size.y - view.y) / view.height * 2 - 1) / projection.At(1, 1);
  return {GetNode().Position(), (GetNode().Rotation() * Vec3(x, y, 1)).Normalized()};
}

}  // namespace engine
