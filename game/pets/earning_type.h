#pragma once

#include "engine/data/enum.h"

namespace pets {

// Jobs that earn tokens.
ENGINE_ENUM(EarningType, None, Dumpster, Taxi, Police, Ambulance, Pizzeria);

}  // namespace pets
