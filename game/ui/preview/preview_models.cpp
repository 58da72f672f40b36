// What stands on the stage for an item: only its looks, with nothing that moves or collides.
//
//   { "PreviewModel": { "previews/pico": { "vehicle": "pico", "item": "items/pico" } } }

#include "engine/content/content.h"
#include "engine/model/mesh_builder.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/node.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/model/outfit.h"
#include "game/npc/model/person.h"
#include "game/player/rigs/rigged_actor.h"
#include "game/state/inventory/items.h"
#include "game/vehicles/model/vehicle_model.h"
#include "game/weapons/model/weapon_models.h"

namespace ui {

ENGINE_ENUM(PreviewZone, None, Airport, MilitaryBase);

namespace {

using engine::MeshBuilder;
using engine::Node;
using engine::Vec3;

void Island(MeshBuilder& b, uint32_t ground) {
  b.Paint(0x8A6244);
  b.Slab({-22, -16, 44, 32}, 4, -2.5f, -0.4f, 0.3f);
  b.Paint(ground);
  b.Slab({-22.4f, -16.4f, 44.8f, 32.8f}, 4.2f, -0.5f, 0, 0.15f);
}

void Hangar(MeshBuilder& b, Vec3 at, uint32_t color) {
  auto place = b.At(at);
  b.Paint(color);
  b.RoundBox({0, 2.4f, 0}, {11, 6, 9}, 2.2f, 3);
  b.Paint(0x39435A);
  b.Box({0, 1.7f, 4.5f}, {6.4f, 3.4f, 0.3f});
}

void Tower(MeshBuilder& b, Vec3 at, float height, uint32_t walls, uint32_t roof) {
  auto place = b.At(at);
  b.Paint(walls);
  b.Box({0, height / 2, 0}, {2.6f, height, 2.6f}, -1, {0.75f, 0.75f});
  b.Box({0, height, 0}, {4.4f, 0.7f, 4.4f});
  b.Paint(0x7FB2CF);
  b.Box({0, height + 1.2f, 0}, {3.6f, 1.8f, 3.6f}, -1, {1.15f, 1.15f});
  b.Paint(roof);
  b.Box({0, height + 2.6f, 0}, {5, 1.1f, 5}, -1, {0.5f, 0.5f});
}

void Airport(MeshBuilder& b) {
  Island(b, 0x7DB257);
  b.Paint(0x706E74);
  b.Box({0, 0, 8}, {42, 0.3f, 10});
  b.Box({-12, 0, 0}, {8, 0.28f, 8});
  b.Paint(0xF4E9C9);
  for (float x = -18; x <= 18; x += 6) b.Box({x, 0.1f, 8}, {3, 0.2f, 0.6f});
  Hangar(b, {-12, 0, -8}, 0xA9C4DA);
  b.Paint(0xF2E3C6);
  b.Box({4, 2.2f, -8}, {14, 4.4f, 8});
  b.Paint(0x7FB2CF);
  b.Box({4, 2.4f, -4}, {12, 2.2f, 0.3f});
  b.Paint(0x3F7F7A);
  b.Box({4, 4.6f, -7.6f}, {15, 0.6f, 9.6f});
  Tower(b, {16, 0, -8}, 10, 0xF7F3E8, 0xE4572E);
}

void MilitaryBase(MeshBuilder& b) {
  Island(b, 0xD9C58F);
  Hangar(b, {-7, 0, -7}, 0x66784A);
  Hangar(b, {7, 0, -7}, 0x66784A);
  b.Paint(0x9C8F82);
  for (float side : {-1.0f, 1.0f}) {
    b.Box({side * 19.5f, 1, 0}, {0.8f, 2, 27});
    b.Box({side * 12, 1, 13.5f}, {15, 2, 0.8f});
  }
  b.Box({0, 1, -13.5f}, {39, 2, 0.8f});
  for (float x : {-18.5f, 18.5f}) {
    for (float z : {-12.5f, 12.5f}) Tower(b, {x, 0, z}, 5, 0x8A8F6A, 0x4E5C3A);
  }
  b.Paint(0x706E74);
  b.Box({0, 0, 7}, {8, 0.2f, 18});
  b.Paint(0xE23D3D);
  b.Box({0, 1.4f, 13.5f}, {9, 0.4f, 0.4f});
  b.Paint(0x8A6244);
  for (Vec3 crate : {Vec3(-12, 1, 6), Vec3(-9.6f, 1, 7), Vec3(-11, 3, 6.4f)}) b.Box(crate, {2, 2, 2});
}

}  // namespace

class PreviewModel : public engine::Template {
 public:
  PreviewModel() : Template([this](Node& node) { Build(node); }) {}

  // Any of these five, together.
  std::string weapon;   // as in WeaponModelOf
  std::string vehicle;  // as in FindVehicleShape
  const npc::Outfit* outfit = nullptr;
  const npc::BodyRecipe* beast = nullptr;
  PreviewZone zone = PreviewZone::None;        // a miniature, 45 m wide
  engine::Color color;                         // of the vehicle
  const state::VehicleObject* item = nullptr;  // or as the player's own one is painted
  Vec3 place;                                  // of the vehicle

  void Fields(engine::Archive& a) override {
    a("weapon", weapon)("vehicle", vehicle)("outfit", outfit, engine::MayBeMissing)(
        "beast", beast, engine::MayBeMissing)("zone", zone)("color", color)(
        "item", item, engine::MayBeMissing)("place", place);
  }

 private:
  // On a pedestal that has room for a car, a pistol of its true size would be lost.
  static constexpr float kWeaponLength = 3.2f;  // metres

  void Build(Node& node) const {
    if (!weapon.empty()) AddWeapon(Node::Create("Weapon", &node));
    if (!vehicle.empty()) {
      Node& holder = Node::Create("Vehicle", &node);
      holder.SetLocalPose(place, engine::Quat::Yaw(zone == PreviewZone::None ? 0 : 90));
      auto& model = holder.AddComponent<vehicles::VehicleModel>(vehicle, item ? item->color : color);
      model.Assemble();
      model.SetLamps(false);
    }
    if (outfit) {
      npc::AddPerson(node, *outfit);
      node.AddComponent<player::RiggedActor>();
    }
    if (beast) beast->Make(Node::Create("Beast", &node));
    if (zone != PreviewZone::None) {
      // A shade keeps its size in metres, however small the miniature is made.
      for (auto* renderer : node.GetBelow<engine::MeshRenderer>(true)) renderer->contactShade = 0;
      MeshBuilder b;
      zone == PreviewZone::Airport ? Airport(b) : MilitaryBase(b);
      node.AddComponent<engine::MeshRenderer>(engine::Model::Make(b.Take(), {.simplify = false}));
    }
  }

  void AddWeapon(Node& node) const {
    const engine::ModelRef& model = weapons::WeaponModelOf(weapon).whole;
    float scale = kWeaponLength / model->GetBounds().Size().Length();
    node.SetLocalScale(Vec3::One() * scale);
    node.SetLocalPosition(model->GetBounds().Center() * -scale);
    node.AddComponent<engine::MeshRenderer>(model);
  }
};
ENGINE_ASSET(ui::PreviewModel);

}  // namespace ui
