/*
 * Holds all writes back while a trade lives, and at its end undoes, requests and lets go.
 */
#include "game/state/storage/trade.h"

#include <ranges>

#include "engine/base/errors.h"
#include "game/state/storage/storage.h"

namespace state {

Trade::Trade(std::initializer_list<AnyStorage*> changed) : _changed(changed), _hold(WriteHold::Hold()) {}

Trade::~Trade() {
  // Comes before LetGo, which may write at once and would store the half-done state.
  for (auto& giveBack : std::views::reverse(_undo)) engine::Guard("giving back", giveBack);
  for (AnyStorage* storage : _changed) storage->RequestFlush();
  engine::Guard("ending a trade", [this] { WriteHold::LetGo(_hold); });
}

}  // namespace state
