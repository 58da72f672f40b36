#pragma once
// Makes one tile of the navigation meshes from triangles. On any thread.

#include <functional>

#include "engine/nav/navigation.h"

namespace engine {

// How far around a tile its neighbours' ground matters, in m.
float NavBorder(const NavSettings& settings);
// Where this agent can go at all.
AreaMask AreasOf(const NavAgentType& agent, const NavSettings& settings);

// The triangles that matter to a tile, about its corner.
NavSource TileSource(const NavSource& world, const NavSettings& settings, int x, int z);
// From such triangles. The result lies at the origin; Navigation::SetTile puts it in its place.
NavTile BuildNavTile(const NavSource& source, const NavSettings& settings);

// Calls the work for 0 to below `count` and waits for it. One error is passed on when all have ended.
void OnAllCores(size_t count, const std::function<void(size_t)>& work);

}  // namespace engine
