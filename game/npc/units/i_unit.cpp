#include "game/npc/units/i_unit.h"

#include <algorithm>
#include <vector>

namespace npc {
namespace {

std::vector<engine::Ref<IUnit>> held;

}  // namespace

void ReleaseHold::Add(IUnit& unit) {
  std::erase_if(held, [](const auto& other) { return !other; });  // of scenes that have ended
  if (!Contains(&unit)) held.emplace_back(unit);
}

void ReleaseHold::Remove(IUnit& unit) {
  std::erase_if(held, [&](const auto& other) { return other == &unit; });
}

bool ReleaseHold::Contains(const IUnit* unit) {
  return unit && std::ranges::any_of(held, [&](const auto& other) { return other == unit; });
}

}  // namespace npc
