#pragma once
// Things that fly to a button: stars, coins or points. They go on in a pause. Each tells when it has arrived; a target
// that has gone counts as arrived.
//
//   core::Flights::Send({.sprite = "money", .count = 6, .from = &_card->GetNode(), .to = _balance,
//                        .onArrived = [](int number) { ... }, .onLast = [] { ... }});

#include <functional>
#include <optional>
#include <string>

#include "engine/math/vec.h"
#include "engine/scene/node.h"

namespace core {

struct Flight {
  std::string sprite;
  int count = 1;
  engine::Ref<engine::Node> from;                   // an element; its middle as they leave
  std::optional<engine::Vec2> fromPixels = {};      // or a place on the screen
  engine::Ref<engine::Node> to;                     // an element; they follow it when it moves
  float size = 72, duration = 0.7f, apart = 0.06f;  // units; seconds
  std::function<void(int)> onArrived = {};          // with the number of the one that arrived, from 0
  std::function<void()> onLast = {};
};

class Flights {
 public:
  static void Send(Flight flight);
};

}  // namespace core
