#pragma once
// Servers on this machine for tests of what talks to the network. Each has a thread of its own, on which it calls
// its answering function; it ends with the object.
//
//   LocalHttpServer server([](const auto& request) { return LocalHttpServer::Answer{200, "{}"}; });
//   HttpClient::Send({.address = server.Address() + "/login"});
//
// Answers reach the game between two frames: NetworkFrames runs short ones until something has happened.

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/testing/test_engine.h"

namespace engine::test {

class LocalHttpServer {
 public:
  struct Request {
    std::string method, path;
    std::string headers;  // all lines as they came
    std::string body;
  };
  struct Answer {
    int status = 200;
    std::string body;
    std::string headers = {};  // more lines, each with its \r\n
  };
  explicit LocalHttpServer(std::function<Answer(const Request&)> answer);
  ~LocalHttpServer();
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port); }

 private:
  void Serve();
  std::function<Answer(const Request&)> _answer;
  int _port = 0, _socket = -1;  // in this order: the port comes with the socket
  std::thread _thread;
};

class LocalUdpServer {
 public:
  using Datagram = std::vector<uint8_t>;
  // Nothing: this one stays without an answer.
  explicit LocalUdpServer(std::function<std::optional<Datagram>(Datagram)> answer);
  ~LocalUdpServer();
  int Port() const { return _port; }

 private:
  int _port = 0, _socket = -1;  // in this order: the port comes with the socket
  std::thread _thread;
};

class LocalWebSocketServer {
 public:
  explicit LocalWebSocketServer(std::function<std::optional<std::string>(std::string)> answer);
  ~LocalWebSocketServer();
  int Port() const { return _port; }

 private:
  struct Inside;
  std::atomic<bool> _stopping = false;
  int _port = 0;
  std::thread _thread;
};

// Frames of `frame` seconds game time until the condition holds; false after so many seconds of real time.
bool NetworkFrames(TestEngine& engine, const std::function<bool()>& condition, double frame = 0.001,
                   double realSeconds = 20);

}  // namespace engine::test
