/*
 * Builds the figure of a seated actor and lets features steer it through its RiggedActor.
 * ActorTemplate makes a node with a person in an outfit and that component, and HumanActorUnit
 * finds the component in Init and passes the animation, rig and pose calls on to it. Respawn and
 * Release switch the node on and off, so one figure can serve several spawns.
 */
#include "game/npc/units/human_actor_unit.h"

#include "engine/content/content.h"
#include "engine/scene/node.h"
#include "game/npc/model/outfit.h"
#include "game/npc/model/person.h"
#include "game/player/rigs/rigged_actor.h"

namespace npc {

// The figure of an actor in this outfit.
class ActorTemplate : public engine::Template {
 public:
  Outfit* outfit = nullptr;

  ActorTemplate() {
    // Captures this and reads the outfit only when a node is built, so the field may be filled in
    // after construction. The template has to stay where it is in memory as long as build can be
    // called.
    build = [this](engine::Node& node) {
      AddPerson(node, *outfit);
      node.AddComponent<player::RiggedActor>();
    };
  }
  void Fields(engine::Archive& a) override { a("outfit", outfit); }
  void Check(const std::function<void(std::string)>& report) const override {
    // A missing outfit has to be caught here, because build dereferences it untested.
    if (!outfit) report("the outfit is missing");
  }
};
ENGINE_ASSET(npc::ActorTemplate);

void HumanActorUnit::Init(engine::Node& gameObject) {
  Bind(gameObject);
  _riggedActor = gameObject.GetComponent<player::RiggedActor>();
}

engine::Vec3 HumanActorUnit::Position() const { return _root ? _root->Position() : engine::Vec3(); }
engine::Quat HumanActorUnit::Rotation() const { return _root ? _root->Rotation() : engine::Quat(); }

void HumanActorUnit::Respawn(engine::Vec3 position, const engine::Quat& rotation) {
  if (!_root) return;
  // The pose is set before he is shown, so he doesn't appear at his old place first.
  _root->SetPose(position, rotation);
  Show();
  _isSpawned = true;
}

void HumanActorUnit::Release() {
  _isSpawned = false;
  // Listeners still find him active and on his rig, though IsVisible already says false since
  // _isSpawned is cleared.
  OnReleaseEvent(*this);
  if (_riggedActor) {
    UnsetRig();
    // Whoever has hopped out still copies the pose of somebody who stands, and would do so in his next seat.
    SetPoseWeight(0);
    // Leaves him in the driving loop, even if he was last in the falling one, for his next spawn.
    SetDrivingLoop();
  }
  Hide();
}

void HumanActorUnit::Hide() {
  if (_root) _root->SetActive(false);
}
void HumanActorUnit::Show() {
  if (_root) _root->SetActive(true);
}
// Hide alone leaves him spawned, so both conditions are needed.
bool HumanActorUnit::IsVisible() const { return _isSpawned && _root && _root->IsActiveSelf(); }

// From here on the calls go to the RiggedActor untested, so they need a node that had one at Init.
void HumanActorUnit::Play() { _riggedActor->PlayAnimation(); }
void HumanActorUnit::Stop() { _riggedActor->StopAnimation(); }
void HumanActorUnit::SetRig(player::RigUniversal& rig) { _riggedActor->SetRig(rig); }
void HumanActorUnit::UnsetRig() { _riggedActor->UnsetRig(); }
player::RigUniversal* HumanActorUnit::Rig() const { return _riggedActor->Rig(); }
void HumanActorUnit::SetRigWeight(float weight) { _riggedActor->SetRigWeight(weight); }
void HumanActorUnit::SetPose(engine::Node& target, float weight) {
  _riggedActor->SetPoseRoot(target, weight);
}
void HumanActorUnit::SetPoseWeight(float weight) { _riggedActor->SetPoseWeight(weight); }
void HumanActorUnit::SetDrivingLoop() { _riggedActor->DrivingLoop(); }
void HumanActorUnit::SetFallingLoop() { _riggedActor->FallingLoop(); }

}  // namespace npc
