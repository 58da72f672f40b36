// A boat as a designer tunes it (content/vehicles/boats.json), and how it is put together. Its root lies on its
// water line.

#include "engine/audio/audio.h"
#include "engine/nav/nav_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/scenery/sea_mask.h"
#include "game/vehicles/physics/boats/boat_controller.h"
#include "game/vehicles/physics/boats/boat_driver_hitbox.h"
#include "game/vehicles/physics/boats/boat_stunt_vehicle.h"
#include "game/vehicles/physics/boats/boat_wake.h"
#include "game/vehicles/physics/boats/boat_water_mask.h"
#include "game/vehicles/physics/boats/police_boat.h"
#include "game/vehicles/physics/dynamics/stunts/stunt_detect.h"
#include "game/vehicles/physics/kind_data.h"
#include "game/vehicles/physics/vehicle_fitting.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

using engine::Node;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;

// The open part of a hull, which the sea is kept out of.
struct BoatCockpit {
  std::vector<Vec2> outline;  // x and z, convex; empty: it has a closed deck
  float rimHeight = 0, sectionHeight = 0;
  void Fields(engine::Archive& a) {
    a("outline", outline)("rimHeight", rimHeight)("sectionHeight", sectionHeight);
  }
};

// The boat's own settings are read without a name of their own, so their groups stand beside
// floatPoints and wake in the data and not in a group called boat.
struct BoatTuning {
  BoatSettings boat;
  std::vector<Vec3> floatPoints;
  float hullFriction = 0.1f;  // on sand and ramps
  BoatWakeSettings wake;
  BoatCockpit cockpit;
  engine::AudioClip *engineSound = nullptr, *hornSound = nullptr, *scrapeSound = nullptr;
  bool hasCrew = false;  // of the police
  Vec3 deckSpot;
  PoliceBoatCombatSettings combat;

  void Fields(engine::Archive& a) {
    boat.Fields(a);
    a("floatPoints", floatPoints)("hullFriction", hullFriction)("wake", wake)("cockpit", cockpit);
    // The engine and scrape sounds may be left out, but the horn is not marked so.
    a("engineSound", engineSound, engine::MayBeMissing)("hornSound", hornSound)("scrapeSound", scrapeSound,
                                                                                engine::MayBeMissing);
    a("hasCrew", hasCrew)("deckSpot", deckSpot)("combat", combat);
  }
};

class BoatData : public KindData<BoatData, BoatTuning> {
 public:
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override;

 private:
  BoatBindings Dress(VehicleBuild& build) const;
  void AddWaterMask(VehicleBuild& build, const BoatController& controller) const;
  void AddDeck(VehicleBuild& build) const;
};
ENGINE_ASSET(BoatData);

// Three of these values are divisors in BoatController: fullLiftDepth in the buoyancy, maxSpeed in
// the engine speed and nitro.duration in the use of the tank. Written as "not above 0", the tests
// also catch a value that isn't a number.
void BoatData::Check(const std::function<void(std::string)>& report) const {
  VehicleData::Check(report);
  if (floatPoints.empty()) report("floatPoints: without any it sinks");
  if (!(boat.buoyancy.fullLiftDepth > 0)) report("buoyancy.fullLiftDepth: must be above 0");
  if (!(boat.engine.maxSpeed > 0)) report("engine.maxSpeed: must be above 0");
  if (!(boat.nitro.duration > 0)) report("nitro.duration: must be above 0");
  if (!(wake.lifetime > 0)) report("wake.lifetime: must be above 0");
  if (cockpit.outline.size() > engine::SeaMask::kMostCorners) report("cockpit.outline: has too many corners");
}

