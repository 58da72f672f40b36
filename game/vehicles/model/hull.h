#pragma once
// The hulls of boats: cross sections from the stern to the bow, joined by planks.

#include <span>
#include <vector>

#include "engine/model/mesh_builder.h"

namespace vehicles {

struct HullSection {
  float z, top, bottom;  // half widths at the rim and at the keel
  float rim, keel;       // heights
};

// The deck lies `sunk` below the rim, in its own colour.
void Hull(engine::MeshBuilder& b, const std::vector<HullSection>& sections, uint32_t color, uint32_t deck,
          float sunk);
// Covers the hull between these sections, a little arched.
void Foredeck(engine::MeshBuilder& b, std::span<const HullSection> sections, uint32_t color);

}  // namespace vehicles
