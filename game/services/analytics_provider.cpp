/*
 * Gates reports by consent, stamps them with the common values and hands them to the back-ends.
 * Initialize must come first: it stores the links that AddListeners and the consent handling read,
 * and builds the report families. From then on each consent change runs through SetState into
 * _collect, which LogEvent and LogAdRevenue check before anything else. GetExtraParams reads the
 * game on the main thread and leaves a copy under a lock for the others.
 */
#include "game/services/analytics_provider.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/clock.h"
#include "engine/data/json.h"
#include "engine/engine.h"
#include "engine/scene/node.h"
#include "game/core/catalogues/unit_settings.h"
#include "game/core/device/consent_provider.h"
#include "game/core/settings/settings_provider.h"
#include "game/core/text/word_ids.h"
#include "game/core/time/registration_provider.h"
#include "game/core/time/session_timer_provider.h"
#include "game/npc/units/unit_data.h"
#include "game/passes/bp_provider.h"
#include "game/passes/sbp_provider.h"
#include "game/player/observers/player_location_observer.h"
#include "game/player/player_handler.h"
#include "game/services/ad_revenue.h"
#include "game/services/journal.h"
#include "game/services/outside/app_metrica_analytics_provider.h"
#include "game/services/outside/firebase_analytics_provider.h"
#include "game/services/outside/firebase_module.h"
#include "game/services/reports/advert_reports.h"
#include "game/services/reports/community_reports.h"
#include "game/services/reports/economy_reports.h"
#include "game/services/reports/event_family.h"
#include "game/services/reports/milestone_reports.h"
#include "game/services/reports/pass_reports.h"
#include "game/services/reports/ping_reports.h"
#include "game/shop/segments/segmentation_provider.h"
#include "game/state/inventory/items.h"

