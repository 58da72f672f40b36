#pragma once
// The one thread that all connections share, so that no worker waits for a server. It begins with the first of them;
// what is still under way when the engine ends is dropped. Games use HttpClient, WebSocket and UdpSocket.

#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

struct curl_waitfd;

namespace engine {

class Network {
 public:
  Network();
  ~Network();
  // Ends the thread and whatever is under way; whoever awaits an answer ends too.
  void Stop();

  // Any thread: does the work on the network's thread.
  void Do(std::function<void()> work);

  // --- on the network's thread ---
  // The connections of one kind.
  class Part {
   public:
    virtual ~Part() = default;
    // Goes on with those that are ready. Returns after how many milliseconds it wants to be called at the latest.
    virtual int Run() = 0;
    virtual void Watch(std::vector<curl_waitfd>& sockets) { (void)sockets; }
  };
  // The one part of this type; made when it is first asked for.
  template <class T>
  T& Get() {
    std::unique_ptr<Part>& part = PartOf(typeid(T));
    if (!part) part = std::make_unique<T>(*this);
    return static_cast<T&>(*part);
  }
  void* Transfers();  // the CURLM* by which the thread waits

 private:
  std::unique_ptr<Part>& PartOf(std::type_index type);
  void Loop();
  struct Inside;
  std::unique_ptr<Inside> _in;
};

Network& TheNetwork();  // of the running engine

}  // namespace engine
