#pragma once

#include <string>

#include "engine/data/enum.h"

namespace shop {

class GiftDayItem;

// Progress: the present day, still waiting. Future: too far away to be shown, but for some days.
ENGINE_ENUM(GiftState, Received, Progress, Ready, Next, Future, FutureVisible);

// One day on the gifts' screen.
struct GiftData {
  int Day = 0;  // from 1
  GiftDayItem* Item = nullptr;
  GiftState State = GiftState::Future;
};

struct GiftEventData {
  std::string Id;  // of the schedule
  int Day = 0;
  GiftDayItem* Item = nullptr;
  bool Claimed = false;
};

}  // namespace shop
