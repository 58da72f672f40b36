/*
 * Carries text messages over libwebsockets, whose context lives on the network's thread. Connect,
 * Send and Close of a WebSocket queue work for Links; OnCallback turns the library's events into
 * changes of the Link and posts the news to the main thread. A text waits in outgoing until the
 * library reports that the connection can be written to, and Write then sends one text per report.
 * Once isEnded is set, callbacks for the link are ignored and the next Run lets it go.
 */
#include "engine/net/web_socket.h"

#include <curl/multi.h>
#include <libwebsockets.h>

#include <algorithm>
#include <deque>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/async/scheduler.h"
#include "engine/base/errors.h"
#include "engine/net/network.h"

namespace engine {

constexpr int kImpatient = 5, kPatient = 1000;  // milliseconds between two looks at the library's own timers
constexpr int kClosedWithoutWord = 1006;

using Sent = std::shared_ptr<TaskSource<>>;

struct WebSocket::Link : std::enable_shared_from_this<Link> {
  std::string host, path;
  int port = 0;
  Ref<WebSocket> owner;  // for the main thread

  // For the network's thread.
  lws* connection = nullptr;
  bool isOpen = false, isEnded = false, isClosing = false, hasLeave = false;
  int closeCode = kClosedWithoutWord;
  std::string closeReason, incoming;
  std::deque<std::pair<std::string, Sent>> outgoing;

  template <class Work>
  static void Tell(const std::shared_ptr<Link>& link, Work work) {
    // The post holds the link, not the socket, and looks at owner only when it runs. A WebSocket
    // destroyed in between is therefore told nothing.
    Scheduler::Current().Post([link, work = std::move(work)] {
      if (link->owner) work(*link->owner);
    });
  }
  static void Answer(Sent sent, bool succeeded) {
    // Doesn't ask for the owner: the task of a Send is settled even when the WebSocket is gone.
    Scheduler::Current().Post([sent = std::move(sent), succeeded] {
      succeeded ? sent->TryFinish()
                : sent->TryFail(std::make_exception_ptr(IoError("WebSocket send failed")));
    });
  }
};

class WebSocket::Links : public Network::Part {
 public:
  explicit Links(Network&) {
    lws_set_log_level(0, nullptr);
    // The empty entry ends the list. Connect names "text" as its local protocol, which ties its
    // connections to OnCallback.
    static const lws_protocols protocols[] = {{"text", OnCallback, 0, 4096, 0, nullptr, 0}, {}};
    lws_context_creation_info info{};
    info.port = CONTEXT_PORT_NO_LISTEN;
    info.protocols = protocols;
    info.gid = info.uid = gid_t(-1);
    _context = lws_create_context(&info);
    if (!_context) throw IoError("The library for web sockets can't be used on this machine.");
  }
  ~Links() override {
    // Must come before the destruction, which still calls back for open connections; OnCallback
    // then returns early.
    for (auto& link : _all) link->isEnded = true;  // nobody is told any more
    lws_context_destroy(_context);
  }

  void Connect(std::shared_ptr<Link> link) {
    // The library gets only a raw pointer to the link, so this entry keeps it alive for the
    // callbacks.
    _all.push_back(link);
    const std::string host = link->host + ":" + std::to_string(link->port);
    lws_client_connect_info info{};
    info.context = _context;
    info.address = link->host.c_str();
    info.port = link->port;
    info.path = link->path.c_str();
    info.host = info.origin = host.c_str();
    info.local_protocol_name = "text";
    info.opaque_user_data = link.get();
    info.pwsi = &link->connection;
    // The library may have reported the failure through OnCallback during this very call; isEnded
    // then keeps OnError from being told twice.
    if (!lws_client_connect_via_info(&info) && !link->isEnded) OnFailed(link, "The connection failed.");
  }
  void Send(const std::shared_ptr<Link>& link, std::string text, Sent sent) {
    // A text is refused, not kept, before the link is open and after Close. Texts accepted before
    // Close are still written, since Write looks at the queue first.
    if (!link->isOpen || link->isClosing) return Link::Answer(std::move(sent), false);
    link->outgoing.emplace_back(std::move(text), std::move(sent));
    lws_callback_on_writable(link->connection);
  }
  void Close(const std::shared_ptr<Link>& link) {
    link->isClosing = true;
    if (link->isOpen) {
      lws_callback_on_writable(link->connection);
    } else if (link->connection && !link->isEnded) {
      // Still connecting, so no writable report would come. The library ends the attempt in its
      // own service pass, not within this call.
      lws_set_timeout(link->connection, PENDING_TIMEOUT_USER_OK, LWS_TO_KILL_ASYNC);
    }
  }

  int Run() override {
    // With -1 it handles what is due and returns without waiting; the waiting is left to the poll
    // that all parts share.
    lws_service(_context, -1);
    // Callbacks only flag a link. It is taken out here, when none of them is running, and before
    // Watch asks for its descriptor.
    std::erase_if(_all, [](auto& link) { return link->isEnded; });
    // Watch polls only open links, and only for reading. Whoever is connecting, closing or has
    // texts to send is therefore looked at every 5 ms; for the others a second will do, as
    // incoming data ends the poll early.
    const bool isBusy = std::any_of(_all.begin(), _all.end(), [](auto& link) {
      return !link->isOpen || link->isClosing || !link->outgoing.empty();
    });
    return isBusy ? kImpatient : kPatient;
  }
  void Watch(std::vector<curl_waitfd>& sockets) override {
    for (auto& link : _all) {
      if (link->isOpen) sockets.push_back({lws_get_socket_fd(link->connection), CURL_WAIT_POLLIN, 0});
    }
  }

