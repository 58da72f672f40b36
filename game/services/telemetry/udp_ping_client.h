#pragma once
// Ten datagrams, one after the other, each of which the server answers at once:
//
//   ping  "PING", version 1, type 0, number of the ping (4 bytes), time (8), length of the currency's code, the code
//   pong  "PING", version 1, type 1, number of the ping (4 bytes), at least 19 bytes in all
//
// Numbers begin with their lowest byte.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "game/services/telemetry/ping_result.h"

namespace services {

class UdpPingClient {
 public:
  static constexpr int PingCount = 10, DelayBetweenPingsMs = 100, TimeoutMs = 2000;
  static constexpr uint32_t Magic = 0x474E4950;
  static constexpr uint8_t Version = 1, TypePing = 0, TypePong = 1;
  static constexpr size_t MaxCurLen = 32;

  // Fails only when there is no such address.
  engine::Task<PingResult> Run(std::string server, int port, std::string currency);

  static std::vector<uint8_t> BuildPacket(uint32_t sequence, const std::string& currency);
  static bool IsValidPong(const std::vector<uint8_t>& datagram, uint32_t sequence);
};

}  // namespace services
