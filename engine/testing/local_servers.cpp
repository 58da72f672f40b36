#include "engine/testing/local_servers.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <libwebsockets.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <map>
#include <stdexcept>

namespace engine::test {
namespace {

int Bind(int type, int& port) {
  int socket = ::socket(AF_INET, type | SOCK_CLOEXEC, 0);
  sockaddr_in own{};
  own.sin_family = AF_INET;
  own.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof own;
  auto* address = reinterpret_cast<sockaddr*>(&own);
  if (::bind(socket, address, size) != 0 || ::getsockname(socket, address, &size) != 0)
    throw std::runtime_error("This machine lets no test listen on it.");
  port = ntohs(own.sin_port);
  return socket;
}

}  // namespace

// --- HTTP ----------------------------------------------------------------------------------------------------------

LocalHttpServer::LocalHttpServer(std::function<Answer(const Request&)> answer)
    : _answer(std::move(answer)), _socket(Bind(SOCK_STREAM, _port)) {
  ::listen(_socket, 16);
  _thread = std::thread([this] { Serve(); });
}

LocalHttpServer::~LocalHttpServer() {
  ::shutdown(_socket, SHUT_RDWR);
  _thread.join();
  ::close(_socket);
}

void LocalHttpServer::Serve() {
  for (int client; (client = ::accept(_socket, nullptr, nullptr)) >= 0; ::close(client)) {
    std::string text;
    size_t head = std::string::npos, length = 0;
    char buffer[4096];
    while (head == std::string::npos || text.size() < head + 4 + length) {
      ssize_t size = ::recv(client, buffer, sizeof buffer, 0);
      if (size <= 0) break;
      text.append(buffer, size_t(size));
      if (head != std::string::npos || (head = text.find("\r\n\r\n")) == std::string::npos) continue;
      for (size_t line = text.find("\r\n"); line < head; line = text.find("\r\n", line + 2)) {
        constexpr char kLength[] = "content-length:";
        if (strncasecmp(text.c_str() + line + 2, kLength, sizeof kLength - 1) == 0)
          length = size_t(std::atol(text.c_str() + line + 1 + sizeof kLength));
      }
    }
    if (head == std::string::npos) continue;
    const size_t afterMethod = text.find(' '), afterPath = text.find(' ', afterMethod + 1);
    const size_t firstLine = text.find("\r\n") + 2;
    Answer answer = _answer(
        {text.substr(0, afterMethod), text.substr(afterMethod + 1, afterPath - afterMethod - 1),
         text.substr(firstLine, head + 2 > firstLine ? head + 2 - firstLine : 0), text.substr(head + 4)});
    std::string reply =
        fmt::format("HTTP/1.1 {} Answer\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n{}",
                    answer.status, answer.body.size(), answer.headers, answer.body);
    (void)!::send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
  }
}

// --- datagrams -----------------------------------------------------------------------------------------------------

LocalUdpServer::LocalUdpServer(std::function<std::optional<Datagram>(Datagram)> answer)
    : _socket(Bind(SOCK_DGRAM, _port)) {
  _thread = std::thread([socket = _socket, answer = std::move(answer)] {
    while (true) {
      Datagram datagram(2048);
      sockaddr_storage from{};
      socklen_t fromSize = sizeof from;
      auto* peer = reinterpret_cast<sockaddr*>(&from);
      ssize_t size = ::recvfrom(socket, datagram.data(), datagram.size(), 0, peer, &fromSize);
      if (size <= 0) return;
      datagram.resize(size_t(size));
      if (auto reply = answer(std::move(datagram)))
        (void)!::sendto(socket, reply->data(), reply->size(), 0, peer, fromSize);
    }
  });
}

LocalUdpServer::~LocalUdpServer() {
  ::shutdown(_socket, SHUT_RDWR);  // also of a socket without a peer, this ends its wait
  _thread.join();
  ::close(_socket);
}

// --- web sockets ---------------------------------------------------------------------------------------------------

struct LocalWebSocketServer::Inside {
  std::function<std::optional<std::string>(std::string)> answer;
  std::map<lws*, std::string> replies;

  static int OnCallback(lws* client, lws_callback_reasons reason, void*, void* in, size_t size) {
    auto& self = *static_cast<Inside*>(lws_context_user(lws_get_context(client)));
    if (reason == LWS_CALLBACK_RECEIVE) {
      if (auto reply = self.answer(std::string(static_cast<char*>(in), size))) {
        self.replies[client] = std::move(*reply);
        lws_callback_on_writable(client);
      }
    } else if (reason == LWS_CALLBACK_SERVER_WRITEABLE) {
      if (auto reply = self.replies.extract(client)) {
        std::string frame = std::string(LWS_PRE, ' ') + reply.mapped();
        lws_write(client, reinterpret_cast<unsigned char*>(frame.data()) + LWS_PRE, reply.mapped().size(),
                  LWS_WRITE_TEXT);
      }
    }
    return 0;
  }
};

LocalWebSocketServer::LocalWebSocketServer(std::function<std::optional<std::string>(std::string)> answer) {
  ::close(Bind(SOCK_STREAM, _port));  // a free port
  std::atomic<bool> isReady = false;
  _thread = std::thread([this, &isReady, inside = Inside{std::move(answer), {}}]() mutable {
    lws_set_log_level(0, nullptr);
    const lws_protocols protocols[] = {{"echo", Inside::OnCallback, 0, 4096, 0, nullptr, 0}, {}};
    lws_context_creation_info info{};
    info.port = _port;
    info.iface = "127.0.0.1";
    info.protocols = protocols;
    info.user = &inside;
    info.gid = info.uid = gid_t(-1);
    lws_context* context = lws_create_context(&info);
    isReady = true;
    while (context && !_stopping) {
      lws_service(context, -1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (context) lws_context_destroy(context);
  });
  while (!isReady) std::this_thread::yield();
}

LocalWebSocketServer::~LocalWebSocketServer() {
  _stopping = true;
  _thread.join();
}

bool NetworkFrames(TestEngine& engine, const std::function<bool()>& condition, double frame,
                   double realSeconds) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(realSeconds);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    engine.Frames(1, frame);
    std::this_thread::sleep_for(std::chrono::microseconds(200));  // the others need a moment that is real
  }
  return true;
}

}  // namespace engine::test
