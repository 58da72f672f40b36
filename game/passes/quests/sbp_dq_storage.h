#pragma once

#include "game/passes/quests/quests_storage.h"

namespace passes {

// The starter pass's daily quests: the same record as the battle pass's, under a key of its own.
struct SbpDqStorage : QuestsStorage {};

}  // namespace passes
