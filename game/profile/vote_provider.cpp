#include "game/profile/vote_provider.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/engine.h"
#include "game/core/time/deadline.h"
#include "game/profile/community/vote_screen_presenter.h"
#include "game/profile/community/vote_service_data.h"
#include "game/profile/vote_storage.h"
#include "game/services/adverts/adverts_placements.h"
#include "game/services/adverts/adverts_provider.h"

namespace profile {

VoteProvider::VoteProvider(core::SessionTimerProvider& timer, VoteServiceData* data,
                           state::Storage<VoteStorage>& storage)
    : _timer(timer), _data(*data), _storage(storage) {
  for (const VoteEventData* event : _data.events) _events[event->id] = event;
}
VoteProvider::~VoteProvider() = default;

// --- the tally ---------------------------------------------------------------------------------------------------

const VoteEventData* VoteProvider::GetEvent(const std::string& id) const {
  auto found = _events.find(id);
  return found == _events.end() ? nullptr : found->second;
}
const VoteRecord* VoteProvider::GetRecord(const std::string& id) const {
  VoteRecord* record = _storage.GetData().votes.Find(id);
  const int64_t now = engine::TheClock().UnixSeconds();
  if (!record) return nullptr;
  const bool isUnknown = record->timestamp < 1;
  if (isUnknown) record->timestamp = now;
  if (core::MendStart(record->timestamp, record->timestampAhead, now) || isUnknown) _storage.RequestFlush();
  return record;
}

VoteRecord& VoteProvider::CreateRecord(const std::string& id) {
  VoteRecord& record = _storage.GetData().votes[id];
  record = {.id = id, .timestamp = engine::TheClock().UnixSeconds()};
  _storage.Flush();
  return record;
}

int64_t VoteProvider::Elapsed(const VoteEventData& event, const VoteRecord& record) const {
  return std::clamp<int64_t>(engine::TheClock().UnixSeconds() - record.timestamp, 0, event.durationSeconds);
}

int VoteProvider::GetCurrentVotes(const std::string& id) {
  const VoteEventData* event = GetEvent(id);
  if (!event) return 0;
  const VoteRecord* found = GetRecord(id);
  const VoteRecord& record = found ? *found : CreateRecord(id);
  const double growth = double(event->incrementPerSecond) * double(Elapsed(*event, record));
  return event->startValue + int(std::nearbyint(growth)) + record.count;
}

core::TimeSpan VoteProvider::GetRemainingTime(const std::string& id) const {
  const VoteEventData* event = GetEvent(id);
  if (!event) return {};
  const VoteRecord* record = GetRecord(id);
  return core::TimeSpan::FromSeconds(event->durationSeconds - (record ? Elapsed(*event, *record) : 0));
}

int VoteProvider::GetPlayerVotes(const std::string& id) const {
  const VoteRecord* record = GetRecord(id);
  return record ? record->count : 0;
}
int VoteProvider::GetPlayerClicks(const std::string& id) const {
  const VoteRecord* record = GetRecord(id);
  return record ? record->clicks : 0;
}

const VoteEventData* VoteProvider::CurrentEvent() const {
  auto isOpen = [this](const VoteEventData* event) { return GetRemainingTime(event->id).ticks > 0; };
  auto found = std::ranges::find_if(_data.events, isOpen);
  if (found != _data.events.end()) return *found;
  return _data.events.empty() ? nullptr : _data.events.back();
}

// --- voting ------------------------------------------------------------------------------------------------------

void VoteProvider::Count(const std::string& id, int weight, const std::function<void()>& onComplete) {
  VoteRecord& record = _storage.GetData().votes[id];
  record.count += weight;
  ++record.clicks;
  _storage.Flush();
  if (onComplete) onComplete();
}

void VoteProvider::Vote(const std::string& id, std::function<void()> onComplete) {
  const VoteEventData* event = GetEvent(id);
  const VoteRecord* record = GetRecord(id);
  if (!event || !record) return;
  if (record->count < 1) return Count(id, event->simpleVoteValue, onComplete);
  if (!_adverts->IsRewardedAvailable()) return;
  auto onRewarded = [this, id, event, onComplete = std::move(onComplete)] {
    Count(id, event->rewardVoteValue, onComplete);
  };
  _adverts->ShowRewarded(services::AdvertsPlacements::Vote(id, record->clicks + 1), std::move(onRewarded));
}

// --- its screen --------------------------------------------------------------------------------------------------

void VoteProvider::Show(const VoteEventData* event, const std::string& placement) {
  if (_presenter || !event) return;
  _presenter = std::make_unique<VoteScreenPresenter>(*this);
  _presenter->OnScreenDisposeEvent.Add(this, &VoteProvider::DisposePresenter);
  _presenter->OnVoteEvent.Add(
      this, [this](const std::string& id, int count, int clicks) { OnVoteMakeEvent(id, count, clicks); });
  _presenter->OnCloseEvent.Add(
      this, [this](const std::string& id, int count, int clicks) { OnVoteCloseEvent(id, count, clicks); });
  _presenter->Initialize(*event);
  OnVoteShowEvent(event->id, placement);
}

void VoteProvider::ShowZombie(const std::string& placement) { Show(_data.zombieEvent, placement); }

void VoteProvider::DisposePresenter() { _presenter.reset(); }

}  // namespace profile