 private:
  static int OnCallback(lws* connection, lws_callback_reasons reason, void*, void* in, size_t size) {
    auto* known = connection ? static_cast<Link*>(lws_get_opaque_user_data(connection)) : nullptr;
    // The library also calls for events of its own that have no connection or no link.
    if (!known || known->isEnded) return 0;
    const std::shared_ptr<Link> link = known->shared_from_this();
    const std::string_view data(in ? static_cast<const char*>(in) : "", in ? size : 0);
    switch (reason) {
      case LWS_CALLBACK_CLIENT_ESTABLISHED:
        link->isOpen = true;
        Link::Tell(link, [](WebSocket& socket) { socket.OnOpened(); });
        return link->isClosing ? -1 : 0;
      case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
        OnFailed(link, data.empty() ? "The connection failed." : std::string(data));
        return 0;
      case LWS_CALLBACK_CLIENT_RECEIVE:
        link->incoming += data;
        // A message can come in several frames and a frame in several pieces. 10,000 bytes in one
        // frame may arrive as 4096, 4096 and 1808; only after the last is nothing left, and the
        // text is told whole.
        if (lws_is_final_fragment(connection) && lws_remaining_packet_payload(connection) == 0) {
          Link::Tell(link, [text = std::exchange(link->incoming, {})](WebSocket& socket) {
            socket.OnMessage(text);
          });
        }
        return 0;
      case LWS_CALLBACK_CLIENT_WRITEABLE:
        return Write(link);
      case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE:
        link->hasLeave = true;
        // The code comes first, high byte in front: 0x03 0xE8 gives 3 * 256 + 232 = 1000. A leave
        // without a code keeps 1006 and an empty reason.
        if (data.size() >= 2) {
          link->closeCode = uint8_t(data[0]) << 8 | uint8_t(data[1]);
          link->closeReason = data.substr(2);
        }
        return 0;
      case LWS_CALLBACK_CLIENT_CLOSED:
        End(link);
        return 0;
      default:
        return 0;
    }
  }

  static int Write(const std::shared_ptr<Link>& link) {
    if (!link->outgoing.empty()) {
      auto [text, sent] = std::move(link->outgoing.front());
      link->outgoing.pop_front();
      // The library writes the frame's header into the LWS_PRE bytes in front of the text, so they
      // must belong to the buffer.
      std::vector<unsigned char> frame(LWS_PRE + text.size());
      std::copy(text.begin(), text.end(), frame.begin() + LWS_PRE);
      const int written = lws_write(link->connection, frame.data() + LWS_PRE, text.size(), LWS_WRITE_TEXT);
      Link::Answer(std::move(sent), written >= int(text.size()));
      if (written < 0) return -1;
      // Asks for the next report even when the queue is now empty: that one reaches the branch
      // below if the link is closing.
      lws_callback_on_writable(link->connection);
    } else if (link->isClosing) {
      lws_close_reason(link->connection, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
      return -1;
    }
    return 0;
  }

  static void OnFailed(const std::shared_ptr<Link>& link, std::string why) {
    // A link that failed to connect was never open, so Send has refused its texts and outgoing
    // holds nobody to answer.
    link->isEnded = true;
    Link::Tell(link, [why = std::move(why)](WebSocket& socket) { socket.OnError(why); });
  }
  static void End(const std::shared_ptr<Link>& link) {
    link->isEnded = true;
    for (auto& [text, sent] : std::exchange(link->outgoing, {})) Link::Answer(std::move(sent), false);
    // A Close from this side counts as clean too; the code stays 1006 unless a leave of the other
    // side brought one.
    const bool isClean = link->hasLeave || link->isClosing;
    Link::Tell(link, [isClean, code = link->closeCode, why = link->closeReason](WebSocket& socket) {
      socket.OnClosed(isClean, code, why);
    });
  }

  lws_context* _context = nullptr;
  std::vector<std::shared_ptr<Link>> _all;
};

WebSocket::WebSocket(const std::string& address) : _link(std::make_shared<Link>()) {
  constexpr std::string_view kScheme = "ws://";
  const size_t path = address.find('/', kScheme.size());
  const std::string place = address.substr(0, path).substr(std::min(kScheme.size(), address.size()));
  const size_t colon = place.rfind(':');
  const std::string port = colon == std::string::npos ? "80" : place.substr(colon + 1);
  _link->host = place.substr(0, colon);
  // At most five digits reach stoi, so it can't overflow; anything else becomes 0, which is
  // refused below.
  _link->port = port.empty() || port.size() > 5 || port.find_first_not_of("0123456789") != std::string::npos
                    ? 0
                    : std::stoi(port);
  _link->path = path == std::string::npos ? "/" : address.substr(path);
  _link->owner = this;
  if (!address.starts_with(kScheme) || _link->host.empty() || _link->port < 1 || _link->port > 65535)
    throw ArgumentError("\"" + address + "\" is no address of a web socket.");
}

WebSocket::~WebSocket() {
  // Before Close, so that nothing it brings about reaches the destroyed object. The link itself
  // lives on until it has ended.
  _link->owner.Clear();
  Close();
}

void WebSocket::Connect() {
  Network& network = TheNetwork();
  network.Do([&network, link = _link] { network.Get<Links>().Connect(link); });
}

Task<> WebSocket::Send(std::string text) {
  auto sent = std::make_shared<TaskSource<>>();
  Task<> task = sent->Task();
  Network& network = TheNetwork();
  network.Do([&network, link = _link, text = std::move(text), sent = std::move(sent)]() mutable {
    network.Get<Links>().Send(link, std::move(text), std::move(sent));
  });
  return task;
}

void WebSocket::Close() {
  Network& network = TheNetwork();
  network.Do([&network, link = _link] { network.Get<Links>().Close(link); });
}

}  // namespace engine
