/*
 * Sends HTTP requests through curl and brings their answers back as tasks. Send checks the address
 * and hands the request to the network, where HttpTransfers starts it on the shared multi handle;
 * Run drives the transfers and passes ended ones to OnDone. That either follows a redirect with
 * the same Transfer or posts the response to the scheduler, which finishes the task. A Transfer
 * must keep its address while curl works on it, because curl holds pointers into it.
 */
#include "engine/net/http_client.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <chrono>
#include <memory>

#include "engine/async/scheduler.h"
#include "engine/net/network.h"

namespace engine {
namespace {

constexpr int kOwnTimers = 60'000;  // milliseconds; the library's own wake the thread earlier

// An address that cannot be parsed, or has no scheme, leaves both parts empty and so is not
// allowed.
struct Address {
  explicit Address(const std::string& text) {
    CURLU* url = curl_url();
    if (curl_url_set(url, CURLUPART_URL, text.c_str(), 0) == CURLUE_OK) {
      scheme = Part(url, CURLUPART_SCHEME);
      host = Part(url, CURLUPART_HOST);
    }
    curl_url_cleanup(url);
  }
  static std::string Part(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    if (curl_url_get(url, part, &text, 0) != CURLUE_OK) return {};
    // The text belongs to curl's allocator, so it is copied and given back with curl_free.
    std::string result = text;
    curl_free(text);
    return result;
  }
  bool IsHost(const char* other) const { return strcasecmp(host.c_str(), other) == 0; }
  bool IsAllowed() const {
    // curl returns the scheme in lower case and an IPv6 host in its brackets, hence the plain
    // comparison and "[::1]".
    return scheme == "https" ||
           (scheme == "http" && (IsHost("localhost") || IsHost("127.0.0.1") || IsHost("[::1]")));
  }
  std::string scheme, host;
};

using Answer = std::shared_ptr<TaskSource<HttpResponse>>;

// The network may be the last to hold the answer, but only the main thread may let it go.
void Finish(Answer answer, HttpResponse response) {
  Scheduler::Current().Post(
      [answer = std::move(answer), response = std::move(response)] { answer->TryFinish(response); });
}

class HttpTransfers : public Network::Part {
 public:
  explicit HttpTransfers(Network& network) : _all(static_cast<CURLM*>(network.Transfers())) {}
  // Requests that still run are dropped, and no response is posted for them.
  ~HttpTransfers() override {
    for (auto& transfer : _running) Release(*transfer);
  }

  void Begin(HttpRequest request, Answer answer) {
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(request);
    transfer->answer = std::move(answer);
    // Fixed once for all redirects: with a timeout of 30 s, one that comes after 12 s leaves 18 s
    // for the rest.
    transfer->end = std::chrono::steady_clock::now() +
                    std::chrono::milliseconds(int64_t(transfer->request.timeout * 1000));
    for (const auto& [name, value] : transfer->request.headers)
      transfer->headers = curl_slist_append(transfer->headers, (name + ": " + value).c_str());
    // An empty value stops curl from sending "Expect: 100-continue" and holding back a large body
    // until the server agrees.
    transfer->headers = curl_slist_append(transfer->headers, "Expect:");
    transfer->handle = curl_easy_init();
    Start(*transfer);
    _running.push_back(std::move(transfer));
  }

  // Returns how many milliseconds the network may wait before the next call. After a redirect that
  // is 0, as the restarted transfer has yet to be driven.
  int Run() override {
    int running = 0;
    curl_multi_perform(_all, &running);
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(_all, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      auto transfer = std::find_if(_running.begin(), _running.end(),
                                   [&](auto& t) { return t->handle == message->easy_handle; });
      // The result is passed by value, since the message is no longer valid once OnDone removes
      // the handle.
      if (transfer != _running.end()) OnDone(transfer, message->data.result);
    }
    return _restarted ? (_restarted = false, 0) : kOwnTimers;
  }

 private:
  struct Transfer {
    HttpRequest request;
    HttpResponse response;
    Answer answer;
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::chrono::steady_clock::time_point end;
    int redirects = 0;
  };
  using Place = std::vector<std::unique_ptr<Transfer>>::iterator;

  static size_t Receive(char* data, size_t size, size_t count, void* transfer) {
    // Called for each piece of the body. Returning any other count would make curl abort the
    // transfer.
    static_cast<Transfer*>(transfer)->response.body.append(data, size * count);
    return size * count;
  }

