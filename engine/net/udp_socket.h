#pragma once
// Datagrams to and from one peer.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/task.h"
#include "engine/base/errors.h"

namespace engine {

// Code is the system's number of the error (errno).
class SocketError : public IoError {
 public:
  explicit SocketError(int code);
  const char* TypeName() const override { return "SocketError"; }
  const int Code;
};

class UdpSocket {
 public:
  using Datagram = std::vector<uint8_t>;

  // A numeric address. ArgumentError when it is none, SocketError when no socket can be had.
  UdpSocket(const std::string& address, int port);
  ~UdpSocket();  // whoever still awaits a datagram is cancelled
  UdpSocket(const UdpSocket&) = delete;
  UdpSocket& operator=(const UdpSocket&) = delete;

  void Send(const Datagram& datagram);  // SocketError
  // The next datagram, which may be there already, or a SocketError. A second call meanwhile awaits the same one.
  Task<Datagram> Receive();
  void ForgetReceived();  // what has come and nobody has taken

 private:
  struct State;
  std::shared_ptr<State> _state;
};

}  // namespace engine
