// The models of the upgrades, as content. A vehicle or robot is cut into the parts that its steps add:
//
//   { "UpgradeModel": { "upgrades/ironpal": { "vehicle": "ironpal", "item": "items/ironpal", "cuts": "Robot" } } }

#include <cmath>
#include <functional>
#include <map>

#include "engine/content/content.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/pets/upgrades/step_preview.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/model/vehicle_shape.h"

namespace pets {

// Robot: legs, trunk, head, arms. Car: frame, engine, body, gear.
ENGINE_ENUM(UpgradeCuts, Robot, Car);

namespace {

using engine::Mesh;
using engine::Node;
using engine::Vec3;

constexpr int kParts = 4;

// The solids that a mesh consists of: corners that lie at the same place belong together.
std::vector<Mesh> Solids(const Mesh& whole) {
  std::map<std::array<int, 3>, uint32_t> places;
  std::vector<uint32_t> root(whole.vertices.size());
  std::function<uint32_t(uint32_t)> find = [&](uint32_t i) {
    return root[i] == i ? i : root[i] = find(root[i]);
  };
  for (uint32_t i = 0; i < root.size(); ++i) {
    const Vec3 at = whole.vertices[i].position * 2000;
    const std::array<int, 3> place{int(std::lround(at.x)), int(std::lround(at.y)), int(std::lround(at.z))};
    root[i] = places.try_emplace(place, i).first->second;
  }
  for (size_t i = 0; i < whole.indices.size(); i += 3) {
    for (size_t k = 1; k < 3; ++k) root[find(whole.indices[i + k])] = find(whole.indices[i]);
  }
  std::map<uint32_t, Mesh> solids;
  for (uint32_t index : whole.indices) {
    Mesh& solid = solids[find(index)];
    solid.indices.push_back(uint32_t(solid.vertices.size()));
    solid.vertices.push_back(whole.vertices[index]);
  }
  std::vector<Mesh> result;
  for (auto& [first, solid] : solids) result.push_back(std::move(solid));
  return result;
}

// By where a solid lies in the whole; x from the middle, the others from 0 to 1, z towards the front.
int RobotPart(Vec3 at, Vec3) { return at.y < 0.42f ? 0 : std::fabs(at.x) > 0.25f ? 3 : at.y < 0.74f ? 1 : 2; }
int CarPart(Vec3 at, Vec3 size) {
  if (at.y < 0.32f) return 0;
  if (size.x > 0.7f && size.z > 0.35f) return 2;  // the hull and its roof
  if (at.y > 0.62f) return 3;
  return at.z > 0.62f || at.z < 0.25f ? 1 : 2;
}

}  // namespace

class UpgradeModel : public engine::Template {
 public:
  UpgradeModel() : Template([this](Node& node) { Build(node); }) {}

  std::string vehicle;  // as in FindVehicleShape
  UpgradeCuts cuts = UpgradeCuts::Car;
  const state::VehicleObject* item = nullptr;  // its paint

  void Fields(engine::Archive& a) override { a("vehicle", vehicle)("cuts", cuts)("item", item); }

 private:
  void Build(Node& node) const {
    const Mesh whole = vehicles::MakeParkedVehicle(vehicle, 0);
    const engine::Bounds bounds = whole.GetBounds();
    const Vec3 size = bounds.Size();
    std::array<Mesh, kParts> parts;
    for (const Mesh& solid : Solids(whole)) {
      const engine::Bounds own = solid.GetBounds();
      const Vec3 middle = own.Center(), extent = own.Size();
      const Vec3 at((middle.x - bounds.Center().x) / size.x, (middle.y - bounds.min.y) / size.y,
                    (middle.z - bounds.min.z) / size.z);
      const Vec3 share(extent.x / size.x, extent.y / size.y, extent.z / size.z);
      parts[size_t(cuts == UpgradeCuts::Robot ? RobotPart(at, share) : CarPart(at, share))].Append(solid);
    }
    auto& preview = node.AddComponent<ShaderStepPreview>();
    for (const Mesh& part : parts) {
      StepInfo& step = preview.steps.emplace_back();
      if (part.indices.empty()) continue;
      Node& shown = Node::Create("Part", &node);
      step.renderers.emplace_back(shown.AddComponent<engine::MeshRenderer>(
          engine::Model::Make(part, {.simplify = false}), item ? item->color : engine::Color()));
    }
  }
};
ENGINE_ASSET(pets::UpgradeModel);

}  // namespace pets
