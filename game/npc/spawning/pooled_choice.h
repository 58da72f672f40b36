#pragma once
// A pool keeps as many of each kind as were ever out at once, so with sixteen kinds drawn at random it grows for
// hours. Whoever does not mind which kind he gets lets the pool have a say.

#include <algorithm>

#include "game/core/catalogues/catalogues.h"
#include "game/npc/spawning/unit_manager.h"

namespace npc {

// The drawn kind, unless all that were made of it are out: then the next of the catalogue that waits in the pool, if
// there is one. `form` is &CharacterInfo::npc or ::actor.
template <class Unit>
core::UnitSettings* PreferPooled(core::UnitSettings* drawn, const core::CharactersCatalog& catalog,
                                 core::UnitSettings* core::CharacterInfo::*form,
                                 const UnitManager<Unit>& pool) {
  if (std::ranges::count(pool.All(), drawn, &Unit::Template) == 0) return drawn;
  const std::vector<core::CharacterInfo>& kinds = catalog.All();
  const size_t first = size_t(std::ranges::find(kinds, drawn, form) - kinds.begin());
  for (size_t i = 0; i < kinds.size(); ++i) {
    core::UnitSettings* kind = kinds[(first + i) % kinds.size()].*form;
    auto waits = [&](const Unit* unit) { return unit->Template() == kind && !unit->IsSpawned(); };
    if (std::ranges::any_of(pool.All(), waits)) return kind;
  }
  return drawn;
}

}  // namespace npc
