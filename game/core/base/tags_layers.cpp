#include "game/core/base/tags_layers.h"

#include "engine/physics/physics.h"

namespace core {
namespace {

struct Layer {
  const char* name;
  std::vector<std::string_view> touches;  // layers of this list up to and including its own
};

// Scenes and saves know layers by name only, so their order is free. Each pair stands once, at the later
// layer.
const std::vector<Layer>& Layers() {
  static const std::vector<Layer> layers = {
      // The world, which never moves.
      {"Default", {"Default"}},
      {"Ignore Raycast", {}},  // trigger volumes
      {"Water", {}},           // the sea's surface: found by rays, touched by nothing
      {"Ground", {"Default"}},
      {"ImportantGround", {"Default"}},
      {"ImportantBuildings", {"Default"}},
      {"SecondaryBuildings", {"Default"}},
      {"ImportanrProps", {"Default"}},
      {"SecondaryProps", {"Default"}},
      {"Awnings", {}},  // a driver's camera stays below them; touched by nothing
      // What moves.
      {"Dynamics",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "SecondaryProps", "Dynamics"}},
      {"Bullet",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "SecondaryProps", "Dynamics"}},
      {"FPS Items",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "SecondaryProps", "Dynamics"}},
      {"FPS Arms", {}},
      {"Player",
       {"Default", "Ignore Raycast", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings",
        "ImportanrProps", "SecondaryProps", "Dynamics", "Bullet"}},
      {"PlayerAI", {"Ignore Raycast", "Bullet"}},  // the player as others see and hit him
      // The capsule in which a person walks. Shots fly through it, to hit his body areas.
      {"AICharacter",
       {"Default", "Ignore Raycast", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings",
        "ImportanrProps", "SecondaryProps", "Dynamics", "Player", "AICharacter"}},
      // Limbs leave their own character alone, and each other: piles of people would cost too much.
      {"AIRagdoll",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "SecondaryProps", "Dynamics", "Bullet", "Player"}},
      // A vehicle itself meets no people, who would stop it like bollards; it does meet the player, who stands on it.
      {"Vehicles",
       {"Default", "Ignore Raycast", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings",
        "ImportanrProps", "SecondaryProps", "Dynamics", "Bullet", "Player", "Vehicles"}},
      // The copy of a vehicle's shape that knocks people over, by their limbs. A jet's rocket catcher lies here too,
      // so the layer meets shots: the copies exclude "Bullet" on their bodies.
      // The capsule only hears of it, which wakes the limbs of a far person.
      {"VehiclesRagdollDamager", {"AICharacter", "AIRagdoll", "Bullet"}},
      {"Wheels",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "Dynamics"}},
      {"Ignore Wheel Cast",  // rims
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps",
        "SecondaryProps"}},
      // Parts that fell off a vehicle. Two spellings are in use.
      {"Deatachable Part",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings",
        "ImportanrProps"}},
      {"Detachable Part",
       {"Default", "Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings",
        "ImportanrProps"}},
      {"Showcase", {"Showcase"}},  // the preview stage, away from the world
  };
  return layers;
}

}  // namespace

int TagsLayers::LayerIndex(std::string_view name) {
  const auto& layers = Layers();
  for (size_t i = 0; i < layers.size(); ++i) {
    if (name == layers[i].name) return int(i);
  }
  return -1;
}

const char* TagsLayers::LayerName(int index) {
  return index >= 0 && index < int(Layers().size()) ? Layers()[size_t(index)].name : "";
}

LayerMask TagsLayers::MaskOf(std::initializer_list<std::string_view> names) {
  uint32_t mask = 0;
  for (std::string_view name : names) {
    if (int index = LayerIndex(name); index >= 0) mask |= 1u << index;
  }
  return LayerMask(mask);
}

const std::array<LayerMask, TagsLayers::kLayers>& TagsLayers::CollisionMatrix() {
  static const auto matrix = [] {
    std::array<LayerMask, kLayers> masks{};
    const auto& layers = Layers();
    for (size_t i = 0; i < layers.size(); ++i) {
      for (std::string_view other : layers[i].touches) {
        size_t j = size_t(LayerIndex(other));
        masks[i] |= LayerMask(1u << j);
        masks[j] |= LayerMask(1u << i);
      }
    }
    return masks;
  }();
  return matrix;
}

void TagsLayers::ApplyTo(engine::Physics& physics) {
  for (int a = 0; a < kLayers; ++a) {
    for (int b = a; b < kLayers; ++b)
      physics.SetLayersCollide(a, b, LayerSet(CollisionMatrix()[size_t(a)]).Contains(b));
  }
}

const LayerMask TagsLayers::VehicleDamageLayerMask =
    MaskOf({"Default", "Vehicles", "ImportantBuildings", "SecondaryBuildings", "ImportanrProps"});
const LayerMask TagsLayers::EyeContactObstacles =
    MaskOf({"Default", "ImportanrProps", "ImportantBuildings", "SecondaryProps", "SecondaryBuildings"});
const LayerMask TagsLayers::InteractiveLayers = MaskOf({"Default"});
const LayerMask TagsLayers::GroundLayers =
    MaskOf({"Ground", "ImportantGround", "ImportantBuildings", "SecondaryBuildings"});
const LayerMask TagsLayers::TrafficObservationLayers =
    MaskOf({"Vehicles", "VehiclesRagdollDamager", "Wheels", "Ignore Wheel Cast", "Deatachable Part", "Player",
            "PlayerAI", "AICharacter", "AIRagdoll", "Dynamics", "Bullet"});
const LayerMask TagsLayers::WorldLayers =
    GroundLayers | MaskOf({"Default", "ImportanrProps", "SecondaryProps"});
const LayerMask TagsLayers::ShotLayers = WorldLayers | MaskOf({"Dynamics", "AIRagdoll", "Vehicles"});
const LayerMask TagsLayers::WheelCastLayers = GroundLayers | MaskOf({"Default"});
const LayerMask TagsLayers::VehiclesLayer = MaskOf({"Vehicles"});
const LayerMask TagsLayers::AICharacterLayer = MaskOf({"AICharacter"});

bool TagsLayers::IsVehicleDamageContainsLayer(int layer) {
  return (VehicleDamageLayerMask & LayerMask(1u << (layer & 31))) > 0;
}
LayerMask TagsLayers::GetVehicleExitObstaclesLayers() { return ~MaskOf({VehiclesRagdollDamage}); }
bool TagsLayers::IsVehicleLayer(int layer) { return LayerSet(VehiclesLayer).Contains(layer); }
int TagsLayers::GetShowcaseLayer() { return LayerIndex(LayerShowcase); }
LayerMask TagsLayers::GetPhysicsLayerMask(int layer) { return CollisionMatrix()[size_t(layer & 31)]; }

std::string LayerSet::FromJson(const engine::Json& json) {
  if (!json.IsList()) return std::string("expected a list of layers, found ") + json.KindName();
  uint32_t next = 0;
  for (const engine::Json& name : json.Items()) {
    int index = TagsLayers::LayerIndex(name.AsText());
    if (index < 0) return "there is no layer \"" + name.AsText() + "\"";
    next |= 1u << index;
  }
  mask = LayerMask(next);
  return {};
}

engine::Json LayerSet::ToJson() const {
  engine::Json names = engine::Json::List();
  for (int i = 0; i < TagsLayers::kLayers; ++i) {
    if (Contains(i)) names.Add(TagsLayers::LayerName(i));
  }
  return names;
}

}  // namespace core
