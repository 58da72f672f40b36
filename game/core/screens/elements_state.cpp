#include "game/core/screens/elements_state.h"

#include <algorithm>

namespace core {

void ElementsState::EnterState(const ElementsState& all, const ElementsState& state) {
  for (const engine::Ref<engine::Node>& node : all.group) {
    if (node) node->SetActive(std::ranges::find(state.group, node) != state.group.end());
  }
}

}  // namespace core
