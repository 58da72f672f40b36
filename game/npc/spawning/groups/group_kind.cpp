/*
 * Reads and writes the description of a spawn group as named fields, and reports descriptions that
 * a spawner could not use.
 */
#include "game/npc/spawning/groups/group_kind.h"

#include <algorithm>

#include "engine/data/archive.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/npc/spawning/spawn_settings.h"

ENGINE_ASSET(npc::GroupKind);

namespace npc {

void GroupKind::Fields(engine::Archive& a) {
  a("spawner", spawner)("units", units)("settings", settings, engine::MayBeMissing)("step", step)("circle",
                                                                                                  circle);
  a("emotes", emotes)("route", route)("routeOrder", routeOrder)("waitsForActivation", waitsForActivation);
}

void GroupKind::Check(const std::function<void(std::string)>& report) const {
  // A null entry counts like an empty list, so one unresolved unit among several is reported too.
  if (units.empty() || std::ranges::count(units, nullptr) > 0) report("units must name one unit at least");
  // No points at all is fine and means that nobody walks.
  if (route.size() == 1) report("a route needs two points at least");
  // Settings are optional, hence the null test before the day period is read.
  bool isOfVehicles = spawner == SpawnerKind::Vehicles || spawner == SpawnerKind::Garages;
  if (isOfVehicles && settings && settings->useDayPeriod) {
    report("vehicles must not depend on the time of day: one would vanish from under the player");
  }
}

}  // namespace npc
