#pragma once
// The partner's service: log in, report a deed, ask for a code. Each call gives one answer, on the main thread, and tries
// once only.

#include <functional>
#include <string>

#include "engine/async/task.h"
#include "engine/base/object.h"
#include "engine/data/json.h"
#include "game/profile/hamster_service_data.h"

namespace engine {
struct HttpResponse;
}

namespace profile {

enum class ApiErrorType { Unknown, Auth, Parameters };
struct ApiError {
  ApiErrorType Type = ApiErrorType::Unknown;
  std::string Error = "unknown";
};

class WebService : public engine::Tracked {
 public:
  // Empty: it has worked.
  using Failed = std::function<void(const ApiError&)>;

  explicit WebService(const HamsterServiceData& data) : _data(data) {}
  bool HasAddress() const { return !_data.Url().empty(); }

  std::string clientToken;  // from a login
  std::string clientId, clientOrigin;

  void Login(std::function<void(const std::string& clientToken)> onSuccess, Failed onFailed);
  void RegisterEvent(std::function<void(bool hasCode)> onSuccess, Failed onFailed);
  // An empty code: there is none.
  void CreateCode(std::function<void(const std::string& code)> onSuccess, Failed onFailed);

 private:
  using Answered = std::function<void(const engine::Json&)>;
  static engine::Task<> Send(engine::Ref<WebService> self, std::string method, engine::Json body,
                             Answered onSuccess, Failed onFailed);
  static void Read(const engine::HttpResponse& response, const Answered& onSuccess, const Failed& onFailed);

  const HamsterServiceData& _data;
};

}  // namespace profile
