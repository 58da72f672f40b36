#include "game/services/telemetry/udp_ping_client.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <utility>

#include "engine/async/within.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/net/udp_socket.h"

namespace services {
namespace {

// The reports number the errors of sockets as another system does.
int ReportedCode(int error) {
  switch (error) {
    case EAGAIN:
      return 10035;
    case ENETRESET:
      return 10052;
    case ETIMEDOUT:
      return 10060;
    case ECONNREFUSED:
      return 10061;
    default:
      return error;
  }
}
bool PassesByItself(int code) { return code == 10035 || code == 10052 || code == 10060; }

template <class T>
void Append(std::vector<uint8_t>& packet, T value) {
  for (size_t i = 0; i < sizeof value; ++i) packet.push_back(uint8_t(uint64_t(value) >> (8 * i)));
}
uint32_t ReadWord(const std::vector<uint8_t>& packet, size_t at) {
  return uint32_t(packet[at]) | uint32_t(packet[at + 1]) << 8 | uint32_t(packet[at + 2]) << 16 |
         uint32_t(packet[at + 3]) << 24;
}

}  // namespace

std::vector<uint8_t> UdpPingClient::BuildPacket(uint32_t sequence, const std::string& currency) {
  std::vector<uint8_t> packet;
  Append(packet, Magic);
  Append(packet, Version);
  Append(packet, TypePing);
  Append(packet, sequence);
  Append(packet, engine::TheClock().UnixMilliseconds() * 1'000'000);
  const size_t length = std::min(currency.size(), MaxCurLen);
  Append(packet, uint8_t(length));
  packet.insert(packet.end(), currency.begin(), currency.begin() + ptrdiff_t(length));
  return packet;
}

bool UdpPingClient::IsValidPong(const std::vector<uint8_t>& datagram, uint32_t sequence) {
  return datagram.size() >= 19 && ReadWord(datagram, 0) == Magic && datagram[4] == Version &&
         datagram[5] == TypePong && ReadWord(datagram, 6) == sequence;
}

engine::Task<PingResult> UdpPingClient::Run(std::string server, int port, std::string currency) {
  using Clock = std::chrono::steady_clock;
  engine::UdpSocket socket(server, port);
  engine::Task<std::vector<uint8_t>> next;  // one receive, which a lost answer leaves to the next ping
  std::vector<float> times;
  int errors = 0, lastError = 0;
  for (uint32_t i = 0; i < PingCount; ++i) {
    try {
      const std::vector<uint8_t> packet = BuildPacket(i, currency);
      const auto start = Clock::now();
      if (next.IsDone())
        std::exchange(next, {}).Result();  // it came too late, or the socket has failed since
      socket.ForgetReceived();
      if (next.IsEmpty()) next = socket.Receive();
      socket.Send(packet);
      co_await engine::Within(next, TimeoutMs / 1000.0);
      if (!next.IsDone()) {
        ++errors;
        engine::log::Warning("[UDP] Ping {} timeout ({}ms)", i, TimeoutMs);
      } else if (IsValidPong(std::exchange(next, {}).Result(), i)) {
        times.push_back(std::chrono::duration<float, std::milli>(Clock::now() - start).count());
      } else {
        ++errors;
        engine::log::Warning("[UDP] Ping {} invalid response", i);
      }
    } catch (const engine::SocketError& error) {
      ++errors;
      lastError = ReportedCode(error.Code);
      engine::log::Warning("[UDP] Ping {} socket error: {} ({})", i, lastError, error.what());
      if (PassesByItself(lastError)) continue;
      errors = PingCount - int(times.size());
      break;
    } catch (const std::exception& error) {
      ++errors;
      engine::log::Warning("[UDP] Unexpected error while udp ping: {}", error.what());
      continue;
    }
    co_await engine::Delay(DelayBetweenPingsMs / 1000.0);
  }
  PingResult result(times);
  result.Success = int(times.size());
  result.Sent = PingCount;
  result.Errors = errors;
  result.LastError = lastError;
  co_return result;
}

}  // namespace services
