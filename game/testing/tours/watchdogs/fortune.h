#pragma once
// All that he has, in whatever record it lies.

#include "game/testing/tours/diary.h"

namespace game::test::tours {

// What a restart must bring back: with what the game owes him at this moment.
Belongings WhatHeHas();
// What a kill at this moment would leave.
Belongings WhatIsSaved();

}  // namespace game::test::tours
