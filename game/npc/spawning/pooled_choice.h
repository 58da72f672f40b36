#pragma once
// A pool keeps as many of each kind as were ever out at once, so with kinds drawn at random it grows for hours.
// Whoever does not mind which kind he gets lets the pool have a say; then it grows only with the crowd as a whole.

#include <algorithm>
#include <functional>
#include <vector>

#include "game/npc/spawning/unit_manager.h"

namespace npc {

// How many of one kind a pool has made.
struct Stock {
  int out = 0, waiting = 0;
  // Each kind gets its first unit, or the rare ones would never be seen.
  bool IsAtHand() const { return waiting > 0 || out == 0; }
};

template <class Unit>
Stock StockOf(const core::UnitSettings* kind, const UnitManager<Unit>& pool) {
  Stock stock;
  for (const Unit* unit : pool.All()) {
    if (unit->Template() == kind) ++(unit->IsSpawned() ? stock.out : stock.waiting);
  }
  return stock;
}

// The rarest in the street of the kinds that are at hand, or of all when none is; the draw settles a tie. So street and
// pool stay evenly mixed, and a spot that wants one certain kind finds its unit again. `kindOf` gets the kind from an
// entry of the catalogue.
template <class Unit, class Entry, class KindOf = std::identity>
core::UnitSettings* PreferPooled(core::UnitSettings* drawn, const std::vector<Entry>& catalogue,
                                 const UnitManager<Unit>& pool, KindOf kindOf = {}) {
  std::vector<core::UnitSettings*> kinds;
  for (const Entry& entry : catalogue) kinds.push_back(std::invoke(kindOf, entry));
  if (kinds.empty()) return drawn;
  std::ranges::rotate(kinds, std::ranges::find(kinds, drawn));
  return std::ranges::min(kinds, {}, [&](const core::UnitSettings* kind) {
    const Stock stock = StockOf(kind, pool);
    return std::pair(!stock.IsAtHand(), stock.out);
  });
}

}  // namespace npc
