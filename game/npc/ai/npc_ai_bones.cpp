#include "game/npc/ai/npc_ai_bones.h"

#include "engine/scene/node.h"
#include "game/npc/model/npc_animator.h"
#include "game/npc/puppet/puppet.h"

namespace npc {

using engine::Node;

void NpcAiBones::GetHead(const NpcAnimator& animator, std::function<void(Node&)> callback) {
  Node& model = animator.GetNode();
  Puppet* puppet = model.Parent() ? model.Parent()->GetFirstBelow<Puppet>(true) : nullptr;
  if (puppet && &puppet->TargetRoot() != &model) puppet = nullptr;
  auto* skeleton = model.GetFirstBelow<Skeleton>(true);
  if (!skeleton && !puppet) return callback(model);
  Node& bone = skeleton ? skeleton->Get(Bone::Head) : *puppet->Head().Bone();
  callback(bone);
  if (!puppet) return;
  if (puppet->IsInitialized()) return callback(GetPuppetHead(*puppet, bone));
  // A puppet is initialised once in its life.
  puppet->OnInitialized.Add(&animator, [puppet, &bone, callback] { callback(GetPuppetHead(*puppet, bone)); });
}

Node& NpcAiBones::GetPuppetHead(const Puppet& puppet, Node& headBone) {
  for (const Muscle* muscle : puppet.Muscles()) {
    if (muscle->Bone() == &headBone) return muscle->GetNode();
  }
  return headBone;
}

}  // namespace npc
