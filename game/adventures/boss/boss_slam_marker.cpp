/*
 * Builds a flat ground marker from two meshes: a fixed ring at the blow's full radius, and a disc
 * inside it that is scaled up from the centre. Create leaves the node inactive; Show places it,
 * empties the disc and makes it visible, and SetProgress then grows the disc.
 */
#include "game/adventures/boss/boss_slam_marker.h"

#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "game/adventures/boss/adventure_boss_settings.h"

namespace adventures {

using engine::Node;

Node& BossSlamMarker::AddRing(Node& parent, const char* name, float inner, float outer, engine::Color color) {
  constexpr float kSeenFrom = 120;  // metres
  engine::MeshBuilder b;
  auto channel = [](float share) { return uint32_t(share * 255 + 0.5f); };
  // Packs the colour as 0xRRGGBB, each channel rounded to the nearest step: a share of 0.5 gives
  // 128.
  b.Paint(channel(color.r) << 16 | channel(color.g) << 8 | channel(color.b), engine::Surface::Lamp, 3);
  b.Turned({{outer, 0}, {inner, 0}}, Segments);  // seen from above
  Node& ring = Node::Create(name, &parent);
  auto& renderer = ring.AddComponent<engine::MeshRenderer>(
      engine::Model::Make(b.Take(), {.distance = kSeenFrom, .simplify = false}));
  renderer.castsShadow = false;
  return ring;
}

BossSlamMarker& BossSlamMarker::Create(float radius, const MarkerSettings& look) {
  Node& node = Node::Create("BossSlamMarker");
  node.SetActive(false);
  auto& self = node.AddComponent<BossSlamMarker>();
  AddRing(node, "Ring", radius - look.ringWidth, radius, look.ring);
  self._fill = AddRing(node, "Fill", 0, radius, look.fill);
  return self;
}

void BossSlamMarker::Show(engine::Vec3 center) {
  GetNode().SetPosition(center + engine::Vec3::Up() * GroundOffset);
  // Emptied before the node becomes active, so the fill of the last blow does not show.
  SetProgress(0);
  GetNode().SetActive(true);
}

// Scales x and z only, so the disc stays flat: with a radius of 4 m, a share of 0.5 ends 2 m from
// the centre.
void BossSlamMarker::SetProgress(float share) { _fill->SetLocalScale({share, 1, share}); }

}  // namespace adventures
