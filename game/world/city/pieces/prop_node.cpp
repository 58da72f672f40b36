#include "game/world/city/pieces/prop_node.h"

#include <algorithm>

#include "engine/base/errors.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/scene/water/water_body.h"
#include "game/world/city/pieces/city_cell.h"

namespace world {

void AddShape(engine::Node& node, const Shape& shape, Color color) {
  node.AddComponent<engine::MeshRenderer>(shape.model, color.a > 0 ? color : Color());
  const auto& colliders = shape.part.colliders;
  for (size_t i = 0; i < colliders.size(); ++i) {
    const PartCollider& c = colliders[i];
    if (i == 0) node.layer = LayerOf(c.layer);
    if (shape.meshes[i]) {
      node.AddComponent<engine::MeshCollider>(shape.meshes[i]);
    } else if (c.kind == PartCollider::Kind::Capsule) {
      node.AddComponent<engine::CapsuleCollider>(c.size.x / 2, c.size.y, c.pose.position);
    } else {
      node.AddComponent<engine::BoxCollider>(c.size, c.pose.position);
    }
  }
  if (shape.part.mass > 0) node.AddComponent<engine::RigidBody>(shape.part.mass).SetContinuous(true);
  if (shape.part.density > 0) node.AddComponent<scene::WaterBody>(shape.part.density);
}

void AddGlows(engine::Node& node, const Part& part) {
  for (const PartGlow& glow : part.glows) {
    engine::Node& lamp = engine::Node::Create("Glow", &node);
    lamp.SetLocalPosition(glow.position);
    lamp.AddComponent<engine::GlowSprite>(glow.color.WithAlpha(glow.strength), glow.size / 2).streak =
        glow.streak;
  }
}

// A prop that the city has placed lights its light map instead.
static void AddLights(engine::Node& node, const Part& part) {
  for (const PartLight& light : part.lights) {
    engine::Node& lamp = engine::Node::Create("Light", &node);
    lamp.SetLocalPosition(light.position);
    const engine::Color color = light.color.WithAlpha(std::min(light.strength, 1.0f));
    lamp.AddComponent<engine::GroundLight>(color, 2 * light.radius, 2 * light.radius).height =
        light.position.y;
  }
}

static ShapeRef FindShape(const std::string& kind, const PropStyle& style) {
  if (!Recipes::FindProp(kind)) throw engine::KeyNotFound("There is no kind of prop \"" + kind + "\".");
  static ShapeStore& shapes = *new ShapeStore;  // outlives every engine
  return shapes.Get({kind, style.variant, style.color});
}

engine::Node& MakeProp(const std::string& kind, engine::Node* parent, const Pose& pose,
                       const PropStyle& style) {
  ShapeRef shape = FindShape(kind, style);
  return engine::Node::Build(kind, parent, [&](engine::Node& node) {
    node.SetPose(pose.position, pose.rotation);
    AddShape(node, *shape, style.color);
    if (style.shines) AddGlows(node, shape->part), AddLights(node, shape->part);
  });
}

engine::Node& MakePropLook(const std::string& kind, engine::Node& parent, int variant) {
  ShapeRef shape = FindShape(kind, {.variant = variant});
  return engine::Node::Build(kind, &parent, [&](engine::Node& node) {
    node.layer = parent.layer;
    node.AddComponent<engine::MeshRenderer>(shape->model);
  });
}

}  // namespace world
