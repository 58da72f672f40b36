// The balloon that is tied to somebody: in one of five colours, and upright however he dangles.

#include <array>

#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/weapons/model/weapon_models.h"

namespace weapons {
namespace {

class StaysUpright : public engine::Component {
 public:
  void OnLateUpdate() override { GetNode().SetRotation({}); }
  int UpdateOrder() const override { return 100; }  // after what it is tied to
};

void BuildBalloon(engine::Node& node) {
  constexpr std::array<unsigned, 5> kColors = {0xFF5FA2, 0xFFC531, 0x42D9E8, 0xE23D3D, 0x76B041};
  engine::Color color =
      engine::Color::Hex(kColors[size_t(engine::TheRandom().Range(0, int(kColors.size())))]);
  node.AddComponent<engine::MeshRenderer>(WeaponModelOf("balloon").whole, color);
  node.AddComponent<StaysUpright>();
}
ENGINE_TEMPLATE("weapons/balloon", BuildBalloon);

}  // namespace
}  // namespace weapons
