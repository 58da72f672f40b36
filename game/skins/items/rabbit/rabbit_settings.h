#pragma once
// How often the coin rabbit comes, how it runs and what it pays. Seconds of game time, metres.

#include "engine/data/archive.h"

namespace engine {
class Feedback;
}
namespace npc {
class BeastLook;
}

namespace skins {

struct RabbitSettings {
  npc::BeastLook* rabbitPrefab = nullptr;  // how it looks; none: no rabbit ever comes
  float rabbitRollInterval = 60;
  float rabbitChance = 0.1f;  // at each of these times, 0 to 1
  float rabbitRouteLength = 100;
  float rabbitCatchRadius = 1, rabbitVehicleCatchRadius = 2.5f;
  float rabbitStuckTime = 5;
  float rabbitWaitTime = 30;  // for him to see it
  float rabbitApproachSpeedMultiplier = 1.5f;
  float rabbitSeenArcMaxTime = 3;  // of its dart aside once he has seen it
  engine::Vec2 rabbitViewArea{0.3f,
                              0.5f};  // shares of the screen, about its middle, in which it counts as seen
  int rabbitCoins = 3;
  float rabbitSpeedMultiplier = 1;  // of his own running speed
  float rabbitFallbackSpeed = 6;    // m/s
  float rabbitSpawnBehind = 5, rabbitSpawnSide = 4;
  engine::Feedback *rabbitSpawnEffect = nullptr, *rabbitPoofEffect = nullptr, *rabbitCatchEffect = nullptr;

  void RabbitFields(engine::Archive& a);
};

}  // namespace skins
