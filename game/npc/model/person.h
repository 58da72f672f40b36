#pragma once
// A whole person below a node: bones, mesh and movement.
//
//   Person person = MakePerson(&parent, *content.Find<Outfit>("people/officer"));
//   person.animator->Play(Gesture::Wave);

#include "engine/render/mesh_renderer.h"
#include "game/npc/model/figure.h"
#include "game/npc/model/person_animator.h"

namespace npc {

struct Person {
  engine::Node* node = nullptr;  // stands between the feet and looks along z
  Skeleton* skeleton = nullptr;
  engine::SkinnedRenderer* renderer = nullptr;
  PersonAnimator* animator = nullptr;
};

// On a node that is there already: for units that bring their own.
// Without motions of his own he has those of everybody.
Person AddPerson(engine::Node& node, const Outfit& outfit, const BodyMotions* motions = nullptr);
Person MakePerson(engine::Node* parent, const Outfit& outfit);

// Another mesh on the same bones, as clothes of the wardrobe are.
engine::SkinnedRenderer& AddClothes(Skeleton& skeleton, engine::ModelRef model);

}  // namespace npc