  // Serves the first request and each redirect. The reset clears what an earlier round had set,
  // such as the body of a POST that is now a GET, so every option must be set again here.
  void Start(Transfer& t) {
    using std::chrono::milliseconds;
    auto left = std::chrono::duration_cast<milliseconds>(t.end - std::chrono::steady_clock::now()).count();
    curl_easy_reset(t.handle);
    curl_easy_setopt(t.handle, CURLOPT_URL, t.request.address.c_str());
    curl_easy_setopt(t.handle, CURLOPT_HTTPHEADER, t.headers);
    // curl takes 0 for no limit at all, so a time that has run out becomes 1 ms.
    curl_easy_setopt(t.handle, CURLOPT_TIMEOUT_MS, long(std::max<int64_t>(left, 1)));
    curl_easy_setopt(t.handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(t.handle, CURLOPT_WRITEDATA, &t);
    curl_easy_setopt(t.handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(t.handle, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(t.handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(t.handle, CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    if (t.request.method == "HEAD") {
      curl_easy_setopt(t.handle, CURLOPT_NOBODY, 1L);
    } else if (t.request.method != "GET") {
      curl_easy_setopt(t.handle, CURLOPT_POSTFIELDSIZE, long(t.request.body.size()));
      // curl does not copy the body; it must stay unchanged in the Transfer until the handle is
      // removed. The size is given because the body may contain zero bytes.
      curl_easy_setopt(t.handle, CURLOPT_POSTFIELDS, t.request.body.data());
      curl_easy_setopt(t.handle, CURLOPT_CUSTOMREQUEST, t.request.method.c_str());
    }
    curl_multi_add_handle(_all, t.handle);
  }

  void OnDone(Place place, CURLcode result) {
    Transfer& t = **place;
    curl_multi_remove_handle(_all, t.handle);
    if (result != CURLE_OK) {
      // Part of a body may have arrived; it is discarded, so an error comes with status 0 and no
      // content.
      t.response = {};
      t.response.error = curl_easy_strerror(result);
    } else {
      long status = 0;
      curl_easy_getinfo(t.handle, CURLINFO_RESPONSE_CODE, &status);
      t.response.status = int(status);
      char* next = nullptr;
      curl_easy_getinfo(t.handle, CURLINFO_REDIRECT_URL, &next);
      // On true the transfer is running again and must stay in the list. A redirect status without
      // a target is an ordinary answer.
      if (next && Redirect(t, next)) return;
    }
    Finish(std::move(t.answer), std::move(t.response));
    Release(t);
    _running.erase(place);
  }

  // False when the transfer ends here.
  bool Redirect(Transfer& t, const std::string& next) {
    const int status = t.response.status;
    // Keeps the redirect's own body out of the next answer. The status is read before, as it is
    // needed below.
    t.response = {};
    const Address from(t.request.address), to(next);
    // The same headers are sent again, Authorization among them, so they must not reach another
    // host.
    if (!to.IsAllowed() || !to.IsHost(from.host.c_str())) {
      t.response.error = "The answer leads to another host.";
    } else if (++t.redirects > t.request.redirectLimit) {
      t.response.error = "There are too many redirects.";
    } else {
      t.request.address = next;
      // 303 turns any method into GET, 301 and 302 only POST; 307 and 308 repeat method and body.
      if (status == 303 || (status < 303 && t.request.method == "POST")) {  // look there, don't send it again
        t.request.method = "GET";
        t.request.body.clear();
      }
      Start(t);
      return _restarted = true;
    }
    return false;
  }

  void Release(Transfer& t) {
    curl_multi_remove_handle(_all, t.handle);
    // The handle points to the list of headers, so the list is freed after it.
    curl_easy_cleanup(t.handle);
    curl_slist_free_all(t.headers);
  }

  CURLM* _all;
  std::vector<std::unique_ptr<Transfer>> _running;
  bool _restarted = false;
};

}  // namespace

Task<HttpResponse> HttpClient::Send(HttpRequest request) {
  if (!Address(request.address).IsAllowed()) {
    HttpResponse refused;
    refused.error = "Only https addresses are asked, and http on this machine.";
    return Task<HttpResponse>::Done(std::move(refused));
  }
  auto answer = std::make_shared<TaskSource<HttpResponse>>();
  // The task is taken first, because the answer moves into the closure below.
  Task<HttpResponse> task = answer->Task();
  Network& network = TheNetwork();
  network.Do([&network, request = std::move(request), answer = std::move(answer)]() mutable {
    network.Get<HttpTransfers>().Begin(std::move(request), std::move(answer));
  });
  return task;
}

}  // namespace engine
