/*
 * Lays strips of spikes on the ground, each as one node with a flat box to roll over and a drawn
 * mesh. The city's strips come from a content list when the scene is built; AddSpikeStrip can also
 * be called for a single one. The tag on the node is what marks it as spikes.
 */
#include "game/vehicles/physics/dynamics/surfaces/spike_strip.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/model/mesh_builder.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/scene/objects/scene_part.h"
#include "game/vehicles/physics/dynamics/surfaces/ground_surface.h"
#include "game/world/city/city.h"

namespace vehicles {
namespace {

// Deep enough that a wheel's ray finds it in at least one step, up to 160 km/h.
constexpr float kDepth = 0.9f, kHeight = 0.03f;

engine::Mesh Spikes(float width) {
  engine::MeshBuilder b;
  // Plates are about half a metre wide and stretch to fill the width: 4 m gives 8 of 0.5 m, 4.5 m
  // gives 9, and 0.3 m still gives one.
  int plates = std::max(int(width / 0.5f), 1);
  float each = width / float(plates);
  for (int i = 0; i < plates; ++i) {
    float x = (float(i) + 0.5f) * each - width / 2;
    b.Paint(i % 2 ? 0xFFC531 : 0x333B4C);
    b.Box({x, kHeight / 2, 0}, {each, kHeight, kDepth}, 0);
    b.Paint(0xD8D5D2, engine::Surface::Metal);
    for (float z : {-0.28f, 0.0f, 0.28f}) {
      // The middle spike stands to one side and the outer two to the other, so that they do not
      // form one row.
      float aside = z == 0 ? each / 4 : -each / 4;
      b.Rod({x + aside, kHeight, z}, {x + aside, 0.17f, z}, 0.04f, 0, 4);
    }
  }
  return b.Take();
}

// Those that lie in the city.
class SpikeStrips : public engine::Asset {
 public:
  struct Strip {
    engine::Vec2 at;
    float yaw = 0, width = 4;  // degrees, m
    void Fields(engine::Archive& a) { a("at", at)("yaw", yaw)("width", width); }
  };
  std::vector<Strip> strips;
  void Fields(engine::Archive& a) override { a("strips", strips); }
};
ENGINE_ASSET(SpikeStrips);

const scene::ScenePart part("SpikeStrips", [](scene::SceneBuild& build) {
  const auto* list = engine::TheContent().Find<SpikeStrips>("city/spike_strips");
  if (!list) return;
  // The names bind by position, so they must follow the order of Strip's fields; swapping yaw and
  // width there would still compile.
  for (const auto& [at, yaw, width] : list->strips) {
    AddSpikeStrip(build.scene, {{at.x, build.city.GroundHeight(at), at.y}, engine::Quat::Yaw(yaw)}, width);
  }
});

}  // namespace

engine::Node& AddSpikeStrip(engine::Scene& scene, const engine::Pose& place, float width) {
  engine::Node& strip = engine::Node::Create("Spike strip", scene);
  strip.SetPose(place.position, place.rotation);
  strip.tag = GroundSurface::PopTireTag;
  strip.layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerGround);
  // The box is as high as the plates, 0.03 m, and rests on the ground; the spikes above it are
  // only drawn. At 160 km/h a wheel covers 0.89 m in a step of 0.02 s, just under the depth.
  strip.AddComponent<engine::BoxCollider>(engine::Vec3(width, kHeight, kDepth),
                                          engine::Vec3(0, kHeight / 2, 0));
  strip.AddComponent<engine::MeshRenderer>(engine::Model::Make(Spikes(width), {.distance = 120}));
  return strip;
}

}  // namespace vehicles
