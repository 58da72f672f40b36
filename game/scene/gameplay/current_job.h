#pragma once
// Which job or game the player is in, for who only asks. Who follows its steps listens to the MiniGameMachine.

#include "engine/data/enum.h"

namespace scene {

class GamePlayHandler;

ENGINE_ENUM(Job, None, Taxi, Ambulance, Hunter, Kitchen, Collector, Rampage, Races);

Job CurrentJob(const GamePlayHandler& game);
// An order of the taxi or the ambulance, which getting out ends.
bool IsOnTheWay(const GamePlayHandler& game);

}  // namespace scene
