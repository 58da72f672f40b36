/*
 * Puts together the figure that is thrown: a person without animation, limp limbs on its skeleton,
 * the tracker that waits for rest, and a camera with its target. All of it hangs on one node, so
 * switching that node shows or hides the whole. Before a flight Wear() gives it the player's
 * meshes and StrikePose() sets its bones.
 */
#include "game/player/ragdoll/player_model_view.h"

#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/base/tags_layers.h"
#include "game/npc/model/ragdoll.h"
#include "game/player/ragdoll/character_ragdoll_revive_tracker.h"
#include "game/player/ragdoll/player_ragdoll.h"
#include "game/player/ragdoll/ragdoll_camera.h"
#include "game/skins/characters/skin_dresser.h"

namespace player {

using engine::Node;
using engine::Quat;
using npc::Bone;

void PlayerModelView::OnCreated() {
  Node& root = GetNode();
  Figure = npc::MakePerson(&root, npc::Outfit());
  Figure.animator->SetEnabled(false);  // only the limbs move it
  Figure.renderer->contactShade = 0;   // it flies, and the ground hides the shade of one who lies
  HeadThings = npc::AddClothes(*Figure.skeleton, nullptr);

  int layer = core::TagsLayers::LayerIndex(core::TagsLayers::LayerAIRagdoll);
  auto& limbs = Node::Create("Ragdoll", &root).AddComponent<npc::Ragdoll>(*Figure.skeleton, layer);
  // The constructor of PlayerRagdoll builds the limbs. The tracker's lines below take the pelvis
  // and the head from them and so have to come after it.
  Ragdoll = root.AddComponent<PlayerRagdoll>(limbs);
  // If there is no such template he goes into the water without a splash.
  Ragdoll->waterSplash.Particles = engine::TheContent().Find<engine::Template>("particles/impact_splash");

  ReviveTracker = root.AddComponent<CharacterRagdollReviveTracker>();
  ReviveTracker->rootBone = Ragdoll->MovingTransform();
  ReviveTracker->ragdoll = Ragdoll;
  ReviveTracker->checkVelocityRigidbodies = {limbs.Pelvis(), limbs.Head()};

  Node& target = Node::Create("Ragdoll Camera Target", &root);
  Camera = Node::Create("Ragdoll Camera", &root).AddComponent<RagdollCamera>(target);
}

void PlayerModelView::Wear(const skins::SkinDresser& skin) {
  Figure.renderer->SetModel(skin.GetPerson().renderer->GetModel());
  // A null model is set on purpose for someone with nothing on his head, or the last wearer's
  // things would stay.
  HeadThings->SetModel(skin.HeadThingsRenderer() ? skin.HeadThingsRenderer()->GetModel() : nullptr);
}

void PlayerModelView::StrikePose(const engine::Pose& hips) {
  const npc::Skeleton& bones = *Figure.skeleton;
  // The lines below turn six bones. The others would keep the twist in which the last flight left
  // them.
  for (auto& bone : bones.All()) bone->SetLocalRotation({});
  Figure.node->SetPose(hips.position, hips.rotation);
  // The lean of 65 degrees is multiplied on the right, so it tips him about his own side axis,
  // whatever way the start pose faces.
  bones.Get(Bone::Hips).SetPose(hips.position, hips.rotation * Quat::FromEuler(65, 0, 0));
  bones.Get(Bone::LeftUpperArm).SetLocalRotation(Quat::FromEuler(-70, 0, -75));
  bones.Get(Bone::RightUpperArm).SetLocalRotation(Quat::FromEuler(-50, 0, 85));
  bones.Get(Bone::LeftUpperLeg).SetLocalRotation(Quat::FromEuler(-35, 0, -15));
  bones.Get(Bone::LeftLowerLeg).SetLocalRotation(Quat::FromEuler(70, 0, 0));
  bones.Get(Bone::RightLowerLeg).SetLocalRotation(Quat::FromEuler(25, 0, 0));
}

ENGINE_TEMPLATE("player/ragdoll", [](Node& node) { node.AddComponent<PlayerModelView>(); });

}  // namespace player
