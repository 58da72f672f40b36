#pragma once

#include "game/core/base/enums.h"

namespace npc {
class Outfit;
class Skeleton;
}  // namespace npc

namespace scene {

class Face;

// Gives a figure lids and an angry face, which lie over the open eyes of its own mesh when their time comes.
Face& AddFace(npc::Skeleton& skeleton, const npc::Outfit& outfit,
              core::FaceType type = core::FaceType::Universal);

}  // namespace scene