// Puts the parts together in the order in which they need each other. The controller comes first,
// because the wake, the water mask and the stunts are handed a reference to it. Its view is filled
// right after, before anything built later can look at it.
IVehicle* BoatData::BuildKind(VehicleBuild& build) const {
  // Covers the hull's colliders only. The driver's box is made further down and keeps its own
  // material.
  for (auto* hull : build.collision.GetBelow<engine::Collider>(true)) {
    hull->SetMaterial({.friction = hullFriction, .frictionWins = true});
  }
  auto& controller = build.root.AddComponent<BoatController>(build, boat);
  controller.view = Dress(build);
  build.root.AddComponent<BoatWake>(controller, wake);
  if (!cockpit.outline.empty()) AddWaterMask(build, controller);

  build.root.AddComponent<BoatStuntVehicle>(controller);
  auto& stunts = build.root.AddComponent<StuntDetect>();
  stunts.detectDrift = false;  // a boat slides in every bend
  stunts.SetEnabled(false);    // until the player drives

  // The box must be on the node before BoatDriverHitbox, which requires it when created. It starts
  // switched off and is switched on once an AI driver sits at the wheel.
  Node& skipper = build.Add("Driver hitbox", build.shape.driver);
  skipper.AddComponent<engine::BoxCollider>(Vec3(0.6f, 1.4f, 0.6f)).SetEnabled(false);
  skipper.AddComponent<BoatDriverHitbox>();
  if (hasCrew) AddDeck(build);
  return &controller;
}

// Makes the nodes, sounds and particles that BoatEffects works with. A part left empty here, such
// as the propeller of a boat without rotors, is simply skipped there.
BoatBindings BoatData::Dress(VehicleBuild& build) const {
  const VehicleShape& shape = build.shape;
  BoatBindings view{.floatPoints = floatPoints};
  view.engineSound = AddSound(build.Add("Engine", shape.motor), engineSound, true, 100);
  view.hornSound = AddSound(build.Add("Horn", shape.bonnetView), hornSound, false, 140);
  view.scrapeSound = AddSound(build.Add("Keel"), scrapeSound, true, 60);

  // A quarter of the length ahead of the root: 2 m for a boat of 8 m. BoatEffects remembers this
  // spot in the boat's frame and later moves the node along the surface.
  view.waterSplash = build.Add("Spray", {0, 0, shape.Length() * 0.25f});
  for (float side : {-1.0f, 1.0f}) {
    Node& spray = Node::Create("Side", view.waterSplash.Get());
    // The two sprays mirror each other: on a boat 2.5 m wide they sit 0.95 m to either side, and
    // the sign of side also turns the roll around.
    spray.SetLocalPose({side * shape.Width() * 0.38f, 0, 0}, Quat::FromEuler(25, 0, side * -48));
    AddParticles(spray, "particles/bow_spray");
  }
  view.nitroWind = build.Add("Nitro wind", {0, 1.6f, 6}, Quat::FromEuler(-90, 0, 0));
  AddParticles(*view.nitroWind, "particles/nitro_wind");

  if (!shape.rotors.empty()) {
    // The quarter turn lays the node's right axis along the boat's length, and that is the axis
    // BoatEffects spins it about. Another angle here would make the propeller wobble across its
    // shaft.
    view.propeller = build.Add("Propeller", shape.rotors[0].center, Quat::Yaw(90));
    build.model.Rotor(0).SetParent(view.propeller.Get());
  }
  return view;
}

void BoatData::AddWaterMask(VehicleBuild& build, const BoatController& controller) const {
  Node& node = Node::Create("Water mask", &build.root);
  // The mask starts switched off and is handed to BoatWaterMask together with the controller.
  // BuildKind calls this only for a hull with an outline, as an empty one means a closed deck.
  auto& mask = node.AddComponent<engine::SeaMask>(cockpit.outline);
  mask.SetEnabled(false);
  node.AddComponent<BoatWaterMask>(controller, mask).Setup(cockpit.rimHeight, cockpit.sectionHeight);
}

void BoatData::AddDeck(VehicleBuild& build) const {
  auto& police = build.root.AddComponent<PoliceBoat>(combat);
  // Filled by position, so the order has to match the fields of the view. The obstacle is looked
  // up on the root and not made here.
  police.view = {build.root.GetComponent<engine::NavObstacle>(), build.Add("Deck spot", deckSpot)};
}

}  // namespace vehicles
