#pragma once
// Small things that people hold while they stand about.

#include "engine/data/enum.h"
#include "game/npc/model/skeleton.h"

namespace npc {

ENGINE_ENUM(HandItem, Phone, Drink, Newspaper);

constexpr engine::Vec3 kPalm(0, -0.07f, 0);  // from the wrist

// A node in the right fist. Its z runs along the forearm, as the barrel of a gun does.
engine::Node& AddGrip(Skeleton& skeleton, const std::string& name);
// In the right hand, switched off.
engine::Node& AddHandItem(Skeleton& skeleton, HandItem item);

}  // namespace npc
