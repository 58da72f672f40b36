#pragma once
// The layers and tags of the scenes, and the masks that physics queries use.

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"

namespace engine {
class Physics;
}

namespace core {

// Bit i stands for layer i.
using LayerMask = int32_t;

class TagsLayers {
 public:
  static constexpr const char* LayerDefault = "Default";
  static constexpr const char* LayerIgnoreRaycast = "Ignore Raycast";
  static constexpr const char* LayerWater = "Water";
  static constexpr const char* LayerDynamics = "Dynamics";
  static constexpr const char* LayerBullet = "Bullet";
  static constexpr const char* LayerFpsItems = "FPS Items";
  static constexpr const char* LayerFpsArms = "FPS Arms";
  static constexpr const char* LayerPlayer = "Player";
  static constexpr const char* LayerPlayerAI = "PlayerAI";
  static constexpr const char* LayerAICharacter = "AICharacter";
  static constexpr const char* AICharacter = LayerAICharacter;
  static constexpr const char* LayerAIRagdoll = "AIRagdoll";
  static constexpr const char* VehiclesRagdollDamage = "VehiclesRagdollDamager";
  static constexpr const char* Vehicles = "Vehicles";
  static constexpr const char* LayerVehicles = Vehicles;
  static constexpr const char* LayerDetachablePart = "Detachable Part";
  static constexpr const char* LayerShowcase = "Showcase";
  static constexpr const char* LayerGround = "Ground";
  static constexpr const char* LayerImportantGround = "ImportantGround";
  static constexpr const char* LayerImportantBuildings = "ImportantBuildings";
  static constexpr const char* LayerSecondaryBuildings = "SecondaryBuildings";

  static constexpr const char* TagMainCamera = "MainCamera";
  static constexpr const char* TagSniperCamera = "SniperCamera";
  static constexpr const char* NonAITargetTag = "NonAITarget";
  static constexpr const char* TagBuildTimeWorldGround = "WorldGround";

  static constexpr LayerMask AllLayersMask = -1;
  static const LayerMask VehicleDamageLayerMask, EyeContactObstacles, InteractiveLayers, GroundLayers,
      TrafficObservationLayers, VehiclesLayer, AICharacterLayer;
  // All that stands still: ground, houses, props.
  static const LayerMask WorldLayers;
  // What the ray of a gun or a blow sees. Of a person these are the body areas, never the capsule around them.
  static const LayerMask ShotLayers;
  // What wheels roll on: no props, people or vehicles.
  static const LayerMask WheelCastLayers;

  static constexpr int kLayers = 32;
  static int LayerIndex(std::string_view name);  // -1 when there is no such layer
  static const char* LayerName(int index);       // empty when the index has none
  // Names that are no layer add nothing.
  static LayerMask MaskOf(std::initializer_list<std::string_view> names);
  // What touches what: one mask for each layer, the same from both sides.
  static const std::array<LayerMask, kLayers>& CollisionMatrix();
  // Tells the physics engine; once at the start.
  static void ApplyTo(engine::Physics& physics);

  static bool IsVehicleDamageContainsLayer(int layer);
  static LayerMask GetVehicleExitObstaclesLayers();
  static LayerMask GetInteractiveLayers() { return InteractiveLayers; }
  static LayerMask GetEyeContactObstaclesLayers() { return EyeContactObstacles; }
  static LayerMask GetGroundLayers() { return GroundLayers; }
  static LayerMask GetTrafficObservationLayers() { return TrafficObservationLayers; }
  static LayerMask GetVehiclesLayer() { return VehiclesLayer; }
  static bool IsVehicleLayer(int layer);
  static LayerMask GetAICharacterLayer() { return AICharacterLayer; }
  static int GetShowcaseLayer();
  static LayerMask GetPhysicsLayerMask(int layer);  // all that touch it
};

// A set of layers in a content file: ["Default", "Vehicles"].
struct LayerSet {
  LayerMask mask = 0;
  LayerSet() = default;
  LayerSet(LayerMask layers) : mask(layers) {}
  bool Contains(int layer) const { return (uint32_t(mask) >> (layer & 31) & 1) != 0; }
  std::string FromJson(const engine::Json& json);
  engine::Json ToJson() const;
};

}  // namespace core
