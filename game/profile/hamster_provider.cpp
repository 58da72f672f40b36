#include "game/profile/hamster_provider.h"

#include "engine/async/scheduler.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/rng.h"
#include "engine/engine.h"
#include "engine/ui/controls.h"
#include "game/core/config/config.h"
#include "game/core/config/config_provider.h"
#include "game/core/device/platform_provider.h"
#include "game/core/screens/pieces.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/session_timer_provider.h"
#include "game/core/time/times.h"
#include "game/profile/hamster_storage.h"
#include "game/profile/partner/partner_screen.h"
#include "game/services/adverts/adverts_provider.h"
#include "game/services/adverts/adverts_storage.h"
#include "game/shop/gifts/gifts_provider.h"
#include "game/state/counters/counter_observer_service.h"
#include "game/state/counters/counter_presenter.h"
#include "game/state/counters/counter_widget.h"
#include "game/state/counters/counters_provider.h"
#include "game/state/saved_game/save_machine.h"

namespace profile {

using core::ConfigProvider;
using core::Times;

// Random letters, and nothing of the device.
static std::string NewClientId() {
  static constexpr std::string_view kLetters = "abcdefghijklmnopqrstuvwxyz0123456789";
  std::string id;
  for (int i = 0; i < 24; ++i)
    id += i == 5 ? '_' : kLetters[size_t(engine::TheRandom().Range(0, int(kLetters.size())))];
  return id;
}

HamsterProvider::HamsterProvider(core::ProviderContainer& registry, core::PlatformProvider& platform,
                                 core::SessionTimerProvider& timer, HamsterServiceData* data,
                                 state::Storage<HamsterStorage>& storage, state::CountersProvider& counters,
                                 services::AdvertsProvider& adverts, core::ConfigProvider& config,
                                 state::SaveMachine& save, state::EventMachine& events,
                                 shop::GiftsProvider& gifts)
    : _registry(registry),
      _data(*data),
      _storage(storage),
      _counters(counters),
      _adverts(adverts),
      _config(config),
      _save(save),
      _events(events),
      _gifts(gifts),
      _webService(*data),
      _sessionStartTime(Times::UtcNowDateTimeSeconds()) {
  _webService.clientOrigin = platform.GetPlatform();
  if (!storage.GetData().welcomeShowed)
    _timer.Add(timer.OnSessionTimerTickEvent, this, &HamsterProvider::OnTimer);
}
HamsterProvider::~HamsterProvider() = default;
void HamsterProvider::Dispose() {
  _timer.Clear();
  _screen.reset();
}

// --- how far he is ---

bool HamsterProvider::IsEnabled() const {
  return ConfigProvider::Config->HamsterEnabled && _webService.HasAddress();
}
bool HamsterProvider::IsVisible() const { return IsEnabled() && _storage.GetData().welcomeShowed; }
bool HamsterProvider::IsOnScreen() const { return _screen != nullptr; }
const std::string& HamsterProvider::GetLastCode() const { return _storage.GetData().promoCode; }
int HamsterProvider::GetRegisteredUsefulActions() const { return _storage.GetData().eventsStrike; }
int HamsterProvider::GetRequiredUsefulActions() const {
  const std::vector<int>& needed = ConfigProvider::Config->HamsterConfig.actionsPerKey;
  return needed[std::min(size_t(_storage.GetData().keysStrike), needed.size() - 1)];
}
int HamsterProvider::GetCodesLeftToday() const {
  return std::max(
      int(ConfigProvider::Config->HamsterConfig.actionsPerKey.size()) - _storage.GetData().keysStrike, 0);
}

void HamsterProvider::RefreshKeysStrike() {
  HamsterStorage& record = _storage.GetData();
  const int64_t today = Times::UtcNowDateSeconds();
  if (record.lastKeyDateStamp == today) return;
  record.eventsStrike = record.keysStrike = 0;
  record.lastKeyDateStamp = today;
  _storage.Flush();
}

// --- the partner ---

// Groups of tries, with a longer pause between them. When the last one fails, there is no login until the next start.
void HamsterProvider::Login() {
  RefreshKeysStrike();
  if (!IsEnabled() || std::exchange(_isLoginInProgress, true)) return;
  std::string& clientId = _storage.GetData().clientId;
  if (clientId.empty()) {
    clientId = NewClientId();
    _storage.Flush();
  }
  _webService.clientId = clientId;
  _groupsLeft = _data.maxLoginGroupsTries;
  _attemptsLeft = _data.maxLoginTries;
  TryLogin();
}
void HamsterProvider::TryLogin() {
  _webService.Login(
      [this](const std::string& clientToken) {
        _isLoginInProgress = false;
        _isLoggedIn = true;
        _hasTokenServed = false;
        _webService.clientToken = clientToken;
        OnLoggedInEvent();
        CreateCode();
      },
      [this](const ApiError& error) { OnLoginFailed(error); });
}
void HamsterProvider::OnLoginFailed(const ApiError& error) {
  if (--_attemptsLeft > 0) return LoginLater(this, _data.loginAttemptDelaySeconds).Forget();
  _attemptsLeft = _data.maxLoginTries;
  if (--_groupsLeft > 0) LoginLater(this, _data.loginGroupAttemptsDelaySeconds).Forget();
  OnRequestFailedEvent(MethodLoginClient, error);
}
// An old token is followed by a new one at once. Who refuses what he has just given gets the pauses of a failed login.
void HamsterProvider::OnRequestFailed(const char* method, const ApiError& error) {
  OnRequestFailedEvent(method, error);
  if (error.Type != ApiErrorType::Auth) return;
  if (_hasTokenServed) return Login();
  if (!std::exchange(_isLoginInProgress, true)) OnLoginFailed(error);
}
engine::Task<> HamsterProvider::LoginLater(engine::Ref<HamsterProvider> self, int seconds) {
  co_await engine::Delay(seconds);
  if (self) self->TryLogin();
}

void HamsterProvider::RegisterEvent() {
  RefreshKeysStrike();
  if (!IsEnabled()) return;
  if (!_isLoggedIn) return Login();
  if (!GetLastCode().empty() || GetCodesLeftToday() == 0) return;
  _webService.RegisterEvent(
      [this](bool hasCode) {
        _hasTokenServed = true;
        ++_storage.GetData().eventsStrike;
        _storage.Flush();
        if (!hasCode) return;
        CreateCode();
        OnCodeAvailableEvent();
      },
      [this](const ApiError& error) {
        engine::log::Error("[HamsterService] On Event Register Failed: {}", error.Error);
        OnRequestFailed(MethodRegisterEvent, error);
      });
}

void HamsterProvider::CreateCode() {
  RefreshKeysStrike();
  if (!IsEnabled()) return;
  if (!_isLoggedIn) return Login();
  _webService.CreateCode(
      [this](const std::string& code) {
        _hasTokenServed = true;
        OnCode(code);
      },
      [this](const ApiError& error) { OnRequestFailed(MethodCreateCode, error); });
}

void HamsterProvider::OnCode(const std::string& code) {
  HamsterStorage& record = _storage.GetData();
  if (code == record.promoCode) return code.empty() ? OnCodeEmptyEvent() : OnSameCodeCreatedEvent();
  record.promoCode = code;
  if (code.empty()) {
    const HamsterEventData told = UpdateTimeSpend(++record.activationsCount);
    _storage.Flush();
    return OnCodeActivatedEvent(told);
  }
  record.eventsStrike = 0;
  record.lastKeyDateStamp = Times::UtcNowDateSeconds();
  ++record.keysStrike;
  const HamsterEventData told = UpdateTimeSpend(++record.creationsCount);
  _storage.Flush();
  OnCodeCreatedEvent(told);
}

void HamsterProvider::OnCodeCopied() {
  HamsterStorage& record = _storage.GetData();
  if (record.promoCode == record.lastCopiedPromoCode) return;
  record.lastCopiedPromoCode = record.promoCode;
  const HamsterEventData told = UpdateTimeSpend(record.creationsCount);
  _storage.Flush();
  OnCodeCopiedEvent(told);
}

HamsterEventData HamsterProvider::UpdateTimeSpend(int number) {
  HamsterStorage& record = _storage.GetData();
  const float now = float(engine::TheClock().UnscaledTime());
  record.timeSpend += now - std::exchange(_lastTimeSendUpdate, now);
  const services::AdvertsStorage& adverts = _adverts.GetStorageData();
  return {number, int(record.timeSpend), adverts.rewardedComplete, adverts.interstitialComplete};
}

// --- its windows ---

void HamsterProvider::OnTimer() {
  if (!IsEnabled() ||
      Times::UtcNowDateTimeSeconds() < _sessionStartTime + ConfigProvider::Config->HamsterFirstRunCooldown)
    return;
  _timer.Clear();
  ShowWelcomeScreen();
}

void HamsterProvider::ShowWelcomeScreen() {
  if (IsOnScreen()) return;
  Show(true);
  _storage.GetData().welcomeShowed = true;
  _storage.Flush();
  OnWelcomeShowedEvent();
}
void HamsterProvider::ShowPromoScreen(const std::string& source) {
  if (!IsVisible() || IsOnScreen()) return;
  Show(false);
  CreateCode();  // has it been redeemed?
  OnPromoShowedEvent(source);
}
void HamsterProvider::Show(bool isWelcome) {
  _adverts.HideCounter();
  _screen = std::make_unique<PartnerScreen>(*this, _data, _events, isWelcome);
  _screen->OnClosed.Add(this, [this, isWelcome] { OnClosed(isWelcome); });
}
void HamsterProvider::OnClosed(bool isWelcome) {
  _adverts.ShowCounter();
  engine::Scheduler::Current().Post([screen = std::shared_ptr<PartnerScreen>(std::move(_screen))] {});
  if (!isWelcome) return CreateCode();
  OnWelcomeClosedEvent();
  if (_data.welcomeGift) _gifts.ApplyPickupGift(*_data.welcomeGift, 1);
  _save.AutoSave();
}

namespace {

// The button of the main menu; it stands in the view that the menu keeps for it.
class HamsterButtonPresenter : public engine::Tracked, public ui::ButtonPresenter {
 public:
  HamsterButtonPresenter(HamsterProvider& partner, core::ConfigProvider& config,
                         state::CountersProvider& counters, engine::Node& view)
      : _partner(partner), _view(view) {
    engine::Ref<engine::Button> button;
    engine::Ref<state::CounterWidget> badge;
    core::pieces::WordButton("Partner", core::WordIDs::partner_title, "hud", "gift")
        .Keep(button)
        .With(state::CounterWidget::Look().At(engine::Place::RightTop, 4, 0).Keep(badge))
        .Build(view);
    _counter = counters.CreateCounter(*badge, state::CounterObserverService::HamsterCounter);
    _listening.Add(config.OnConfigUpdatedEvent, [this] { Update(); });
    _listening.Add(partner.OnWelcomeShowedEvent, [this] { Update(); });
    _listening.Add(button->OnClick, [this] { _partner.ShowPromoScreen("main_menu"); });
    Update();
  }
  void Dispose() override {
    _listening.Clear();
    _counter->Dispose();
  }

 private:
  void Update() { _view->SetActive(_partner.IsVisible()); }

  HamsterProvider& _partner;
  engine::Ref<engine::Node> _view;
  std::unique_ptr<state::CounterPresenter> _counter;
  core::Subscriptions _listening;
};

}  // namespace

ui::ButtonPresenterPtr HamsterProvider::CreateButton(engine::Node& view) {
  if (!_webService.HasAddress()) {
    view.SetActive(false);
    return nullptr;
  }
  return std::make_unique<HamsterButtonPresenter>(*this, _config, _counters, view);
}

}  // namespace profile
