/*
 * Runs queued work and the connection parts on one thread, which the first call of Do starts. Each
 * round of Loop takes the queue, runs it, lets the parts go on, collects their sockets and sleeps
 * until one is ready, the shortest wait is over or a wakeup comes. The parts belong to that thread
 * until Stop has joined it.
 */
#include "engine/net/network.h"

#include <curl/curl.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/base/errors.h"

namespace engine {

constexpr int kLongestWait = 60'000;  // milliseconds; whoever has work wakes the thread

struct Network::Inside {
  std::mutex mutex;  // guards the next three
  std::vector<std::function<void()>> work;
  bool stopping = false;
  std::thread thread;
  CURLM* transfers = nullptr;
  std::map<std::type_index, std::unique_ptr<Part>> parts;
};

Network::Network() : _in(std::make_unique<Inside>()) {}
Network::~Network() { Stop(); }

void Network::Do(std::function<void()> work) {
  std::lock_guard lock(_in->mutex);
  if (_in->stopping) return;
  _in->work.push_back(std::move(work));
  if (!_in->thread.joinable()) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw IoError("The network can't be used on this machine.");
    _in->transfers = curl_multi_init();
    _in->thread = std::thread([this] { Loop(); });
  }
  // A wakeup that comes before the poll has begun makes the next poll return at once, so work
  // queued in between doesn't lie there for a minute.
  curl_multi_wakeup(_in->transfers);
}

void Network::Loop() {
  std::vector<curl_waitfd> sockets;
  while (true) {
    std::vector<std::function<void()>> work;
    {
      std::lock_guard lock(_in->mutex);
      if (_in->stopping) return;
      work.swap(_in->work);
    }
    // Run outside the lock, so work may itself call Do without a deadlock.
    for (auto& next : work) Guard("the network", next);
    int wait = kLongestWait;
    sockets.clear();
    for (auto& [type, part] : _in->parts) wait = std::min(wait, part->Run());
    // After all Runs, since a Run may drop connections whose sockets must not be polled.
    for (auto& [type, part] : _in->parts) part->Watch(sockets);
    curl_multi_poll(_in->transfers, sockets.data(), unsigned(sockets.size()), wait, nullptr);
  }
}

void Network::Stop() {
  {
    std::lock_guard lock(_in->mutex);
    if (std::exchange(_in->stopping, true)) return;
    if (_in->transfers) curl_multi_wakeup(_in->transfers);
  }
  if (_in->thread.joinable()) _in->thread.join();
  // From here on everything is the main thread's again.
  _in->work.clear();
  _in->parts.clear();
  if (_in->transfers) curl_multi_cleanup(std::exchange(_in->transfers, nullptr));
}

std::unique_ptr<Network::Part>& Network::PartOf(std::type_index type) { return _in->parts[type]; }
void* Network::Transfers() { return _in->transfers; }

}  // namespace engine
