#pragma once

namespace core {
class UnitSettings;
}

namespace npc {

// Metres by which the root of such a unit lies above the ground that it stands on; 0 for people, and for none.
float RestHeightOf(const core::UnitSettings* unit);

}  // namespace npc
