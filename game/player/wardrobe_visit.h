#pragma once
// The way to the wardrobe from wherever he is. He would fall out of a vehicle that moves, so there he is told to stop.

#include "game/core/base/forward.h"

namespace player {

class PlayerHandler;

void VisitWardrobe(const PlayerHandler& player, state::EventMachine& events);

}  // namespace player
