// A kit car as a designer tunes it (content/vehicles/kit_cars.json), and how it is put together.

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/effects.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/particles.h"
#include "game/vehicles/physics/kind_data.h"
#include "game/vehicles/physics/kit_car/kit_car_features.h"
#include "game/vehicles/physics/kit_car/tov_car.h"
#include "game/vehicles/physics/vehicle_fitting.h"
#include "game/vehicles/physics/vehicle_part.h"

namespace vehicles {

using engine::AudioClip;
using engine::Color;
using engine::GlowSprite;
using engine::Node;
using engine::Quat;
using engine::Vec3;

// Any clip but the sirens may be left out. The pointers start as null, and whatever they hold goes
// to AddSound as it is.
struct KitCarSounds {
  AudioClip *IdleEngine = nullptr, *LowEngine = nullptr, *HighEngine = nullptr;
  AudioClip *nitro = nullptr, *switchGear = nullptr, *horn = nullptr;
  std::vector<AudioClip*> sirens;  // with any, the horn switches them and the beacons
  void Fields(engine::Archive& a) {
    a("IdleEngine", IdleEngine, engine::MayBeMissing)("LowEngine", LowEngine, engine::MayBeMissing)(
        "HighEngine", HighEngine, engine::MayBeMissing);
    a("nitro", nitro, engine::MayBeMissing)("switchGear", switchGear, engine::MayBeMissing)(
        "horn", horn, engine::MayBeMissing)("sirens", sirens);
  }
};

// KindData assigns this group as a whole from the record named by "like" and only then reads the
// fields, so it has to stay cheap to copy and the clips are shared between records.
struct KitCarTuning {
  CarWheels carWheels;
  CarSetting carSetting;
  KitCarSounds sounds;
  void Fields(engine::Archive& a) { a("carWheels", carWheels)("carSetting", carSetting)("sounds", sounds); }
};

class KitCarData : public KindData<KitCarData, KitCarTuning> {
 public:
  void Check(const std::function<void(std::string)>& report) const override;

 protected:
  IVehicle* BuildKind(VehicleBuild& build) const override;

