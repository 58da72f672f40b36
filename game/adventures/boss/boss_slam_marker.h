#pragma once
// Where a blow will land: a ring on the ground that fills up until it does.

#include "engine/scene/node.h"

namespace adventures {

struct MarkerSettings;

class BossSlamMarker : public engine::Component {
 public:
  static constexpr int Segments = 64;
  static constexpr float GroundOffset = 0.06f;  // metres

  static BossSlamMarker& Create(float radius, const MarkerSettings& look);

  void Show(engine::Vec3 center);
  void SetProgress(float share);
  void Hide() { GetNode().SetActive(false); }

 private:
  static engine::Node& AddRing(engine::Node& parent, const char* name, float inner, float outer,
                               engine::Color color);
  engine::Ref<engine::Node> _fill;
};

}  // namespace adventures
