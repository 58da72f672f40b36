#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace engine {
class MeshRenderer;
class NavObstacle;
class RigidBody;
}  // namespace engine

namespace world {

class AutoCullingSettings;

// A glow or a pool of light, and how strongly it shines.
struct CulledLight {
  engine::Ref<engine::Component> light;
  float* intensity = nullptr;  // within the light
};

// Marks an object that is switched off, wholly or in parts, while it is far from the camera. Coming back it is as
// active as it was at first, so it belongs on a parent of whatever switches itself off when it has been used.
class CullingEntity : public engine::Component {
 public:
  // With all that stands on the node and below it now. Throws ContentError when there are no such settings.
  static CullingEntity& AddTo(engine::Node& node, const std::string& settingsKey);

  explicit CullingEntity(const AutoCullingSettings* settings) : settings(settings) {}
  CullingEntity(const AutoCullingSettings* settings, const engine::Node& parts);

  const AutoCullingSettings* settings;
  std::vector<engine::Ref<engine::Collider>> colliders;
  std::vector<engine::Ref<engine::RigidBody>> bodies;
  std::vector<CulledLight> lights;
  std::vector<engine::Ref<engine::NavObstacle>> obstacles;
  std::vector<engine::Ref<engine::MeshRenderer>> renderers;

  bool HasComponents() const;  // without any it doesn't register itself

  void OnCreated() override;
  void OnDestroyed() override;
};

}  // namespace world
