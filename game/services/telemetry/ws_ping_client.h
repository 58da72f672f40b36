#pragma once
// Ten text messages over one web socket, each of which the server answers with any text.

#include <string>

#include "engine/async/task.h"
#include "game/services/telemetry/ping_result.h"

namespace services {

class WsPingClient {
 public:
  static constexpr int PingCount = 10, DelayBetweenPingsMs = 100, TimeoutMs = 2000;
  static constexpr int ErrorUnexpected = -1, ErrorTimeout = -3;

  engine::Task<PingResult> Run(std::string server, int port, std::string currency);
};

}  // namespace services
