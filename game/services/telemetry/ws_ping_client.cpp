#include "game/services/telemetry/ws_ping_client.h"

#include <fmt/format.h>

#include <chrono>
#include <memory>
#include <optional>
#include <vector>

#include "engine/async/within.h"
#include "engine/base/clock.h"
#include "engine/base/errors.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/net/web_socket.h"

namespace services {
namespace {

using Clock = std::chrono::steady_clock;

struct ConnectionResult {
  bool Success = false;
  int Code = 0;  // the close code, or one of the client's own errors
  std::string Reason;
};

// One connection and what it has told so far.
struct Connection : engine::Tracked {
  explicit Connection(const std::string& address) : socket(address) {
    socket.OnOpened.Add(this, [this] { opened.TryFinish(ConnectionResult{true, 0, {}}); });
    socket.OnError.Add(this, [this](const std::string& message) {
      ++errors;
      engine::log::Warning("[WS] WS error: {}", message);
      if (reply) reply->TryCancel();
      opened.TryFinish(ConnectionResult{false, WsPingClient::ErrorUnexpected, message});
    });
    socket.OnClosed.Add(this, [this](bool isClean, int code, const std::string& reason) {
      if (isClean) return;
      engine::log::Warning("[WS] WS close error: {} {}", code, reason);
      if (opened.TryFinish(ConnectionResult{false, code, reason})) ++errors;
    });
    socket.OnMessage.Add(this, [this](const std::string& text) {
      if (reply) reply->TryFinish(text);
    });
  }
  engine::TaskSource<ConnectionResult> opened;
  std::optional<engine::TaskSource<std::string>> reply;
  int errors = 0;
  engine::WebSocket socket;  // goes first: it tells the others
};

float MsSince(Clock::time_point start) {
  return std::chrono::duration<float, std::milli>(Clock::now() - start).count();
}

std::string Message(const std::string& currency) {
  engine::Json message = engine::Json::Map();
  message.Set("currency", currency);
  message.Set("time", engine::TheClock().UnixMilliseconds() * 1'000'000);
  return message.Write();
}

}  // namespace

engine::Task<PingResult> WsPingClient::Run(std::string server, int port, std::string currency) {
  const auto begin = Clock::now();
  Connection connection(fmt::format("ws://{}:{}/ws", server, port));
  connection.socket.Connect();
  engine::Task<ConnectionResult> opened = connection.opened.Task();
  co_await engine::Within(opened, TimeoutMs / 1000.0);
  const ConnectionResult state =
      opened.IsDone() ? opened.Result() : ConnectionResult{false, ErrorTimeout, "Connection timeout"};
  if (!state.Success) {
    PingResult none;
    none.ConnectMs = -1;
    none.Sent = none.Errors = PingCount;
    none.LastError = state.Code;
    co_return none;
  }
  const int connectMs = int(MsSince(begin));

  std::vector<float> times;
  int lastError = 0;
  for (int i = 0; i < PingCount; ++i) {
    try {
      connection.reply.emplace();
      engine::Task<std::string> reply = connection.reply->Task();
      const std::string message = Message(currency);
      const auto start = Clock::now();
      co_await connection.socket.Send(message);
      co_await engine::Within(reply, TimeoutMs / 1000.0);
      if (reply.IsDone()) {
        reply.Result();  // an error of the connection ends the wait too
        times.push_back(MsSince(start));
      } else {
        lastError = ErrorTimeout;
        ++connection.errors;
        engine::log::Warning("[WS] Ping {} timeout", i);
      }
    } catch (const std::exception& error) {
      lastError = ErrorUnexpected;
      ++connection.errors;
      engine::log::Warning("[WS] Ping {} exception: {}", i, error.what());
    }
    co_await engine::Delay(DelayBetweenPingsMs / 1000.0);
  }
  PingResult result(times);
  result.ConnectMs = connectMs;
  result.Success = int(times.size());
  result.Sent = PingCount;
  result.Errors = connection.errors;
  result.LastError = lastError;
  co_return result;
}

}  // namespace services
