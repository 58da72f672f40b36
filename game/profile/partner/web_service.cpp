/*
 * Sends three kinds of request to the partner's service as JSON by POST and hands what comes back
 * to one of the caller's two callbacks. Login, RegisterEvent and CreateCode check what they need,
 * build the body and leave the rest to Send, which waits for the HTTP client and gives the
 * response to Read. Read sorts it by status, and the lambda of the call picks out its one field.
 * Login hands the token to its callback without storing it, so clientToken has to be set before
 * the other two are called.
 */
#include "game/profile/partner/web_service.h"

#include "engine/base/errors.h"
#include "engine/base/rng.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/net/http_client.h"

namespace profile {

using engine::Json;

static const ApiError kAuthError{ApiErrorType::Auth, "auth_error"};
static const ApiError kParametersError{ApiErrorType::Parameters, "invalid_parameters"};

static Json Record(std::initializer_list<std::pair<const char*, std::string>> fields) {
  Json record = Json::Map();
  for (auto& [name, value] : fields) record.Set(name, Json(value));
  return record;
}

// 128 bits, in two halves.
static std::string NewEventId() {
  static constexpr char kDigits[] = "0123456789abcdef";
  std::string id;
  for (int i = 0; i < 32; ++i) {
    // The dash goes in before the 17th digit, so an id is 33 characters long: 16 digits, the dash,
    // 16 digits.
    if (i == 16) id += '-';
    id += kDigits[engine::TheRandom().Range(0, 16)];
  }
  return id;
}

// It comes from outside, and goes into the save and onto the screen.
static bool IsPlain(const std::string& code) {
  // An empty text passes, as all_of is true for no letters; that is how CreateCode can report that
  // there is no code. Bytes above 127 fail whether char is signed (below the space) or not (above
  // the tilde).
  return code.size() <= 64 &&
         std::ranges::all_of(code, [](char letter) { return letter >= ' ' && letter <= '~'; });
}

void WebService::Login(std::function<void(const std::string&)> onSuccess, Failed onFailed) {
  if (clientOrigin.empty() || clientId.empty()) return onFailed(kParametersError);
  Send(
      this, _data.methodLogin,
      Record({{"appToken", _data.Token()}, {"clientOrigin", clientOrigin}, {"clientId", clientId}}),
      [onSuccess, onFailed](const Json& answer) {
        const std::string& token = answer["clientToken"].AsText();
        token.empty() ? onFailed(ApiError())
                      : onSuccess(token);  // or he would log in again at once, for ever
      },
      onFailed)
      .Forget();
}

void WebService::RegisterEvent(std::function<void(bool)> onSuccess, Failed onFailed) {
  if (clientToken.empty()) return onFailed(kAuthError);
  Send(
      this, _data.methodRegisterEvent,
      Record({{"promoId", _data.promoId}, {"eventId", NewEventId()}, {"eventOrigin", "undefined"}}),
      [onSuccess](const Json& answer) { onSuccess(answer["hasCode"].AsBool()); }, onFailed)
      .Forget();
}

void WebService::CreateCode(std::function<void(const std::string&)> onSuccess, Failed onFailed) {
  if (clientToken.empty()) return onFailed(kAuthError);
  Send(
      this, _data.methodCreateCode, Record({{"promoId", _data.promoId}}),
      [onSuccess, onFailed](const Json& answer) {
        const std::string& code = answer["promoCode"].AsText();
        IsPlain(code) ? onSuccess(code) : onFailed(ApiError());
      },
      onFailed)
      .Forget();
}

// The arguments come by value because the coroutine outlives the call that started it: references
// to the caller's temporaries would dangle after the wait.
engine::Task<> WebService::Send(engine::Ref<WebService> self, std::string method, Json body,
                                Answered onSuccess, Failed onFailed) {
  engine::HttpRequest request{.address = self->_data.Url() + method,
                              .method = "POST",
                              .body = body.Write(),
                              .headers = {{"Content-Type", "application/json"}},
                              .timeout = double(self->_data.timeoutSeconds),
                              .redirectLimit = self->_data.redirectLimit};
  // The login is what fetches the token, so it alone goes without one.
  if (method != self->_data.methodLogin)
    request.headers.emplace_back("Authorization", "Bearer " + self->clientToken);
  const engine::HttpResponse response = co_await engine::HttpClient::Send(std::move(request));
  // The service may have been destroyed during the wait; then neither callback is called.
  if (self) Read(response, onSuccess, onFailed);
}

void WebService::Read(const engine::HttpResponse& response, const Answered& onSuccess,
                      const Failed& onFailed) {
  if (response.status == 401) return onFailed(kAuthError);
  if (response.status == 422) return onFailed(kParametersError);
  if (response.status != 200 && response.status != 400) return onFailed(ApiError());
  Json answer;
  try {
    answer = Json::Parse(response.body);
  } catch (const engine::FormatError&) {
    return onFailed(ApiError());
  }
  // This stands outside the try, so that a FormatError thrown by the caller's own callback is not
  // taken for a bad body and answered a second time.
  if (response.status == 200) return onSuccess(answer);
  const std::string& error = answer["error_code"].AsText();
  // A 400 carries its reason in the body. One that is too long or has unprintable letters is
  // replaced by the default, "unknown".
  onFailed({ApiErrorType::Parameters, IsPlain(error) ? error : ApiError().Error});
}

}  // namespace profile