namespace services {

// Stands for no weapon or no vehicle, so that a player on foot still sends both keys.
constexpr const char* kNone = "none";

AnalyticsProvider::AnalyticsProvider(core::RegistrationProvider& registration,
                                     shop::SegmentationProvider& segmentation)
    : _registrationProvider(registration), _segmentationProvider(segmentation) {}
// Defined here because EventFamily is only declared in the header, and destroying the families
// needs the whole type.
AnalyticsProvider::~AnalyticsProvider() = default;

void AnalyticsProvider::Initialize(const AnalyticsLinks& links) {
  // Stored before the families and SetState, which use it. The copy still holds references, so the
  // providers themselves must outlive this one. _families is declared after _links and so is
  // destroyed before it.
  _links = std::make_unique<AnalyticsLinks>(links);
  _families.push_back(std::make_unique<AdvertReports>(*this, links.adverts, links.firebase));
  _families.push_back(std::make_unique<PingReports>(*this, links.pings));
  _families.push_back(MakeEconomyReports(*this, *_links));
  _families.push_back(std::make_unique<MilestoneReports>(*this, *_links));
  _families.push_back(MakeCommunityReports(*this, *_links));
  _families.push_back(MakePassReports(*this, links.inventory, links.starterPass));
  if (links.battlePass) _families.push_back(MakePassReports(*this, links.inventory, *links.battlePass));
  // Sets _collect before the callback below can pass it on. If the module is already up, SetState
  // tells it right away; otherwise OnReady does so later, with the value that holds by then.
  SetState(links.consent.AllowDataCollection());
  links.firebaseModule.OnReady([self = engine::Ref(*this)] {
    if (self) self->TellFirebase();
  });
}

void AnalyticsProvider::AddListeners() {
  _links->consent.OnConsentUpdated.Add(this, &AnalyticsProvider::OnConsentUpdated);
  _links->settings.OnGameSettingChanged.Add(this, &AnalyticsProvider::LogGameSettingChanged);
  for (auto& family : _families) family->AddListeners();
}

void AnalyticsProvider::RemoveListeners() {
  // Unlike AddListeners, this may be called when Initialize never ran.
  if (!_links) return;
  _links->consent.OnConsentUpdated.Remove(this, &AnalyticsProvider::OnConsentUpdated);
  _links->settings.OnGameSettingChanged.Remove(this, &AnalyticsProvider::LogGameSettingChanged);
  for (auto& family : _families) family->RemoveListeners();
}

void AnalyticsProvider::SetPlayerHandler(player::PlayerHandler* handler) { _playerHandler = handler; }

// --- consent -------------------------------------------------------------------------------------------------------

void AnalyticsProvider::SetState(bool collect) {
  // Atomic, as LogEvent may read it from another thread.
  _collect = collect;
  if (_links->firebaseModule.IsReady() && _links->firebaseModule.IsAvailable()) TellFirebase();
}

void AnalyticsProvider::TellFirebase() {
  _links->journal.SetCollecting(Journal::Firebase, _collect);
  _links->journal.SetCollecting(Journal::Crashlytics, _collect);
}

void AnalyticsProvider::OnConsentUpdated() { SetState(_links->consent.AllowDataCollection()); }

// --- sending -------------------------------------------------------------------------------------------------------

void AnalyticsProvider::LogEvent(Event ev, bool fb) {
  // Events without consent are dropped, not queued, so a later yes doesn't bring them back.
  if (!_collect) return;
  // Overwrites whatever common values the caller may have put in.
  ev.ExtraParams = GetExtraParams();
  _links->appMetrica.LogEvent(ev);
  if (fb) _links->firebase.LogEvent(ev);
}

void AnalyticsProvider::LogAdRevenue(AdRevenue adRevenue) {
  if (_collect) _links->appMetrica.LogAdRevenue(std::move(adRevenue), GetExtraParams().ToDictionary());
}

EventExtraParams AnalyticsProvider::GetExtraParams() {
  // The providers below are read only on the thread that constructed this object. Another thread
  // gets the last stored copy, or plain defaults with an empty user id if the main thread has not
  // yet asked for any.
  if (std::this_thread::get_id() != _mainThreadId) {
    std::lock_guard lock(_extraParamsLock);
    return _mainThreadExtraParams;
  }
  const EventPlayerParams player = GetPlayerParams();
  EventExtraParams all;
  all.HasPlayerInfo = _playerHandler.IsAlive();
  all.UserId = _registrationProvider.GetId();
  all.DaysSinceReg = _registrationProvider.GetDay();
  all.DaysSinceRegCalendar = _registrationProvider.GetDayCalendar();
  all.BotsEnabled = _links && _links->settings.GetBotsState();
  // Before Initialize the police count as on and the bots as off.
  all.PoliceEnabled = !_links || _links->settings.GetPoliceState();
  all.Segment = _segmentationProvider.GetCurrentSegment();
  all.PlaytimeMinutes = _registrationProvider.GetPlayTimeMinutes();
  all.SessionMinutes = _links ? _links->session.GetMinutes() : 0;
  // Rounded to tens of seconds: 47.3 gives 4.73, then 5, then 50. A half goes to the even side, so
  // 45 gives 40 and 55 gives 60.
  all.SessionTime = int(std::nearbyint(engine::TheClock().UnscaledTime() / 10)) * 10;
  all.SessionNum = _registrationProvider.GetSessions();
  all.Weapon = player.Weapon;
  all.Vehicle = player.Vehicle;
  all.IsDriver = player.IsDriver;
  all.Sector = player.Sector;
  all.Position = player.Position;
  // Locked only once the values are gathered, so other threads wait just for the copying. The
  // returned copy is made before the lock is released.
  std::lock_guard lock(_extraParamsLock);
  return _mainThreadExtraParams = all;
}

EventPlayerParams AnalyticsProvider::GetPlayerParams() const {
  EventPlayerParams all{kNone, kNone};
  // Sector and position stay empty here; GetExtraParams marks the player as missing, so none of
  // the five is sent.
  if (!_playerHandler) return all;
  all.IsDriver = _playerHandler->IsDriver();
  // Either the vehicle or its settings may be null; both cases keep "none".
  if (auto* vehicle = _playerHandler->GetCurrentVehicleData(); vehicle && vehicle->settings)
    all.Vehicle = vehicle->settings->Key();
  if (auto* weapon = _playerHandler->GetCurrentWeapon()) all.Weapon = engine::NameOf(weapon->itemNameID);
  // Without a moving node sector and position are sent as empty texts. Otherwise grid 3 and 7
  // becomes "3x7".
  if (engine::Node* moving = _playerHandler->GetMovingTransform()) {
    const auto place = player::PlayerLocationObserver::GetLocation(*moving);
    all.Sector = fmt::format("{}x{}", place.GridX, place.GridY);
    all.Position = fmt::format("{}x{}", place.PositionX, place.PositionY);
  }
  return all;
}

}  // namespace services
