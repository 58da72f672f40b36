#pragma once
// What a body that is no person is made from. Each kind of recipe is an asset: a look on the beasts' skeleton
// (beast_look.h), a giant of rigid parts (giants/giant_look.h), a ball with a face (verity_look.h).

#include <vector>

#include "engine/content/asset.h"
#include "game/npc/model/body_plan.h"

namespace engine {
class MeshRenderer;
}

namespace npc {

class NpcAnimator;

struct MadeBody {
  NpcAnimator* animator = nullptr;
  BodyPlan plan;                                 // its limbs, which can be shot
  engine::Vec3 size;                             // m: wide, high and long while it stands
  std::vector<engine::MeshRenderer*> renderers;  // all that shows it
};

class BodyRecipe : public engine::Asset {
 public:
  // Below the node, which stands between its feet and looks along z. The node's scale makes it larger.
  virtual MadeBody Make(engine::Node& model) const = 0;
};

}  // namespace npc
