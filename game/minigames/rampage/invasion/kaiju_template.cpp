/*
 * Builds the extra parts of a giant's body and moves the tongue. AddBody lets the beast template
 * do its work first, then adds music for each giant, an aiming rig if the body has a cannon, and a
 * DeerView if it has a tongue. The special attacks later find these views on the model and drive
 * them. DeerView keeps an aim node that the caster moves, and after each animation stretches the
 * visible band from the mouth to it.
 */
#include "game/minigames/rampage/invasion/kaiju_template.h"

#include "engine/data/archive.h"
#include "engine/engine.h"
#include "engine/feedback/feedback.h"
#include "engine/scene/node.h"
#include "game/npc/beasts/body_recipe.h"
#include "game/npc/brain/npc_brain.h"
#include "game/npc/giants/giant_animator.h"
#include "game/weapons/targeting/weapon_follower.h"

ENGINE_ASSET(minigames::KaijuTemplate);

namespace minigames {

using engine::Node;
using engine::Vec3;

DeerView::DeerView(Node& root, Node& tip, Node& band) : _tip(tip), _band(band) {
  constexpr float kAhead = 1.5f;  // m
  Tongue = Node::Create("TongueAim", &root);
  HitTrigger = Node::Create("HitTriggerAim", Tongue.Get());
  HitTrigger->SetLocalPosition(Vec3::Forward() * kAhead);
  _leaves = Tongue->AddComponent<engine::FeedbackPlayer>("giants/tongue");
  _smacks = Tongue->AddComponent<engine::FeedbackPlayer>("giants/smack");
  // Needs Tongue to exist, and plays no smack here because _isOut is still false.
  DrawBack();
}

void DeerView::SendOut() {
  // A cast calls this in every frame; the exchange lets only the first call play the feedback.
  if (!std::exchange(_isOut, true)) _leaves->PlayFeedbacks();
}

void DeerView::DrawBack() {
  if (std::exchange(_isOut, false)) _smacks->PlayFeedbacks();
  // Runs in each late update while the tongue is in, so the aim node follows the mouth and the
  // next cast starts there.
  Tongue->SetPose(_band->Position(), _band->Rotation());
}

// The animator has just put both into the mouth.
void DeerView::OnLateUpdate() {
  if (!_isOut) return DrawBack();
  const Vec3 way = Tongue->Position() - _band->Position();
  // Below 10 cm there is no dependable direction, so the animator's pose stands.
  if (way.SqrLength() < 0.01f) return;
  const engine::Quat along = engine::Quat::LookRotation(way.Normalized());
  Tongue->SetRotation(along);
  _band->SetRotation(along);
  // Dividing by the parent's scale makes the world scale equal the length: for 6 m under a parent
  // scaled by 2, the local scale is 3.
  _band->SetLocalScale({1, 1, way.Length() / _band->Parent()->Scale().z});
  _tip->SetPose(Tongue->Position(), along);
}

void KaijuTemplate::AddBody(Node& root, npc::NpcBrain& brain, const npc::MadeBody& made) const {
  BeastTemplate::AddBody(root, brain, made);
  Node& model = brain.GetNode();
  model.AddComponent<KaijuView>().music = model.AddComponent<engine::FeedbackPlayer>("giants/music");
  // The cast is unchecked: the animator made for this template has to be a GiantAnimator.
  npc::GiantBody& body = static_cast<npc::GiantAnimator&>(*made.animator).Body();
  if (body.HasPart("Cannon")) {
    Node& cannon = body.Get("Cannon");
    // The follower turns this node, not the cannon itself. It hangs beside the cannon, since below
    // it it would move with the very part it leads.
    Node& aim = Node::Create("Aim", cannon.Parent());
    aim.SetPose(cannon.Position(), cannon.Rotation());
    body.Lead("Cannon", aim);
    Node& target = Node::Create("Target", &model);
    Node& muzzle = Node::Create("Shot", &aim);
    muzzle.SetPosition(body.Get("Muzzle").Position());
    auto& view = model.AddComponent<GrumloView>();
    view.WeaponFollower = aim.AddComponent<weapons::WeaponFollower>();
    view.WeaponFollower->weapon = aim;
    view.WeaponFollower->target = target;
    view.WeaponFollower->aimVertically = true;
    view.WeaponView = muzzle.AddComponent<vehicles::VehicleWeaponView>(weapon, target, muzzle);
    auto& shot = muzzle.AddComponent<engine::FeedbackPlayer>("giants/cannon");
    // Both components sit on the muzzle node, which is why the closure can hold shot by reference.
    view.WeaponView->onFireStart.Add(&shot, [&shot] { shot.PlayFeedbacks(); });
  }
  if (body.HasPart("Tongue")) model.AddComponent<DeerView>(root, body.Get("Tongue"), body.Get("TongueBand"));
}

void KaijuTemplate::Fields(engine::Archive& a) {
  BeastTemplate::Fields(a);
  a("weapon", weapon);
}

}  // namespace minigames