 private:
  void AddWheels(VehicleBuild& build, VehicleControl& control) const;
  void AddEngineEffects(VehicleBuild& build, VehicleControl& control) const;
  void AddSignals(VehicleBuild& build) const;
};
ENGINE_ASSET(KitCarData);

namespace {

// A dark glow at each of the shape's lamps of this kind.
std::vector<engine::Ref<GlowSprite>> AddGlows(VehicleBuild& build, LampSpot::Kind kind, Color color,
                                              float radius) {
  std::vector<engine::Ref<GlowSprite>> glows;
  for (const LampSpot& lamp : build.shape.lamps) {
    if (lamp.kind != kind) continue;
    glows.emplace_back(build.Add("Lamp", lamp.position).AddComponent<GlowSprite>(color, radius, false))
        ->SetEnabled(false);
  }
  return glows;
}

// Returns the source it was given, so it can wrap an AddSound call in place. The loops start at
// volume 0 and the effects raise them later.
engine::AudioSource& Silent(engine::AudioSource& source) {
  source.volume = 0;
  return source;
}

}  // namespace

// The limits guard the arithmetic in VehicleControl: gears[0] is reverse and gears[1] the first
// forward one, Steer clamps between 1 and maxSteerAngle, and the revs are divided by shiftUpRPM -
// idleRPM. The negated comparisons also report a NaN.
void KitCarData::Check(const std::function<void(std::string)>& report) const {
  VehicleData::Check(report);
  if (carSetting.gears.size() < 2) report("carSetting.gears: it needs a reverse and a forward one");
  if (!(carSetting.maxSteerAngle >= 1)) report("carSetting.maxSteerAngle: must be at least 1");
  if (!(carSetting.shiftUpRPM > carSetting.idleRPM)) report("carSetting.shiftUpRPM: must be above idleRPM");
  if (!(carWheels.setting.Weight > 0)) report("carWheels.Weight: must be above 0");
}

// The control comes first because the steps below fill it in. It holds its own copies of carWheels
// and carSetting, so changes to them leave this record as it was tuned.
IVehicle* KitCarData::BuildKind(VehicleBuild& build) const {
  auto& control = build.root.AddComponent<VehicleControl>(build.body, carWheels, carSetting);
  build.body.SetInertiaTensor(BoxInertia(build.shape.Bounds().Size(), mass));
  control.carSteer = build.model.SteeringWheel();
  // The glows start with no alpha because CarLights uses alpha as the brightness and fades it in.
  control.carLights = {AddGlows(build, LampSpot::Kind::Tail, Color::Hex(0xFF3A2E, 0), 0.7f),
                       AddGlows(build, LampSpot::Kind::Reverse, Color::Hex(0xFFFFFF, 0), 0.6f)};
  AddWheels(build, control);
  AddEngineEffects(build, control);
  AddSignals(build);
  // VehicleControl looks for ResetCar and ExtraLights on its own node, so both belong on the root.
  build.root.AddComponent<ResetCar>();
  return &build.root.AddComponent<TovCar>(build, control);
}

void KitCarData::AddWheels(VehicleBuild& build, VehicleControl& control) const {
  const VehicleShape& shape = build.shape;
  // AddWheel copies the radius into each collider, so it has to be set before the loop.
  control.carWheels.setting.Radius = shape.wheelRadius;
  // So that under the car's weight they stand where the shape has them.
  const float sag =
      mass * -engine::ThePhysics().Gravity().y / (float(shape.wheels.size()) * carSetting.springs);
  // With 1500 kg on four springs of 25000 N/m the sag is about 0.147 m, so a travel of 0.2 m
  // leaves a rise of 0.053 m. A car too heavy for its springs gets no rise.
  const float rise = std::max(carWheels.setting.Distance - sag, 0.0f);
  build.model.RemoveWheels();
  for (const WheelSpot& spot : shape.wheels) {
    Node& shown = Node::Create("Wheel", &build.root);
    shown.SetLocalPosition(spot.center + Vec3(0, rise - rootHeight, 0));
    // The mesh has a node of its own because ShowWheel overwrites the rotation of its parent in
    // each step. The half turn lets one mesh serve both sides.
    Node& mesh = Node::Create("Mesh", &shown);
    mesh.SetLocalRotation(Quat::Yaw(spot.center.x < 0 ? 180 : 0));
    mesh.AddComponent<engine::MeshRenderer>(shape.wheel);

    Node& skid = build.Add("Skid", {spot.center.x, 0.1f, spot.center.z});
    // A wheel that does not steer counts as a rear one. Its skid source starts without a clip,
    // since WheelEffect picks one by the ground.
    control.AddWheel(shown, !spot.steers,
                     {AddParticles(skid, "particles/tire_dust"), Silent(AddSound(skid, nullptr, true, 50))});
  }
}

// EngineEffects mixes the three engine loops from silence. The gear change is a single sound whose
// volume nobody drives, so it is not silenced.
void KitCarData::AddEngineEffects(VehicleBuild& build, VehicleControl& control) const {
  Node& motor = build.Add("Engine", build.shape.motor);
  control.carSounds.IdleEngine = Silent(AddSound(motor, sounds.IdleEngine, true));
  control.carSounds.LowEngine = Silent(AddSound(motor, sounds.LowEngine, true));
  control.carSounds.HighEngine = Silent(AddSound(motor, sounds.HighEngine, true));
  control.carSounds.switchGear = AddSound(motor, sounds.switchGear, false);
  control.nitro.audio = Silent(AddSound(motor, sounds.nitro, true));
  for (Vec3 exhaust : build.shape.exhausts) {
    auto& flame =
        AddParticles(build.Add("Nitro flame", exhaust, Quat::FromEuler(-90, 0, 0)), "particles/nitro_flame");
    // No flames until NitroEffect::Drive raises the rate.
    flame.settings.rate = 0;
    control.nitro.flames.emplace_back(flame);
  }
}

void KitCarData::AddSignals(VehicleBuild& build) const {
  auto& horn = build.root.AddComponent<ExtraLights>();
  const bool isPolice = !sounds.sirens.empty();
  engine::AudioSource& sound = AddSound(build.Add("Horn", build.shape.motor), sounds.horn, isPolice, 140);
  if (!isPolice) {
    // The new state is ignored: each press sounds the horn, whether it switched on or off.
    horn.OnStateChanged.Add(&sound, [&sound](bool) { sound.Play(); });
    return;
  }
  // PoliceLights requires ExtraLights from the same node when it is enabled, so that one is added
  // before it.
  auto& police = build.root.AddComponent<PoliceLights>();
  police.policeAudioSource = sound;
  police.policeAudioClips = sounds.sirens;
  police.RedLights = AddGlows(build, LampSpot::Kind::RedBeacon, Color::Hex(0xFF3A3A), 1.2f);
  police.BlueLights = AddGlows(build, LampSpot::Kind::BlueBeacon, Color::Hex(0x3F7FFF), 1.2f);
}

}  // namespace vehicles
