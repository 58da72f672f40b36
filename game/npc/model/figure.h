#pragma once
// The meshes of people, made from their outfits.

#include "engine/model/mesh.h"
#include "engine/render/model.h"
#include "game/core/base/enums.h"
#include "game/npc/model/outfit.h"

namespace npc {

// What of a person is wanted: one bit for each core::SkinType. The head itself belongs to the face.
constexpr uint32_t PartOf(core::SkinType type) { return 1u << int(type); }
constexpr uint32_t kWholePerson = ~0u;

// level 0: near, 1: some steps away, 2: across the street.
constexpr int kFigureLevels = 3;
engine::Mesh MakeFigure(const Outfit& outfit, uint32_t parts = kWholePerson, int level = 0);
engine::ModelRef MakeFigureModel(const Outfit& outfit, uint32_t parts = kWholePerson);

// One arm as its owner sees it: from the elbow (0, 0, 0) along +z to a fist, its back upwards. It goes on behind
// the elbow, so that its end is never seen.
constexpr engine::Vec3 kFirstPersonGrip(0, -0.04f, 0.378f);  // the fist closes round a handle here, along x
engine::Mesh MakeFirstPersonArm(const Outfit& outfit, bool left);

}  // namespace npc
