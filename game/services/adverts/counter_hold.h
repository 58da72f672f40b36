#pragma once
// While one of these is taken no advert counts down. It goes with its holder: a counter that stays hidden would keep
// every advert away until the game is started anew.

#include "engine/base/object.h"

namespace services {

class AdvertsProvider;

class CounterHold {
 public:
  CounterHold() = default;
  CounterHold(const CounterHold&) = delete;
  CounterHold& operator=(const CounterHold&) = delete;
  ~CounterHold() { Release(); }

  void Take(AdvertsProvider& adverts);
  void Release();

 private:
  engine::Ref<AdvertsProvider> _adverts;
};

}  // namespace services
