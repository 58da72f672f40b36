#include "game/npc/ai/npc_ai_bones.h"

#include "engine/scene/node.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/puppet/puppet.h"

namespace npc {

using engine::Node;

void NpcAiBones::GetHead(const NpcAnimator& animator, std::function<void(Node&)> callback) {
  Node& model = animator.GetNode();
  auto* skeleton = model.GetFirstBelow<Skeleton>(true);
  if (!skeleton) return callback(model);
  Node& bone = skeleton->Get(Bone::Head);
  callback(bone);
  Puppet* puppet = model.Parent() ? model.Parent()->GetFirstBelow<Puppet>(true) : nullptr;
  if (!puppet || &puppet->TargetRoot() != &model) return;
  if (puppet->IsInitialized()) return callback(GetPuppetHead(*puppet, bone));
  // A puppet is initialised once in its life.
  puppet->OnInitialized.Add(&animator, [puppet, &bone, callback] { callback(GetPuppetHead(*puppet, bone)); });
}

Node& NpcAiBones::GetPuppetHead(const Puppet& puppet, Node& headBone) {
  for (const Muscle* muscle : puppet.Muscles()) {
    if (&puppet.GetRagdoll().GetSkeleton().Get(muscle->GetBone()) == &headBone) return muscle->GetNode();
  }
  return headBone;
}

}  // namespace npc
