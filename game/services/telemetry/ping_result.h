#pragma once
// What ten pings have shown, in milliseconds, and what the reports make of it.

#include <string>
#include <vector>

namespace services {

struct PingResult {
  int Avg = 0, P50 = 0, P95 = 0;
  int ConnectMs = 0;  // -1: there was no connection
  int Success = 0, Sent = 0, Errors = 0;
  int LastError = 0;  // 0: none

  PingResult() = default;
  explicit PingResult(const std::vector<float>& times);
};

struct PingEventData {
  std::string Dc, Method, Currency;  // the server's name; "udp" or "ws"
  int Avg = 0, P50 = 0, P95 = 0;     // in steps of 10, 500 at most
  float SuccessRate = 0, ErrorRate = 0;
  int LastError = 0;
  int Level = 0;  // from 1, the fastest, to 6; 0: no answers worth the name

  explicit PingEventData(const PingResult& result);
};

}  // namespace services
