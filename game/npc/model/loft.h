#pragma once
// Skins of people: upright tubes through flat rings, each ring moved by a bone of its own, so that elbows and knees
// bend without a seam.

#include <initializer_list>
#include <vector>

#include "engine/model/mesh_builder.h"
#include "game/npc/model/skeleton.h"

namespace npc {

struct Ring {
  float x, y, z;  // of the middle; rings run from below upwards
  float rx, rz;   // half width and half depth; 0: the skin closes here
  Bone bone;
  Bone back = bone;  // moves what lies behind the middle
};

// `corners` 2: ellipses; more: boxes with round corners.
void Loft(engine::MeshBuilder& b, const std::vector<Ring>& rings, int segments, float corners = 2);

}  // namespace npc
