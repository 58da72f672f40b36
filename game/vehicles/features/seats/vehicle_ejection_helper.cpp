/*
 * Works out where and how hard a driver flies from his vehicle, which colliders his body must
 * ignore, and plays the glass and the scream. Nothing is kept between calls. The two calculations
 * fall back to a default config when given none, while the effects are then left out. Sounds and
 * shards live on nodes of their own, which a delayed task destroys.
 */
#include "game/vehicles/features/seats/vehicle_ejection_helper.h"

#include <algorithm>

#include "engine/audio/audio.h"
#include "engine/base/rng.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/math/measures.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/node.h"
#include "game/vehicles/features/driving/vehicle_ejection_config.h"
#include "game/vehicles/physics/cars/vehicle_npc_damage_collider.h"
#include "game/vehicles/physics/i_vehicle.h"

namespace vehicles {

using engine::Node;
using engine::Ref;
using engine::Vec3;

namespace {

constexpr float kShardsTime = 3;  // seconds until the last of them is gone

// Takes a Ref by value, since the node may be destroyed before the time is up, for instance
// together with the parent it hangs on.
engine::Task<> DestroyAfter(Ref<Node> node, float seconds) {
  co_await engine::Delay(seconds);
  if (node) node->Destroy();
}

void PlayRandomClip(const std::vector<core::SoundReference>& clips, Vec3 position, Node* parent,
                    const char* name) {
  // An empty list would leave the draw without an index to give.
  if (clips.empty()) return;
  const core::SoundReference& drawn = clips[size_t(engine::TheRandom().Range(0, int(clips.size())))];
  auto* clip = engine::TheContent().Find<engine::AudioClip>(drawn.key);
  // Left before the node is made, so a missing clip leaves nothing behind to destroy.
  if (!clip) return;
  Node& node = Node::Create(name, parent);
  node.SetPosition(position);
  auto& source = node.AddComponent<engine::AudioSource>(clip);
  source.group = engine::TheContent().Find<engine::MixerGroup>("mixer/effects");
  source.spatialBlend = 1;
  source.minDistance = 4;  // about as far as the camera flies behind him
  source.maxDistance = VehicleEjectionHelper::AudioMaxDistance;
  source.Play();
  // The delay is added to the clip's length so that its end is not cut off: a clip of 1.4 s keeps
  // its node for 1.5 s.
  DestroyAfter(node, clip->Length() + VehicleEjectionHelper::AudioCleanupDelay).Forget();
}

}  // namespace

engine::Pose VehicleEjectionHelper::GetExitPoint(const IVehicle& vehicle,
                                                 const VehicleEjectionConfig* config) {
  const VehicleEjectionConfig fallback, &tuning = config ? *config : fallback;
  const Node& node = *vehicle.GetTransform();
  Vec3 forward = node.Forward();
  // The vehicle's own ejection point wins. Otherwise the place is reckoned from its node, with the
  // height along the world's up, so that it lies above a tilted vehicle too.
  Vec3 position = vehicle.GetEjectionPoint() ? vehicle.GetEjectionPoint()->Position()
                                             : node.Position() + forward * tuning.DefaultForwardOffset +
                                                   Vec3::Up() * tuning.DefaultUpOffset;
  return {position, engine::Quat::Yaw(YawOf(forward))};
}

Vec3 VehicleEjectionHelper::CalculateForce(const IVehicle& vehicle, const VehicleEjectionConfig* config) {
  const VehicleEjectionConfig fallback, &tuning = config ? *config : fallback;
  Vec3 forward = vehicle.GetTransform()->Forward();
  Vec3 velocity = vehicle.GetRigidBody() ? vehicle.GetRigidBody()->Velocity() : Vec3();
  // Without the lower bound, reversing could throw him backwards: for a base of 100 and a
  // multiplier of 10, 20 m/s in reverse would give 100 - 200 = -100. With it the base of 100
  // remains, and 20 m/s forwards gives 300. A vehicle without a body counts as standing.
  float speedForwards = std::max(0.0f, Vec3::Dot(forward, velocity));
  return forward * (tuning.BaseForce + tuning.SpeedForceMultiplier * speedForwards) +
         Vec3::Up() * tuning.UpForce;
}

std::vector<Ref<engine::Collider>> VehicleEjectionHelper::GetEjectionCollisionColliders(const Node* vehicle) {
  std::vector<Ref<engine::Collider>> all;
  if (!vehicle) return all;
  for (auto* collider : vehicle->GetBelow<engine::Collider>(true)) all.emplace_back(collider);
  // The damage colliders of the sweepers are added by way of their own lists, as these may name
  // some that the first search did not find. Empty entries and those already listed are skipped.
  for (auto* sweeper : vehicle->GetBelow<VehicleNpcDamageCollider>(true)) {
    for (auto& collider : sweeper->GetDamageColliders()) {
      if (collider && std::ranges::count(all, collider) == 0) all.push_back(collider);
    }
  }
  return all;
}

void VehicleEjectionHelper::PlayEffects(const engine::Pose& at, Node* screamTarget,
                                        const VehicleEjectionConfig* config) {
  if (!config) return;
  const VehicleEjectionEffectsData& effects = config->Effects;
  // Each effect stands alone: without valid shards both sounds are still tried.
  if (effects.GlassBreakFx.IsValid()) {
    Node& node = Node::Create("Ejection Glass");
    node.SetPose(at.position, at.rotation);
    node.AddComponent<engine::FeedbackPlayer>(effects.GlassBreakFx.key).PlayFeedbacks();
    DestroyAfter(node, kShardsTime).Forget();
  }
  PlayRandomClip(effects.GlassBreakClips, at.position, nullptr, "Ejection Glass Break Audio");
  PlayRandomClip(effects.ScreamClips, at.position, screamTarget, "Ejection Scream Audio");
}

}  // namespace vehicles
