#pragma once
// Requests over HTTP that nobody's frame waits for:
//
//   HttpResponse answer = co_await HttpClient::Send({.address = "https://...", .method = "POST", .body = text});
//   if (answer.status == 200) ...
//
// Certificates are checked, a redirect stays on its host, and without encryption only this machine is asked.

#include <string>
#include <utility>
#include <vector>

#include "engine/async/task.h"

namespace engine {

struct HttpRequest {
  std::string address;
  std::string method = "GET";
  std::string body;
  std::vector<std::pair<std::string, std::string>> headers;
  double timeout = 30;     // seconds, from the call to the end of the answer
  int redirectLimit = 10;  // so many are followed
};

struct HttpResponse {
  int status = 0;  // 0: there was no answer, or not a whole one; `error` says why
  std::string body;
  std::string error;
};

class HttpClient {
 public:
  // Main thread. The task never fails; it ends in a later frame, unless the address is refused.
  static Task<HttpResponse> Send(HttpRequest request);
};

}  // namespace engine
