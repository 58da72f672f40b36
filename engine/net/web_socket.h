#pragma once
// A client's connection for text messages, without encryption: ws://127.0.0.1:8000/path. All that it tells comes on
// the main thread, in a later frame.

#include <memory>
#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"

namespace engine {

class WebSocket : public Tracked {
 public:
  // ArgumentError when this is no such address. The host should be a numeric one: looking up a name holds up the
  // other connections.
  explicit WebSocket(const std::string& address);
  ~WebSocket();  // closes it

  Event<> OnOpened;
  Event<const std::string&> OnError;    // what went wrong
  Event<const std::string&> OnMessage;  // the text
  // Whether the other side took its leave, then its code and reason (1006 and nothing without a leave).
  Event<bool, int, const std::string&> OnClosed;

  void Connect();  // once
  // Done when the text is on its way; fails with an IoError when it can't be sent.
  Task<> Send(std::string text);
  void Close();

 private:
  struct Link;
  class Links;
  std::shared_ptr<Link> _link;
};

}  // namespace engine
