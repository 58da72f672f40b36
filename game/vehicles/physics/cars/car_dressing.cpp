/*
 * Gives a car what is seen and heard of it beyond its driving: sounds, particles, camera places,
 * lamps and breakable parts. Each method adds components to nodes of the build and links them to
 * the wheel, motor, car or controller that will run them. The motor must exist before DressEngine
 * and AddDamage, and the transmission, if there is one, before AddLamps and AddDamage. Lamps are
 * matched to the shape by index throughout, and a lamp without a lens in the model is skipped.
 */
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/vehicles/physics/cars/car_builder.h"
#include "game/vehicles/physics/cars/model_lights.h"
#include "game/vehicles/physics/cars/mortavin_car.h"
#include "game/vehicles/physics/dynamics/damage/breakable_parts.h"
#include "game/vehicles/physics/dynamics/damage/vehicle_damage.h"
#include "game/vehicles/physics/dynamics/lights/light_controller.h"
#include "game/vehicles/physics/dynamics/surfaces/tire_mark.h"

namespace vehicles {

using engine::AudioSource;
using engine::Node;
using engine::Quat;
using engine::Vec3;

namespace {

// Finds an asset that the car can't do without: a missing one throws with its key, so the caller
// gets a reference and needs no null check.
template <class T>
T& Asset(const std::string& key) {
  if (T* found = engine::TheContent().Find<T>(key)) return *found;
  throw engine::ContentError("A car needs \"" + key + "\", which is missing.");
}

// The bonnet springs open on its hinge; a bumper comes loose at one end. Gives the node that feels the blow.
Node& MakeDetachable(Node& node, const BodyPiece& piece) {
  engine::Bounds bounds = piece.mesh.GetBounds();
  Vec3 size = bounds.Size();
  auto& part = node.AddComponent<DetachablePart>();
  part.angularDrag = 1;
  // At least 0.08 m high, so that a flat panel still has some thickness to collide with. It is off
  // at first.
  part.looseCollider =
      &node.AddComponent<engine::BoxCollider>(Vec3(size.x, std::max(size.y, 0.08f), size.z), bounds.Center());
  part.looseCollider->SetEnabled(false);
  if (piece.part != BodyPart::Bonnet) {
    part.looseForce = 14;
    part.breakForce = 25;
    // One hinge near each end, at 45% of the width from the middle: a part 2 m wide gets them at
    // -0.9 and 0.9. Each lets it swing 20 degrees either way.
    for (float end : {-1.0f, 1.0f}) {
      part.joints.push_back({.hingeAnchor = {end * size.x * 0.45f, 0, 0},
                             .hingeAxis = Vec3::Forward(),
                             .useLimits = true,
                             .minLimit = -20,
                             .maxLimit = 20});
    }
    return node;
  }
  part.looseForce = 18;
  part.breakForce = 60;
  // A single joint for the bonnet. Its spring pulls towards -30, inside the limits of 40 either
  // way, so it comes to rest open and not against a stop.
  part.joints = {{.useLimits = true,
                  .minLimit = -40,
                  .maxLimit = 40,
                  .useSpring = true,
                  .springTargetPosition = -30,
                  .springForce = 2,
                  .springDamper = 0.1f}};
  // The latch sits at the lower front edge, away from the node's origin. AddDamage lists it in
  // place of the bonnet itself, so the bonnet is moved by what hits its front.
  Node& latch = Node::Create("Latch", &node);
  latch.SetLocalPosition({0, bounds.min.y, bounds.max.z});
  return latch;
}

}  // namespace

void CarBuilder::DressWheel(Wheel& wheel) {
  Node& hub = wheel.GetNode();
  wheel.impactSnd = &AddSound(hub, nullptr, false, 40);
  auto& marks = hub.AddComponent<TireMarkCreate>();
  marks.slipThreshold = _tuning.markSlip;
  auto atTheGround = [&](const char* name) -> Node& {
    Node& node = Node::Create(name, &hub);
    // Puts the emitter 0.1 m above the ground under an unloaded wheel: with springs 0.2 m high and
    // a tyre of 0.3 m, it is 0.4 m below the hub's node.
    node.SetLocalPosition({0, 0.1f - _tuning.springHeight - wheel.tireRadius, 0});
    return node;
  };
  marks.debrisParticles = &AddParticles(atTheGround("Dust"), "particles/tire_dust");
  if (wheel.canPop) marks.sparks = &AddParticles(atTheGround("Sparks"), "particles/rim_sparks");
}

void CarBuilder::DressEngine() {
  Node& node = _motor->GetNode();
  AudioSource& sound = AddSound(node, _tuning.sounds.engine, true, 50);
  // Enabling the source is enough to start the engine's sound, so whoever switches the ignition
  // needs no call to play it.
  sound.playOnEnabled = true;
  sound.dopplerLevel = 0.5f;
  sound.SetEnabled(false);  // until the ignition
  _motor->smoke = &AddParticles(Node::Create("Smoke", &node), "particles/engine_smoke");
  // The nitro has a node of its own: CarSimulationBackend looks for an AudioSource on the motor's
  // node to silence the engine, and must not find this one.
  _motor->boostLoopSnd = &AddSound(Node::Create("Nitro", &node), _tuning.sounds.nitro, true);
  for (Vec3 exhaust : _shape.exhausts) {
    Node& flame = _build.Add("Nitro flame", exhaust, Quat::FromEuler(-90, 0, 0));
    _motor->boostParticles.push_back(&AddParticles(flame, "particles/nitro_flame"));
  }
}

void CarBuilder::AddViews(MortavinCar& car) {
  car.cameraPositions = {&_build.Add("Driver's view", _shape.eyes, Quat::FromEuler(4, 0, 0)),
                         &_build.Add("Bonnet view", _shape.bonnetView, Quat::FromEuler(3, 0, 0))};
}

void CarBuilder::AddSignals(MortavinCar& car) {
  car.hornAudio = &AddSound(_build.Add("Horn", _shape.motor), _tuning.sounds.horn, false, 90);
  // Without a siren clip the car gets neither siren nor siren lights; the horn is added in either
  // case.
  if (!_tuning.sounds.siren) return;
  car.sirenAudio = &AddSound(_build.Add("Siren", _shape.motor), _tuning.sounds.siren, true, 160);
  car.sirenAudio->dopplerLevel = 1;
  car.sirenLights = {&_build.model.SirenLights()};
}

void CarBuilder::AddLamps() {
  VehicleModel& model = _build.model;
  model.SetLamps(false);
  auto& controller = _build.root.AddComponent<LightController>();
  controller.transmission = _transmission;
  for (size_t i = 0; i < _shape.lamps.size(); ++i) {
    Node* lens = model.Lens(i);
    if (!lens) continue;
    LampSpot::Kind kind = _shape.lamps[i].kind;
    // Every kind but head and tail lamps counts as a reversing light.
    auto& lamps = kind == LampSpot::Kind::Head   ? controller.headlights
                  : kind == LampSpot::Kind::Tail ? controller.brakeLights
                                                 : controller.ReverseLights;
    lamps.push_back(&lens->AddComponent<VehicleLight>());
  }
  // Each lamp of the pair names the other as its sharer, index 1 - i, and both share the model's
  // beam. The light of its own copies the beam's colour and height, so the change shows only in
  // its shape. A car with one headlight, or with more than two, gets no pairing.
  if (controller.headlights.size() == 2) {  // one wide beam; with a lamp broken, a narrow one from the other
    for (size_t i = 0; i < 2; ++i) {
      VehicleLight& lamp = *controller.headlights[i];
      lamp.sharer = controller.headlights[1 - i];
      lamp.sharedLight = &model.Beam();
      auto& alone = lamp.GetNode().AddComponent<engine::GroundLight>(model.Beam().color, 5.5f, 20.0f);
      alone.height = model.Beam().height;
      lamp.targetLight = &alone;
    }
  }
  // Must come after the loop above: ModelLights looks up the VehicleLight on each lens when it is
  // created and keeps null for a lens without one.
  _build.root.AddComponent<ModelLights>(model, controller);
}

void CarBuilder::AddDamage() {
  // At 0 there is no VehicleDamage at all, nor any part that shatters or comes loose.
  if (_tuning.damageFactor <= 0) return;
  VehicleModel& model = _build.model;
  auto& damage = _build.root.AddComponent<VehicleDamage>();
  damage.damageFactor = _tuning.damageFactor;
  damage.maxCollisionMagnitude = 22;  // m/s: faster crashes would fold the nose through the cabin
  // Measured from the car's root, hence less its height: a rootHeight of 0.5 gives -0.3.
  damage.collisionIgnoreHeight = 0.2f - _build.data.rootHeight;
  damage.ignoreGroundedWheels = true;
  damage.damageParts = {&_motor->GetNode()};
  if (_transmission) damage.damageParts.push_back(&_transmission->GetNode());
  damage.OnDamagedChanged.Add(&model, &VehicleModel::ShowPieces);

  auto& shards = AddParticles(_build.Add("Shards", _shape.bonnetView), "particles/glass_shards");
  AudioSource& clink = AddSound(shards.GetNode(), _tuning.sounds.glass, false);
  // Makes a node both dent and shatter. The pieces share one sound source, and each one names the
  // body as its seam keeper. The node must have a MeshRenderer.
  auto breakable = [&](Node& node, const BodyPiece& piece, float force) -> ShatterPart& {
    damage.deformMeshes.push_back({&node.Require<engine::MeshRenderer>(), &piece.mesh});
    auto& glass = node.AddComponent<ShatterPart>();
    glass.breakForce = force;
    glass.seamKeeper = &model.Body();
    glass.shatterSnd = &clink;
    return glass;
  };
  // A piece may fall under both tests below: glass dents and shatters, the shell only dents, the
  // bonnet dents and can come off, and the remaining parts only come off.
  for (const BodyPiece& piece : PiecesOf(_shape)) {
    Node& node = model.Piece(piece);
    if (piece.part == BodyPart::Glass) {
      breakable(node, piece, 20).shatterParticles = &shards;
    } else if (piece.part == BodyPart::Shell || piece.part == BodyPart::Bonnet) {
      damage.deformMeshes.push_back({&node.Require<engine::MeshRenderer>(), &piece.mesh});
    }
    if (piece.part != BodyPart::Shell && piece.part != BodyPart::Glass) {
      damage.displaceParts.push_back(&MakeDetachable(node, piece));
    }
  }
  constexpr float kLampBreakSpeed = 16;  // m/s, straight into a wall: the bumper has gone before
  std::vector<ShatterPart*> headLamps;
  for (size_t i = 0; i < _shape.lamps.size(); ++i) {
    Node* lens = model.Lens(i);
    if (!lens) continue;
    LampSpot::Kind kind = _shape.lamps[i].kind;
    // The force grows with damageFactor: at 0.5 a lamp breaks at 8, at 2 only at 32. The panes
    // above keep their 20 whatever the factor.
    ShatterPart& lamp = breakable(*lens, *Fittings().LensOf(kind), kLampBreakSpeed * damage.damageFactor);
    lamp.brokenMaterial = &Asset<engine::Material>("materials/broken_lamp");
    if (kind == LampSpot::Kind::Head) headLamps.push_back(&lamp);
  }
  // As in AddLamps, only an exact pair is linked, each lamp to the other.
  if (headLamps.size() == 2) {
    headLamps[0]->twin = headLamps[1];
    headLamps[1]->twin = headLamps[0];
  }
  // Where the linkage is hidden, crashes leave the suspension's nodes in place.
  if (!_tuning.showsSuspension) return;
  for (Suspension* suspension : _suspensions) damage.displaceParts.push_back(&suspension->GetNode());
}

}  // namespace vehicles
