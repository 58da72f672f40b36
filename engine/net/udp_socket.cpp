/*
 * Exchanges datagrams with one peer through a connected socket. The network's thread polls the
 * sockets, reads what has come and posts it to the main thread, where Give hands it to the awaited
 * task or queues it for the next Receive. The UdpSocket, the watcher and the posted work share the
 * State, so the descriptor is closed only when the last of them lets go.
 */
#include "engine/net/udp_socket.h"

#include <arpa/inet.h>
#include <curl/multi.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <deque>
#include <optional>
#include <utility>

#include "engine/async/scheduler.h"
#include "engine/net/network.h"

namespace engine {

SocketError::SocketError(int code) : IoError(std::strerror(code)), Code(code) {}

struct UdpSocket::State {
  ~State() { ::close(socket); }
  int socket = -1;
  std::atomic<int> forgotten = 0;  // what was received before the latest call does not count
  std::atomic<bool> closed = false;

  // For the main thread.
  struct Item {
    Datagram datagram;
    int error = 0;
  };
  std::deque<Item> received;
  std::optional<TaskSource<Datagram>> awaited;
  void Give(Item item) {
    if (!awaited) {
      received.push_back(std::move(item));
      return;
    }
    // Emptied before the source is completed, so a Receive from then on starts a new one.
    TaskSource<Datagram> source = *std::exchange(awaited, std::nullopt);
    item.error ? source.TryFail(std::make_exception_ptr(SocketError(item.error)))
               : source.TryFinish(std::move(item.datagram));
  }

  // The next one that the system holds; nothing when there is none.
  std::optional<Item> Take() {
    // 65,536 bytes hold the largest UDP payload, so nothing is cut off. An empty datagram has size
    // 0 and is still an item.
    Datagram buffer(1 << 16);
    ssize_t size = ::recv(socket, buffer.data(), buffer.size(), MSG_DONTWAIT);
    if (size < 0 && (errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR)) return std::nullopt;
    if (size < 0) return Item{{}, errno};
    buffer.resize(size_t(size));
    return Item{std::move(buffer)};
  }

  class Watcher : public Network::Part {
   public:
    explicit Watcher(Network&) {}
    std::vector<std::shared_ptr<State>> all;
    int Run() override {
      std::erase_if(all, [](auto& state) { return state->closed.load(); });
      for (auto& state : all) {
        // Read before the datagrams: if ForgetReceived raises the count from 0 to 1 while a post
        // is waiting, the post compares 0 with 1 and drops its datagram. Errors are passed on
        // regardless.
        const int forgotten = state->forgotten;
        while (auto item = state->Take()) {
          Scheduler::Current().Post([state, item = std::move(*item), forgotten]() mutable {
            if (state->closed || (!item.error && forgotten != state->forgotten)) return;
            state->Give(std::move(item));
          });
        }
      }
      return 60'000;
    }
    void Watch(std::vector<curl_waitfd>& sockets) override {
      for (auto& state : all) sockets.push_back({state->socket, CURL_WAIT_POLLIN, 0});
    }
  };
};

UdpSocket::UdpSocket(const std::string& address, int port) : _state(std::make_shared<State>()) {
  sockaddr_in v4{};
  sockaddr_in6 v6{};
  v4.sin_family = AF_INET;
  v6.sin6_family = AF_INET6;
  v4.sin_port = v6.sin6_port = htons(uint16_t(port));
  const bool isV4 = inet_pton(AF_INET, address.c_str(), &v4.sin_addr) == 1;
  if ((!isV4 && inet_pton(AF_INET6, address.c_str(), &v6.sin6_addr) != 1) || port < 1 || port > 65535)
    throw ArgumentError("\"" + address + "\", port " + std::to_string(port) + ", is no numeric address.");
  const auto* peer = isV4 ? reinterpret_cast<sockaddr*>(&v4) : reinterpret_cast<sockaddr*>(&v6);
  _state->socket = ::socket(peer->sa_family, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  // For datagrams connect only fixes the peer: send needs no address, and recv yields nothing from
  // others.
  if (_state->socket < 0 || ::connect(_state->socket, peer, isV4 ? sizeof v4 : sizeof v6) != 0)
    throw SocketError(errno);
  Network& network = TheNetwork();
  network.Do([&network, state = _state] { network.Get<State::Watcher>().all.push_back(state); });
}

UdpSocket::~UdpSocket() {
  // Set before the empty work below wakes the thread, so the next Run drops the state. Posts still
  // waiting see it too and give nothing.
  _state->closed = true;
  _state->received.clear();
  if (auto source = std::exchange(_state->awaited, std::nullopt)) source->TryCancel();
  TheNetwork().Do([] {});  // it looks who is left
}

void UdpSocket::Send(const Datagram& datagram) {
  if (::send(_state->socket, datagram.data(), datagram.size(), MSG_NOSIGNAL) < 0) throw SocketError(errno);
}

Task<UdpSocket::Datagram> UdpSocket::Receive() {
  if (!_state->awaited) {
    TaskSource<Datagram> source;
    // Stored before the queue is looked at, so that Give settles this source with the oldest item.
    // That empties awaited again, which is why the task is taken from the local copy.
    _state->awaited = source;
    if (!_state->received.empty()) {
      State::Item item = std::move(_state->received.front());
      _state->received.pop_front();
      _state->Give(std::move(item));
    }
    return source.Task();
  }
  return _state->awaited->Task();
}

void UdpSocket::ForgetReceived() {
  // What has come can be in three places: in posts under way, which the count outdates, in the
  // queue, and still with the system.
  ++_state->forgotten;
  std::erase_if(_state->received, [](const State::Item& item) { return !item.error; });
  while (auto item = _state->Take()) {
    if (item->error) _state->received.push_back(std::move(*item));
  }
}

}  // namespace engine
