#include "game/services/telemetry/ping_pong_provider.h"

#include <utility>
#include <vector>

#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/diagnostics/crash_logger.h"
#include "game/services/telemetry/ping_result.h"
#include "game/services/telemetry/udp_ping_client.h"
#include "game/services/telemetry/ws_ping_client.h"

namespace services {
namespace {

engine::Task<> WaitMs(int milliseconds) { return engine::Delay(milliseconds / 1000.0); }

}  // namespace

engine::Task<> PingPongProvider::PingServers() { return Probe(this); }

engine::Task<> PingPongProvider::Probe(engine::Ref<PingPongProvider> self) {
  if (self->_currency.empty() || !core::ConfigProvider::Config) co_return;
  const std::vector<core::PingItem> servers =
      core::ConfigProvider::Config->MultiplayerConnectionConfig.pingItems;
  if (servers.empty()) co_return;
  co_await WaitMs(DelayBeforePing);
  UdpPingClient udp;
  WsPingClient ws;
  for (const core::PingItem& server : servers) {
    for (const char* method : {"udp", "ws"}) {
      if (!self) co_return;
      const std::string currency = self->_currency;
      try {
        engine::Task<PingResult> probe = method[0] == 'u' ? udp.Run(server.ip, server.udpPort, currency)
                                                          : ws.Run(server.ip, server.wsPort, currency);
        const PingResult result = co_await probe;
        if (!self) co_return;
        PingEventData data(result);
        data.Dc = server.name;
        data.Method = method;
        data.Currency = self->_currency;
        self->OnPingResultReceived(data);
      } catch (...) {
        core::CrashLogger::LogException(std::current_exception());
      }
      co_await WaitMs(DelayBetweenMethods);
    }
  }
}

}  // namespace services
