#pragma once
// Measures how long the configured servers take to answer, each time the city is ready. The game plays the same
// whatever comes out.

#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace services {

struct PingEventData;

class PingPongProvider : public engine::Tracked {
 public:
  static constexpr int DelayBeforePing = 5000, DelayBetweenMethods = 2000;  // milliseconds of game time

  // Every probe carries this currency's code; without one none is sent.
  void SetCurrency(std::string currency) { _currency = std::move(currency); }
  // Done when every server has been asked.
  engine::Task<> PingServers();

  engine::Event<const PingEventData&> OnPingResultReceived;

 private:
  static engine::Task<> Probe(engine::Ref<PingPongProvider> self);
  std::string _currency;
};

}  // namespace services
